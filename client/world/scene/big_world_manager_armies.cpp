/*
 * Passes orders about armies and fights on to ArmManager and FightManager and keeps no army data
 * here. An army is reached by its uid in two ways: as an LArm, which takes speed, position, state
 * and messages, and as an RArm, which plays group animations and answers for what the client
 * shows. Either lookup can come back empty, and the methods then do nothing or return a fixed
 * fallback. Spawning runs CheckMapLoaded before ArmManager is asked for the army; later changes to
 * its men go through the stand group found in ArmConfigManager.
 */
#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/arm_type.h"
#include "client/battle/armies/fight_manager.h"
#include "client/core/game_define.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

using engine::Vec2;
using engine::Vec3;
using Ids = std::vector<int>;
using Msg = GameDefine::ArmMsg;

void BigWorldManager::SpwanArmy(int64_t uid, int formatGroupId, int allCount, int lostSoldier,
                                ArmType type, Vec3 pos, bool isMySelf, Vec2 dir, bool isStealth,
                                const Ids& heroData, int weaponID, const Ids& soldierRoleId,
                                const Ids& soldierTypes, const Ids& soldierRoleCount) {
  LUA_METHOD(SpwanArmy, uid, formatGroupId, allCount, lostSoldier, type, pos, isMySelf, dir,
             isStealth, heroData, weaponID, soldierRoleId, soldierTypes, soldierRoleCount);
  CheckMapLoaded({pos.x, pos.y});
  ArmManager::Instance()->SpwanArm(uid, pos, type, formatGroupId, allCount, lostSoldier, isMySelf,
                                   dir, isStealth, heroData, weaponID, soldierRoleId, soldierTypes,
                                   soldierRoleCount);
}

// Leaves out heroes, weapon and soldiers, which SpwanArmy sends in the same call, so a caller that
// has them must add them afterwards.
void BigWorldManager::SpwanArmyByFormat(int64_t uid, int formatId, int allCount, int lostSoldier,
                                        ArmType type, Vec3 pos, bool isMySelf, Vec2 dir,
                                        bool isStealth) {
  LUA_METHOD(SpwanArmyByFormat, uid, formatId, allCount, lostSoldier, type, pos, isMySelf, dir,
             isStealth);
  CheckMapLoaded({pos.x, pos.y});
  ArmManager::Instance()->SpwanArmByForamt(uid, pos, type, formatId, allCount, lostSoldier,
                                           isMySelf, dir, isStealth);
}

// An army that gathers already, and doesn't go with this frame, gets its new men.
void BigWorldManager::SpwanGatherArmy(int64_t uid, int formatGroupId, int allCount, int lostSoldier,
                                      Vec3 pos, bool isMySelf, Vec2 dir, bool isStealth,
                                      const Ids& roleID, const Ids& roleTypes, const Ids& roleCount,
                                      const Ids& heroid, int weaponID) {
  LUA_METHOD(SpwanGatherArmy, uid, formatGroupId, allCount, lostSoldier, pos, isMySelf, dir,
             isStealth, roleID, roleTypes, roleCount, heroid, weaponID);
  constexpr int none = -1;
  CheckMapLoaded({pos.x, pos.y});
  // Has to be asked before the spawn call below: after it the uid may be known in either case, and
  // a new army could no longer be told from an old one.
  bool isKnown = IsExistArmy(uid);
  // A group below 1 means no group and goes on as -1, so 0 and -5 both become -1, while 3 stays 3.
  Ref<LArm> army = ArmManager::Instance()->SpwanArmByForamt(
      uid, pos, ArmType::Gather, formatGroupId < 1 ? none : formatGroupId, allCount, lostSoldier,
      isMySelf, dir, isStealth);
  // Without a group the army keeps what the spawn gave it, and roles, heroes and weapon are left
  // unused.
  if (formatGroupId < 1 || !army) return;
  // A known army takes the update path, where the total is first put through ShareMen. A new one
  // gets its lists directly below.
  if (isKnown) {
    return UpdateGatherArm(uid, formatGroupId, allCount, lostSoldier, roleID, roleTypes, roleCount,
                           heroid, weaponID);
  }
  army->SetSoldierTypeData(roleID, roleTypes, roleCount, heroid);
  army->SetWeaponID(weaponID);
  // Sent last, so that whoever handles the message finds the soldiers and the weapon already set.
  army->SendMessage(static_cast<int>(Msg::UPDATEARMDATA), {});
}

