/*
 * Changes the running level as the steps of a script ask: parts of the layout, characters, items,
 * pauses, camera and sound. Settings come by index from `eveParams`, in the order that the table
 * of MapEventFuns gives them. Steps about a character first go through CharacterOf, which finds it
 * or decides whether the step waits, ends or stays open. Many steps then end at once, while others
 * hand Completes(node) to the manager or character that does the work, so the script goes on when
 * that calls back. The arena for a boss is built in a strict order, since its place depends on
 * fresh navigation data.
 */
#include "client/core/held_news.h"
#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/script/player_loans.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;
using Event = Ref<MapEventObj>;
using Node = Ref<MapEventNode>;

namespace {

// The callback holds its own Ref to the node, so it can still be called after the function of the
// step has returned.
Delegate<void()> Completes(const Node& node) {
  return [node] { node->isComplete = true; };
}
// Whether the character with this id has been here and has gone. The id means the first enemy of a
// nest, whoever else of the nest still lives, or a hero. The record of a character that has gone
// may serve somebody else by now.
bool HasGone(int id) {
  if (auto unit = FirstWithId(DynamicUnitManager::Instance()->dynamicUnits, id)) {
    // No births yet means that the first enemy is still to come, which is for AwaitsBirth to
    // judge.
    if (unit->births.empty()) return false;
    // Somebody was born here, as the list is not empty. If the entry no longer leads to a
    // character, he counts as gone just like a dead one.
    Ref<ChaState> first = unit->births.front().who;
    return !first || first->IsDead;
  }
  // Reached only for ids that belong to no nest. CharacterOf asks after its own search by id has
  // found nobody, so a hero who is listed with this id must have left. An empty entry has no id
  // left to compare, and counts as a match for whatever id is asked.
  return std::ranges::any_of(
      CharacterManager::Instance()->originalOurChars,
      [id](const Ref<ChaState>& hero) { return !hero || hero->characterInfo.dialogId == id; });
}
// Whether the character with this id is still to be born. While the battle pauses, only those are
// born for whom a step waits, since it may be the script that ends the pause.
bool AwaitsBirth(int id) {
  auto births = DynamicUnitManager::Instance();
  auto unit = FirstWithId(births->dynamicUnits, id);
  // Nests that are switched off, are `roguelike` or have already created their enemy are not
  // waited for; CharacterOf then writes the error.
  if (!unit || !unit->IsOn() || unit->roguelike || unit->isCreated()) return false;
  auto level = ShootGameManager::Instance();
  // The birth is brought about right here during a pause. The result is true all the same, and the
  // step finds the character when it begins anew.
  if (level->IsPauseBattle()) births->NormalBorn(unit, level->StepTime());
  return true;
}
// The character that a step is about. If there is none, the step waits for one that is still to be
// born, and is over for one that has fallen. For any other id it never ends, and the log tells the
// level's designer.
Ref<ChaState> CharacterOf(const Event& event, const Node& node,
                          const std::string& text = "没有此对象id",
                          const std::string& before = " args:") {
  // The id must be the first setting of each step that comes here. Callers must do nothing lasting
  // before they have the character, because a waiting step runs its function again from the top.
  // `text` and `before` only shape the error line: event 12 and id 7 give "没有此对象id12 args:7" by
  // default.
  int id = node->eveParams.Get<int>(0);
  Ref<ChaState> one = CharacterManager::Instance()->GetChaStateByDialogId(id);
  if (one) return one;
  // Suppose nest 7 is switched on and has no births: HasGone is false, AwaitsBirth is true, and
  // the step is tried again. Once its first enemy has been born and has died, HasGone is true and
  // the step ends without having done anything.
  if (HasGone(id))
    node->isComplete = true;
  else if (AwaitsBirth(id))
    node->isStart = false;  // the step begins anew in the next frame
  else
    Logger::LogError(text + std::to_string(event->eventId) + before + std::to_string(id));
  return none;
}

}  // namespace

// Steps that switch parts of the layout, or animate its models

#define SWITCHES(Name, Manager, set)                                                     \
  void MapEventFuns::Name(const Event& eventObj, const Node& node) {                     \
    LUA_STATIC(MapEventFuns, Name, eventObj, node);                                      \
    Manager::Instance()->set(node->eveParams.Get<int>(0), node->eveParams.Get<bool>(1)); \
    node->isComplete = true;                                                             \
  }
