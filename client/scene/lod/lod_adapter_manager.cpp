/*
 * Keeps actors by kind and GlobalId, and tells them when to choose another model. NotifyLodChange
 * reaches one kind with a given height point; Tick reaches all kinds, but only in the mode
 * HeightDistance. Init takes the scale, the distance and the step from the Lua rules. FilesOf
 * stands apart and remembers which model files exist.
 */
#include "client/scene/lod/lod_adapter_manager.h"

#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/detail_camera.h"

namespace client {

void LodAdapterManager::Start() {
  LUA_METHOD(Start);
  Init();
}

void LodAdapterManager::Init() {
  LUA_METHOD(Init);
  Ref<LuaManager> rules = LuaManager::Instance();
  BoundScale = rules->CallLuaFloatFunc("GlobalConfig.GetLoadAdapterBoundScale");
  LodDistance = rules->CallLuaFloatFunc("GlobalConfig.GetLodDistance");
  lodStep_ = rules->CallLuaFloatFunc("GlobalConfig.GetLodAdpaterStep");
}

// Updates levels that follow the camera's distance: every two seconds, if the camera
// has passed a step of height.
void LodAdapterManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (Mode != LodChangeMode::HeightDistance) return;
  sinceCheck_ += deltaTime;
  Ref<CameraManager> cameras = CameraManager::Instance();
  if (sinceCheck_ < CHECKTIME || !cameras->IsMainCameraVisible()) return;
  Ref<engine::Camera> camera = DetailCamera();
  if (!camera) return;
  // With a step of 10, heights 25 and 29 both give 2, and 31 gives 3. As lastStep_ begins at -1,
  // the first check at a height of 0 or more updates the actors.
  int step = engine::toInt(std::floor(engine::divide(camera->transform()->position().y, lodStep_)));
  if (step == std::exchange(lastStep_, step)) return;
  // The time starts anew only after an update. Once two seconds have passed without one, each
  // frame checks, so the next change of step shows at once.
  sinceCheck_ = 0;
  for (auto& [kind, actors] : actors_) {
    for (auto& [id, actor] : actors) actor->UpdateLod();
  }
}

void LodAdapterManager::Register(const Ref<LodRActor>& actor) {
  LUA_METHOD(Register, actor);
  Ref<LodRActor>& place = actors_[actor->CurMapActorId()][actor->GlobalId];
  // The first actor with an id keeps the place; a later one is ignored and doesn't get the mode.
  if (place) return;
  place = actor;
  actor->LodChangeMode = Mode;
}

void LodAdapterManager::Unregister(const Ref<LodRActor>& actor) {
  LUA_METHOD(Unregister, actor);
  Actors* actors = actors_.find(actor->CurMapActorId());
  const Ref<LodRActor>* known = actors ? actors->find(actor->GlobalId) : nullptr;
  // Compares the actors themselves, so one that Register ignored can't remove the one that holds
  // its id.
  if (known && *known == actor) actors->erase(actor->GlobalId);
}

void LodAdapterManager::NotifyLodChange(int mapActorId, int lodResId) {
  LUA_METHOD(NotifyLodChange, mapActorId, lodResId);
  curResLodId_ = lodResId;
  Actors* actors = actors_.find(mapActorId);
  if (!actors) return;
  for (auto& [id, actor] : *actors) actor->UpdateLod(lodResId);
}

void LodAdapterManager::ShowDownloaded() {
  LUA_METHOD(ShowDownloaded);
  for (auto& [kind, actors] : actors_) {
    for (auto& [id, actor] : actors) actor->ShowDownloaded();
  }
}

const LodAdapterManager::ModelFiles& LodAdapterManager::FilesOf(const std::string& name) {
  ModelFiles& files = files_[name];
  // Level 0 stands for the whole entry: while its file is missing, each call asks for all levels
  // again and so finds a model downloaded since. For "tower" the names are tower, tower_LOD1 and
  // tower_LOD2.
  bool isKnown = files[0].exists;
  for (int level = 0; !isKnown && level < levelCount; ++level) {
    std::string file = level == 0 ? name : name + "_LOD" + std::to_string(level);
    files[level] = {file, GameUtility::CheckAssetExist(file, ".asset")};
  }
  return files;
}

int LodAdapterManager::CurResLodId() const { LUA_GET(CurResLodId, curResLodId_); }

void LodAdapterManager::Destroy() {
  LUA_METHOD(Destroy);
  actors_.clear();
}

}  // namespace client

// Explicit instantiation creates the base templates' members for this manager here, so their
// bodies must be included above.
template class client::ManagerBase<client::LodAdapterManager>;
template class client::ModuleManager<client::LodAdapterManager>;
