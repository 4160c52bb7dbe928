/*
 * Plays one cast of a skill as a set of timed entries. Enable looks up the skill's entries, drops
 * them all if the attacker is hidden, stores the places of both sides and then turns each entry
 * that passes its checks into a sound or a pooled SkillShowItem. Tick drives these items and gives
 * back those that have ended, and the skill is over once its list is empty. While they show, the
 * items ask this object for places, facing, hiding and colour. Most of these answers read lSkill_
 * without a check, so SetLSkill has to come before Enable.
 */
#include "client/battle/armies/rskill.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/armies/skill_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/core/logger.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"

namespace client {

using engine::Vec3;

namespace {

constexpr float aboveGround = 0.2f;

// Takes x and z from the place but the height from a unit, so {10, 0, 20} with a height of 3 gives
// {10, 3.2, 20}.
Vec3 OnGround(Vec3 place, float height) { return {place.x, height + aboveGround, place.z}; }

// The unit's place, or its last one when the unit has gone or fallen.
Vec3 Follow(int64_t uid, bool isArm, Vec3& last) {
  // `last` is the caller's attackPos or releaserPos. Each good answer is written there, so a later
  // call for a fallen army finds the place where it was last seen.
  if (isArm) {
    Ref<LArm> army = ArmManager::Instance()->GetArmy(uid);
    if (army && !army->isDeath) last = army->GetCurPosition();
  } else {
    Vec3 place = CastleManager::Instance()->GetCastleWorldPos(uid);
    // A zero vector stands for a castle without a place and must not overwrite the last one.
    if (place != Vec3()) last = place;
  }
  return last;
}

}  // namespace

void RSkill::SetLSkill(const Ref<LSkill>& skill) {
  LUA_METHOD(SetLSkill, skill);
  lSkill_ = skill;
}
Ref<LSkill> RSkill::GetLSkill() const {
  LUA_METHOD(GetLSkill);
  return lSkill_;
}
void RSkill::OnReceiveMsg(int message, const Args& ps) { LUA_METHOD(OnReceiveMsg, message, ps); }

// The skill and its fight must be set by now, because ShowSkill reads them at once.
void RSkill::Enable() {
  LUA_METHOD(Enable);
  Actor::Enable();
  ShowSkill();
}

void RSkill::ShowSkill() {
  LUA_METHOD(ShowSkill);
  auto items = SkillConfigManager::Instance()->GetShowList(lSkill_->skillID);
  // An unknown skill leaves the list empty, so IsOver is true and the manager takes the skill back
  // on its next tick.
  if (!items) return;
  if (!FightManager::Instance()->IsInFight(lSkill_->attackUid)) {
    return Logger::LogError("释放技能没有找到战斗 (a skill needs a fight)");
  }
  // A hidden attacker hides the whole skill, also what would show at the releaser or on the
  // ground.
  if (IsHidden(SkillAnchor::Attacker)) return;
  // Has to come before the entries, since ShowItem works out their places from attackPos and
  // releaserPos.
  InitFightPosData();
  for (const Ref<SkillDataItem>& item : *items) ShowItem(item);
}

// Stealth is asked before the player's own fights are let through, so a stealthy army stays hidden
// even there, while fog no longer counts in them. The ground is never hidden. An anchor other than
// Attacker or Area is treated as the releaser.
bool RSkill::IsHidden(SkillAnchor at) const {
  LUA_METHOD(IsHidden, at);
  if (at == SkillAnchor::Area) return false;
  bool ofAttacker = at == SkillAnchor::Attacker;
  int64_t uid = ofAttacker ? lSkill_->attackUid : lSkill_->releaserUid;
  bool isArm = ofAttacker ? lSkill_->attackIsArm : lSkill_->releaserIsArm;
  // Just one of the two is looked up. The other stays none, and its tests below fall away.
  Ref<LArm> army = isArm ? ArmManager::Instance()->GetArmy(uid) : none;
  Ref<LCastle> castle = isArm ? none : CastleManager::Instance()->GetLCastle(uid);
  if (army && army->isStealth()) return true;
  Ref<FightManager> fights = FightManager::Instance();
  if (fights->IsFightMySelf(lSkill_->attackUid) || fights->IsFightEnmyMySelf(lSkill_->attackUid)) {
    return false;
  }
  return (army && army->IsArmInFog()) || (castle && castle->IsInFog());
}

// Stores where both sides are as the skill begins. These places serve entries that don't follow,
// and are the fallback for those that do.
void RSkill::InitFightPosData() {
  LUA_METHOD(InitFightPosData);
  Ref<FightManager> fights = FightManager::Instance();
  attackPos = fights->GetUidPos(lSkill_->attackUid, lSkill_->attackIsArm);
  releaserPos = fights->GetUidPos(lSkill_->releaserUid, lSkill_->releaserIsArm);
  ahead_ = fights->GetFrightDir(lSkill_->attackUid);
}

// Puts one entry through its checks, from the entry itself to its place on the screen, and then
// starts it. A sound with a path goes straight to the audio manager with its own delay and never
// enters showList_, so it doesn't keep the skill from being over.
void RSkill::ShowItem(const Ref<SkillDataItem>& item) {
  LUA_METHOD(ShowItem, item);
  constexpr float shortest = 0.1f;  // the shortest time in seconds for which an effect can be seen
  if (item->eventId == SkillShow::None) {
    return Logger::LogWarning("skillId ={0} 存在配置为空的技能 (the skill has an empty entry)",
                              {lSkill_->skillID});
  }
  if (item->applyTime <= shortest) {
    return Logger::LogWarning(
        "skillId ={0} 存在显示时间极小的特效 (one of the skill's effects is too short to be seen)",
        {lSkill_->skillID});
  }
  if (!CheckSpicalApply(item)) return;
  Vec3 place = GetShowPos(item);
  if (!IsInView(*item, place)) return;
  Ref<ArmManager> armies = ArmManager::Instance();
  // While the player builds, skills show in the endless land alone.
  if (armies->IsBuildStage() && !EndlessLandManager::Instance()->CheckInEndless()) return;
  if (item->eventId == SkillShow::Sound && !item->soundPath.empty()) {
    if (!armies->IsShowAudio()) return;
    return EffectAudioManager::Instance()->SpwanEffectAudio(AudioGroup::Skill, item->soundPath,
                                                            false, item->delayTime, place);
  }
  Ref<SkillShowItem> shown = SkillManager::Instance()->GetSkillShowItem(item->objPath);
  // The item asks this skill for its places and colour once it shows, so the link must stand
  // before its first tick. The item's Disable cuts it again.
  shown->skill = Ref<RSkill>(this);
  shown->ResetData(lSkill_->attackUid, item, lSkill_->areaType, lSkill_->skillAreaData);
  showList_.push_back(shown);
}

// Whether anything that a skill shows there is in view, if only its edge.
bool RSkill::IsInView(const SkillDataItem& item, Vec3 place) const {
  LUA_METHOD(IsInView, item, place);
  constexpr float ofUnit = 5;         // how far an army reaches around its middle
  if (place == Vec3()) return false;  // the skill was given no place
  bool isOnGround = item.eventId == SkillShow::Area || item.eventId == SkillShow::OtherArea ||
                    item.applyObj == SkillAnchor::Area;
  // Marks on the ground reach as far as the skill does. For a unit at x 10 and z 20 the square
  // starts at 5 and 15 and is 10 wide, so it counts as seen before its middle is.
  float reach = isOnGround ? lSkill_->Reach() : ofUnit;
  return CameraManager::Instance()->IsRectInViewRect(
      {place.x - reach, place.z - reach, 2 * reach, 2 * reach});
}

// Both questions go by the attacker's uid, which stands for the fight. An entry with another check
// shows to everybody.
bool RSkill::CheckSpicalApply(const Ref<SkillDataItem>& item) const {
  LUA_METHOD(CheckSpicalApply, item);
  Ref<FightManager> fights = FightManager::Instance();
  switch (item->showCheck) {
    case SkillCheck::OwnAttacker: return fights->IsFightMySelf(lSkill_->attackUid);
    case SkillCheck::OwnReleaser: return fights->IsFightEnmyMySelf(lSkill_->attackUid);
    default: return true;
  }
}

// Goes through a copy, since the rules, who are asked for a colour, may end the skill meanwhile.
void RSkill::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const Ref<SkillShowItem>& shown : std::vector(showList_)) {
    // An item that ends during its own Tick is given back on the next one. An item that was given
    // back meanwhile but is still in the copy does nothing in Tick, as its clock is at -1.
    shown->IsEndStage() ? GiveBack(shown) : shown->Tick(deltaTime);
  }
}

