#include "engine/ui/selectable.h"

#include <array>

#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/ui/group_changes.h"

namespace engine {

REGISTER_TYPE(Selectable);

namespace {

struct Asked {
  Weak<Selectable> control;
  bool answered;
};

// All that run, and some that did.
std::vector<Asked>& askedControls() {
  static auto& all = Loop::untilEnd<std::vector<Asked>>();
  return all;
}

}  // namespace

void showGroupChanges() {
  static size_t next = 0;
  std::vector<Asked>& all = askedControls();
  for (size_t left = (all.size() + 7) / 8; left > 0 && !all.empty(); --left) {
    if (next >= all.size()) next = 0;
    Ref<Selectable> control = all[next].control;
    if (!control || !control->running()) {
      all[next] = all.back();
      all.pop_back();
      continue;
    }
    const bool answers = control->answers();
    const bool changes = std::exchange(all[next++].answered, answers) != answers;
    if (changes) control->Selectable::afterRead();
  }
}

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
  if (!answers()) return State::Disabled;
  if (pressed_) return State::Pressed;
  if (selected_) return State::Selected;
  return hovered_ ? State::Highlighted : State::Normal;
}

void Selectable::showState(bool atOnce) {
  if (running()) changeState(state(), atOnce);
}

void Selectable::onEnable() {
  selected_ = Pointers::selected() == object();
  askedControls().push_back({Ref(this), answers()});
  showState(true);
}

// Comes back as if nobody had touched it.
void Selectable::onDisable() {
  pressed_ = hovered_ = false;
  changeState(State::Normal, true);
}

void Selectable::onPointerDown(PointerEvent& event) {
  if (event.button != 0) return;
  pressed_ = true;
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
    const std::array<Ref<Sprite>, 5> shown{none, sprites.highlighted, sprites.pressed,
                                           sprites.selected, sprites.disabled};
    Ref<Image> image = refCast<Image>(graphic);
    if (image) image->setOverrideSprite(shown.at(static_cast<size_t>(state)));
    return;
  }
  const std::array tints{colors.normal, colors.highlighted, colors.pressed, colors.selected,
                         colors.disabled};
  graphic->fadeTint(tints.at(static_cast<size_t>(state)) * colors.factor,
                    atOnce ? 0 : colors.fadeSeconds);
}

}  // namespace engine
