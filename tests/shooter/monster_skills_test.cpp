// What the skills of monsters do, moment by moment. The boss stands at 0, 2, a minion at 3, 5.
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/scene/navigation.h"
#include "tests/shooter/stage_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// A case is a call on the stage, the seconds to play and the story expected from it. The text
// fixes the moment, the order within a moment and the amounts together, so a change to a skill's
// timing shows up here even when the damage stays the same. Health starts at 1000, and the number
// after each hit is what remains: four hits by 7 in the first case leave 972. Places are x and z
// on the ground. What a skill lends, such as 5301 or a changed moveSpeedPer, should be seen to go
// again where the case lasts long enough.
TEST_F(StageTest, Monsters) {
  // Two cases to check the arithmetic by. In 910101 the hero takes two strikes of 30 from the
  // pools and then six of 6, so 1000 - 60 - 36 leaves 904, and his speed returns to 0 once 9401
  // and 9501 are gone. In 910201 twelve marks are followed by twelve hits about a second later:
  // the mark at 2.05 strikes at 3.10, the last one at 13.00 strikes at 14.00. Marks at -3,0 strike
  // the mate, five times down to 850, the others the hero, seven times down to 790.
  Check("{ { 0, 2 }, { 3, 5 } }, true",
        {
            {"Decide(enemies[1], 900101, hero)", 3, R"(
0.00 boss moves 2
0.30 hero has 5201
0.80 nobody hits hero by 7, hero has 993 left
1.00 boss is done
1.30 nobody hits hero by 7, hero has 986 left
1.85 nobody hits hero by 7, hero has 979 left
2.35 nobody hits hero by 7, hero loses 5201, hero has 972 left)"},
            {"Decide(enemies[1], 900301, hero)", 2, R"(
0.00 boss moves 2
1.00 sound monster8004_attack, blow_up at 0,0, boss hits hero by 30, hero has 970 left, boss has 0 left, boss falls)"},
            {"Decide(enemies[1], 910101, hero)", 9, R"(
0.00 boss moves 2
0.90 muzzle at 0,2
0.95 sound boss1003_skill01_1, mark at 0,0, bomb at -0.3,1.2
1.05 mark at 0,-1
1.15 mark at -3,0, boss is done
1.70 sound boss1003_skill01_2, pool at 0,0, boss hits hero by 30, hero has 9401, hero has 9501, hero has 970 left, moveSpeedPer -2000
1.80 pool at 0,-1, boss hits hero by 30, hero has 940 left
1.90 pool at -3,0, boss hits mate by 30, mate has 9401, mate has 9501, mate has 970 left
2.70 nobody hits hero by 6, hero has 934 left
2.90 nobody hits mate by 6, mate has 964 left
3.75 nobody hits hero by 6, hero has 928 left
3.95 nobody hits mate by 6, mate has 958 left
4.75 nobody hits hero by 6, hero has 922 left
4.95 nobody hits mate by 6, mate has 952 left
5.75 nobody hits hero by 6, hero has 916 left
5.95 nobody hits mate by 6, mate has 946 left
6.70 nobody hits hero by 6, hero has 910 left
6.90 nobody hits mate by 6, mate has 940 left
7.70 nobody hits hero by 6, hero has 904 left
7.75 hero loses 9401, hero loses 9501, moveSpeedPer 0
7.85 mate loses 9401, mate loses 9501)"},
            {"Decide(enemies[1], 910201, hero)", 16, R"(
0.00 boss moves 1
0.05 strong at 0,2, boss has 5301
1.00 boss moves 2, sound boss1001_skill01, muzzle at 0,2
2.05 sound boss1001_skill02, mark at 0,-1
3.05 sound boss1001_skill02, mark at -3,0
3.10 boss hits hero by 30, hero has 970 left
4.05 sound boss1001_skill02, mark at -3,0
4.10 boss hits mate by 30, mate has 970 left
5.00 sound boss1001_skill02, mark at 0,-1
5.05 boss hits mate by 30, mate has 940 left, boss loses 5301
6.00 sound boss1001_skill02, mark at 0,-1, boss hits hero by 30, hero has 940 left
7.00 sound boss1001_skill02, mark at -3,0, boss hits hero by 30, hero has 910 left
8.00 sound boss1001_skill02, mark at -3,0, boss hits mate by 30, mate has 910 left
9.00 sound boss1001_skill02, mark at 0,-1, boss hits mate by 30, mate has 880 left
10.00 sound boss1001_skill02, mark at 0,0, boss hits hero by 30, hero has 880 left
11.00 sound boss1001_skill02, mark at -3,0, boss hits hero by 30, hero has 850 left
12.00 sound boss1001_skill02, mark at 0,-1, boss hits mate by 30, mate has 850 left
13.00 sound boss1001_skill02, mark at 0,-1, boss hits hero by 30, hero has 820 left
13.55 boss moves 3
14.00 boss hits hero by 30, hero has 790 left
15.00 boss is done)"},
            {"Decide(enemies[1], 910301, hero)", 7, R"(
0.05 boss moves 4
0.50 muzzle at 0.3,1.2, sound boss1001_skill2, orb at 0.3,1.2, sound boss1001_skill3_1, blow at 0,0, boss hits hero by 30, hero has 970 left
1.55 boss is done)"},
            {"Move(hero, 0, -3) Move(mate, -3, -3) Decide(enemies[1], 910401, hero)", 19, R"(
0.05 boss moves 5
0.65 sound boss1001_skill3, orb at 0,0, orb at 1.9,1.4, orb at 1.2,3.6, orb at -1.2,3.6, orb at -1.9,1.4
1.55 boss is done
2.30 sound boss1001_skill3_1, blow at 0,-3, boss hits hero by 30, hero has 970 left
2.65 sound boss1001_skill3_1, boss hits hero by 30, hero has 940 left
7.30 sound boss1001_skill3_1, blow at -3,-3, boss hits mate by 30, mate has 970 left
7.65 sound boss1001_skill3_1, boss hits mate by 30, mate has 940 left
8.25 sound boss1001_skill3_1, blow at 0,-3, boss hits hero by 30, hero has 910 left
8.60 sound boss1001_skill3_1, boss hits hero by 30, hero has 880 left
10.55 sound boss1001_skill3_1, blow at 0,-3, boss hits hero by 30, hero has 850 left
10.90 sound boss1001_skill3_1, boss hits hero by 30, hero has 820 left
11.25 sound boss1001_skill3_1, blow at -3,-3, boss hits mate by 30, mate has 910 left
11.60 sound boss1001_skill3_1, boss hits mate by 30, mate has 880 left
16.60 sound boss1001_skill3_1, blow at 0,-3, boss hits hero by 30, hero has 790 left
16.95 sound boss1001_skill3_1, boss hits hero by 30, hero has 760 left)"},
            {"Decide(enemies[1], 910501, hero)", 4, R"(
0.55 sound boss1004_skill1_1, boss moves 1, muzzle at 2.8,4.8
1.20 blow at 2.8,4.8
2.05 enemy2 has 0 left, enemy2 falls
2.40 sound boss1004_skill1_2, boss is done, boss has 9701)"},
            {"Decide(enemies[1], 910601, hero)", 3, R"(
0.55 sound boss1004_skill2_1
0.60 boss moves 2
0.65 boss moves 2
0.70 boss moves 2
0.75 boss moves 2
0.80 boss moves 2
0.85 boss moves 2
0.90 boss moves 2
0.95 boss moves 2
1.00 boss moves 2
1.05 muzzle at 2.8,4.8, muzzle at 3,5
1.80 sound boss1004_skill2_2, dust at 0,0, boss is done, boss hits hero by 30, hero has 970 left)"},
            {"Decide(enemies[1], 910701, hero)", 7, R"(
0.05 sound boss1005_skill1_1, boss moves 1, dust at 0,2, strong at 0,2, boss has 5301
2.45 boss moves 2, mark at 0,0
4.45 sound boss1005_skill1_2, boss moves 3, dust at 0,0, boss hits mate by 30, boss hits hero by 30, hero has 970 left, mate has 970 left
4.95 boss loses 5301
6.30 boss is done)"},
            {"Decide(enemies[1], 910801, hero)", 5, R"(
0.05 sound boss1005_skill2, boss moves 4, muzzle at 0,2, flames at -0.3,1.2
1.25 boss hits hero by 30, hero has 5101, hero has 970 left, moveSpeedPer -3000
1.75 boss hits hero by 30, hero has 940 left
2.25 boss hits hero by 30, hero has 910 left
2.75 boss hits hero by 30, hero has 880 left
3.25 boss hits hero by 30, hero has 850 left
3.75 boss hits hero by 30, hero has 820 left
4.45 boss is done)"},
            {"Decide(enemies[1], 910901, hero)", 5, R"(
0.05 sound boss3001_skill1_1, boss moves 1, muzzle at 0,2
2.25 mark at -5.3,-1.1, mark at 0,9.6
2.55 boss is done
2.75 mark at 4.8,4.8, mark at 2.5,0.6
3.25 sound boss3001_skill1_2, blow_up at -5.3,-1.1, blow_up at 0,9.6, mark at -8.6,6.9, mark at 0,-6
3.75 sound boss3001_skill1_2, blow_up at 4.8,4.8, blow_up at 2.5,0.6
4.25 sound boss3001_skill1_2, blow_up at -8.6,6.9, blow_up at 0,-6)"},
            {"Decide(enemies[1], 911001, hero)", 4, R"(
0.05 boss moves 1, sound boss1006_skill1_1
1.85 sound boss1006_skill1_2, boss moves 2, exhaust at 0,2, nobody hits hero by 30, hero has 970 left
2.50 boss moves 3
3.20 boss is done)"},
            {"Decide(enemies[1], 911101, hero)", 5, R"(
0.05 sound BOSS_p2001_SkillA, boss moves 1, slam at 0,2, exhaust at 0,2
2.35 nobody hits mate by 30, nobody hits hero by 30, hero has 970 left, mate has 970 left
4.70 boss is done)"},
            {"Decide(enemies[1], 911201, hero)", 4, R"(
0.05 sound BOSS_p2001_SkillB, boss moves 2, exhaust at 0,2
1.00 nobody hits hero by 30, hero has 970 left
2.95 boss is done)"},
        });
}

