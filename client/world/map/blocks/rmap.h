#pragma once
#include "client/assets/held_asset.h"
#include "client/core/collections/live_list.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/game_define.h"
#include "client/scene/ractor.h"
#include "client/world/map/data/map_config_data.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"

namespace client {

class MapActorInfo;
class MapTreeActor;

// Shows one block of a map: its ground, its water and what stands on it. The ground is the block's
// own terrain, or an empty object where a baked page shows it. Kinds of maps say what they load,
// and what is in view.
class RMap : public RActor {
 public:
  using EmptyActors = LiveList<GameDefine::EmptyActorData>;

  RMap();
  RMap(int id, const Ref<LActor>& logic);
  void Start() override;
  void Disable() override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;

  virtual void LoadRes();
  virtual void LoadTerrain();
  virtual void LoadQuadTree(const Ref<MapQuadTree>& mapQuadTree);
  // Gives the map its ground.
  void CreateGo(const std::string& prefabName);
  void SetTarget(const Ref<engine::Transform>& target);
  virtual void OnMapLoaded();         // the map has a ground
  virtual void OnMapTerrainLoaded();  // the map's own terrain came, or won't
  bool IsSettled() const;             // the map has a ground, or will never have one
  // The handler is called with the map's id: at once when the map has loaded already, and also when
  // it never will.
  void RegisterLoadedHandler(const Delegate<void(int mapId)>& handler);
  void RegisterTerrainLoadedHandler(const Delegate<void(int mapId)>& handler);

  // Makes the map's water, somewhat later for blocks that are farther from the middle of the view.
  void GenerateFullMapWater();
  void DelayCreateWarterAction();
  float GetPriorityDelay() const;  // seconds by which a block farther away comes later

  // What stands on the map. A body in view waits for its turn at the tree manager's, who then calls
  // DelayLoadMapActor; that is true when the body was dealt with.
  virtual bool LoadMapActor(Ref<MapSTreeBody> body);
  virtual bool DelayLoadMapActor(Ref<MapSTreeBody> body);
  virtual void DeleteMapActor(const Ref<MapSTreeBody>& body);

  // Empty places, which the rules fill. They hear of the urgent ones at once.
  virtual bool IsHighProrityEmptyMapActor(const Ref<MapSTreeBody>& body) const;
  void LoadEmptyMapActorDirectly(const Ref<MapSTreeBody>& body);
  std::optional<GameDefine::EmptyActorData> GetEmptyActorData(const std::string& userData) const;

  bool IsValidMap = false;         // whether the map's own terrain has come
  bool IsIgnoreVTTerrain = false;  // the map brings its own terrain even while pages are shown
  float ViewCenterDistance = 0;
  float LoadPriority = 0;  // rank of the block: 0 for the nearest one, towards 1 for the farthest
  Ref<EmptyActors> ManualEmptyActor;  // empty places that the rules added
  DelegateList<void(int)> OnMapLoadedListener, OnMapTerrainLoadedListener;
  BOOST_DESCRIBE_CLASS(RMap, (RActor),
                       (IsValidMap, IsIgnoreVTTerrain, ViewCenterDistance, LoadPriority,
                        ManualEmptyActor, OnMapLoadedListener, OnMapTerrainLoadedListener),
                       (), ())

 protected:
  using Bodies = OrderedMap<uint32_t, Ref<MapSTreeBody>>;  // bodies by GUIDHash

  // Something of the map is missing for good: whoever waits for it is told.
  void StayBare();
  // Converts a place from the map's own coordinates to the world's.
  virtual engine::Vec3 ToWorld(engine::Vec3 position) const;
  Ref<MapActorInfo> KindOf(const ActorData& data) const;
  // Gives the body its actor, in its place. True when that is new.
  bool SpwanActor(const Ref<MapSTreeBody>& body, const Ref<MapActorInfo>& kind);

  Ref<MapConfigData> mapConfigData_;
  Ref<MapQuadTree> mapQuadTree_;
  engine::Rect mapRect_;
  Weak<engine::Renderer> terrainRender_;
  std::vector<Weak<engine::Renderer>> terrainParts_;  // all renderers of the terrain
  int defaultLayer_ = 0;                              // layer of the terrain
  Bodies lastViewBodies_;
  Bodies spwanTreeBodyList_;  // bodies that wait for this map's own turns

 private:
  bool TerrainArrived(const std::string& path, const Ref<engine::Template>& model);
  // Notes an empty place. False when it is known already.
  bool RecordEmptyActor(const Ref<MapSTreeBody>& body);

  HeldAsset terrain_;
  bool isTerrainLoaded_ = false;
  bool isBare_ = false;
  bool isWaterAllLoaded_ = false;  // the water has come, or is on its way
  std::vector<Ref<MapTreeActor>> waterActors_;
  // Empty places that the rules know of.
  OrderedMap<std::string, GameDefine::EmptyActorData> emptyActorDatas_;
};

}  // namespace client
