#pragma once
#include "client/assets/asset_reference.h"
#include "client/world/map/data/map_data.h"
#include "client/world/map/data/map_quad_tree.h"

namespace client {

// The assets of one block, shared by all who hold the block.
class MapConfigData : public Object {
 public:
  using Ready = Delegate<void(Ref<MapConfigData>)>;

  bool IsDataReady() const;
  int RefCount() const;

  // Adds a holder, who is called back as soon as both assets have come, or at once. An asset that
  // couldn't be loaded is none then.
  void Take(const std::string& prefix, const Ready& callBack);
  // Takes a holder off. True when it was the last.
  bool GiveBack();
  void Destroy();

  int Id = -1;
  Ref<MapData> Data;
  Ref<MapQuadTree> QuadTree;
  Ref<Vorn::Res::AssetReference> MapDataAR;
  Ref<Vorn::Res::AssetReference> MapQuadTreeAR;
  std::vector<Ready> CallBack;
  BOOST_DESCRIBE_CLASS(MapConfigData, (Object),
                       (Id, Data, QuadTree, MapDataAR, MapQuadTreeAR, CallBack), (), ())

 private:
  void Load(const std::string& prefix);
  void Arrived();

  int refCount_ = 0;
  int underWay_ = 0;  // assets that are on their way
};

}  // namespace client
