#include "client/shooter/level/shoot_game_manager.h"

#include <cmath>

#include "client/assets/game_scene_manager.h"
#include "client/core/lua/working_field.h"
#include "client/core/player_leaves.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/controls/input_manager.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/base/turn.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(GameDefine);
namespace {

template <class... Manager>
struct ManagerList {
  // Makes a call for each manager of the level, but for those that were never asked for.
  template <class Call>
  static void ForEach(Call call) {
    auto each = [&](const auto& manager) {
      if (manager) engine::guarded(manager->name(), [&] { call(*manager); });
    };
    (each(Manager::InstanceIfAlive()), ...);
  }
};
// The managers of a level, in the order in which they end. A manager that uses others until its end
// goes before them, since it would make them anew otherwise.
using Managers =
    ManagerList<ShootSkillManager, MapEventManager, CharacterManager, BulletManager,
                DynamicGroupManager, DynamicObstacleManager, DynamicViewManager,
                DynamicColliderManager, DynamicUnitManager, ShootTaskManager, InputManager,
                DamageManager, ShootBuffManager, ShootPowerManager, ShootRoguelikeManager,
                ShootAIManager, ShootEffectManager, ShootAudioManager>;

// Stops or resumes everything in the level: its objects and what they have under way, the sounds of
// its surroundings, and voices.
void SetPace(float pace) {
  Managers::ForEach([pace](auto& manager) { engine::setPace(manager.object(), pace); });
  auto audio = AudioManager::InstanceIfAlive();
  if (!audio) return;
  for (EAudioLayer layer : {EAudioLayer::Ambient, EAudioLayer::Voice})
    audio->Hold(layer, pace == 0);
}

// Lets those go on whom the level's script has sent somewhere: it may wait for them before it ends the
// battle's pause.
void LeadInPause(float delta) {
  auto all = CharacterManager::Instance();
  for (const auto& side : {std::vector(all->ourChars), std::vector(all->enemysChars)}) {
    for (const auto& one : side) {
      if (one->IsInUse && one->IsLed())
        engine::guarded({"character", one->chaId}, [&] { one->DoUpdate(delta); });
    }
  }
}

// Spares the player's hero in a level that is decided: he neither falls after his victory, nor are the
// rules asked to revive him in vain.
void Spare(const Ref<ChaState>& hero) {
  constexpr float forGood = 1e6f;
  if (hero) hero->immuneTime(forGood);
}

// Ends the level that the rules may have loaded ahead for a player who leaves.
const PlayerLeaves level("level", [] {
  if (auto ahead = ShootGameManager::InstanceIfAlive()) ahead->QuitLevel();
});

}  // namespace

ShootGameManager::ShootGameManager() {
  LUA_CONSTRUCTOR(ShootGameManager);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
}

// A frame of the level

// A long frame counts as several, so that nobody passes by what he would have met on his way.
void ShootGameManager::update() {
  LUA_METHOD(update);
  constexpr float longest = 0.05f;
  float delta = engine::Time::delta();
  int steps = std::max(1, engine::toInt(std::ceil(delta / longest - 0.01f)));
  stepTime_ = delta / steps;
  for (int i = 0; i < steps && Runs(); ++i) Step(stepTime_);
}
bool ShootGameManager::Runs() const {
  LUA_GET(Runs, _isInit && !IsPause() && !_isEnd && !IsOver());
}

