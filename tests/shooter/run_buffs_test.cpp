// What the player gathers in a run and in the maze, moment by moment, with enemies at 1, 0.8 and 0, 4.
#include "client/shooter/show/effect_entity.h"
#include "tests/shooter/stage_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// Each case is a Lua script, the seconds to play and the story expected from them. A story line
// holds what happened in one moment, in steps of 0.05 seconds, so a buff given at the start shows
// at 0.05. Hit points start at 1000 in each case unless the script changes them, and a property
// appears with its new value when it changes.
TEST_F(StageTest, Maze) {
  // Some cases stand in pairs that differ in one thing. 102301 raises attackPer when the hero's
  // blow kills, but not when the enemy is merely taken from the stage by PoolClose. 101201 takes
  // 100 hit points, but from 60 it takes only 59, so that the hero keeps 1. 102701 heals after a
  // blow of 2000; a second time it does so here because the script sets its flag again. With a
  // shield of 200 and a blow of 200, nothing gets through and 102701 stays quiet.
  Check(
      "{ { 1, 0.8 }, { 0, 4 } }",
      {
          {"Give(hero, 100101)", 7, R"(
0.05 hero has 100101
3.05 ray_of_lightning at 0,4, ray_of_lightning at 1,0.8, hero hits enemy1 by 20, hero hits enemy2 by 20, enemy1 has 5101, enemy1 has 980 left, enemy2 has 5101, enemy2 has 980 left
5.05 enemy1 loses 5101, enemy2 loses 5101
6.00 ray_of_lightning at 0,4, ray_of_lightning at 1,0.8, hero hits enemy1 by 20, hero hits enemy2 by 20, enemy1 has 5101, enemy1 has 960 left, enemy2 has 5101, enemy2 has 960 left)"},
          {"enemies[1]:ForceChangeHP(200) Give(hero, 100201) Blows(2)", 3, R"(
0.05 hero has 100201, enemy1 has 200 left
1.05 enemy1 hits hero by 10, hero hits enemy1 by 10, blow_up at 1,0.8, hero has 990 left, enemy1 has 0 left, enemy1 falls
2.05 enemy1 hits hero by 10, hero has 980 left)"},
          {"Give(hero, 100301) Walk(hero, 2, 2)", 0.55f, R"(
0.05 hero has 100301
0.45 hero hits enemy1 by 3, enemy1 has 997 left
0.50 hero hits enemy1 by 4, enemy1 has 993 left
0.55 hero hits enemy1 by 3, enemy1 has 990 left)"},
          {"Give(hero, 100401) Use(101501)", 1, R"(
0.00 strong at 0,0
0.05 hero has 5301, hero has 100401, attackPer 2000, power 70)"},
          {"Give(hero, 100501)", 1, R"(
0.05 hero has 100501, moveSpeedPerAnim 2000)"},
          {"Change(hero, 'gender', 2) Give(hero, 100601)", 1, R"(
0.05 beam at 0,0, hero has 100601, leechPer 500)"},
          {"Give(hero, 100801)", 1, R"(
0.05 hero has 100801, finalDamagePer 1500)"},
          {"Give(hero, 100901)", 1, R"(
0.05 hero has 100901, finalDamageReducePer 900)"},
          {"Give(hero, 101001)", 1, R"(
0.05 hero has 101001, hero has 1100 left, attackPer 1000, hpPer 1000)"},
          {"Give(hero, 101201)", 5, R"(
0.05 nobody hits hero by 100, hero has 101201, hero has 900 left
1.00 nobody heals hero by 33, hero has 933 left
2.05 nobody heals hero by 33, hero has 966 left
3.05 nobody heals hero by 33, hero has 999 left)"},
          {"hero:ForceChangeHP(60) Give(hero, 101201)", 0.5f, R"(
0.05 nobody hits hero by 59, hero has 101201, hero has 1 left)"},
          {"Give(hero, 101301) Blows(3)", 4, R"(
0.05 hero has 101301
1.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 990 left, enemy1 has 990 left
2.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 980 left, enemy1 has 980 left
3.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 970 left, enemy1 has 970 left)"},
          {"hero:ForceChangeHP(200) Give(hero, 101401)", 8, R"(
0.05 heal at 0,0, hero has 101401, hero has 200 left
1.05 nobody heals hero by 30, hero has 230 left
2.10 nobody heals hero by 30, hero has 260 left
3.10 nobody heals hero by 30, hero has 290 left
4.10 nobody heals hero by 30, hero has 320 left
5.05 nobody heals hero by 30, hero has 350 left)"},
          {"hero:ForceChangeHP(500) Give(hero, 101501)", 6, R"(
0.05 hero has 101501, hero has 500 left
5.00 hero loses 101501, hero has 600 left)"},
          {"mate:ForceChangeHP(500) Give(hero, 101601)", 1, R"(
0.05 nobody heals mate by 200, hero has 101601, mate has 700 left)"},
          {"Give(hero, 101701)", 1, R"(
0.05 hero has 101701, power 70)"},
          {"hero:ForceChangeHP(500) Give(hero, 101801)", 1, R"(
0.05 hero has 101801, hero has 500 left, finalDamagePer 2500)"},
          {"Give(hero, 101901) After(1, function() Strike(enemies[1], hero, 300) end)", 2, R"(
0.05 beam at 0,0, hero has 101901, shield 200
1.05 enemy1 hits hero by 300, hero has 900 left
1.10 hero loses 101901, shield 0)"},
          {"Give(hero, 102001)", 1, R"(
0.05 hero has 102001, attackPer 3000)"},
          {"Give(hero, 102301) After(1, function() Strike(hero, enemies[1], 2000) end)", 3, R"(
0.05 hero has 102301
1.05 hero hits enemy1 by 2000, enemy1 has 0 left, enemy1 falls
1.10 attackPer 200)"},
          {"Give(hero, 102301) After(1, function() Strike(hero, enemies[1], 10) end) After(2, "
           "function() "
           "Client.Vorn.ShootingGame.CharacterManager.Instance:PoolClose(enemies[1]) end)",
           3, R"(
0.05 hero has 102301
1.05 hero hits enemy1 by 10, enemy1 has 990 left
2.00 enemy1 has 0 left)"},
          {"Give(hero, 102401) After(1, function() mate:ForceChangeHP(0) end)", 2, R"(
0.05 hero has 102401
1.00 mate has 0 left
1.05 attackPer 2000)"},
          {"for _, one in ipairs { hero, mate, hero.subordinateList[1] } do Change(one, "
           "'gender', 1) end Give(hero, 102601)",
           1, R"(
0.05 hero has 102601, finalDamageReducePer 1000)"},
          {"Give(hero, 102701) After(1, function() Strike(enemies[1], hero, 2000) end)", 3, R"(
0.05 hero has 102701
1.05 enemy1 hits hero by 2000, heal at 0,0, nobody heals hero by 300)"},
          {"Give(hero, 102701) After(1, function() Strike(enemies[1], hero, 2000) end) "
           "After(4, function() hero.buffs[102701].flag = true Strike(enemies[1], hero, 2000) end)",
           7, R"(
0.05 hero has 102701
1.05 enemy1 hits hero by 2000, heal at 0,0, nobody heals hero by 300
4.05 enemy1 hits hero by 2000, heal at 0,0, nobody heals hero by 300)"},
          {"hero:ForceChangeHP(100) Give(hero, 102701) Give(hero, 101901) "
           "After(1, function() Strike(enemies[1], hero, 200) end)",
           2, R"(
0.05 beam at 0,0, hero has 101901, hero has 102701, hero has 100 left, shield 200
1.05 enemy1 hits hero by 200
1.10 hero loses 101901, shield 0)"},
          {"Give(hero, 102801)", 7, R"(
0.05 blade_star at 0,0, hero has 102801
4.15 hero hits enemy1 by 15, enemy1 has 985 left
4.85 hero hits enemy1 by 15, enemy1 has 970 left
5.50 hero hits enemy1 by 15, enemy1 has 955 left)"},
          {"Give(hero, 103701)", 1, R"(
0.05 hero has 103701, rifleDamagePer 2000)"},
          {"Give(hero, 103901)", 1, R"(
0.05 hero has 103901)"},
          {"Give(hero, 104001)", 1, R"(
0.05 hero has 104001, laserGunDamagePer 2000)"},
          {"Give(hero, 104101)", 1, R"(
0.05 hero has 104101, trailingEjectionWall 2)"},
          {"Give(hero, 104201) Blows(1)", 2, R"(
0.05 hero has 104201, shotgunDamagePer 2000, shotgunRepelPer 2000
1.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 990 left, enemy1 has 5101, enemy1 has 990 left)"},
          {"Give(hero, 104401)", 1, R"(
0.05 hero has 104401, hero has 1200 left, hpPer 2000)"},
      });
}

