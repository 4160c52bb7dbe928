// How roles fade, when they die and when they are told to.
#include <algorithm>

#include "client/presentation/baked/bake_role_controller.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"

namespace client {
namespace {

constexpr float deathFade = 0.5f;  // last seconds of the death clip, in which the role fades

}  // namespace

void BakeRoleController::Death(const Delegate<void()>& callback) {
  LUA_METHOD(Death, callback);
  if (IsDead()) return callback();
  engine::kill(diedTweener_);
  Delegate<void()> earlier = std::exchange(diedCallback_, callback);
  PlayAnim(AnimType::Death, 0, AnimLayer::Layer0, true);
  RepareAlpha();
  SetAlpha(alpha_);  // the role may have only begun to appear
  diedTweener_ = FadeTo(1, 0, deathFade)->delay(GetPlayTime(AnimType::Death) - deathFade);
  diedTweener_->onComplete({this, [this] {
                              diedTweener_ = none;
                              EndFade();
                              std::exchange(diedCallback_, none)();
                            }});
  earlier();  // whoever waits for an earlier death hears of it, and may take the model back
}

void BakeRoleController::ToSetToTransparent(float start, float end, float time,
                                            const Delegate<void()>& back,
                                            const Delegate<void()>& unload) {
  LUA_METHOD(ToSetToTransparent, start, end, time, back, unload);
  engine::kill(transparentTweener_);
  transparentCallback_ = back;
  unloadAction_ = unload;
  RepareAlpha();
  start = std::min(start, alpha_);  // a role that goes may have only begun to appear
  SetAlpha(start);                  // this frame already shows the first alpha
  transparentTweener_ = FadeTo(start, end, time);
  // The fade is forgotten first, since the callback may begin the next one.
  transparentTweener_->onComplete({this, [this] {
                                     transparentTweener_ = none;
                                     unloadAction_ = none;
                                     EndFade();
                                     std::exchange(transparentCallback_, none)();
                                   }});
}

Ref<engine::Tween> BakeRoleController::FadeTo(float start, float end, float time) {
  LUA_METHOD(FadeTo, start, end, time);
  auto tween = engine::tweenTo<float>([start] { return start; },
                                      [this](float alpha) { SetAlpha(alpha); }, end, time);
  return tween->owner(Ref<engine::Entity>(this));
}

// Shows the model fully again, unless the other fade still runs, as when somebody dies
// while he appears.
void BakeRoleController::EndFade() {
  LUA_METHOD(EndFade);
  if (!diedTweener_ && !transparentTweener_) ResetAlpha();
}

void BakeRoleController::RepareAlpha() {
  LUA_METHOD(RepareAlpha);
  if (player_) player_->RepareAlpha();
}
void BakeRoleController::SetAlpha(float alpha) {
  LUA_METHOD(SetAlpha, alpha);
  alpha_ = alpha;
  if (player_) player_->SetAlpha(alpha);
}
void BakeRoleController::ResetAlpha() {
  LUA_METHOD(ResetAlpha);
  alpha_ = 1;
  if (player_) player_->ResetAlpha();
}

void BakeRoleController::OnCollect() {
  LUA_METHOD(OnCollect);
  engine::kill(std::exchange(transparentTweener_, none));
  engine::kill(std::exchange(diedTweener_, none));
  diedCallback_ = transparentCallback_ = unloadAction_ = none;
}

void BakeRoleController::AutoRecovery() {
  LUA_METHOD(AutoRecovery);
  Delegate<void()> unload = unloadAction_;
  OnCollect();
  ResetAlpha();
  Disable();
  unload();
}

}  // namespace client
