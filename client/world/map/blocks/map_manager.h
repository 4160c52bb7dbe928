#pragma once
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "client/core/collections/live_map.h"
#include "client/core/empty_event_param.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "client/world/map/blocks/lmap.h"
#include "client/world/map/blocks/rbig_world_map.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

// Keeps the blocks around the camera loaded, the nearest first. Beside that it tells the rules
// which empty places come into view, and has the scenery give way where somebody holds a tile.
class MapManager : public ModuleManager<MapManager> {
 public:
  void Start() override;
  void Tick(float deltaTime) override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;
  void OnDestroy() override;

  // Streaming of blocks (map_manager.cpp). LoadMap answers the same block again while it is loaded.
  Ref<LMap> LoadMap(int id, bool isIgnoreVTTerrain);
  void UnLoadMap(int id);
  // Loads the blocks that the camera will see at a place. The callback comes once all of them have
  // their ground.
  void WillMoveTo(engine::Vec2 position, const Delegate<void()>& callBack);
  void LoadPreviewMap(ViewPort viewPort);
  void CancelPreviewMap();
  void UpdateViewMap(const Ref<IMessage>& message);
  OrderedMap<int, Ref<RBigWorldMap>> GetAllRenderMaps() const;

  // A small world has only one block.
  void SetSmallWorld(int mapId);
  void SetBigWorldMode();

  // Whether there is a tile where nobody may build: in a square of tiles, as wide as the rectangle,
  // or under a point.
  bool IsInBlock(engine::Vec2 worldCenter, float radius) const;
  bool IsOverLayBlock(engine::Rect rect) const;
  bool IsPosInBlock(engine::Vec2 worldPos) const;

  // Marks over ground where nobody may build.
  void SetBlockMeshVisible(bool isVisible);
  void ShowHighTower();
  // Shows the blocks' own terrains, or hides them.
  void SetMapTerrainsVisible(bool isVisible);
  void SetMapTerrainVisible(int mapId, bool isVisible);
  // Shows scenery that blocks the ground, or hides it.
  void SetMapRectVisble(engine::Vec2 viewCenter, engine::Rect rect, bool isVisible);
  void SetMapBlockVisible(bool isVisible);
  bool IsMapBlockVisible() const;

  // Empty places, which the rules fill (map_manager_empty_places.cpp). They are known by a number
  // in their user data. The rules hear of them a few at a time, the urgent ones first. What comes
  // and goes meanwhile they never hear of.
  static std::optional<int> PriorityOf(const std::string& userData);
  void AppendEmptyEvent(int emptyEventId, const std::string& userData, engine::Vec3 pos);
  // Empty places that the rules add.
  void SetManualEmptyActor(const std::string& userData, engine::Vec2 pos);
  void DelManualEmptyActor(const std::string& userData);
  // The empty place with this user data; none when it isn't in view.
  std::optional<GameDefine::EmptyActorData> FindEmptyActorData(const std::string& userData) const;
  // All empty places of an area, whether its blocks are loaded or not.
  void GetMapRectEmptyMapActor(engine::Rect viewRect,
                               const Delegate<void(std::vector<std::string>)>& callBack);
  // Empty places that the player has yet to explore.
  void FillAllUnExploreActorIds(const std::vector<int>& pointid);
  void RemoveFindExploreActor(int pointId);
  bool IsUnExploreActor(int mapActorId) const;
  bool IsExistExploreActor() const;

  // Held tiles (map_manager_held_tiles.cpp): somebody takes the tiles around a place, or leaves
  // them.
  void SetActorBlockFlag(int tileId, float radius, bool flag);
  bool IsTileOccupied(int tileId) const;  // whether scenery on the tile gives way

  // What the rules have yet to hear of empty places of one priority.
  struct EmptyEvtQueue : Object {
    using Events = LiveMap<std::string, Ref<EmptyEventParam>>;
    const Ref<Events> EmptySpwanEventDic = New<Events>(), EmptyDeleteEventDic = New<Events>();
    float EvtSendPriority = 0;  // share of the places that are told at once, at most 1
    BOOST_DESCRIBE_CLASS(EmptyEvtQueue, (Object),
                         (EmptySpwanEventDic, EmptyDeleteEventDic, EvtSendPriority), (), ())
  };

  WorldEnum _curWorldMode = WorldEnum::BigWorld;
  BOOST_DESCRIBE_CLASS(MapManager, (ModuleManager<MapManager>), (_curWorldMode), (), ())

 private:
  bool TryLoadMaps(ViewPort viewPort, bool isUnloadImmediately, bool isIgnoreVTTerrain,
                   bool isPreivew);
  void LoadRow(int first, int last, engine::Vec2 viewCenter, bool isIgnoreVTTerrain);
  void ProcessPriority();
  void CheckReady();
  engine::Vec2 CheckViewPort(engine::Vec2 size) const;
  void UpdateVTTerrainView();
  void UpdateVTTerrainLod(int lodId);
  void OnLodChange(const Ref<IMessage>& message);
  void OnDiveLod(const Ref<IMessage>& message);

  Ref<EmptyEvtQueue> GetEmptyEvtQueue(int priority);
  // Drops both news of an empty place that has come and gone before the rules have heard of either.
  bool CounteractEmtpyEvent(const Ref<EmptyEvtQueue::Events>& events, const std::string& userData);
  void InnerInsertEmptyEvent(const Ref<EmptyEvtQueue::Events>& events, const std::string& userData,
                             engine::Vec3 pos);
  void ProcessEmptyPriorityQueue();
  void TellDeleted(const std::string& userData);

  struct SetBlockInfo {
    int TileId;
    float Radius;
    bool IsBlock;
    BOOST_DESCRIBE_CLASS(SetBlockInfo, (), (TileId, Radius, IsBlock), (), ())
  };
  void DelayProcessActorBlock();
  void InnerSetActorBlock(int tileId, float radius, bool flag);
  void ApplyActorBlock(int mapId, int tileId, const Ref<MapActorBlock>& table);

  bool isStarted_ = false;
  SplitActors<int, LMap, RBigWorldMap> maps_{"Unused Map"};
  int smallWorldMapId_ = -1;
  std::set<int> wanted_;                // blocks in the latest view
  std::vector<int> sortDistanceList_;   // the blocks of the latest view, the nearest first
  bool recordMapLoadComplete_ = false;  // the scene knows that the latest view has its ground

  bool isDive_ = false;
  int lastDiveLastLodId_ = -1;  // band of camera heights that was reached during a dive
  bool isShowBlockMesh_ = false;
  bool isBlockActorVisible_ = true;
  Worn heighTowerBlock_;

  OrderedMap<int, Ref<EmptyEvtQueue>> emptyPriorityDic_;
  float lastProcessEmptyEventTime_ = 0;
  // Empty places that the rules have added, by block. The list is shared with the one who
  // shows the block.
  std::unordered_map<int, Ref<RMap::EmptyActors>> manualActorsByMap_;
  // The block of each empty place that the rules have added.
  std::unordered_map<std::string, int> manualActorsFlags_;
  std::map<std::string, engine::Vec2> toldEarly_;  // places that were told before there was a world
  std::unordered_set<int> unExploreActorIds_;

  OrderedMap<int, SetBlockInfo> waitSetBlockDic_;  // tiles that wait to be taken or left
  std::unordered_set<int> actorBlockHolder_;       // tiles that are held
  // Tiles whose scenery gives way, each with the held tiles for which it does.
  std::unordered_map<int, std::unordered_set<int>> actorBlockFlags_;
};

}  // namespace client
