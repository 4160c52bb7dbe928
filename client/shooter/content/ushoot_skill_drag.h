#pragma once
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/controls/universal_button.h"
#include "client/ui/widgets/ubutton_long.h"

namespace client::Vorn::ShootingGame {

// The button of one of the player's skills. Dragging a finger off it aims the skill. A tap aims
// with the next finger, or uses a skill that needs no aim. A long press is told to listeners.
class UShootSkillDrag : public engine::Component,
                        public FingerHandler,
                        public engine::ClickHandler {
 public:
  UShootSkillDrag();
  void SetSkillData(int skillIndex);
  void AddLongPressListener(const Delegate<void(bool held)>& call);
  void RemoveLongPressListener(const Delegate<void(bool held)>& call);
  void SetLongPressTime(float loopTime);
  bool CheckCanRelease();
  bool Covers(engine::Vec2 place) const;  // whether a place on the screen is on the button
  void OnCancelSkill();

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnPointerClick(engine::PointerEvent& event);
  void onPointerClick(engine::PointerEvent& event) override {
    LUA_METHOD(onPointerClick, event);
    OnPointerClick(event);
  }
  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

  float longPressTime = 0.5f;  // seconds until a press is a long one
  UI::UButtonLong::UPressEvent onLongPress;
  int longPressListenEventCount = 0;
  BOOST_DESCRIBE_CLASS(UShootSkillDrag, (engine::Component),
                       (longPressTime, onLongPress, longPressListenEventCount), (), ())

 protected:
  void update() override;

 private:
  void FindSkill();
  bool IsAiming() const;  // true while this button's skill is being aimed
  void EndPress();

  int slot_ = -1;
  Ref<BaseSkillObj> skill_;  // the skill that was last found behind the button
  engine::Vec2 finger_;
  double pressedAt_ = 0;      // real seconds at which the press began
  bool isPressed_ = false;    // whether a finger holds the button, and hasn't aimed yet
  bool isAnnounced_ = false;  // the present or latest press was a long one
};

}  // namespace client::Vorn::ShootingGame
