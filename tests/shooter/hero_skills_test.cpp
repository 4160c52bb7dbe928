// What the skills of heroes do, moment by moment, to enemies at 0, 2 and 2, 3.
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/controls/input_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/navigation.h"
#include "tests/shooter/stage_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// Each entry gives Check an act, the seconds to play and the story expected, one row per moment.
// Who is named as the attacker matters: skill 102901 hits in the hero's name, 101701 in the
// companion's, and 100901 and the bomb of 100101 in nobody's. In a row with two hits enemy2 stands
// before enemy1, which fits a DamageManager that takes the latest request first.
TEST_F(StageTest, StrikeAnArea) {
  // Every blow takes 30 of 1000, hence the 970. The two enemies stand apart so that reach shows:
  // the beam of 102501 goes straight ahead and finds enemy1 alone, while the zones find both. In
  // the last entry the skill starts 0.1 later, so each of its moments is 0.10 later than in the
  // first entry, such as 3.65 for 3.55, and the buff 105201 adds 205202 to whoever is struck.
  Check("{ { 0, 2 }, { 2, 3 } }",
        {
            {"Use(102901)", 4, R"(
0.05 hero moves 1
0.50 sound role5100_skill1, whirl at 0,2
1.00 hero is done
3.55 blow_up at 0,2, hero hits enemy2 by 30, hero hits enemy1 by 30, enemy1 has 970 left, enemy2 has 970 left)"},
            {"Use(101101)", 8, R"(
0.05 hero moves 1, sound role0160_skill1_1, muzzle at 0,0
1.45 sound role0160_skill1_2, hero is done, whirl at 0,2
2.45 zone at 0,2, loop role0160_skill1_3, blow at 0,2, blow at 2,3, hero hits enemy2 by 30, hero hits enemy1 by 30, enemy1 has 5101, enemy1 has 205202, enemy1 has 970 left, enemy2 has 5101, enemy2 has 205202, enemy2 has 970 left
3.35 blow at 0,2, blow at 2,3
4.25 blow at 0,2, blow at 2,3
5.15 blow at 0,2, blow at 2,3
6.05 blow at 0,2, blow at 2,3
6.95 blow at 0,2, blow at 2,3
7.40 enemy1 loses 5101, enemy1 loses 205202, enemy2 loses 5101, enemy2 loses 205202)"},
            {"Use(100901)", 4, R"(
0.05 sound role0490_skill1, whirl at 0,2, hero moves 1
1.15 hero is done
3.55 nobody hits enemy2 by 30, nobody hits enemy1 by 30, enemy1 has 970 left, enemy2 has 970 left)"},
            {"Use(102501)", 3.5, R"(
0.00 hero moves 1
0.05 sound role0480_skill1, muzzle at 0,0, beam at 0,0
0.80 blow_up at 0,0
1.00 hero hits enemy1 by 30, enemy1 has 5101, enemy1 has 970 left
2.15 hero is done
3.05 enemy1 loses 5101)"},
            {"Use(102301)", 5, R"(
0.05 hero moves 1
0.70 sound role0450_skill1, zone at 0,2, enemy1 has 5101, enemy2 has 5101
2.05 hero is done
4.70 enemy1 loses 5101, enemy2 loses 5101)"},
            {"Use(100101)", 3, R"(
0.05 hero moves 1
0.10 bomb at -0.4,0.2
0.25 bomb at 0,2, hero is done
0.30 sound role0200_skill1, blow_up at 0,2, nobody hits enemy2 by 30, nobody hits enemy1 by 30, enemy1 has 5101, enemy1 has 970 left, enemy2 has 5101, enemy2 has 970 left
2.35 enemy1 loses 5101, enemy2 loses 5101)"},
            {"Use(101701)", 3, R"(
0.00 companion moves 1
0.05 muzzle at 0.3,-0.2
0.50 sound role0520_skill1, ray at 0,-1
0.80 blow at 0,-1, companion hits enemy1 by 30, enemy1 has 970 left
2.10 companion is done)"},
            {"Give(hero, 105201) After(0.1, function() Use(102901) end)", 4, R"(
0.05 hero has 105201
0.15 hero moves 1
0.60 sound role5100_skill1, whirl at 0,2
1.10 hero is done
3.65 blow_up at 0,2, hero hits enemy2 by 30, hero hits enemy1 by 30, enemy1 has 205202, enemy1 has 970 left, enemy2 has 205202, enemy2 has 970 left)"},
        });
}

