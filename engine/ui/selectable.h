#pragma once
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

namespace engine {

// A control that shows whether it is touched, selected or out of use.
class Selectable : public Component,
                   public PressHandler,
                   public HoverHandler,
                   public SelectHandler {
 public:
  enum class State { Normal, Highlighted, Pressed, Selected, Disabled };
  BOOST_DESCRIBE_NESTED_ENUM(State, Normal, Highlighted, Pressed, Selected, Disabled)
  enum class Transition { None, Tint, Sprite, Animation };
  BOOST_DESCRIBE_NESTED_ENUM(Transition, None, Tint, Sprite, Animation)

  // The tints of the target graphic in each state.
  struct Colors {
    Color normal = Color::white, highlighted{0.96f, 0.96f, 0.96f, 1},
          pressed{0.78f, 0.78f, 0.78f, 1}, selected{0.96f, 0.96f, 0.96f, 1},
          disabled{0.78f, 0.78f, 0.78f, 0.5f};
    float factor = 1;
    float fadeSeconds = 0.1f;
  };
  struct Sprites {
    Ref<Sprite> highlighted, pressed, selected, disabled;
  };

  bool interactable() const { return interactable_; }
  void setInteractable(bool interactable);
  // Whether the control answers fingers: it must be interactable, and so must the groups above it.
  bool answers() const;
  State state() const;
  // The graphic that shows the control's state: the chosen one, or the first one of its own object.
  Ref<Graphic> target() const;
  void select() { Pointers::select(object()); }
  void showState(bool atOnce);

  void onPointerDown(PointerEvent& event) override;
  void onPointerUp(PointerEvent& event) override;
  void onPointerEnter(PointerEvent& event) override;
  void onPointerExit(PointerEvent& event) override;
  void onSelect(PointerEvent& event) override;
  void onDeselect(PointerEvent& event) override;
  void afterRead();

  Weak<Graphic> targetGraphic;
  Transition transition = Transition::Tint;
  Colors colors;
  Sprites sprites;
  BOOST_DESCRIBE_CLASS(Selectable, (Component), (targetGraphic, transition, colors, sprites), (),
                       (interactable_))

 protected:
  void onEnable() override;
  void onDisable() override;
  // Shows the control's value. Called when the control was read or copied, and each time that it
  // comes onto the screen.
  virtual void show() {}
  // Shows the control's state. Called whenever that changes.
  virtual void changeState(State state, bool atOnce);

  // Whether a press holds the control. Only a press that began while the control answered counts;
  // its end always does.
  bool isPressed() const { return pressed_; }

 private:
  bool interactable_ = true;
  bool pressed_ = false, hovered_ = false, selected_ = false;
};
BOOST_DESCRIBE_STRUCT(Selectable::Colors, (),
                      (normal, highlighted, pressed, selected, disabled, factor, fadeSeconds))
BOOST_DESCRIBE_STRUCT(Selectable::Sprites, (), (highlighted, pressed, selected, disabled))

}  // namespace engine
