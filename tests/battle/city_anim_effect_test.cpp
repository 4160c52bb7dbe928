// A city that fires like a single role.
#include "client/castles/city_anim_effect.h"

#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/bullets/role_anim_effect_manager.h"
#include "client/battle/soldiers/effects/role_action.h"
#include "engine/frame/frame_rate.h"
#include "engine/math/random.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

// The city stands at the origin. Army 2 has two formations of soldiers, army 3 one.
class CityAnimEffectTest : public ArmyTest {
 protected:
  CityAnimEffectTest() {
    engine::Random::restart(1);  // the city begins anywhere in its clip
    auto shot = New<BulletItem>();
    shot->bulletType = BulletType::levelBullet;
    shot->objPath = "roles/10";
    shot->scale = 1;
    shot->speed = 10;
    auto action = New<RoleAction>();
    action->bulletItem = {shot};
    SkillConfigManager::Instance()->_roleEffectConfigDic = {{7, {{AnimType::Attack, action}}}};
    Game::Instance()->RegisterModuleAndRun(bullets);
    // The replacement counts requests for a bullet and returns nothing, so no bullet flies and
    // `shots` tells how often the city fires.
    Run(R"(shots = 0
      Client.Replace(Client.RoleAnimEffectManager, "GetSkillShowItem", function() shots = shots + 1 end))");
    ready(2, {50, 0, 0});
    ready(3, {0, 0, -50});
    city->InitRoleId(7);
    city->InitObj(engine::createObject("city")->transform(), {0, 1, 0});
    city->InitEnmyUid(1, 2);
  }

  void aim(int count) {
    for (int i = 0; i < count; ++i) {
      engine.step(engine::tunedFrame);
      city->PreTick();
      city->Tick();
      city->AfterTick();
    }
  }
  // Degrees between the emitter's aim and its target.
  float off() const {
    // The target's height is dropped, so the angle compares headings along the ground.
    Vec3 target = city->GetEnmyPos();
    return engine::angle(city->GetSoldierTrans()->forward(), {target.x, 0, target.z});
  }
  // Finds the soldier whose place equals the aim exactly. It gives none if the city aims at
  // nobody, so let the city aim first.
  Ref<Soldier> target() const {
    for (int64_t uid : {2, 3}) {
      for (const Ref<RArmGroup>& group : *armies->GetRArmy(uid)->GetArmGroup()) {
        for (const Ref<Soldier>& soldier : *group->GetSoldier()) {
          if (soldier->GetPosition() == city->GetEnmyPos()) return soldier;
        }
      }
    }
    return none;
  }

  Ref<RoleAnimEffectManager> bullets = RoleAnimEffectManager::Instance();
  Ref<CityAnimEffect> city = bullets->SpwanCityEffectC();
};

TEST_F(CityAnimEffectTest, ItTurnsToASoldierOfTheEnemyArmy) {
  city->FindEnmySolider();
  float before = off();
  aim(1);
  // One tick closes 8 percent of the gap: 90 degrees would become 82.8.
  EXPECT_NEAR(off(), before * 0.92f, 0.1f);
  aim(100);
  float close = off();
  EXPECT_LT(close, 3);
  aim(10);
  // The turning has come to rest: ten more ticks change nothing.
  EXPECT_EQ(off(), close);

  city->ChangeMainEnemy(3);
  aim(100);
  // Army 3 stands at z = -50 and army 2 near z = 0, so this tells the two apart.
  EXPECT_LT(city->GetEnmyPos().z, -40);
  armies->DeleteArmAtOnce(3);
  aim(1);
  // With its army gone the city's target falls back to the zero vector.
  EXPECT_EQ(city->GetEnmyPos(), Vec3());
  city->Destroy();
  EXPECT_FALSE(city->RootIsValid());
}

TEST_F(CityAnimEffectTest, ItGoesOnFiringWhenItsTargetFalls) {
  city->PlayAnim();
  city->PlayAnim();
  // The second PlayAnim must not add a shot of its own.
  aim(1);
  EXPECT_EQ(Global<int>("shots"), 1);
  for (int fallen = 0; fallen < 3; ++fallen) {
    target()->Disable();
    aim(100);  // the army still knows soldiers who have gone
    // Set to zero after the aiming, so that only shots from the next 61 frames count.
    Run("shots = 0");
    frames(61);
    EXPECT_GE(Global<int>("shots"), 2) << fallen;  // the city fires every three seconds
  }
  city->Recieve();
  Run("shots = 0");
  // The same span held at least two shots before the city was given back.
  frames(61);
  EXPECT_EQ(Global<int>("shots"), 0);
}

}  // namespace
}  // namespace client