bool RSkill::IsOver() const {
  LUA_METHOD(IsOver);
  return showList_.empty();
}

void RSkill::GiveBack(const Ref<SkillShowItem>& shown) {
  LUA_METHOD(GiveBack, shown);
  // An item that isn't in the list was given back before. This keeps a loop over an old copy from
  // putting it into the pool twice.
  if (std::erase(showList_, shown) == 0) return;
  shown->Disable();
  if (auto skills = SkillManager::InstanceIfAlive()) skills->ReceiveSkillShowItem(shown);
}

// Gives back what still shows, which also covers a skill that is ended early. Afterwards there is
// no lSkill_, and methods that read it must wait for the next SetLSkill.
void RSkill::Disable() {
  LUA_METHOD(Disable);
  Actor::Disable();
  for (const Ref<SkillShowItem>& shown : std::vector(showList_)) GiveBack(shown);
  lSkill_ = none;
}

// Places where a skill shows something.

Vec3 RSkill::GetShowPos(const Ref<SkillDataItem>& item) const {
  LUA_METHOD(GetShowPos, item);
  return CaculatePos(item, lSkill_->areaType, lSkill_->skillAreaData);
}

// Marks on the ground lie at the area's place but at the attacker's height. Other kinds of entries
// get a zero vector, which IsInView takes as no place, so they aren't shown.
Vec3 RSkill::CaculatePos(const Ref<SkillDataItem>& item, int areaType,
                         const std::vector<float>& area) const {
  LUA_METHOD(CaculatePos, item, areaType, area);
  switch (item->eventId) {
    case SkillShow::Effect:
    case SkillShow::Shake:
    case SkillShow::Sound: return GetShowEffectPos(item, areaType, area);
    case SkillShow::Area:
    case SkillShow::OtherArea: return OnGround(lSkill_->GetAreaShowPos(), attackPos.y);
    default: return {};
  }
}