// These buffs fight by themselves, so most scripts only give one and wait. The seconds are chosen
// to reach into the second round where a weapon pauses: 300201 sends three bolts from 0.05 on and
// the next three from 4.65, and the blades of 300101 rest between 4.35 and 8.00. A shorter time
// would leave the pause untested.
TEST_F(StageTest, RunWeapons) {
  // Where the enemies stand decides who is hit. The blades of 300101 circle at 2.5, so enemy1 is
  // moved out to 2.8. The fires of 300601 land 4 away in three directions, one of them on enemy2,
  // while enemy1 stands too near to be burnt. The field of 300801 reaches enemy1 only. Damage is
  // in whole numbers, but fractions aren't lost: 300301 hits by 6, 7 and 7, which is 20 in three
  // hits. The case with audioPath1 can still change the sound, because the buff first acts a step
  // after it is given.
  Check("{ { 1, 0.8 }, { 0, 4 } }",
        {
            {"Move(enemies[1], 2.8, 0) Give(hero, 300101)", 9, R"(
0.05 blade_star at 0,2.5, blade_star at -2.2,-1.3, blade_star at 2.2,-1.2, loop rougelike_daopian, hero has 300101
0.30 hero hits enemy1 by 10, enemy1 has 990 left
0.80 hero hits enemy1 by 10, enemy1 has 980 left
1.35 hero hits enemy1 by 10, enemy1 has 970 left
1.85 hero hits enemy1 by 10, enemy1 has 960 left
2.35 hero hits enemy1 by 10, enemy1 has 950 left
2.85 hero hits enemy1 by 10, enemy1 has 940 left
3.35 hero hits enemy1 by 10, enemy1 has 930 left
3.85 hero hits enemy1 by 10, enemy1 has 920 left
4.35 hero hits enemy1 by 10, enemy1 has 910 left
8.00 loop rougelike_daopian
8.30 hero hits enemy1 by 10, enemy1 has 900 left
8.80 hero hits enemy1 by 10, enemy1 has 890 left)"},
            {"Give(hero, 300201)", 5, R"(
0.05 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, hero has 300201, enemy2 has 990 left
0.25 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 980 left
0.40 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 970 left
4.65 ray_of_lightning at 1,0.8, sound rougelike_leiji, hero hits enemy1 by 10, enemy1 has 990 left
4.85 ray_of_lightning at 1,0.8, sound rougelike_leiji, hero hits enemy1 by 10, enemy1 has 980 left
5.00 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 960 left)"},
            {"Give(hero, 300201) hero.buffs[300201].audioPath1 = 'Audio/thunder'", 0.2f, R"(
0.05 ray_of_lightning at 0,4, sound thunder, hero hits enemy2 by 10, hero has 300201, enemy2 has 990 left)"},
            {"Give(hero, 300301) Walk(hero, 2, 4)", 5, R"(
0.05 exhaust at 0,0, hero has 300301
0.65 loop rougelike_huoxian, hero hits enemy1 by 6, enemy1 has 994 left
1.20 hero hits enemy1 by 7, enemy1 has 987 left
1.70 hero hits enemy1 by 7, enemy1 has 980 left
2.20 hero hits enemy1 by 6, enemy1 has 974 left
2.70 hero hits enemy1 by 7, enemy1 has 967 left
3.20 hero hits enemy1 by 7, enemy1 has 960 left
3.70 hero hits enemy1 by 6, enemy1 has 954 left
4.20 hero hits enemy1 by 7, enemy1 has 947 left
4.70 hero hits enemy1 by 7, enemy1 has 940 left)"},
            {"Give(hero, 300401)", 1, R"(
0.05 hero has 300401
0.10 sound gun, muzzle at 0.5,0.5, tracer at 0.5,0.5, blow at 1,0.8, nobody hits enemy1 by 10, enemy1 has 990 left
0.35 sound gun, muzzle at 0.4,-0.1, tracer at 0.4,-0.1
0.40 blow at 1,0.8, nobody hits enemy1 by 10, enemy1 has 980 left
0.50 sound gun, muzzle at 0.4,-0.1, tracer at 0.4,-0.1
0.55 blow at 1,0.8, nobody hits enemy1 by 10, enemy1 has 970 left
0.70 sound gun, muzzle at 0.3,-0.2, tracer at 0.3,-0.2
0.75 blow at 1,0.8, nobody hits enemy1 by 10, enemy1 has 960 left
0.90 sound gun, muzzle at 0.3,-0.2, tracer at 0.3,-0.2
0.95 blow at 1,0.8, nobody hits enemy1 by 10, enemy1 has 950 left)"},
            {"Give(hero, 300601)", 5, R"(
0.05 sound rougelike_ranshaoping, bomb at 0,1, bomb at -0.9,-0.5, bomb at 0.9,-0.5, hero has 300601
0.40 tracer at 0,4, tracer at -3.5,-2, tracer at 3.5,-2
0.90 fire at 0,4, fire at -3.5,-2, fire at 3.5,-2
0.95 hero hits enemy2 by 10, enemy2 has 990 left
1.50 hero hits enemy2 by 10, enemy2 has 980 left
2.00 hero hits enemy2 by 10, enemy2 has 970 left
2.50 hero hits enemy2 by 10, enemy2 has 960 left
3.00 hero hits enemy2 by 10, enemy2 has 950 left
3.50 hero hits enemy2 by 10, enemy2 has 940 left
3.95 sound rougelike_ranshaoping, bomb at 0,1, bomb at -0.9,-0.5, bomb at 0.9,-0.5
4.30 tracer at 0,4, tracer at -3.5,-2, tracer at 3.5,-2
4.80 fire at 0,4, fire at -3.5,-2, fire at 3.5,-2
4.85 hero hits enemy2 by 10, enemy2 has 930 left)"},
            {"Give(hero, 300701)", 2, R"(
0.05 rocket at 0,0, sound rougelike_huojiandan_baozha, hero has 300701
0.25 rocket at 0,0, sound rougelike_huojiandan_baozha
0.40 rocket at 0,0, sound rougelike_huojiandan_baozha
0.45 sound rougelike_huojiandan_fashe, blow_up at 0,4, hero hits enemy2 by 10, enemy2 has 990 left
0.60 rocket at 0,0, sound rougelike_huojiandan_baozha
0.65 sound rougelike_huojiandan_fashe, blow_up at 0,4, hero hits enemy2 by 10, enemy2 has 980 left
0.75 blow_up at 1,0.8, hero hits enemy1 by 10, enemy1 has 990 left
0.80 blow_up at 0,4, hero hits enemy2 by 10, enemy2 has 970 left)"},
            {"Give(hero, 300801)", 2, R"(
0.05 loop rougelike_lichang, field at 0,0, hero hits enemy1 by 5, hero has 300801, enemy1 has 995 left
0.55 hero hits enemy1 by 5, enemy1 has 990 left
1.05 hero hits enemy1 by 5, enemy1 has 985 left
1.60 hero hits enemy1 by 5, enemy1 has 980 left)"},
            {"Give(hero, 300901)", 5, R"(
0.05 loop rougelike_zhuantou, blade at 0,1, hero has 300901
0.15 blade at -1,0
0.25 blade at 0,-1
0.30 hero hits enemy2 by 10, enemy2 has 990 left
0.35 blade at 1,0
0.40 hero hits enemy1 by 10, enemy1 has 990 left
4.45 loop rougelike_zhuantou, blade at 0,1
4.55 blade at -1,0
4.65 blade at 0,-1
4.70 hero hits enemy2 by 10, enemy2 has 980 left
4.75 blade at 1,0
4.80 hero hits enemy1 by 10, enemy1 has 980 left)"},
            {"Give(hero, 301001)", 2, R"(
0.05 tracer at 0,1, hero has 301001
0.15 tracer at -1,0
0.25 tracer at 0,-1
0.30 hero hits enemy2 by 10, enemy2 has 990 left
0.35 tracer at 1,0
0.40 hero hits enemy1 by 10, enemy1 has 990 left)"},
            {"Give(hero, 301101)", 4, R"(
0.05 sound rougelike_huixuanbiao, blade_boomerang at 0,0, hero has 301101
0.35 sound rougelike_huixuanbiao, blade_boomerang at 0,0, hero hits enemy2 by 10, enemy2 has 990 left
1.60 hero hits enemy2 by 10, enemy2 has 980 left)"},
        });
}

