/*
 * Runs a shooter level frame by frame and takes it apart at its end. update advances the level
 * clock, tests for defeat and then steps the other managers in a fixed order. EndLevel and
 * QuitLevel only raise isOver_, which skips the remaining steps of the frame; lateUpdate then
 * calls End, which destroys the managers and this object, and loads the level in next_ if there is
 * one. Two flags, isPause_ for the level and isPauseBattle_ for the fight alone, share Hold to
 * freeze animations, sounds and effects.
 */
#include "client/shooter/core/shoot_game_manager.h"

#include "client/assets/game_scene_manager.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/core/bullet_manager.h"
#include "client/shooter/core/character_manager.h"
#include "client/shooter/core/dynamic_collider_manager.h"
#include "client/shooter/core/dynamic_group_manager.h"
#include "client/shooter/core/dynamic_obstacle_manager.h"
#include "client/shooter/core/dynamic_unit_manager.h"
#include "client/shooter/core/dynamic_view_manager.h"
#include "client/shooter/core/input_manager.h"
#include "client/shooter/core/shoot_ai_manager.h"
#include "client/shooter/events/map_event_funs.h"
#include "client/shooter/events/map_event_manager.h"
#include "client/shooter/events/map_event_show.h"
#include "client/shooter/events/shoot_audio_manager.h"
#include "client/shooter/events/shoot_camera_manager.h"
#include "client/shooter/events/shoot_effect_manager.h"
#include "engine/frame/time.h"
#include "engine/graphics/shader_values.h"

