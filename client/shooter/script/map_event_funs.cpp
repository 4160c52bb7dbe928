#include "client/shooter/script/map_event_funs.h"

#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/content/skill_passive_add_buff.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using Key = ShootingGameEventKey;
using DoType = EMapEventDoType;
using engine::Vec2;
using engine::Vec3;
using Event = Ref<MapEventObj>;
using Node = Ref<MapEventNode>;

namespace {

// What the rules show, with the settings of these types. They complete the node; where they fail, it is over, too.
template <class... Types>
void Notify(int key, const Node& node) {
  size_t i = 0;
  Args values{key, node, Value(node->eveParams.Get<Types>(i++))...};
  bool hasFailed =
      LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::ShootingGameEvent, values);
  if (hasFailed) node->isComplete = true;
}

}  // namespace

const OrderedMap<DoType, MapEventFuns::MapEventFun>& MapEventFuns::functions() {
  static const OrderedMap<DoType, MapEventFun> table{
      {DoType::Talk, &Talk},
      {DoType::Bubble, &BubbleDialog},
      {DoType::CollectWeapon, &CollectWeapon},
      {DoType::UpdateTaskProgress, &UpdateTaskProgress},
      {DoType::CollectThings, &CollectThings},
      {DoType::ShowProgressBar, &ShowProgressBar},
      {DoType::UpdateMapDynamicGroupEnable, &UpdateMapDynamicGroupEnable},
      {DoType::UpdateMapDynamicObstacleEnable, &UpdateMapDynamicObstacleEnable},
      {DoType::UpdateMapDynamicViewEnable, &UpdateMapDynamicViewEnable},
      {DoType::UpdateMapDynamicColliderEnable, &UpdateMapDynamicColliderEnable},
      {DoType::UpdateMapDynamicEnemyEnable, &UpdateMapDynamicEnemyEnable},
      {DoType::PlayDynamicViewAnim, &PlayDynamicViewAnim},
      {DoType::UpdatePlayerControlState, &UpdatePlayerControlState},
      {DoType::PlayObjAnim, &PlayUnitAnim},
      {DoType::UpdateObjPosition, &UpdateObjPosition},
      {DoType::UpdateObjMoveTarget, &UpdateObjMoveTarget},
      {DoType::OpenPanel, &OpenPanel},
      {DoType::ClosePanel, &ClosePanel},
      {DoType::DropItem, &DropItem},
      {DoType::SwitchAI, &SwitchAI},
      {DoType::StartNewTask, &StartNewTask},
      {DoType::CreateMonsterGroup, &CreateMonsterGroup},
      {DoType::TriggerEventID, &StartEventById},
      {DoType::PlayMusic, &PlayMusic},
      {DoType::HeadState, &ShowHeadState},
      {DoType::MapTips, &MapTips},
      {DoType::GameSuccess, &GameSuccess},
      {DoType::DeleteObj, &DeleteObj},
      {DoType::ChangeObjCamp, &ChangeObjCamp},
      {DoType::SetObjAnimController, &SetObjAnimController},
      {DoType::SetCameraFollow, &SetCameraFollow},
      {DoType::SetCameraMove, &SetCameraMove},
      {DoType::EnableAI, &EnableAI},
      {DoType::ChangePanelShow, &ChangePanelShow},
      {DoType::SaveBornPosition, &SaveBornPosition},
      {DoType::ShowClickArea, &ShowClickArea},
      {DoType::GamePause, &GamePause},
      {DoType::PlaySound, &PlayVoice},
      {DoType::ResetFollowPos, &ResetFollowPos},
      {DoType::ShowWeaponInfo, &ShowWeaponInfo},
      {DoType::ShowMonsterInfo, &ShowMonsterInfo},
      {DoType::ShowBossFeature, &ShowBossFeature},
      {DoType::PauseLogic, &PauseLogic},
      {DoType::EffectFly, &EffectFly},
      {DoType::CreatEffectById, &PlayEffect},
      {DoType::EnterCollider, &EnterCollider},
      {DoType::PlayBakeViewAnim, &PlayBakeViewAnim},
      {DoType::ReportEventPoint, &ReportEventPoint},
      {DoType::KillAllEnemy, &KillAllEnemy},
      {DoType::CreateBossEnemy, &CreateEnemyByPlayerRelativePos},
      {DoType::SceneItem, &SceneItem},
  };
  return table;
}

// Done once they are told

void MapEventFuns::ClosePanel(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ClosePanel, eventObj, node);
  Notify<std::string>(Key::ClosePanel, node);
  node->isComplete = true;
}
void MapEventFuns::ShowHeadState(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ShowHeadState, eventObj, node);
  Notify<bool, int, int, Vec3>(Key::HeadState, node);
  node->isComplete = true;
}
void MapEventFuns::EffectFly(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, EffectFly, eventObj, node);
  Notify<std::string, std::string, Vec3, int>(Key::EffectFly, node);
  node->isComplete = true;
}

// Done when the rules say so

