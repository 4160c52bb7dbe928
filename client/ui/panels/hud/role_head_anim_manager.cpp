/*
 * Keeps ended steps in queues by type and path, so that a loaded effect can be shown again without
 * another load. GetSkillShowItem takes the step that has been idle longest or makes a new one, and
 * an ending step comes back through ReceiveSkillShowItem. Idle effects wait hidden under a root
 * object far from the origin.
 */
#include "client/ui/panels/hud/role_head_anim_manager.h"

#include "client/core/manager_bodies.h"
#include "engine/scene/scene.h"

namespace client {

void RoleHeadAnimManager::Start() {
  LUA_METHOD(Start);
  InitBack();
}

void RoleHeadAnimManager::InitBack() {
  LUA_METHOD(InitBack);
  DestroyIdle();
  if (root_) return;  // a world that was never left has one still
  root_ = engine::createKept("RoleHead")->transform();
  root_->setPosition({-1000, -1000, 0});
}

Ref<RoleHeadAnimItem> RoleHeadAnimManager::GetSkillShowItem(int type, const std::string& path) {
  LUA_METHOD(GetSkillShowItem, type, path);
  auto& idle = skillShowPool_[{type, path}];
  if (idle.empty()) return New<RoleHeadAnimItem>(type, path);
  Ref<RoleHeadAnimItem> item = idle.front();
  idle.pop_front();
  return item;
}

void RoleHeadAnimManager::ReceiveSkillShowItem(const Ref<RoleHeadAnimItem>& item) {
  LUA_METHOD(ReceiveSkillShowItem, item);
  // The root is held weakly and may be gone. InitBack also destroys the idle steps, so it has to
  // run before this one is queued.
  if (!root_) InitBack();
  item->SetParent(root_);
  item->SetEffectShow(false);
  skillShowPool_[{item->type, item->path}].push_back(item);
}

Ref<engine::Transform> RoleHeadAnimManager::GetManagerTrans() const {
  LUA_METHOD(GetManagerTrans);
  return root_;
}

void RoleHeadAnimManager::DestroyIdle() {
  LUA_METHOD(DestroyIdle);
  for (const auto& [kind, idle] : std::exchange(skillShowPool_, {})) {
    for (const auto& item : idle) item->Destroy();
  }
}

void RoleHeadAnimManager::Destroy() {
  LUA_METHOD(Destroy);
  DestroyIdle();
  if (Ref<engine::Transform> root = std::exchange(root_, none)) engine::destroyNow(root->object());
}

}  // namespace client

template class client::ManagerBase<client::RoleHeadAnimManager>;
template class client::ModuleManager<client::RoleHeadAnimManager>;
