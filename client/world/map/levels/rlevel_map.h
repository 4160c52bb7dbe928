#pragma once
#include "client/world/map/blocks/rmap.h"

namespace client {

// Shows a level map: its ground and, at once, all that stands on it. Its coordinates begin in the
// middle of the ground. The rules hear of its empty places one by one.
class RLevelMap : public RMap {
 public:
  RLevelMap(int id, const Ref<LActor>& logic);

  void LoadRes() override;
  void CheckConfigLoadDone();
  void LoadQuadTree(const Ref<MapQuadTree>& mapQuadTree) override;
  void OnMapLoaded() override;
  void LoadActors();
  bool LoadMapActor(Ref<MapSTreeBody> body) override;
  bool IsHighProrityEmptyMapActor(const Ref<MapSTreeBody>& body) const override;
  void Disable() override;

  static constexpr const char* MapDataPath = "Asset/LevelMapData";
  static constexpr const char* MapQuadTreePath = "Asset/LevelMapQuadTree";
  BOOST_DESCRIBE_CLASS(RLevelMap, (RMap), (MapDataPath, MapQuadTreePath), (), ())

 private:
  engine::Vec3 ToWorld(engine::Vec3 position) const override;
  template <class T>
  void Load(HeldAsset& asset, const char* path, Ref<T> RLevelMap::*place);

  Ref<MapData> data_;
  Ref<MapQuadTree> tree_;
  HeldAsset dataAsset_, treeAsset_;
};

}  // namespace client
