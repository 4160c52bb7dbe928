#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/world/map/blocks/lmap.h"
#include "client/world/map/blocks/rbig_world_map.h"

namespace client {

// The blocks of the world map that are loaded. Who wants one asks for it: nobody follows the camera yet.
class MapManager : public ModuleManager<MapManager> {
 public:
  // The same one again when it is loaded.
  Ref<LMap> LoadMap(int id, bool isIgnoreVTTerrain);
  void UnLoadMap(int id);
  void Tick(float deltaTime) override;
  void Destroy() override;

  OrderedMap<int, Ref<RBigWorldMap>> GetAllRenderMaps() const;
  // Their own terrains.
  void SetMapTerrainsVisible(bool isVisible);
  void SetMapTerrainVisible(int mapId, bool isVisible);
  BOOST_DESCRIBE_CLASS(MapManager, (ModuleManager<MapManager>), (), (), ())

 private:
  OrderedMap<int, Ref<LMap>> logicMap_;
  OrderedMap<int, Ref<RBigWorldMap>> renderMap_;
};

}  // namespace client
