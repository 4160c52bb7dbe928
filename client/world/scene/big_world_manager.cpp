/*
 * Switches between the game's scenes by holding one current scene manager, to which messages and
 * modules are handed on. ChangeSceneManager makes and enters a new manager but doesn't call OnExit
 * on the old one, so ExitSceneManager has to come first. Modules needed while no scene is active
 * go to a standing manager, which is emptied when the next scene begins.
 */
#include "client/world/scene/big_world_manager.h"

#include "client/core/manager_bodies.h"
#include "client/core/run_here.h"
#include "client/shooter/level/shoot_scene_manager.h"
#include "client/world/scene/big_world_scene_manager.h"
#include "client/world/scene/side/card_scene_manager.h"
#include "engine/graphics/shader_values.h"

namespace client {
namespace {

Ref<WorldSceneManagerBase> ManagerFor(ESceneType scene) {
  if (scene == ESceneType::BigWorld) return New<BigWorldSceneManager>();
  if (scene == ESceneType::Shoot) return New<Vorn::ShootingGame::ShootSceneManager>();
  if (scene == ESceneType::CardGame) return New<CardSceneManager>();
  return none;
}

}  // namespace

void BigWorldManager::ChangeSceneManager(ESceneType sceneType) {
  LUA_METHOD(ChangeSceneManager, sceneType);
  // ExitSceneManager resets the type, so a scene that was left can be entered again and gets a new
  // manager.
  if (sceneType == curSceneType_) return;
  betweenScenes_->UnRegisterAllModule();
  curSceneType_ = sceneType;
  Ref<WorldSceneManagerBase> scene = ManagerFor(sceneType);
  // Stored before OnEnter, so that what runs in there already finds the new manager.
  curSceneMgr_ = scene;
  if (scene) scene->OnEnter();
}

void BigWorldManager::ExitSceneManager() {
  LUA_METHOD(ExitSceneManager);
  curSceneType_ = ESceneType::None;
  if (Ref<WorldSceneManagerBase> scene = curSceneMgr_) scene->OnExit();
}

Ref<WorldSceneManagerBase> BigWorldManager::GetCurSceneManager() {
  LUA_METHOD(GetCurSceneManager);
  return curSceneMgr_;
}

void BigWorldManager::SendMsgToSceneMgr(int message, const Args& args) {
  LUA_METHOD(SendMsgToSceneMgr, message, args);
  if (Ref<WorldSceneManagerBase> scene = curSceneMgr_) scene->ReceiveMsg(message, args);
}

MapMode BigWorldManager::CurWorldMode() const {
  LUA_METHOD(CurWorldMode);
  // The manager's class decides, not curSceneType_, so the answer outlasts ExitSceneManager.
  return refCast<BigWorldSceneManager>(curSceneMgr_) ? MapMode::Bigworld : MapMode::None;
}

bool BigWorldManager::IsInShootModel() const {
  LUA_METHOD(IsInShootModel);
  return curSceneMgr_ && refCast<Vorn::ShootingGame::ShootSceneManager>(curSceneMgr_);
}

void BigWorldManager::Destroy() {
  LUA_METHOD(Destroy);
  ExitSceneManager();
  betweenScenes_->UnRegisterAllModule();
}

void BigWorldManager::RunHere(const Ref<IModuel>& module) {
  LUA_METHOD(RunHere, module);
  // The manager outlives its scene, so the type has to be checked too.
  bool isInScene = curSceneMgr_ && curSceneType_ != ESceneType::None;
  (isInScene ? curSceneMgr_ : betweenScenes_)->RegisterModule(module);
}

void RunHere(IModuel& module) {
  if (module.index() < 0) BigWorldManager::Instance()->RunHere(Ref(&module));
}

int BigWorldManager::GetType(int64_t uniqueid) const {
  LUA_METHOD(GetType, uniqueid);
  // Takes the ten bits from bit 30 up, a value from 0 to 1023: 5368709127 is 5 * 2^30 + 7 and
  // gives 5.
  return static_cast<int>(uniqueid >> 30 & 0x3ff);
}

void BigWorldManager::EnterScenceSetShader(bool isEnter, const std::string& name) {
  LUA_METHOD(EnterScenceSetShader, isEnter, name);
  engine::ShaderState& shaders = engine::shaderGlobals();
  shaders.set(name, engine::Vec4{0, isEnter ? -1000.0f : 0, 0, 0});
  shaders.set("_GroundHeight", isEnter ? -999.999f : 0.01f);
}

void BigWorldManager::LeaveGame() { LUA_METHOD(LeaveGame); }
void BigWorldManager::InitalMap(engine::Vec2 playerPos) { LUA_METHOD(InitalMap, playerPos); }

}  // namespace client

template class client::ManagerBase<client::BigWorldManager>;
