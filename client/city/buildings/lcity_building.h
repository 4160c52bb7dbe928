#pragma once
#include "client/city/buildings/lbuilding.h"
#include "client/city/layout/city_delegates.h"
#include "client/core/game_define.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(BuildingState, Normal, Selected, Placing)

// A building that the player may drag over the city's grid. It knows its place, and reports all
// that happens to it to its city and to the rules; a render actor shows it. Positions are those of
// its lowest corner in the city.
class LCityBuilding : public LBuilding {
 public:
  LCityBuilding() = default;

  // While the player moves it, a building only looks moved. Back in the state Normal it takes its
  // new place, or returns to the old one if the new isn't free.
  BuildingState buildingState() const;
  void buildingState(BuildingState state);
  int buildingIndex() const;
  void buildingIndex(int index);
  bool PlaceVaild() const;
  void PlaceVaild(bool valid);

  engine::Vec3 GetCurPosition() const;
  engine::Vec3 GetCenterWorldPosition() const override;
  engine::Vec3 DragedTo() const;  // the building's first corner in the city, also under a finger
  engine::Vec3 GetCurDragPosition() const;
  engine::Vec3 GetDragCenterWorldPosition() const override;
  engine::Vec3 GetMoveCurPosition() const;
  int GetCurPlaceIndexByPos() const;
  bool IsStaticBuilding() const override;

  void ChangeBuildingIndex(int index, bool changePos);
  void UpdateOrResetPos(bool change);  // moves the building to the dragged place, or back
  void UpdateBounds();
  void ChangeRotateBuildingIndex(engine::Vec3 pos);
  // Compares by the priority of the models.
  int16_t CompareTo(const Ref<LCityBuilding>& other) const;
  std::string ToString() const override;

  // The building's models: a simple one for far away, and one in high detail.
  void AddModelLoadListener(const Delegate<void(bool isHD, bool success)>& callback);
  void SetModelLoadFinish(bool bHD, bool bSucess);
  bool IsModelLoaded() const;  // whether a model has loaded, or has failed to
  void SetMainBuilding();
  void ChangeUid(int64_t uid);
  void ShowBuilding(bool state, bool update);
  void SetBoxColliderVisible(bool visible);
  void PlayBuildingEffect(const std::string& effectPath, engine::Vec3 scale);
  void PlayBuildingEffectInRD(const std::string& effectPath, engine::Vec3 scale);
  void StopBuildingEffect(const std::string& effectPath);
  void PlayBuildSkillAction(int skillIndex, const Delegate<void()>& finishCb);
  void GuidePlayBuildSkillAction(bool lodmodel, int skillIndex, const Delegate<void()>& finishCb);
  void ChangeBuildingRenderQueue(bool addFlag);
  void BuildingLevelUP(int confId, int modelid);
  void ChangeBuildingModel(int modelid);
  void ChangeRoadModelPlace(int type);
  void SetBuildingLight(bool visible, float delayTime);
  void SetBuildingScale(float scale);
  void SetBuildingRotate(float rorateY);
  void SetBuildSpace(engine::Vec2i space);
  void SetBuildingHideShadow(bool hideCast);
  void BeginBuildingUpDate(const std::string& srcShaderName, const std::string& shaderName,
                           float leftTime, float totalTime, bool needShowProcess);
  void BeginBuildingDowngrade(const std::string& srcShaderName, const std::string& shaderName,
                              float leftTime, float totalTime, bool needShowProcess);
  void BeginBuildingUptColor(engine::Color color);
  void ResetBuildingUpdate();
  void ResetBuildingUptColor();
  void SetBuildStaging(bool isShow, const std::string& path, float scale, bool isShowAnim,
                       int skillIndex);
  void SetBuildingTransVisiable(const std::string& name, bool visiable);
  void SetOrResetMultiCommonRuler(bool set, engine::Vec2i size);
  void SetRotateMultiCommonRuler(bool set, engine::Vec2i size);
  void SetMultiRotate();
  void ClearMultiSelectState();
  void OnBuildingHit(bool bHit, float hitLifeTime, bool closeEmssion);
  void preLoadHDMainBuilding();
  void SetBuildingShaderValue(const std::string& name, int value);

  // Touches and drags of the building
  bool OnTouchBegin() override;
  bool OnTouchDrag(float deltaTime) override;
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;
  void OnMultiDragStart();
  engine::Vec3 OnMultiDraging(engine::Vec3 movingDelta);
  void OnMultiDragEnd();
  engine::Vec3 ConvertScreenPositionToCityPosition(engine::Vec2 screenPosition) const;

  void Enable() override;
  void Disable() override;

  Delegate<void()> OnPlaceStateHandler;  // tells the render actor that the state has changed
  Delegate<void(bool shown)> OnShowStateHandler;  // tells the render actor whether to show
  Delegate<void(bool isHD, bool success)> OnModelLoadResult;
  Weak<engine::Transform> worldCityTrans;
  bool isMainBuilding = false;
  int modelId = 0;
  engine::Vec2i buildingSize;
  bool formatGrid = false;  // the building is dragged from cell to cell
  // The building has a place; false while the player first looks for one.
  bool isPlaceFinish = false;
  bool isMySelf = false;
  bool isShowing = false;
  bool isCityDeleted = false;
  bool autoPlace = false;  // a road tile, which takes the shape that fits its neighbours
  int lastBuildIndex = 0;
  bool multiSelected = false;
  int roadAroundType = 0;
  bool bOnlyHD = false;
  engine::Vec3 buildingLocalPos;
  engine::Box BuildingBounds;  // box around the cells that the building covers, in the city
  Weak<CityBuildingDelegate> cityBuilderDelegate;
  Weak<CityBakeDelegate> cityBakeDelegate;
  BOOST_DESCRIBE_CLASS(LCityBuilding, (LBuilding),
                       (OnPlaceStateHandler, OnShowStateHandler, OnModelLoadResult, worldCityTrans,
                        isMainBuilding, modelId, buildingSize, formatGrid, isPlaceFinish, isMySelf,
                        isShowing, isCityDeleted, autoPlace, lastBuildIndex, multiSelected,
                        roadAroundType, bOnlyHD, buildingLocalPos, BuildingBounds,
                        cityBuilderDelegate, cityBakeDelegate),
                       (), ())

 private:
  void Settle();
  engine::Vec3 DragTo(engine::Vec3 finger, engine::Vec3 way);
  void Send(GameDefine::CityBuildingMsg message, const Args& values = {});
  void ShowModel(GameDefine::CityBuildingMsg message, int modelid);

  BuildingState state_ = BuildingState::Normal;
  int index_ = 0;
  bool placeVaild_ = true;
  bool isNew_ = false;  // nobody has heard yet that the building stands
  bool lodLoaded_ = false, hdLoaded_ = false;

  // The building's present drag
  bool draging_ = false;
  engine::Vec3 touchBeginPos_, touchCurPos_;
  engine::Vec2 touchBeginScreen_;  // place on the screen where the finger came down, for the rules
  double touchStartTime_ = 0;
};

}  // namespace client
