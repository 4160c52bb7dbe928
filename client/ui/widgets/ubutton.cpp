#include "client/ui/widgets/ubutton.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

void UButton::AddListener(const Delegate<void()>& action) {
  LUA_METHOD(AddListener, action);
  onClick_.add(action);
  ++listenEventCount;
}

void UButton::Click() {
  LUA_METHOD(Click);
  onClick_();
}

REGISTER_TYPE(UButton);

}  // namespace client::Vorn::UI
