/*
 * Runs those steps of a level's script that mostly notify the Lua rules, and holds the table that
 * leads from a kind of step to its function. The table pairs the function with a reader that
 * copies the step's settings in a fixed order, and the function finds them again by their index in
 * `eveParams`. Notify hands the key, the node and these settings to the rules, who can end the
 * step through `isComplete` where the function has not done so itself. Notices that belong to no
 * step go through TellRules, and have nothing to complete.
 */
#include "client/shooter/script/map_event_funs.h"

#include "client/core/held_news.h"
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
using Config = MapEventNodeConfig;
using engine::Vec3;
using Event = Ref<MapEventObj>;
using Node = Ref<MapEventNode>;

namespace {

// Tells the rules what to show, with the step's settings. The rules complete the step; when they
// fail, it is over, too.
void Notify(int key, const Node& node, size_t most = std::numeric_limits<size_t>::max()) {
  // The settings are read now, and the lambda below takes copies of the list and the node, so it
  // does not depend on this call's variables whenever HeldNews runs it. `most` is cut to the
  // number of settings that there are, so its default means all of them.
  Args values{key, node};
  for (size_t i = 0; i < std::min(most, node->eveParams.size()); ++i)
    values.push_back(node->eveParams[i]);
  HeldNews::Tell([=] {
    bool hasFailed =
        LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::ShootingGameEvent, values);
    // A true result means that the rules failed. Ending the step here keeps a broken handler from
    // holding up the script; for a step that its function has already ended, this changes nothing.
    if (hasFailed) node->isComplete = true;
  });
}

// Makes a reader of settings out of member pointers. Their order here is the order in `eveParams`:
// With<&Config::MoveObj_ID, &Config::MoveObjToPos> gives the id at index 0 and the place at index
// 1, where UpdateObjMoveTarget reads them. With<> gives an empty list and never looks at `step`,
// hence the attribute.
template <auto... Fields>
Args With([[maybe_unused]] const Config& step) {
  return {step.*Fields...};
}
// Needed because With copies fields as they are, while the direction has to become a plain int for
// the rules.
Args SettingsOfBubble(const Config& step) {
  return {step.Bubble_ID, step.Bubble_NPC_ID, static_cast<int>(step.Bubble_Direction),
          step.StateOffset};
}
// The size of the picture travels as a Vec3 whose z is 0, so a PicSize of 80 by 40 arrives as {80,
// 40, 0}. The other values go over unchanged.
Args SettingsOfWeapon(const Config& step) {
  return {step.StateID, step.StateOffset, Vec3{step.PicSize.x, step.PicSize.y, 0},
          step.TriggerEvent_ID, step.CollectWeapon_WeaponId};
}

}  // namespace

