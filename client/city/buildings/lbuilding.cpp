/*
 * Gives the default answers for what can be tapped: it isn't static, and both its centres are the
 * zero point.
 */
#include "client/city/buildings/lbuilding.h"

namespace client {

bool LBuilding::IsStaticBuilding() const {
  LUA_METHOD(IsStaticBuilding);
  return false;
}

engine::Vec3 LBuilding::GetCenterWorldPosition() const {
  LUA_METHOD(GetCenterWorldPosition);
  return {};
}

engine::Vec3 LBuilding::GetDragCenterWorldPosition() const {
  LUA_METHOD(GetDragCenterWorldPosition);
  return {};
}

}  // namespace client
