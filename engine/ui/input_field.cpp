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

std::string firstCharacters(const std::string& text, int count) {
  for (size_t i = 0; i < text.size(); ++i) {
    if (!continues(text[i]) && count-- == 0) return text.substr(0, i);
  }
  return text;
}

void removeLast(std::string& text) {
  while (!text.empty() && continues(text.back())) text.pop_back();
  if (!text.empty()) text.pop_back();
}

}  // namespace

void InputField::set(const std::string& text, bool tell) {
  std::string next = text;
  if (!manyLines) std::erase(next, '\n');
  if (limit > 0) next = firstCharacters(next, limit);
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

// Nobody tells it any more that something else is selected.
void InputField::onDisable() {
  Selectable::onDisable();
  if (Pointers::selected() == object()) Pointers::select(none);
  endWriting();
}

void InputField::onSelect(PointerEvent& event) {
  Selectable::onSelect(event);
  beginWriting();
}

void InputField::onDeselect(PointerEvent& event) {
  Selectable::onDeselect(event);
  endWriting();
}

// It may have been selected before it answered.
void InputField::onPointerClick(PointerEvent&) {
  if (Pointers::selected() == object()) beginWriting();
}

void InputField::beginWriting() {
  if (answers() && !readOnly) focused_ = true;
}

void InputField::endWriting() {
  if (std::exchange(focused_, false)) onEnded(text());
}

void InputField::onSubmit(PointerEvent&) {
  if (!focused_) return;
  onSubmitted(text());
  Pointers::select(none);
}

void InputField::update() {
  if (!answers()) return endWriting();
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
