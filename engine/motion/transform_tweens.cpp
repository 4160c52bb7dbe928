// Tweens that move, turn, scale and shake transforms, and zoom cameras.
#include <algorithm>
#include <cmath>

#include "engine/math/random.h"
#include "engine/motion/tween.h"

namespace engine {
namespace {

// Builds a tween from a pair of member functions that read and write the same property. The
// closures hold the target weakly, so they don't keep it alive, and they need it to exist whenever
// they run.
template <class T, class Class, class Get, class Set>
Ref<Tween> tweenOf(const Ref<Class>& what, Get get, Set set, const T& to, float duration) {
  Weak<Class> target = what;
  return tweenTo<T>([=] { return (*target.lock().*get)(); },
                    [=](const T& value) { (*target.lock().*set)(value); }, to, duration)
      ->owner(what);
}

// How to read and set the rotation that a tween changes: in the world or below the parent.
struct Turning {
  // Both pointers must speak of the same space, or the start would be read in one and written in
  // the other. The defaults turn in the world.
  Quat (Transform::*get)() const = &Transform::rotation;
  void (Transform::*set)(const Quat&) = &Transform::setRotation;
};

// Turns an object to a rotation by the shorter way. The start is read in begin, which works out
// one axis and one angle; show then applies a share of that angle.
class TurnTween final : public Tween {
 public:
  TurnTween(const Ref<Transform>& what, const Vec3& degrees, float duration, Turning turning)
      : Tween(duration), what_(what), to_(fromEuler(degrees)), turning_(turning) {}

 protected:
  void begin() override {
    from_ = (*what_.lock().*turning_.get)();
    // The turn that leads from the start to the end when multiplied on the right, which is how
    // show applies it.
    Quat by = inverse(from_) * to_;
    // A quaternion and its negative are the same rotation, and w is the cosine of half the angle.
    // For a turn of 270 degrees w is about -0.71; negated, it becomes 90 degrees about the
    // opposite axis.
    if (by.w < 0) by = {-by.x, -by.y, -by.z, -by.w};  // the same turn, but the shorter way round
    axis_ = {by.x, by.y, by.z};
    // The axis part is as long as the sine of half the angle. The arc tangent of both stays exact
    // for small turns, where an arc cosine of w would lose digits.
    degrees_ = 2 * std::atan2(length(axis_), by.w) * radiansToDegrees;
  }
  // At the end the target itself is set, so no rounding error remains. A way above 1, from an
  // easing that overshoots, turns past the target.
  void show(float way) override {
    (*what_.lock().*turning_.set)(way == 1 ? to_ : from_ * angleAxis(degrees_ * way, axis_));
  }

 private:
  Weak<Transform> what_;
  Quat from_, to_;
  Turning turning_;
  Vec3 axis_;
  float degrees_ = 0;
};

Ref<Tween> turn(const Ref<Transform>& what, const Vec3& degrees, float duration, Turning turning) {
  return detail::launch(New<TurnTween>(what, degrees, duration, turning))->owner(what);
}

// Moves an object through points in the world. A share of the way is a share of the length, not of
// the number of points, so the speed doesn't depend on how far apart they lie. After begin,
// lengths_ has one entry for each point.
class Path final : public Tween {
 public:
  Path(const Ref<Transform>& what, std::vector<Vec3> points, float duration, PathOptions options,
       float ahead = 0)
      : Tween(duration),
        what_(what),
        points_(std::move(points)),
        options_(options),
        ahead_(ahead) {}

 protected:
  void begin() override {
    // The way starts where the object is when the tween begins, so callers give just the points to
    // go to. This also makes sure that rounded gets at least one point.
    points_.insert(points_.begin(), what_->position());
    // Must come before the lengths are measured, since these belong to the short pieces of the
    // curve.
    if (options_.curved) points_ = rounded(points_);
    // Pieces of 3 and 4 units give the lengths 0, 3 and 7.
    lengths_ = {0};
    for (size_t i = 1; i < points_.size(); ++i) {
      lengths_.push_back(lengths_.back() + distance(points_[i - 1], points_[i]));
    }
  }

  void show(float way) override {
    if (lengths_.size() < 2) return;  // a single point is no way to go
    Vec3 along;
    Vec3 place = at(way, along);
    what_->setPosition(place);
    if (!options_.turns) return;
    // Beyond the end, at stops at the last point: with 0.1 ahead, the object looks at the end from
    // 0.9 of the way on.
    Vec3 looks = ahead_ > 0 ? at(way + ahead_, along) - place : along;
    // At the end of the way the point ahead is the object's own place. That gives no direction, so
    // it keeps the last one.
    if (looks != Vec3()) what_->setForward(looks);
  }

