#pragma once
#include <map>

#include "client/scene/lod/lod_element.h"
#include "client/scene/lod/map_actor.h"
#include "client/scene/only_ractor.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(LodChangeMode, HeightDistance, LodChange)

// An object of the map with up to three models of less and less detail. The old model stays until the
// new one stands. Set up in this order: ClearCurLodAsset, CurMapActorId, LodAssetName, LodAvailable,
// UpdateLod.
class LodRActor : public OnlyRActor {
 public:
  LodRActor();

  int CurMapActorId() const;  // its kind on the map, -1 for none
  void CurMapActorId(int id);
  std::string LodAssetName() const;  // of the most detailed model
  void LodAssetName(const std::string& name);
  bool LodAvailable() const;  // LodAdapterManager changes its level
  void LodAvailable(bool available);
  void ClearCurLodAsset();

  // The level for the present height, or for a height point.
  void UpdateLod();
  void UpdateLod(int lodResId);
  void UpdateLodLv(int level);
  void ShowDownloaded();  // if it had no model to show
  int CalLodLv() const;

  void Start() override;
  void Disable() override;
  void Destroy() override;
  bool IsResReady() const override;  // the wanted model stands
  void SetVisible(bool isVisible) override;
  engine::Vec3 GetPosition() const;  // where it stands, or will when it shows again
  engine::Quat GetRotation() const;
  void SetLocalScale(engine::Vec3 scale) override;
  void SetLayer(int layer) override;  // of all its children
  void RecoveryLayer();

  float BoundHeight = 0;
  float LodCheckHeight = 0;  // the camera counts as so much lower
  int LodCount = 1;
  client::LodChangeMode LodChangeMode = client::LodChangeMode::LodChange;
  uint64_t GlobalId = 0;  // unique among its kind; the owner gives it
  BOOST_DESCRIBE_CLASS(LodRActor, (OnlyRActor),
                       (BoundHeight, LodCheckHeight, LodCount, LodChangeMode, GlobalId), (), ())

 protected:
  bool ShowsFormer() const;  // until then
  void DropModels();         // that one, too

  Weak<engine::Transform> root_;  // above the models

 private:
  void ConfigLodElement();
  void ShowElement(int level);  // its model stands

  std::string assetName_;
  int mapActorId_ = 0;
  bool available_ = false;
  std::vector<Ref<LodElement>> elements_;    // by level
  Ref<LodElement> lastElement_;              // asked for last
  int maxLevel_ = 0;                         // with a model file
  std::map<int, LodResChangeLODLV> levels_;  // by height point
  int originLayer_ = -1, layer_ = -1;
  engine::Vec3 lastPosition_;  // while it is hidden
};

}  // namespace client
