// Weapons in the scout's hands: reloads, switches, what lies on the ground.
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/characters/unit_bind_manager.h"
#include "engine/motion/animator.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Puts characters into short levels with chosen weapons and checks what they hold, fire, reload
// and show. A test usually describes extra weapons or attributes with Know, starts a level with
// Begin, and then acts through the input, the level, the character or a script. Frames have to
// pass before much of the outcome can be read, because firing, loading models and changing
// animators go on over several of them. The outcome is read in three places: the weapon objects
// with their ammunition, the ids that the level reports, and the models hanging at the bind points
// of the hands.
class WeaponsTest : public LevelTest {
 protected:
  static Ref<InputManager> Input() { return InputManager::Instance(); }
  static int Ammo() { return Level()->GetBulletNumByIsCur(true); }
};

TEST_F(WeaponsTest, AnEmptyWeaponIsReloaded) {
  Begin();
  Input()->OnActivateAttack(0);
  // The attack stays pressed from here to the end of the test, which is why the ammunition drops
  // again after the reload.
  Play(8);
  EXPECT_EQ(Ammo(), 0);
  EXPECT_TRUE(Player()->IsFillingBullets);
  EXPECT_EQ(Shown(Show::ShootAddBullet)[0], "1.5");
  Level()->FinishFillingBullets();
  EXPECT_EQ(Ammo(), 30);
  Level()->FinishFillingBullets();  // the end of a reload that was broken off
  Play(0.5f);
  EXPECT_LT(Ammo(), 30);
}

TEST_F(WeaponsTest, MagazinesAreAsLargeAsTheirBearerMakesThem) {
  // The values count in ten-thousandths of the base size 10: 5000 makes 10 into 15, 10000 into 20,
  // 1000 into 11, and -5000 into 5. Type 6 has no entry here and keeps its 10.
  Know("Attr", 401,
       "{ rifleAmmunitionNumberPer = 5000, snipeAmmunitionNumberPer = 10000, "
       "shotgunAmmunitionNumberPer = 1000, flamethrowerAmmunitionNumberPer = -5000 }");
  // Becomes "1102, 1103, 1104, 1105, 1106, ", in the order of sizes below. A Lua table accepts the
  // trailing comma.
  std::string weapons;
  for (int type = 2; type <= 6; ++type) {
    Know("Weapon", 1100 + type,
         "{ gunType = " + std::to_string(type) + ", ballistic = { 2 }, ammunitionNumber = 10 }");
    weapons += std::to_string(1100 + type) + ", ";
  }
  Begin("", "", "propertyIdList = { 401 }, useWeaponsIdList = { " + weapons + "}");
  const int sizes[] = {15, 20, 11, 5, 10};
  for (int i = 0; i < 5; ++i) {
    Ref<WeaponObj> weapon = Player()->_currWeaponObjList.at(i);
    EXPECT_EQ(weapon->ammo, sizes[i]) << i;
    // The size is worked out when the weapon is handed out and again when it is refilled, and both
    // must agree.
    weapon->ammo = 0;
    weapon->FillingBullets();
    EXPECT_EQ(weapon->ammo, sizes[i]) << i;
  }

  // The player reads the new size at once.
  Shown(Show::ShootBulletChange);
  // The base value is written directly, so AttrRecheck has to run before the change counts.
  Player()->_baseProp->rifleAmmunitionNumberPer = 5000;
  Player()->AttrRecheck();
  // One entry is expected, so a second report would fail here just as none would.
  EXPECT_EQ(Shown(Show::ShootBulletChange), std::vector<std::string>{"true"});
}

