#pragma once
#include <algorithm>
#include <vector>

#include "client/city/buildings/lcity_building.h"

namespace client {

// The line of equal buildings that the player has selected, to turn it and to drag it as one. The
// first of them carries the ruler around all.
class SelectedLine {
 public:
  using Building = Ref<LCityBuilding>;
  using Buildings = std::vector<Building>;

  void Select(const Buildings& row, const Buildings& column);  // selects the longer of both lines
  void Turn();    // turns the line by a quarter; then it needs a Sort
  void Sort();    // orders the buildings as they lie now
  void Settle();  // the line stays here; its next turn begins anew
  void Forget(const Building& building);
  void Clear();

  const Buildings& all() const { return all_; }
  bool Contains(const Building& building) const;
  engine::Vec2i RulerSize() const;  // size of the ruler around the line, in cells
  // Where a selected building belongs after all turns around a cell. One that doesn't stand in one
  // line with the cell belongs outside the city.
  engine::Vec3 PlaceOf(const LCityBuilding& member, int pivot) const;
  // Shape of a road tile in the turned line.
  BuildingAroundType ShapeOf(const Building& member) const;

  // Calls act(building) for each that is still selected: act may take buildings down, or end
  // the selection.
  template <class Act>
  void ForEach(Act act) const {
    for (const Building& member : Buildings(all_)) {
      if (Contains(member)) act(member);
    }
  }

  bool isValid = true;  // whether the line may stand where it is now
  bool isTurned = false, isMoved = false;

 private:
  Buildings all_;  // buildings in their order along the line
  BuildingDirection direction_ = BuildingDirection::Column;
  int quarters_ = 0;
};

}  // namespace client