namespace client::Vorn::ShootingGame {
namespace {

// Ends the managers in the order in which they are listed, so the list itself is the order of
// teardown. InstanceIfAlive keeps it from creating a manager just to destroy it, and the guard
// lets the rest end when one of them fails.
template <class... Manager>
void EndAll() {
  auto end = [](const Ref<engine::Component>& manager, auto destroy) {
    if (manager) engine::guarded("end of " + manager->name(), destroy);
  };
  (end(Manager::InstanceIfAlive(), [] { Manager::InstanceIfAlive()->DestroySelf(); }), ...);
}

}  // namespace

// Both passes are needed: the frame's work runs in update, and an end asked for during it waits
// for lateUpdate.
ShootGameManager::ShootGameManager() {
  LUA_CONSTRUCTOR(ShootGameManager);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
}

// The frame

void ShootGameManager::update() {
  LUA_METHOD(update);
  if (!isInit_ || isPause_ || isEnd_ || isOver_) return;
  float delta = engine::Time::delta();
  levelTime_ += delta * GetTimeScale();
  // The frame that finds the defeat still runs the steps below; isEnd_ stops update from the next
  // frame on, while lateUpdate goes on watching isOver_.
  if (CheckLevelLose()) {
    isEnd_ = true;
    ShootEffectManager::Instance()->PauseAll();
  }
  // A step that fails costs itself. The rules may end the level in any of them, and with it this frame.
  auto step = [this](const char* name, auto call) {
    if (!isOver_) engine::guarded(name, call);
  };
  step("shooter AI", [&] { ShootAIManager::Instance()->DoUpdate(delta); });
  // Only this block stands still while the battle is paused. The AI step above and everything from
  // the obstacles down run on, so the level script can still act during such a pause.
  if (!isPauseBattle_) {
    step("shooter input", [&] { InputManager::Instance()->DoUpdate(delta); });
    step("characters", [&] { CharacterManager::Instance()->DoUpdate(delta); });
    step("bullets", [&] { BulletManager::Instance()->DoUpdate(delta); });
    step("shooter effects", [&] { ShootEffectManager::Instance()->DoUpdate(delta); });
    step("shooter skills", [&] { ShootSkillManager::Instance()->DoUpdate(delta); });
    step("power", [&] { ShootPowerManager::Instance()->DoUpdate(delta); });
    step("births", [&] { DynamicUnitManager::Instance()->DoUpdate(delta); });
    step("damage", [&] { DamageManager::Instance()->DoUpdate(); });
  }
  step("obstacles", [&] { DynamicObstacleManager::Instance()->DoUpdate(); });
  step("views", [&] { DynamicViewManager::Instance()->DoUpdate(); });
  step("trigger areas", [&] { DynamicColliderManager::Instance()->DoUpdate(); });
  step("level script", [&] { MapEventManager::Instance()->DoUpdate(delta); });
  step("tasks", [&] { ShootTaskManager::Instance()->DoUpdate(); });
  step("shooter sounds", [&] { ShootAudioManager::Instance()->DoUpdate(delta); });
  step("kills", [&] { UpdateKillCount(); });
}

// Zero while the level is paused. A paused battle does not change it.
float ShootGameManager::GetTimeScale() const {
  LUA_METHOD(GetTimeScale);
  return isPause_ ? 0 : engine::Time::scale();
}
float ShootGameManager::LevelTime() const {
  LUA_GET(LevelTime);
  return levelTime_;
}
Ref<ChaState> ShootGameManager::MainPlayer() const {
  LUA_GET(MainPlayer);
  return mainCharacter_;
}

// Tests the causes of defeat in order and reports only the first that holds: 1 for a dead player,
// 2 for a lost protected group, 3 for the time limit. Each call that finds one notifies again, so
// update must stop asking once it gets true.
bool ShootGameManager::CheckLevelLose() {
  LUA_METHOD(CheckLevelLose);
  auto lose = [](int kind, float wait) {
    MapEventShow::NotifyGameFail(kind, wait);
    return true;
  };
  Ref<ChaState> player = MainPlayer();
  if (player && player->IsDead) return lose(1, 2);
  // Without map info the id is 0, and an id of 0 or less means that no group has to be protected.
  int protectedGroup = mapInfo ? mapInfo->levelInfo->protectUnitGroupId : 0;
  if (protectedGroup > 0 && DynamicUnitManager::Instance()->IsUnitGroupDead(protectedGroup))
    return lose(2, 2);
  // The notice is the last link of the chain, so it is sent only when the time is really over.
  // With a maxTime of 60, exactly 60 seconds is still in time and 60.1 is not.
  return currShoot_ && levelTime_ > static_cast<float>(currShoot_->maxTime) && lose(3, 0);
}

void ShootGameManager::AddScore(int score) {
  LUA_METHOD(AddScore, score);
  score_ += score;
}
void ShootGameManager::AddKillCount() {
  LUA_METHOD(AddKillCount);
  ++killCount_;
}
void ShootGameManager::UpdateKillCount() {
  LUA_METHOD(UpdateKillCount);
  // Gathers the kills of a frame into one notice: three calls of AddKillCount give a single report
  // of 3. The counter is back at 0 before the notice goes out, so kills counted during it belong
  // to the next report.
  if (killCount_ > 0) MapEventShow::UpdateKillCount(std::exchange(killCount_, 0));
}

// Pauses

void ShootGameManager::Hold(bool on) {
  // Leaves both pause flags alone. The callers set them and decide whether a release is due.
  LUA_METHOD(Hold, on);
  auto audio = ShootAudioManager::Instance();
  auto effects = ShootEffectManager::Instance();
  on ? PauseAllAnim() : ResumeAllAnim();
  on ? audio->PauseAllSound() : audio->ResumeAllSound();
  on ? effects->PauseAll() : effects->ResumeAll();
}
void ShootGameManager::PauseLevel() {
  LUA_METHOD(PauseLevel);
  Hold(true);
  isPause_ = true;
  MapEventShow::GamePauseChange();
}
void ShootGameManager::ResumeLevel() {
  LUA_METHOD(ResumeLevel);
  isPause_ = false;
  // The two pauses may overlap. After PauseBattle, PauseLevel and ResumeLevel the battle is still
  // paused, so everything stays frozen until ResumeBattle.
  if (!isPauseBattle_) Hold(false);
  MapEventShow::GamePauseChange();
}
bool ShootGameManager::IsPause() const {
  LUA_GET(IsPause);
  return isPause_;
}
// Unlike PauseLevel it sends no pause notice and leaves the level clock running.
void ShootGameManager::PauseBattle() {
  LUA_METHOD(PauseBattle);
  Hold(true);
  isPauseBattle_ = true;
}
void ShootGameManager::ResumeBattle() {
  LUA_METHOD(ResumeBattle);
  isPauseBattle_ = false;
  // The counterpart of the test in ResumeLevel: whichever pause ends last lifts the hold.
  if (!isPause_) Hold(false);
}
bool ShootGameManager::IsOver() const {
  LUA_GET(IsOver);
  return isOver_;
}
bool ShootGameManager::IsPauseBattle() const {
  LUA_GET(IsPauseBattle);
  return isPauseBattle_;
}
void ShootGameManager::PauseAllAnim() {
  LUA_METHOD(PauseAllAnim);
  CharacterManager::Instance()->PauseAllChaAnim();
}
void ShootGameManager::ResumeAllAnim() {
  LUA_METHOD(ResumeAllAnim);
  CharacterManager::Instance()->ResumeAllChaAnim();
}
void ShootGameManager::ResetAllAnim() { LUA_METHOD(ResetAllAnim); }
void ShootGameManager::ExitBulletTime() {
  LUA_METHOD(ExitBulletTime);
  ShootSkillReleaseManager::Instance()->CancelSkill();
}

Ref<engine::Camera> ShootGameManager::GetShootMainCamera() {
  LUA_METHOD(GetShootMainCamera);
  // Asked for only while no camera is held; later calls return the same one.
  if (!shootCamera_) shootCamera_ = ShootCameraManager::Instance()->GetCurCamera();
  return shootCamera_;
}

// The end

void ShootGameManager::EndLevel() {
  LUA_METHOD(EndLevel);
  // Lets the exit run once. A second call, or one after QuitLevel, finds the flag already up and
  // does nothing.
  if (std::exchange(isOver_, true)) return;
  MapEventFuns::ShootExitFinish();
  ShootAudioManager::Instance()->StopAmbient();
}

// Whoever asks for the end may stand in the middle of an attack or a birth, and goes on with all managers. They
// end after the frame's other steps.
void ShootGameManager::QuitLevel() {
  LUA_METHOD(QuitLevel);
  isOver_ = true;
  // With no next level, lateUpdate tears this one down and loads nothing after it.
  next_ = none;
}

void ShootGameManager::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (!isOver_) return;
  // End destroys this object, so a reference of its own keeps it valid until the method returns.
  // The next level is copied out beforehand for the same reason.
  Ref<ShootGameManager> keep(this);
  Ref<ShootLevelInfo> next = next_;
  End();
  if (next) Instance()->LoadMapInfo(next);
}