TEST_F(WeaponsTest, ShellsAreReloadedOneByOneUntilTheFireInterrupts) {
  Know("Weapon", 1010,
       "{ gunType = 4, ballistic = { 2 }, attackDistance = 9, damagePer = { 10000 }, "
       "ammunitionNumber = 3, ammunitionTime = 0.5, singleFilling = true }");
  Begin("", "", "useWeaponsIdList = { 1010 }");
  Ref<WeaponObj> weapon = Player()->GetCurrWeaponObj(false);
  // The frame after this lets the player notice the empty weapon and begin to reload by himself.
  weapon->ammo = 0;
  frame();
  // A finished step adds one shell. Nobody starts the next step here: the reload goes on by itself
  // after shells 1 and 2, and stops when the third fills the magazine.
  for (int shells : {1, 2, 3}) {
    EXPECT_TRUE(Player()->IsFillingBullets);
    Level()->FinishFillingBullets();
    EXPECT_EQ(weapon->ammo, shells);
  }
  EXPECT_FALSE(Player()->IsFillingBullets);
  // With 3 of 3 shells loaded, a reload must not add a fourth.
  Level()->StartFillingBullets();  // the player presses the reload button
  Level()->FinishFillingBullets();
  EXPECT_EQ(weapon->ammo, 3);
  weapon->ammo = 0;
  frame();
  Level()->FinishFillingBullets();
  // One shell is in and the reload is still going on. The shot breaks it off and spends that
  // shell, so 1 - 1 = 0 remain.
  Input()->OnActivateAttack(0);
  frames(2);
  EXPECT_FALSE(Player()->IsFillingBullets);
  EXPECT_EQ(weapon->ammo, 0);
}

TEST_F(WeaponsTest, AReloadTakesAMomentOrNeverBegins) {
  Begin("", "", "useWeaponsIdList = { 1002 }");  // a flamethrower
  Ref<WeaponInfo> info = Player()->GetCurrWeaponObj(false)->WeaponInfo();
  // 0 leaves the time as it is, 10000 takes all of it away and 12000 more than all. The time
  // returned must stay above zero even then.
  for (float shorter : {0, 10000, 12000}) {
    Player()->property()->flamethrowerFillingTimePer = shorter;
    EXPECT_GT(Player()->StartFillingBullets(), 0) << shorter;
    // Ends this reload, so that the next pass begins a new one.
    Level()->FinishFillingBullets();
  }
  // A magazine that holds nothing can't be filled, so the answer is 0 and no reload begins.
  info->ammunitionNumber = 0;
  EXPECT_EQ(Player()->StartFillingBullets(), 0);
  EXPECT_FALSE(Player()->IsFillingBullets);
}

TEST_F(WeaponsTest, ThePlayerSwitchesBetweenTwoWeapons) {
  Begin("", "", "useWeaponsIdList = { 1001, 1002 }");
  EXPECT_TRUE(Level()->SwitchWeapon());
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1002);
  EXPECT_EQ(Level()->GetWeaponidByIsCur(false), 1001);
  CharacterManager::Instance()->CollectWeapon(Player(), 1006);
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1006);
  EXPECT_TRUE(Level()->SwitchWeapon());
  // 1006 took the place of 1002, which was in use, and 1001 stayed as the other weapon.
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1001);
}

TEST_F(WeaponsTest, WhatIsPickedUpUnderTheBladeReplacesTheGun) {
  Begin();
  Input()->OnActivateLightSaberAttack(0);
  ASSERT_EQ(Player()->GetCurrWeaponObj(false)->WeaponInfo()->id, 1008);
  CharacterManager::Instance()->CollectWeapon(Player(), 1006);
  // The level already names the collected gun as current while the hand still holds the blade,
  // 1008. The two questions have different answers as long as the blade is out.
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1006);
  EXPECT_EQ(Player()->GetCurrWeaponObj(false)->WeaponInfo()->id, 1008);
}

TEST_F(WeaponsTest, NobodyDrawsTheBladeWhileALaserCharges) {
  Begin("", "", "useWeaponsIdList = { 1007 }");
  Input()->OnActivateAttack(0);
  Play(0.5f);
  ASSERT_TRUE(Player()->IsInPowerStorage());
  Input()->OnActivateLightSaberAttack(0);
  EXPECT_EQ(Player()->GetCurrWeaponObj(false)->WeaponInfo()->id, 1007);
  // Both buttons are let go, so that the blade press further down is a new one.
  Input()->OnCancelLightSaberAttack(0);
  Input()->OnCancelAttack(0);
  Play(1);
  Player()->IsSkilling(true);  // the hero is amid a skill, so he draws no blade
  Input()->OnActivateLightSaberAttack(0);
  frame();
  EXPECT_EQ(Player()->GetCurrWeaponObj(false)->WeaponInfo()->id, 1007);
  Player()->IsSkilling(false);
  // No new press is made: the one from before the skill ended still counts, and it draws the blade
  // within two frames.
  frames(2);
  EXPECT_EQ(Player()->GetCurrWeaponObj(false)->WeaponInfo()->id, 1008) << "the button is held";
}

