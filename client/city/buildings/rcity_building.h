#pragma once
#include "client/city/buildings/lcity_building.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/scene/ractor.h"
#include "client/ui/panels/tweens/transform_tweens.h"
#include "engine/base/describe.h"
#include "engine/scene/physics.h"

namespace client {

// Hears when a main building gets another model.
class FightBulding {
 public:
  virtual ~FightBulding() = default;
  virtual void ChangeMainBuilding() = 0;
};

// Shows a building of a city: its model with what the finger hits, the ruler below a selected
// one, and the model of a main building that the world sees from afar. It waits in a pool
// together with its model.
class RCityBuilding : public RActor {
 public:
  DEFINE_NESTED_ENUM(BuildingModelState, None, INCITY_HD, WORLD_LOD)

  // Makes the building's object: at first, and again when the last one has gone.
  void CreateCityNode(const Ref<engine::Template>& node);
  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;
  // The message is a GameDefine::CityBuildingMsg.
  void OnReceiveMsg(int message, const Args& ps) override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;
  void WorldTransformScaleChange(float scale) override;

  int modelId() const;
  bool isBuildingCanCast() const;
  Ref<RBuildingView> GetCurrBuild() const;  // the model that shows
  void ResignChangeBuildBack(const Ref<FightBulding>& fight);

  // Models of the building
  void OnShowBuilding(bool bShow);
  void OnCityWorldChange(bool inCity);
  void PreLoadHDBuilding();
  void PlacePos();
  void UpdateBuildSize(engine::Vec2i size);
  engine::Vec3 GetBuildingPos() const;

  // Ruler and marks while the building is edited (rcity_building_ruler.cpp)
  void AsyncBuildingState();
  void UpdateBuildingState();
  void MoveCommonRuler(float xWidth, float yWidth, engine::Box bounds);
  void SetMultiCommonRuler(bool set, engine::Vec2i size);
  void SetRotateMultiCommonRuler(bool set, engine::Vec2i size);
  void SetMultiRotate();
  Ref<TweenLocalPosition> createBuildingTweenLocalPosition();
  bool TakeRuler();  // borrows the ruler; false when the building needs none
  void SetGridStencilVisible(bool visible);
  void CreateGridStencil();

  static constexpr engine::Color greenRulerColor{0, 1, 0, 0.6f}, redRulerColor{1, 0, 0, 0.6f};
  Ref<RBuildingView> defaultHDBuilding;
  Ref<RBuildingView> worldLodBuilding;  // a main building's model for the world, once it was needed
  BOOST_DESCRIBE_CLASS(RCityBuilding, (RActor),
                       (greenRulerColor, redRulerColor, defaultHDBuilding, worldLodBuilding), (),
                       ())

 private:
  bool HasWorldModel() const;
  void ReadModelState();
  void ShowView();
  void OnLoaded();
  void EditAgain();
  bool CanBeEdited() const;
  template <class Call>
  void ForViews(Call call);
  void React(GameDefine::CityBuildingMsg message, const Args& ps);
  void ReactInViews(GameDefine::CityBuildingMsg message, const Args& ps);
  void ChangeModel(int before);

  engine::Box RulerBounds() const;
  void NeedRuler();
  Ref<engine::MeshRenderer> Ruler() const;
  void ShowRuler();
  void LookEdited(bool isPlacing);
  void ColorRuler(bool valid);
  void ReturnRuler();
  void PlaceGridStencil();
  void EndBobbing();

  Ref<LCityBuilding> building_;  // the building that shows, while the actor is enabled
  Weak<engine::Transform> modelTrans_;
  Weak<engine::BoxCollider> rootCollider_;
  BuildingModelState modelViewState_ = BuildingModelState::None;
  Weak<FightBulding> buildFight_;

  bool isLifted_ = false;  // the player looks for a place for the building, or its line has turned
  Weak<engine::MeshRenderer> ruler_;  // the shared ruler, while it is borrowed
  bool multiSelectShow_ = false;      // the ruler lies around a selected line, of the size below
  engine::Vec2i multiSelectSize_;
  Weak<TweenLocalPosition> bobbing_;
  Weak<engine::SceneObject> gridStencil_;
  bool showsStencil_ = false;  // marks the covered cells while the building can be edited
  HeldAsset stencilLook_;
};

template <class Call>
void RCityBuilding::ForViews(Call call) {
  call(*defaultHDBuilding);
  if (worldLodBuilding) call(*worldLodBuilding);
}

}  // namespace client
