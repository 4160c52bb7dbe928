#pragma once
#include <set>
#include <string>

#include "client/assets/held_asset.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/event_manager.h"
#include "client/core/manager_base.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/scene/transform.h"

namespace client {

class MapVTConfig;
class MapVTTable;
class RBigWorldMap;

// The world's ground from high up. Above a certain height each loaded block shows a baked page in place of
// its own detailed terrain. One plain ground lies below everything, for as long as pages are on their way;
// around the world runs its border. MapManager drives all of it.
class MapVTTerrainManager : public ManagerBase<MapVTTerrainManager> {
 public:
  // Once the map's configuration is there. Only the world scene gets the plain ground and the border.
  void Init();
  void Tick(float deltaTime) override;
  void Destroy() override;

  // A block was loaded, or is unloaded.
  void LoadMapVTTable(int mapId);
  void DestroyVTTable(int mapId);

  // The camera came to another band. Where there are pages, the next Tick follows, once for all changes.
  void UpdateLodVTTables(int curLodId);
  // Other blocks are in view.
  void UpdateMapsViewVTTables(bool isLodChange);

  // Whether blocks show their pages.
  bool IsActive() const;
  void SetVTTerrainValidate(bool isValidate);
  void ForceValidate(bool isForceValidate);  // the answer stays as it is
  bool CheckValidateDirect() const;          // by the camera's height alone
  void ReleaseAllPageTexs();                 // they come back with the next change of the view
  engine::Rect _vtTerrainRect() const;       // around the blocks

  void SetWholeWorldTerrainVisible(bool isVisible);
  // The border in the colour of blocked ground.
  void SetBlockLayerVisible(bool isVisible);

  bool IsLoadMapAllPageMode = true;            // for the rules
  DelegateList<void()> OnMapVtTerrainChange;   // blocks need their detailed terrains again
  DelegateList<void()> OnLastVTTableBlitDone;  // for the rules
  BOOST_DESCRIBE_CLASS(MapVTTerrainManager, (ManagerBase<MapVTTerrainManager>),
                       (IsLoadMapAllPageMode, OnMapVtTerrainChange, OnLastVTTableBlitDone), (), ())

 private:
  bool HasPages(int lodId) const;
  void InnerUpdateLodVTTables(int curLodId);
  void SetDetailMapTerrainVisible(const OrderedMap<int, Ref<RBigWorldMap>>& renderMaps);
  void ShowTerrain(int mapId);
  void AskForPage(int mapId, const Ref<MapVTTable>& block);
  void PageArrived(int mapId);
  void ShowPages();

  // The plain ground and the border (map_vt_terrain_ground.cpp).
  void CreateQuadActor(const std::string& shaderName);
  void InitTerrain();
  void LoadBound(HeldAsset& asset, const std::string& path, bool isFar);
  void CopyBound();
  void OnLodChange(const Ref<IMessage>& message);

  bool isInit_ = false;
  float validCameraHeight_ = 1000;  // of the first band with pages

  OrderedMap<int, Ref<MapVTTable>> blocks_;
  bool isActive_ = false;
  bool forceValidate_ = false;
  int lastLodId_ = -1;     // that the blocks follow
  int waitingLodId_ = -1;  // for the next Tick
  std::set<int> awaited_;  // blocks whose page is on its way

  struct RenderData {
    Ref<engine::Mesh> RenderMesh;
    Ref<engine::Material> RenderMat;
  } ground_;
  Weak<engine::Transform> terrain_;
  bool isWholeTerrainVisible_ = false;
  Weak<engine::Transform> bound_, farBound_, blockBound_;
  int waterBoundSwitchLod_ = 1000;  // from this band on the far border is shown
  Ref<engine::Material> blockMat_;
  bool isBlockLayerVisible_ = false;
  bool isBoundFar_ = false;  // the camera is so high up
  HeldAsset worldBakeTex_, boundAsset_, farBoundAsset_;
  HeldAsset land_;  // of the blocks, which is at hand wherever the camera jumps
};

}  // namespace client
