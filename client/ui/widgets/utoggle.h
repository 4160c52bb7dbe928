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

// A switch that is on or off, and shows it in many ways: by a mark, colours, a second image,
// objects that come and go, and tweens of its own or of its panel. In a group one of several
// toggles is on.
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
  void silentSet(bool value, bool rePlay);  // tells nobody, and ends the tweens at once
  void ForceSet(bool value);  // tells of the state and plays the tweens even when it stays the same

  Ref<UToggleGroup> group() const;
  void group(const Ref<UToggleGroup>& value);
  // Leaves the toggle's group, and joins the new one, or the old one again.
  void SetToggleGroup(const Ref<UToggleGroup>& newGroup, bool setMemberValue);

  void AddListener(const Delegate<void(bool on)>& action);
  void RemoveListener(const Delegate<void(bool on)>& action);
  void RemoveAllListeners();

  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;
  void onSubmit(engine::PointerEvent& event) override;

  // Hidden objects above the toggle leave marks here.
  engine::CanvasElement* canvasElement() override { return this; }
  void EraseElement(int depth) override;
  void ResetElement(int depth) override;
  bool ElementValid(bool render) const override;
  bool IsElementCulled() const;
  virtual std::string maskToString() const;

  ToggleTransition toggleTransition = ToggleTransition::Fade;
  Weak<engine::Graphic> graphic;  // the mark, which shows only while the toggle is on
  Weak<engine::CanvasGroup> canvasGroup;
  float selectedAlpha = 1, disabledAlpha = 1;
  Weak<engine::Graphic> m_Graphic;  // the graphic that has `OnColor` or `OffColor`
  engine::Color OnColor = engine::Color::black, OffColor = engine::Color::white;
  Weak<UImage> viceImage;  // the image that shows the sprite `viceImageOn` or `viceImageOff`
  std::string viceImageOn, viceImageOff;
  SceneObjects controlObjs;         // objects that show while the toggle is on
  SceneObjects reverseControlObjs;  // objects that show while the toggle is off
  SceneObjects tweenAnimation;      // objects whose tweens follow the toggle
  // Groups of tweens of the toggle's panel; 0 for none.
  int activeTweenGroup = 0, hideTweenGroup = 0;
  ConstDefine::TweenScaleTarget tweenScaleTarget = ConstDefine::TweenScaleTarget::All;
  float tweenTime = 0.2f;
  bool muteToggleSound = false;
  std::string clickClipPath, clickOffClipPath;  // sounds of the toggle; the common one when empty
  ToggleEvent onValueChanged;
  // Bits: 4 lets each direction play its tweens only once; 2 and 1 then tell that forward and
  // backward are still to come.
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
  // Lets the group correct the new state. Answers whether the group is to be told of it.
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
