/*
 * Turns touches, selection and the interactable flag into one state and shows it as a tint, a
 * sprite or an animation trigger. The event handlers only set flags and then call showState, which
 * works out the state anew and hands it to changeState. Subclasses can replace that last step
 * without touching the flags.
 */
#include "engine/ui/selectable.h"

#include <array>

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(Selectable);

void Selectable::setInteractable(bool interactable) {
  if (interactable_ == interactable) return;
  interactable_ = interactable;
  if (!interactable && selected_) Pointers::select(none);
  showState(false);
}

bool Selectable::answers() const { return interactable_ && CanvasGroup::interactable(*object()); }

Ref<Graphic> Selectable::target() const {
  return targetGraphic ? targetGraphic.lock() : object()->get<Graphic>();
}

Selectable::State Selectable::state() const {
  // The order decides when several flags are set: a control that is both pressed and hovered shows
  // Pressed, and one that doesn't answer shows Disabled whatever else holds.
  if (!answers()) return State::Disabled;
  if (pressed_) return State::Pressed;
  if (selected_) return State::Selected;
  return hovered_ ? State::Highlighted : State::Normal;
}

void Selectable::showState(bool atOnce) {
  if (running()) changeState(state(), atOnce);
}

void Selectable::afterRead() {
  showState(true);
  show();
}

void Selectable::onEnable() {
  // The selection may have moved while the control was off, and onDisable leaves this flag alone,
  // so it is read afresh.
  selected_ = Pointers::selected() == object();
  afterRead();
}

// A control that is switched off comes back as if nobody had touched it.
void Selectable::onDisable() {
  pressed_ = hovered_ = false;
  // This goes past showState, which would work out Selected or Disabled from the flags that
  // remain.
  changeState(State::Normal, true);
}

void Selectable::onPointerDown(PointerEvent& event) {
  if (event.button != 0) return;
  pressed_ = answers();
  showState(false);
}

void Selectable::onPointerUp(PointerEvent& event) {
  if (event.button != 0) return;
  pressed_ = false;
  showState(false);
}

void Selectable::onPointerEnter(PointerEvent&) {
  hovered_ = true;
  showState(false);
}

void Selectable::onPointerExit(PointerEvent&) {
  hovered_ = false;
  showState(false);
}

void Selectable::onSelect(PointerEvent&) {
  selected_ = true;
  showState(false);
}

void Selectable::onDeselect(PointerEvent&) {
  selected_ = false;
  showState(false);
}

void Selectable::changeState(State state, bool atOnce) {
  if (transition == Transition::None) return;
  if (transition == Transition::Animation) {
    Ref<Animator> animator = object()->get<Animator>();
    if (animator) animator->setTrigger(Animator::hash(enumName(state)));
    return;
  }
  Ref<Graphic> graphic = target();
  if (!graphic) return;
  if (transition == Transition::Sprite) {
    // The state is the index, so the order must be that of State. Normal has no override.
    const std::array<Ref<Sprite>, 5> shown{none, sprites.highlighted, sprites.pressed,
                                           sprites.selected, sprites.disabled};
    Ref<Image> image = refCast<Image>(graphic);
    if (image) image->setOverrideSprite(shown.at(static_cast<size_t>(state)));
    return;
  }
  // These follow the order of State, too.
  const std::array tints{colors.normal, colors.highlighted, colors.pressed, colors.selected,
                         colors.disabled};
  graphic->fadeTint(tints.at(static_cast<size_t>(state)) * colors.factor,
                    atOnce ? 0 : colors.fadeSeconds);
}

}  // namespace engine
