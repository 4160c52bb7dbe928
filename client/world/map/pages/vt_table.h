#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "engine/assets/template.h"
#include "engine/scene/transform.h"

namespace client {

// One level of the baked ground. The map's configuration lists the levels; each block has a copy of
// every one, which loads the block's page.
class VTTable : public Object {
 public:
  // Finds out which page belongs to the block. In the big world all blocks share one model for each
  // level, and a layer of its textures holds the block's own ground.
  void LoadTable(int mapNum);
  // Calls back with the block's id once the page is there, or can't be had. While one loads, only
  // who asked first hears of it.
  void LoadAllPages(const Delegate<void(int mapId)>& callBack);
  void Clear();  // lets go of the page
  // The layer of the ground's textures that a block shows: four of them alternate like a
  // chequerboard.
  static int LayerOf(int mapId);
  void Destroy();

  Ref<engine::Transform> TileTran() const;  // the page that shows
  bool IsClear() const;   // whether the page was there or on its way, and was let go
  bool IsLoaded() const;  // whether it is known which page belongs to the block
  int MapId() const;
  bool IsTexAllLoaded() const;

  int MipMapLevel = 0;  // the level's place in the list
  int TableSize = 0;
  int LodId = 0;  // band of camera heights from which on the level is shown
  int PageResolution = 0;
  std::string PrefabPath = "models/prefabs/";
  BOOST_DESCRIBE_CLASS(VTTable, (Object),
                       (MipMapLevel, TableSize, LodId, PageResolution, PrefabPath), (), ())

 private:
  bool PageArrived(const Ref<engine::Template>& model);
  void ShowLayer(const Ref<engine::SceneObject>& page) const;

  int mapId_ = -1;
  std::string tilePrefabPath_;
  int layer_ = -1;  // layer of the page's textures; -1: none
  bool isLoaded_ = false;
  bool isClear_ = false;
  bool isLoading_ = false;
  Weak<engine::SceneObject> tile_;
  HeldAsset tileAsset_;
  Delegate<void(int)> callBack_;
};

}  // namespace client