// Same work as UpdateGatherArm, but heroes and weapon come before the role lists here and after
// them there. The lists share one type, so the compiler doesn't notice two that are swapped.
void BigWorldManager::UpdateArm(int64_t uid, int formatGroupId, int allArmCount, int lostSoldier,
                                const Ids& heroid, int weaponID, const Ids& roleID,
                                const Ids& roleTypes, const Ids& roleCount) {
  LUA_METHOD(UpdateArm, uid, formatGroupId, allArmCount, lostSoldier, heroid, weaponID, roleID,
             roleTypes, roleCount);
  UpdateGatherArm(uid, formatGroupId, allArmCount, lostSoldier, roleID, roleTypes, roleCount,
                  heroid, weaponID);
}

void BigWorldManager::UpdateGatherArm(int64_t uid, int formatGroupId, int allArmCount,
                                      int lostSoldier, const Ids& roleID, const Ids& roleTypes,
                                      const Ids& roleCount, const Ids& heroID, int weaponID) {
  LUA_METHOD(UpdateGatherArm, uid, formatGroupId, allArmCount, lostSoldier, roleID, roleTypes,
             roleCount, heroID, weaponID);
  Ref<ArmManager> armies = ArmManager::Instance();
  auto group = ArmConfigManager::Instance()->GetStandGroup(formatGroupId);
  // An unknown group leaves the army as it was.
  if (!group) return;
  // The format comes from the group and not from the caller. ShareMen turns the total into what
  // UpdateArm takes for this group, while lostSoldier goes through unchanged.
  armies->UpdateArm(uid, group->formatDataID, armies->ShareMen(group->ID, allArmCount), lostSoldier,
                    group->ID, heroID, weaponID, roleID, roleTypes, roleCount);
}

// The y of pos is the world's z, and the height is 0: {12, 30} becomes {12, 0, 30}. The direction
// is turned the same way.
void BigWorldManager::SetArmyPos(int64_t uid, Vec2 pos, Vec2 dir, float speed) {
  LUA_METHOD(SetArmyPos, uid, pos, dir, speed);
  Ref<LArm> army = ArmManager::Instance()->Ordered(uid);
  if (!army) return;
  army->SetSpeed(speed);
  army->SetCurDir({dir.x, 0, dir.y}, true);
  army->SetCurPosition({pos.x, 0, pos.y}, false);
  // Comes last, so that the walk begins with the new speed, heading and place already set.
  army->ChangeState(static_cast<int>(GameDefine::ArmState::WALK));
}
void BigWorldManager::SetCityWorldModel(bool cityStage) {
  LUA_METHOD(SetCityWorldModel, cityStage);
  ArmManager::Instance()->isWorldStage = cityStage;
}

void BigWorldManager::SetEndlessArmyPos(int64_t uid, Vec3 pos) {
  LUA_METHOD(SetEndlessArmyPos, uid, pos);
  if (Ref<LArm> army = ArmManager::Instance()->Ordered(uid)) army->SetCurPosition(pos, false);
}
void BigWorldManager::DeleteArmy(int64_t uid, bool isAtOnce) {
  LUA_METHOD(DeleteArmy, uid, isAtOnce);
  Ref<ArmManager> armies = ArmManager::Instance();
  isAtOnce ? armies->DeleteArmAtOnce(uid) : armies->DeleteArm(uid);
}

