/*
 * Copies into a new bullet what it needs from its launcher, its kind and its attacker, and keeps
 * count of whom it has hit. The times until a character may be hit again stand in two lists that
 * share their indices: AddDamageCD sets a time, UpdateDamageCD runs it down, and InDamageCD asks
 * for it. Destroy only sets flags, so the object stays usable until its holder drops it.
 */
#include "client/shooter/bullets/bullet_obj.h"

#include <algorithm>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/show/effect_entity.h"
#include "engine/base/log.h"
#include "engine/frame/frame_rate.h"

namespace client::Vorn::ShootingGame {

BulletObj::BulletObj(const Ref<BulletLauncher>& bulletLauncher,
                     const Ref<EffectEntity>& effectBullet)
    : effectBullet(effectBullet),
      bulletInfo(bulletLauncher->bulletInfo()),
      caster(bulletLauncher->caster),
      life(bulletInfo->life),
      penetrationTimes(bulletInfo->penetrationTimes),
      shape(bulletInfo->shape),
      bulletDamageCalculateType(bulletInfo->bulletDamageCalculateType),
      powerStorageTime(bulletLauncher->powerStorageCurrTime) {
  LUA_CONSTRUCTOR(BulletObj, bulletLauncher, effectBullet);
  // Reads as none once the attacker's life is over; the bullet then has neither weapon nor
  // properties.
  Ref<ChaState> owner = caster;
  if (!owner) return;
  propWhileCast = owner->property();
  weapon = owner->GetCurrWeaponObj(false);
  size_t stage = bulletLauncher->CurrMultistageIndex();
  if (!weapon) return;
  const std::vector<int>& shares = weapon->WeaponInfo()->damagePer;
  // With damagePer {100, 150}, stage 1 deals 150, while stage 2 logs an error and leaves damgePer
  // at 0.
  if (stage < shares.size()) {
    damgePer = static_cast<float>(shares[stage]);
  } else {
    engine::Log::error("weapon " + std::to_string(weapon->WeaponInfo()->id) +
                       " has no damagePer for stage " + std::to_string(stage));
  }
}

void BulletObj::Destroy(bool effectRetrieve) {
  LUA_METHOD(Destroy, effectRetrieve);
  isDestroy = true;
  this->effectRetrieve = effectRetrieve;
}

bool BulletObj::InDamageCD(int chaId) const {
  LUA_METHOD(InDamageCD, chaId);
  auto known = std::ranges::find(hitRecordsChaId, chaId);
  return known != hitRecordsChaId.end() && hitRecordsCD.at(known - hitRecordsChaId.begin()) > 0;
}
void BulletObj::AddDamageCD(int chaId, float cd) {
  LUA_METHOD(AddDamageCD, chaId, cd);
  auto known = std::ranges::find(hitRecordsChaId, chaId);
  if (known != hitRecordsChaId.end()) {
    float& left = hitRecordsCD.at(known - hitRecordsChaId.begin());
    // A time of -0.01 passes 0.01 on as lateness; one that is still running passes 0.
    left = cd - engine::lateness(std::max(-left, 0.0f), cd);
    return;
  }
  // Both lists must grow together, or the indices no longer match.
  hitRecordsChaId.push_back(chaId);
  hitRecordsCD.push_back(cd);
}
void BulletObj::UpdateDamageCD(float deltaTime) {
  LUA_METHOD(UpdateDamageCD, deltaTime);
  // A time that has run out is below 0 for one frame. It tells how late a hit in that frame comes,
  // which then counts for the next.
  for (float& cd : hitRecordsCD) cd = cd > 0 ? cd - deltaTime : 0;
}

}  // namespace client::Vorn::ShootingGame
