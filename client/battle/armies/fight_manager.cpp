/*
 * Keeps a table of running fights by uid, each with a logic part and a view taken from pools, and
 * answers questions about who fights whom and where. Every fight has one main enemy; units that
 * chose it as theirs are entered in its enemy list. SpawnFight begins a fight or changes its main
 * enemy, and DeleteFight ends it and makes the others forget it. An enemy may have no fight of its
 * own yet, so attackers are found by searching the table. Start makes the root that views hang
 * under, Tick and Update drive the castles' views, and Destroy ends it all.
 */
#include "client/battle/armies/fight_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/battle/armies/rarm.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "engine/scene/scene.h"

namespace client {

LUA_EXPOSE(FightManager::FightColor);

using engine::Color;
using engine::Vec2;
using engine::Vec3;
using Event = GameDefine::FightEvent;

namespace {

// Armies and castles live in different managers, so a uid alone isn't enough to find a unit. The
// result is none while that manager has no view for it.
Ref<RActor> ViewOf(int64_t uid, bool isArm) {
  if (isArm) return ArmManager::Instance()->GetRArmy(uid);
  return CastleManager::Instance()->GetRCastle(uid);
}
// A unit that its manager doesn't know counts as not the player's.
bool IsOwn(int64_t uid, bool isArm) {
  if (isArm) {
    Ref<LArm> army = ArmManager::Instance()->GetArmy(uid);
    return army && army->IsMyself;
  }
  Ref<LCastle> castle = CastleManager::Instance()->GetLCastle(uid);
  return castle && castle->IsSelf;
}

}  // namespace

// Has to run before the first SpawnFight, because SpwanFight hands root_ to each view as its
// parent.
void FightManager::Start() {
  LUA_METHOD(Start);
  if (root_) return;  // the last visit to the world never ended
  root_ = engine::createKept("FightRoot")->transform();
}

// For a unit already fighting, this changes its target. If 7 fights 8 and is now sent against 9,
// then 8 forgets 7, and 7 is entered among the attackers of 9. The same enemy told twice changes
// nothing.
void FightManager::SpawnFight(int64_t uid, bool isArm, int64_t enemyUid, bool isEnemyArm) {
  LUA_METHOD(SpawnFight, uid, isArm, enemyUid, isEnemyArm);
  Ref<LFight> fight;
  Ref<RFight> view;
  if (!SpwanFight(uid, !isArm, fight, view)) {
    int64_t former = fight->mainEnemyUid;
    if (former == enemyUid) return;
    fight->ChangeMainEnmy(enemyUid, isEnemyArm);
    DeleteOther(former, uid);
    // The former enemy may still have this unit as its main enemy, and is then entered again among
    // its attackers. GetEnemyUid gives -1 for a unit without a fight, so for a real uid the fight
    // read here exists.
    if (GetEnemyUid(former) == uid) Attack(former, fights_.Find(former)->isArm, uid);
    return Attack(uid, isArm, enemyUid);
  }
  if (uid == enemyUid) {
    TellDoubt((isArm ? "Army " : "Castle ") + std::to_string(uid) + " fights itself");
  }
  fight->SetMainEnmy(enemyUid, isEnemyArm);
  fight->StartFight();
  // Units that chose this one before its fight began had no fight to be entered in, so they are
  // collected now.
  fight->AddEnmyGroupList(AttackersOf(uid));
  Attack(uid, isArm, enemyUid);
}

// Enters the attacker in its enemy's fight. An enemy whose fight begins later finds its
// attackers by `AttackersOf`.
void FightManager::Attack(int64_t uid, bool isArm, int64_t enemyUid) {
  LUA_METHOD(Attack, uid, isArm, enemyUid);
  if (Ref<LFight> other = fights_.Find(enemyUid)) other->AddEnmyGroupByEnemy(uid, isArm);
}

// Searches all living fights at each call instead of keeping a list that could go stale. If army 7
// and castle 8 both have 9 as main enemy, the result for 9 is 7 with true and 8 with false.
Ref<LFight::Enemies> FightManager::AttackersOf(int64_t uid) const {
  LUA_METHOD(AttackersOf, uid);
  auto attackers = New<Enemies>();
  for (const auto& [unit, fight] : fights_.alive) {
    if (fight.logic->mainEnemyUid == uid) (*attackers)[unit] = fight.logic->isArm;
  }
  return attackers;
}

// Lists enemies that are being attacked but have no fight of their own, each with its attackers.
// Two attackers of one enemy write the same entry twice, which does no harm.
OrderedMap<int64_t, Ref<LFight::Enemies>> FightManager::waitFight() const {
  LUA_GET(waitFight);
  OrderedMap<int64_t, Ref<Enemies>> waiting;
  for (const auto& [unit, fight] : fights_.alive) {
    int64_t enemy = fight.logic->mainEnemyUid;
    if (!IsInFight(enemy)) waiting[enemy] = AttackersOf(enemy);
  }
  return waiting;
}

// Returns true only when it made a fight. If there is one already, it is handed out through fight,
// while view stays as the caller left it.
bool FightManager::SpwanFight(int64_t uid, bool isCity, Out<Ref<LFight>> fight,
                              Out<Ref<RFight>> view) {
  LUA_METHOD(SpwanFight, uid, isCity, fight, view);
  if (GetFight(uid, fight)) return false;
  Ref<LFight> made;
  bool isNew = fights_.logicPool->Spwan(made);
  made->SetFightData(uid, !isCity);
  // The unit's data is set before this, so that a new object in Start and a reused one in Enable
  // both find it.
  isNew ? made->Start() : made->Enable();

  int kind = static_cast<int>(isCity ? Kind::City : Kind::Army);
  Ref<RFight> shown;
  if (isCity) {
    Ref<RFightCity> city;
    // Asked anew for the view, since the two pools are separate: the logic part may be reused
    // while its view is new, or the other way round.
    isNew = fights_.renderPool->Spwan(kind, city);
    shown = city;
  } else {
    isNew = fights_.renderPool->Spwan(kind, shown);
  }
  shown->Parent = root_;
  shown->LogicActor(made);
  // Entered in the table before the view starts, so that a lookup by uid during Start or Enable
  // finds the fight.
  fights_.Add(uid, made, shown, kind);
  isNew ? shown->Start() : shown->Enable();
  *fight = made;
  *view = shown;
  return true;
}

void FightManager::DeleteFight(int64_t uid) {
  LUA_METHOD(DeleteFight, uid);
  // Forgotten even when there is no fight, so GetCityAttackDis asks the rule again next time.
  cityFightSize_.erase(uid);
  Ref<LFight> fight = fights_.Find(uid);
  if (!fight) return;
  // The enemies are copied, and the main enemy added, before the fight leaves the table. They are
  // told only afterwards, when a lookup of this uid no longer finds the fight.
  auto others = New<Enemies>();
  for (const auto& [enemy, isArm] : *fight->GetEnemyList()) (*others)[enemy] = isArm;
  (*others)[fight->mainEnemyUid] = fight->mainEnemyIsArm;
  fights_.Delete(uid);
  DeleteOtherList(others, uid);
}

void FightManager::DeleteOtherList(const Ref<Enemies>& others, int64_t deletedUid) {
  LUA_METHOD(DeleteOtherList, others, deletedUid);
  for (const auto& [uid, isArm] : *others) DeleteOther(uid, deletedUid);
}

// The other unit's fight forgets the enemy that has gone.
void FightManager::DeleteOther(int64_t uid, int64_t deletedUid) {
  LUA_METHOD(DeleteOther, uid, deletedUid);
  if (Ref<LFight> fight = fights_.Find(uid)) fight->DeleteOtherEnemy(deletedUid, true);
}

// Always writes the out parameter: without a fight it becomes none, and the result is false.
bool FightManager::GetFight(int64_t uid, Out<Ref<LFight>> fight) const {
  LUA_METHOD(GetFight, uid, fight);
  fight = fights_.Find(uid);
  return static_cast<bool>(*fight);
}
bool FightManager::IsInFight(int64_t uid) const {
  LUA_METHOD(IsInFight, uid);
  return fights_.alive.contains(uid);
}

int64_t FightManager::GetEnemyUid(int64_t uid) const {
  LUA_METHOD(GetEnemyUid, uid);
  Ref<LFight> fight = fights_.Find(uid);
  return fight ? fight->mainEnemyUid : -1;
}

// False means a castle, but is also the answer when the unit has no fight or the enemy isn't in
// it. Only the last case is logged.
bool FightManager::GetEnemyIsArm(int64_t uid, int64_t enemyUid) const {
  LUA_METHOD(GetEnemyIsArm, uid, enemyUid);
  Ref<LFight> fight = fights_.Find(uid);
  if (!fight) return false;
  if (enemyUid == fight->mainEnemyUid) return fight->mainEnemyIsArm;
  if (const bool* isArm = fight->GetEnemyList()->find(enemyUid)) return *isArm;
  Logger::LogError("战斗 uid={0} 不含有目标 {1} (that army or castle takes no part in the fight)",
                   {uid, enemyUid});
  return false;
}

Ref<RActor> FightManager::GetFightObj(int64_t uid) const {
  LUA_METHOD(GetFightObj, uid);
  Ref<LFight> fight = fights_.Find(uid);
  return fight ? ViewOf(uid, fight->isArm) : none;
}
Ref<RActor> FightManager::GetEnmyObj(int64_t uid) const {
  LUA_METHOD(GetEnmyObj, uid);
  Ref<LFight> fight = fights_.Find(uid);
  return fight ? ViewOf(fight->mainEnemyUid, fight->mainEnemyIsArm) : none;
}

bool FightManager::IsFightMySelf(int64_t uid) const {
  LUA_METHOD(IsFightMySelf, uid);
  Ref<LFight> fight = fights_.Find(uid);
  return fight && IsOwn(uid, fight->isArm);
}
bool FightManager::IsFightEnmyMySelf(int64_t uid) const {
  LUA_METHOD(IsFightEnmyMySelf, uid);
  Ref<LFight> fight = fights_.Find(uid);
  return fight && IsOwn(fight->mainEnemyUid, fight->mainEnemyIsArm);
}

// PlaceOfTarget reads a zero vector from here as a target that isn't there.
Vec3 FightManager::GetUidPos(int64_t uid, bool isArm) const {
  LUA_METHOD(GetUidPos, uid, isArm);
  return isArm ? ArmManager::Instance()->GetArmPos(uid)
               : CastleManager::Instance()->GetCastleWorldPos(uid);
}
// Without a fight this logs an error and gives the zero vector, so callers who aren't sure ask
// IsInFight first, as GetFrightDir does.
Vec3 FightManager::GetFightPos(int64_t uid) const {
  LUA_METHOD(GetFightPos, uid);
  Ref<LFight> fight = fights_.Find(uid);
  if (fight) return GetUidPos(uid, fight->isArm);
  Logger::LogError("--->no have fight {0} (whoever has this uid isn't fighting)", {uid});
  return {};
}
Vec3 FightManager::GetEnmyPos(int64_t uid) const {
  LUA_METHOD(GetEnmyPos, uid);
  Ref<LFight> fight = fights_.Find(uid);
  if (fight) return GetUidPos(fight->mainEnemyUid, fight->mainEnemyIsArm);
  Logger::LogError("--->no have fight {0} (whoever has this uid isn't fighting)", {uid});
  return {};
}

// An army whose enemy hasn't come yet goes on looking where it looked.
Vec3 FightManager::GetFrightDir(int64_t uid) const {
  LUA_METHOD(GetFrightDir, uid);
  if (!IsInFight(uid)) return Vec3::forward;
  if (!GetEnmyObj(uid)) {
    Ref<LArm> army = ArmManager::Instance()->GetArmy(uid);
    return army ? army->GetCurDir() : Vec3::forward;
  }
  // Height is dropped so that units don't tilt. From (0, 0, 0) to an enemy at (3, 2, 4) the way is
  // (3, 0, 4), and its direction (0.6, 0, 0.8).
  Vec3 way = GetEnmyPos(uid) - GetFightPos(uid);
  return engine::normalized(Vec3{way.x, 0, way.z});
}

// Points on the screen from the enemy to the unit, the opposite way to GetFrightDir. With the unit
// at (300, 200) and the enemy at (100, 200) it gives (1, 0). Without a camera or a fight the
// result is false and dir is (0, 1).
bool FightManager::GetFrightSceneDir(int64_t uid, Out<Vec2> dir) const {
  LUA_METHOD(GetFrightSceneDir, uid, dir);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  dir = Vec2{0, 1};
  if (!camera || !IsInFight(uid)) return false;
  dir = engine::normalized(GameUtility::ConvertWorldPosToScreenPos(camera, GetFightPos(uid)) -
                           GameUtility::ConvertWorldPosToScreenPos(camera, GetEnmyPos(uid)));
  return true;
}

float FightManager::GetCityAttackDis(int64_t uid) {
  LUA_METHOD(GetCityAttackDis, uid);
  auto known = cityFightSize_.find(uid);
  // The size is kept until DeleteFight for this uid, so Lua isn't called for each question.
  if (known != cityFightSize_.end()) return known->second;
  auto ask = LuaManager::Instance()->GetLuaGlobalTable<Delegate<float(int64_t)>>("GetAttackSize");
  float size = ask(uid);  // when the rule fails nothing is kept, so it is asked again
  return cityFightSize_[uid] = size;
}

// Gives 0 when the main enemy is a castle or the target army has no view. A unit without a fight
// still gets the group the target chooses for pos, whereas GetTargetGroupIDRandom gives 0 then.
int FightManager::GetTargetGroupID(int64_t uid, int64_t targetUid, Vec3 pos) const {
  LUA_METHOD(GetTargetGroupID, uid, targetUid, pos);
  Ref<LFight> fight = fights_.Find(uid);
  if (fight && !fight->mainEnemyIsArm) return 0;
  Ref<RArm> target = ArmManager::Instance()->GetRArmy(targetUid);
  return target ? target->GetTargetGroupId(pos) : 0;
}
int FightManager::GetTargetGroupIDRandom(int64_t uid, int64_t targetUid) const {
  LUA_METHOD(GetTargetGroupIDRandom, uid, targetUid);
  Ref<LFight> fight = fights_.Find(uid);
  if (!fight || !fight->mainEnemyIsArm) return 0;
  Ref<RArm> target = ArmManager::Instance()->GetRArmy(targetUid);
  return target ? target->GetTargetRandomGroupId() : 0;
}

// Sent as a message to the fight's logic part. Without a fight for uid the call is dropped
// silently.
void FightManager::PlayCityEffect(int64_t uid, bool isShow, int effectId, int64_t castleUid) {
  LUA_METHOD(PlayCityEffect, uid, isShow, effectId, castleUid);
  Ref<LFight> fight = fights_.Find(uid);
  if (fight) {
    fight->SendMessage(static_cast<int>(Event::PLAY_EFFECT), {isShow, effectId, castleUid});
  }
}
void FightManager::SetCityEffectData(int64_t uid, const std::vector<BuildFightData>& data) {
  LUA_METHOD(SetCityEffectData, uid, data);
  if (Ref<LFight> fight = fights_.Find(uid)) fight->SetBuildData(data);
}

// Takes a plain number, and one that names no listed colour gives white.
Color FightManager::GetColor(int color) const {
  LUA_METHOD(GetColor, color);
  switch (static_cast<FightColor>(color)) {
    case FightColor::Green: return {0.09f, 0.62f, 0.36f, 1};
    case FightColor::Red: return {0.92f, 0, 0.07f, 1};
    case FightColor::Blue: return {0, 0.8f, 1, 1};
    default: return Color::white;
  }
}

// Runs act on the castles' views and passes over army fights. The view is held by a strong
// reference while act runs.
template <class Act>
void FightManager::ForCities(Act act) {
  for (const auto& [uid, fight] : fights_.alive) {
    if (fight.kind != static_cast<int>(Kind::City)) continue;
    engine::guarded("FightManager", [&] { act(*Ref<RFight>(fight.render)); });
  }
}

// Castles' buildings take their turn in every third frame only, which is enough for them.
void FightManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  constexpr int framesForOne = 3;
  if (++ticks_ % framesForOne != 0) return;
  ForCities([deltaTime](RFight& fight) { fight.Tick(deltaTime); });
}
// Unlike Tick, this reaches the castles' views at every call.
void FightManager::Update() {
  LUA_METHOD(Update);
  ForCities([](RFight& fight) { fight.Update(); });
}

void FightManager::Destroy() {
  LUA_METHOD(Destroy);
  // The fights end before the root object that their views hang under is destroyed.
  fights_.Destroy();
  if (root_) engine::destroy(root_->object());
}

}  // namespace client

// Instantiates all members of both base templates for this manager here, so code that sees only
// their declarations can link to them.
template class client::ManagerBase<client::FightManager>;
template class client::ModuleManager<client::FightManager>;