// Whoever changes the order of fields in an entry must change the indexes in its function, and in
// the rules that get the same list. Settings fields are shared between kinds of steps, so a
// field's name may not fit its use: PauseLogic reads MonsterGroupOpen, and CreatEffectById reads
// MusicPath.
const OrderedMap<DoType, MapEventFuns::Action>& MapEventFuns::functions() {
  // Built once, at the first call, and constant from then on. An entry with `none` has no function
  // to call, but still supplies its settings. The index counts from 0 within an entry: in that of
  // ShowBossFeature, DynamicEnableGroup_ID stands fifth and is read as index 4.
  static const OrderedMap<DoType, Action> table{
      {DoType::WaitTime, {none, With<&Config::Wait_Time>}},
      {DoType::WaitEventNodeComplete, {none, With<&Config::WaitNode_Complete>}},
      {DoType::Talk, {&Talk, With<&Config::Talk_ID>}},
      {DoType::Bubble, {&BubbleDialog, SettingsOfBubble}},
      {DoType::CollectWeapon, {&CollectWeapon, With<&Config::CollectWeapon_WeaponId>}},
      {DoType::UpdateTaskProgress,
       {&UpdateTaskProgress,
        With<&Config::UpdateTaskProgress_TaskId, &Config::UpdateTaskProgress_UpdateNum>}},
      {DoType::CollectThings,
       {&CollectThings, With<&Config::CollectThings_ItemId, &Config::CollectThings_ItemNum>}},
      {DoType::LoseThings, {none, With<&Config::LoseThings_ItemId, &Config::LoseThings_ItemNum>}},
      {DoType::ShowProgressBar,
       {&ShowProgressBar,
        With<&Config::ShowProgressBar_Type, &Config::ShowProgressBar_ID,
             &Config::ShowProgressBar_Duration, &Config::ShowProgressBar_Offset>}},
      {DoType::UpdateMapDynamicGroupEnable,
       {&UpdateMapDynamicGroupEnable,
        With<&Config::DynamicEnableGroup_ID, &Config::DynamicEnableGroup_Status>}},
      {DoType::UpdateMapDynamicObstacleEnable,
       {&UpdateMapDynamicObstacleEnable,
        With<&Config::DynamicEnableObstacle_ID, &Config::DynamicEnableObstacle_Status>}},
      {DoType::UpdateMapDynamicViewEnable,
       {&UpdateMapDynamicViewEnable,
        With<&Config::DynamicEnableView_ID, &Config::DynamicEnableView_Status>}},
      {DoType::UpdateMapDynamicColliderEnable,
       {&UpdateMapDynamicColliderEnable,
        With<&Config::DynamicEnableCollider_ID, &Config::DynamicEnableCollider_Status>}},
      {DoType::UpdateMapDynamicEnemyEnable,
       {&UpdateMapDynamicEnemyEnable,
        With<&Config::DynamicEnableEnemy_ID, &Config::DynamicEnableEnemy_Status>}},
      {DoType::PlayDynamicViewAnim,
       {&PlayDynamicViewAnim, With<&Config::DynamicAniView_ID, &Config::DynamicAniView_Status,
                                   &Config::DynamicAniView_Finish>}},
      {DoType::UpdatePlayerControlState, {&UpdatePlayerControlState, With<&Config::LimitPlayer>}},
      {DoType::PlayObjAnim,
       {&PlayUnitAnim,
        With<&Config::PlayObj_ID, &Config::PlayObjAni_Path, &Config::PlayObjAni_Enable>}},
      {DoType::UpdateObjPosition,
       {&UpdateObjPosition, With<&Config::RotaObj_ID, &Config::RotaObjToRota>}},
      {DoType::UpdateObjMoveTarget,
       {&UpdateObjMoveTarget, With<&Config::MoveObj_ID, &Config::MoveObjToPos>}},
      {DoType::GotoNode, {none, With<&Config::GotoIndex>}},
      {DoType::ChangeTaskList, {none, With<&Config::TaskIdList>}},
      {DoType::OpenPanel, {&OpenPanel, With<&Config::PanelName, &Config::PanelParam>}},
      {DoType::ClosePanel, {&ClosePanel, With<&Config::ClosePanelName>}},
      {DoType::DropItem,
       {&DropItem, With<&Config::DropEventId, &Config::DropGroupId, &Config::DropWeaponId>}},
      {DoType::SwitchAI, {&SwitchAI, With<&Config::ObjID, &Config::AIPath, &Config::CampType>}},
      {DoType::StartNewTask, {&StartNewTask, With<&Config::TaskID>}},
      {DoType::CreateMonsterGroup,
       {&CreateMonsterGroup, With<&Config::MonsterGroupID, &Config::MonsterGroupOpen>}},
      {DoType::TriggerEventID, {&StartEventById, With<&Config::TriggerEvent_ID>}},
      {DoType::PlayMusic,
       {&PlayMusic,
        With<&Config::MusicType, &Config::MusicPlay, &Config::MusicPath, &Config::MusicLoop>}},
      {DoType::HeadState,
       {&ShowHeadState,
        With<&Config::ShowState, &Config::StateID, &Config::StateType, &Config::StateOffset>}},
      {DoType::MapTips, {&MapTips, With<&Config::MapTipsStr>}},
      {DoType::GameSuccess, {&GameSuccess, With<>}},
      {DoType::DeleteObj, {&DeleteObj, With<&Config::DelObj_ID, &Config::CameraDuration>}},
      {DoType::ChangeObjCamp, {&ChangeObjCamp, With<&Config::DelObj_ID, &Config::CampType>}},
      {DoType::SetObjAnimController,
       {&SetObjAnimController, With<&Config::DelObj_ID, &Config::ObjAnimControllerPath>}},
      {DoType::SetCameraFollow, {&SetCameraFollow, With<&Config::BCamFollow>}},
      {DoType::SetCameraMove,
       {&SetCameraMove,
        With<&Config::CameraOperationType, &Config::CameraDuration, &Config::CameraTargetPos,
             &Config::CameraTargetRota, &Config::CameraTargetFov>}},
      {DoType::EnableAI, {&EnableAI, With<&Config::DelObj_ID, &Config::Enable_AI>}},
      {DoType::ChangePanelShow, {&ChangePanelShow, With<&Config::PanelName, &Config::PanelParam>}},
      {DoType::SaveBornPosition, {&SaveBornPosition, With<&Config::BornPosition>}},
      {DoType::ShowClickArea,
       {&ShowClickArea,
        With<&Config::StateID, &Config::StateOffset, &Config::PicSize, &Config::TriggerEvent_ID>}},
      {DoType::GamePause, {&GamePause, With<>}},
      {DoType::PlaySound, {&PlayVoice, With<&Config::MusicPath>}},
      {DoType::ResetFollowPos, {&ResetFollowPos, With<&Config::CameraSpeed>}},
      {DoType::ShowWeaponInfo, {&ShowWeaponInfo, SettingsOfWeapon}},
      {DoType::ShowMonsterInfo,
       {&ShowMonsterInfo, With<&Config::MonsterName, &Config::MonsterIcon, &Config::MonsterDesc>}},
      {DoType::ShowBossFeature,
       {&ShowBossFeature,
        With<&Config::CameraSpeed, &Config::CameraTargetPos, &Config::CameraTargetRota,
             &Config::CameraDuration, &Config::DynamicEnableGroup_ID, &Config::BossName,
             &Config::BossSkill1, &Config::BossSkill2, &Config::BossSkill3>}},
      {DoType::PauseLogic, {&PauseLogic, With<&Config::MonsterGroupOpen>}},
      {DoType::EffectFly,
       {&EffectFly,
        With<&Config::PanelName, &Config::BossName, &Config::BornPosition, &Config::StateType>}},
      {DoType::CreatEffectById,
       {&PlayEffect,
        With<&Config::DelObj_ID, &Config::EffectId, &Config::StateOffset, &Config::MusicPath>}},
      {DoType::PlayBakeViewAnim,
       {&PlayBakeViewAnim, With<&Config::DynamicAniView_ID, &Config::BakeAnimType>}},
      {DoType::ReportEventPoint, {&ReportEventPoint, With<&Config::MonsterName>}},
      {DoType::KillAllEnemy, {&KillAllEnemy, With<>}},
      {DoType::CreateBossEnemy,
       {&CreateEnemyByPlayerRelativePos,
        With<&Config::DynamicEnableEnemy_ID, &Config::BossFenceId, &Config::BossFenceSide>}},
      {DoType::SceneItem, {&SceneItem, With<&Config::DelObj_ID, &Config::MoveObjToPos>}},
      {DoType::EnterCollider, {&EnterCollider, With<>}},
  };
  return table;
}

