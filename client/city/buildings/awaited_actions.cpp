#include "client/city/buildings/awaited_actions.h"

#include <utility>

#include "engine/base/log.h"

namespace client {

AwaitedActions::End AwaitedActions::Begin(const Ref<engine::Component>& model, const End& end) {
  LUA_METHOD(Begin, model, end);
  ends_[model->id()] = end;
  auto over = [this, id = model->id()] { EndOne(id); };
  return {this, over};
}

void AwaitedActions::EndOne(int model) {
  LUA_METHOD(EndOne, model);
  const End* found = ends_.find(model);
  if (!found) return;
  End end = *found;
  ends_.erase(model);
  end();
}

void AwaitedActions::EndAll() {
  LUA_METHOD(EndAll);
  for (const auto& [model, end] : std::exchange(ends_, {})) {
    engine::guarded("the end of an action", end);
  }
}

void AwaitedActions::Forget() {
  LUA_METHOD(Forget);
  ends_.clear();
}

}  // namespace client