// These steps take an id and a flag, and are over as soon as the manager has been told. They do
// not wait for what follows from the switch, such as the birth of enemies.
SWITCHES(UpdateMapDynamicGroupEnable, DynamicGroupManager, SetGroupEnable);
SWITCHES(UpdateMapDynamicObstacleEnable, DynamicObstacleManager, SetObstacleEnable);
SWITCHES(UpdateMapDynamicViewEnable, DynamicViewManager, SetViewEnable);
SWITCHES(UpdateMapDynamicColliderEnable, DynamicColliderManager, SetColliderEnable);
SWITCHES(UpdateMapDynamicEnemyEnable, DynamicUnitManager, SetUnitEnable);
// Here the id is that of a group of nests, while UpdateMapDynamicEnemyEnable above switches a
// single one.
SWITCHES(CreateMonsterGroup, DynamicUnitManager, SetUnitGroupEnable);
SWITCHES(ActivateMapEnemyGroup, DynamicUnitManager, SetUnitGroupEnable);

void MapEventFuns::PlayDynamicViewAnim(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, PlayDynamicViewAnim, eventObj, node);
  const Args& set = node->eveParams;
  // The third setting, DynamicAniView_Finish, says that the step is finished at once. So true lets
  // the script run on beside the animation, and false holds it until the animation calls back.
  bool waits = !set.Get<bool>(2);
  if (!waits) node->isComplete = true;
  // Without waiting, the callback is empty, as the step has been completed above.
  DynamicViewManager::Instance()->PlayViewAnim(set.Get<int>(0), set.Get<int>(1),
                                               waits ? Completes(node) : Delegate<void()>());
}
// Has no setting for waiting: the step is over before the animation starts, and the callback is
// empty.
void MapEventFuns::PlayBakeViewAnim(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, PlayBakeViewAnim, eventObj, node);
  node->isComplete = true;
  DynamicViewManager::Instance()->PlayBakeAnim(node->eveParams.Get<int>(0),
                                               node->eveParams.Get<int>(1), {});
}

// Steps about characters

void MapEventFuns::PlayUnitAnim(const Event& eventObj, const Node& node) {
  // The character is held still for the event before the gesture is noted and played, so that its
  // own behaviour does not get in the way.
  LUA_STATIC(MapEventFuns, PlayUnitAnim, eventObj, node);
  Ref<ChaState> one = CharacterOf(eventObj, node);
  if (!one) return;
  const int id = node->eveParams.Get<int>(0);
  const std::string name = node->eveParams.Get<std::string>(1);
  const bool begins = node->eveParams.Get<bool>(2);
  Still(eventObj, id, one);
  NoteGesture(eventObj, {id, name}, begins);
  // The result of PlayEventAnim decides: if it is false, the step stays open, and no callback is
  // passed that would end it later.
  node->isComplete = one->PlayEventAnim(name, begins);
}
// Turns the character towards a direction and leaves it where it stands, whatever the name says.
// The step ends when the turn calls back.
void MapEventFuns::UpdateObjPosition(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, UpdateObjPosition, eventObj, node);
  if (Ref<ChaState> one = CharacterOf(eventObj, node))
    one->RotateToDir(node->eveParams.Get<Vec3>(1), 0.3f, Completes(node));
}
// The step lasts as long as the walk: only the callback of the order to move completes it.
void MapEventFuns::UpdateObjMoveTarget(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, UpdateObjMoveTarget, eventObj, node);
  if (Ref<ChaState> one = CharacterOf(eventObj, node))
    one->OrderEventMoveTo(node->eveParams.Get<Vec3>(1), Completes(node));
}
// Completed by callback, too, once the character has switched to the controller whose path is the
// second setting.
void MapEventFuns::SetObjAnimController(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, SetObjAnimController, eventObj, node);
  if (Ref<ChaState> one = CharacterOf(eventObj, node, "SetObjAnimController找不到该对象", " args:"))
    one->SwitchAnimControll(node->eveParams.Get<std::string>(1), Completes(node));
}
// Lets a character act by itself again, or holds it still. Either way the step is over at once.
void MapEventFuns::EnableAI(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, EnableAI, eventObj, node);
  Ref<ChaState> one = CharacterOf(eventObj, node, "EnableAI找不到该对象", "  argsid:");
  if (!one) return;
  const int id = node->eveParams.Get<int>(0);
  if (node->eveParams.Get<bool>(1)) {
    LetAct(id, one);
  } else {
    Still(eventObj, id, one);
    // PlayUnitAnim also holds its character still, but only a character whose AI a step has
    // switched off is entered in the event's list of tied ones. The function accepts a call
    // without an event, which then has no such list.
    if (eventObj) eventObj->cast.tied.insert(id);
  }
  node->isComplete = true;
}
void MapEventFuns::ChangeObjCamp(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ChangeObjCamp, eventObj, node);
  Ref<ChaState> one = CharacterOf(eventObj, node, "ChangeObjCamp找不到该对象", "  args");
  if (!one) return;
  // The number from the script is taken as an ECamp as it stands, so it must be one of that enum's
  // values.
  CharacterManager::Instance()->ChangeChaCamp(one, static_cast<ECamp>(node->eveParams.Get<int>(1)));
  node->isComplete = true;
}
void MapEventFuns::SwitchAI(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, SwitchAI, eventObj, node);
  const Args& set = node->eveParams;
  Ref<ChaState> one = CharacterOf(eventObj, node);
  if (!one) return;
  // AI and camp are both changed before the rules hear of the new partner, so they find the
  // character as it will be from now on.
  one->AIType(set.Get<int>(1));
  CharacterManager::Instance()->ChangeChaCamp(one, static_cast<ECamp>(set.Get<int>(2)));
  TellRules(LuaEventKey::ShootingGameEvent, {ShootingGameEventKey::GetPartner, node});
  node->isComplete = true;
}

