/*
 * Holds what the game knows of one army: its formations, men, losses and fight, and whether its
 * soldiers and its plate are shown. Changes that listeners must follow go out through Tell, and
 * some losses also go to the rules. The tests for view and fog run at once in InitArmPos, and
 * later in Look once LookAgain has asked for them. A walking army keeps its direction when a fight
 * starts, changes or ends.
 */
#include "client/battle/armies/larm.h"

#include <algorithm>
#include <numeric>

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/slips.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::Vec3;
using Msg = GameDefine::ArmMsg;
using State = GameDefine::ArmState;

namespace {

// Whether fog and the edge of the screen hide this kind of army. Armies of other kinds always show.
bool CanBeHidden(ArmType type) {
  return type == ArmType::HUMEN || type == ArmType::MONSTER || type == ArmType::Gather;
}

// Only reports a negative count; the callers store it all the same.
void CheckLosses(int count) {
  if (count < 0) TellSlip("An army can't have lost " + std::to_string(count) + " men");
}

}  // namespace

LArm::LArm() { LUA_CONSTRUCTOR(LArm); }
LArm::LArm(int id) : LActor(id) { LUA_CONSTRUCTOR_N(2, LArm, id); }

void LArm::Made() {
  LUA_METHOD(Made);
  LActor::Made();
  ChangeState(static_cast<int>(State::IDLE));
}

void LArm::Tell(Msg message, const Args& values) {
  LUA_METHOD(Tell, message, values);
  SendMessage(static_cast<int>(message), values);
}

// Leaves identity, formations and losses alone, which SetInitData and SetArmData overwrite.
void LArm::InitData() {
  LUA_METHOD(InitData);
  isInFighting = isDeath = isStealth_ = isFightEndTurn = false;
  Speed = 0;
  weaponID = -1;
  ChangeState(static_cast<int>(State::IDLE));
}

// Needed before InitArmPos: armType decides whether the army can be hidden at all, and isMySelf
// exempts it from fog. The uid is also the key by which FightManager is asked for directions.
void LArm::SetInitData(int64_t uid, bool isMySelf, ArmType armType, int luaArmType) {
  LUA_METHOD(SetInitData, uid, isMySelf, armType, luaArmType);
  ArmId = uid;
  IsMyself = isMySelf;
  AType = armType;
  this->luaArmType = luaArmType;
}

void LArm::SetArmData(const std::vector<int>& formatID, const std::vector<int>& allCount,
                      int lostCount, int formatGroupId) {
  LUA_METHOD(SetArmData, formatID, allCount, lostCount, formatGroupId);
  this->formatID = formatID;
  allIDCount = allCount;
  allSoldierCount = std::accumulate(allCount.begin(), allCount.end(), 0);
  CheckLosses(lostCount);
  lostSoldierCount = lostCount;
  this->formatGroupId = formatGroupId;
  // A mismatch is only logged. The total adds up allCount while armGroupNum goes by formatID, so 3
  // formations with counts 100 and 50 make 150 men in 3 groups.
  if (formatID.size() != allCount.size()) {
    engine::Log::warning("数量差异错误 formatId" + std::to_string(formatID.size()) + " allCount" +
                         std::to_string(allCount.size()) +
                         " (as many counts as formations are wanted)");
  }
  // With an id below 1, or one for which no group is found, isFightEndTurn keeps its earlier
  // value.
  if (formatGroupId < 1) return;
  auto group = ArmConfigManager::Instance()->GetStandGroup(formatGroupId);
  if (group) isFightEndTurn = group->fightEndTurn;
}

void LArm::SetSoldierTypeData(const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                              const std::vector<int>& roleCounts, const std::vector<int>& heroID) {
  LUA_METHOD(SetSoldierTypeData, roleIds, roleTypes, roleCounts, heroID);
  // Set even when roleIds is empty, since the heroes are replaced in any case; the roles stored
  // earlier then stay.
  BSoldierDataChange = true;
  this->heroID = heroID;
  if (roleIds.empty()) return;
  dynamicSoldierData.clear();
  // The shortest list decides, so that no index runs past an end: lengths 3, 3 and 2 give two
  // entries.
  size_t count = std::min({roleIds.size(), roleTypes.size(), roleCounts.size()});
  for (size_t i = 0; i < count; ++i) {
    dynamicSoldierData.push_back({roleIds[i], roleTypes[i], roleCounts[i]});
  }
  // The largest count comes first, and equal counts keep their given order: 5, 9, 5 becomes 9, 5,
  // 5 with the first 5 still ahead of the last.
  std::ranges::stable_sort(dynamicSoldierData, std::greater(), &DynamicSoldierData::roleCount);
}

