/*
 * Runs the AI of single characters and keeps the mode of the hero's auto battle. ExcuteAI picks
 * the routine by the character's AI number and calls it. The mode changes only in the setter
 * gameAutoBattleType, which also sets the timer and the hero's AI, so the Change methods and
 * DoUpdate go through it. DoUpdate counts the timer down and, in automatic mode, moves dialogs on.
 */
#include "client/shooter/characters/shoot_ai_manager.h"

#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/shoot_ai_routines.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_funs.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EAIType);
LUA_EXPOSE(GameAutoBattleType);
LUA_EXPOSE(EAIState);
namespace {

using Routine = void (*)(const Ref<ChaState>&, float);
Routine RoutineOf(EAIType type) {
  switch (type) {
    case EAIType::TeammateCommon: return &ShootAITeammateCommon::Excute;
    case EAIType::TowerCommon: return &ShootAITowerCommon::Excute;
    case EAIType::MonsterCommon: return &ShootAIMonsterCommon::Excute;
    case EAIType::MonsterOnlySkill: return &ShootAIMonsterOnlySkill::Excute;
    case EAIType::TeammateUAV1: return &ShootAITeammateUAV1::Excute;
    case EAIType::TeammateUAV2: return &ShootAITeammateUAV2::Excute;
    case EAIType::MainPLayerAutoBattle: return &ShootAIMainPLayerAutoBattle::Excute;
  }
  return nullptr;
}

Ref<ChaState> Player() { return ShootGameManager::Instance()->MainPlayer(); }

}  // namespace

void ShootAIManager::ExcuteAI(const Ref<ChaState>& chaState, float deltaTime) {
  LUA_STATIC(ShootAIManager, ExcuteAI, chaState, deltaTime);
  if (!chaState->AIEnabled || !chaState->IsSetViewed) return;
  int type = chaState->AIType();
  if (Routine routine = RoutineOf(static_cast<EAIType>(type))) return routine(chaState, deltaTime);
  // A number of 0 or less gets neither a routine nor a message.
  if (type > 0) {
    engine::Log::errorOnce("Character " + std::to_string(chaState->characterInfo.id) +
                           " only stands there: nobody knows the aiType " + std::to_string(type));
  }
}

bool ShootAIManager::CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState) {
  LUA_STATIC(ShootAIManager, CheckHasSomeAIState, chaState, aiState);
  int bits = static_cast<int>(aiState);
  return (chaState->aiState & bits) == bits;
}

GameAutoBattleType ShootAIManager::gameAutoBattleType() const {
  LUA_GET(gameAutoBattleType);
  return gameAutoBattleType_;
}
void ShootAIManager::gameAutoBattleType(GameAutoBattleType type) {
  LUA_SET(gameAutoBattleType, type);
  // Renewing the temporary mode only restarts its half second. This must be worked out before the
  // mode is overwritten, or each change to that mode would look like a renewal and skip the update
  // below.
  bool goesOn = type == GameAutoBattleType::TemporaryManual && gameAutoBattleType_ == type;
  gameAutoBattleType_ = type;
  // The other modes clear the timer, so that DoUpdate doesn't switch from Manual to Automatic.
  _temporaryManualDuration = type == GameAutoBattleType::TemporaryManual ? 0.5f : 0;
  if (Ref<ChaState> player = Player()) player->SetAIEnable(type == GameAutoBattleType::Automatic);
  if (!goesOn) MapEventFuns::ShootUpdateAutoBattle();
}

void ShootAIManager::ChangeAutoBattle(bool autoBattle) {
  LUA_METHOD(ChangeAutoBattle, autoBattle);
  if (autoBattle) return gameAutoBattleType(GameAutoBattleType::Automatic);
  gameAutoBattleType(GameAutoBattleType::Manual);
  if (Ref<ChaState> player = Player()) player->CancelAttack(false);
}
void ShootAIManager::ChangeAutoBattle() {
  LUA_METHOD_N(2, ChangeAutoBattle);
  // The temporary mode counts as auto battle, so from there this leads to Manual.
  ChangeAutoBattle(gameAutoBattleType_ == GameAutoBattleType::Manual);
}
void ShootAIManager::ChangeTemporaryManual() {
  LUA_METHOD(ChangeTemporaryManual);
  // Otherwise the timer would start auto battle half a second later, although it had been off.
  if (gameAutoBattleType_ == GameAutoBattleType::Manual) return;
  gameAutoBattleType(GameAutoBattleType::TemporaryManual);
}

void ShootAIManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // The timer runs on below 0, so only the frame in which it gets there switches the mode. With
  // 0.5 left and frames of 0.2 seconds, that is the third one.
  bool wasManual = _temporaryManualDuration > 0;
  _temporaryManualDuration -= deltaTime;
  if (wasManual && _temporaryManualDuration <= 0) gameAutoBattleType(GameAutoBattleType::Automatic);
  if (gameAutoBattleType_ != GameAutoBattleType::Automatic) return;
  Ref<LuaManager> rules = LuaManager::Instance();
  // While the hero fights by itself, each dialog stays for 2 seconds.
  dialogTime = rules->CallLuaBoolFunc("CheckIsShowDialog") ? dialogTime + deltaTime : 0;
  if (dialogTime < 2) return;
  dialogTime = 0;
  TellRules("GotoNextDialog");
}

}  // namespace client::Vorn::ShootingGame

// Instantiates the base class in this source, which includes scene_singleton_bodies.h.
template class client::SceneSingleton<client::Vorn::ShootingGame::ShootAIManager>;
