// What lies on the ground of a level, and how the player gets it.
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/script/shoot_item.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Quat;
using engine::Vec3;

class PickupTest : public ScriptTest {
 protected:
  // An empty script leaves the level without events of its own, so the triggers counted below come
  // from the pickups.
  void SetUp() override { Script(""); }
  static size_t Triggers() { return Events()->allTriggerList->size(); }
  // The pickups lie at 5, 0, 0, away from the player, who gets to them only through Stand.
  static void Weapon(int event, int weapon, bool ignorePass = false) {
    Events()->CreateCollectWeaponEvent(event, weapon, {5, 0, 0}, Quat::identity, Vec3::one,
                                       ignorePass);
  }
  static void Item(int event, int item) {
    Events()->CreateCollectItemEvent(event, item, 2, {5, 0, 0}, Quat::identity, Vec3::one, false);
  }
  // Completes the prompts when the pickup is no longer offered, as the rules do.
  void Answer() {
    // The notices are taken out of the list, so a prompt is collected once however often Answer is
    // called.
    for (const Args& notice : std::exchange(notices, {})) {
      if (Ref<MapEventNode> node = notice.Get<Ref<MapEventNode>>(1)) shown.push_back(node);
    }
    // While a pickup is still offered its nodes just wait in shown. Hence the tests call this
    // twice: once beside the weapon to collect them, once after it is gone or taken to complete
    // them.
    if (Level()->GetActiveEvent() >= 0) return;
    for (const auto& node : std::exchange(shown, {})) node->isComplete = true;
  }
  std::vector<Ref<MapEventNode>> shown;
};

TEST_F(PickupTest, AWeaponIsOfferedOnTheFireButton) {
  Weapon(50, 1005);
  // A weapon that the hero can carry brings three triggers, the number by which later tests count
  // weapons on the ground.
  EXPECT_EQ(Triggers(), 3u);
  EXPECT_EQ(Shown(Show::ShowWeaponTitle).size(), 1u);
  frames(3);
  EXPECT_EQ(Level()->GetActiveEvent(), -1);
  for (int i = 0; i < 2; ++i) {  // the player comes to the weapon and goes again, twice
    // Clears what came before, so that the three notices counted below belong to this visit alone.
    notices.clear();
    Stand({5, 0, 0});
    frames(3);
    EXPECT_EQ(Level()->GetActiveEvent(), 50);
    EXPECT_EQ(notices.size(), 3u) << "click area, weapon and its sheet, once each";
    Answer();
    Stand({0, 0, 0});
    Answer();
    frames(2);
    // Nothing may be left running after a visit, or the second round would begin with the events
    // of the first.
    EXPECT_EQ(Events()->runEventDict.size(), 0u);
  }
  Stand({5, 0, 0});
  frames(2);
  Answer();
  // The weapon is taken by pressing fire; walking up to it only offers it, as the loop above has
  // shown.
  InputManager::Instance()->OnActivateAttack(0);
  frames(3);
  Answer();
  frames(3);
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1005);
  EXPECT_EQ(Level()->GetActiveEvent(), -1);
  EXPECT_EQ(Events()->runEventDict.size(), 0u);
}

TEST_F(PickupTest, TheTitleOfAWeaponIsAtItsPlaceWhileTheModelLoads) {
  Weapon(50, 1005);
  auto& views = *DynamicViewManager::Instance()->dynamicViews;
  // The newest view is the last one, which is the weapon just created.
  Ref<MapDynamicView> view = views[views.size() - 1];
  // Once the model was there, its own position could answer and the check below would prove
  // nothing about loading.
  ASSERT_FALSE(view->gameObj);
  EXPECT_EQ(Level()->GetWorldPosById(view->id), Vec3(5, 0.2f, 0));
}

TEST_F(PickupTest, ABladeIsNoWeaponOfTheHero) {
  Weapon(50, 1008);
  // One trigger fewer than for a gun. The event can still be run, but the hero keeps 1001, the
  // weapon he came with.
  EXPECT_EQ(Triggers(), 2u);
  Stand({5, 0, 0});
  EXPECT_TRUE(Events()->RunActiveMapEvent());
  frames(3);
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1001);
  EXPECT_EQ(Level()->GetActiveEvent(), -1);
}

TEST_F(PickupTest, AHealingItemWaitsForWhoIsHurt) {
  // Both items lie at the same place, so only the hero's health decides which of them runs. Item 6
  // begins as soon as he is hurt, without his stepping away and back.
  Item(50, 6);
  Item(51, 5);
  Stand({5, 0, 0});
  frames(2);
  EXPECT_FALSE(Runs(50));
  EXPECT_TRUE(Runs(51));
  Player()->ForceChangeHP(500);
  frame();
  EXPECT_TRUE(Runs(50));
}

