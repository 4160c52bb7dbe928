#include "engine/ui/event_trigger.h"

#include <algorithm>

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(EventTrigger);

// Tells all listeners of an event. Entries that are added meanwhile wait for the next event.
void EventTrigger::tellAll(PointerEventKind kind, PointerEvent& event) {
  for (size_t i = 0, count = entries.size(); i < count && i < entries.size(); ++i) {
    if (entries[i].kind != kind) continue;
    Callback<void(PointerEvent&)> callback = entries[i].callback;
    guarded("event of " + name(), [&] { callback(event); });
  }
}

bool EventTrigger::hasAny(std::initializer_list<PointerEventKind> kinds) const {
  return std::ranges::any_of(
      entries, [&](const Entry& entry) { return std::ranges::count(kinds, entry.kind) > 0; });
}

bool EventTrigger::takesDrags() const {
  using enum PointerEventKind;
  return hasAny({PossibleDrag, BeginDrag, Drag, EndDrag});
}

}  // namespace engine
