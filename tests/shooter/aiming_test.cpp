// Fingers aim the player's skills, and everything that may come between.
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/content/ushoot_skill_drag.h"
#include "client/shooter/script/map_event_show.h"
#include "engine/frame/time.h"
#include "engine/graphics/scene_look.h"
#include "engine/graphics/shader_values.h"
#include "engine/ui/canvas.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Input;
using engine::Quat;

// The values are positions in heroSkillIdList and in buttons, so the order of the ids, the buttons
// and these names must stay the same. It is a plain enum because it serves directly as an index.
enum Slot { Tower, Area, Direction, Select, Click };

// The scout with one skill of each release type, and their buttons at the lower edge.
class AimingTest : public LevelTest {
 protected:
  AimingTest() {
    AudioManager::Instance()->Start();
    // The 50 points are what the tests count down from: the tower costs 30 and each of the other
    // skills 10.
    Begin("", "",
          "power = 50, "
          "heroSkillIdList = { { 100002, 102901, 100501, 101301, 102501 } }");
    canvas->add<engine::Canvas>();
    // Each button is 100 units wide and 200 from the next, so that a finger on one can't touch its
    // neighbour.
    for (int slot = 0; slot < 5; ++slot) {
      auto object = engine::createObject("skill", canvas);
      object->transform()->makeRect();
      object->transform()->setSizeDelta({100, 100});
      object->transform()->setPosition({OnButton(slot).x, OnButton(slot).y, 0});
      object->add<engine::Graphic>();
      buttons.push_back(object->add<UShootSkillDrag>());
      buttons[slot]->SetSkillData(slot);
    }
    // A colour of the test's own, which IsSlow compares with to see whether bullet time has
    // changed the fog and put it back.
    fog = engine::sceneLook().fogColor = {0.1f, 0.2f, 0.3f, 1};
    enemy = Enemy({3, 0, 3});
    frames(3);
  }

  // Slot 0 lies at x = 300 and slot 4 at x = 1100.
  static Vec2 OnButton(int slot) { return {300.0f + 200 * slot, 80}; }
  static Vec2 OnScreen(Vec3 place) {
    Vec3 point = Level()->GetShootMainCamera()->worldToScreen(place);
    return {point.x, point.y};
  }
  void Tap(Vec2 place) {
    // Press and lift fall in different frames, so that the game sees the finger down before it is
    // gone.
    int finger = Input::press(place);
    frame();
    Input::lift(finger);
    frame();
  }
  // Drags a finger off its button towards a place, and answers the finger.
  int Drag(Slot slot, Vec3 to) {
    // The finger first rests on the button for a frame, since an aim has to begin there. It is
    // still down on return, and the caller decides how it ends.
    int finger = Input::press(OnButton(slot));
    frame();
    Input::move(finger, OnScreen(to));
    frames(2);
    return finger;
  }
  void Lift(int finger) {
    Input::lift(finger);
    frames(2);
  }

  static Ref<ShootSkillReleaseManager> Aim() { return ShootSkillReleaseManager::Instance(); }
  static Ref<ShootSkillManager> Skills() { return ShootSkillManager::Instance(); }
  static int Power() { return ShootPowerManager::Instance()->PowerPoint(); }
  // Whether the skill was used, and has its cooldown.
  static bool IsUsed(Slot slot) { return Skills()->GetActiveSkillDataByIndex(slot)->CD > 0; }
  // Previews that can be seen.
  static std::vector<std::string> Shown() {
    std::vector<std::string> names;
    // A preview that isn't needed may stay in the scene on this layer, so being there doesn't mean
    // being seen.
    int hidden = engine::Layers::number("InVisableLayer");
    for (const auto& place : engine::allComponents<engine::Transform>()) {
      const std::string& name = place->name();
      bool isPreview = name.starts_with("gfx_xadorn") || name.starts_with("shootSkillLine") ||
                       name.starts_with("shoot_selected") || name == "ShootGridMeshRoot";
      if (isPreview && place->object()->layer() != hidden) names.push_back(name);
    }
    return names;
  }
  // Bullet time has three signs: a dark scene, a changed fog and slow time. Each call also checks
  // that they agree, so an effect that is left behind fails the test wherever this is asked.
  bool IsSlow() const {
    bool isDark = engine::shaderGlobals().get<float>("_GlobalDarkness") > 0.8f;
    bool hasFog = engine::sceneLook().fogColor == fog;
    bool isSlow = engine::Time::scale() < 0.03f;
    EXPECT_EQ(isDark, isSlow);
    EXPECT_NE(hasFog, isSlow);
    return isSlow;
  }

