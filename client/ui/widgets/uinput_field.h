#pragma once
#include "client/core/object.h"
#include "engine/ui/input_field.h"

namespace client::Vorn::UI {

// A text that the player writes.
class UInputField : public engine::InputField {
 public:
  void AddListener(const Delegate<void(const std::string& text)>& action);
  void RemoveListener(const Delegate<void(const std::string& text)>& action);
  void AddOnSelect(const Delegate<void(const engine::PointerEvent& event)>& action);  // each click
  BOOST_DESCRIBE_CLASS(UInputField, (engine::InputField), (), (), ())
};

}  // namespace client::Vorn::UI
