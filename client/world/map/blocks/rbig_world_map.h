#pragma once
#include <unordered_map>

#include "client/core/event_manager.h"
#include "client/scene/lod/map_actor.h"
#include "client/scene/view_port.h"
#include "client/scene/worn.h"
#include "client/world/map/blocks/rmap.h"

namespace client {

// Shows one block of the world map, and of all that stands on it what the camera sees. The
// present band of heights chooses the tree that it is looked up in. From a certain band on the
// whole block is shown.
class RBigWorldMap : public RMap {
 public:
  RBigWorldMap();
  void Start() override;
  void Disable() override;

  // Data and ground of the block (rbig_world_map.cpp).
  void LoadRes() override;
  void CreateMap();
  void LoadTerrain() override;
  void LoadQuadTree(const Ref<MapQuadTree>& mapQuadTree) override;
  bool IsResReady() const override;  // whether the ground and the data have come
  void OnMapLoaded() override;
  void OnMapVtTerrrainChange();  // without pages the block needs its own terrain
  // Draws the block's own terrain, or not.
  void SetRenderActive(bool isActive);
  // Marks the ground where nobody may build, and what blocks it.
  void ShowBlockMesh(bool isShow);

  // What is in view (rbig_world_map_view.cpp). The camera's view reaches a little further towards a
  // block that it doesn't touch.
  void UpdateViewMap(const Ref<IMessage>& message);
  void OnLodChange(const Ref<IMessage>& message);
  // Shows a block in view as the camera's new band of heights wants it. The band is told before the
  // area that the camera sees from there, so this comes after both.
  void ProcessSeenLod();
  ViewPort GetAdjustViewPort() const;
  // Whether the block can be asked what is in view. When it is out of view, it lets go
  // of its actors.
  bool CheckValidate();
  void CheckLoadPreivew();
  // Shows what stands in the view. The check keeps out what lies beyond it.
  void UpdateViewActors(ViewPort viewPort, bool isCheckInCameraPreview);
  // Loads what a place will show that the camera is about to reach.
  void LoadPreivewMap(ViewPort viewPort);
  void CancelPreviewMap();
  // Moves a rectangle of the world into a block's own coordinates.
  engine::Rect ConvertToMapTileLocal(int mapNum, engine::Rect rect) const;

  // The actors of what is in view (rbig_world_map_actors.cpp). Large things take turns
  // of their own.
  bool LoadMapActor(Ref<MapSTreeBody> body) override;
  bool DelayLoadMapActor(Ref<MapSTreeBody> body) override;
  void CheckSpawnMapActor();
  void ProcessSpawnMapActor();
  void CheckBlockActorVisible(const Ref<MapSTreeBody>& body);
  void CheckInBlockDic(const Ref<MapSTreeBody>& body);
  // Shows scenery that blocks the ground, or hides it.
  void SetBlockActorVisible(bool isVisible);
  void SetRectVisible(engine::Rect viewRect, bool isVisible);
  // Scenery gives way when somebody takes a tile, and comes back when he leaves it.
  void CheckDismissMapActors(int dimissTileId, bool hide);
  void OnFogStateChange(engine::Rect lastRect, bool isCover);
  BOOST_DESCRIBE_CLASS(RBigWorldMap, (RMap), (), (), ())

 private:
  void ConfigArrived(int id, const Ref<MapConfigData>& data);
  void ChooseTextureLayer();
  void StandOut(const Ref<MapTreeActor>& blocker);

  void ChooseTree(int lodId);
  void ProcessView();
  void ProcessLod();
  void ProcessPreview(int mapId);
  bool EnterView(const Ref<MapSTreeBody>& body);  // shows a body; false when it is in view already
  void LeaveView(const Ref<MapSTreeBody>& body);
  void LeaveView();
  void DropLeaving();
  void GiveWay(const Ref<MapSTreeBody>& body);
  void AnnouncePlaces(const ViewPort& view);
  void ShowBody(const Ref<MapSTreeBody>& body);

  bool IsBlocking(const Ref<MapSTreeBody>& body) const;
  bool IsInFog(const Ref<MapSTreeBody>& body) const;

  int configId_ = -1;  // the block whose data is held
  bool isTerrainRenderActive_ = true;
  bool isShowBlockMesh_ = false;
  Worn blockMesh_;

  ViewPort lastUpdateViewPort_;
  int lastStayLodId_ = 0;     // band of camera heights whose tree is in use
  int lastProcessLodId_ = 0;  // band of camera heights that was told last
  bool isDelayUpdateView_ = false, isDelayCheckLodChange_ = false, isSpawnQueued_ = false;
  bool isLodChangeSeen_ = false;  // the block was in view when the band of heights changed
  bool isPreviewing_ = false;     // a preview shows, with the tree of the lowest band
  ViewPort preview_;
  bool isAllMapActorLoaded_ = false;  // the whole block is in view

  Bodies leaving_;  // bodies out of view that still show

  // These hold parts of lastViewBodies_.
  std::unordered_map<int, std::vector<Ref<MapSTreeBody>>> bodiesByTile_;
  Bodies blockActorBodies_;  // bodies that block the ground
  Bodies foggableBodies_;    // bodies that the fog hides
};

}  // namespace client