TEST_F(WeaponsTest, TheSecondPistolIsThereOnce) {
  Begin("", "", "useWeaponsIdList = { 1009, 1002 }");
  frames(5);
  Ref<engine::SceneObject> hand = Player()->GetBindPointTRS("Gun_01")->object();
  EXPECT_THAT(hand->children(), SizeIs(1));
  // The level starts with the pistols, so the first switch goes to 1002 and empties the second
  // hand. The next one brings the pistol back, once and not twice.
  for (int pistols : {0, 1, 0, 1}) {
    Level()->SwitchWeapon();
    frames(2);
    EXPECT_THAT(hand->children(), SizeIs(pistols));
  }
}

TEST_F(WeaponsTest, AGunWhoseModelIsMissingLeavesTheHandEmpty) {
  Know("Weapon", 1010, "{ gunType = 1, ballistic = { 2 }, modelPath = 'models/prefabs/missing' }");
  engine.expectError("models/prefabs/missing");
  Begin("", "", "useWeaponsIdList = { 1001, 1010 }");
  Ref<engine::SceneObject> hand = Player()->GetBindPointTRS("Gun")->object();
  // The one model belongs to 1001. It is seen while 1001 is in use and hidden, not removed, while
  // 1010 is. The switch comes at the end of a pass, so the first pass sees 1001.
  for (bool isSeen : {true, false, true, false}) {
    frames(5);
    ASSERT_THAT(hand->children(), SizeIs(1));
    EXPECT_EQ(hand->children()[0]->active(), isSeen);
    Level()->SwitchWeapon();
  }
}

TEST_F(WeaponsTest, NobodyWearsThePistolsOfWhoWentBefore) {
  Begin();
  for (int weapon : {1009, 0, 1009, 1003}) {  // bearers with two pistols, unarmed, and with claws
    // Gives each weapon its own kind of enemy, such as 3061 + 1009 = 4070. The second 1009
    // describes the same kind again.
    int kind = 3061 + weapon;
    Know("RoleBaseEnemy", kind,
         "{ chaType = 5, modelPath = 'models/prefabs/shoot_hero', attributeId = 200, armsId = " +
             std::to_string(weapon) + " }");
    Ref<ChaState> enemy = Enemy({0, 0, 20}, kind);
    frames(5);
    for (const char* hand : {"Gun", "Gun_01"}) {
      // The comparison becomes a size: 1 in both hands for weapon 1009, and 0 for the others.
      EXPECT_THAT(enemy->GetBindPointTRS(hand)->object()->children(), SizeIs(weapon == 1009))
          << hand << weapon;
    }
    // Back in the pool, this enemy may be handed out again in the next pass, and must not bring
    // his old models along.
    CharacterManager::Instance()->PoolClose(enemy);
    frames(3);
  }
}

TEST_F(WeaponsTest, AWeaponThatComesBeforeItsBearerGoesIntoHisHand) {
  // Loading is no longer finished at once, so the test has to wait for the level to be ready, for
  // at most 300 frames.
  engine.finishAll = false;
  Ask("", "", "heroIdList = { 2001, 2002 }");
  for (int i = 0; i < 300 && News(ready).empty(); ++i) frame();
  frames(20);
  Ref<ChaState> gunner = CharacterManager::Instance()->GetAllTeamPlayer()->at(0);
  ASSERT_TRUE(gunner->GetCurrWeaponObj(false)->weaponTRS);
  EXPECT_EQ(gunner->GetCurrWeaponObj(false)->weaponTRS->parent(), gunner->GetBindPointTRS("Gun"));
}

