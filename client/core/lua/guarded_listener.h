#pragma once
#include "client/core/lua/signature.h"

namespace client::lua {

// When this function of the rules fails, that is only logged. Others are left as they are.
void guard(const engine::CallbackTarget* listener);

// For a list of listeners, so that the others are told all the same. What the rules add to a list
// themselves, as in `OnFogChange:Add(f)`, is guarded already.
template <class... A>
const engine::Callback<void(A...)>& guardedListener(const engine::Callback<void(A...)>& listener) {
  guard(listener.body().get());
  return listener;
}

}  // namespace client::lua
