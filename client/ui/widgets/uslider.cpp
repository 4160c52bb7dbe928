/*
 * Moves a slider to a value at once or in a glide. set limits the value, ends a running glide and
 * then chooses between the two, by bSliderByTween among other things. Dragging switches that flag
 * off for its duration, SetManualValue sets it for its call, and FinishGlide switches it on again
 * before it calls back.
 */
#include "client/ui/widgets/uslider.h"

#include "client/core/game_define.h"
#include "client/core/lua/guarded_listener.h"
#include "client/presentation/sound/audio_manager.h"
#include "engine/base/meanwhile.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"

namespace client::Vorn::UI {

float USlider::allowed(float value) const {
  LUA_METHOD(allowed, value);
  // The limit is a share of the maximum: 0.8 of 200 stops the slider at 160.
  return Slider::allowed(std::min(value, maxLimitValue * max()));
}

void USlider::set(float value, bool tell) {
  LUA_METHOD(set, value, tell);
  float target = allowed(value);
  KillTweener();
  // The first value passes even if it equals the present one, so that bInitValue_ gets set.
  if (bInitValue_ && this->value() == target) return;
  if (isDragged_ && this->value() != target) PlayDragSound();
  // Without subTween only a rise glides: 30 to 50 glides, 50 to 30 jumps.
  bool glides = bSliderByTween && bInitValue_ && object()->activeInHierarchy() &&
                (subTween || this->value() <= value);
  if (glides)
    return Glide(target, durcation, {this, [this, tell](float at) { Slider::set(at, tell); }},
                 none);
  bInitValue_ = true;
  Slider::set(target, tell);
}

void USlider::SetManualValue(float input, bool tweenAnim, const Delegate<void()>& tweenCb) {
  LUA_METHOD(SetManualValue, input, tweenAnim, tweenCb);
  bSliderTweenCb = tweenCb;
  bSliderByTween = tweenAnim;
  set(input, false);
  // A glide has started, and FinishGlide will make the callback at its end.
  if (tweener_) return;
  if (tweenAnim) return FinishGlide(none);  // the slider has this value already
  std::exchange(bSliderTweenCb, none)();
}

void USlider::LerpDownTween(float time, const Delegate<void(float value)>& updateCb,
                            const Delegate<void()>& finishCb) {
  LUA_METHOD(LerpDownTween, time, updateCb, finishCb);
  KillTweener();
  // The base class sets the value directly, where this class's set could start a glide of its own.
  Slider::set(0, false);
  auto step = [this, updateCb](float at) {
    Slider::set(at, false);
    updateCb(at);
  };
  // The time is both target and duration, so the slider gains one unit a second unless the limit
  // lowers the target.
  Glide(allowed(time), time, {this, step}, finishCb);
}

void USlider::Glide(float to, float seconds, const Delegate<void(float value)>& step,
                    const Delegate<void()>& finishCb) {
  LUA_METHOD(Glide, to, seconds, step, finishCb);
  tweener_ = engine::tweenTo<float>([this] { return value(); }, [step](float at) { step(at); }, to,
                                    seconds);
  tweener_->ease(easeLine)->owner(Ref<USlider>(this));
  tweener_->onComplete({this, [this, finishCb] { FinishGlide(finishCb); }});
}

// Ends a glide. The callbacks may start the next one, so nothing of this one may be left by then.
void USlider::FinishGlide(const Delegate<void()>& finishCb) {
  LUA_METHOD(FinishGlide, finishCb);
  tweener_ = none;
  bSliderByTween = true;
  // Taken out before finishCb runs, so a callback that finishCb sets for a new glide isn't called
  // for this one.
  Delegate<void()> tweenCb = std::exchange(bSliderTweenCb, none);
  engine::guarded("end of a fill", finishCb);
  tweenCb();
}

void USlider::KillTweener() {
  LUA_METHOD(KillTweener);
  engine::kill(std::exchange(tweener_, none));
}

void USlider::AddListener(const Delegate<void(float value)>& action) {
  LUA_METHOD(AddListener, action);
  onChanged.add(lua::guardedListener(action));
}
void USlider::RemoveListener(const Delegate<void(float value)>& action) {
  LUA_METHOD(RemoveListener, action);
  onChanged.remove(action);
}

void USlider::onDrag(engine::PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  if (event.pressed != object()) return;
  // Without the glide the slider keeps up with the pointer, and isDragged_ lets set play the
  // sound.
  engine::Meanwhile dragging(isDragged_, true), directly(bSliderByTween, false);
  Slider::onDrag(event);
}

void USlider::PlayDragSound() {
  LUA_METHOD(PlayDragSound);
  float now = engine::Time::unscaledNow();
  // Zero means no sound yet. After one at 1.0 seconds, a change at 1.1 is silent and one at 1.2
  // sounds.
  if (lastDragTime_ != 0 && now - lastDragTime_ <= 0.15f) return;
  lastDragTime_ = now;
  AudioManager::Instance()->PlayUISound(GameDefine::sliderDragClipPath);
}

void USlider::onDestroy() {
  LUA_METHOD(onDestroy);
  KillTweener();
}

REGISTER_TYPE(USlider);

}  // namespace client::Vorn::UI
