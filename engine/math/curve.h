#pragma once
#include <vector>

#include "engine/math/math.h"

namespace engine {

// A point of a curve. Its tangents are slopes: change of value per unit of time. An infinite slope
// holds the value up to the next key.
struct CurveKey {
  float time = 0, value = 0, inTangent = 0, outTangent = 0;
};
BOOST_DESCRIBE_STRUCT(CurveKey, (), (time, value, inTangent, outTangent))

// A smooth course of a value through keys. Before the first and after the last key it keeps their
// value; without keys it is 0.
struct Curve {
  std::vector<CurveKey> keys;  // the keys in order of time

  // Adds a key whose tangents follow its neighbours. When the curve has a key at this time already,
  // that one stays.
  void add(float time, float value);
  void add(const CurveKey& key);
  float evaluate(float time) const;

 private:
  void smooth(size_t index);
};
BOOST_DESCRIBE_STRUCT(Curve, (), (keys))

struct ColorKey {
  Color color;
  float time = 0;
};
BOOST_DESCRIBE_STRUCT(ColorKey, (), (color, time))

struct AlphaKey {
  float alpha = 0, time = 0;
};
BOOST_DESCRIBE_STRUCT(AlphaKey, (), (alpha, time))

// A colour for each moment of 0..1, opaque white without keys. Alpha has keys of its own; the alpha
// of the colour keys doesn't count.
struct Gradient {
  std::vector<ColorKey> colors;  // the keys in order of time
  std::vector<AlphaKey> alphas;  // the keys in order of time

  Color evaluate(float time) const;
};
BOOST_DESCRIBE_STRUCT(Gradient, (), (colors, alphas))

}  // namespace engine
