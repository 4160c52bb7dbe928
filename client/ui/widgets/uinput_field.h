#pragma once
#include "client/core/object.h"
#include "engine/ui/input_field.h"

namespace client::Vorn::UI {

// A text field that the player writes in.
class UInputField : public engine::InputField {
 public:
  void AddListener(const Delegate<void(const std::string& text)>& action);
  void RemoveListener(const Delegate<void(const std::string& text)>& action);
  // The listener is called at each click on the text field.
  void AddOnSelect(const Delegate<void(const engine::PointerEvent& event)>& action);
  BOOST_DESCRIBE_CLASS(UInputField, (engine::InputField), (), (), ())
};

}  // namespace client::Vorn::UI
