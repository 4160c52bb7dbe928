/*
 * Plays three kinds of animation on a component's own object: a move, a fade of its graphic and a
 * change of size. Play puts the object into its start state and then hands a new engine tween to
 * Launch, which kills the former one before it keeps the new one. Disabling the component kills
 * the tween as well.
 */
#include "client/ui/panels/tweens/tween_base.h"

#include "client/core/engine_object_extensions.h"
#include "client/ui/widgets/own_scale.h"
#include "engine/base/record.h"

namespace client {

void TweenBase::onEnable() {
  LUA_METHOD(onEnable);
  if (IsAwakePlay) Play();
}
void TweenBase::onDisable() {
  LUA_METHOD(onDisable);
  Kill();
}

void TweenBase::Kill() {
  LUA_METHOD(Kill);
  // tween_ is empty before the kill begins, so a second Kill has nothing left to end.
  engine::kill(std::exchange(tween_, none));
}

void TweenBase::Launch(const Ref<engine::Tween>& tween) {
  LUA_METHOD(Launch, tween);
  Kill();
  // The start state is set before this, so the object waits in it through the delay.
  tween_ = tween->delay(delay)->ease(ease);
}

void TweenLocalPos::Play() {
  LUA_METHOD(Play);
  auto move = [place = transform()](engine::Vec3 to) {
    EngineObjectExtensions::MoveUI(place, to, true);
  };
  move(start);
  // Completion takes callBack out before calling it, so it runs once and may set another for the
  // next play.
  Launch(engine::tweenTo<engine::Vec3>([place = transform()] { return place->localPosition(); },
                                       move, end, duration)
             ->owner(transform())
             ->onComplete({this, [this] { std::exchange(callBack, none)(); }}));
}

void TweenLocalPos::SetAction(const Delegate<void()>& callback) {
  LUA_METHOD(SetAction, callback);
  callBack = callback;
}

void TweenToAlpha::Play() {
  LUA_METHOD(Play);
  Weak<engine::Graphic> graphic = object()->get<engine::Graphic>();
  if (!graphic) return;
  auto show = [graphic](float alpha) {
    engine::Color color = graphic->color();
    color.a = alpha;
    graphic->setColor(color);
  };
  show(start);
  Launch(engine::tweenTo<float>([graphic] { return graphic->color().a; }, show, end, duration)
             ->owner(graphic.lock()));
}

TweenToScale::TweenToScale() {
  LUA_CONSTRUCTOR(TweenToScale);
  ease = engine::Ease::Linear;
}

void TweenToScale::Play() {
  LUA_METHOD(Play);
  SetOwnScale(*transform(), {start, start, start});
  Launch(OwnScaleTo(transform(), engine::Vec3::one * end, duration)
             ->loops(loopCount, loopType)
             ->onComplete({this, [this] { std::exchange(finishCb, none)(); }}));
}

REGISTER_TYPE(TweenLocalPos);
REGISTER_TYPE(TweenToAlpha);
REGISTER_TYPE(TweenToScale);

}  // namespace client
