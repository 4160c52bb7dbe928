#pragma once
#include <functional>

#include "client/ui/panels/tweens/utween.h"
#include "client/ui/widgets/own_scale.h"

namespace client {

// A tween that takes one value of its target from one state to the other. Each kind says how that
// value is read and written.
template <class Kind, auto read, auto write>
class TweenValue : public UTween {
 public:
  using T = std::remove_cvref_t<std::invoke_result_t<decltype(read), const engine::Transform&>>;

  T from{}, to{};
  BOOST_DESCRIBE_CLASS(TweenValue, (UTween), (from, to), (), ())

 protected:
  Ref<engine::Tween> InitializedTweener() override {
    LUA_METHOD(InitializedTweener);
    return TweenTo(to);
  }
  Ref<engine::Tween> InitializedBackTweener() override {
    LUA_METHOD(InitializedBackTweener);
    return TweenTo(from);
  }
  void setFromState() override {
    LUA_METHOD(setFromState);
    std::invoke(write, *TargetTrans(), from);
  }
  void SetToState() override {
    LUA_METHOD(SetToState);
    std::invoke(write, *TargetTrans(), to);
  }

  virtual Ref<engine::Tween> TweenTo(T aim) const {
    LUA_METHOD(TweenTo, aim);
    Weak<engine::Transform> target = TargetTrans();
    return engine::tweenTo<T>([=] { return std::invoke(read, *target.lock()); },
                              [=](const T& value) { std::invoke(write, *target.lock(), value); },
                              aim, duration)
        ->owner(target.lock());
  }
};

namespace detail {

// Moves an object within its parent.
void Move(engine::Transform& place, const engine::Vec3& position);
void MoveInWorld(engine::Transform& place, const engine::Vec3& position);
float Scale(const engine::Transform& place);
// Sets the same scale of an object on each axis.
void SetScale(engine::Transform& place, float scale);

// Reads and writes one axis of a vector.
template <auto read, auto write, auto axis>
struct Along {
  static float Get(const engine::Transform& place) { return std::invoke(read, place).*axis; }
  static void Set(engine::Transform& place, float value) {
    auto all = std::invoke(read, place);
    all.*axis = value;
    std::invoke(write, place, all);
  }
};
template <auto axis>
using ScaleAlong = Along<&OwnScale, &SetOwnScale, axis>;
template <auto axis>
using AnchorAlong =
    Along<&engine::Transform::anchoredPosition, &engine::Transform::setAnchoredPosition, axis>;

}  // namespace detail

// Moves an object within its parent.
class TweenLocalPosition
    : public TweenValue<TweenLocalPosition, &engine::Transform::localPosition, &detail::Move> {
 public:
  BOOST_DESCRIBE_CLASS(TweenLocalPosition, (TweenValue), (), (), ())
};

// Moves an object in the world.
class TweenPosition
    : public TweenValue<TweenPosition, &engine::Transform::position, &detail::MoveInWorld> {
 public:
  BOOST_DESCRIBE_CLASS(TweenPosition, (TweenValue), (), (), ())
};

// Turns an object within its parent, by degrees and the shortest way.
class TweenRotation : public TweenValue<TweenRotation, &engine::Transform::localEulerAngles,
                                        &engine::Transform::setLocalEulerAngles> {
 public:
  BOOST_DESCRIBE_CLASS(TweenRotation, (TweenValue), (), (), ())

 protected:
  Ref<engine::Tween> TweenTo(engine::Vec3 aim) const override;
};

class TweenScale : public TweenValue<TweenScale, &detail::Scale, &detail::SetScale> {
 public:
  BOOST_DESCRIBE_CLASS(TweenScale, (TweenValue), (), (), ())
};
class TweenScaleX : public TweenValue<TweenScaleX, &detail::ScaleAlong<&engine::Vec3::x>::Get,
                                      &detail::ScaleAlong<&engine::Vec3::x>::Set> {
 public:
  BOOST_DESCRIBE_CLASS(TweenScaleX, (TweenValue), (), (), ())
};
class TweenScaleY : public TweenValue<TweenScaleY, &detail::ScaleAlong<&engine::Vec3::y>::Get,
                                      &detail::ScaleAlong<&engine::Vec3::y>::Set> {
 public:
  BOOST_DESCRIBE_CLASS(TweenScaleY, (TweenValue), (), (), ())
};

// Gives the size of an object a blow, from which it swings back.
class TweenPunchScale : public TweenValue<TweenPunchScale, &detail::Scale, &detail::SetScale> {
 public:
  BOOST_DESCRIBE_CLASS(TweenPunchScale, (TweenValue), (), (), ())

 protected:
  Ref<engine::Tween> TweenTo(float aim) const override;
};

// Changes the size of a rectangle.
class TweenSize : public TweenValue<TweenSize, &engine::Transform::sizeDelta,
                                    &engine::Transform::setSizeDelta> {
 public:
  BOOST_DESCRIBE_CLASS(TweenSize, (TweenValue), (), (), ())
};
class TweenAnchPosition : public TweenValue<TweenAnchPosition, &engine::Transform::anchoredPosition,
                                            &engine::Transform::setAnchoredPosition> {
 public:
  BOOST_DESCRIBE_CLASS(TweenAnchPosition, (TweenValue), (), (), ())
};
class TweenAnchPositionX
    : public TweenValue<TweenAnchPositionX, &detail::AnchorAlong<&engine::Vec2::x>::Get,
                        &detail::AnchorAlong<&engine::Vec2::x>::Set> {
 public:
  BOOST_DESCRIBE_CLASS(TweenAnchPositionX, (TweenValue), (), (), ())
};
class TweenAnchPositionY
    : public TweenValue<TweenAnchPositionY, &detail::AnchorAlong<&engine::Vec2::y>::Get,
                        &detail::AnchorAlong<&engine::Vec2::y>::Set> {
 public:
  BOOST_DESCRIBE_CLASS(TweenAnchPositionY, (TweenValue), (), (), ())
};

}  // namespace client
