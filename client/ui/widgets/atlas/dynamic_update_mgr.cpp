/*
 * Keeps waiting callbacks under lower-case texture names and runs those of one name in each
 * update. AddAction and RemoveAction change the queue, update takes the first name out and calls
 * its actions, and Dispose repeats update for the names that are left.
 */
#include "client/ui/widgets/atlas/dynamic_update_mgr.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/core/text/ustring.h"
#include "engine/base/log.h"
#include "engine/base/record.h"

namespace client::DOvezu {

DynamicUpdateMgr::DynamicUpdateMgr() {
  LUA_CONSTRUCTOR(DynamicUpdateMgr);
  join(engine::Pass::Update);
}

void DynamicUpdateMgr::AddAction(const std::string& texName, const Action& action) {
  LUA_METHOD(AddAction, texName, action);
  if (texName.empty()) return;
  std::vector<Action>& actions = renderTextureActions_[UString::ToLowerFast(texName)];
  // An action that already waits under this name isn't added twice.
  if (std::ranges::count(actions, action) == 0) actions.push_back(action);
}

void DynamicUpdateMgr::RemoveAction(const std::string& texName, const Action& action) {
  LUA_METHOD(RemoveAction, texName, action);
  if (auto* actions = renderTextureActions_.find(UString::ToLowerFast(texName))) {
    std::erase(*actions, action);
  }
}

// Screens outlive the world with which this ends, and nobody would go on with their pictures.
void DynamicUpdateMgr::Dispose() {
  LUA_METHOD(Dispose);
  // The count is taken once, so names that actions add meanwhile don't prolong the loop.
  for (size_t left = renderTextureActions_.size(); left > 0; --left) update();
}

void DynamicUpdateMgr::update() {
  LUA_METHOD(update);
  if (renderTextureActions_.empty()) return;
  const std::string name = (*renderTextureActions_.begin()).first;
  std::vector<Action> actions = std::move(*renderTextureActions_.find(name));
  // The name leaves the map before its actions run, so an action may queue the same name again for
  // a later update.
  renderTextureActions_.erase(name);
  for (const Action& action : actions) engine::guarded("DynamicUpdateMgr", action);
}

REGISTER_TYPE(DynamicUpdateMgr);

}  // namespace client::DOvezu

template class client::SceneSingleton<client::DOvezu::DynamicUpdateMgr>;
