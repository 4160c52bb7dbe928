#pragma once
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/controls/universal_button.h"
#include "client/ui/widgets/ubutton_long.h"

namespace client::Vorn::ShootingGame {

// The button of one of the player's skills. Dragging off it aims; a tap aims with the next touch, or uses a skill
// that needs no aim; holding it still announces itself.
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
  bool Covers(engine::Vec2 place) const;  // on the screen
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

  float longPressTime = 0.5f;  // seconds
  UI::UButtonLong::UPressEvent onLongPress;
  int longPressListenEventCount = 0;
  BOOST_DESCRIBE_CLASS(UShootSkillDrag, (engine::Component),
                       (longPressTime, onLongPress, longPressListenEventCount), (), ())

 protected:
  void update() override;

 private:
  void FindSkill();
  bool IsAiming() const;  // with the finger that has left it, or with the next one
  void EndPress();

  int slot_ = -1;
  Ref<BaseSkillObj> skill_;
  engine::Vec2 finger_;
  double pressedAt_ = 0;      // real seconds
  bool isPressed_ = false;    // by a finger that hasn't aimed
  bool isAnnounced_ = false;  // the present or latest press was a long one
};

}  // namespace client::Vorn::ShootingGame
