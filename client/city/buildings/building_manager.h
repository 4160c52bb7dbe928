#pragma once
#include <map>
#include <set>

#include "client/assets/held_asset.h"
#include "client/city/buildings/awaited_actions.h"
#include "client/city/buildings/lcity_building.h"
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "client/world/scene/ievent_cast_handler.h"
#include "engine/assets/template.h"
#include "engine/frame/interval.h"

namespace client {

class RCityBuilding;
class WallActor;
namespace TelmToolkit {
class TelmGFXPlayer;
}

// What the rules say of a model. One without sizes is as large as it was made.
struct ModelConfInfo {
  std::string skin;  // path of the model's asset
  float rotate = 0;  // turn of the model about y, in degrees
  float scale = 1;
  float inCityScale = 1;   // scale in the city; from afar a main building has its full size
  int priority = 0;        // rank of the model; above 98 it is a decoration
  std::vector<int> space;  // entries 1 and 2 are its width and depth in cells

  std::string slip() const {
    return space.size() == 1 || space.size() == 2
               ? "its space needs three numbers, of which the last two are width and depth"
               : "";
  }
};
BOOST_DESCRIBE_STRUCT(ModelConfInfo, (), (skin, rotate, scale, inCityScale, priority, space))

// Owns the buildings of all cities, and their walls.
class BuildingManager : public ModuleManager<BuildingManager>, public IEventCastHandler {
 public:
  void Made() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // Makes a building. If one with this uid lives already, that is answered, unchanged.
  Ref<LCityBuilding> SpwanCityBuilding(const Ref<CityBakeDelegate>& cityBakeDelegate,
                                       int64_t cityUid, int64_t uid, int configId, bool isMainBuild,
                                       int model_id, engine::Vec2i buildsize, bool isMyCity,
                                       const Ref<engine::Transform>& CityRoot,
                                       const Ref<CityBuildingDelegate>& builder, int buildIndex,
                                       int buildType, bool isPlaceFinish, bool formatGrid,
                                       bool autoPlace, bool onlyHD);
  void DeleteCityBuilding(int64_t uid);
  void ChangeBuildingUniquieId(int64_t originId, int64_t newUid);
  Ref<RCityBuilding> GetRBuilding(int64_t uid) const;
  void MoveRCityBuildingPool(const std::string& oldModelSkin, const Ref<RCityBuilding>& ractor,
                             const std::string& newModelSkin);

  Ref<WallActor> SpawnCityWall(const Ref<CityBakeDelegate>& cityBakeDelegate,
                               const Ref<engine::Transform>& cityRoot, int64_t cityUId,
                               int citySpace, int64_t wallUid, int wallConfId, int wallModelId,
                               bool selfPlayerCity, int64_t towerUid, int towerConfId,
                               bool isplayer,
                               const Delegate<void(Ref<WallActor>)>& spwanWallFinish);
  void DelCityWall(const Ref<WallActor>& wallActor);

  // What the rules say of models, asked once for each.
  void CacheModelConf(int modelId);
  ModelConfInfo GetModelConf(int modelId) const;  // answers empty values for an unknown model
  std::string GetModelPath(int modelId, bool bHDModel) const;
  void SetCacheModelConfDirty();  // asks the rules for all models again
  int GetModelIdByAroundType(int buildType, int type) const;
  bool CheckIsCityRoad(int buildtype) const;
  bool CheckCanShowLoadEffect(int buildingtype) const;

  // Lends the selected building the ruler with its arrows, of which there is only one. False while
  // the ruler isn't there.
  bool BorrowSelectedNode(const Ref<engine::Transform>& parent,
                          Out<Ref<engine::MeshRenderer>> ruler, Out<Ref<engine::Transform>> left,
                          Out<Ref<engine::Transform>> down, Out<Ref<engine::Transform>> right,
                          Out<Ref<engine::Transform>> up);
  void ReturnSelectedNode();
  Ref<engine::Transform> IdleRoot() const;  // parent of what waits in a pool

  // Which building of the player's own city a finger hits.
  bool OnCast(const Ref<engine::SceneObject>& go, Out<Ref<LActor>> castLCityBuild) override;
  bool OnCastArrar(const std::vector<Ref<engine::SceneObject>>& go,
                   std::vector<Ref<LActor>>& outActorList, Out<int> index, engine::Vec3 worldPos,
                   bool bRayCastAll) override;

  const Ref<AwaitedActions> actions = New<AwaitedActions>();  // actions of all buildings' models

  // Heights of the camera, from 0 at its lowest to 1, at which a city begins to grow, has grown,
  // and is one model.
  float MinExpandCityLOD = 0, MaxExpandCityLOD = 0, replaceModelLOD = 0;
  BOOST_DESCRIBE_CLASS(BuildingManager, (ModuleManager<BuildingManager>, IEventCastHandler),
                       (actions, MinExpandCityLOD, MaxExpandCityLOD, replaceModelLOD), (), ())

 private:
  void MakeSelectedNode();
  void ReadRules();
  Ref<RCityBuilding> SpawnRender(const Ref<LCityBuilding>& building);
  void CheckDeadLineActors();
  void ClearCachePool();

  static constexpr int idleOfKind = 50;
  // Unused buildings are kept by kind: those whose models have one path.
  SplitActors<int64_t, LCityBuilding, RCityBuilding, std::string> buildings_{"UnUsed cityBuilding",
                                                                             idleOfKind};
  // Unused walls are kept by model and by whether they were the player's own.
  const Ref<ActorPoolKeyManager<std::string>> wallPool_ =
      New<ActorPoolKeyManager<std::string>>(idleOfKind);
  engine::Interval deadlines_{10};

  OrderedMap<int, ModelConfInfo> modelConf_;
  // Models of road tiles, by build type and neighbours.
  std::map<int, std::map<int, int>> placeRoadModelIdConf_;
  // Build types without a load effect, and those of roads.
  std::vector<int> dontShowEffectListConf_, autoPlaceRoadListConf_;

  Weak<engine::Transform> cacheUnUserPool_;
  HeldAsset cityNodeAsset_, selectedAsset_;
  Ref<engine::Template> cityNode_;  // template of which each render actor gets a copy

  // The node that marks the selected building, and what it is made of
  Ref<engine::Template> selectedSource_;
  Weak<engine::Transform> selectedNode_;
  Weak<engine::MeshRenderer> ruler_;
  Weak<engine::Transform> leftArrow_, downArrow_, rightArrow_, upArrow_;
  std::vector<Weak<TelmToolkit::TelmGFXPlayer>> selectedPlayers_;
};

}  // namespace client