  Ref<engine::SceneObject> canvas = engine::createObject("canvas");
  std::vector<Ref<UShootSkillDrag>> buttons;
  Ref<ChaState> enemy;
  engine::Color fog;
};

TEST_F(AimingTest, AFingerAimsAndLetsGo) {
  EXPECT_TRUE(buttons[Click]->CheckCanRelease()) << "also before anybody has touched it";
  EXPECT_FALSE(IsSlow());
  int finger = Input::press(OnButton(Direction));
  frames(2);
  EXPECT_FALSE(IsSlow());  // the finger is still on the button
  Input::move(finger, OnScreen({4, 0, 0}));
  frames(2);
  EXPECT_TRUE(IsSlow());
  EXPECT_EQ(Shown().size(), 2u);
  Lift(finger);
  EXPECT_FALSE(IsSlow());
  EXPECT_TRUE(Shown().empty());
  EXPECT_EQ(Power(), 40);
  ASSERT_EQ(Skills()->runningSkillList.size(), 1u);
  // The finger points along +x, which is a yaw of 90 degrees.
  EXPECT_NEAR(toEuler(Skills()->runningSkillList[0]->releaseRotate).y, 90, 1);

  Lift(Drag(Area, {-3, 0, 2}));
  EXPECT_EQ(Power(), 30);
  EXPECT_LT(distance(Skills()->runningSkillList.back()->releasePos, Vec3(-3, 0, 2)), 0.1f);

  Lift(Drag(Select, {-5, 0, 0}));  // nobody stands there who could be selected
  EXPECT_EQ(Power(), 30);
  // The finger is one unit away from the enemy at (3, 0, 3) and still selects it.
  Lift(Drag(Select, {3, 0, 4}));
  EXPECT_EQ(Power(), 20);
  EXPECT_EQ(Ref<ChaState>(Skills()->runningSkillList.back()->lockSkillTarget), enemy);
  // The marks that selecting puts on the characters must be gone once the skill is used.
  EXPECT_FALSE(enemy->_bSelect || enemy->_bTime || Player()->_bTime);

  // This skill needs no aim: the tap alone uses it.
  Tap(OnButton(Click));
  EXPECT_EQ(Power(), 10);
  EXPECT_TRUE(IsUsed(Click));
  EXPECT_FALSE(buttons[Click]->CheckCanRelease());
  Lift(Drag(Tower, {-4, 0, -3}));  // the tower costs more than the player has
  // The list of towers is null, not empty, as long as none has been built.
  EXPECT_FALSE(CharacterManager::Instance()->GetAllTower());
}

TEST_F(AimingTest, ATapAimsWithTheNextFinger) {
  Tap(OnButton(Area));
  EXPECT_TRUE(IsSlow());
  EXPECT_EQ(Shown().size(), 2u);
  Tap(OnButton(Area));  // a second tap ends the aiming
  EXPECT_FALSE(IsSlow());
  Tap(OnButton(Area));
  // The aim outlives the finger that began it, and the next one on the ground sets the place. 50
  // becomes 40, so the aim that was broken off cost nothing.
  Tap(OnScreen({2, 0, 2}));
  EXPECT_FALSE(IsSlow());
  EXPECT_TRUE(IsUsed(Area));
  EXPECT_EQ(Power(), 40);
}

