/*
 * Shows an effect in place instead of flying it. ResetData begins one from an item, ResetSimpData
 * begins a hit effect from a bare place and path. Both settle isWorldPos, which decides whether
 * each tick aligns the effect with the shooter again and whether it may be given back early.
 */
#include "client/battle/soldiers/bullets/role_effect_show_item.h"

namespace client {

RoleEffectShowItem::RoleEffectShowItem() : RoleEffectBase(BulletType::showEffect) {
  LUA_CONSTRUCTOR(RoleEffectShowItem);
}

void RoleEffectShowItem::ResetData(const Ref<RoleAnimEffect>& effect, const Ref<BulletItem>& item,
                                   float speed, float time) {
  LUA_METHOD(ResetData, effect, item, speed, time);
  isWorldPos = item->otherParm.otherParm1 > 1;
  RoleEffectBase::ResetData(effect, item, speed, time);
}

void RoleEffectShowItem::ResetSimpData(float time, const std::string& path, engine::Vec3 place,
                                       engine::Vec3 degrees, float scale) {
  LUA_METHOD(ResetSimpData, time, path, place, degrees, scale);
  isWorldPos = true;
  // A reused effect may still hold the item of its last use.
  bulletItem_ = none;
  transAgent->position(place);
  transAgent->eulerAngles(degrees);
  transAgent->localScale(engine::Vec3::one * scale);
  // The clock and the start are both 0, so `time` is itself the end.
  Begin(path, 0, time, 0);
}

void RoleEffectShowItem::TickUpdate() {
  LUA_METHOD(TickUpdate);
  if (!isWorldPos) CaculateTransData();
}

bool RoleEffectShowItem::IsCanReveiveIm() const {
  LUA_METHOD(IsCanReveiveIm);
  return isWorldPos || RoleEffectBase::IsCanReveiveIm();
}

void RoleEffectShowItem::Receive() {
  LUA_METHOD(Receive);
  RoleEffectBase::Receive();
  isWorldPos = false;
}

}  // namespace client