// Takes a character out of the level, at once or by fading. The rules are told first, while it is
// still whole, and get both its `chaId` and the id that the script uses.
void MapEventFuns::DeleteObj(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, DeleteObj, eventObj, node);
  Ref<ChaState> one = CharacterOf(eventObj, node, "DeleteObj找不到该对象", " args0");
  if (!one) return;
  TellRules(LuaEventKey::ShootingGameEvent,
            {ShootingGameEventKey::DeleteObj, node, one->chaId, node->eveParams.Get<int>(0)});
  if (one->property()->HPLimit() > 0) one->ShowLife(0, false);
  one->SetAIEnable(false);  // takes the character out of the fight
  // From here until the removal the character may still be visible, so it must not be chosen as a
  // target while it fades.
  one->characterInfo.cannotBeSelected = true;
  // `life` stands for this one life of the character and not for its record, which may be given to
  // somebody else during the fade. If that has happened, `life` yields nothing and nobody is put
  // back into the pool; the step ends in both cases.
  Delegate<void()> remove = [life = ChaLife(one), node] {
    node->isComplete = true;
    if (Ref<ChaState> one = life) CharacterManager::Instance()->PoolClose(one);
  };
  // With 1.5 the character fades for that long, and the step ends with the fade. With 0 or less
  // there is no fade, but the removal still queues behind the notice above.
  float seconds = node->eveParams.Get<float>(1);
  if (seconds <= 0) return HeldNews::Tell(remove);  // when the rules have heard of it
  one->FadeTo(seconds, remove);
}

// The call gets no callback and leaves `isComplete` alone, so after the effect has begun the step
// stays open. Only CharacterOf ends it, for a character that has gone.
void MapEventFuns::PlayEffect(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, PlayEffect, eventObj, node);
  const Args& set = node->eveParams;
  if (Ref<ChaState> one = CharacterOf(eventObj, node))
    one->PlayEffect(set.Get<int>(1), set.Get<Vec3>(2), set.Get<std::string>(3));
}
void MapEventFuns::UpdatePlayerControlState(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, UpdatePlayerControlState, eventObj, node);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  // The setting is called LimitPlayer, but true gives the player his control back and false takes
  // it away, by means of the stun state.
  bool isFree = node->eveParams.Get<bool>(0);
  if (player)
    player->timelineControlState = isFree ? ChaControlState::origin : ChaControlState::stun;
  node->isComplete = true;
}
// Bosses are spared, and `isComplete` is not set here.
void MapEventFuns::KillAllEnemy(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, KillAllEnemy, eventObj, node);
  // The loop runs over a copy, because a death may change the manager's list while it is being
  // walked through.
  for (const auto& one : std::vector(CharacterManager::Instance()->enemysChars)) {
    const CharacterInfo& info = one->characterInfo;  // bystanders are in that list, too
    if (info.camp == ECamp::Enemy && info.chaType != EChaType::BossEnemy) one->Kill(true, false);
  }
}