// Rules may leave a number out, or have a number of shots that the weapon has no table for.
TEST_F(StageTest, WeaponsWithOtherNumbers) {
  // The new functions must be there before Story gives the buffs. Lua hands the numbers back by
  // position, so each has to keep its place in the list, also where it is 0.
  Run(R"(
    function ShootRogueBuffConfig.GetShootRoguelikeBuff300101Config()
      return 0, 1, 2.5, 0.3, 1000, 0, 10, 0, 500, 0.5, 0, 0
    end
    function ShootRogueBuffConfig.GetShootRoguelikeBuff300901Config()
      return 1000, 9, 0, 20, 1, 10, 0, 100
    end)");
  // This adds a row for a buff with the id 102802, so that the loop below can give it like the
  // others. Its numbers stand in args, not in a function of the rules.
  Know("Buff", 102802, "{ firestTick = true, args = { 0, 0, 10, 2000 } }");
  for (int id : {300101, 300901, 301001, 102802}) {
    // With such numbers the exact moments and damage don't matter. It is enough that the weapon
    // works at all and hits the one enemy, 2.3 away and behind the hero to the left, within 3
    // seconds.
    EXPECT_THAT(Story("{ { -1.2, -2 } }", "Give(hero, " + std::to_string(id) + ")", 3),
                testing::HasSubstr("hits enemy1"))
        << id;
  }
}