// Defines a step that only tells the rules something. Some such steps are over then, the others
// when the rules say so.
#define TELLS_RULES(Name, key, isOverThen)                           \
  void MapEventFuns::Name(const Event& eventObj, const Node& node) { \
    LUA_STATIC(MapEventFuns, Name, eventObj, node);                  \
    Notify(Key::key, node);                                          \
    if (isOverThen) node->isComplete = true;                         \
  }
// The steps with `true` are over as soon as Notify returns, whether or not the rules have got the
// news by then. The script does not wait for what they show.
TELLS_RULES(ClosePanel, ClosePanel, true);
TELLS_RULES(ShowHeadState, HeadState, true);
TELLS_RULES(EffectFly, EffectFly, true);
// From here on the steps stay open after the notice. The rules get the node as the second value,
// after the key, and have to set its `isComplete`; otherwise only a failure in Notify ends the
// step.
TELLS_RULES(Talk, Talk, false);
TELLS_RULES(BubbleDialog, Bubble, false);
TELLS_RULES(ChangePanelShow, ChangePanelShow, false);
TELLS_RULES(ShowProgressBar, ShowProgressBar, false);
TELLS_RULES(MapTips, MapTips, false);
TELLS_RULES(ShowClickArea, ShowClickArea, false);
TELLS_RULES(ShowWeaponInfo, ShowWeaponInfo, false);
TELLS_RULES(ShowMonsterInfo, ShowMonsterInfo, false);
// Its one setting is the field MonsterName, which serves here as the text to report.
TELLS_RULES(ReportEventPoint, ReportEventPoint, false);

// The table supplies no settings for this step, so whoever makes the node must fill `eveParams`
// himself, at least up to index 1. The value read below is not used: the read stands before Notify
// so that a node without it tells the rules nothing.
void MapEventFuns::EnterCollider(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, EnterCollider, eventObj, node);
  node->eveParams.Get<int>(1);  // fails unless a weapon on the ground has made this step
  Notify(Key::EnterCollider, node);
}
void MapEventFuns::OpenPanel(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, OpenPanel, eventObj, node);
  // The settings are the panel's name and its parameter. With a parameter of 1 the rules get key,
  // node, name and parameter; with 0 or less the list ends after the name, so they can tell that
  // none was given.
  bool hasParam = node->eveParams.Get<int>(1) >= 1;
  Notify(Key::OpenPanel, node, hasParam ? 2 : 1);
}

// Steps about what the player gets and reaches

void MapEventFuns::CollectWeapon(const Event& eventObj, const Node& node) {
  // Ends at once, even when there is no player to take the weapon. The rules hear of it in that
  // case, too.
  LUA_STATIC(MapEventFuns, CollectWeapon, eventObj, node);
  int weapon = node->eveParams.Get<int>(0);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  // The light saber is not handed to the character here; the rules only get the notice about it.
  if (weapon != GameDefine::LIGHT_SABER && player)
    CharacterManager::Instance()->CollectWeapon(player, weapon);
  Notify(Key::GetWeapon, node);
  node->isComplete = true;
}