namespace {

// The centre of an arena beside the player, chosen so that its sides can be reached, and that the boss
// comes on this side of a shut gate.
Vec3 ArenaBeside(Vec3 player, float half) {
  using engine::Navigation;
  // `half` is half the side of the square. The four corners around the player are tried in turn,
  // and one counts if he can get `half` far along both of its axes. Connecting a place with itself
  // is a way to ask whether it is on walkable ground at all.
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  auto isFree = [&](Vec3 way) { return map->CheckPosCanBeReached(player, player + way); };
  auto isOnGround = [](Vec3 place) { return Navigation::connects(place, place); };
  for (float aside : {half, -half}) {
    for (float ahead : {half, -half}) {
      if (!isFree({aside, 0, 0}) || !isFree({0, 0, ahead})) continue;
      // The centre lies half of `half` away on each axis, so the player ends up well inside. For a
      // player at {10, 0, 10} and `half` 6 the first try is {13, 0, 13}; the walls then stand at 7
      // and 19, and he is 3 from the nearest ones.
      Vec3 center = player + Vec3{aside, 0, ahead} / 2;
      // Whoever stands in an obstacle is on neither side.
      bool isApart = isOnGround(player) && isOnGround(center);
      // Only when both places are on the ground does a missing connection mean a shut gate between
      // them, and the next corner is tried. If either is off the ground, the question has no
      // answer and the corner is accepted.
      if (!isApart || Navigation::connects(player, center)) return center;
    }
  }
  // No corner was fit, so the arena is centred on the player himself.
  return player;
}

// Measures a square and not a circle, ignores height, and counts the last unit before the walls as
// outside. With `half` 6 an offset of {5, 0, 0} is outside, while {4.5, 0, 4.5} is inside.
bool IsOutside(const Ref<ChaState>& one, Vec3 center, float half) {
  Vec3 way = PlaceOf(one) - center;
  return std::max(std::abs(way.x), std::abs(way.z)) >= half - 1;
}

// Brings those who follow the player to him, before the fence of the arena locks them out.
void GatherFollowers(const Ref<ChaState>& player, Vec3 center, float half) {
  for (const auto& mate : CharacterManager::Instance()->ourChars) {
    // Only living characters that follow this very player are moved, and those already inside keep
    // their place.
    if (mate->IsDead || mate->GetFollowTarget() != player) continue;
    if (!IsOutside(mate, center, half)) continue;
    // The ray starts from the player, and GetPosByRay writes the place it finds into `beside`.
    Vec3 own = PlaceOf(player), beside;
    ShootGameManager::Instance()->mapInfo->GetPosByRay(
        own, own + player->GetRandomOffsetPos(center), beside);
    mate->transform->setPosition(beside);
  }
}

}  // namespace

