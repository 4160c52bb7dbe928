/*
 * Keeps the text that a player writes, and shows it in a text view. Keyboard input arrives in
 * update() and goes through type() and erase() to set(), which applies the limits, refreshes the
 * view and tells the listeners. The caret is stored as the number of characters behind it, so
 * inserting and erasing before it need no correction. Writing begins with a click on the selected
 * field and ends in endWriting(), whichever event causes that.
 */
#include "engine/ui/input_field.h"

#include "engine/base/record.h"
#include "engine/frame/input.h"

namespace engine {

REGISTER_TYPE(InputField);

namespace {

// In UTF-8 the bytes after the first one of a character have the form 10xxxxxx. Counting the
// others counts characters: "é" has two bytes, but is one.
bool continues(char byte) { return (byte & 0xC0) == 0x80; }

int countCharacters(const std::string& text) {
  return static_cast<int>(std::ranges::count_if(text, [](char byte) { return !continues(byte); }));
}

std::string firstCharacters(const std::string& text, int count) {
  for (size_t i = 0; i < text.size(); ++i) {
    // Cuts where the first character too many begins, so no character is split. A count of 0 gives
    // an empty text.
    if (!continues(text[i]) && count-- == 0) return text.substr(0, i);
  }
  return text;
}

// Where the character before this place in the text begins.
size_t before(const std::string& text, size_t place) {
  while (place > 0 && continues(text[--place])) {
  }
  return place;
}

}  // namespace

void InputField::set(const std::string& text, bool tell) {
  std::string next = text;
  if (!manyLines) std::erase(next, '\n');
  if (limit > 0) next = firstCharacters(next, limit);
  if (next == text_) return;
  text_ = next;
  // A shorter text may have fewer characters than stood behind the caret.
  behindCaret_ = std::min(behindCaret_, countCharacters(next));
  show();
  if (tell) changes_.tell(onChanged, next);
}

size_t InputField::caret() const {
  size_t place = text_.size();
  for (int i = 0; i < behindCaret_; ++i) place = before(text_, place);
  return place;
}

void InputField::type(const std::string& text) {
  std::string fitting = text;
  // With a limit of 10 and 8 characters present, 2 more fit. Without this cut, set() would drop
  // characters from the end of the text when the caret stands in its middle.
  if (limit > 0) fitting = firstCharacters(text, std::max(0, limit - countCharacters(text_)));
  std::string longer = text_;
  setText(longer.insert(caret(), fitting));
}

void InputField::erase() {
  std::string shorter = text_;
  // At the start of the text both places are 0, and nothing is erased.
  size_t from = before(text_, caret());
  setText(shorter.erase(from, caret() - from));
}

// Puts the caret between the two characters next to the finger.
void InputField::putCaret(const PointerEvent& event) {
  Ref<TextView> shown = view;
  std::optional<Vec2> at =
      shown ? screenToLocal(shown->transform(), event.position, event.camera) : std::nullopt;
  if (!at) return;
  const int count = countCharacters(text_);
  behindCaret_ = std::max(0, count - shown->caretAt(*at));
  shown->setCaret(count - behindCaret_);
}

void InputField::show() {
  if (Ref<TextView> shown = view) {
    const int count = countCharacters(text_), caret = count - behindCaret_;
    shown->setMarkup(false);
    // One star for each character, not each byte, keeps the caret's place the same as in the text.
    shown->setText(isPassword ? std::string(count, '*') : text_);
    shown->setWraps(manyLines);
    // The text stays within the field, and shows the place where the player writes.
    if (shown->overflow() == TextOverflow::Overflow) shown->setOverflow(TextOverflow::Truncate);
    // The visible part stays put while the caret is inside it, so the text doesn't jump with each
    // letter.
    bool isSeen = !manyLines && shown->firstInView() < caret && caret <= shown->inView();
    if (!focused_ || !isSeen) shown->setInView(focused_ ? caret : 0);
    shown->setCaret(focused_ ? caret : -1);
  }
  if (Ref<Graphic> hint = placeholder) hint->setEnabled(text_.empty());
}

// A field that is off isn't told that something else is selected, so it ends the writing now.
void InputField::onDisable() {
  Selectable::onDisable();
  if (Pointers::selected() == object()) Pointers::select(none);
  endWriting();
}

void InputField::onDeselect(PointerEvent& event) {
  Selectable::onDeselect(event);
  endWriting();
}

// A tap begins the writing. A finger that only pulls the list around the field doesn't come here.
void InputField::onPointerClick(PointerEvent& event) {
  if (focused_) return putCaret(event);
  focused_ = Pointers::selected() == object() && answers() && !readOnly;
  behindCaret_ = 0;
  show();
}

void InputField::endWriting() {
  // The flag falls before the listeners hear of it, so a second call, such as from onDisable()
  // after a deselection, tells them nothing.
  if (!std::exchange(focused_, false)) return;
  show();
  onEnded(text());
}

void InputField::onSubmit(PointerEvent&) {
  if (!focused_) return;
  onSubmitted(text());
  Pointers::select(none);
}

void InputField::update() {
  if (!answers() || readOnly) return endWriting();
  if (!focused_ || Input::typed().empty()) return;
  std::string letters;
  auto take = [&] {
    if (!letters.empty()) type(std::exchange(letters, {}));
  };
  // Letters are gathered and written in one go, but must be written before a backspace acts: "ab",
  // backspace, "c" in an empty field gives "ac". In a field of one line a line break submits, and
  // the letters after it are dropped.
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