// Most of these buffs change only a number of the hero. If the story reports that number, it
// stands in the line, as with attackPer; otherwise the line shows just that the hero has the buff.
// A share of 1000 is a tenth, so hpPer 1000 lifts the hero from 1000 to 1100, and the hit points
// he has left rise with the limit.
TEST_F(StageTest, RunStats) {
  // The last cases join two gifts. With 302001 the bolts of 300201 come again after 4.2 seconds,
  // from 0.15 to 4.35, where RunWeapons has 4.6. Taking 302001 away at 1.00 starts a new round at
  // once, at 1.05, instead of leaving the old wait to run out. Giving 301601 twice adds up to
  // 2000, and the story has no second line for getting it, since the hero has that buff already.
  Check("{ { 1, 0.8 }, { 0, 4 } }",
        {
            {"Give(hero, 301201)", 1, R"(
0.05 hero has 301201)"},
            {"Give(hero, 301301)", 1, R"(
0.05 sound changeweapon, hero has 301301)"},
            {"Give(hero, 301401)", 1, R"(
0.05 sound changeweapon, hero has 301401)"},
            {"Give(hero, 301501)", 1, R"(
0.05 sound changeweapon, hero has 301501)"},
            {"Give(hero, 301601)", 1, R"(
0.05 hero has 301601, attackPer 1000)"},
            {"Give(hero, 301701)", 1, R"(
0.05 hero has 301701, hero has 1100 left, hpPer 1000)"},
            {"Give(hero, 301801)", 1, R"(
0.05 hero has 301801, finalDamageReducePer 1000)"},
            {"Give(hero, 301901)", 1, R"(
0.05 hero has 301901, powerGetPer 1000)"},
            {"Give(hero, 302001)", 1, R"(
0.05 hero has 302001)"},
            {"Give(hero, 302101)", 5, R"(
0.05 hero has 302101
5.00 nobody heals hero by 50)"},
            {"Give(hero, 302201)", 1, R"(
0.05 hero has 302201)"},
            {"Give(hero, 302301)", 1, R"(
0.05 hero has 302301, moveSpeedPerAnim 1000)"},
            {"Give(hero, 302401)", 1, R"(
0.05 hero has 302401, absorbItemRangePer 1000)"},
            {"Give(hero, 302501)", 1, R"(
0.05 hero has 302501, hero has 1100 left, hpPer 1000)"},
            {"Give(hero, 302601)", 1, R"(
0.05 hero has 302601)"},
            {"Give(hero, 302701)", 1, R"(
0.05 hero has 302701)"},
            {"Give(hero, 302001) After(0.1, function() Give(hero, 300201) end)", 5, R"(
0.05 hero has 302001
0.10 hero has 300201
0.15 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 990 left
0.35 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 980 left
0.50 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 970 left
4.35 ray_of_lightning at 1,0.8, sound rougelike_leiji, hero hits enemy1 by 10, enemy1 has 990 left
4.55 ray_of_lightning at 1,0.8, sound rougelike_leiji, hero hits enemy1 by 10, enemy1 has 980 left
4.75 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 960 left)"},
            {"Give(hero, 302001) After(0.1, function() Give(hero, 300201) end) "
             "After(1, function() hero:RemoveBuff(302001, false) end)",
             2, R"(
0.05 hero has 302001
0.10 hero has 300201
0.15 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 990 left
0.35 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 980 left
0.50 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 970 left
1.00 hero loses 302001
1.05 ray_of_lightning at 1,0.8, sound rougelike_leiji, hero hits enemy1 by 10, enemy1 has 990 left
1.25 ray_of_lightning at 1,0.8, sound rougelike_leiji, hero hits enemy1 by 10, enemy1 has 980 left
1.45 ray_of_lightning at 0,4, sound rougelike_leiji, hero hits enemy2 by 10, enemy2 has 960 left)"},
            {"Give(hero, 301601) After(0.5, function() Give(hero, 301601) end)", 1, R"(
0.05 hero has 301601, attackPer 1000
0.50 attackPer 2000)"},
        });
}

