// What the rules say of models.
#include <algorithm>

#include "client/assets/asset_system.h"
#include "client/assets/awaited_assets.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/lua_data_interface.h"
#include "client/core/text/ustring.h"
#include "client/shell/fsm/fsm_manager.h"
#include "engine/base/log.h"

namespace client {
namespace {

bool Contains(const std::vector<int>& list, int what) {
  return std::find(list.begin(), list.end(), what) != list.end();
}

}  // namespace

// Camera heights are kept as shares of the way from the lowest to the highest camera: with limits
// of 10 and 110, a height of 35 becomes 0.25. Both limits must be read before share is used, as it
// captures them by reference.
void BuildingManager::ReadRules() {
  LUA_METHOD(ReadRules);
  Ref<LuaManager> rules = LuaManager::Instance();
  auto height = [&](const char* name) {
    return rules->CallLuaFloatFunc(std::string("GlobalConfig.") + name);
  };
  float lowest = height("GetBigWorldCameraMinHeight");
  float highest = height("GetBigWorldCameraMaxHeight");
  auto share = [&](const char* name) { return engine::inverseLerp(lowest, highest, height(name)); };
  MinExpandCityLOD = share("GetBigWorldCityHeight");
  MaxExpandCityLOD = share("GetBigWorldMaxExpandCityHeight");
  replaceModelLOD = share("GetReplaceModelCameraHeight");

  using Vorn::Fsm::EFsmStateType;
  int state = Vorn::Fsm::FsmManager::Instance()->RunStateType();
  // During login just the heights are read. The three tables below keep what they held, so this
  // must run again in a later state before roads and load effects follow the rules.
  if (state == static_cast<int>(EFsmStateType::Login)) return;
  using RoadModels = std::map<int, std::map<int, int>>;
  using Types = std::vector<int>;
  // Building type leads to around type, and that to a model. A failed question empties the table
  // instead of keeping the older one.
  placeRoadModelIdConf_ =
      rules->Ask<RoadModels>("GetRoadModelAroundTypeConfig").value_or(RoadModels());
  dontShowEffectListConf_ =
      rules->Ask<Types>("GlobalConfig.GetDontShowLoadEffectBuildingList").value_or(Types());
  autoPlaceRoadListConf_ = rules->Ask<Types>("CheckAutoChangeRoadByType").value_or(Types());
}

// Model 0 stands for no model. An answer is kept until SetCacheModelConfDirty renews it, while a
// failed question stores nothing and is asked again at the next call.
void BuildingManager::CacheModelConf(int modelId) {
  LUA_METHOD(CacheModelConf, modelId);
  if (modelId == 0 || modelConf_.contains(modelId)) return;
  auto conf = LuaDataInterface::GetLuaConfig<ModelConfInfo>("GetModelNatvInfo", modelId);
  if (conf) modelConf_[modelId] = *conf;
}

ModelConfInfo BuildingManager::GetModelConf(int modelId) const {
  LUA_METHOD(GetModelConf, modelId);
  const ModelConfInfo* conf = modelConf_.find(modelId);
  // Asks no rules itself, so a model that CacheModelConf hasn't stored gets an empty skin, zeros
  // and no space.
  return conf ? *conf : ModelConfInfo{"", 0, 0, 0, 0, {}};
}

std::string BuildingManager::GetModelPath(int modelId, bool bHDModel) const {
  LUA_METHOD(GetModelPath, modelId, bHDModel);
  std::string skin = GetModelConf(modelId).skin;
  std::string simple = skin + "_lod1";
  // Without a skin the simple name would be a bare "_lod1", so the empty path is returned before
  // any lookup.
  if (skin.empty() || bHDModel) return skin;
  // A model that is there stands in for one that must be downloaded.
  bool comesLater = IsToDownload(simple) && IsToDownload(skin);
  // Lower case serves the check alone; the path that is returned keeps its spelling.
  bool isThere = Vorn::Res::AssetSystem::CheckAssetExist(UString::ToLowerFast(simple));
  return comesLater || isThere ? simple : skin;
}

void BuildingManager::SetCacheModelConfDirty() {
  LUA_METHOD(SetCacheModelConfDirty);
  for (auto& [id, conf] : modelConf_) {
    // If the rules no longer answer for a model, its former entry stays. This loop runs first so
    // that the buildings below are measured by the new entries.
    if (auto newer = LuaDataInterface::GetLuaConfig<ModelConfInfo>("GetModelNatvInfo", id))
      conf = *newer;
  }
  for (const auto& [uid, pair] : buildings_.alive) {
    CacheModelConf(pair.logic->modelId);
    ModelConfInfo conf = GetModelConf(pair.logic->modelId);
    // The size is in entries 1 and 2, hence at least three are needed: {5, 2, 3} makes the
    // building 2 by 3, while {5, 2} leaves its size as it was.
    const bool hasSize = conf.space.size() >= 3 && conf.space[1] > 0 && conf.space[2] > 0;
    if (hasSize) pair.logic->SetBuildSpace({conf.space[1], conf.space[2]});
    // The model stays, but shows as the rules now describe it.
    pair.logic->ChangeBuildingModel(pair.logic->modelId);
  }
}

int BuildingManager::GetModelIdByAroundType(int buildType, int type) const {
  LUA_METHOD(GetModelIdByAroundType, buildType, type);
  auto models = placeRoadModelIdConf_.find(buildType);
  // An unknown building type or around type gives 0, and looking it up adds nothing to the table.
  if (models == placeRoadModelIdConf_.end()) return 0;
  auto model = models->second.find(type);
  return model == models->second.end() ? 0 : model->second;
}

bool BuildingManager::CheckIsCityRoad(int buildtype) const {
  LUA_METHOD(CheckIsCityRoad, buildtype);
  return Contains(autoPlaceRoadListConf_, buildtype);
}

bool BuildingManager::CheckCanShowLoadEffect(int buildingtype) const {
  LUA_METHOD(CheckCanShowLoadEffect, buildingtype);
  // The list names the exceptions, so while it is empty the load effect may show for every type.
  return !Contains(dontShowEffectListConf_, buildingtype);
}

}  // namespace client
