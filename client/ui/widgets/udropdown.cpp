#include "client/ui/widgets/udropdown.h"

#include "client/ui/widgets/ubutton.h"
#include "client/ui/widgets/utoggle.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

void UDropdown::prepare(const Ref<engine::SceneObject>& place, bool chosen,
                        const Delegate<void()>& pick) {
  LUA_METHOD(prepare, place, chosen, pick);
  if (Ref<UButton> button = place->get<UButton>()) {
    button->AddListener(pick);
  } else if (Ref<UToggle> toggle = place->get<UToggle>()) {
    toggle->silentSet(chosen, true);
    // In a group the former choice is switched off first, which mustn't count as a pick.
    toggle->AddListener([pick, item = Weak<UToggle>(toggle)](bool on) {
      if (on || !item->group()) pick();
    });
  } else {
    Dropdown::prepare(place, chosen, pick);
  }
}

REGISTER_TYPE(UDropdown);

}  // namespace client::Vorn::UI