TEST_F(StageTest, BladesAreSeenInEachFrameThoughTheirReachGrows) {
  Run("SkillStage.isSeen = true SkillStage.Begin({}) SkillStage.Give(SkillStage.hero, 300101)");
  // After 2 seconds the blades are out and circling; their first round lasts beyond 4 seconds. So
  // the next gift meets blades in use.
  Play(2);
  // This gift makes the reach grow while the blades fly. Whatever is set up anew for that must not
  // leave a blade hidden, not even for a single frame.
  Run("SkillStage.Give(SkillStage.hero, 302601)");
  for (int i = 0; i < 4; ++i) {
    // The frame comes before the look, so the first pass already sees the gift at work. Four
    // frames are looked at one by one, because a short flicker would be gone by the end of a
    // longer Play.
    frame();
    for (const auto& blade : Player()->GetBuffObj(300101)->effectList)
      EXPECT_TRUE(blade->effectTRS->object()->active()) << "in frame " << i;
  }
}

// Needles, drills, rockets and blades are long.
TEST_F(StageTest, WhatFliesInARunPointsAhead) {
  for (int weapon : {300101, 300701, 300901, 301001}) {
    // Each weapon gets a stage of its own, with one enemy off the axes, so that an effect which
    // merely keeps its starting direction doesn't pass by chance.
    Run("SkillStage.Begin({ { 5, 3 } }) SkillStage.Give(SkillStage.hero, " +
        std::to_string(weapon) + ")");
    Play(0.5f);  // by now the blades have their distance
    // The former places are kept by effect and not by index, since effects come and go in the list
    // while the weapon works. The map is new for each weapon.
    std::map<const EffectEntity*, Vec3> places;
    int flown = 0;
    for (int i = 0; i < 10; ++i) {
      for (const auto& look : Player()->GetBuffObj(weapon)->effectList) {
        Vec3 place = look->effectLogicTRS->position();
        // try_emplace stores the place of an effect seen for the first time and leaves a known one
        // as it is. A new effect has no former place and so no direction to compare yet.
        auto [former, isNew] = places.try_emplace(look.get(), place);
        if (!isNew) {
          ++flown;
          // The heading is compared with the step since the last frame. The limit leaves some
          // room, because a blade on a circle moves along a chord, which turns a little away from
          // the heading at either end of it.
          EXPECT_LT(angle(look->effectLogicTRS->forward(), place - former->second), 10) << weapon;
        }
        // Only after the comparison does the place become the former one. Stored earlier, the step
        // would be zero and have no direction.
        former->second = place;
      }
      // The frame belongs after the loop over the effects, so that they are all measured in the
      // same moment and exactly one frame lies between two places.
      frame();
    }
    // Without this the test would also pass if the weapon never had an effect that lived for two
    // frames.
    EXPECT_GT(flown, 0) << weapon;
  }
}