// Gives the stored places of the two sides, or the aim point of the area at the releaser's height.
// When no aim point can be worked out the answer is a zero vector, with a warning if the kind of
// area is negative, or if it is a circle or sector.
Vec3 RSkill::GetShowEffectPos(const Ref<SkillDataItem>& item, int areaType,
                              const std::vector<float>& area) const {
  LUA_METHOD(GetShowEffectPos, item, areaType, area);
  if (item->applyObj == SkillAnchor::Attacker) return attackPos;
  if (item->applyObj == SkillAnchor::Releaser) return releaserPos;
  if (item->applyObj != SkillAnchor::Area) return {};
  if (auto aim = LSkill::AimPoint(areaType, area)) return OnGround(*aim, releaserPos.y);
  if (areaType < 0) {
    Logger::LogWarning("没有攻击区域位置 skillid{0} (the skill was given no place to strike)",
                       {lSkill_->skillID});
  } else if (areaType == LSkill::Circle || areaType == LSkill::Sector) {
    Logger::LogWarning(
        "攻击区域位置错误 skillid{0} (the skill's place to strike has too few numbers)",
        {lSkill_->skillID});
  }
  return {};
}

// Unlike GetShowPos, this asks where the unit is now and stores the answer in attackPos or
// releaserPos. GetShowPos and GetFacedPos therefore use the newer place as well. Marks on the
// ground don't follow anything and keep their usual place.
Vec3 RSkill::GetFollowPos(const Ref<SkillDataItem>& item) {
  LUA_METHOD(GetFollowPos, item);
  switch (item->eventId) {
    case SkillShow::Effect:
    case SkillShow::Shake:
    case SkillShow::Sound: break;
    default: return GetShowPos(item);
  }
  switch (item->applyObj) {
    case SkillAnchor::Attacker: return GetAttackFollowPos(lSkill_->attackUid, lSkill_->attackIsArm);
    case SkillAnchor::Releaser:
      return GetDefineFollowPos(lSkill_->releaserUid, lSkill_->releaserIsArm);
    case SkillAnchor::Area: return OnGround(lSkill_->GetApplyAreaShowPos(), attackPos.y);
    default: return {};
  }
}
Vec3 RSkill::GetAttackFollowPos(int64_t uid, bool isArm) {
  LUA_METHOD(GetAttackFollowPos, uid, isArm);
  return Follow(uid, isArm, attackPos);
}
Vec3 RSkill::GetDefineFollowPos(int64_t uid, bool isArm) {
  LUA_METHOD(GetDefineFollowPos, uid, isArm);
  return Follow(uid, isArm, releaserPos);
}

// Effects at the releaser turn to the attacker, and others turn to the releaser. If the releaser
// has no place, an attacker at {10, 0, 10} with ahead_ {0, 0, 1} faces {10, 0, 11}.
Vec3 RSkill::GetFacedPos(const Ref<SkillDataItem>& item) const {
  LUA_METHOD(GetFacedPos, item);
  if (item->applyObj == SkillAnchor::Releaser) return attackPos;
  return releaserPos == Vec3() ? attackPos + ahead_ : releaserPos;
}

// The answer comes from a Lua function, and the order of attacker and releaser is part of the
// question.
int RSkill::GetRelationColor() const {
  LUA_METHOD(GetRelationColor);
  return SkillManager::Instance()->GetRelation(lSkill_->attackUid, lSkill_->releaserUid);
}

}  // namespace client
