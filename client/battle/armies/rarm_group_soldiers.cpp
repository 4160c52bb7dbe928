// The men of a formation, and the soldiers that stand for them.
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/armies/rarm_group.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::Vec3;

namespace {

constexpr int hero = static_cast<int>(SoldierType::Hero);

void WarnOfNoPoints(const FormationNewData& formation, Format level) {
  if (level == Format::Lodest) return;  // no points are needed for the lowest detail
  engine::Log::warning("阵型 id " + std::to_string(formation.ID) + " lod等级 " +
                       engine::enumName(level) + " 阵型点数量为0");
}

}  // namespace

void RArmGroup::ChangeSoldierShow(bool change) {
  LUA_METHOD(ChangeSoldierShow, change);
  isChangeSoldier_ = change;
}

// Replaces the count even with a lower one, unlike SetAddLost. The soldiers on the field stay as
// they are, and GetSoldierLeftCount takes the losses off when soldiers are next placed, so the
// count has to be set before SpwanSoldiers.
void RArmGroup::SetAllLost(int lost) {
  LUA_METHOD(SetAllLost, lost);
  allLostCount_ = lost;
}

bool RArmGroup::HasLost() const {
  LUA_METHOD(HasLost);
  return allLostCount_ > 0;
}

// The men on each point of a formation: spread evenly, with one more on the last
// points. Losses are taken from the last point on.
std::vector<int> RArmGroup::GetSoldierLeftCount(int points) const {
  LUA_METHOD(GetSoldierLeftCount, points);
  // With 10 men on 4 points, each gets 2, and the 2 men left over make it 2, 2, 3, 3. After 4
  // losses the last point is empty and the third has 2 men: 2, 2, 2, 0.
  std::vector<int> men(points, engine::divide(allCount, points));
  int more = allCount - engine::divide(allCount, points) * points, lost = allLostCount_;
  for (size_t i = men.size(); i-- > 0;) {
    if (more-- > 0) ++men[i];
  }
  // No point loses more men than it has, and losses beyond the last man are dropped.
  for (size_t i = men.size(); i-- > 0 && lost > 0;) {
    int fallen = std::min(men[i], lost);
    men[i] -= fallen;
    lost -= fallen;
  }
  return men;
}

void RArmGroup::SpwanSoldiers(int64_t uid, Format level, int layer, bool isMyself,
                              Out<float> height) {
  LUA_METHOD(SpwanSoldiers, uid, level, layer, isMyself, height);
  *height = 0;
  // The height is already zero here, so the caller gets a valid one even when nothing is placed.
  if (!formatData_) return;
  if (!isChangeSoldier_) return SpwanSoldiersByData(uid, level, layer, isMyself, height);
  PlaceSoldiers(rarm_->GetDynamicConfigData(level), uid, level, layer, isMyself, *height);
}

void RArmGroup::SpwanSoldiersByData(int64_t uid, Format level, int layer, bool isMyself,
                                    Out<float> height) {
  LUA_METHOD(SpwanSoldiersByData, uid, level, layer, isMyself, height);
  *height = 0;
  // The formation is checked again because this method can also be called directly. A level
  // without a list is passed over silently, while an empty list gets a warning in PlaceSoldiers.
  const auto* points = formatData_ ? formatData_->GetPosList(level) : nullptr;
  if (points) PlaceSoldiers(RolesOf(*points), uid, level, layer, isMyself, *height);
}

// Puts a soldier on each point that still has men. Heroes stand there without men, too,
// except those of a weapon.
void RArmGroup::PlaceSoldiers(const std::vector<ArmySoldierData>& roles, int64_t uid, Format level,
                              int layer, bool isMyself, float& height) {
  LUA_METHOD(PlaceSoldiers, roles, uid, level, layer, isMyself, height);
  // Both callers have checked formatData_, so value() doesn't throw.
  if (roles.empty()) return WarnOfNoPoints(formatData_.value(), level);
  std::vector<int> men = GetSoldierLeftCount(static_cast<int>(roles.size()));
  men.resize(roles.size());
  for (size_t i = 0; i < roles.size(); ++i) {
    bool stays = roles[i].roleType == hero && !isFollow;
    if (stays && isChangeSoldier_ && groupId_ > 0) continue;  // he leads the first formation
    // The shares were worked out over all points, so the men of a point without a role aren't
    // handed to the others.
    if (roles[i].roleId < 1 || (men[i] < 1 && !stays)) continue;
    SpwanSoldier(uid, roles[i], men[i], layer, isMyself, height);
  }
  // Both steps go through soldier_, so they must follow the loop. They bring the new soldiers into
  // the army's present stage and, in a fight, set them on the enemy in fightTargetUId_.
  PlayAnimByStage();
  if (rarm_->GetArmIsFighting()) SetToAttack(true);
}

