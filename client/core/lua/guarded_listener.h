#pragma once
#include "client/core/lua/signature.h"
#include "engine/base/log.h"

namespace client::lua {

// A function of the rules that listens beside others. When it fails, they are told all the same.
template <class... A>
class GuardedListener final : public engine::CallbackBody<void(A...)>, public LuaTarget {
 public:
  GuardedListener(const engine::Callback<void(A...)>& listener, const LuaTarget& function)
      : LuaTarget(function.function), listener_(listener) {}

  bool alive() const override { return static_cast<bool>(listener_); }
  bool same(const engine::CallbackTarget& other) const override {
    return listener_.body()->same(other);
  }
  const void* identity() const override { return listener_.body()->identity(); }
  void call(A... arguments) const override {
    engine::guarded("a listener", [&] { listener_(arguments...); });
  }

 private:
  engine::Callback<void(A...)> listener_;
};

// For a list of listeners. Those of the client stay as they are.
template <class... A>
engine::Callback<void(A...)> guardedListener(const engine::Callback<void(A...)>& listener) {
  auto* function = dynamic_cast<const LuaTarget*>(listener.body().get());
  if (!function) return listener;
  return engine::Callback<void(A...)>(
      std::make_shared<const GuardedListener<A...>>(listener, *function));
}

}  // namespace client::lua
