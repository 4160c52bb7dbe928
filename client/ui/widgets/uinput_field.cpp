/*
 * Lets listeners follow a text field: those for its text go into the field's own change event,
 * those for clicks into an event trigger on the same object.
 */
#include "client/ui/widgets/uinput_field.h"

#include "client/core/lua/guarded_listener.h"
#include "engine/base/record.h"
#include "engine/ui/event_trigger.h"

namespace client::Vorn::UI {

void UInputField::AddListener(const Delegate<void(const std::string& text)>& action) {
  LUA_METHOD(AddListener, action);
  onChanged.add(lua::guardedListener(action));
}
void UInputField::RemoveListener(const Delegate<void(const std::string& text)>& action) {
  LUA_METHOD(RemoveListener, action);
  onChanged.remove(action);
}

void UInputField::AddOnSelect(const Delegate<void(const engine::PointerEvent& event)>& action) {
  LUA_METHOD(AddOnSelect, action);
  // A trigger that the object already has is used again, so several listeners share one.
  object()->getOrAdd<engine::EventTrigger>()->add(
      engine::PointerEventKind::Click, [action](engine::PointerEvent& event) { action(event); });
}

REGISTER_TYPE(UInputField);

}  // namespace client::Vorn::UI
