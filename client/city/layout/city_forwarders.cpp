// The rules address a building, the wall or its towers by uid, and needn't know which it is.
#include "client/city/layout/city_building_builder.h"

using engine::Color;
using engine::Vec3;

namespace client {

// The uid may belong to the present wall or to the next one, so calls are recognised while both
// exist. Either may be null.
bool CityBuildingBuilder::IsWall(int64_t uid) const {
  LUA_METHOD(IsWall, uid);
  return (cityWall_ && cityWall_->wallUid == uid) || (nextWall_ && nextWall_->wallUid == uid);
}

// Towers have no object of their own here: their uid is kept by the wall, and one uid stands for
// them together.
bool CityBuildingBuilder::IsTower(int64_t uid) const {
  LUA_METHOD(IsTower, uid);
  return (cityWall_ && cityWall_->towerUid == uid) || (nextWall_ && nextWall_->towerUid == uid);
}

// Gives `none` for a uid that isn't among the living buildings. Callers test for that and then try
// the wall and the towers, so a uid known as a building is always treated as one.
CityBuildingBuilder::Building CityBuildingBuilder::Find(int64_t uid) const {
  LUA_METHOD(Find, uid);
  const Building* known = alive_->find(uid);
  return known ? *known : none;
}

// Works for buildings alone: a uid that Find doesn't know is ignored, even that of the wall.
void CityBuildingBuilder::UpdateBuildingLevel(int64_t uid, int confId, int modelId) {
  LUA_METHOD(UpdateBuildingLevel, uid, confId, modelId);
  if (Building building = Find(uid)) building->BuildingLevelUP(confId, modelId);
}

void CityBuildingBuilder::BeginBuildingUpDate(int64_t uid, const std::string& srcShaderName,
                                              const std::string& shaderName, float leftTime,
                                              float timeCd, bool bShowProcess) {
  LUA_METHOD(BeginBuildingUpDate, uid, srcShaderName, shaderName, leftTime, timeCd, bShowProcess);
  if (Building building = Find(uid)) {
    building->BeginBuildingUpDate(srcShaderName, shaderName, leftTime, timeCd, bShowProcess);
  } else if (IsWall(uid)) {
    // The wall takes no srcShaderName, so that argument matters only for buildings.
    BeginWallUpdate(shaderName, leftTime, timeCd, bShowProcess);
  }
}

// Looks the uid up in the same order as BeginBuildingUpDate, so both reach the same target as long
// as the uid keeps its owner. The uid of the towers has no effect in either.
void CityBuildingBuilder::ResetBuildingUpdate(int64_t uid) {
  LUA_METHOD(ResetBuildingUpdate, uid);
  if (Building building = Find(uid)) {
    building->ResetBuildingUpdate();
  } else if (IsWall(uid)) {
    ResetWallUpdate();
  }
}

// Only buildings have this display; other uids are passed over.
void CityBuildingBuilder::SetBuildStaging(int64_t uid, bool isShow, const std::string& path,
                                          float scale, bool isShowAnim, int skillIndex) {
  LUA_METHOD(SetBuildStaging, uid, isShow, path, scale, isShowAnim, skillIndex);
  if (Building building = Find(uid)) {
    building->SetBuildStaging(isShow, path, scale, isShowAnim, skillIndex);
  }
}

void CityBuildingBuilder::SetBuildUptColorState(int64_t uid, bool isShow, Color color) {
  LUA_METHOD(SetBuildUptColorState, uid, isShow, color);
  if (Building building = Find(uid)) {
    // Buildings have separate calls to begin and to end, and the colour is unused at the end. The
    // wall and the towers get the flag together with the colour.
    if (isShow) return building->BeginBuildingUptColor(color);
    return building->ResetBuildingUptColor();
  }
  if (IsWall(uid)) return SetWallUptColorState(isShow, color);
  if (IsTower(uid)) SetTurretUptState(isShow, color);
}

// The offset is that of the wall: buildings show effects in their own middle.
void CityBuildingBuilder::PlayBuildingEffectsInRD(const std::vector<int64_t>& uids,
                                                  const std::string& effectPath, Vec3 scale,
                                                  Vec3 offsetVec3) {
  LUA_METHOD(PlayBuildingEffectsInRD, uids, effectPath, scale, offsetVec3);
  // Each uid is looked up for itself, so one list may mix buildings, the wall and towers. Unknown
  // uids are skipped without stopping the rest, and an empty list does nothing.
  for (int64_t uid : uids) {
    if (Building building = Find(uid)) {
      building->PlayBuildingEffectInRD(effectPath, scale);
    } else if (IsWall(uid)) {
      PlayEffectAtCityWall(effectPath, scale, offsetVec3, "");
    } else if (IsTower(uid)) {
      PlayEffectAtCityTurret(effectPath, scale, offsetVec3, "");
    }
  }
}

// The counterpart of PlayBuildingEffectsInRD, with the same lookup for each uid. Effects are named
// by their path alone, so callers must pass the path with which they were started.
void CityBuildingBuilder::StopBuildingEffects(const std::vector<int64_t>& uids,
                                              const std::string& effectPath) {
  LUA_METHOD(StopBuildingEffects, uids, effectPath);
  for (int64_t uid : uids) {
    if (Building building = Find(uid)) {
      building->StopBuildingEffect(effectPath);
    } else if (IsWall(uid)) {
      StopEffectAtCityWall(effectPath, "");
    } else if (IsTower(uid)) {
      StopEffectAtCityTurret(effectPath, "");
    }
  }
}

}  // namespace client
