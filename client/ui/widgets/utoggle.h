#pragma once
#include <vector>

#include "client/core/const_define.h"
#include "client/ui/widgets/uimage.h"
#include "engine/base/describe.h"
#include "engine/ui/changes.h"
#include "engine/ui/selectable.h"

namespace client {

class UTween;
namespace UI::StaticBindComponent {
class UIPrefabManifest;
}

namespace Vorn::UI {

class UToggleGroup;

// Is on or off, and shows it in many ways: by a mark, colours, a second image, objects that come and go,
// and tweens of its own or of its panel. In a group one of several is on.
class UToggle : public engine::Selectable,
                public engine::ClickHandler,
                public engine::SubmitHandler,
                public engine::CanvasElement {
 public:
  DEFINE_NESTED_ENUM(ToggleTransition, None, Fade)
  using ToggleEvent = DelegateList<void(bool on)>;
  using SceneObjects = std::vector<Weak<engine::SceneObject>>;

  bool isOn() const;
  void isOn(bool value);
  void Set(bool value);
  void silentSet(bool value, bool rePlay);  // nobody is told, and tweens end at once
  void ForceSet(bool value);                // also when it is so already

  Ref<UToggleGroup> group() const;
  void group(const Ref<UToggleGroup>& value);
  // Leaves its group, and joins the new one, or the old one again.
  void SetToggleGroup(const Ref<UToggleGroup>& newGroup, bool setMemberValue);

  void AddListener(const Delegate<void(bool on)>& action);
  void RemoveListener(const Delegate<void(bool on)>& action);
  void RemoveAllListeners();

  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;
  void onSubmit(engine::PointerEvent& event) override;

  // Hidden objects above it leave their marks.
  engine::CanvasElement* canvasElement() override { return this; }
  void EraseElement(int depth) override;
  void ResetElement(int depth) override;
  bool ElementValid(bool render) const override;
  bool IsElementCulled() const;
  virtual std::string maskToString() const;

  ToggleTransition toggleTransition = ToggleTransition::Fade;
  Weak<engine::Graphic> graphic;  // the mark, which shows only while it is on
  Weak<engine::CanvasGroup> canvasGroup;
  float selectedAlpha = 1, disabledAlpha = 1;
  Weak<engine::Graphic> m_Graphic;  // has one colour or the other
  engine::Color OnColor = engine::Color::black, OffColor = engine::Color::white;
  Weak<UImage> viceImage;  // has one sprite or the other
  std::string viceImageOn, viceImageOff;
  SceneObjects controlObjs;                      // shown while it is on
  SceneObjects reverseControlObjs;               // shown while it is off
  SceneObjects tweenAnimation;                   // whose tweens follow it
  int activeTweenGroup = 0, hideTweenGroup = 0;  // of its panel; 0: none
  ConstDefine::TweenScaleTarget tweenScaleTarget = ConstDefine::TweenScaleTarget::All;
  float tweenTime = 0.2f;
  bool muteToggleSound = false;
  std::string clickClipPath, clickOffClipPath;  // else the common sound
  ToggleEvent onValueChanged;
  // 4: each direction plays its tweens once only. Then 2 and 1: forward and backward are still to come.
  int tweenPlayLoopState = 0;
  BOOST_DESCRIBE_CLASS(UToggle, (engine::Selectable),
                       (toggleTransition, graphic, canvasGroup, selectedAlpha, disabledAlpha,
                        m_Graphic, OnColor, OffColor, viceImage, viceImageOn, viceImageOff,
                        controlObjs, reverseControlObjs, tweenAnimation, activeTweenGroup,
                        hideTweenGroup, tweenScaleTarget, tweenTime, muteToggleSound, clickClipPath,
                        clickOffClipPath, onValueChanged, tweenPlayLoopState),
                       (), (m_IsOn, m_Group))

 protected:
  void wake() override;
  void onEnable() override;
  void start() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  void Set(bool value, bool sendCallback, bool rePlay, bool bPlayTween);
  void FindGroup();
  // What the group makes of the new state; whether it is to be told.
  bool FollowGroup(bool sendCallback);
  void ShowState();
  void PlayEffect(bool instant);
  void FindTweens();
  void PlayTweens(bool bPlayTween);
  void PlayPanelTweens(bool bPlayTween);
  bool MayPlay() const;

  bool m_IsOn = false;
  Weak<UToggleGroup> m_Group;
  std::vector<Weak<UTween>> tweenControls_;
  Weak<client::UI::StaticBindComponent::UIPrefabManifest> rootManifest_;
  double lastClickTime_ = 0;
  engine::Changes<bool> changes_;
  uint32_t cullMask_ = 0;
};

}  // namespace Vorn::UI
}  // namespace client
