#pragma once
#include "engine/ui/changes.h"
#include "engine/ui/selectable.h"

namespace engine {

class Button : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  CallbackList<void()> onClick;

  // A click of the player: it counts while the button runs and answers.
  void onPointerClick(PointerEvent& event) override;
  void onSubmit(PointerEvent&) override { press(); }
  BOOST_DESCRIBE_CLASS(Button, (Selectable), (onClick), (), ())

 private:
  void press();
};

// A control that is on or off.
class Toggle : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  bool isOn() const { return on_; }
  void setOn(bool on) { set(on, true); }
  virtual void set(bool on, bool tell);

  void onPointerClick(PointerEvent& event) override;
  void onSubmit(PointerEvent&) override { flip(); }

  Weak<Graphic> mark;  // shows only while the toggle is on
  CallbackList<void(bool on)> onChanged;
  BOOST_DESCRIBE_CLASS(Toggle, (Selectable), (mark, onChanged), (), (on_))

 protected:
  void show() override { showMark(0); }

 private:
  void flip();
  void showMark(float seconds);

  bool on_ = false;
  Changes<bool> changes_;
};

}  // namespace engine