void ShootGameManager::End() {
  LUA_METHOD(End);
  // The keyword is global to the shaders and does not go away with this object, so it has to be
  // switched off by hand.
  engine::shaderGlobals().setKeyword("_LIGHTPROBE", false);
  // Whoever still uses others goes before them, so that none is made anew. Those that were never asked for need
  // no end.
  if (Ref<ShootSkillReleaseManager> aim = ShootSkillReleaseManager::InstanceIfAlive())
    aim->QuitLevel();
  EndAll<ShootSkillManager, MapEventManager, CharacterManager, BulletManager, DynamicGroupManager,
         DynamicObstacleManager, DynamicViewManager, DynamicColliderManager, DynamicUnitManager,
         ShootTaskManager>();
  // Comes after the first list, when the characters and obstacles have already been ended.
  engine::Navigation::removeAll();
  if (Ref<ShootCameraManager> camera = ShootCameraManager::InstanceIfAlive()) camera->QuitLevel();
  EndAll<InputManager, DamageManager, ShootBuffManager, ShootPowerManager, ShootRoguelikeManager,
         ShootAIManager, ShootEffectManager, ShootAudioManager>();
  // Comes last, since the steps above still run as a method of this object.
  DestroySelf();
}

void ShootGameManager::onDestroy() {
  LUA_METHOD(onDestroy);
  // The rules may keep this for a while.
  for (HeldAsset* asset : {&scene_, &layout_, &script_, &ground_, &controller_, &colliders_})
    asset->Release();
  engine::destroy(boxCollider_.lock());
  // Without a current level there is no scene path to unload.
  if (currShoot_) GameSceneManager::Instance()->UnLoadScene(currShoot_->scenePath);
}

}  // namespace client::Vorn::ShootingGame

// Explicit instantiation puts the singleton's template members into this unit, which is why the
// header with their bodies is included above.
template class client::SceneSingleton<client::Vorn::ShootingGame::ShootGameManager>;
