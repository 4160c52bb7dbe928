#pragma once
#include "client/core/lua/signature.h"

namespace client::lua {

// Makes a failure of this function harmless: it is only logged. Does nothing for functions that
// aren't Lua's.
void guard(const engine::CallbackTarget* listener);

// Guards a listener before it joins a list, so that the other listeners are told although it fails.
// What the rules add to a list themselves, as in `OnFogChange:Add(f)`, is guarded already.
template <class... A>
const engine::Callback<void(A...)>& guardedListener(const engine::Callback<void(A...)>& listener) {
  guard(listener.body().get());
  return listener;
}

}  // namespace client::lua
