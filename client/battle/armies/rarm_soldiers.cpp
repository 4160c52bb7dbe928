// The soldiers of an army, its losses, and the box that fingers hit.
#include <algorithm>
#include <numeric>

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/base/log.h"

namespace client {

using engine::Vec3;

namespace {

constexpr int heroType = static_cast<int>(SoldierType::Hero);

// Empty when no table knows the army's formatGroupId, so every caller has to test the result
// before use.
std::optional<FormationGroupData> GroupOf(const LArm& army) {
  return ArmConfigManager::Instance()->GetStandGroup(army.formatGroupId);
}

// Shares a formation's places among the kinds of soldiers by their numbers, and answers
// the last place of each kind. The first kind takes what rounding leaves.
std::vector<int> LastPlaces(const std::vector<DynamicSoldierData>& kinds, int men, int places) {
  std::vector<int> shares;
  int left = places;
  for (const DynamicSoldierData& kind : kinds) {
    float share = engine::divide(static_cast<float>(kind.roleCount), static_cast<float>(men));
    // Even the smallest kind gets one place, so that it can be seen at all. What this takes too
    // much comes off the first kind through `left`.
    shares.push_back(std::clamp(engine::toInt(share * places), 1, std::max(1, places)));
    left -= shares.back();
  }
  if (!shares.empty()) shares[0] += left;
  std::partial_sum(shares.begin(), shares.end(), shares.begin());
  return shares;
}

// Puts heroes on the points for heroes; all other points go to the army's kinds of
// soldiers by their shares.
std::vector<ArmySoldierData> PlaceOwnRoles(const LArm& army,
                                           const std::vector<PositionNewParam>& points) {
  std::vector<ArmySoldierData> placed;
  const std::vector<DynamicSoldierData>& kinds = army.dynamicSoldierData;
  if (kinds.empty()) return placed;
  // Each hero is counted as taking one point, whether or not the formation has a hero's point for
  // him.
  int places = static_cast<int>(points.size()) - static_cast<int>(army.heroID.size());
  std::vector<int> lasts = LastPlaces(kinds, army.allSoldierCount, places);
  size_t heroes = 0;
  int place = 0;
  for (const PositionNewParam& point : points) {
    // Heroes take their points in the order of heroID. Once they run out, further hero points are
    // filled with ordinary soldiers.
    if (point.soldierData.TypeId == heroType && heroes < army.heroID.size()) {
      placed.push_back({army.heroID[heroes++], heroType, point});
      continue;
    }
    ++place;
    // Finds the first kind whose range reaches this place: with last places 6 and 8, place 7 falls
    // to the second kind.
    auto last = std::ranges::find_if(lasts, [place](int one) { return one >= place; });
    // Points beyond the last place stay empty. With 10 points, 2 heroes and a single hero point
    // there are 8 places for 9 ordinary points, so the ninth gets nobody.
    if (last == lasts.end()) continue;
    const DynamicSoldierData& kind = kinds[last - lasts.begin()];
    placed.push_back({kind.roleId, kind.roleType, point});
  }
  return placed;
}

}  // namespace

// Measures the army as it stands from every height, so that an army that has never been
// seen has its size, too. Thanks to it nobody vanishes at the edge of the screen, nor
// does the weapon that follows.
void RArm::Measure() {
  LUA_METHOD(Measure);
  constexpr float behind = 6;  // how far a weapon stays behind its army at most
  Ref<LArm> army = _lArm();
  // Cleared first, because CalculateBound adds to what is there. An army without groups or table
  // entry keeps these empty bounds, and its range is not set.
  bounds_ = {};
  auto stand = army->armGroupNum() > 0 ? GroupOf(*army) : std::nullopt;
  if (!stand) return;
  GetForamtion();
  // One borrowed group is set up for each formation in turn, with no men and no heroes. It never
  // enters groupList_, so it has to be disabled here after measuring.
  Ref<RArmGroup> group = ArmManager::Instance()->GetRarmGroup();
  for (size_t i = 0; i < formatData_.size(); ++i) {
    group->Init(Ref(this), formatData_[i], static_cast<int>(i), 0, 0);
    engine::Vec2 place = stand->PlaceOf(i);
    group->SetInitPos({}, place.x, place.y);
    for (Format level : {Format::Lodest, Format::Lod, Format::Normal, Format::Simple}) {
      group->CalculateBound(level, bounds_);
    }
  }
  group->Disable(atOnce);
  // The height comes from the highest flyer instead of the measured groups. Extents are half
  // sizes, hence the division.
  bounds_.extents.y = IsContainSoldierMaxHeight() / 2;
  // The diagonal serves as the width, so that the range holds whichever way the army turns.
  // Extents of 3, 0 and 4 give a diagonal of 10 and a width of 11, unless the table's box is
  // wider; a weapon raises it to at least 12.
  float across = std::max(engine::length(bounds_.extents * 2) + 1, stand->boxColliderSize.x);
  if (army->weaponID > 0) across = std::max(across, 2 * behind);
  army->SetArmRange(across, across, bounds_.center);
}

// Builds the groups anew from the army's present data. The order matters: the old groups must go
// first, because AddGroup numbers new ones by the length of the list, and the formations must be
// read before roles can be placed on their points.
void RArm::InitSoldier() {
  LUA_METHOD(InitSoldier);
  Ref<LArm> army = _lArm();
  if (!IsSeen()) return;
  // Records the state that is about to be drawn, so that a later StandsUp compares with what the
  // soldiers really show.
  NoteFallen();
  DeleteGroup(atOnce);
  if (army->armGroupNum() == 0) return RushBoxSize();  // fingers find an army without men, too
  GetForamtion();
  InitArmFormationRoleIds();
  SpwanArms();
  SetGroupAnimType();
  InitSoldierEnd();
  RushBoxSize();
}

void RArm::InitSoldierEnd() { LUA_METHOD(InitSoldierEnd); }

// Reads how the army's formations stand. One that no table knows is left out, and the
// next takes its place.
void RArm::GetForamtion() {
  LUA_METHOD(GetForamtion);
  ReadFormations(false);
}

// Reads only into an empty formatData_; whoever wants fresh formations must clear it first, as
// TakeNewMen does. With keepsUnknown an unknown formation leaves an empty entry, so that indexes
// still match formatID.
void RArm::ReadFormations(bool keepsUnknown) {
  LUA_METHOD(ReadFormations, keepsUnknown);
  Ref<LArm> army = _lArm();
  if (!army || !formatData_.empty()) return;
  for (int i = 0; i < army->armGroupNum(); ++i) {
    // A formation without a head count is looked up as one with 0 men.
    int men = i < static_cast<int>(army->allIDCount.size()) ? army->allIDCount[i] : 0;
    auto formation =
        ArmConfigManager::Instance()->GetFormatData(army->formatID[i], army->armGroupNum(), men);
    if (formation || keepsUnknown) formatData_.push_back(formation);
  }
}

bool RArm::IsDynamicShowSoldier(const FormationGroupData& group) const {
  LUA_METHOD(IsDynamicShowSoldier, group);
  constexpr int showsOwnRoles = 1;
  return group.formatType == showsOwnRoles;
}

// Decides who stands on the points of the first formation. All formations of the army
// then show the same roles.
void RArm::InitArmFormationRoleIds() {
  LUA_METHOD(InitArmFormationRoleIds);
  Ref<LArm> army = _lArm();
  // Takes the flag down while testing it, so the roles are worked out once for each change of the
  // soldiers' data and kept through later rebuilds.
  if (!std::exchange(army->BSoldierDataChange, false)) return;
  formationRoleIdDic_.clear();
  if (formatData_.empty() || !formatData_[0]) return;
  auto group = GroupOf(*army);
  bool isDynamic = group && IsDynamicShowSoldier(*group);
  // All levels are filled at once, since the flag is down afterwards and a later change of
  // currFormat_ would find no roles for its level.
  for (Format level : {Format::Lodest, Format::Lod, Format::Normal, Format::Simple}) {
    const std::vector<PositionNewParam>& points = *formatData_[0]->GetPosList(level);
    formationRoleIdDic_[level] = isDynamic ? PlaceOwnRoles(*army, points) : RolesOf(points);
  }
}

// Answers a copy, which is empty for a level that has no roles.
std::vector<ArmySoldierData> RArm::GetDynamicConfigData(Format level) const {
  LUA_METHOD(GetDynamicConfigData, level);
  auto found = formationRoleIdDic_.find(level);
  return found == formationRoleIdDic_.end() ? std::vector<ArmySoldierData>() : found->second;
}

// Makes the groups of soldiers. Formations for which tables or army lack data are left out.
void RArm::SpwanArms() {
  LUA_METHOD(SpwanArms);
  Ref<LArm> army = _lArm();
  if (currFormat_ == Format::Disable) return;
  auto stand = GroupOf(*army);
  if (!stand) return;
  std::vector<int> lost = GetEveryGroupLost();
  // Pads with zeros, so that every formation has a loss count even where allIDCount is shorter
  // than formatID.
  lost.resize(army->formatID.size());
  isInitSoldier_ = true;
  // Tells whether a list of `known` entries ends before this formation, and logs it. If the tables
  // miss one of three formations, formatData_ holds two entries and the formation with index 2 is
  // skipped.
  auto lacks = [&army](size_t formation, const char* what, size_t known) {
    if (formation < known) return false;
    engine::Log::warning("armGroupNum=" + std::to_string(army->armGroupNum()) + " 实际数据大于 " +
                         what + std::to_string(known));
    return true;
  };
  float height = 0;
  for (size_t i = 0; i < army->formatID.size(); ++i) {
    if (lacks(i, "formatData", formatData_.size()) ||
        lacks(i, "allIDCount", army->allIDCount.size())) {
      continue;
    }
    Ref<RArmGroup> group =
        AddGroup(formatData_[i], army->allIDCount[i], static_cast<int>(army->heroID.size()));
    engine::Vec2 place = stand->PlaceOf(i);
    group->SetInitPos(army->GetCurPosition(), place.x, place.y);
    group->ChangeSoldierShow(IsDynamicShowSoldier(*stand));
    group->SetAllLost(lost[i]);
    group->SpwanSoldiers(army->ArmId, currFormat_, armLayer_, army->IsMyself, height);
  }
  // The weapon must come after all formations, because OnCastByPos takes the last group for it.
  if (army->weaponID > 0) AddWeapon();
  if (army->isInFighting) RushTargetToOther();
}

// The group's number is the length of the list before it is added, so numbers start at 0 and have
// no gaps. In a fight it learns its enemy here, before any soldiers are made.
Ref<RArmGroup> RArm::AddGroup(const std::optional<FormationNewData>& formation, int men,
                              int heroes) {
  LUA_METHOD(AddGroup, formation, men, heroes);
  Ref<RArmGroup> group = ArmManager::Instance()->GetRarmGroup();
  group->SetDir(GetDir());
  group->Init(Ref(this), formation, static_cast<int>(groupList_->size()), men, heroes);
  if (GetArmIsFighting()) {
    group->SetFightEnemyUid(FightManager::Instance()->GetEnemyUid(ArmId()), false);
  }
  groupList_->push_back(group);
  return group;
}

// The weapon is a group of one man without heroes or losses. It is placed by InitFollowPos, since
// it has no place of its own in the formation group.
void RArm::AddWeapon() {
  LUA_METHOD(AddWeapon);
  Ref<LArm> army = _lArm();
  auto formation =
      ArmConfigManager::Instance()->GetFormatData(army->weaponID, army->armGroupNum(), 1);
  Ref<RArmGroup> weapon = AddGroup(formation, 1, 0);
  weapon->InitFollowPos(army->GetCurPosition());
  // The stored roles were worked out for the points of the first formation, not for those of the
  // weapon.
  weapon->ChangeSoldierShow(false);
  weapon->SetAllLost(0);
  float height = 0;
  weapon->SpwanSoldiers(army->ArmId, currFormat_, armLayer_, army->IsMyself, height);
}

// How many losses show in each formation: four fifths of the army's, spread evenly.
std::vector<int> RArm::GetEveryGroupLost() const {
  LUA_METHOD(GetEveryGroupLost);
  constexpr float shown = 0.8f;
  Ref<LArm> army = _lArm();
  if (!army) return {};
  // The four fifths no longer apply once all have fallen: each formation loses its full count.
  if (HaveAllFallen()) return army->allIDCount;
  int count = static_cast<int>(army->allIDCount.size());
  int left = army->isDeath ? 0 : static_cast<int>(army->lostSoldierCount * shown);
  // With 100 lost and 3 formations, 80 show: 26 each, with 2 left over. The round below then adds
  // one to every formation that has room, which makes 27 each.
  std::vector<int> lost(count, engine::divide(left, count));
  left -= engine::divide(left, count) * count;
  while (left >= 1) {
    int before = left;
    for (int i = 0; i < count; ++i) {
      if (lost[i] >= army->allIDCount[i]) continue;
      ++lost[i];
      --left;
    }
    // A round that placed nothing means that all formations are full; without the break the loop
    // would never end.
    if (left < before) continue;
    engine::Log::warning("血量计算异常跳出");
    break;
  }
  return lost;
}

// Passes new losses on to the groups that stand already. StandsUp has to be asked before
// NoteFallen, which clears fallenAt_ as soon as losses sink below it, so that the rise would go
// unnoticed.
void RArm::UpdateArmyBlood() {
  LUA_METHOD(UpdateArmyBlood);
  ShowInNextFrame();  // the sounds or dust of fallen soldiers may have to end
  if (groupList_->empty()) return;
  if (StandsUp()) return ChangeFormation();
  NoteFallen();
  std::vector<int> lost = GetEveryGroupLost();
  // Both limits are needed: the weapon is a group without a loss count, and a formation that was
  // left out has a loss count without a group.
  for (size_t i = 0; i < lost.size() && i < groupList_->size(); ++i) {
    Ref<RArmGroup>((*groupList_)[i])->SetAddLost(lost[i]);
  }
}

// Whether no man stands any more, because the rules let all fall, or because all are lost.
bool RArm::HaveAllFallen() const {
  LUA_METHOD(HaveAllFallen);
  Ref<LArm> army = _lArm();
  if (!army) return false;
  // A noted fall counts more than the head count. If the rules let all fall at 60 of 100 lost, 60
  // or more still means fallen, while 50 means that men stand again.
  if (fallenAt_) return army->lostSoldierCount >= *fallenAt_;
  return !army->isDeath && army->allSoldierCount > 0 &&
         army->lostSoldierCount >= army->allSoldierCount;
}
// Keeps the losses of the first moment of the fall: noted at 100, the mark stays 100 when losses
// grow to 120. It vanishes when losses drop below it.
void RArm::NoteFallen() {
  LUA_METHOD(NoteFallen);
  fallenAt_ =
      HaveAllFallen() ? std::optional(fallenAt_.value_or(_lArm()->lostSoldierCount)) : std::nullopt;
}

// True from the moment losses sink below the mark until NoteFallen or TakeNewMen clears it.
bool RArm::StandsUp() const {
  LUA_METHOD(StandsUp);
  return fallenAt_ && !HaveAllFallen();
}

void RArm::PlayAllSoldierDeath() {
  LUA_METHOD(PlayAllSoldierDeath);
  Ref<LArm> army = _lArm();
  if (!army) return;
  // With the mark at the present losses HaveAllFallen holds at once, even at 0 lost, since the
  // optional tells a mark of 0 from no mark.
  fallenAt_ = army->lostSoldierCount;
  UpdateArmyBlood();
  // Reaches the groups that have no loss count of their own, such as the weapon.
  for (Ref<RArmGroup> group : *groupList_) group->SetAddLost(group->allCount);
}

// Removes the groups themselves. Each leaves the list before it is disabled, so whatever Disable
// sets off no longer finds it there.
void RArm::DeleteGroup(float time) {
  LUA_METHOD(DeleteGroup, time);
  while (!groupList_->empty()) {
    Ref<RArmGroup> group = (*groupList_)[0];
    groupList_->erase(0);
    group->Disable(time);
  }
  isInitSoldier_ = false;
  if (_lArm()) SetTargetPos(SeverPos());
  ShowInNextFrame();
}

// Takes away the soldiers but keeps their groups in the list, unlike DeleteGroup. An army that
// shows no soldiers has nothing to fade, so its soldiers go at once.
void RArm::DeleteSoldiers(float time) {
  LUA_METHOD(DeleteSoldiers, time);
  isInitSoldier_ = false;
  Ref<LArm> army = _lArm();
  bool fades = time > 0 && army && army->isShowSolider;
  for (Ref<RArmGroup> group : *groupList_) group->DeleteSoldierTime(fades ? time : atOnce);
  ShowInNextFrame();
}

// Exchanges all soldiers. The new ones fade in while the old ones fade out.
void RArm::ChangeFormation() {
  LUA_METHOD(ChangeFormation);
  // Has to come first, because InitSoldier empties the list and no group would be left to tell.
  DeleteSoldiers(ArmManager::Instance()->GetSoliderHideTime());
  InitSoldier();
}

void RArm::TakeNewMen() {
  LUA_METHOD(TakeNewMen);
  // Must happen before Measure, which would otherwise measure the formations of the old men.
  formatData_.clear();
  fallenAt_.reset();
  bShowFightEffectTypeIndex_ = 0;
  Measure();
  look_.soldiers.reset();
  ShowInNextFrame();
}

// Prefers the box from the table for the present level and fills in what it lacks from bounds_, so
// Measure should have run before. If the table doesn't know the army's group, the box stays as it
// was.
void RArm::RushBoxSize() {
  LUA_METHOD(RushBoxSize);
  constexpr float nothing = 0.00001f, smallest = 3;
  Ref<LArm> army = _lArm();
  if (!boxCollider_ || !army) return;
  if (currFormat_ == Format::Disable) {  // an army that shows no soldiers can't be tapped
    boxCollider_->size = Vec3();
    return;
  }
  Vec3 size, center;
  bool hasBoxes = army->formatGroupId > 0, isLodest = currFormat_ == Format::Lodest;
  if (hasBoxes) {
    auto group = GroupOf(*army);
    if (!group) return;
    bool isLod = currFormat_ == Format::Lod;
    center = isLodest ? group->boxColliderLodestOffect
             : isLod  ? group->boxColliderLodOffect
                      : group->boxColliderOffect;
    size = isLodest ? group->boxColliderLodestSize
           : isLod  ? group->boxColliderLodSize
                    : group->boxColliderSize;
    // A table box without height takes that of the highest flyer, with its centre at half of it so
    // that it rests on the ground.
    if (size.y <= nothing) {
      size.y = bounds_.extents.y * 2;
      center.y = size.y / 2;
    }
  }
  // Without a width the measured size is used, at least 3 each way so that a finger can hit it.
  // Extents of 1, 0 and 4 give 3 by 0 by 8, and the next step raises the height to 3. At Lodest a
  // table width of zero is kept.
  if (size.x < nothing && !(hasBoxes && isLodest)) {
    Vec3 whole = bounds_.extents * 2;
    size = {std::max(smallest, whole.x), whole.y, std::max(smallest, whole.z)};
    center.y = whole.y / 2;
  }
  if (size.y <= nothing) {  // the box round men on foot is flat, since they all stand on the ground
    size.y = smallest;
    center.y = smallest / 2;
  }
  boxCollider_->size = size;
  boxCollider_->center = center;
}

int RArm::GetHeroId(int heroId, int heroIndex) const {
  LUA_METHOD(GetHeroId, heroId, heroIndex);
  Ref<LArm> army = _lArm();
  bool isThere = army && heroIndex >= 0 && heroIndex < static_cast<int>(army->heroID.size());
  return isThere ? army->heroID[heroIndex] : -1;
}

// Hands out the list itself, so the caller sees groups come and go.
Ref<LiveList<Ref<RArmGroup>>> RArm::GetArmGroup() const {
  LUA_METHOD(GetArmGroup);
  return groupList_;
}

// Visits those who stand on the formations' points when the army is seen from near.
template <class Visit>
void RArm::ForPoints(Visit visit) {
  GetForamtion();
  for (const auto& formation : formatData_) {
    if (!formation) continue;
    for (const PositionNewParam& point : formation->PositionParams) visit(point.soldierData);
  }
}

// With isOnly, an army without any points answers true for every type, since no other type was
// found.
bool RArm::IsContainSoldierType(int type, bool isOnly) {
  LUA_METHOD(IsContainSoldierType, type, isOnly);
  bool hasOne = false, hasOther = false;
  ForPoints(
      [&](const PositionData& soldier) { (soldier.TypeId == type ? hasOne : hasOther) = true; });
  return isOnly ? !hasOther : hasOne;
}

// Never below 0, the height of an army on foot; Measure and, through bounds_, the tap box build on
// that.
float RArm::IsContainSoldierMaxHeight() {
  LUA_METHOD(IsContainSoldierMaxHeight);
  float highest = 0;
  ForPoints([&](const PositionData& soldier) { highest = std::max(highest, soldier.FlyHeight); });
  return highest;
}

bool RArm::OnCastByPos(Vec3 worldPos) const {
  LUA_METHOD(OnCastByPos, worldPos);
  // Compared without a square root: 1.5 squared units are a distance of about 1.22.
  constexpr float reach = 1.5f;  // squared distance at which a finger hits the weapon
  Ref<LArm> army = _lArm();
  if (!army || army->weaponID <= 0 || groupList_->empty() || !CheckBoxShow()) return false;
  Vec3 weapon = (*groupList_)[groupList_->size() - 1]->GetCurrPos();
  return GameUtility::SqrDistance(weapon, {worldPos.x, 0, worldPos.z}) < reach;
}

// Reports on the first group and checks whether the men its soldiers stand for add up to the
// army's remaining men: with 100 men and 30 lost, the sum must be 70.
void RArm::DebugArmyLog() const {
  LUA_METHOD(DebugArmyLog);
  Ref<LArm> army = _lArm();
  if (!army || groupList_->empty() || formatData_.empty() || !formatData_[0]) return;
  auto text = [](auto value) { return std::to_string(value); };
  auto group = GroupOf(*army);
  const auto* points = formatData_[0]->GetPosList(currFormat_);
  Ref<LiveList<Ref<Soldier>>> soldiers = (*groupList_)[0]->GetSoldier();
  int left = army->allSoldierCount - army->lostSoldierCount, sum = 0;
  std::string report = "军团ID:" + text(army->ArmId) + " , 外显修改：" +
                       (group && IsDynamicShowSoldier(*group) ? "True" : "False") + "\n";
  report += "军团GroupId:" + text(army->formatGroupId) + ",阵型点位：" +
            text(points ? points->size() : 0) + ",当前点位：" + text(soldiers->size()) +
            ",当前类型：" + engine::enumName(currFormat_) + ",总数：" +
            text(army->allSoldierCount) + ",损兵：" + text(army->lostSoldierCount) + ",英雄数：" +
            text(army->heroID.size()) + "\n";
  for (size_t i = 0; i < soldiers->size(); ++i) {
    const Soldier& soldier = *(*soldiers)[i];
    sum += soldier.CurLeftCount;
    report += "士兵：" + text(i) + ",类型：" +
              engine::enumName(static_cast<SoldierType>(soldier.Type)) + ",剩余数量：" +
              text(soldier.CurLeftCount) + " \n";
  }
  report += std::string("剩余是否正确：") + (sum == left ? "True" : "False") + " , " + text(sum) +
            " , " + text(left);
  engine::Log::error(report);
}

}  // namespace client
