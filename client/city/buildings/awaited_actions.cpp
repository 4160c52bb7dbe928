#include "client/city/buildings/awaited_actions.h"

#include <algorithm>
#include <iterator>

#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

// A routine that only ends when its model goes or is hidden.
engine::Routine Acting() {
  while (true) co_await engine::nextFrame();
}

}  // namespace

AwaitedActions::End AwaitedActions::Begin(const Ref<engine::Component>& model, const End& end) {
  LUA_METHOD(Begin, model, end);
  int id = model ? model->id() : 0;
  bool acts = model && model->object()->activeInHierarchy();
  if (end) waiting_.push_back({id, acts ? engine::start(*model, Acting()) : none, end});
  auto over = [this, id] { Tell([id](const Waiting& one) { return one.model == id; }); };
  return {this, over};
}

void AwaitedActions::Rest(const Ref<engine::Component>& model) {
  LUA_METHOD(Rest, model);
  for (Waiting& one : waiting_) {
    if (model && one.model == model->id()) engine::stop(one.acts);
  }
}

void AwaitedActions::Tick() {
  LUA_METHOD(Tick);
  if (!waiting_.empty()) Tell([](const Waiting& one) { return one.acts.ended(); });
}

// Callbacks leave the list before they are called: they may let the model act again, and wait anew.
template <class Which>
void AwaitedActions::Tell(Which which) {
  auto first = std::stable_partition(waiting_.begin(), waiting_.end(), std::not_fn(which));
  std::vector<Waiting> told(std::make_move_iterator(first),
                            std::make_move_iterator(waiting_.end()));
  waiting_.erase(first, waiting_.end());
  for (const Waiting& one : told) {
    engine::stop(one.acts);
    engine::guarded("the end of an action", one.end);
  }
}

}  // namespace client
