/*
 * Turns messages about a fight into action: an army hears of its new main enemy, while a castle's
 * buildings begin, retarget or cease fire. PLAY_EFFECT runs through InitRoleAnim to ShowBuildings,
 * which pairs the emitters in hubs_ by index with the buildings in lFight_->buildFightData;
 * SET_ROTTARGET repeats that pairing. Emitters leave only through KeepHubs, which hands them back
 * to EffectMngr. Enable must come first, since it fills lFight_, which the other methods use
 * without a test.
 */
#include "client/battle/armies/rfight.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/battle/soldiers/effects/p_city_effect_hub.h"
#include "client/castles/castle_manager.h"
#include "client/castles/rcastle.h"
#include "client/core/game_define.h"
#include "client/core/slips.h"
#include "client/presentation/effects/effect_mngr.h"
#include "engine/scene/scene.h"

namespace client {

using Event = GameDefine::FightEvent;
using Parallal::PCityEffectHub;

RFight::RFight() { LUA_CONSTRUCTOR(RFight); }

void RFight::Enable() {
  LUA_METHOD(Enable);
  if (auto fight = refCast<LFight>(LogicActor())) lFight_ = fight;
  // A fight that is enabled again keeps the node it has.
  if (!Target()) {
    Ref<engine::Transform> parent = Parent;
    Target(engine::createObject("RFight-" + std::to_string(ID()), parent ? parent->object() : none)
               ->transform());
  }
  RActor::Enable();
}

void RFight::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  RActor::OnReceiveMsg(message, ps);
  if (static_cast<Event>(message) != Event::CHANGE_MAIN || !lFight_->isArm) return;
  Ref<LArm> army = ArmManager::Instance()->GetArmy(lFight_->Uid);
  if (army) army->ChangeMainFight(ps.Get<int64_t>(0), lFight_->mainEnemyUid);
}

RFightCity::RFightCity() { LUA_CONSTRUCTOR(RFightCity); }

void RFightCity::Enable() {
  LUA_METHOD(Enable);
  RFight::Enable();
  // Needs lFight_, and so has to follow the base class's Enable.
  transAgent->position(CastleManager::Instance()->GetCastleWorldPos(lFight_->Uid));
  castleUid_ = -1;
}

void RFightCity::Disable() {
  LUA_METHOD(Disable);
  RFight::Disable();
  DisableAllPlayEffect();
}

void RFightCity::Destroy() {
  LUA_METHOD(Destroy);
  // Covers a fight destroyed while still firing; after a Disable there are no emitters left and
  // this changes nothing.
  DisableAllPlayEffect();
  RFight::Destroy();
}

void RFightCity::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  RFight::Tick(deltaTime);
  // Runs over a copy, so that a tick which ends up changing hubs_ doesn't break the loop.
  for (const auto& hub : std::vector(hubs_)) hub->TickFightCity();
}

void RFightCity::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  switch (static_cast<Event>(message)) {
    case Event::SET_ROTTARGET:
      if (isPlay_) ShowBuildings();
      break;
    case Event::PLAY_EFFECT: {
      if (!ps.Get<bool>(0)) return DisableAllPlayEffect();
      auto effect = ps.Get<int>(1);
      auto castle = ps.Get<int64_t>(2);
      // Ids below 1 mean the fight's own castle. This is settled before the comparison, because
      // castleUid_ holds the settled id; a repeated message then leaves the fire running.
      if (castle < 1) castle = lFight_->Uid;
      if (isPlay_ && effect == effectId_ && castle == castleUid_) return;
      // Must precede the next two steps: it resets castleUid_, and InitRoleAnim does nothing while
      // isPlay_ is set.
      DisableAllPlayEffect();  // the buildings fire something else now
      castleUid_ = castle;
      return InitRoleAnim(effect);
    }
    case Event::CHANGE_MAIN:
      for (const auto& hub : hubs_) hub->ChangeMainEnemy(lFight_->mainEnemyUid);
      break;
  }
}

void RFightCity::InitRoleAnim(int effectId) {
  LUA_METHOD(InitRoleAnim, effectId);
  if (std::exchange(isPlay_, true)) return;
  effectId_ = effectId;
  ShowBuildings();
  transAgent->position(CastleManager::Instance()->GetCastleWorldPos(lFight_->Uid));
}

// Lets the buildings fire that the rules have named. They may name more buildings, and
// other targets, while some fire already.
void RFightCity::ShowBuildings() {
  LUA_METHOD(ShowBuildings);
  const std::vector<BuildFightData> buildings = lFight_->buildFightData;
  // Surplus emitters go first. With 2 emitters and 3 buildings, the first two are then updated and
  // only the third gets a new one.
  KeepHubs(static_cast<int>(buildings.size()));
  for (size_t i = 0; i < buildings.size(); ++i) {
    const BuildFightData& building = buildings[i];
    // A building without a target of its own fires at the main enemy.
    int64_t enemy = building.targetUid >= 1 ? building.targetUid : lFight_->mainEnemyUid;
    if (i < hubs_.size()) {
      hubs_[i]->InitBuildPlayData(building);
      hubs_[i]->ChangeMainEnemy(enemy);
      continue;
    }
    Ref<PCityEffectHub> hub = EffectMngr::Instance()->SpawnCityHub();
    // The buildings that remain get their emitters at the next call, which starts again from the
    // list.
    if (!hub) return;
    hubs_.push_back(hub);
    hub->InitRoleId(effectId_);
    hub->InitEnmyUid(lFight_->Uid, enemy, castleUid_);
    hub->InitBuildPlayData(building);
    hub->FindEnmySolider();
    hub->SetEnumPos();
    hub->PlayAnim();
    if (hub->LacksKeep()) {
      TellDoubt("Castle " + std::to_string(castleUid_) +
                " has no main building that could fire: hangName may name a part of its model");
    }
  }
}

void RFightCity::DisableAllPlayEffect() {
  LUA_METHOD(DisableAllPlayEffect);
  isPlay_ = false;
  castleUid_ = -1;
  KeepHubs(0);
}

// Buildings after the first `count` cease fire.
void RFightCity::KeepHubs(int count) {
  LUA_METHOD(KeepHubs, count);
  // The manager may be gone already when the game shuts down; the emitters are then simply let go.
  auto effects = EffectMngr::InstanceIfAlive();
  while (!hubs_.empty() && std::ssize(hubs_) > count) {
    // Taken from the end, so that the remaining emitters keep the index of their building.
    Ref<PCityEffectHub> hub = std::move(hubs_.back());
    hubs_.pop_back();
    if (effects) effects->Retrieve(hub);
  }
}

Ref<engine::Transform> RFightCity::GetTrans(const std::string& name) const {
  LUA_METHOD(GetTrans, name);
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(lFight_->Uid);
  if (!castle || !castle->Target()) return none;
  for (const auto& one : castle->Target()->object()->allInChildren<engine::Transform>()) {
    if (one->object()->name() == name) return one;
  }
  return none;
}

}  // namespace client
