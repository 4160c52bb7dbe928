#pragma once
#include <map>
#include <string>
#include <vector>

#include "client/core/module_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/world/environment/map_area.h"

namespace client {

// Shows the names of the world's areas, and knows which cell of the resource map a territory is:
// territories are numbered in a spiral, from the middle of the map outwards.
class MapAreaManager : public ModuleManager<MapAreaManager> {
 public:
  static constexpr const char* mapTextPath = "Models/Prefabs/map_text";

  MapAreaManager();
  void Destroy() override;

  void SetVisible(bool show);
  bool GetMapAreaShow() const;
  // The cell of a territory. Cells are numbered row by row. -1 for an id that no territory has.
  int GetIndexByTerrtoryId(int id) const;

  void InitAllArea();
  // Makes the label of an area; none for one without a name or place.
  Ref<MapArea> SpwanArea(int id);
  BOOST_DESCRIBE_CLASS(MapAreaManager, (ModuleManager<MapAreaManager>), (mapTextPath), (), ())

 private:
  std::vector<int> idList_;
  std::map<int, std::string> nameDic_;
  std::map<int, engine::Vec2> posDic_;
  std::vector<int> map_;  // the cell of each territory

  Ref<ObjectPoolManager<MapArea>> areaPool_ = New<ObjectPoolManager<MapArea>>(30);
  std::map<int, Ref<MapArea>> areaDic_;
  Weak<engine::Transform> root_;
  bool show_ = false, isInit_ = false;
};

}  // namespace client