// The rules answer as soon as they hear of it, in the middle of the call that changes the weapon.
TEST_F(WeaponsTest, TheRulesMayAnswerTheNewsOfAWeaponAtOnce) {
  // Four changes times five answers make 20 cases, each in a level of its own.
  const char* changes[] = {"hero._baseProp.rifleAmmunitionNumberPer = 5000 hero:AttrRecheck()",
                           "hero:SwitchWeapon(1, true)", "level:SwitchWeapon()",
                           "hero:PassiveFillingBullets()"};
  const char* answers[] = {"hero:AddWeapon(all:GetWeaponConfigById(1005), sheet)",
                           "hero:CollectWeapon(all:GetWeaponConfigById(1002), sheet)",
                           "hero:SwitchWeapon(0, true)", "hero:ForceChangeHP(0)",
                           "level:EndLevel()"};
  for (const std::string change : changes) {
    for (const std::string answer : answers) {
      SCOPED_TRACE(change + ", then " + answer);
      Begin("", "", "useWeaponsIdList = { 1001, 1003 }");
      frames(5);
      Player()->GetCurrWeaponObj(false)->ammo = 1;
      // The flag lets only the first news be answered. Otherwise an answer that changes the weapon
      // could call itself again without end.
      Run("heard = false local all = Client.Vorn.ShootingGame.CharacterManager.Instance "
          "local level = Client.Vorn.ShootingGame.ShootGameManager.Instance "
          "local hero, sheet = level:GetPlayer(), all:GetPropertyConfigById(400) "
          "OnNews = function() if heard then return end heard = true " +
          answer + " end " + change + " OnNews = nil");
      EXPECT_TRUE(Global<bool>("heard"));
      frames(10);
      Ref<ChaState> hero = Player();
      // Some answers kill the hero or end the level, and then there may be no hero left to look
      // at.
      if (!hero) continue;
      for (const auto& model : hero->GetBindPointTRS("Gun")->object()->children())
        EXPECT_EQ(model->active(), model->transform() == hero->GetCurrWeaponObj(false)->weaponTRS);
      Level()->EndLevel();
      frame();
    }
  }
}

TEST_F(WeaponsTest, TheLastShotFliesThoughTheRulesPutItsWeaponAway) {
  Begin("", "", "useWeaponsIdList = { 1001, 1005 }");
  frames(5);
  Player()->GetCurrWeaponObj(false)->ammo = 1;
  Run("OnNews = function(_, key) "
      "local level = Client.Vorn.ShootingGame.ShootGameManager.Instance "
      "if key == 2 and level:GetBulletNumByIsCur(true) == 0 then level:SwitchWeapon() end end");
  Input()->OnActivateAttack(0);
  // Stops as soon as the rules have switched, so that the bullet is counted while it is still in
  // flight.
  for (int i = 0; i < 10 && Level()->GetWeaponidByIsCur(true) == 1001; ++i) frame();
  EXPECT_THAT(*BulletManager::Instance()->GetAllBulletObj(), SizeIs(1));
}

TEST_F(WeaponsTest, AMateShowsTheWeaponThatHeHasNow) {
  Begin("", "", "heroIdList = { 2001, 2002 }");
  frames(5);
  Ref<ChaState> gunner = CharacterManager::Instance()->GetAllTeamPlayer()->at(0);
  // A mate may get a weapon back that he had before, or claws, which nobody sees.
  for (int id : {1008, 1001, 1003, 1008}) {
    CharacterManager::Instance()->CollectWeapon(gunner, id);
    frames(5);
    Ref<WeaponObj> held = gunner->GetCurrWeaponObj(false);
    for (const auto& model : gunner->GetBindPointTRS("Gun")->object()->children()) {
      // If the held weapon has no model, none matches, and all that hang in the hand must be
      // hidden.
      EXPECT_EQ(model->active(), model->transform() == held->weaponTRS) << id << model->name();
    }
  }
}