TEST_F(PickupTest, AHeroTakesAsManyMedicinesAsHeNeeds) {
  Know("Buff", 990102, "{ buffType = 7, targetType = 3, args = { 2000, 0 } }");
  Run("function GetShootItemNatvInfo(id) "
      "return { id = id, type = 1, buffId = 990102, model = 'models/prefabs/shoot_charge' } end");
  // Three medicines lie there for the 300 that the hero lacks. Two of them fill him up to 1000,
  // and the third must stay, which is why just two events have started.
  for (int event : {50, 51, 52}) Item(event, 60);
  Stand({5, 0, 0});
  Player()->ForceChangeHP(700);
  frames(10);
  EXPECT_EQ(Player()->resource->hp, 1000);
  EXPECT_EQ(Started().size(), 2u);
}

TEST_F(PickupTest, AnItemStrengthensWhoTakesIt) {
  constexpr int self = 2;
  Know("Buff", 990101,
       "{ buffType = 1, targetType = " + std::to_string(self) + ", args = { 2, 1000 } }");
  Run("function GetShootItemNatvInfo(id) "
      "return { id = id, buffId = 990101, model = 'models/prefabs/shoot_orb' } end");
  Item(50, 60);
  Stand({5, 0, 0});
  frames(3);
  // The 1000 from the buff's args arrives in the property of the one who took the item.
  EXPECT_EQ(Player()->property()->attackPer, 1000);
}

TEST_F(PickupTest, NothingDropsWhereThePlayerHasWon) {
  Run("function GetStageIsPass() return true end");
  Weapon(50, 1005);
  Item(51, 5);
  EXPECT_EQ(Triggers(), 0u);
  // The last argument is ignorePass, which lets this weapon drop although the stage counts as
  // passed.
  Weapon(52, 1005, true);
  EXPECT_EQ(Triggers(), 3u);
}

// Whoever takes a third weapon throws the one in hand away, ahead.
TEST_F(PickupTest, AThrownWeaponLandsAhead) {
  // Without a turn he faces along z, so ahead of the origin is 0, 0, 2.
  Player()->transform->setRotation(Quat::identity);
  CharacterManager::Instance()->AddWeapon(Player(), 1002);
  frames(3);
  CharacterManager::Instance()->CollectWeapon(Player(), 1005);
  Play(1);
  ASSERT_EQ(Triggers(), 3u);
  // The first parameter of a trigger is the id of its collider, and the collider knows where the
  // weapon came down.
  auto area = DynamicColliderManager::Instance()->GetColliderById(
      (*Events()->allTriggerList)[0]->triggerParams.Get<int>(0));
  EXPECT_LT(distance(area->position, {0, 0, 2}), 0.5f);
}

TEST_F(PickupTest, AWeaponThatIsThrownAwayAtOnceLandsToo) {
  engine.finishAll = false;  // the models haven't come yet, so nobody sees the weapons
  for (int weapon : {1005, 1006}) CharacterManager::Instance()->CollectWeapon(Player(), weapon);
  Play(2);
  // Two weapons with three triggers each: neither is lost because its model was still to come.
  EXPECT_EQ(Triggers(), 6u);
}

TEST_F(PickupTest, AnUnknownWeaponIsNamedOnceAndNobodyGetsIt) {
  // Three events and the direct call below ask for the same unknown weapon, yet the log may name
  // it only once.
  for (int event : {50, 51}) Weapon(event, 1999);
  Events()->CreateColletMeleeWeaponEvent(52, 1999, {}, Quat::identity, Vec3::one, false);
  frames(3);
  EXPECT_EQ(Triggers(), 0u);
  CharacterManager::Instance()->CollectWeapon(Player(), 1999);
  EXPECT_EQ(Level()->GetWeaponidByIsCur(true), 1001);
  engine.expectError("GetWeaponNatvInfo knows no 1999");
  EXPECT_EQ(
      std::ranges::count(engine.log(), "GetWeaponNatvInfo knows no 1999", &engine::Log::Line::text),
      1);
}

TEST_F(PickupTest, AnUnknownItemIsEmptyAndTheRulesGetIt) {
  engine.expectError("GetShootItemNatvInfo knows no 99");
  // An unknown id yields a config with empty fields and not null, so callers can read it without a
  // check.
  EXPECT_EQ(Events()->GetItemConfig(99)->model, "");
  EXPECT_EQ(Events()->GetItemConfig(6)->type, 1);
  engine.expectError("since it has no path");
  Item(50, 99);
  Stand({5, 0, 0});
  frames(2);
  EXPECT_EQ(notices.size(), 1u);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