// Kills the boss between the announcement and the strike, and looks whether the sign on the ground
// goes with him. The effects are counted in their manager, since a story tells when one appears
// but not how long it stays.
TEST_F(StageTest, WhatAnnouncesAStrikeGoesWhenThatNoLongerComes) {
  Run("SkillStage.isSeen = true");
  // The seconds must fall between the sign and what it announces, as the stories above time them.
  // For 910101 the marks come from 0.95 on and the first pool at 1.70, so 1.1 fits; for 910201 it
  // is 2.05 and 3.10, for 910701 2.45 and 4.45, for 910901 2.25 and 3.25. Whoever changes the
  // timing of one of these skills has to move its moment here as well.
  struct {
    const char* act;
    float seconds;  // seconds until the attack is announced
    std::string model;
  } cases[] = {{"Decide(enemies[1], 910101, hero)", 1.1f, "mark"},
               {"Decide(enemies[1], 910201, hero)", 2.2f, "mark"},
               {"Decide(enemies[1], 910701, hero)", 2.6f, "mark"},
               {"Decide(enemies[1], 910901, hero)", 2.4f, "mark"},
               {"Use(102701)", 0.5f, "aim"}};
  for (const auto& [act, seconds, model] : cases) {
    // Refers to the model of the current case and counts anew at each call, so the same lambda
    // serves before and after the kill.
    auto shown = [&model = model] {
      int count = 0;
      for (const auto& [key, effects] : ShootEffectManager::Instance()->effects) {
        // An effect that is over can stay in these lists with unUse set, so the length of a list
        // says nothing about what is shown. The path is compared by its end, whatever folder the
        // model is in.
        for (const auto& one : effects) count += !one->unUse && one->Path().ends_with(model);
      }
      return count;
    };
    Story("{ { 0, 2 }, { 3, 5 } }, true", act, seconds);
    // Without this a skill that shows no sign at all would pass the check for zero below.
    EXPECT_GT(shown(), 0) << act;
    Run("SkillStage.enemies[1]:Kill(false, false)");
    // The signs may take a moment to go, but no longer than two frames.
    frames(2);
    EXPECT_EQ(shown(), 0) << act;
  }
}