// The story of each fight is told once at the usual rate and then handed to CompareRates as the
// measure for the others. Cooldowns and flights that were counted in frames instead of seconds
// would shift its moments.
TEST_F(StageTest, WeaponsAndEnemiesFightAsFastAtAnyFrameRate) {
  std::vector<std::pair<std::string, std::string>> fights;
  for (int weapon = 1001; weapon <= 1009; ++weapon)
    fights.emplace_back("{ { 0, 1.4 }, { 0.2, 3 } }", "Shoot(" + std::to_string(weapon) + ")");
  // There is no act here: the third number picks the kind of enemy, and the fight is what it does
  // by itself.
  for (int enemy = 3001; enemy <= 3003; ++enemy)
    fights.emplace_back("{ { 0, 6, " + std::to_string(enemy) + " } }", "");
  for (const auto& [places, act] : fights) {
    Story(places, act, 1);  // plays the skill once, so that its models are loaded from here on
    std::string story = Story(places, act, 5);
    // A fight without a hit would be equal at any rate and prove nothing.
    EXPECT_THAT(story, testing::HasSubstr(" hits ")) << places << act;
    CompareRates(places, act, 5, story);
  }
}

// Characters that decide by themselves aim at no place, nor does a tap on a button.
TEST_F(StageTest, AnUnaimedSkillGoesForWhomItsUserAttacks) {
  // The enemy stands at 5, 8, about 9.4 away and so within the 20 of the record, but neither
  // straight ahead nor at the origin. A skill that took an empty place for its aim would miss him.
  for (int id : {100103, 100503, 100703, 100903, 101103, 101303, 102703, 102903}) {
    Know("Skill", id,
         "{ skillType = 2, releaseDistance = 20, fixedDamage = 30, skillAnimDuration = 1 }");
    EXPECT_THAT(Story("{ { 5, 8 } }", "Decide(mate, " + std::to_string(id) + ", enemies[1])", 4),
                testing::HasSubstr("hits enemy1"))
        << id;
  }
}

TEST_F(StageTest, AShotThatIsAimedAtAPlaceFindsWhoStandsThere) {
  // As above, the enemy stands off the line ahead, so a shot that ignored the place it is aimed at
  // would pass him by.
  for (int id : {100704, 101304, 102704, 911204}) {
    Know("Skill", id, "{ skillType = 3, releaseType = 2, releaseDistance = 20, fixedDamage = 30 }");
    EXPECT_THAT(Story("{ { 5, 8 } }", "Use(" + std::to_string(id) + ")", 4),
                testing::HasSubstr("hits enemy1"))
        << id;
  }
}

// With a duration of -1 the end of the animation lies before the start of the skill. A check that
// waits for that exact moment would miss it and keep the hero bound, so the end has to count as
// reached.
TEST_F(StageTest, ASkillWhoseAnimationEndsBeforeItBeginsLetsItsUserGo) {
  Know("Skill", 100303,
       "{ skillType = 3, releaseType = 5, buffId1 = 2201, skillAnimDuration = -1 }");
  EXPECT_THAT(Story("{ }", "Use(100303)", 1), testing::HasSubstr("hero is done"));
}

// The hero is moved away from the origin and given a target, so that the three places a tower
// might take differ: 0, 0 for an empty aim, 7, 9 for the target, and 7, 5 for the user, which is
// the right one.
TEST_F(StageTest, ATowerWithoutAnAimStandsWhereItsUserIs) {
  Know("Skill", 100005, "{ skillType = 4, releaseType = 5, param1 = 2003 }");
  Story("{ { 7, 9 } }", "Move(hero, 7, 5) hero:SetAttackTarget(enemies[1]) Use(100005)", 0.1f);
  auto towers = CharacterManager::Instance()->GetAllTower();
  ASSERT_TRUE(towers);
  EXPECT_EQ(towers->back()->transform->position(), (Vec3{7, 0, 5}));
}

