#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/object.h"
#include "engine/motion/tween.h"

namespace client::Vorn::UI {

class UToggle;

// Keeps one of its toggles on, or several, moves a marker to it, and tells the rules the numbers of those
// that are on.
class UToggleGroup : public engine::Component {
 public:
  using Toggles = std::vector<Ref<UToggle>>;

  UToggleGroup();

  // For its toggles.
  void RegisterToggle(const Ref<UToggle>& toggle);
  void UnregisterToggle(const Ref<UToggle>& toggle);
  Toggles FillBeforeItWakes();  // the rules choose already
  void NotifyToggleOn(const Ref<UToggle>& toggle);
  void NotifyToggleOff(const Ref<UToggle>& toggle);
  bool Has(const Ref<UToggle>& toggle) const;

  // In the order of the screen.
  bool AnyTogglesOn() const;
  Toggles ActiveToggles() const;
  Ref<UToggle> FirstActiveToggle() const;

  // Places count from 0.
  void SelectIndex(int index, bool silentSet, bool tweenMove, bool rePlay);
  void ResetGroup();        // to the first one
  void SetAllTogglesOff();  // whatever the group allows
  void ActiveAll();         // only where several may be on, like the next one
  void disActiveAll();
  void SetToggleCanClick(bool canClick);

  // Numbers count from 1 in the order of the screen, unless they are set.
  void rebindGroup();
  void SetChildToggle(const Ref<UToggle>& child, int index);
  void RemoveToggleByIndex(int index);

  bool allowSwitchOff() const;
  void allowSwitchOff(bool value);

  bool allowMultipleSelection = false;
  Weak<engine::Transform> moveGraphic;  // the marker
  bool verticalMove = true;
  float tweenTime = 0.2f;
  engine::Ease easeType = engine::Ease::OutBack;
  Delegate<void(std::vector<int> numbers)> OnToggleChange;
  BOOST_DESCRIBE_CLASS(UToggleGroup, (engine::Component),
                       (allowMultipleSelection, moveGraphic, verticalMove, tweenTime, easeType,
                        OnToggleChange),
                       (), (m_AllowSwitchOff))

 protected:
  void wake() override;
  void lateUpdate() override;
  void onDestroy() override;

 private:
  void autoFillGroup();
  void Check(const Ref<UToggle>& toggle) const;
  void Report();
  std::vector<int> Numbers() const;
  void MoveGraphicToTraget(const Ref<engine::Transform>& transform, bool tweenMove);
  // They may change while somebody is told.
  Toggles Registered() const;

  bool m_AllowSwitchOff = false;
  bool isFilled_ = false;
  int choices_ = 0;                     // so far: the last one counts, also when it answers another
  std::vector<Weak<UToggle>> toggles_;  // in the order of the screen
  std::unordered_map<int, int> indexIdMap_;  // by the toggle's id
  std::vector<int> told_;                    // last
  bool tells_ = false;
  Ref<engine::Tween> playMoveTween_;
  Weak<engine::Transform> marked_;  // the toggle at which the marker is, and where that was
  engine::Vec2 markedPlace_;
};

}  // namespace client::Vorn::UI