void LArm::SetWeaponID(int weaponID) {
  LUA_METHOD(SetWeaponID, weaponID);
  this->weaponID = weaponID;
}

void LArm::SetArmRange(float width, float height, Vec3 offset) {
  LUA_METHOD(SetArmRange, width, height, offset);
  range_ = {width, height};
  middleOfRange_ = offset;
  // The range decides what counts as in view, so the tests must run again; they wait for the next
  // Look.
  LookAgain();
}

void LArm::SetStealth(bool isStealth) {
  LUA_METHOD(SetStealth, isStealth);
  isStealth_ = isStealth;
}

bool LArm::isStealth() const { LUA_GET(isStealth, isStealth_); }

void LArm::SetDeath() {
  LUA_METHOD(SetDeath);
  isDeath = true;
  Tell(Msg::CHANGETODEATH);
}

void LArm::SetSpeed(float speed) {
  LUA_METHOD(SetSpeed, speed);
  Speed = speed;
}

int LArm::armGroupNum() const { LUA_GET(armGroupNum, static_cast<int>(formatID.size())); }

// Forgets everything, since the next army may be made from this one.
void LArm::Disable() {
  LUA_METHOD(Disable);
  LActor::Disable();
  path_.clear();
  pathTimes_.clear();
  castIndex = 0;
  collisionSize = 0;
  range_ = {};
  middleOfRange_ = {};
  dynamicSoldierData.clear();
  ResetState();
}

void LArm::StartFight() {
  LUA_METHOD(StartFight);
  // Set before the message goes out, so that a listener who reads the field sees the new state.
  isInFighting = true;
  Tell(Msg::FIGHT_STATE_CHANGE, {true});
  if (isWalking()) return;
  SetCurDir(FightManager::Instance()->GetFrightDir(ArmId), false);
  ChangeState(static_cast<int>(State::PRE_FIGHT));
  TransformDirChangeCallBack();
}

void LArm::EndFight() {
  LUA_METHOD(EndFight);
  isInFighting = false;
  Tell(Msg::FIGHT_STATE_CHANGE, {false});
  if (isWalking()) {
    ChangeState(static_cast<int>(State::WALK));
  } else if (isFightEndTurn) {
    SetCurDir({0, 0, -1}, true);
    ChangeState(static_cast<int>(State::Trun));
  } else {
    ChangeState(static_cast<int>(State::PRE_IDLE));
  }
}

void LArm::ChangeMainFight(int64_t oldUid, int64_t newUid) {
  LUA_METHOD(ChangeMainFight, oldUid, newUid);
  if (!isWalking()) SetCurDir(FightManager::Instance()->GetFrightDir(ArmId), true);
  Tell(Msg::FIGHT_MAIN_CHANGE, {oldUid, newUid});
}
void LArm::AddOrDeleteFight(bool isAdd, int64_t uid, bool isArm) {
  LUA_METHOD(AddOrDeleteFight, isAdd, uid, isArm);
  Tell(Msg::FIGHT_Other_ENEMY, {isAdd, uid, isArm});
}