// The rows carry no id of their own, so it has to be filled in from the key that was asked for.
TEST_F(StageTest, ARecordHasTheIdThatWasAskedFor) {
  Run("Known.Buff[77701] = { buffType = 1, args = { 1, 5 } } Known.Skill[102503] = { skillType = 3 "
      "}");
  EXPECT_EQ(ShootBuffManager::Instance()->GetBuffConfigById(77701).id, 77701);
  EXPECT_EQ(ShootSkillManager::Instance()->GetSkillConfigById(102503)->id, 102503);
}

// PlayVoice is replaced by a counter in the script, which shows that handing out the buff speaks
// once, not once for each who receives it or not at all.
TEST_F(StageTest, ThePlayerHandsOutBuffsAsHisMatesDo) {
  Know("Skill", 100203, "{ skillType = 3, releaseType = 5, buffId1 = 5301 }");
  Run("voices = 0 Client.Replace(Client.Vorn.ShootingGame.BaseSkillObj, 'PlayVoice', "
      "function() voices = voices + 1 end)");
  EXPECT_THAT(Story("{ }", "Use(100203)", 1), testing::HasSubstr("hero has 5301"));
  EXPECT_EQ(Global<int>("voices"), 1);
}

// The new enemy's record names a skill of its own. Creating him must not add it to
// activeSkillList, from which the player's skills are started by their index.
TEST_F(StageTest, OnlyHisOwnSideFillsThePlayersButtons) {
  size_t slots = ShootSkillManager::Instance()->activeSkillList->size();
  Know("RoleBaseEnemy", 3010,
       "{ chaType = 6, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, skillId1 = "
       "102501 }");
  Enemy({0, 0, 9}, 3010);
  frames(5);
  EXPECT_EQ(ShootSkillManager::Instance()->activeSkillList->size(), slots);
}

// The companion fires this beam, so the skill depends on one: MeetConditions must refuse it once
// he has fallen, and a beam already begun must finish early instead of waiting for him.
TEST_F(StageTest, ABeamWantsACompanionWhoLives) {
  Run("SkillStage.Begin({ { 0, 2 } })");
  auto skills = ShootSkillManager::Instance();
  skills->AddActiveSkill(Player(), 101701);
  auto& slots = *skills->activeSkillList;
  Ref<BaseSkillObj> beam = slots[slots.size() - 1];
  // No cooldown may be left, so that the first check depends on the companion.
  beam->CD = 0;
  EXPECT_TRUE(beam->MeetConditions());
  skills->PlayActiveSkill(static_cast<int>(slots.size()) - 1, none, {}, engine::Quat::identity);
  frames(10);
  Player()->subordinateList.at(0)->Kill(true, false);
  EXPECT_FALSE(beam->MeetConditions());
  frames(10);
  EXPECT_TRUE(beam->isFinish) << "the fallen fire no beam";
}