TEST_F(WeaponsTest, AWeaponLooksAsItsBearerDoes) {
  Begin("", "", "useWeaponsIdList = { 1009, 1001 }");  // a pair of pistols, and a rifle
  frames(5);
  for (bool isBright : {true, false}) {
    Player()->ChangeTimeEffect(isBright);
    auto renderers = Player()->transform->object()->allInChildren<engine::Renderer>();
    EXPECT_THAT(renderers, SizeIs(9));  // seven parts of the hero, and one in each hand
    for (const auto& renderer : renderers) {
      engine::PropertyBlock block;
      renderer->getBlock(block);
      // The value is the reverse of the argument: bright gives 0, dark gives 1.
      EXPECT_EQ(block.get<float>("_GlobalDarknessEnabled"), isBright ? 0 : 1);
    }
  }
}

TEST_F(WeaponsTest, AMateFightsWithTheWeaponThatHeHasNow) {
  Begin("", "", "heroIdList = { 2001, 2002 }");
  // These rows may come after Begin, since the weapon is first asked for in CollectWeapon.
  Know("Attr", 1101, "{ attackLower = 500 }");
  Know("Weapon", 1101,
       "{ gunType = 8, ballistic = { 5 }, attributeId = 1101, attackDistance = 10, damagePer = { 1 "
       "}, "
       "canMoveInAttack = true }");
  Ref<ChaState> gunner = CharacterManager::Instance()->GetAllTeamPlayer()->at(0);
  Ref<ChaState> enemy = Enemy(gunner->transform->position() + Vec3{0, 0, 6});
  // The enemy has to outlast both weapons, or the gunner would have no target after the change.
  enemy->immuneTime(100);
  Play(1);
  ASSERT_TRUE(gunner->IsAttacking());
  int attack = gunner->property()->attackLower;
  CharacterManager::Instance()->CollectWeapon(gunner, 1101);
  // No frame passes in between: the 500 of the new weapon counts as soon as it is collected.
  EXPECT_EQ(gunner->property()->attackLower, attack + 500);
  Play(0.5f);
  ASSERT_TRUE(gunner->IsAttacking());
  // The launcher must fire ballistic 5 of the new weapon, although the attack began with the old
  // one.
  EXPECT_EQ(gunner->_bulletLauncherList[0]->bulletInfo()->id, 5);
}
TEST_F(WeaponsTest, ABearerMovesAsHisLatestWeaponWants) {
  Begin("", "", "useWeaponsIdList = { 1001 }");
  frames(5);
  int answers = 0;
  Delegate<void()> answered = [&] { ++answers; };
  Player()->SwitchAnimControll("models/anim/SHOOT_BLADE", answered);
  // This animator is loaded already.
  Player()->SwitchAnimControll("models/anim/shoot_rifle", answered);
  // The rifle's animator answers within the call, while the blade's is still loading.
  EXPECT_EQ(answers, 1);
  auto worn = Player()->_animator->controller();
  frames(5);
  // The blade's animator arrives late. Its caller is still answered, but the controller of the
  // later request stays.
  EXPECT_EQ(answers, 2);
  EXPECT_EQ(Player()->_animator->controller(), worn);
  EXPECT_FALSE(Player()->IsSwitchingWeapons);
}

TEST_F(WeaponsTest, ANewWeaponsAnimatorKnowsHowItsBearerFares) {
  Begin("", "", "useWeaponsIdList = { 1001 }");
  frames(5);
  Ref<engine::Animator> animator = Player()->_animator;
  auto value = [&](const char* name) { return animator->getFloat(engine::Animator::hash(name)); };
  Player()->PlaySkillAnim(3);
  Player()->SwitchAnimControll("models/anim/shoot_hero", {});
  frames(5);
  // The new controller must take over the skill that was already playing.
  EXPECT_EQ(value("Skill"), 3);
  Player()->Kill(true, true);
  Player()->_unitAnim->SetSkill(3);
  // Pins the value before the change, so that the same 1 afterwards shows that the late animator
  // left it alone.
  ASSERT_EQ(value("FireSpeed"), 1);
  auto before = animator->controller();
  // The animator comes too late, since its bearer is dead.
  Player()->SwitchAnimControll("models/anim/shoot_blade", {});
  frames(5);
  // The controller is replaced even on a dead bearer, and the values below have to survive that.
  EXPECT_NE(animator->controller(), before);
  EXPECT_EQ(value("FireSpeed"), 1);
  EXPECT_EQ(value("IsDead"), 1);
  EXPECT_EQ(value("Skill"), 3);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