TEST_F(AimingTest, AThumbThatLandsOnAControlLeavesTheOtherFingerItsAim) {
  Tap(OnButton(Area));
  // The thumb comes down first, on another skill's button, and stays there while the other finger
  // aims and lets go.
  int thumb = Input::press(OnButton(Tower)), finger = Input::press(OnScreen({2, 0, 2}));
  frame();
  Lift(finger);
  EXPECT_TRUE(IsUsed(Area));
  Lift(thumb);
}

TEST_F(AimingTest, ASkillThatIsAimedAnewAtOnceIsUsedOnce) {
  // As soon as bullet time ends, the rules start to aim slot 1, which is Area, again. The handler
  // first replaces itself with an empty one, or the end of the second aim would start a third.
  Run("World.events[Client.LuaEventKey.ShootBulletTime] = function(begins) if not begins then "
      "World.events[Client.LuaEventKey.ShootBulletTime] = function() end "
      "Client.Vorn.ShootingGame.ShootSkillReleaseManager.Instance:StartClickReleaseSkillById(nil, "
      "1) "
      "end end");
  Lift(Drag(Area, {2, 0, 2}));
  // The new aim must survive the clean-up of the old one, in the middle of which it was started.
  ASSERT_TRUE(Aim()->CheckSkillIsDragingByIndex(Area));
  Tap(OnScreen({2, 0, 2}));
  // The first use took 10 points; the second aim takes no more.
  EXPECT_EQ(Power(), 40);
}

TEST_F(AimingTest, WhateverEndsAnAimTakesNothing) {
  // Each entry ends an aim in its own way and gets the finger that is still down. The way out must
  // stay last, because the loop stops when the level is gone.
  const std::pair<const char*, std::function<void(int finger)>> ends[] = {
      {"back on the button",
       [&](int finger) {
         // The previews vanish as soon as the finger is back on the button, before it is lifted.
         Input::move(finger, OnButton(Area));
         frame();
         EXPECT_TRUE(Shown().empty());
         Lift(finger);
       }},
      {"another button",
       [&](int) {
         // The first tap moves the aim to the tower, the second ends that one too.
         Tap(OnButton(Tower));
         Tap(OnButton(Tower));
       }},
      {"a ban",
       [&](int finger) {
         // The ban has to stop the running aim as well as new ones by drag or tap. It is taken
         // back at the end, or the following cases couldn't aim.
         ShootSkillReleaseManager::Instance()->ControlReleaseSkill(true);
         Lift(finger);
         Lift(Drag(Area, {2, 0, 2}));
         Tap(OnButton(Area));
         EXPECT_FALSE(IsSlow());
         ShootSkillReleaseManager::Instance()->ControlReleaseSkill(false);
       }},
      {"the rules", [&](int) { Level()->ExitBulletTime(); }},
      {"an automatic battle",
       [&](int) {
         // The second call switches the automatic battle off again for the cases that follow.
         Level()->ChangeAutoBattle();
         EXPECT_FALSE(IsSlow());
         Level()->ChangeAutoBattle();
       }},
      {"defeat", [&](int) { MapEventShow::NotifyGameFail(1, 2); }},
      {"death", [&](int) { Player()->Kill(true, true); }},
      {"the way out", [&](int) { Level()->EndLevel(); }},
  };
  for (const auto& [name, end] : ends) {
    SCOPED_TRACE(name);
    int finger = Drag(Area, {2, 0, 2});
    ASSERT_TRUE(IsSlow());
    end(finger);
    frame();
    EXPECT_FALSE(IsSlow());
    EXPECT_TRUE(Shown().empty());
    // Asks without creating a new manager; after the way out there is none, and Power would have
    // nothing to read.
    if (!ShootGameManager::InstanceIfAlive()) break;
    EXPECT_EQ(Power(), 50);
    EXPECT_FALSE(IsUsed(Area));
    // Some cases leave their finger down, which would disturb the next aim.
    Input::reset();
    frames(2);
    if (Player()->IsDead) {  // the next case needs another level
      Level()->EndLevel();
      frame();
      Begin("", "",
            "power = 50, propertyIdList = {}, "
            "heroSkillIdList = { { 100002, 102901, 100501, 101301, 102501 } }");
    }
  }
}