// These skills take time and move through the scene, so much can change before they hit. The
// entries therefore repeat a skill with a target that falls, changes sides or stands higher, and
// the story shows what is still done: the light flies on to 0, 8, where the fallen enemy was, and
// strikes nobody there before it turns to enemy2.
TEST_F(StageTest, MoveThroughTheScene) {
  // The light of 101301 strikes each enemy twice by 15 and ends in a blast of 30: 1000 - 15 - 15 -
  // 30 = 940. Skill 100701 lands three blows and two rockets of 30, which leaves 850; once the
  // target has joined the hero's side, just the first blow has counted and the hero is done at
  // 2.40, not 4.90. With the buff 104601 the passes of 100501 do 45 instead of 30, leaving 955 and
  // then 910. Its immunity lasts from the start to the moment the hero is done.
  Check("{ { 0, 2 }, { 2, 3 } }",
        {
            {"Use(101301)", 3, R"(
0.05 hero moves 1
0.30 sound role0440_skill1_1, tracer_of_light at 0.3,0.8
0.35 blow at 0,2, sound role0440_skill1_2, nobody hits enemy1 by 15, enemy1 has 985 left
0.75 blow at 2,3, sound role0440_skill1_2, nobody hits enemy2 by 15, enemy2 has 985 left
1.05 blow at 0,2, sound role0440_skill1_2, nobody hits enemy1 by 15, enemy1 has 970 left
1.35 hero is done
1.40 blow at 2,3, sound role0440_skill1_2, sound role0440_skill1_3, blow_up at 1.6,2.8, nobody hits enemy2 by 30, nobody hits enemy1 by 30, nobody hits enemy2 by 15, enemy1 has 940 left, enemy2 has 940 left)"},
            // The target falls meanwhile, and sinks.
            {"Move(enemies[1], 0, 8) Use(101301) After(0.1, function() enemies[1]:Kill(true, true) "
             "end)",
             2, R"(
0.10 loop role_move_forward, hero moves 1, enemy1 has 0 left, enemy1 falls
0.35 sound role0440_skill1_1, tracer_of_light at 0.3,1
1.00 blow at 0,8, sound role0440_skill1_2
1.40 hero is done
1.60 blow at 2,3, sound role0440_skill1_2, nobody hits enemy2 by 15, enemy2 has 985 left
1.80 sound role0440_skill1_3, blow_up at 1.8,3.5, nobody hits enemy2 by 30, enemy2 has 955 left)"},
            {"Use(102701)", 3, R"(
0.00 hero moves 1
0.05 sound role0070_skill1_1, muzzle at 0.3,0.8, aim at 0.3,0.8, blow at 0,2
1.00 tracer at 0.3,0.8
1.05 blow at 0.1,1.6, sound role0070_skill1_2, hero hits enemy1 by 30, enemy1 has 970 left
2.05 hero is done)"},
            // The target stands on something.
            {"enemies[1].transform:setPosition(Client.engine.Vec3(0, 3, 2) + "
             "hero.transform:position()) Use(102701)",
             3, R"(
0.00 hero moves 1
0.05 sound role0070_skill1_1, muzzle at 0.3,0.8, aim at 0.3,0.8, blow at 0,2
1.00 tracer at 0.3,0.8
1.05 blow at 0.1,1.6, sound role0070_skill1_2, hero hits enemy1 by 30, enemy1 has 970 left
2.05 hero is done)"},
            {"Use(100701)", 5, R"(
0.05 hero moves 1
0.20 sound role0270_skill1_1, hero moves 2, dust at 0,0
0.70 exhaust at 0,0, hero moves 3, sound role0270_skill1_2
0.85 hero hits enemy1 by 30, enemy1 has 970 left
1.05 hero hits enemy1 by 30, enemy1 has 940 left
1.75 hero hits enemy1 by 30, enemy1 has 910 left
2.05 hero moves 4, sound role0270_skill1_3
2.40 hero moves 5, dust at 0,0
2.70 muzzle at -0.3,0.8, rocket at -0.3,0.8
2.75 blow_up at 0,2, hero hits enemy1 by 30, enemy1 has 880 left
3.15 muzzle at -0.3,0.8, rocket at -0.3,0.8
3.20 blow_up at 0,2, hero hits enemy1 by 30, enemy1 has 850 left
4.90 hero is done)"},
            // The target joins the hero's side.
            {"Use(100701) After(1, function() Change(enemies[1], 'camp', 1) end)", 3, R"(
0.05 hero moves 1
0.20 sound role0270_skill1_1, hero moves 2, dust at 0,0
0.70 exhaust at 0,0, hero moves 3, sound role0270_skill1_2
0.85 hero hits enemy1 by 30, enemy1 has 970 left
2.05 hero moves 4, sound role0270_skill1_3
2.40 hero is done)"},
            {"Use(100501)", 5, R"(
0.05 hero moves 1, muzzle at 0,0, exhaust at 0,0, sound role0410_skill1_1, immune 1
0.35 hero moves 2, loop role0410_skill1_2
0.45 nobody hits enemy1 by 30, enemy1 has 970 left
1.35 sound role0410_skill1_3, hero moves 3
2.75 blow at 0,12, hero moves 4, loop role0410_skill1_2
3.50 nobody hits enemy1 by 30, enemy1 has 940 left
3.75 sound role0410_skill1_4, hero moves 5
4.45 hero is done, immune 0)"},
            {"Give(hero, 104601) After(0.1, function() Use(100501) end)", 5, R"(
0.05 hero has 104601
0.10 immune 1
0.15 hero moves 1, blow at 0,0, exhaust at 0,0, sound role0410_skill1_1
0.45 hero moves 2, loop role0410_skill1_2
0.55 nobody hits enemy1 by 45, enemy1 has 5101, enemy1 has 955 left
1.45 sound role0410_skill1_3, hero moves 3
2.60 enemy1 loses 5101
2.85 blow at 0,12, hero moves 4, loop role0410_skill1_2
3.60 nobody hits enemy1 by 45, enemy1 has 5101, enemy1 has 910 left
3.85 sound role0410_skill1_4, hero moves 5
4.55 hero is done, immune 0)"},
        });
}

