/*
 * Carries out three items as buffs that do their work in DoStart and are marked as finished at
 * once. The table entries tie each class to its key in EBuffClassType. Items 4 and 6 take their
 * strength from the paras of their configuration, while item 5 leaves the work to
 * ShootPowerManager.
 */
#include "client/shooter/content/shoot_roguelike_items.h"

#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/script/map_event_manager.h"

namespace client::Vorn::ShootingGame {

namespace {

using Classes = ClassTable<BaseBuffObj>;
const Classes::Entry<ShootRoguelikeItem4> clearance(EBuffClassType::RogueItem4);
const Classes::Entry<ShootRoguelikeItem5> magnet(EBuffClassType::RogueItem5);
const Classes::Entry<ShootRoguelikeItem6> medicine(EBuffClassType::RogueItem6);

int ParasOf(int item) { return MapEventManager::Instance()->GetItemConfig(item)->paras; }

}  // namespace

void ShootRoguelikeItem4::DoStart() {
  LUA_METHOD(DoStart);
  isFinish = true;
  Strike blast{.fixedDamage = ParasOf(4)};
  // It clears the field, also of bystanders.
  for (const auto& enemy : std::vector(CharacterManager::Instance()->enemysChars)) {
    // The fixed damage is for bosses alone, and characters of the type Other are passed over.
    switch (enemy->characterInfo.chaType) {
      case EChaType::BossEnemy: blast.Hit(enemy); break;
      case EChaType::Other: break;
      default: enemy->Kill(true, false); break;
    }
  }
}

void ShootRoguelikeItem5::DoStart() {
  LUA_METHOD(DoStart);
  isFinish = true;
  ShootPowerManager::Instance()->PickupAll();
}

void ShootRoguelikeItem6::DoStart() {
  LUA_METHOD(DoStart);
  isFinish = true;
  // The caster is both source and target, so the healing takes the path of damage.
  DamageManager::Instance()->DoDamage(caster, caster->property(), caster,
                                      ShareOf(caster, ParasOf(6)), 0, EDamageType::Skill, true);
}

}  // namespace client::Vorn::ShootingGame