void ShootGameManager::Step(float delta) {
  LUA_METHOD(Step, delta);
  engine::OwnTurn turn;
  _levelTime += delta * GetTimeScale();
  bool isLost = CheckLevelLose();
  if (isLost) Spare(MainPlayer());
  // A step that fails only costs itself. The rules may end the level in any step, and with it this
  // frame.
  auto step = [this](const char* name, auto call) {
    engine::OwnTurn own;  // the rules hear of each step before the next one
    if (!isOver_) engine::guarded(name, call);
  };
  step("shooter AI", [&] { ShootAIManager::Instance()->DoUpdate(delta); });
  if (IsPauseBattle()) {
    step("led characters", [&] { LeadInPause(delta); });
    step("shooter effects", [&] { ShootEffectManager::Instance()->DoUpdate(delta); });
  } else {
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
  // Otherwise a lost level could be won with the same blow.
  if (!isLost) step("level script", [&] { MapEventManager::Instance()->DoUpdate(delta); });
  step("tasks", [&] { ShootTaskManager::Instance()->DoUpdate(); });
  step("shooter sounds", [&] { ShootAudioManager::Instance()->DoUpdate(delta); });
  step("kills", [&] { UpdateKillCount(); });
  if (isLost) Lose();
}

// Ends a lost level: everybody stands still while the player looks at it, and he uses no more
// skills. Those who are falling fall to the end.
void ShootGameManager::Lose() {
  LUA_METHOD(Lose);
  _isEnd = true;
  ShootSkillReleaseManager::Instance()->ControlReleaseSkill(true);
  PauseAllAnim();
  ShootEffectManager::Instance()->PauseAll();
  ShootAudioManager::Instance()->StopAllLoopSound();
}

float ShootGameManager::StepTime() const { LUA_GET(StepTime, stepTime_); }
float ShootGameManager::GetTimeScale() const {
  LUA_METHOD(GetTimeScale);
  return IsPause() ? 0 : engine::Time::scale();
}
float ShootGameManager::LevelTime() const { LUA_GET(LevelTime, _levelTime); }
Ref<ChaState> ShootGameManager::MainPlayer() const { LUA_GET(MainPlayer, _mainCharacter); }

void ShootGameManager::Win() {
  LUA_METHOD(Win);
  isWon_ = true;
  Spare(MainPlayer());
}
bool ShootGameManager::CheckLevelLose() {
  LUA_METHOD(CheckLevelLose);
  if (isWon_) return false;
  auto lose = [](int kind, float wait) {
    MapEventShow::NotifyGameFail(kind, wait);
    return true;
  };
  Ref<ChaState> player = MainPlayer();
  if (player && player->IsDead) return lose(1, 2);
  int protectedGroup = mapInfo ? mapInfo->levelInfo->protectUnitGroupId : 0;
  if (protectedGroup > 0 && DynamicUnitManager::Instance()->HasUnitGroupFallen(protectedGroup))
    return lose(2, 2);
  return _currShoot && _levelTime > static_cast<float>(_currShoot->maxTime) && lose(3, 0);
}

void ShootGameManager::AddScore(int score) {
  LUA_METHOD(AddScore, score);
  // The score stays at the largest int.
  _score = engine::toInt(static_cast<double>(_score) + score);
}
void ShootGameManager::AddKillCount() {
  LUA_METHOD(AddKillCount);
  ++_killCount;
}
void ShootGameManager::UpdateKillCount() {
  LUA_METHOD(UpdateKillCount);
  if (_killCount > 0) MapEventShow::UpdateKillCount(std::exchange(_killCount, 0));
}

// Pauses of the level and of the battle

// Stops or resumes the fighters, their effects and sounds. Characters that come meanwhile do move,
// such as a boss who is introduced.
void ShootGameManager::Hold(bool on) {
  LUA_METHOD(Hold, on);
  auto audio = ShootAudioManager::Instance();
  auto effects = ShootEffectManager::Instance();
  on ? PauseAllAnim() : ResumeAllAnim();
  on ? audio->PauseAllSound() : audio->ResumeAllSound();
  on ? effects->PauseAll() : effects->ResumeAll();
}
void ShootGameManager::PauseLevel() {
  LUA_METHOD(PauseLevel);
  if (!_isPauseBattle) Hold(true);
  SetPace(0);
  ShootCameraManager::Instance()->Hold(true);
  _isPause = true;
  MapEventShow::GamePauseChange();
}
void ShootGameManager::ResumeLevel() {
  LUA_METHOD(ResumeLevel);
  _isPause = false;
  SetPace(1);
  ShootCameraManager::Instance()->Hold(false);
  if (!_isPauseBattle && !_isEnd) Hold(false);
  MapEventShow::GamePauseChange();
}
bool ShootGameManager::IsPause() const { LUA_GET(IsPause, _isPause); }
void ShootGameManager::PauseBattle() {
  LUA_METHOD(PauseBattle);
  Hold(true);
  _isPauseBattle = true;
}
void ShootGameManager::ResumeBattle() {
  LUA_METHOD(ResumeBattle);
  _isPauseBattle = false;
  MapEventManager::Instance()->loans[2] = false;  // no event has it any more
  if (!_isPause && !_isEnd) Hold(false);
}
bool ShootGameManager::IsOver() const { LUA_GET(IsOver, isOver_); }
bool ShootGameManager::IsPauseBattle() const { LUA_GET(IsPauseBattle, _isPauseBattle); }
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
  if (!shootCamera_) shootCamera_ = ShootCameraManager::Instance()->GetCurCamera();
  return shootCamera_;
}

// The end of the level

void ShootGameManager::EndLevel() {
  LUA_METHOD(EndLevel);
  if (isOver_) return;
  QuitLevel();
  MapEventFuns::ShootExitFinish();  // the rules may ask for the next level
}

// Marks the level as over. The rules may ask for that in the middle of an attack or a birth, which
// goes on with all managers, so these end after the frame's other steps.
void ShootGameManager::QuitLevel() {
  LUA_METHOD(QuitLevel);
  isOver_ = true;
  next_ = none;
}

void ShootGameManager::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (!isOver_) return;
  Ref<ShootGameManager> keep(this);
  End();  // the rules may hear of it, and ask for the next level
  if (next_) Instance()->LoadMapInfo(next_);
}

void ShootGameManager::End() {
  LUA_METHOD(End);
  SetPace(1);
  if (auto aim = ShootSkillReleaseManager::InstanceIfAlive()) aim->QuitLevel();
  if (auto camera = ShootCameraManager::InstanceIfAlive()) camera->QuitLevel();
  Managers::ForEach([](auto& manager) { manager.DestroySelf(); });
  taken_.GiveBack();
  DestroySelf();
}

void ShootGameManager::onDestroy() {
  LUA_METHOD(onDestroy);
  // The rules may keep this object for a while, so it gives its parts back now.
  parts_.clear();
  engine::destroy(_boxCollider.lock());
  if (_currShoot) GameSceneManager::Instance()->UnLoadScene(_currShoot->scenePath);
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::ShootGameManager>;
LUA_FIELD(client::Vorn::ShootingGame::ShootGameManager, _ShootCamera, shootCamera_);
