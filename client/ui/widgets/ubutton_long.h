#pragma once
#include "client/ui/widgets/ubutton.h"

namespace client::Vorn::UI {

// A button that also tells when it is held, once or again and again, and when it is let go after
// that.
class UButtonLong : public UButton {
 public:
  using UPressEvent = DelegateList<void(bool held)>;

  UButtonLong();
  void AddLongPressListener(const Delegate<void(bool held)>& action);
  void RemoveLongPressListener(const Delegate<void(bool held)>& action);
  void RemoveAllListener();
  void SetLoopOptions(bool isLoop, float loopTime);

  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;

  float longPressTime = 0.5f;  // seconds until a press is a long one
  bool BCallClick = false;     // a long press ends with a click, too
  UPressEvent onLongPress;
  bool isLoop = false;
  float loopTime = 0.5f;  // seconds between two calls while the button is held
  BOOST_DESCRIBE_CLASS(UButtonLong, (UButton),
                       (longPressTime, BCallClick, onLongPress, isLoop, loopTime), (), ())

 protected:
  void update() override;
  void onDestroy() override;

 private:
  void HoldUntil(double now);

  bool isPress_ = false;
  bool isSendPressMsg_ = false;  // the present or latest press was a long one
  double pressStartTime_ = 0, lastSendTime_ = 0;
};

}  // namespace client::Vorn::UI
