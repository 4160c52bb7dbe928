#pragma once
#include "client/core/object.h"
#include "client/render/features/render_context.h"
#include "engine/graphics/renderer.h"

namespace client {

class LCityBuilding;

// Which way a line of equal buildings runs: a row along the city's z, a column along its x.
BOOST_DEFINE_ENUM_CLASS(BuildingDirection, Row, Column)

// On which sides a road tile has neighbours of its kind. Up and down lie along the city's x.
enum class BuildingAroundType {
  None = 0,
  Up = 2,
  Down = 4,
  UpDown = 6,
  Left = 8,
  UpLeft = 10,
  DownLeft = 12,
  LeftUpDown = 14,
  Right = 16,
  UpRight = 18,
  DownRight = 20,
  RightUpDown = 22,
  LeftRight = 24,
  UpLeftRight = 26,
  DownLeftRight = 28,
  UpDownLeftRight = 30
};
BOOST_DESCRIBE_ENUM(BuildingAroundType, None, Up, Down, UpDown, Left, UpLeft, DownLeft, LeftUpDown,
                    Right, UpRight, DownRight, RightUpDown, LeftRight, UpLeftRight, DownLeftRight,
                    UpDownLeftRight)

// What a city hears from its buildings.
class CityBuildingDelegate {
 public:
  virtual ~CityBuildingDelegate() = default;
  // A drag of one building; each step brings the cell and the box that it would take.
  virtual void OnBuildingBeginDraging(int64_t uid) = 0;
  virtual void OnBuildingDraging(int64_t uid, int curIndex, engine::Box curBounds) = 0;
  virtual void OnBuildingEndDrag(int64_t uid) = 0;
  // A building has settled on a new place.
  virtual void OnPlaceReChangeHandler(int64_t uid) = 0;
  virtual void OnBuildingLoadFinish(bool bSucess) = 0;
  virtual void OnBuildingIndexChange(const Ref<LCityBuilding>& building) = 0;
  // A building stands again, or begins to move.
  virtual void OnChangeBuildingState(bool add, const Ref<LCityBuilding>& building) = 0;
  // A selected line of buildings is dragged as one.
  virtual void ClearMultiSelectState() = 0;
  virtual void OnMultiBuildingDragStart() = 0;
  virtual void OnMultiBuildingDraging(engine::Vec3 moveDelta) = 0;
  virtual void OnMultiBuildingDragEnd(const Ref<LCityBuilding>& selectbuilding) = 0;
  // A road tile may need another shape, and so may its neighbours.
  virtual void OnChangeBuildingModel(const Ref<LCityBuilding>& building) = 0;
  virtual void OnBuildingSelectState(const Ref<LCityBuilding>& building) = 0;
};

// Bakes roads and shadows into the ground of a city.
class CityBakeDelegate {
 public:
  virtual ~CityBakeDelegate() = default;
  virtual void BakeRoad() = 0;
  // Adds a road, with the place of its picture in the road texture.
  virtual void AddRoad(const Ref<engine::Renderer>& road, engine::Vec4 uv) = 0;
  virtual void RemoveRoad(const Ref<engine::Renderer>& road) = 0;
  virtual void ChangeBakeParams() = 0;
};

class ICommandBufferRenderContainer {
 public:
  virtual ~ICommandBufferRenderContainer() = default;
  virtual void RemoveCommandBufferRender(
      const Ref<Vorn::Rendering::ICommandBufferRender>& cmdRender) = 0;
  virtual void AddCommandBufferRender(
      const Ref<Vorn::Rendering::ICommandBufferRender>& cmdRender) = 0;
};

}  // namespace client
