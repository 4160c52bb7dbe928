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

// The world's ground from high up. Above a certain height each loaded block shows a baked page in
// place of its own detailed terrain. One plain ground lies below everything, for as long as pages
// are on their way; around the world runs its border. MapManager drives all of it.
class MapVTTerrainManager : public ManagerBase<MapVTTerrainManager> {
 public:
  // To be called once the map's configuration is there. Only the world scene gets the plain ground
  // and the border.
  void Init();
  void Tick(float deltaTime) override;
  void Destroy() override;

  // To be called when a block was loaded, or is unloaded.
  void LoadMapVTTable(int mapId);
  void DestroyVTTable(int mapId);

  // To be called when the camera came to another band of heights. Where there are pages, the next
  // Tick follows, once for all changes.
  void UpdateLodVTTables(int curLodId);
  // To be called when other blocks are in view.
  void UpdateMapsViewVTTables(bool isLodChange);

  // Whether blocks show their pages.
  bool IsActive() const;
  void SetVTTerrainValidate(bool isValidate);
  void ForceValidate(bool isForceValidate);  // while forced, IsActive keeps its answer
  bool CheckValidateDirect() const;          // whether the camera's height alone wants pages
  void ReleaseAllPageTexs();                 // pages come back with the next change of the view
  engine::Rect _vtTerrainRect() const;       // rectangle around all loaded blocks

  void SetWholeWorldTerrainVisible(bool isVisible);
  // Shows the border in the colour of blocked ground, or not.
  void SetBlockLayerVisible(bool isVisible);

  bool IsLoadMapAllPageMode = true;            // only the rules use this field
  DelegateList<void()> OnMapVtTerrainChange;   // called when blocks show their own land again
  DelegateList<void()> OnLastVTTableBlitDone;  // called by nobody, but rules may listen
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
  float validCameraHeight_ = 1000;  // height at which the first band with pages begins

  OrderedMap<int, Ref<MapVTTable>> blocks_;
  bool isActive_ = false;
  bool forceValidate_ = false;
  int lastLodId_ = -1;     // band of camera heights that the blocks follow
  int waitingLodId_ = -1;  // band that the next Tick follows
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
  bool isBoundFar_ = false;  // the camera is so high that the far border shows
  HeldAsset worldBakeTex_, boundAsset_, farBoundAsset_;
  HeldAsset land_;  // the blocks' terrain, which is at hand wherever the camera jumps
};

}  // namespace client
