#include "engine/ui/input_field.h"

#include "engine/base/record.h"
#include "engine/frame/input.h"

namespace engine {

REGISTER_TYPE(InputField);

namespace {

bool continues(char byte) { return (byte & 0xC0) == 0x80; }

size_t countCharacters(const std::string& text) {
  return std::ranges::count_if(text, [](char byte) { return !continues(byte); });
}

void removeLast(std::string& text) {
  while (!text.empty() && continues(text.back())) text.pop_back();
  if (!text.empty()) text.pop_back();
}

}  // namespace

void InputField::set(const std::string& text, bool tell) {
  std::string next = text;
  if (!manyLines) std::erase(next, '\n');
  if (limit > 0) {
    while (countCharacters(next) > static_cast<size_t>(limit)) removeLast(next);
  }
  if (next == text_) return;
  text_ = next;
  show();
  if (tell) onChanged(next);
}

void InputField::type(const std::string& text) { setText(text_ + text); }

void InputField::erase() {
  std::string shorter = text_;
  removeLast(shorter);
  setText(shorter);
}

void InputField::afterRead() {
  Selectable::afterRead();
  show();
}

void InputField::onEnable() {
  Selectable::onEnable();
  show();
}

void InputField::show() {
  if (Ref<TextView> shown = view) {
    shown->setMarkup(false);
    shown->setText(isPassword ? std::string(countCharacters(text_), '*') : text_);
  }
  if (Ref<Graphic> hint = placeholder) hint->setEnabled(text_.empty());
}

void InputField::onSelect(PointerEvent& event) {
  Selectable::onSelect(event);
  focused_ = answers() && !readOnly;
}

void InputField::onDeselect(PointerEvent& event) {
  Selectable::onDeselect(event);
  if (std::exchange(focused_, false)) onEnded(text());
}

void InputField::onSubmit(PointerEvent&) {
  if (!focused_) return;
  onSubmitted(text());
  Pointers::select(none);
}

void InputField::update() {
  if (!focused_ || Input::typed().empty()) return;
  std::string letters;
  auto take = [&] {
    if (!letters.empty()) type(std::exchange(letters, {}));
  };
  for (char letter : std::string(Input::typed())) {
    if (letter == '\b') {
      take();
      erase();
    } else if (letter == '\n' && !manyLines) {
      take();
      return Pointers::submit();
    } else {
      letters += letter;
    }
  }
  take();
}

}  // namespace engine
