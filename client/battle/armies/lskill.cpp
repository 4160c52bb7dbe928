/*
 * Holds what one skill needs in a fight and reads places and reach out of a flat list of area
 * values, whose meaning depends on areaType. The Updata methods copy their input, so a later
 * change of main enemy in the fight doesn't show here until UpdataFightData runs again.
 */
#include "client/battle/armies/lskill.h"

#include "client/battle/armies/lfight.h"
#include "client/core/logger.h"

namespace client {

using engine::Vec3;

std::optional<Vec3> LSkill::AimPoint(int areaType, const std::vector<float>& area) {
  LUA_STATIC(LSkill, AimPoint, areaType, area);
  if (areaType == Circle && area.size() >= 2) return Vec3{area[0], 0, area[1]};
  // The values 1, 2, 8, 9 put the apex at x 1, z 2 and give the aim (8, 0, 9).
  if (areaType == Sector && area.size() >= 4) return Vec3{area[2], 0, area[3]};
  return std::nullopt;
}

void LSkill::UpdataSkillData(int skillId, int areaType, const std::vector<float>& area) {
  LUA_METHOD(UpdataSkillData, skillId, areaType, area);
  skillID = skillId;
  this->areaType = areaType;
  skillAreaData = area;
}

void LSkill::UpdataFightData(const Ref<LFight>& fight) {
  LUA_METHOD(UpdataFightData, fight);
  attackUid = fight->Uid;
  attackIsArm = fight->isArm;
  releaserUid = fight->mainEnemyUid;
  releaserIsArm = fight->mainEnemyIsArm;
}

void LSkill::SendMessage(int message, const Args& ps) {
  LUA_METHOD(SendMessage, message, ps);
  messageHandler(message, ps);
}
void LSkill::SetMessageHandler(const Delegate<void(int message, const Args& ps)>& handler) {
  LUA_METHOD(SetMessageHandler, handler);
  messageHandler = handler;
}

Vec3 LSkill::GetAreaShowPos() const {
  LUA_METHOD(GetAreaShowPos);
  // The first two values serve both kinds: a circle's centre or a sector's apex.
  if (areaType > 0 && skillAreaData.size() >= 2) return {skillAreaData[0], 0, skillAreaData[1]};
  Logger::LogWarning(
      "编辑器存在攻击区域，数据没有 skillId= {0} (the skill strikes an area, but was given none)",
      {skillID});
  return {};
}
Vec3 LSkill::GetApplyAreaShowPos() const {
  LUA_METHOD(GetApplyAreaShowPos);
  if (areaType <= 0 || skillAreaData.empty()) {
    Logger::LogWarning(
        "skillID={0}特效跟随区域位置显示 没有攻击区域数据 (an effect shall stand in the skill's "
        "area, but it was given none)",
        {skillID});
  }
  // Still reached after the warning; too few values or an unknown kind give zero.
  return AimPoint(areaType, skillAreaData).value_or(Vec3());
}

float LSkill::Reach() const {
  LUA_METHOD(Reach);
  // Index of the radius: the circle 5, 7, 3 reaches 3, and a list that ends before its radius
  // gives 0.
  const size_t radius = areaType == Sector ? 4 : 2;
  return areaType != NoArea && radius < skillAreaData.size() ? skillAreaData[radius] : 0;
}

void LSkill::Disable() {
  LUA_METHOD(Disable);
  // The uids and skillID keep their values until the next update.
  Actor::Disable();
  messageHandler = none;
  areaType = NoArea;
  skillAreaData.clear();
}

}  // namespace client