 private:
  // The point at a share of the way, and the direction of the piece on which it lies.
  Vec3 at(float way, Vec3& along) const {
    // An easing that overshoots is held at the ends of the path.
    float walked = clamp01(way) * lengths_.back();
    auto next = std::ranges::lower_bound(lengths_, walked);
    // At least 1, because the start finds entry 0 and the piece needs a point before it. With
    // lengths 0, 3 and 7, half the way is 3.5, which lies on the second piece, at 0.5 / 4 = 0.125
    // of it.
    size_t i = std::clamp<size_t>(next - lengths_.begin(), 1, points_.size() - 1);
    const Vec3 &from = points_[i - 1], &to = points_[i];
    along = to - from;
    float share = divide(walked - lengths_[i - 1], lengths_[i] - lengths_[i - 1], 1);
    return share == 1 ? to : lerp(from, to, share);
  }

  // A smooth curve through all points, as short straight pieces.
  static std::vector<Vec3> rounded(const std::vector<Vec3>& points) {
    // A cubic Hermite curve whose slope at a point is half the distance between its two
    // neighbours. Three points become 21: the first, and ten for each gap.
    constexpr int pieces = 10;
    // Beyond the ends the outer point stands in for the neighbour that isn't there.
    auto at = [&](int i) { return points[std::clamp<int>(i, 0, std::ssize(points) - 1)]; };
    std::vector<Vec3> curve{points.front()};
    for (int i = 0; i + 1 < std::ssize(points); ++i) {
      Vec3 a = at(i), b = at(i + 1), out = (b - at(i - 1)) * 0.5f, in = (at(i + 2) - a) * 0.5f;
      for (int piece = 1; piece <= pieces; ++piece) {
        float t = static_cast<float>(piece) / pieces, t2 = t * t, t3 = t2 * t;
        // At t = 1 the weight of b is 1 and the others are 0, so the curve meets each given point.
        curve.push_back(a * (2 * t3 - 3 * t2 + 1) + out * (t3 - 2 * t2 + t) +
                        b * (3 * t2 - 2 * t3) + in * (t3 - t2));
      }
    }
    return curve;
  }

  Weak<Transform> what_;
  std::vector<Vec3> points_;
  std::vector<float> lengths_;  // lengths of the way from its start to each point
  PathOptions options_;
  // How far ahead the object looks, as a share of the whole way; at 0 it looks along the
  // present piece.
  float ahead_;
};

using Get = Vec3 (Transform::*)() const;
using Set = void (Transform::*)(const Vec3&);

// Swings an object around the place where it began: from one point to the next, the last of which
// is 0. When somebody moves the object meanwhile, the swing goes on around its new place.
class Swing final : public Tween {
 public:
  Swing(const Ref<Transform>& what, Get get, Set set, std::vector<Vec3> points, float duration)
      : Tween(duration), what_(what), get_(get), set_(set), points_(std::move(points)) {
    // The whole runs evenly, because show eases each swing by itself.
    ease(Ease::Linear);
  }

 protected:
  void begin() override { home_ = shown_ = ((*what_.lock()).*get_)(); }
  void show(float way) override {
    // With 5 points, 0.3 of the way is place 1.2: from point 1 to point 2 at a share of 0.2, which
    // OutQuad turns into 0.36.
    float place = clamp01(way) * (points_.size() - 1);
    auto i = static_cast<size_t>(place);
    Vec3 away = i + 1 < points_.size()
                    ? lerp(points_[i], points_[i + 1], eased(Ease::OutQuad, place - i))
                    : Vec3();
    Transform& what = *what_.lock();
    // shown_ is what the last frame set, so a difference means that the object was moved from
    // outside. Without this step the next write would undo that move.
    home_ += (what.*get_)() - shown_;
    shown_ = home_ + away;
    (what.*set_)(shown_);
  }

