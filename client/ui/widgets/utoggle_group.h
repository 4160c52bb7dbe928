#pragma once
#include <unordered_map>
#include <vector>

#include "client/core/object.h"
#include "engine/motion/tween.h"

namespace client::Vorn::UI {

class UToggle;

// A row of toggles of which one is on, or several. The group moves a marker to the one that is on,
// and tells the rules the numbers of those that are on.
class UToggleGroup : public engine::Component {
 public:
  using Toggles = std::vector<Ref<UToggle>>;

  UToggleGroup();

  // The functions below are called by the group's toggles.
  void RegisterToggle(const Ref<UToggle>& toggle);
  void UnregisterToggle(const Ref<UToggle>& toggle);
  // The group's toggles, also for rules that choose before the group wakes.
  Toggles FillBeforeItWakes();
  void NotifyToggleOn(const Ref<UToggle>& toggle);
  void NotifyToggleOff(const Ref<UToggle>& toggle);
  bool Has(const Ref<UToggle>& toggle) const;
  // The toggle that was chosen last, if the group didn't have it then, as while it hides.
  Ref<UToggle> ChosenAway() const;
  void ChosenAway(const Ref<UToggle>& value);

  // Toggles that are on, in the order of the screen.
  bool AnyTogglesOn() const;
  Toggles ActiveToggles() const;
  Ref<UToggle> FirstActiveToggle() const;

  // Switches the toggle at this place on. Places count from 0.
  void SelectIndex(int index, bool silentSet, bool tweenMove, bool rePlay);
  void ResetGroup();        // switches the first toggle on, and all others off
  void SetAllTogglesOff();  // switches all toggles off, also when the group doesn't allow it
  void ActiveAll();  // only in groups of which several toggles may be on, like the next method
  void disActiveAll();
  void SetToggleCanClick(bool canClick);

  // Gives the toggles their numbers, which count from 1 in the order of the screen, unless others
  // are set.
  void rebindGroup();
  void SetChildToggle(const Ref<UToggle>& child, int index);
  void RemoveToggleByIndex(int index);

  bool allowSwitchOff() const;
  void allowSwitchOff(bool value);

  bool allowMultipleSelection = false;
  Weak<engine::Transform> moveGraphic;  // the marker, which moves to the toggle that is on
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
  // The group's toggles now: a copy, since they may change while somebody is told.
  Toggles Registered() const;

  bool m_AllowSwitchOff = false;
  bool isFilled_ = false;
  // Counts the choices: the latest one is valid, also when it was made while an earlier one was
  // told.
  int choices_ = 0;
  Weak<UToggle> chosenAway_;
  std::vector<Weak<UToggle>> toggles_;       // the group's toggles in the order of the screen
  std::unordered_map<int, int> indexIdMap_;  // the toggles' numbers, by their ids
  std::vector<int> told_;                    // the numbers that the rules were told last
  bool tells_ = false;
  Ref<engine::Tween> playMoveTween_;
  Weak<engine::Transform> marked_;  // The toggle at which the marker is, and where that toggle was.
  engine::Vec2 markedPlace_;
};

}  // namespace client::Vorn::UI