void RArmGroup::SpwanSoldier(int64_t uid, const ArmySoldierData& one, int men, int layer,
                             bool isMyself, float& height) {
  LUA_METHOD(SpwanSoldier, uid, one, men, layer, isMyself, height);
  constexpr int lods = 3;
  constexpr float smallest = 0.01f;
  const auto& [role, type, point] = one;
  const PositionData& data = point.soldierData;
  Ref<TrackManager> tracks = TrackManager::Instance();
  Ref<Soldier> soldier;
  SoldierManager::Instance()->SpwanSoldier(role, type, uid, isMyself, soldier, true);
  soldier->UpdatePositionHeight(data.FlyHeight);
  // The highest flyer counts. The height starts at zero, so a negative FlyHeight doesn't lower it.
  height = std::max(height, data.FlyHeight);
  // A scale below 0.01, zero included, counts as full size.
  soldier->initScale = data.Scale < smallest ? 1 : data.Scale;
  // Taken before the soldier joins the list, so an empty group numbers its soldiers 0, 1, 2, 0 and
  // so on.
  soldier->lod = static_cast<int>(soldier_->size()) % lods;
  soldier->SetOffectPos(ArmManager::Instance()->GetPosWithId(point.StandId));
  // The group needs its place and direction by now, from SetInitPos or InitFollowPos, since the
  // soldier starts out from them.
  soldier->SetRootPos(currPos);
  soldier->InitDir(moveDir);
  soldier->_currLayer = layer;
  soldier->Type = type;
  soldier->CurLeftCount = men;
  soldier->CurTrackType = tracks->GetTrackTypeBySoldierType(type);
  soldier->TrackSpwanDelay = tracks->GetSpwanTrackDelay(type);
  soldier->SetNormalScaleNoInit(Vec3::one * rarm_->GetSoldierScale());
  soldier_->push_back(soldier);
  // Runs once the soldier's resources are there. The handler holds the army weakly, so a late load
  // neither keeps the army alive nor reaches one that is gone.
  soldier->__SetResLoadedHandler({soldier, [&soldier = *soldier, army = rarm_] {
                                    float time = ArmManager::Instance()->GetSoliderShowTime();
                                    soldier.SetVisible(true);
                                    soldier.FadeIn(0, 1, time, {&soldier, &RoleActor::ResetAlpha});
                                    // The model that stands for a far army may go now.
                                    if (army) army->ShowInNextFrame();
                                  }});
}

// Shows new losses, which eat a formation from its last point on. Heroes stay, and
// shown losses never come back.
void RArmGroup::SetAddLost(int lost) {
  LUA_METHOD(SetAddLost, lost);
  constexpr float fadeOut = 0.5f;
  // The number is a total, so a repeated or lower one changes nothing. A weapon takes no losses
  // here.
  if (isFollow || lost <= allLostCount_) return;
  // With 3 losses shown and a new total of 8, 5 more men fall. Soldiers with 2, 2 and 3 men become
  // 2, 0 and 0, and the last two leave.
  int more = lost - std::exchange(allLostCount_, lost);
  // Going backwards, erase moves only soldiers that have already been dealt with.
  for (size_t i = soldier_->size(); i-- > 0 && more > 0;) {
    Ref<Soldier> soldier = (*soldier_)[i];
    int fallen = std::min(soldier->CurLeftCount, more);
    soldier->CurLeftCount -= fallen;
    more -= fallen;
    if (soldier->Type == hero || soldier->CurLeftCount > 0) continue;
    soldier_->erase(i);
    soldier->PlayDeathFadeOut(fadeOut);
  }
}

// A time of zero or less removes the soldiers at once. The local reference keeps each one alive
// between leaving the list and its own removal.
void RArmGroup::DeleteSoldierTime(float time) {
  LUA_METHOD(DeleteSoldierTime, time);
  while (!soldier_->empty()) {  // a soldier that goes must not be on the list any more
    Ref<Soldier> soldier = (*soldier_)[0];
    soldier_->erase(0);
    time > 0 ? soldier->DeleteSoldierFadeOut(time) : soldier->DeleteSoldier();
  }
}

// Widens the caller's box and never resets it, so one box can gather several groups. It takes in
// the table's points, also those whose men have fallen.
void RArmGroup::CalculateBound(Format level, engine::Box& bounds) const {
  LUA_METHOD(CalculateBound, level, bounds);
  const auto* points = formatData_ ? formatData_->GetPosList(level) : nullptr;
  if (!points) return;
  Ref<ArmManager> armies = ArmManager::Instance();
  for (const PositionNewParam& point : *points) {
    bounds.grow(armies->GetPosWithId(point.StandId) + currPos);
  }
}

}  // namespace client
