/*
 * Runs a button's clicks, sounds, press scaling and sprites. A click passes the screen's ban, the
 * check for listeners and the cooldown before it is heard and handed to the base button. Changes
 * of state swap sprites by name on a UImage and go to the base class otherwise. The last sprite
 * name set here is remembered, which tells the button's own changes from those made elsewhere.
 */
#include "client/ui/widgets/ubutton.h"

#include "client/core/lua/guarded_listener.h"
#include "client/core/lua_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/scene/uinput.h"
#include "client/ui/widgets/press_scale.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::PointerEvent;

void UButton::AddListener(const Delegate<void()>& action) {
  LUA_METHOD(AddListener, action);
  onClick.add(lua::guardedListener(action));
  ++listenEventCount;
}

void UButton::RemoveListener(const Delegate<void()>& action) {
  LUA_METHOD(RemoveListener, action);
  onClick.remove(action);
  // Stays at zero or above, since a click adds up the three counts and compares the sum with zero.
  listenEventCount = std::max(0, listenEventCount - 1);
}

void UButton::RemoveAllListener() {
  LUA_METHOD(RemoveAllListener);
  listenEventCount = 0;
  onClick.clear();
}

void UButton::SetGray(bool isShow, bool isCanClick) {
  LUA_METHOD(SetGray, isShow, isCanClick);
  // A gray button keeps the look that it has now, so it first takes its normal one, not that under
  // a finger.
  if (!isGray) Button::changeState(State::Normal, true);
  // Read before the transition is set to None below, which would make this false.
  bool hasOwnSprite = unpackImage && transition == Transition::Sprite;
  // Only a sprite that the button set itself is put back; a picture given from elsewhere since
  // then stays.
  if (hasOwnSprite && unpackImage->spriteName() == shownSpriteName_) {
    unpackImage->spriteName(normalSpriteName);
  }
  isGray = isShow;
  if (Ref<UImage> image = refCast<UImage>(target())) {
    transition = Transition::None;
    image->SetGray(isShow);
  }
  // A gray button with isCanClick still takes clicks, and then plays the disabled sound.
  setInteractable(!isShow || isCanClick);
}

void UButton::SetTweenScale(float scale) {
  LUA_METHOD(SetTweenScale, scale);
  tweenScale = scale;
}

// Fingers on the button

void UButton::onPointerDown(PointerEvent& event) {
  LUA_METHOD(onPointerDown, event);
  Button::onPointerDown(event);
  if (!isPressed()) return;
  // With a tweenScale of 1 the pressed button shrinks to 0.95, and the release brings it back to
  // 1.
  scaleDownTween_ = PressScale(*this, tweenScaleTarget, tweenScale - 0.05f, tweenTime);
}

void UButton::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  // Read before the base class handles the release, which ends the press.
  const bool counts = isPressed();
  Button::onPointerUp(event);
  if (counts) scaleUpTween_ = PressScale(*this, tweenScaleTarget, tweenScale, tweenTime);
}

void UButton::onPointerClick(PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  if (UInput::Instance()->banTapScreen) return;
  // Stands before the cooldown, so a hint neither waits for it nor starts it.
  if (listenEventCount + longPressListenEventCount + upDownEventCount == 0) return ShowHint();
  if (event.time - lastClickTime_ < GameDefine::BtnClickCD) return;
  // Set only for a click that counts, so quick taps in between don't prolong the wait.
  lastClickTime_ = event.time;
  PlayClickSound();
  Button::onPointerClick(event);
}

void UButton::ShowHint() {
  LUA_METHOD(ShowHint);
  Ref<LuaManager> rules = LuaManager::InstanceIfAlive();
  if (!tipUnActiveFunc || !rules) return;
  rules->CallLuaFunc("showHintTip", {unOpenFunStr.empty() ? "unOpenFunc" : unOpenFunStr});
}

void UButton::PlayClickSound() {
  LUA_METHOD(PlayClickSound);
  if (muteBtnSound) return;
  std::string own = clickClipPath.empty() ? GameDefine::Btn_ClickClipPath : clickClipPath;
  AudioManager::Instance()->PlayUISound(isGray ? GameDefine::Btn_disableClipPath : own);
}

// The button's look

void UButton::changeState(State state, bool atOnce) {
  LUA_METHOD(changeState, state, atOnce);
  if (!object() || !object()->activeInHierarchy()) return;
  Ref<UImage> image = unpackImage;
  if (transition != Transition::Sprite || !image) {
    if (!isGray) Button::changeState(state, atOnce);
    return;
  }
  // The rules may have given the image another picture since the last state.
  const std::string now = image->spriteName();
  // If the button last set "a" and the image now has "b", then "b" becomes the normal sprite, to
  // which a release returns.
  if (!now.empty() && now != shownSpriteName_) normalSpriteName = now;
  // A state without a sprite of its own looks like the normal one, whatever came before.
  const std::string own = state == State::Disabled  ? DissSpriteName
                          : state == State::Pressed ? PressSpriteName
                                                    : "";
  if (!own.empty()) {
    // An image without a sprite gets one only here; the normal state leaves it empty.
    image->spriteName(own);
  } else if (!image->spriteName().empty()) {
    image->spriteName(normalSpriteName);
  }
  shownSpriteName_ = image->spriteName();
}

void UButton::wake() {
  LUA_METHOD(wake);
  Button::wake();
  unpackImage = refCast<UImage>(target());
  if (unpackImage && !unpackImage->spriteName().empty()) {
    // Both names start out equal to the image's, so the first change of state doesn't take it for
    // a new picture.
    normalSpriteName = shownSpriteName_ = unpackImage->spriteName();
  }
}

void UButton::onDestroy() {
  LUA_METHOD(onDestroy);
  RemoveAllListener();
  engine::kill(scaleDownTween_);
  engine::kill(scaleUpTween_);
}

REGISTER_TYPE(UButton);

}  // namespace client::Vorn::UI