bool BigWorldManager::IsExistArmy(int64_t uid) const {
  LUA_METHOD(IsExistArmy, uid);
  return ArmManager::Instance()->IsThere(uid);
}
// Undoes the mapping of SetArmyPos by dropping the height: {12, 5, 30} gives {12, 30}.
Vec2 BigWorldManager::GetArmyPos(int64_t uid) const {
  LUA_METHOD(GetArmyPos, uid);
  Vec3 place = ArmManager::Instance()->GetArmPos(uid);
  return {place.x, place.z};
}
// Reads the RArm, where GetArmyPos asks ArmManager. Without a view the result is a default Vec3,
// and the two screen methods below convert that like a real place.
Vec3 BigWorldManager::GetArmyClientWorldPos(int64_t uid) const {
  LUA_METHOD(GetArmyClientWorldPos, uid);
  Ref<RArm> view = ArmManager::Instance()->GetRArmy(uid);
  return view ? view->Position() : Vec3();
}
Vec2 BigWorldManager::GetArmyClientScreenPos(int64_t uid) const {
  LUA_METHOD(GetArmyClientScreenPos, uid);
  return ConvertWorldPosToScreenPos(GetArmyClientWorldPos(uid));
}
// The offset is added before the conversion, so it counts in world units and not in pixels.
Vec2 BigWorldManager::GetArmyClientOffectScreenPos(int64_t uid, Vec3 offect) const {
  LUA_METHOD(GetArmyClientOffectScreenPos, uid, offect);
  return ConvertWorldPosToScreenPos(GetArmyClientWorldPos(uid) + offect);
}
Vec2 BigWorldManager::GetArmBloodPresent(int64_t uid) const {
  LUA_METHOD(GetArmBloodPresent, uid);
  Ref<RArm> view = ArmManager::Instance()->GetRArmy(uid);
  return view ? view->GetCurrBloodPresent() : Vec2{1, 1};
}
bool BigWorldManager::IsContainSolierType(int64_t uid, int type, bool isOnly) const {
  LUA_METHOD(IsContainSolierType, uid, type, isOnly);
  Ref<RArm> view = ArmManager::Instance()->GetRArmy(uid);
  return view && view->IsContainSoldierType(type, isOnly);
}
float BigWorldManager::GetFlySoldierMaxHeight(int64_t uid) const {
  LUA_METHOD(GetFlySoldierMaxHeight, uid);
  Ref<RArm> view = ArmManager::Instance()->GetRArmy(uid);
  return view ? view->IsContainSoldierMaxHeight() : 0;
}

// Goes to the LArm as a message, with type as its only argument, whereas the alert and walk orders
// below call the view directly.
void BigWorldManager::SelectArmy(int64_t uid, int type) {
  LUA_METHOD(SelectArmy, uid, type);
  if (auto army = ArmManager::Instance()->Ordered(uid))
    army->SendMessage(static_cast<int>(Msg::SELECT_SELF), {type});
}
void BigWorldManager::SetArmyToAlert(int64_t uid) {
  LUA_METHOD(SetArmyToAlert, uid);
  if (auto view = ArmManager::Instance()->OrderedView(uid)) view->PlayGroupAlert();
}
void BigWorldManager::SetArmyToWalk(int64_t uid) {
  LUA_METHOD(SetArmyToWalk, uid);
  if (auto view = ArmManager::Instance()->OrderedView(uid)) view->PlayGroupWalk();
}
// The number picks the animation: 3 plays the attack, and anything outside 1 to 5, such as 0 or 6,
// is ignored.
void BigWorldManager::PlayArmyAnmi(int64_t uid, int state) {
  LUA_METHOD(PlayArmyAnmi, uid, state);
  Ref<RArm> view = ArmManager::Instance()->OrderedView(uid);
  if (!view) return;
  switch (state) {
    case 1: return view->PlayGroupIdle();
    case 2: return view->PlayGroupHit();
    case 3: return view->PlayGroupAttack();
    case 4: return view->PlayGroupIdleB();
    case 5: return view->PlayGroupIdleC();
    default: return;
  }
}
void BigWorldManager::SetArmStealth(int64_t uid) {
  LUA_METHOD(SetArmStealth, uid);
  if (auto view = ArmManager::Instance()->OrderedView(uid)) view->SetStealth();
}
void BigWorldManager::SetArmUnStealth(int64_t uid) {
  LUA_METHOD(SetArmUnStealth, uid);
  if (auto view = ArmManager::Instance()->OrderedView(uid)) view->SetUnStealth();
}

// Each uid has its own flag beside it, so swapping the two sides means swapping both pairs.
void BigWorldManager::SpwanFight(int64_t uid, bool isArm, int64_t enemyUid, bool isEArm) {
  LUA_METHOD(SpwanFight, uid, isArm, enemyUid, isEArm);
  FightManager::Instance()->SpawnFight(uid, isArm, enemyUid, isEArm);
}
void BigWorldManager::DeleteFight(int64_t uid) {
  LUA_METHOD(DeleteFight, uid);
  FightManager::Instance()->DeleteFight(uid);
}

}  // namespace client
