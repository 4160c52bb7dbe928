#pragma once
#include <map>

#include "client/scene/lod/lod_element.h"
#include "client/scene/lod/map_actor.h"
#include "client/scene/only_ractor.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(LodChangeMode, HeightDistance, LodChange)

// An object of the map with up to three models of less and less detail. The old model
// stays until the new one stands. Set up in this order: ClearCurLodAsset,
// CurMapActorId, LodAssetName, LodAvailable, UpdateLod.
class LodRActor : public OnlyRActor {
 public:
  LodRActor();

  int CurMapActorId() const;  // the object's kind on the map, -1 for none
  void CurMapActorId(int id);
  std::string LodAssetName() const;  // name of the most detailed model
  void LodAssetName(const std::string& name);
  bool LodAvailable() const;  // whether LodAdapterManager changes the level
  void LodAvailable(bool available);
  void ClearCurLodAsset();

  // Chooses the level for the present height, or for a height point.
  void UpdateLod();
  void UpdateLod(int lodResId);
  void UpdateLodLv(int level);
  void ShowDownloaded();  // tries again if there was no model to show
  void StopLoading();     // gives up models that haven't come
  int CalLodLv() const;

  void Start() override;
  void Disable() override;
  void Destroy() override;
  bool IsResReady() const override;  // whether the wanted model stands
  void SetVisible(bool isVisible) override;
  // Where the object stands, or will stand when it shows again.
  engine::Vec3 GetPosition() const;
  engine::Quat GetRotation() const;
  engine::Quat GetLocalRotation() const;
  engine::Vec3 GetForward() const override;
  void SetLocalScale(engine::Vec3 scale) override;
  void SetLayer(int layer) override;  // sets the layer of all children
  void RecoveryLayer();

  float BoundHeight = 0;
  float LodCheckHeight = 0;  // how much lower the camera counts for this object
  int LodCount = 1;
  client::LodChangeMode LodChangeMode = client::LodChangeMode::LodChange;
  uint64_t GlobalId = 0;  // unique among its kind; given by the owner
  BOOST_DESCRIBE_CLASS(LodRActor, (OnlyRActor),
                       (BoundHeight, LodCheckHeight, LodCount, LodChangeMode, GlobalId), (), ())

 protected:
  bool ShowsFormer() const;  // a former model shows until the wanted one stands
  void DropModels();         // also drops a former model

  Weak<engine::Transform> root_;  // the parent of the models

 private:
  void ConfigLodElement();
  void ShowElement(int level);  // the level's model stands

  std::string assetName_;
  int mapActorId_ = 0;
  bool available_ = false;
  std::vector<Ref<LodElement>> elements_;    // models by level
  Ref<LodElement> lastElement_;              // the model asked for last
  int maxLevel_ = 0;                         // the highest level with a model file
  std::map<int, LodResChangeLODLV> levels_;  // levels by height point
  int originLayer_ = -1, layer_ = -1;
  engine::Vec3 lastPosition_;  // place of the object before it was hidden
};

}  // namespace client
