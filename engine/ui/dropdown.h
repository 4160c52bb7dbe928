#pragma once
#include "engine/ui/button.h"
#include "engine/ui/changes.h"
#include "engine/ui/text.h"

namespace engine {

// A control to choose one of several options, from a list that opens at a click.
class Dropdown : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  Dropdown() { join(Pass::Update); }

  struct Option {
    std::string text;
    Ref<Sprite> sprite;
  };

  const std::vector<Option>& options() const { return options_; }
  void setOptions(std::vector<Option> options);
  virtual int value() const { return value_; }
  virtual void setValue(int value) { set(value, true); }
  virtual void set(int value, bool tell);  // takes the nearest value that there is

  // Opens a copy of the list, filled with copies of its item. A click beside the list closes it.
  void open();
  void close();
  bool isOpen() const { return static_cast<bool>(opened_); }

  void onPointerClick(PointerEvent& event) override;
  void onSubmit(PointerEvent&) override { open(); }

  Weak<SceneObject> list;  // the pattern of the list, which stays hidden
  // An item inside the pattern: a button, or a toggle that shows the choice.
  Weak<SceneObject> item;
  Weak<TextView> caption;
  Weak<Image> captionImage;
  CallbackList<void(int value)> onChanged;
  BOOST_DESCRIBE_CLASS(Dropdown, (Selectable), (list, item, caption, captionImage, onChanged), (),
                       (options_, value_))

 protected:
  void onEnable() override;
  void onDisable() override;
  void update() override;
  void show() override;
  void changeState(State state, bool atOnce) override;
  // Prepares an item of the open list, so that it shows whether it is the choice, and picks
  // itself at a click.
  virtual void prepare(const Ref<SceneObject>& place, bool chosen, const Callback<void()>& pick);

 private:
  void fill(const Ref<SceneObject>& place, int number);
  void choose(int number);

  std::vector<Option> options_;
  int value_ = 0;
  Changes<int> changes_;
  Weak<SceneObject> opened_;
  Weak<SceneObject> around_;  // takes the clicks beside the open list
};
BOOST_DESCRIBE_STRUCT(Dropdown::Option, (), (text, sprite))

}  // namespace engine