// Sets up a square arena next to the player, brings the boss into it and raises the walls. The
// order matters: the centre needs up-to-date navigation, the followers must come in before the
// walls stand, and the boss needs his place before he is switched on.
void MapEventFuns::CreateEnemyByPlayerRelativePos(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, CreateEnemyByPlayerRelativePos, eventObj, node);
  int boss = node->eveParams.Get<int>(0), fence = node->eveParams.Get<int>(1);
  auto level = ShootGameManager::Instance();
  Ref<ChaState> player = level->MainPlayer();
  // Without an effect for the fence, or without a player to place it by, nothing is built and the
  // step stays open.
  if (fence == 0 || !player) return;
  DynamicObstacleManager::Instance()->DoUpdate();  // a gate may shut in this moment
  // Navigation has to take in the gates that were just updated, or ArenaBeside might choose a
  // centre behind one that has shut.
  engine::Navigation::lookAgain();
  // The division is one of whole numbers, so a side of 13 gives 6, and the arena is 12 wide.
  float half = static_cast<float>(node->eveParams.Get<int>(2) / 2);
  Vec3 center = ArenaBeside(PlaceOf(player), half);
  GatherFollowers(player, center, half);
  auto units = DynamicUnitManager::Instance();
  // Set before the nest is switched on below, so that a boss who is yet to be born appears in the
  // centre.
  units->UpdateUnitPos(boss, center);
  Ref<ChaState> there = units->GetUnitById(boss);  // the boss may have been born before
  // A boss who is already here is only moved if he would stand outside the walls or right at them.
  if (there && IsOutside(there, center, half)) there->transform->setPosition(center);
  units->SetUnitEnable(boss, true);
  units->SetUnitActive(boss, true);
  ShootEffectManager::Instance()->CreateEffect(fence, center, Quat::identity, false);
  // One wall for each side of the square. With the centre {13, 0, 13} and `half` 6 they stand at z
  // 19, x 19, z 7 and x 7.
  const Vec3 sides[] = {{0, 0, half}, {half, 0, 0}, {0, 0, -half}, {-half, 0, 0}};
  for (const Vec3& side : sides) {
    auto wall = engine::createObject("BossFence", level->object());
    wall->transform()->setPosition(center + side);
    // The scale of the wall also counts for its obstacle, which so reaches far beyond the fence.
    wall->transform()->setLocalScale({2 * half, 1, 1});
    // The walls are long in their own x direction. Those to the left and right of the centre have
    // to run along z, hence the quarter turn.
    if (side.x != 0) wall->transform()->setEulerAngles({0, 90, 0});
    auto cut = wall->add<engine::NavigationObstacle>();
    cut->shape = engine::NavigationObstacle::Shape::Box;
    // Along the wall both this size and the scale are 2 * half: for `half` 6 they multiply to 144.
    cut->size = {2 * half, 1, 1};
  }
  node->isComplete = true;
}

// Steps about items, other events and pauses

void MapEventFuns::DropItem(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, DropItem, eventObj, node);
  const Args& set = node->eveParams;
  MapEventManager::Instance()->CreateCollectItemEvent(set.Get<int>(0), set.Get<int>(1),
                                                      set.Get<int>(2));
  node->isComplete = true;
}
void MapEventFuns::SceneItem(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, SceneItem, eventObj, node);
  // The first setting comes from the field DelObj_ID, but here it is the id of an item and not of
  // a character.
  Ref<ShootItem> item = MapEventManager::Instance()->GetItemConfig(node->eveParams.Get<int>(0));
  auto drop = ShootPowerManager::Instance()->SpawnDropObj(item, node->eveParams.Get<Vec3>(1));
  // A scene may look at the item while the battle pauses, and nothing lands.
  if (drop) drop->ShowAtOnce();
  node->isComplete = true;
}
void MapEventFuns::StartEventById(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, StartEventById, eventObj, node);
  int id = node->eveParams.Get<int>(0);
  // Only an event that was found and triggered ends the step. For an unknown id it stays open, and
  // the log names the id.
  node->isComplete = MapEventManager::Instance()->TriggerWaitEvent(id);
  if (!node->isComplete)
    engine::Log::error("无法找到该事件id：" + std::to_string(id) +
                       " (the level's script has no such event)");
}
void MapEventFuns::PauseLogic(const Event& eventObj, const Node& node) {
  // True pauses the battle. False resumes it, except while the camera introduces somebody: then
  // the call is passed over, and this step does not make up for it later, since it is over in any
  // case.
  LUA_STATIC(MapEventFuns, PauseLogic, eventObj, node);
  auto level = ShootGameManager::Instance();
  if (node->eveParams.Get<bool>(0))
    level->PauseBattle();
  else if (!ShootCameraManager::Instance()->IsIntroducing())
    level->ResumeBattle();
  node->isComplete = true;
}
// Does the same as PauseLogic with true, but needs no setting. A later PauseLogic with false
// resumes the battle.
void MapEventFuns::GamePause(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, GamePause, eventObj, node);
  ShootGameManager::Instance()->PauseBattle();
  node->isComplete = true;
}
void MapEventFuns::SaveBornPosition(const Event& eventObj, const Node& node) {
  // The place comes from the script and not from where the hero stands at this moment.
  LUA_STATIC(MapEventFuns, SaveBornPosition, eventObj, node);
  node->isComplete = true;
  ShootLocalDataManager::Instance()->SetHeroPosition(node->eveParams.Get<Vec3>(0));
}

