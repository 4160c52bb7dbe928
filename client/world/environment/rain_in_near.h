#pragma once
#include <deque>
#include <vector>

#include "client/assets/held_asset.h"
#include "client/scene/view_port.h"
#include "client/world/environment/rain_manager.h"

namespace client {

// Covers the land in view with squares of rain, a little beyond its edges.
class RainInNear : public RainManager::RainState {
 public:
  class RainUnit : public Object {
   public:
    engine::Vec3 center;
    Weak<engine::SceneObject> effect;
    BOOST_DESCRIBE_CLASS(RainUnit, (Object), (center, effect), (), ())
  };

  RainInNear();
  void Made() override;

  void Enter(const Ref<RainManager>& rain) override;
  void Exit(const Ref<RainManager>& rain) override;
  void Tick(const Ref<RainManager>& rain, float deltaTime) override;
  void OnDistroy() override;

  // Takes back the squares of rain outside the present view.
  void Remove();
  ViewPort LastViewPort;  // view for which the squares lie
  BOOST_DESCRIBE_CLASS(RainInNear, (RainManager::RainState), (LastViewPort), (), ())

 private:
  void OnLoadFinished(const Ref<engine::SceneObject>& effect);
  void CreateCachedPool();
  void __AfterEnter();
  void UpdateVisibleBounds(float deltaTime);
  void Calc_ViewPort();
  void Fill();
  void ReFill();
  Ref<RainUnit> NewUnit();
  void Create(engine::Vec3 place);
  void DeleteRainUnit(const Ref<RainUnit>& unit);
  void DeleteAll();

  HeldAsset model_;
  Weak<engine::SceneObject> root_;
  Weak<engine::SceneObject> rainEffect_;  // square of rain that the others copy
  bool isEntered_ = false;
  std::vector<Ref<RainUnit>> rainUnits_;    // squares that are laid out
  std::deque<Ref<RainUnit>> rainUnitPool_;  // idle squares
  ViewPort curViewPort_;
};

}  // namespace client
