#pragma once
#include <algorithm>
#include <vector>

#include "client/city/buildings/lcity_building.h"

namespace client {

// The line of equal buildings that the player has selected, to turn it and to drag it as one. The first of
// them carries the ruler around all.
class SelectedLine {
 public:
  using Building = Ref<LCityBuilding>;
  using Buildings = std::vector<Building>;

  void Select(const Buildings& row, const Buildings& column);  // the longer one
  void Turn();                                                 // by a quarter; then Sort them
  void Sort();                                                 // as they lie now
  void Settle();                                               // here: the next turn begins anew
  void Forget(const Building& building);
  void Clear();

  const Buildings& all() const { return all_; }
  bool Contains(const Building& building) const;
  engine::Vec2i RulerSize() const;  // in cells
  // Where the selected tile belongs after all turns around a cell. Outside, for one that doesn't stand in
  // one line with it.
  engine::Vec3 PlaceOf(const LCityBuilding& member, int pivot) const;
  BuildingAroundType ShapeOf(const Building& member) const;  // of a road tile

  // What hears of it may take buildings down, or end the selection.
  template <class Act>
  void ForEach(Act act) const {
    for (const Building& member : Buildings(all_)) {
      if (Contains(member)) act(member);
    }
  }

  bool isValid = true;  // where it is now, it may stand
  bool isTurned = false, isMoved = false;

 private:
  Buildings all_;  // in their order along the line
  BuildingDirection direction_ = BuildingDirection::Column;
  int quarters_ = 0;
};

}  // namespace client
