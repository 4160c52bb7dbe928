#pragma once
#include "client/scene/lod/lod_change_action.h"
#include "client/scene/lod/lod_ractor.h"

namespace client {

// A tree, rock or building that stands on the world map. High up another model may take its place.
// Hidden ones load nothing and leave LodAdapterManager.
class MapTreeActor : public LodRActor {
 public:
  MapTreeActor();

  // Loads the model that is wanted now, while the actor is visible.
  void LoadRes();
  void LoadReplaceRes();
  void LoadNormalRes();

  // Shows the actor as the present band of camera heights shows its kind.
  void AdjustCurLod();
  void ProcessLodRet(const Ref<ActionReslut>& result);
  void ReplaceTarget(const std::string& path, int mapActorId);
  void RecoveryTarget();
  void SetRootScale(engine::Vec3 scale);
  virtual void LodUpdateVisible(bool isVisible);
  void CheckLodVisible();  // looks whether the fog hides the actor, after it has changed

  void Start() override;
  void OnResLoaded() override;
  void SetVisible(bool isVisible) override;
  void Disable() override;
  void Destroy() override;
  void SetPosition(engine::Vec3 pos, bool isLocal) override;
  void SetRotation(engine::Quat rot) override;
  void SetLocalRotation(engine::Quat rot) override;
  void SetTargetRoot(const Ref<engine::Transform>& parent) override;
  Ref<engine::Transform> GetTargetRoot() const override;
  void SetTargetName(const std::string& name) override;
  std::string GetTargetName() const override;

  std::string MapActorTypeName;
  std::string TargetName;             // model of the actor's kind
  std::string LastReplacePrefabName;  // model that takes the actor's place; "" for none
  int MapActorId = -1;
  int ReplaceMapActorId = -1;
  bool IsFogHide = false;  // the fog hides the actor
  BOOST_DESCRIBE_CLASS(MapTreeActor, (LodRActor),
                       (MapActorTypeName, TargetName, LastReplacePrefabName, MapActorId,
                        ReplaceMapActorId, IsFogHide),
                       (), ())

 protected:
  virtual void MoveShadow();  // called when the actor has moved, turned or grown

 private:
  void Load(const std::string& name, int mapActorId);

  bool lodVisible_ = true;  // whether the level of detail wants the actor to show
  bool isNewHere_ = true;   // the model that shows is of a former place
  // Size to which the actor grows only once its model has come.
  engine::Vec3 rootScale_ = engine::Vec3::one;
  Weak<engine::Transform> parent_;
};

}  // namespace client
