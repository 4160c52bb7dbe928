/*
 * Fades a CanvasGroup or, without one, a graphic on the same object between two alpha values.
 * FindPicture looks both up and keeps them, and the tween reads through Alpha and writes through
 * Show.
 */
#include "client/ui/panels/tweens/tween_alpha.h"

#include "engine/base/record.h"

namespace client {

void TweenAlpha::wake() {
  LUA_METHOD(wake);
  FindPicture();
  if (!group_ && !graphic_)
    engine::Log::error("不存在grahpic 或者 CanvasGroup" + name() +
                       " (the tween needs a picture, a text or a CanvasGroup beside it)");
  UTween::wake();
}

// Finds what is to be faded, when the tween wakes or is first used.
void TweenAlpha::FindPicture() {
  LUA_METHOD(FindPicture);
  // As long as neither is found, each call searches again, so one that is added later is still
  // picked up.
  if (group_ || graphic_) return;
  group_ = object()->get<engine::CanvasGroup>();
  graphic_ = object()->get<engine::Graphic>();
}

Ref<engine::Tween> TweenAlpha::InitializedTweener() {
  LUA_METHOD(InitializedTweener);
  return FadeTo(toAlpha);
}
Ref<engine::Tween> TweenAlpha::InitializedBackTweener() {
  LUA_METHOD(InitializedBackTweener);
  return FadeTo(fromAlpha);
}
void TweenAlpha::setFromState() {
  LUA_METHOD(setFromState);
  Show(fromAlpha);
}
void TweenAlpha::SetToState() {
  LUA_METHOD(SetToState);
  Show(toAlpha);
}

Ref<engine::Tween> TweenAlpha::FadeTo(float alpha) {
  LUA_METHOD(FadeTo, alpha);
  // Doesn't search by itself, so there is no tween until wake or Show has found something to fade.
  if (!group_ && !graphic_) return none;
  // Both lambdas hold a bare `this`, so the tween must not outlast the component, which is named
  // as its owner.
  return engine::tweenTo<float>([this] { return Alpha(); }, [this](float now) { Show(now); }, alpha,
                                duration)
      ->owner(Ref(this));
}

float TweenAlpha::Alpha() const {
  LUA_METHOD(Alpha);
  // The group comes first here as in Show, so that the value read is the one being written.
  if (group_) return group_->alpha;
  return graphic_ ? graphic_->alpha() : 0;
}

void TweenAlpha::Show(float alpha) {
  LUA_METHOD(Show, alpha);
  FindPicture();
  if (group_) {
    group_->alpha = alpha;
  } else if (graphic_) {
    graphic_->setAlpha(alpha);
  }
}

REGISTER_TYPE(TweenAlpha);

}  // namespace client