void LArm::UpdateBlood(int lostCount) {
  LUA_METHOD(UpdateBlood, lostCount);
  // lostCount is the total lost so far, not the latest loss. A total above the army's size is
  // dropped before anything is stored.
  if (lostCount > allSoldierCount) {
    if (!GuideManager::Instance()->NewGuideFinish()) return;
    return TellSlip("uid=" + std::to_string(ArmId) +
                    " 最大血量=" + std::to_string(allSoldierCount) +
                    " 掉血=" + std::to_string(lostCount) + " (more soldiers lost than it has)");
  }
  CheckLosses(lostCount);
  // Stores the new total and yields the difference. For 1000 men, a total that goes from 200 to
  // 350 gives more = 150, left = 650 and share = 0.65. If the total falls, more is negative and
  // the rules hear nothing, though UPDATE_BLOOD still goes out while the soldiers show.
  int more = lostCount - std::exchange(lostSoldierCount, lostCount);
  if (isShowSolider) Tell(Msg::UPDATE_BLOOD);
  if (lostCount == 0 || more <= 0 || !isShowSolider || !isShowArmHUD) return;
  int left = allSoldierCount - lostCount;
  float share = 1 - static_cast<float>(lostCount) / allSoldierCount;
  int64_t uid = ArmId;  // the rules may delete the army, and this object then becomes another one
  TellRules(LuaEventKey::ArmyHPPercentUpdate, {uid, share, left, more});
  if (left == 0) TellRules(LuaEventKey::FightFail, {uid});
}

bool LArm::IsArmInCameraIn() const {
  LUA_METHOD(IsArmInCameraIn);
  if (!CanBeHidden(AType)) return true;
  const ArmManager& armies = *ArmManager::Instance();
  Vec3 middle = GetCurPosition() + middleOfRange_;
  engine::Vec2 range = range_ * std::max(1.0f, armies.lodScale());  // armies show larger from afar
  // The rectangle starts at its lower corner, hence the halves. A middle at x = 10 with width 4
  // and scale 2 covers 6 to 14. A scale below 1 counts as 1, so the range never shrinks.
  return armies.IsArmInCamera({middle.x - range.x / 2, middle.z - range.y / 2, range.x, range.y});
}

bool LArm::IsArmInFog() const {
  LUA_METHOD(IsArmInFog);
  // Fog never hides the player's own army, but the edge of the screen can, as IsArmInCameraIn
  // doesn't look at IsMyself.
  if (!CanBeHidden(AType) || IsMyself) return false;
  Vec3 place = GetCurPosition();
  return BigworldFogManager::Instance()->CheckOccOquareFogAtWorldPos({place.x, place.z});
}

bool LArm::IsArmHudInFog() const {
  LUA_METHOD(IsArmHudInFog);
  if (!CanBeHidden(AType) || IsMyself) return false;
  constexpr float above = 2, below = 3;  // how far the army's plate reaches on the ground
  Vec3 place = GetCurPosition();
  const BigworldFogManager& fog = *BigworldFogManager::Instance();
  // Fog at either end hides the whole plate: an army at z = 10 is tested at 12 and at 7.
  return fog.CheckOccFogAtWorldPos(place.x, place.z + above) ||
         fog.CheckOccFogAtWorldPos(place.x, place.z - below);
}

// Places a new army. Out of view the player's own army keeps its soldiers, others show none.
void LArm::InitArmPos(Vec3 pos) {
  LUA_METHOD(InitArmPos, pos);
  // The position must be set first, because the tests below read it.
  SetCurPosition(pos, false);
  bool isInView = IsArmInCameraIn();
  // The flags are written without messages, unlike in CheckShowArmAndHud, which reports changes
  // against these first values.
  isShowSolider = isInView ? !IsArmInFog() : IsMyself;
  isShowArmHUD = isInView && !IsArmHudInFog();
  looksAgain_ = false;
}

void LArm::LookAgain() {
  LUA_METHOD(LookAgain);
  looksAgain_ = true;
}

void LArm::Look() {
  LUA_METHOD(Look);
  // The request is cleared before the check, so a LookAgain made by a listener during it stays for
  // the next Look.
  if (std::exchange(looksAgain_, false)) CheckShowArmAndHud();
}

// All that this function calls is inlined, since the camera has every army ask as it moves.
[[gnu::flatten]] void LArm::CheckShowArmAndHud() {
  LUA_METHOD(CheckShowArmAndHud);
  bool isInView = IsArmInCameraIn();
  bool soldiers = isInView && !IsArmInFog();
  // The new value is stored before the message is sent, and an unchanged one sends nothing, which
  // matters when this runs for each camera move.
  if (std::exchange(isShowSolider, soldiers) != soldiers) Tell(Msg::ARMFOGCHANGE, {soldiers});
  bool hud = isInView && !IsArmHudInFog();
  if (std::exchange(isShowArmHUD, hud) != hud) Tell(Msg::ARMHUDFOGCHANGE);
}

}  // namespace client
