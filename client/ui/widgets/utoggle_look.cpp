// The part of UToggle that shows its state.
#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/tweens/utween.h"
#include "client/ui/widgets/press_scale.h"
#include "client/ui/widgets/utoggle.h"

namespace client::Vorn::UI {

namespace {

void ShowAll(const UToggle::SceneObjects& objects, bool visible) {
  for (const Ref<engine::SceneObject> object : objects) {
    if (object) EngineObjectExtensions::SetUIActive(object, visible);
  }
}

}  // namespace

void UToggle::ShowState() {
  LUA_METHOD(ShowState);
  if (m_Graphic) m_Graphic->setColor(m_IsOn ? OnColor : OffColor);
  if (viceImage) {
    viceImage->spriteName(m_IsOn ? viceImageOn : viceImageOff);
    // Has to follow the new sprite name, since the size is taken from the sprite.
    viceImage->setNativeSize();
  }
  if (canvasGroup) canvasGroup->alpha = m_IsOn ? selectedAlpha : disabledAlpha;
  ShowAll(controlObjs, m_IsOn);
  ShowAll(reverseControlObjs, !m_IsOn);
}

void UToggle::PlayEffect(bool instant) {
  LUA_METHOD(PlayEffect, instant);
  Ref<engine::Graphic> mark = graphic;
  if (!mark) return;
  mark->fadeAlpha(m_IsOn ? 1 : 0, instant ? 0 : tweenTime);
  if (!m_IsOn) return;
  // Going on, the mark springs from 0.95 to full size; going off, it only fades.
  SetOwnScale(*mark->transform(), engine::Vec3::one * 0.95f);
  OwnScaleTo(mark->transform(), engine::Vec3::one, tweenTime)->ease(engine::Ease::InOutElastic);
}

bool UToggle::MayPlay() const {
  LUA_METHOD(MayPlay);
  // Bit 4 turns the limit on; then 2 permits tweens for on and 1 for off. So 0 to 3 play both
  // ways, 4 plays neither, 5 only off, 6 only on, and 7 both.
  return !(tweenPlayLoopState & 4) || (tweenPlayLoopState & (m_IsOn ? 2 : 1));
}

void UToggle::PlayTweens(bool bPlayTween) {
  LUA_METHOD(PlayTweens, bPlayTween);
  if (!MayPlay()) return;
  // Goes over a copy, since a callback of a tween may switch the toggle again.
  for (const Ref<UTween> tween : std::vector(tweenControls_)) {
    if (tween) m_IsOn ? tween->Restart(!bPlayTween) : tween->backPlay(!bPlayTween);
  }
}

void UToggle::PlayPanelTweens(bool bPlayTween) {
  LUA_METHOD(PlayPanelTweens, bPlayTween);
  int now = m_IsOn ? activeTweenGroup : hideTweenGroup;
  int before = m_IsOn ? hideTweenGroup : activeTweenGroup;
  if (!rootManifest_ || now == 0) return;
  // Finishes the opposite group first, so that its tweens don't work against those of the new
  // state. Group 0 stands for none, and without a group for the new state nothing here runs.
  if (before != 0) rootManifest_->ImmediateFinishTweenByGroup(before, true);
  if (bPlayTween && MayPlay()) {
    rootManifest_->PlayUITweenByGroup(now, none, true);
  } else {
    rootManifest_->ImmediateFinishTweenByGroup(now, true);
  }
}

// Marks that hidden objects above the toggle leave

void UToggle::EraseElement(int depth) {
  LUA_METHOD(EraseElement, depth);
  // Depths share 32 bits, so 33 sets the same mark as 1.
  cullMask_ |= 1u << (depth & 31);
}

void UToggle::ResetElement(int depth) {
  LUA_METHOD(ResetElement, depth);
  // A negative depth clears all marks. With marks at 0 and 3, resetting 3 leaves the one at 0, and
  // the toggle stays culled.
  cullMask_ = depth < 0 ? 0 : cullMask_ & ~(1u << (depth & 31));
}

bool UToggle::ElementValid(bool render) const {
  LUA_METHOD(ElementValid, render);
  return render || !IsElementCulled();
}

bool UToggle::IsElementCulled() const { LUA_GET(IsElementCulled, cullMask_ != 0); }

std::string UToggle::maskToString() const {
  LUA_METHOD(maskToString);
  std::string bits;
  // Each bit goes in front of the lower ones, so a mask of 5 reads 101.
  for (uint32_t left = cullMask_; left != 0; left >>= 1) bits.insert(0, left & 1 ? "1" : "0");
  return "掩码：" + (bits.empty() ? "0" : bits);
}

}  // namespace client::Vorn::UI
