/*
 * Switches the shadows over while a building is dragged and back when the drag ends. The switch
 * waits for the first Move, so a drag that doesn't move leaves the shadows alone. movesShadows_
 * remembers it, which lets End come without a Move.
 */
#include "client/city/layout/building_drag.h"

#include <utility>

#include "client/city/ground/bake_city_road_render.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"

namespace client {
namespace {

Vorn::Rendering::KMixDirectionShadowParams& Shadows() {
  return *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
}

}  // namespace

void BuildingDrag::Begin() { cell_ = 0; }

bool BuildingDrag::Move(const Ref<LCityBuilding>& building, int cell) {
  if (!std::exchange(movesShadows_, true)) {
    BakeCityRoadRender::Instance()->UpdateShadow(true);
    Shadows().ConfigDynamicPassIsOff = Shadows().immediately = true;
  }
  building_ = building;
  // Stores the new cell and compares the old one: after Begin, cell 57 gives true, and 57 again
  // gives false.
  return std::exchange(cell_, cell) != cell;
}

// During a drag the shadows are drawn anew in each frame anyway.
void BuildingDrag::OnModelChange() {
  if (!movesShadows_) BakeCityRoadRender::Instance()->UpdateShadow(false);
}

void BuildingDrag::End() {
  building_ = none;
  cell_ = 0;
  if (!std::exchange(movesShadows_, false)) return;
  BakeCityRoadRender::Instance()->UpdateShadow(false);
  Shadows().ConfigDynamicPassIsOff = false;
}

}  // namespace client