// Steps about the camera and sounds

void MapEventFuns::SetCameraFollow(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, SetCameraFollow, eventObj, node);
  ShootCameraManager::Instance()->SetFollowEnable(node->eveParams.Get<bool>(0));
  node->isComplete = true;
}

namespace {

// Whether the event goes on though the camera stays with the hero, to whom another one may have
// given it back. One that may repeat, or goes back to former steps, would do so again and again.
bool GoesOnWithoutCamera(const Event& event) {
  // One GotoNode anywhere in the event is enough to make it wait for the camera, even if it comes
  // before the present step or is never reached.
  for (const Node& step : *event->model->nodes) {
    if (step->doEvent == EMapEventDoType::GotoNode) return false;
  }
  return ShootCameraManager::Instance()->IsFollowing() && !event->model->canRepeat;
}

}  // namespace

void MapEventFuns::SetCameraMove(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, SetCameraMove, eventObj, node);
  // Asked before the camera is ordered to move, as the order itself may change whether it follows
  // the hero. When the answer is true the script goes on at once, and the later callback only sets
  // the same flag again.
  node->isComplete = GoesOnWithoutCamera(eventObj);
  const Args& set = node->eveParams;
  float seconds = set.Get<float>(1);
  // Place, rotation and field of view all get the same number of seconds, so the three changes end
  // together.
  ShootCameraManager::Instance()->MoveCamera(
      static_cast<ECameraOperation>(set.Get<int>(0)), 0, set.Get<Vec3>(2), seconds, 0,
      set.Get<Vec3>(3), seconds, 0, set.Get<float>(4), seconds, Completes(node));
}
void MapEventFuns::ResetFollowPos(const Event& eventObj, const Node& node) {
  // Always waits for the callback, unlike the two other camera steps that ask GoesOnWithoutCamera.
  LUA_STATIC(MapEventFuns, ResetFollowPos, eventObj, node);
  ShootCameraManager::Instance()->ResetFollowCameraPos(node->eveParams.Get<float>(0),
                                                       Completes(node));
}
void MapEventFuns::ShowBossFeature(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, ShowBossFeature, eventObj, node);
  node->isComplete = GoesOnWithoutCamera(eventObj);
  // When the script does not wait for the camera, the boss is born right here, so that the
  // following steps find him.
  if (node->isComplete) DynamicUnitManager::Instance()->UnitBorn(node->eveParams.Get<int>(4));
  // Gets the whole node instead of single settings and a callback, so it can read the settings and
  // end the step itself.
  ShootCameraManager::Instance()->MoveCameraToBoss(node);
}
// Despite its name it plays an ordinary sound, and the step does not wait for the end of it.
void MapEventFuns::PlayVoice(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, PlayVoice, eventObj, node);
  ShootAudioManager::Instance()->PlaySound(node->eveParams.Get<std::string>(0), none, false);
  node->isComplete = true;
}
// What the flag for playing means depends on the layer. `isComplete` is left alone on every path,
// so the step stays open.
void MapEventFuns::PlayMusic(const Event& eventObj, const Node& node) {
  LUA_STATIC(MapEventFuns, PlayMusic, eventObj, node);
  const Args& set = node->eveParams;
  bool plays = set.Get<bool>(1), loops = set.Get<bool>(3);
  std::string path = set.Get<std::string>(2);
  auto audio = ShootAudioManager::Instance();
  switch (static_cast<EAudioLayer>(set.Get<int>(0))) {
    case EAudioLayer::Music:
      // False does not stop the music here; what is playing goes on.
      if (plays) audio->PlayMusic(path, loops, {});
      break;
    case EAudioLayer::Ambient: audio->PlayAmbient(path, loops); break;
    case EAudioLayer::Voice: audio->PlayVoice(path); break;
    case EAudioLayer::Sound:
      // On this layer false stops all looping sounds, not just the one at `path`. Ambient, voice
      // and UI sounds do not look at the flag at all.
      if (!plays)
        audio->StopAllLoopSound();
      else if (loops)
        audio->PlayLoopSound(path);
      else
        audio->PlaySound(path, none, true);
      break;
    case EAudioLayer::UI: AudioManager::Instance()->PlayUISound(path); break;
    default: break;
  }
}

}  // namespace client::Vorn::ShootingGame
