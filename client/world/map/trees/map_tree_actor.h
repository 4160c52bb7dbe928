#pragma once
#include "client/scene/lod/lod_change_action.h"
#include "client/scene/lod/lod_ractor.h"

namespace client {

// A tree, rock or building that stands on the world map. High up another model may take its place.
// Hidden ones load nothing and leave LodAdapterManager.
class MapTreeActor : public LodRActor {
 public:
  MapTreeActor();

  // Loads the model that is wanted now, while it is visible.
  void LoadRes();
  void LoadReplaceRes();
  void LoadNormalRes();

  // How the present band shows its kind.
  void AdjustCurLod();
  void ProcessLodRet(const Ref<ActionReslut>& result);
  void ReplaceTarget(const std::string& path, int mapActorId);
  void RecoveryTarget();
  void SetRootScale(engine::Vec3 scale);
  virtual void LodUpdateVisible(bool isVisible);
  void CheckLodVisible();  // again, after the fog has changed

  void Start() override;
  void OnResLoaded() override;
  void SetVisible(bool isVisible) override;
  void Disable() override;
  void Destroy() override;
  void SetPosition(engine::Vec3 pos, bool isLocal) override;
  void SetRotation(engine::Quat rot) override;
  void SetTargetRoot(const Ref<engine::Transform>& parent) override;
  Ref<engine::Transform> GetTargetRoot() const override;
  void SetTargetName(const std::string& name) override;
  std::string GetTargetName() const override;

  std::string MapActorTypeName;
  std::string TargetName;             // the model of its kind
  std::string LastReplacePrefabName;  // the one that takes its place; "" for none
  int MapActorId = -1;
  int ReplaceMapActorId = -1;
  bool IsFogHide = false;  // it stays hidden
  BOOST_DESCRIBE_CLASS(MapTreeActor, (LodRActor),
                       (MapActorTypeName, TargetName, LastReplacePrefabName, MapActorId,
                        ReplaceMapActorId, IsFogHide),
                       (), ())

 protected:
  virtual void MoveShadow();  // it stands elsewhere, or otherwise

 private:
  void Load(const std::string& name, int mapActorId);

  bool lodVisible_ = true;                      // as the level of detail asked last
  bool isNewHere_ = true;                       // what shows is of its former place
  engine::Vec3 rootScale_ = engine::Vec3::one;  // to which it grows only once its model has come
  Weak<engine::Transform> parent_;
};

}  // namespace client