// The enemy is at 5, 0, which is a heading of 90 degrees, while the hero is first turned to 0. He
// therefore has to turn for the skill and cannot pass by already facing the right way.
TEST_F(StageTest, AHeroFacesWhatHeAimsAt) {
  for (int skill : {100101, 100901, 101101, 101301, 102301, 102701, 102901}) {
    Run("SkillStage.Begin({ { 5, 0 } }) SkillStage.hero:OrderRotateTo(0)");
    frames(20);
    Run("SkillStage.Use(" + std::to_string(skill) + ")");
    frames(40);
    EXPECT_NEAR(Player()->transform->eulerAngles().y, 90, 1) << skill;
  }
}

// The stick is pushed anew in every frame, away from the enemy, so walking and aiming compete for
// the hero's heading. The aim has to win. The margin is 25 degrees here, as only nine frames are
// given for the turn.
TEST_F(StageTest, AHeroWhoRunsStillAims) {
  auto run = [&](engine::Vec3 way, int count) {
    for (; count > 0; --count) {
      InputManager::Instance()->Move(way);
      frame();
    }
  };
  for (int skill : {100101, 100901, 101101, 101301, 102301, 102701, 102901}) {
    Run("SkillStage.Begin({ { 5, 0 } }) SkillStage.hero:OrderRotateTo(0)");
    frames(20);
    Run("SkillStage.Use(" + std::to_string(skill) + ")");
    run(engine::Vec3::forward, 9);
    EXPECT_NEAR(Player()->transform->eulerAngles().y, 90, 25) << skill;
  }
  // The enemy is behind the hero, who is pushed the other way all the time. All five strikes must
  // still land: 1000 - 5 * 30 = 850.
  Run("SkillStage.Begin({ { 3, -3 } }) SkillStage.Use(100701)");
  run(engine::Vec3::forward, 100);
  Run("left = SkillStage.enemies[1].resource.hp");
  EXPECT_EQ(Global("left"), "850") << "three blows and two missiles";

  Run("SkillStage.Begin({ { 0, 9 } }) SkillStage.Use(100501)");
  run(engine::Vec3::right, 8);
  // The first eight frames may still carry him sideways. From here on the dash is under way, and
  // the stick must not bend it.
  float line = Player()->transform->position().x;
  run(engine::Vec3::right, 15);
  EXPECT_NEAR(Player()->transform->position().x, line, 0.01f) << "a dash goes straight ahead";
}

// The count goes over the hero and what he carries, including parts that are inactive. A gun that
// stayed visible while he is gone would leave it above 0, and one that stayed hidden would keep it
// below the first count afterwards.
TEST_F(StageTest, WhoVanishesTakesHisGunAlong) {
  frames(10);  // until the gun's model has come
  Run("SkillStage.Begin({ { 0, 5 } }) SkillStage.Use(100701)");
  auto seen = [] {
    auto parts = Player()->transform->object()->allInChildren<engine::MeshRenderer>(true);
    return std::ranges::count_if(parts, [](const auto& part) { return part->enabled(); });
  };
  const auto all = seen();
  EXPECT_GT(all, 1);
  frames(6);
  EXPECT_EQ(seen(), 0);
  frames(12);
  EXPECT_EQ(seen(), all);

  // While the skill lasts, the hero draws two pistols.
  CharacterManager::Instance()->AddWeapon(Player(), 1009);
  Run("SkillStage.Begin({ { 0, 5 } }) SkillStage.Use(100701)");
  frames(6);
  ASSERT_TRUE(Level()->SwitchWeapon());
  // The model of this weapon comes only now.
  CharacterManager::Instance()->AddWeapon(Player(), 1005);
  frames(3);
  // The weapon was changed and a model added while he was already hidden. Hiding has to reach what
  // arrives later, too, not just the renderers that were there at the start.
  EXPECT_EQ(seen(), 0);
  frames(9);
  EXPECT_EQ(seen(), all + 2);
}

