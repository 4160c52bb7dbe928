#pragma once
#include "client/city/buildings/lcity_building.h"

namespace client {

// The building that a finger moves through its city. Its baked shadow would stay behind, so shadows
// are drawn anew meanwhile.
class BuildingDrag {
 public:
  void Begin();
  // True when the building has come to another cell.
  bool Move(const Ref<LCityBuilding>& building, int cell);
  void End();
  void OnModelChange();  // called when any building has got another model
  bool IsOf(const Ref<LCityBuilding>& building) const { return building_ == building; }

 private:
  Ref<LCityBuilding> building_;  // the dragged building, until the drag ends
  int cell_ = 0;
  bool movesShadows_ = false;
};

}  // namespace client