// The charge has to depend on the time that passed and not on the number of updates. Eight updates
// of 0.25 make two seconds, in steps five times as long as the 0.05 that the stories are told in.
TEST_F(StageTest, ALongFrameChargesAsFarAsShortOnes) {
  // The boss begins 13.4 away, much farther than the 2 of the stories, so a charge that loses way
  // in long steps would stop short of the hero.
  Run("SkillStage.Begin({ { 0, 13.4 } }, true) "
      "SkillStage.Decide(SkillStage.enemies[1], 911201, SkillStage.hero)");
  // Only the skills are driven by hand here; the ordinary frame afterwards lets the rest of the
  // game follow.
  for (int i = 0; i < 8; ++i) ShootSkillManager::Instance()->DoUpdate(0.25f);
  frame();
  // One hit of 30, the same as in the story of 911201: long steps neither miss the hero nor strike
  // him twice.
  EXPECT_EQ(Player()->resource->hp, 970);
}

// The thrown minion has to fly over what would stop a walker.
TEST_F(StageTest, AThrownMinionLandsBehindAWall) {
  auto wall = engine::createObject("wall")->add<engine::NavigationObstacle>();
  wall->shape = engine::NavigationObstacle::Shape::Box;
  wall->size = {1, 1, 1};
  // Exactly halfway between the minion at 3, 5 and the hero at 0, 0, so the straight line of the
  // throw passes through the middle of the box.
  wall->transform()->setPosition({1.5f, 0, 2.5f});
  // In the story of 910601 the minion lands at 1.80, so three seconds leave it time to come to
  // rest.
  Story("{ { 0, 2 }, { 3, 5 } }, true", "Decide(enemies[1], 910601, hero)", 3);
  Ref<ChaState> minion = CharacterManager::Instance()->GetChaStateByConfigId(3091);
  ASSERT_TRUE(minion);
  // The hero is the target of the throw, so landing within 0.1 of him means that the wall held
  // nothing back.
  EXPECT_LT(distance(minion->transform->position(), Player()->transform->position()), 0.1f);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