void MapEventFuns::Talk(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, Talk, eventObj, node);
  Notify<int>(Key::Talk, node);
}
void MapEventFuns::BubbleDialog(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, BubbleDialog, eventObj, node);
  Notify<int, int, int, Vec3>(Key::Bubble, node);
}
void MapEventFuns::OpenPanel(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, OpenPanel, eventObj, node);
  if (node->eveParams.Get<int>(1) >= 1) return Notify<std::string, int>(Key::OpenPanel, node);
  Notify<std::string>(Key::OpenPanel, node);
}
void MapEventFuns::ChangePanelShow(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ChangePanelShow, eventObj, node);
  Notify<std::string, int>(Key::ChangePanelShow, node);
}
void MapEventFuns::ShowProgressBar(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ShowProgressBar, eventObj, node);
  Notify<EProgressType, int, int, Vec3>(Key::ShowProgressBar, node);
}
void MapEventFuns::MapTips(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, MapTips, eventObj, node);
  Notify<std::string>(Key::MapTips, node);
}
void MapEventFuns::ShowClickArea(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ShowClickArea, eventObj, node);
  Notify<int, Vec3, Vec2, int>(Key::ShowClickArea, node);
}
void MapEventFuns::ShowWeaponInfo(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ShowWeaponInfo, eventObj, node);
  Notify<int, Vec3, Vec3, int, int>(Key::ShowWeaponInfo, node);
}
void MapEventFuns::ShowMonsterInfo(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ShowMonsterInfo, eventObj, node);
  Notify<std::string, std::string, std::string>(Key::ShowMonsterInfo, node);
}
void MapEventFuns::EnterCollider(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, EnterCollider, eventObj, node);
  Notify<int, int>(Key::EnterCollider, node);
}
void MapEventFuns::ReportEventPoint(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ReportEventPoint, eventObj, node);
  Notify<std::string>(Key::ReportEventPoint, node);
}

// What the player gets and reaches

void MapEventFuns::CollectWeapon(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, CollectWeapon, eventObj, node);
  int weapon = node->eveParams.Get<int>(0);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (weapon != GameDefine::LIGHT_SABER && player)
    CharacterManager::Instance()->CollectWeapon(player, weapon);
  Notify<int>(Key::GetWeapon, node);
  node->isComplete = true;
}

void MapEventFuns::CollectThings(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, CollectThings, eventObj, node);
  Ref<ShootItem> item = MapEventManager::Instance()->GetItemConfig(node->eveParams.Get<int>(0));
  Ref<ChaState> taker = ShootGameManager::Instance()->MainPlayer();
  if (item->buffId > 0) {
    auto info = New<SkillInfo>();
    info->buffId1 = item->buffId;
    auto skill = New<SkillPassiveAddBuff>();
    skill->Init(taker, info, 0, false);
    ShootSkillManager::Instance()->PlaySkill(Ref<BaseSkillObj>(skill));
  }
  ShootAudioManager::Instance()->PlaySound(item->itemAudio, none, true);
  if (item->getEffect > 0 && taker) {
    ShootEffectManager::Instance()->CreateEffect(item->getEffect, taker, engine::Quat::identity,
                                                 false);
  }
  Notify<int, int>(Key::GetItem, node);
}

void MapEventFuns::UpdateTaskProgress(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, UpdateTaskProgress, eventObj, node);
  ShootTaskManager::Instance()->UpdateTaskProgress(node->eveParams.Get<int>(0),
                                                   node->eveParams.Get<int>(1));
  node->isComplete = true;
  Notify<int, int>(Key::UpdateTaskProgress, node);
}
void MapEventFuns::StartNewTask(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, StartNewTask, eventObj, node);
  ShootTaskManager::Instance()->StartTask(node->eveParams.Get<int>(0));
  node->isComplete = true;
  Notify<int>(Key::StartNewTask, node);
}
void MapEventFuns::GameSuccess(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, GameSuccess, eventObj, node);
  ShootSkillReleaseManager::Instance()->CancelSkill();
  Notify<>(Key::GameSuccess, node);
  node->isComplete = true;
}

// Other notices

void MapEventFuns::ClickShootMelee() {
  LUA_STATIC(MapEventFuns, ClickShootMelee);
  TellRules(LuaEventKey::ShootingGameEvent, {Key::ClickShootMelee});
}
void MapEventFuns::ShootUpdateAutoBattle() {
  LUA_STATIC(MapEventFuns, ShootUpdateAutoBattle);
  TellRules(LuaEventKey::ShootingGameEvent, {Key::ShootUpdateAutoBattle});
}
void MapEventFuns::ShootInitFinish() {
  LUA_STATIC(MapEventFuns, ShootInitFinish);
  TellRules(LuaEventKey::ShootInitEvent);
}
void MapEventFuns::ShootExitFinish() {
  LUA_STATIC(MapEventFuns, ShootExitFinish);
  TellRules(LuaEventKey::ShootExitEvent);
}
void MapEventFuns::SetShootBulletTime(bool open) {
  LUA_STATIC(MapEventFuns, SetShootBulletTime, open);
  TellRules(LuaEventKey::ShootBulletTime, {open});
}

void MapEventFuns::LoseThings() { LUA_STATIC(MapEventFuns, LoseThings); }
void MapEventFuns::FinishEvent() { LUA_STATIC(MapEventFuns, FinishEvent); }
void MapEventFuns::ControlUnitMoveTo(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ControlUnitMoveTo, eventObj, node);
}
void MapEventFuns::CreateFence(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, CreateFence, eventObj, node);
}

}  // namespace client::Vorn::ShootingGame