// Immunity, holding and hiding have to be counted, not switched: two skills can overlap, and a
// plain flag cleared by the first would free the hero while the second still needs him bound.
TEST_F(StageTest, OfTwoWhoTakeTheSameTheLastGivesItBack) {
  Takings first, second;
  for (Takings* one : {&first, &second}) {
    one->Immunity(Player());
    one->Hold(Player());
    one->Hide(Player());
  }
  auto isTaken = [] {
    bool isSeen = Player()->transform->object()->inChildren<engine::MeshRenderer>(true)->enabled();
    return std::vector<bool>{Player()->property()->immune > 0, !Player()->controlState().canMove,
                             !isSeen};
  };
  first.GiveBack();
  EXPECT_THAT(isTaken(), testing::Each(true));
  second.GiveBack();
  EXPECT_THAT(isTaken(), testing::Each(false));
}

// The enemy at 1, 3 is about 3.2 away and the skill reaches 2, so the hero has to walk first. At
// the low speed the pause from 0.5 to 2 seconds falls into that walk, and the order to go there
// and strike must survive it.
TEST_F(StageTest, WhoWalksToAPlaceGoesOnAfterAPauseOfTheBattle) {
  Know("Skill", 102904,
       "{ skillType = 3, releaseType = 2, releaseDistance = 2, fixedDamage = 30 }");
  std::string story = Story("{ { 1, 3 } }", R"(
    local level = Client.Vorn.ShootingGame.ShootGameManager.Instance
    hero._baseProp.moveSpeed = 0.5   -- small steps
    hero:AttrRecheck()
    Use(102904)
    After(0.5, function() level:PauseBattle() end)
    After(2, function() level:ResumeBattle() end))",
                            9);
  EXPECT_THAT(story, testing::HasSubstr("hero hits enemy1"));
}

// Puts up a box that cuts the navigation, with its middle at the place given. The caller has to
// destroy it, or it would still stand in the next round of a loop.
Ref<engine::SceneObject> Wall(engine::Vec3 place, engine::Vec3 size) {
  auto wall = engine::createObject("wall");
  wall->transform()->setPosition(place);
  auto cut = wall->add<engine::NavigationObstacle>();
  cut->shape = engine::NavigationObstacle::Shape::Box;
  cut->size = size;
  return wall;
}

// The skill takes the hero to an enemy beyond the wall and must bring him back afterwards. He may
// not end on the far side, whether the way around is long or there is none, nor if a script gives
// him another goal on the near side while he is away.
TEST_F(StageTest, WhoStrikesBehindAWallLeapsBackOverIt) {
  // There is a way around the narrow wall, but not around the wide one.
  for (float width : {10, 200}) {
    for (bool isLedAway : {false, true}) {
      Run("SkillStage.Begin({ { 0, 8 } })");
      const engine::Vec3 home = Player()->transform->position();
      const engine::Vec3 goal = isLedAway ? home + engine::Vec3{3, 0, 0} : home;
      auto wall = Wall(home + engine::Vec3{0, 0, 4}, {width, 1, 1});
      frames(2);
      Run("SkillStage.Use(100701)");
      frames(25);
      // After 25 frames the skill is still going on, so the order meets a hero who is beyond the
      // wall.
      if (isLedAway) Player()->OrderEventMoveTo(goal, {});
      frames(100);
      EXPECT_LT(distance(Player()->transform->position(), goal), 1)
          << "after a step towards the enemy, over a wall of " << width
          << (isLedAway ? ", led by a script" : "");
      engine::destroy(wall);
    }
  }
}

