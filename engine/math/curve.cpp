/*
 * Evaluates curves as splines and gradients as straight blends between keys. Both look up the
 * neighbours of a time with firstAfter, a binary search that needs the keys in order of time;
 * Curve::add keeps that order.
 */
#include "engine/math/curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

template <class Key>
auto firstAfter(const std::vector<Key>& keys, float time) {
  // A key exactly at the time counts as passed, so the key before the result is never later than
  // the time.
  return std::upper_bound(keys.begin(), keys.end(), time,
                          [](float t, const Key& key) { return t < key.time; });
}

float slope(const CurveKey& a, const CurveKey& b) {
  return divide(b.value - a.value, b.time - a.time);
}

template <class Key, class Value>
Value between(const std::vector<Key>& keys, Value Key::*value, float time, Value otherwise) {
  if (keys.empty()) return otherwise;
  auto next = firstAfter(keys, time);
  if (next == keys.begin()) return keys.front().*value;
  if (next == keys.end()) return keys.back().*value;
  auto last = next - 1;
  return lerp((*last).*value, (*next).*value, inverseLerp(last->time, next->time, time));
}

}  // namespace

void Curve::add(float time, float value) {
  size_t count = keys.size();
  // Taken before the insertion, this is the index that the new key will get.
  size_t index = firstAfter(keys, time) - keys.begin();
  add(CurveKey{time, value, 0, 0});
  // An unchanged count means that the time was taken, so the neighbours keep their tangents.
  if (keys.size() == count) return;
  // Both neighbours have a new neighbour themselves, so their tangents are worked out anew, even
  // those set by hand.
  if (index > 0) smooth(index - 1);
  smooth(index);
  if (index + 1 < keys.size()) smooth(index + 1);
}

void Curve::add(const CurveKey& key) {
  auto next = firstAfter(keys, key.time);
  if (next != keys.begin() && (next - 1)->time == key.time) return;
  keys.insert(next, key);
}

// Gives a key of the curve the mean slope of the lines to both neighbours.
void Curve::smooth(size_t index) {
  if (keys.size() < 2) return;
  CurveKey& key = keys[index];
  // An end key has one line only and takes its slope. With keys (0, 0), (1, 2) and (3, 2) the
  // tangents become 2, 1 and 0.
  float before = index > 0 ? slope(keys[index - 1], key) : slope(key, keys[1]);
  float after = index + 1 < keys.size() ? slope(key, keys[index + 1]) : before;
  key.inTangent = key.outTangent = (before + after) / 2;
}

float Curve::evaluate(float time) const {
  if (keys.empty()) return 0;
  auto next = firstAfter(keys, time);
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const CurveKey &a = *(next - 1), &b = *next;
  // This must come before the spline, where infinity times 0 would give NaN.
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;

  // Between two keys the curve is a cubic Hermite spline.
  float span = b.time - a.time;
  // The span is above 0, since b is later than the time and a is not. Tangents are slopes per unit
  // of time, so they are multiplied by it.
  float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * b.inTangent;
}

Color Gradient::evaluate(float time) const {
  Color color = between(colors, &ColorKey::color, time, Color::white);
  color.a = between(alphas, &AlphaKey::alpha, time, 1.f);
  return color;
}

}  // namespace engine