TEST_F(AimingTest, AFingerWhoseAimTheRulesEndAtOnceAimsNoMore) {
  // The rules end bullet time from within the event that announces it, while the aim is still
  // being set up.
  Run("World.events[Client.LuaEventKey.ShootBulletTime] = function(begins) if begins then "
      "Client.Vorn.ShootingGame.ShootGameManager.Instance:ExitBulletTime() end end");
  int finger = Drag(Area, {2, 0, 4});
  // With the handler out of the way, nothing but the manager itself keeps the moving finger from
  // aiming anew.
  Run("World.events[Client.LuaEventKey.ShootBulletTime] = function() end");
  Input::move(finger, OnScreen({3, 0, 4}));
  frames(2);
  EXPECT_FALSE(Aim()->CheckSkillIsDragingByIndex(Area));
  Lift(finger);
  EXPECT_FALSE(IsUsed(Area));
}

TEST_F(AimingTest, BulletTimeWithoutAnAimEndsWithItsLevel) {
  // Starts bullet time directly, so that there is no aim whose end could restore time and look;
  // the end of the level has to do it.
  ShootSkillReleaseManager::Instance()->EnterBulletTime();
  ASSERT_TRUE(IsSlow());
  Level()->EndLevel();
  frame();
  EXPECT_FALSE(IsSlow());
}

TEST_F(AimingTest, AButtonTellsThatItIsHeld) {
  std::string told;
  buttons[Area]->AddLongPressListener([&](bool held) { told += held ? "held " : "let go "; });
  int finger = Input::press(OnButton(Area));
  // The hold is told somewhere between 5 and 15 frames after the press, and told once: the text
  // would otherwise hold the word twice.
  frames(5);
  EXPECT_EQ(told, "");
  frames(10);
  EXPECT_EQ(told, "held ");
  Lift(finger);
  EXPECT_EQ(told, "held let go ");
  EXPECT_FALSE(IsSlow());
}

TEST_F(AimingTest, AButtonTellsWhetherTheSkillOfItsSlotIsReady) {
  EXPECT_TRUE(buttons[Click]->CheckCanRelease()) << "nobody has touched it yet";
  Tap(OnButton(Click));
  EXPECT_FALSE(buttons[Click]->CheckCanRelease()) << "it cools down";
}

TEST_F(AimingTest, NewSkillsAreAimedWhileTheirModelsLoad) {
  // The second tower is added and its loading started without a frame in between, so two rounds of
  // loading may overlap.
  for (int tower : {100003, 100004}) {
    Know("Skill", tower, "{ skillType = 4, releaseType = 1, param1 = 2003 }");
    Skills()->AddActiveSkill(Player(), tower);
    Aim()->PreLoadResByType();
  }
  frames(3);
  EXPECT_TRUE(Aim()->PreLoadFinish);
  // The end of loading is told once too often.
  Run("Client.Vorn.ShootingGame.ShootSkillReleaseManager.Instance:Loaded()");
  EXPECT_TRUE(Aim()->PreLoadFinish);
}

TEST_F(AimingTest, ASlotShowsTheTowerThatItHasNow) {
  Know("RoleBaseHero", 2008, "{ chaType = 3, camp = 1, modelPath = 'models/prefabs/shoot_hero' }");
  Know("Skill", 100003, "{ skillType = 4, releaseType = 1, param1 = 2008 }");
  // Looks for objects without a parent, so a model of the same name inside another object doesn't
  // count.
  auto has = [](const char* model) {
    return std::ranges::any_of(engine::allComponents<engine::Transform>(), [&](const auto& one) {
      return one->name() == model && !one->parent();
    });
  };
  ASSERT_TRUE(has("shoot_turret(Clone)"));
  (*Skills()->activeSkillList)[Tower] = Skills()->CreateSkillObjById(Player(), 100003, false);
  // The slot now holds another tower, so the old preview has to go and the new model has to come.
  Aim()->PreLoadResByType();
  frames(3);
  EXPECT_TRUE(Aim()->PreLoadFinish);
  EXPECT_FALSE(has("shoot_turret(Clone)"));
  EXPECT_TRUE(has("shoot_hero(Clone)"));
}