// The order comes while the hero is beyond a gate at 4 that nobody can walk around. Whether he
// leaps back depends on the side from which his goal can be reached, not on whether the goal
// itself is free: it may lie inside an obstacle, and he then stops at its edge.
TEST_F(StageTest, WhomAScriptLeadsFromBehindAGateLeapsBackOnlyIfHisWayBeginsThere) {
  using engine::Vec3;
  struct Case {
    const char* goal;
    Vec3 place, wall, size,
        end;  // of the goal, of what else stands there, and where he comes to rest
  };
  // An altar at 14 is 3 deep, so he stops at 14 - 1.5 = 12.5; the one at -5 is met from the near
  // side, at -5 + 1.5 = -3.5, which needs the leap. The second gate at 12 is 1 thick and ends his
  // way at 11.5, on the far side of the first.
  for (const Case& c :
       {Case{"a free place", {0, 0, 14}, {0, 0, -9}, {1, 1, 1}, {0, 0, 14}},
        {"an altar", {0, 0, 14}, {0, 0, 14}, {3, 1, 3}, {0, 0, 12.5f}},
        {"an altar on this side", {0, 0, -5}, {0, 0, -5}, {3, 1, 3}, {0, 0, -3.5f}},
        {"a place behind a second gate", {0, 0, 14}, {0, 0, 12}, {200, 1, 1}, {0, 0, 11.5f}}}) {
    Run("SkillStage.Begin({ { 0, 8 } })");
    const Vec3 home = Player()->transform->position();
    auto gate = Wall(home + Vec3{0, 0, 4}, {200, 1, 1}), other = Wall(home + c.wall, c.size);
    frames(2);
    Run("SkillStage.Use(100701)");
    frames(25);
    Player()->OrderEventMoveTo(home + c.place, {});
    frames(100);
    EXPECT_LT(distance(Player()->transform->position(), home + c.end), 0.5f) << c.goal;
    engine::destroy(gate);
    engine::destroy(other);
  }
}

// Both skills move the hero themselves and would bring him back or onwards at their end. An order
// from a script has to end that for good: he is still at the new place long afterwards and no
// longer counts as using a skill.
TEST_F(StageTest, WhomAScriptLeadsAwayStaysThere) {
  for (int skill : {100501, 100701}) {
    Run("SkillStage.Begin({ { 0, 8 } }) SkillStage.Use(" + std::to_string(skill) + ")");
    frames(25);
    const engine::Vec3 place = Player()->transform->position() + engine::Vec3{8, 0, 0};
    Player()->OrderEventMoveTo(place, {});
    frames(150);
    EXPECT_LT(distance(Player()->transform->position(), place), 0.5f) << skill;
    EXPECT_FALSE(Player()->IsSkilling());
  }
}

// The strike of 102901 comes seconds after its announcement, and the hero is led off in between.
// The blast belongs to the place, so it still takes 30 of the enemy's 1000.
TEST_F(StageTest, ABlastComesThoughAScriptLeadsItsCallerAway) {
  Run("SkillStage.Begin({ { 0, 4 } }) SkillStage.Use(102901)");
  frames(14);
  Player()->OrderEventMoveTo(Player()->transform->position() + engine::Vec3{8, 0, 0}, {});
  frames(80);
  Run("left = SkillStage.enemies[1].resource.hp");
  EXPECT_EQ(Global("left"), "970");
}