 private:
  Weak<Transform> what_;
  Get get_;
  Set set_;
  std::vector<Vec3> points_;
  Vec3 home_, shown_;
};

// A shake that is never to end gets only so many swings.
constexpr int mostSwings = 100'000;

int swings(float duration, const Shaking& shaking) {
  // The vibrato counts swings per second: 0.5 s at 10 give 5. Fewer than 2 would leave no point
  // between the zeros at both ends.
  return std::clamp(toInt(duration * shaking.vibrato), 2, mostSwings);
}

std::vector<Vec3> shakes(float duration, const Shaking& shaking) {
  int count = swings(duration, shaking);
  std::vector<Vec3> points{{}};
  Vec3 direction = Random::direction();
  for (int i = 1; i < count; ++i) {
    // With 5 swings the strengths are 0.8, 0.6, 0.4 and 0.2, and the fifth swing leads back to 0.
    float fading = shaking.fadesOut ? 1 - static_cast<float>(i) / count : 1;
    points.push_back(scaled(direction, shaking.strength) * fading);
    float stray = Random::range(-shaking.randomness, shaking.randomness);
    // The next swing goes the opposite way, turned by at most randomness degrees. At 0 the object
    // shakes along a single line.
    direction = angleAxis(stray, Random::direction()) * (direction * -1);
  }
  points.push_back({});
  return points;
}

std::vector<Vec3> blows(float duration, const Shaking& shaking) {
  int count = swings(duration, shaking);
  std::vector<Vec3> points{{}};
  for (int i = 1; i < count; ++i) {
    // Counts from i - 1, so the first blow has full strength. With 5 swings and an elasticity of
    // 0.5 the factors are 1, -0.4, 0.6 and -0.2.
    float fading = 1 - static_cast<float>(i - 1) / count;
    float side = i % 2 == 1 ? 1 : -shaking.elasticity;
    points.push_back(shaking.strength * (fading * side));
  }
  points.push_back({});
  return points;
}

Ref<Tween> swing(const Ref<Transform>& what, Get get, Set set, std::vector<Vec3> points,
                 float duration) {
  return detail::launch(New<Swing>(what, get, set, std::move(points), duration))->owner(what);
}

}  // namespace

Ref<Tween> moveTo(const Ref<Transform>& what, const Vec3& position, float duration) {
  return tweenOf(what, &Transform::position, &Transform::setPosition, position, duration);
}
Ref<Tween> moveLocalTo(const Ref<Transform>& what, const Vec3& position, float duration) {
  return tweenOf(what, &Transform::localPosition, &Transform::setLocalPosition, position, duration);
}
Ref<Tween> moveAnchoredTo(const Ref<Transform>& what, const Vec2& position, float duration) {
  return tweenOf(what, &Transform::anchoredPosition, &Transform::setAnchoredPosition, position,
                 duration);
}
Ref<Tween> sizeTo(const Ref<Transform>& what, const Vec2& size, float duration) {
  return tweenOf(what, &Transform::sizeDelta, &Transform::setSizeDelta, size, duration);
}
Ref<Tween> scaleTo(const Ref<Transform>& what, const Vec3& scale, float duration) {
  return tweenOf(what, &Transform::localScale, &Transform::setLocalScale, scale, duration);
}

Ref<Tween> turnTo(const Ref<Transform>& what, const Vec3& degrees, float duration) {
  return turn(what, degrees, duration, {});
}
Ref<Tween> turnLocalTo(const Ref<Transform>& what, const Vec3& degrees, float duration) {
  return turn(what, degrees, duration, {&Transform::localRotation, &Transform::setLocalRotation});
}
// The tween runs over angles, not rotations, so 720 degrees make two full rounds, where
// turnLocalTo would end where it began.
Ref<Tween> turnLocalBy(const Ref<Transform>& what, const Vec3& degrees, float duration) {
  // The angles are added step by step, since the shortest way to where the turn ends
  // may be another.
  struct Turned {
    Weak<Transform> what;
    Quat from;
  };
  // Shared by both closures, as the first stores the starting rotation that the second builds on.
  auto turned = std::make_shared<Turned>(Turned{what, {}});
  return tweenTo<Vec3>(
             [=] {
               // Reading the start value also notes the rotation, so this must run before the
               // first write.
               turned->from = turned->what->localRotation();
               return Vec3();
             },
             [=](const Vec3& by) { turned->what->setLocalRotation(turned->from * fromEuler(by)); },
             degrees, duration)
      ->owner(what);
}

Ref<Tween> fieldOfViewTo(const Ref<Camera>& what, float degrees, float duration) {
  Weak<Camera> camera = what;
  return tweenTo<float>([=] { return camera->fieldOfView; },
                        [=](float value) { camera->fieldOfView = value; }, degrees, duration)
      ->owner(what);
}

Ref<Tween> moveAlong(const Ref<Transform>& what, std::vector<Vec3> points, float duration,
                     PathOptions options) {
  return detail::launch(New<Path>(what, std::move(points), duration, options))->owner(what);
}

Ref<Tween> moveLookingAhead(const Ref<Transform>& what, std::vector<Vec3> points, float duration,
                            float ahead) {
  // Without turns, show would return before it looks ahead.
  PathOptions turning{.turns = true};
  return detail::launch(New<Path>(what, std::move(points), duration, turning, ahead))->owner(what);
}

Ref<Tween> shakePosition(const Ref<Transform>& what, float duration, const Shaking& shaking) {
  // The random points are drawn in this call, not when the tween begins. Working below the parent
  // keeps a parent's movement from counting as a move of the object.
  return swing(what, &Transform::localPosition, &Transform::setLocalPosition,
               shakes(duration, shaking), duration);
}
Ref<Tween> punchScale(const Ref<Transform>& what, float duration, const Shaking& shaking) {
  // The blows are added to the scale, not multiplied: a strength of 0.2 takes a scale of 1 to 1.2
  // at its peak.
  return swing(what, &Transform::localScale, &Transform::setLocalScale, blows(duration, shaking),
               duration);
}

}  // namespace engine