// A model that is loaded only then would be missing for a picture.
TEST_F(AimingTest, ATowerStandsInTheFrameInWhichTheFingerLetsGo) {
  engine.finishAll = false;
  // Lift isn't used here because it runs two frames, and the tower must have its model after the
  // first.
  Input::lift(Drag(Tower, {3.7f, 0, 5.2f}));
  frame();
  ASSERT_TRUE(CharacterManager::Instance()->GetAllTower());
  EXPECT_TRUE((*CharacterManager::Instance()->GetAllTower())[0]->IsSetViewed);
}

TEST_F(AimingTest, TowersStandBesideEachOtherOnTheMapsGrid) {
  Lift(Drag(Tower, {3.7f, 0, 5.2f}));
  auto all = CharacterManager::Instance()->GetAllTower();
  ASSERT_TRUE(all);
  std::vector<Ref<ChaState>> towers = *all;
  ASSERT_EQ(towers.size(), 1u);
  // The place is rounded down to the grid, not to the nearest cell: 3.7 becomes 3 and 5.2 becomes
  // 5.
  EXPECT_LT(distance(towers[0]->transform->position(), Vec3(3, 0, 5)), 0.1f);
  EXPECT_EQ(Power(), 20);
  // The tower just built is the wall of these cases. Touching it is allowed and overlapping isn't:
  // moving a 2 by 2 area from x = 5 to x = 4 turns the answer around.
  const std::tuple<Vec3, int, int, bool> places[] = {
      {{5, 0, 5}, 2, 2, true},        // shares an edge with the wall
      {{4, 0, 5}, 2, 2, false},       // has a cell in common with the wall
      {{4.5f, 0, 7.5f}, 3, 3, true},  // lies above the wall
      {{39.5f, 0, 0}, 1, 1, true},   {{40, 0, 0}, 2, 1, false},  // over the ground's edge
  };
  for (const auto& [place, width, height, isFree] : places) {
    EXPECT_EQ(Aim()->CheckAreaValid(place, width, height), isFree) << place.x << ", " << place.z;
  }
}

TEST_F(AimingTest, ATowerOfTooManyCellsDoesntFreezeTheGame) {
  Ref<SkillInfo> info = Skills()->GetActiveSkillDataByIndex(Tower)->info;
  // That makes a million cells; with four corners for each, the mesh would have four million
  // vertices instead of fewer than 20,000.
  info->releaseParam1 = info->releaseParam2 = 1000;
  Drag(Tower, {3, 0, 5});
  auto grid = engine::findObject("ruler")->get<engine::MeshRenderer>();
  EXPECT_LT(grid->mesh->vertices.size(), 20'000);
}

TEST_F(AimingTest, ACircleForgetsTheSizeOfTheLastOne) {
  Ref<SkillInfo> info = Skills()->GetActiveSkillDataByIndex(Area)->info;
  info->releaseParam2 = 10;
  // With releaseParam1 at 0 the circle keeps the scale 1; at 1 it takes half of releaseParam2,
  // here 10 / 2 = 5. The third round repeats the first to show that the 5 doesn't stick.
  for (auto [isSized, radius] : {std::pair(0, 1), std::pair(1, 5), std::pair(0, 1)}) {
    info->releaseParam1 = static_cast<float>(isSized);
    int finger = Drag(Area, {0, 0, 4});
    for (const auto& one : engine::allComponents<engine::Transform>()) {
      if (one->name().starts_with("gfx_xadorn_yq_01")) {
        EXPECT_EQ(one->localScale().x, radius);
      }
    }
    // Going back to the button ends the aim without using the skill, so no cooldown or cost gets
    // in the way of the next round.
    Input::move(finger, OnButton(Area));
    frame();
    Lift(finger);
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
