#pragma once
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"

namespace engine {

// A text that the player writes. A press selects it; then it takes what the keyboard writes.
class InputField : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  InputField() { join(Pass::Update); }

  virtual std::string text() const { return text_; }
  virtual void setText(const std::string& text) { set(text, true); }
  virtual void set(const std::string& text, bool tell);
  // At the end; the last character taken back.
  void type(const std::string& text);
  void erase();
  bool focused() const { return focused_; }

  void onSelect(PointerEvent& event) override;
  void onDeselect(PointerEvent& event) override;
  void onPointerClick(PointerEvent& event) override;
  void onSubmit(PointerEvent& event) override;
  void afterRead();

  Weak<TextView> view;
  Weak<Graphic> placeholder;  // shows while there is no text
  int limit = 0;              // of characters; 0 has none
  bool manyLines = false;
  bool isPassword = false;  // shows stars
  bool readOnly = false;
  CallbackList<void(const std::string& text)> onChanged, onEnded, onSubmitted;
  BOOST_DESCRIBE_CLASS(InputField, (Selectable),
                       (view, placeholder, limit, manyLines, isPassword, readOnly, onChanged,
                        onEnded, onSubmitted),
                       (), (text_))

 protected:
  void onEnable() override;
  void onDisable() override;
  void update() override;

 private:
  void beginWriting();
  void endWriting();
  void show();

  std::string text_;
  bool focused_ = false;
};

}  // namespace engine
