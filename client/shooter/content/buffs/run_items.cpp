// Items of a run that work at once. Each is a buff that ends in the moment in which it begins; its
// stack tells how many such items were taken together.
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/base_buff_obj.h"
#include "client/shooter/content/buff_class_type.h"
#include "client/shooter/content/class_table.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/script/map_event_manager.h"

namespace client::Vorn::ShootingGame {

namespace {

int ParasOf(int item) { return MapEventManager::Instance()->GetItemConfig(item)->paras; }

}  // namespace

// Kills everybody on the enemies' side, even neutral ones. Bosses are only hurt.
class ShootRoguelikeItem4 : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    isFinish = true;
    Strike blast{.fixedDamage = ParasOf(4) * stack};
    for (const auto& enemy : std::vector(CharacterManager::Instance()->enemysChars)) {
      switch (enemy->characterInfo.chaType) {
        case EChaType::BossEnemy: blast.Hit(enemy); break;
        case EChaType::Other: break;
        default: enemy->Kill(true, false); break;
      }
    }
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeItem4, (BaseBuffObj), (), (), ())
};
const Buffs::Entry<ShootRoguelikeItem4> clearance(EBuffClassType::RogueItem4);

// Lets all experience that lies around fly to the player.
class ShootRoguelikeItem5 : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    isFinish = true;
    ShootPowerManager::Instance()->PickupAll();
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeItem5, (BaseBuffObj), (), (), ())
};
const Buffs::Entry<ShootRoguelikeItem5> magnet(EBuffClassType::RogueItem5);

// Heals a share of the player's hit points.
class ShootRoguelikeItem6 : public BaseBuffObj {
 public:
  void DoStart() override {
    LUA_METHOD(DoStart);
    isFinish = true;
    DamageManager::Instance()->DoDamage(caster, caster->property(), caster,
                                        ShareOf(caster, ParasOf(6)) * stack, 0, EDamageType::Skill,
                                        true);
  }
  BOOST_DESCRIBE_CLASS(ShootRoguelikeItem6, (BaseBuffObj), (), (), ())
};
const Buffs::Entry<ShootRoguelikeItem6> medicine(EBuffClassType::RogueItem6);

}  // namespace client::Vorn::ShootingGame
