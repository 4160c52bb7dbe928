#pragma once
#include "client/city/buildings/lbuilding.h"

namespace engine {
class SceneObject;
}

namespace client {

// A gate of the player's wall. A short tap on it reaches the rules like one on a building.
class staticCityBuilding : public LBuilding {
 public:
  void InitWithData(const Ref<engine::SceneObject>& collider, int64_t uniquied, int64_t CityUid,
                    int confid);
  bool OnCast(const Ref<engine::SceneObject>& castObj) const;

  bool OnTouchBegin() override;
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;
  bool IsStaticBuilding() const override;
  engine::Vec3 GetCenterWorldPosition() const override;
  engine::Vec3 GetDragCenterWorldPosition() const override;

  Weak<engine::SceneObject> curCollider;
  BOOST_DESCRIBE_CLASS(staticCityBuilding, (LBuilding), (curCollider), (), ())

 protected:
  bool WasTapped() const;  // a short touch, while the camera is low over the city

 private:
  double toouchBeginTime_ = 0;
};

}  // namespace client
