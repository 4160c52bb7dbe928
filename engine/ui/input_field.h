#pragma once
#include "engine/ui/changes.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"

namespace engine {

// A text that the player writes. After a tap the field takes what the keyboard writes, at the end
// of its text or where another tap has put the caret.
class InputField : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  InputField() { join(Pass::Update); }

  virtual std::string text() const { return text_; }
  virtual void setText(const std::string& text) { set(text, true); }
  virtual void set(const std::string& text, bool tell);
  // Write a text at the caret, or take back the character before it.
  void type(const std::string& text);
  void erase();
  bool focused() const { return focused_; }

  void onDeselect(PointerEvent& event) override;
  void onPointerClick(PointerEvent& event) override;
  void onSubmit(PointerEvent& event) override;

  Weak<TextView> view;
  Weak<Graphic> placeholder;  // shows only while the field is empty
  int limit = 0;              // the most characters that fit; 0 sets no limit
  bool manyLines = false;
  bool isPassword = false;  // shows stars instead of the text
  bool readOnly = false;
  CallbackList<void(const std::string& text)> onChanged, onEnded, onSubmitted;
  BOOST_DESCRIBE_CLASS(InputField, (Selectable),
                       (view, placeholder, limit, manyLines, isPassword, readOnly, onChanged,
                        onEnded, onSubmitted),
                       (), (text_))

 protected:
  void onDisable() override;
  void update() override;
  void show() override;

 private:
  void endWriting();
  size_t caret() const;  // the caret's place in the text, in bytes
  void putCaret(const PointerEvent& event);

  std::string text_;
  int behindCaret_ = 0;  // characters behind the caret, which stay there whatever is written
  bool focused_ = false;
  Changes<std::string> changes_;
};

}  // namespace engine