// The mate goes back to the pool while his mine is on its way. Its hit is made in nobody's name,
// as the story of 100101 shows, and must not need him. The script passes the length less one,
// since the slots are counted from 0.
TEST_F(StageTest, AMineOutlastsWhoeverThrewIt) {
  Run(R"(
SkillStage.Begin({ { 0, 6 } })
local skills = Client.Vorn.ShootingGame.ShootSkillManager.Instance
skills:AddActiveSkill(SkillStage.mate, 100101)
local place = SkillStage.enemies[1].transform:position()
skills:PlayActiveSkill(#skills.activeSkillList - 1, nil, place, Client.engine.Quat()))");
  frames(6);
  Run("Client.Vorn.ShootingGame.CharacterManager.Instance:PoolClose(SkillStage.mate)");
  frames(40);
  Run("left = SkillStage.enemies[1].resource.hp");
  EXPECT_EQ(Global("left"), "970");
}

// Here an enemy announces a strike on the hero's place and is killed before it comes. The sign on
// the ground has to go with him, or it would warn of a blow that is not going to fall.
TEST_F(StageTest, WhatSomebodyAnnouncesGoesWhenHeFallsBefore) {
  Run("SkillStage.isSeen = true");
  auto announced = [] {
    int shown = 0;
    for (const auto& [key, list] : ShootEffectManager::Instance()->effects) {
      for (const auto& effect : list)
        shown += effect->Path() == "models/effects/whirl" && !effect->unUse;
    }
    return shown;
  };
  // Each time lies between sign and strike in the stories above: 0.50 and 3.55 for 102901, 0.05
  // and 3.55 for 100901, 1.45 and 2.45 for 101101. If a skill's timing changes, these have to
  // follow.
  for (auto [skill, seconds] : {std::pair{102901, 1.0f}, {100901, 0.5f}, {101101, 1.8f}}) {
    SCOPED_TRACE(skill);
    Run("local skills, id = Client.Vorn.ShootingGame.ShootSkillManager.Instance, " +
        std::to_string(skill) + R"(
SkillStage.Begin({ { 0, 2 } })
skills:AddActiveSkill(SkillStage.enemies[1], id)
skills:PlayActiveSkill(0, nil, SkillStage.hero.transform:position(), Client.engine.Quat()))");
    Play(seconds);
    EXPECT_EQ(announced(), 1);
    Run("SkillStage.enemies[1]:Kill(true, false)");
    frames(3);
    EXPECT_EQ(announced(), 0);
  }
}

// Skills that help are told by what changes on the hero and his mate: buffs, attackPer, shield and
// life. Several appear a second time with a buff that strengthens them: 104501 gives the shield to
// the mate as well and makes it 300 instead of 150, and 104801 lets 5301 last 10 seconds instead
// of 5.
TEST_F(StageTest, Support) {
  // The last two entries are skills that wait for blows, given by InitSkill and set off by Blows.
  // With 101401 the first hit puts the mark 3201 on the enemy, and the fourth sets it off: 970 -
  // 10 - 30 = 930. The mark is then gone, so the fifth hit puts on a new one and takes its plain
  // 10, to 920. The heal of 100601 starts from 400 life, so that all of its 200 can show.
  Check("{ { 0, 2 }, { 2, 3 } }",
        {
            {"Use(100301)", 9, R"(
0.00 hero moves 1
0.30 sound role5130_skill1_1, hero has 2201
0.35 blow at 0,0, beam at 0,0, shield 150
1.00 hero is done
8.30 sound role5130_skill1_2, blow at 0,0, hero loses 2201, shield 0)"},
            {"Give(hero, 104501) After(0.1, function() Use(100301) end)", 2, R"(
0.05 hero has 104501
0.10 hero moves 1
0.40 sound role5130_skill1_1, hero has 2201, mate has 2201
0.45 blow at -3,0, beam at -3,0, blow at 0,0, beam at 0,0, shield 300
1.10 hero is done)"},
            {"Use(101501)", 6, R"(
0.00 strong at 0,0
0.05 hero has 5301, attackPer 2000, shield 0
5.00 hero loses 5301, attackPer 0)"},
            {"Give(hero, 104801) After(0.1, function() Use(101501) end)", 11, R"(
0.05 hero has 104801
0.10 strong at 0,0, hero has 5301, attackPer 2000
10.10 hero loses 5301, attackPer 0)"},
            {"Decide(mate, 100201)", 1, R"(
0.00 sound role0200_skill2, strong at 0,0, strong at -3,0
0.05 hero has 5301, mate has 5301, attackPer 2000)"},
            {"Decide(mate, 102801)", 1, R"(
0.00 strong at 0,0, strong at -3,0
0.05 hero has 5301, mate has 5301, attackPer 2000)"},
            {"hero:ForceChangeHP(400) Decide(mate, 100601)", 1, R"(
0.00 mate moves 1
0.05 hero has 400 left
0.40 orb_of_medicine at -3.4,0.2
0.55 heal at 0,0, sound role0410_skill2, mate is done, hero has 600 left)"},
            {"hero:InitSkill({ 101201 }) Blows(5)", 6, R"(
1.05 strong at 0,0, enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 5301, hero has 990 left, enemy1 has 990 left, attackPer 2000
2.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 980 left, enemy1 has 980 left
3.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 970 left, enemy1 has 970 left
4.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 960 left, enemy1 has 960 left
5.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 950 left, enemy1 has 950 left)"},
            {"hero:InitSkill({ 101401 }) Blows(5)", 6, R"(
1.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 990 left, enemy1 has 3201, enemy1 has 990 left
2.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 980 left, enemy1 has 980 left
3.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 970 left, enemy1 has 970 left
4.05 enemy1 hits hero by 10, sound role0440_skill2_3, gfx_0440_xhero_skill_bomb2 at 0,2, hero hits enemy1 by 10, hero hits enemy1 by 30, hero has 960 left, enemy1 has 930 left
4.10 enemy1 loses 3201
5.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 950 left, enemy1 has 3201, enemy1 has 920 left)"},
        });
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
