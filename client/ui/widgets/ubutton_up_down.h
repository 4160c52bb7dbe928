#pragma once
#include "client/ui/widgets/ubutton_long.h"

namespace client::Vorn::UI {

// A button that also tells when a finger comes down on it, lifts, enters and leaves.
class UButtonUpDown : public UButton {
 public:
  void AddPressListener(const Delegate<void()>& action);
  void RemovePressListener(const Delegate<void()>& action);
  // The listener hears whether the finger was over the button when it lifted.
  void AddReleaseListener(const Delegate<void(bool over)>& action);
  void RemoveReleaseListener(const Delegate<void(bool over)>& action);
  void AddEnterListener(const Delegate<void()>& action);
  void RemoveEnterListener(const Delegate<void()>& action);
  void AddLeaveListener(const Delegate<void()>& action);
  void RemoveLeaveListener(const Delegate<void()>& action);
  void RemoveAllListener();

  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerEnter(engine::PointerEvent& event) override;
  void onPointerExit(engine::PointerEvent& event) override;

  DelegateList<void()> onPress, onEnter, onLeave;
  UButtonLong::UPressEvent onRelease;
  BOOST_DESCRIBE_CLASS(UButtonUpDown, (UButton), (onPress, onEnter, onLeave, onRelease), (), ())

 protected:
  void onDestroy() override;

 private:
  template <class Signature>
  void Add(DelegateList<Signature>& event, const Delegate<Signature>& action);
  template <class Signature>
  void Remove(DelegateList<Signature>& event, const Delegate<Signature>& action);

  bool pointInButton_ = false;
  bool isSendLeaveMsg_ = false;  // the finger has lifted: that it leaves then isn't told
};

}  // namespace client::Vorn::UI
