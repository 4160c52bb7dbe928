#pragma once
#include <vector>

#include "engine/math/math.h"

namespace engine {

// A tangent is a slope: change of value per unit of time. An infinite one holds the value up to the
// next key.
struct CurveKey {
  float time = 0, value = 0, inTangent = 0, outTangent = 0;
};
BOOST_DESCRIBE_STRUCT(CurveKey, (), (time, value, inTangent, outTangent))

// A smooth course through keys. Before the first and after the last key it keeps their value;
// without keys it is 0.
struct Curve {
  std::vector<CurveKey> keys;  // by time

  // With tangents that follow the neighbours. A key that is already there at this time stays.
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

// A colour for each moment of 0..1, opaque white without keys. Alpha has keys of its own; that of
// the colour keys doesn't count.
struct Gradient {
  std::vector<ColorKey> colors;  // by time
  std::vector<AlphaKey> alphas;  // by time

  Color evaluate(float time) const;
};
BOOST_DESCRIBE_STRUCT(Gradient, (), (colors, alphas))

}  // namespace engine