TEST_F(StageTest, AGunOnTheBackIsTakenInHand) {
  // The second weapon and the switch put 1002 in hand and 1001 on the back. Otherwise the buff
  // would find its weapon in hand already and the test would show nothing.
  CharacterManager::Instance()->AddWeapon(Player(), 1002);
  Player()->SwitchWeapon();
  // This buff takes the weapon 1001 in hand.
  Run("SkillStage.Begin({}) SkillStage.Give(SkillStage.hero, 301201)");
  // The gift works on later frames, not within the call, so the hands are looked at only after a
  // few of them.
  frames(3);
  // The two must have changed places: true asks for the weapon in hand, false for the other one.
  // The second check makes sure that 1002 went to the back and wasn't lost.
  EXPECT_EQ(Player()->GetWeaponInfoByIsCru(true)->WeaponInfo()->id, 1001);
  EXPECT_EQ(Player()->GetWeaponInfoByIsCru(false)->WeaponInfo()->id, 1002);
}

TEST_F(StageTest, Items) {
  // A heal appears as what was added, and heals in one moment are summed: two packages of 300 make
  // the one line of 600, from 100 to 700. 400401 brings the enemies to 0 without a hit, so its
  // story has no damage, only the falls.
  Check("{ { 1, 0.8 }, { 0, 4 } }",
        {
            {"hero:ForceChangeHP(500) Give(hero, 400601)", 1, R"(
0.05 hero heals hero by 300, hero has 800 left)"},
            {"local run = Client.Vorn.ShootingGame.ShootRoguelikeManager.Instance "
             "hero:ForceChangeHP(100) run:GetBloodPackage() run:GetBloodPackage()",
             1, R"(
0.05 hero heals hero by 600, hero has 700 left)"},
            {"Give(hero, 400401)", 1, R"(
0.05 enemy1 has 0 left, enemy1 falls, enemy2 has 0 left, enemy2 falls)"},
        });
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