// Gives the player an item's buff, sound and effect, as far as its configuration has them. This
// function leaves `isComplete` alone, so the step goes on until the rules end it or fail.
void MapEventFuns::CollectThings(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, CollectThings, eventObj, node);
  Ref<ShootItem> item = MapEventManager::Instance()->GetItemConfig(node->eveParams.Get<int>(0));
  Ref<ChaState> taker = ShootGameManager::Instance()->MainPlayer();
  // A buff reaches the player by way of a passive skill that is made up on the spot, with a
  // SkillInfo in which only the first buff is filled in. An id of 0 or less means that the item
  // has no buff.
  if (item->buffId > 0) {
    auto info = New<SkillInfo>();
    info->buffId1 = item->buffId;
    auto skill = New<SkillPassiveAddBuff>();
    skill->Init(taker, info, 0, false);
    ShootSkillManager::Instance()->PlaySkill(Ref<BaseSkillObj>(skill));
  }
  ShootAudioManager::Instance()->PlaySound(item->itemAudio, none, true);
  // The effect hangs on the player, so it is left out when there is none.
  if (item->getEffect > 0 && taker) {
    ShootEffectManager::Instance()->CreateEffect(item->getEffect, taker, engine::Quat::identity,
                                                 false);
  }
  Notify(Key::GetItem, node);
}

// The progress is booked before the notice goes out, so rules that look at the task when they hear
// of it find the new state. The settings are the task's id and the amount.
void MapEventFuns::UpdateTaskProgress(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, UpdateTaskProgress, eventObj, node);
  ShootTaskManager::Instance()->UpdateTaskProgress(node->eveParams.Get<int>(0),
                                                   node->eveParams.Get<int>(1));
  node->isComplete = true;
  Notify(Key::UpdateTaskProgress, node);
}
// The task has been started by the time the rules are told, and the step does not wait for the
// task to be finished.
void MapEventFuns::StartNewTask(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, StartNewTask, eventObj, node);
  ShootTaskManager::Instance()->StartTask(node->eveParams.Get<int>(0));
  node->isComplete = true;
  Notify(Key::StartNewTask, node);
}
// The skill that is being released is cancelled before the level is won, and the notice comes
// last, so the rules hear of the success only after Win has run.
void MapEventFuns::GameSuccess(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, GameSuccess, eventObj, node);
  ShootSkillReleaseManager::Instance()->CancelSkill();
  ShootGameManager::Instance()->Win();
  Notify(Key::GameSuccess, node);
  node->isComplete = true;
}

// Notices for the rules that are no steps of a script

void MapEventFuns::ClickShootMelee() {
  // There is no node here that could be completed, so the rules get the key alone.
  LUA_STATIC(MapEventFuns, ClickShootMelee);
  TellRules(LuaEventKey::ShootingGameEvent, {Key::ClickShootMelee});
}
void MapEventFuns::ShootUpdateAutoBattle() {
  LUA_STATIC(MapEventFuns, ShootUpdateAutoBattle);
  TellRules(LuaEventKey::ShootingGameEvent, {Key::ShootUpdateAutoBattle});
}
void MapEventFuns::ShootInitFinish() {
  // Start and end of the level have event keys of their own instead of ShootingGameEvent, so no
  // further key goes along.
  LUA_STATIC(MapEventFuns, ShootInitFinish);
  TellRules(LuaEventKey::ShootInitEvent);
}
void MapEventFuns::ShootExitFinish() {
  LUA_STATIC(MapEventFuns, ShootExitFinish);
  TellRules(LuaEventKey::ShootExitEvent);
}
void MapEventFuns::SetShootBulletTime(bool open) {
  // The flag is the only value, as the event key already says what it is about.
  LUA_STATIC(MapEventFuns, SetShootBulletTime, open);
  TellRules(LuaEventKey::ShootBulletTime, {open});
}

// The step LoseThings has `none` in the table, so it does not come here; this function takes
// neither event nor node.
void MapEventFuns::LoseThings() { LUA_STATIC(MapEventFuns, LoseThings); }
void MapEventFuns::FinishEvent() { LUA_STATIC(MapEventFuns, FinishEvent); }
void MapEventFuns::ControlUnitMoveTo(const Event& eventObj, const Node& node) {
  // Without rules that replace it, this leaves the node as it is: the step is not completed. The
  // same goes for CreateFence.
  LUA_STATIC(MapEventFuns, ControlUnitMoveTo, eventObj, node);
}
void MapEventFuns::CreateFence(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, CreateFence, eventObj, node);
}

}  // namespace client::Vorn::ShootingGame
