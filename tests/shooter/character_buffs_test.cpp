// What the buffs of characters do, moment by moment, with enemies at 1, 0.8 and 0, 4.
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "tests/shooter/stage_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// Plays short scripts on a stage with two enemies and compares the trace of effects, hits, buffs
// and life with an expected one, then follows single buffs through engine objects. The table in
// the first test covers buffs that the game's tables define. The later tests put buffs of their
// own into the tables or into the cache of the buff manager, give them to the hero or an enemy,
// and let frames of 0.05 seconds pass before they look. Begin comes first each time, since it sets
// up the hero and the enemies that the scripts name.
TEST_F(StageTest, Characters) {
  // Each row holds a script, the seconds that it runs and the trace expected. Life and shields can
  // be checked by sums: 5701 heals 70 at a time, so 500 becomes 570, 640 and 710. With 3701, the
  // enemy loses 60, 10, 60 and 10, so every second blow costs 50 more. With 2201, a strike of 100
  // leaves 50 of 150 points, shown one frame after the hit, and giving the buff again brings the
  // shield back to 150, not to 200.
  Check("{ { 1, 0.8 }, { 0, 4 } }",
        {
            {"Give(hero, 5501)", 6, R"(
0.05 hero has 5501
5.00 blow_up at 0,0, hero hits enemy1 by 30, hero loses 5501, enemy1 has 970 left)"},
            {"Give(enemies[1], 5501) After(1, function() "
             "Client.Vorn.ShootingGame.CharacterManager.Instance:PoolClose(enemies[1]) end)",
             2, R"(
0.05 enemy1 has 5501
1.00 enemy1 loses 5501, enemy1 has 0 left)"},
            {"Give(hero, 5601) After(1.2, function() Move(enemies[1], 9, 0) end)", 2, R"(
0.05 beam at 0,0, hero has 5601
0.50 enemy1 has 5801, enemy2 has 5801
1.55 enemy1 loses 5801)"},
            {"Give(hero, 5601) After(1.2, function() "
             "Client.Vorn.ShootingGame.CharacterManager.Instance:ChangeChaCamp(enemies[1], 1) end)",
             2, R"(
0.05 beam at 0,0, hero has 5601
0.50 enemy1 has 5801, enemy2 has 5801
1.55 enemy1 loses 5801)"},
            {"hero:ForceChangeHP(500) Give(hero, 5701)", 4, R"(
0.05 hero has 5701, hero has 500 left
1.00 hero has 570 left
2.05 hero has 640 left
3.05 hero loses 5701, hero has 710 left)"},
            {"Give(hero, 5201)", 3, R"(
0.05 hero has 5201
0.50 nobody hits hero by 7, hero has 993 left
1.00 nobody hits hero by 7, hero has 986 left
1.55 nobody hits hero by 7, hero has 979 left
2.05 nobody hits hero by 7, hero loses 5201, hero has 972 left)"},
            {"Give(hero, 5201) hero.buffs[5201].fixedDamage = 30", 1.2f, R"(
0.05 hero has 5201
0.50 nobody hits hero by 32, hero has 968 left
1.00 nobody hits hero by 32, hero has 936 left)"},
            {"Give(hero, 2201) Blows(3)", 4, R"(
0.05 blow at 0,0, beam at 0,0, hero has 2201, shield 150
1.05 enemy1 hits hero by 10, hero hits enemy1 by 10, enemy1 has 990 left
1.10 shield 140
2.05 enemy1 hits hero by 10, hero hits enemy1 by 10, enemy1 has 980 left
2.10 shield 130
3.05 enemy1 hits hero by 10, hero hits enemy1 by 10, enemy1 has 970 left
3.10 shield 120)"},
            {"Give(hero, 2201) After(1, function() Strike(enemies[1], hero, 100) end) "
             "After(2, function() Give(hero, 2201) end)",
             3, R"(
0.05 blow at 0,0, beam at 0,0, hero has 2201, shield 150
1.05 enemy1 hits hero by 100
1.10 shield 50
2.05 shield 150)"},
            {"hero:ForceChangeHP(900) Give(hero, 2401)", 2, R"(
0.05 strong at 0,0, hero has 2401, hero has 900 left, attackPer 500, shield 0)"},
            {"Give(hero, 3701) Blows(4)", 5, R"(
0.05 hero has 3701
1.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 990 left, enemy1 has 940 left
2.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 980 left, enemy1 has 930 left
3.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 970 left, enemy1 has 870 left
4.05 enemy1 hits hero by 10, hero hits enemy1 by 10, hero has 960 left, enemy1 has 860 left)"},
            {"Give(hero, 4101) After(1, function() hero:ForceChangeHP(550) end)", 2, R"(
0.05 hero has 4101
1.00 hero has 550 left
1.05 finalDamageReducePer 1200)"},
            {"Give(hero, 9901)", 4, R"(
0.05 hero has 9901
3.05 hero loses 9901)"},
            {"Give(enemies[1], 5401)", 2, R"(
0.05 enemy1 has 5401
1.00 enemy1 loses 5401)"},
        });
}

// The buff has no tickTime, and such a gap must not be read as a tick in each frame. Its 1000
// ten-thousandths of a limit of 1000 are 100 points, so 500 becomes 600, and the whole second
// shows just that one line.
TEST_F(StageTest, AHealingWithoutTicksHealsOnce) {
  Know("Buff", 5702, "{ buffType = 7, firestTick = true, args = { 1000, 0 } }");
  EXPECT_EQ(Story("{ }", "hero:ForceChangeHP(500) Give(hero, 5702)", 1),
            "\n0.05 hero has 600 left");
}

// The second argument is the largest 32-bit int, so adding it to 500 would overflow if the sum
// were made before the limit is applied. Life must end at exactly 1000.
TEST_F(StageTest, AHealingOfMoreThanAnyLifeHoldsFillsItUp) {
  Know("Buff", 5704, "{ buffType = 7, args = { 0, 2147483647 } }");
  Story("{ }", "hero:ForceChangeHP(500) Give(hero, 5704)", 1);
  EXPECT_EQ(Player()->resource->hp, 1000);
}

TEST_F(StageTest, ABuffThatRenewsItselfActsOnceAFrame) {
  Know("Buff", 5703, "{ firestTick = true, duration = 5 }");
  // The replaced DoUpdate removes its own buff and gives it anew while the buffs are being
  // updated. If the new one were updated in the same frame, this would go on without end; the stop
  // at 100 turns that into a wrong count instead of a test that hangs.
  Run(R"(
    acts = 0
    Client.Replace(Client.Vorn.ShootingGame.BaseBuffObj, "DoUpdate", function(buff)
      acts = acts + 1
      if buff.buffInfo.id ~= 5703 or acts >= 100 then return end
      SkillStage.hero:RemoveBuff(5703, true)
      SkillStage.Give(SkillStage.hero, 5703)
    end)
    SkillStage.Begin({})
    SkillStage.Give(SkillStage.hero, 5703)
  )");
  frames(10);
  // Ten frames make ten actions, give or take the frame in which the buff begins.
  EXPECT_NEAR(Global<int>("acts"), 10, 1);
}

// A life time of 0 or less means that an effect has no end of its own.
TEST_F(StageTest, WhatABuffShowsWithoutAnEndGoesWithIt) {
  Run("SkillStage.Begin({ { 0, 4 } })");
  const int look = 364;
  // Counts the hero's effects that are still in use. The list may hold finished ones, marked
  // unUse, and there may be no list for him at all, which counts as 0.
  auto shown = [] {
    const auto* all = ShootEffectManager::Instance()->effects.find(Player()->chaId);
    return all ? std::ranges::count(*all, false, [](const auto& one) { return one->unUse; }) : 0;
  };
  auto buffs = ShootBuffManager::Instance();
  for (float lifeTime : {0.0f, -1.0f}) {
    // This changes the record that later effects with this look are made from, so it has to come
    // before the buff is created.
    ShootEffectManager::Instance()->GetEffectInfoByConfigId(look)->lifeTime = lifeTime;
    for (int type : {1, 2, 5, 6, 9}) {
      // The ids lie 100 apart because buffs that share all but the last two digits push each other
      // out.
      int id = 880000 + 100 * type;
      // The entry in the cache stands in for a line of the buff table, and CreateBuffObj finds it
      // there by its id.
      BuffInfo& info = buffs->BuffInfoCache[id];
      info.id = id;
      info.buffType = type;
      info.effectId = {look};
      // A duration of 0.2 seconds is four frames: after two the effect must be there, after twelve
      // it must have gone, though it has no end of its own.
      info.duration = 0.2f;
      Player()->AddBuff(buffs->CreateBuffObj(Player(), id));
      frames(2);
      EXPECT_EQ(shown(), 1) << type << " " << lifeTime;
      frames(10);
      EXPECT_EQ(shown(), 0) << type << " " << lifeTime;
    }
  }
}

TEST_F(StageTest, WhatABuffShowsLastsAsLongAsItWhenItIsGivenAgain) {
  // Buffs that confuse, taunt, or strengthen beside enemies.
  for (auto [buff, seconds] : {std::pair{9901, 3.0f}, {5601, 5.0f}, {2401, 8.0f}}) {
    SCOPED_TRACE(buff);
    Run("SkillStage.Begin({ { 0, 2 } })");
    // The effect gets the same length as the buff, so one that isn't renewed along with the buff
    // would run out too early.
    ShootEffectManager::Instance()->GetEffectInfoByConfigId(364)->lifeTime = seconds;
    // The shares add up to 1.2 lengths. For 9901 with its 3 seconds, the buff is given at 0 and at
    // 1.5, and the look comes at 3.6: the first effect would have ended at 3, the renewed buff
    // lasts until 4.5.
    for (float share : {0.5f, 0.7f}) {
      Run("SkillStage.Give(SkillStage.hero, " + std::to_string(buff) + ")");
      Play(share * seconds);
    }
    const auto* shown = ShootEffectManager::Instance()->effects.find(Player()->chaId);
    EXPECT_TRUE(shown && !shown->empty());
  }
}

TEST_F(StageTest, AMarkShowsOnceTheLifeBarHasLoaded) {
  // The function returns the global bar, which is still nil here, so the buff starts without
  // anything to put its mark on.
  Run(R"(
    function CShapeGetHpTrs() return bar end
    SkillStage.Begin({ { 0, 4 } })
    SkillStage.Give(SkillStage.enemies[1], 3201)
  )");
  // Nine frames pass without a bar. The buff has to keep asking instead of giving up after its
  // first try.
  frames(9);
  // Builds the least that the mark needs: a bar with a child called topShow that carries an image.
  // Setting the global bar makes the function above answer with it from now on.
  Run(R"(
    local create = Client.GameUtility.CreatePrimitiveLocalObj
    bar = create("bar", nil):transform()
    local top = create("topShow", nil)
    top:transform():setParent(bar, false)
    mark = top:addComponent("UImage")
  )");
  frames(5);
  Run("shown = mark.spriteName");
  EXPECT_EQ(Global("shown"), "sabrene1");

  // Rules may show a mark of their own.
  Run(R"(
    local Mark = Client.Vorn.ShootingGame.BuffSabrene
    Client.Replace(Mark, "UpdateStack", function() mark.spriteName = "skull" end)
    SkillStage.Begin({ { 0, 4 } })
    SkillStage.Give(SkillStage.enemies[1], 3201)
  )");
  frames(5);
  Run("shown = mark.spriteName");
  // The image still held sabrene1 from the first part, so skull shows that the script's
  // UpdateStack has run and that nothing has written over it.
  EXPECT_EQ(Global("shown"), "skull");
}

TEST_F(StageTest, WhoChangesSidesHasThePassiveBuffsOfHisNewOne) {
  Run("SkillStage.Begin({ { 0, 4 } })");
  auto buffs = ShootBuffManager::Instance();
  // The ids belong to different families, 8801 and 8802, so neither buff can drive out the other.
  const int theirs = 880100, ours = 880200;
  for (auto [id, target] :
       {std::pair(theirs, EBuffTargetType::AllEnemy), std::pair(ours, EBuffTargetType::Our)}) {
    BuffInfo& info = buffs->BuffInfoCache[id];
    info.id = id;
    info.targetType = static_cast<int>(target);
    // This object has no bearer; it is only kept as a pattern for those whom its target type fits.
    buffs->CachePassiveSkillBuff(buffs->CreateBuffObj(id));
  }
  auto characters = CharacterManager::Instance();
  Ref<ChaState> one = characters->enemysChars.front();
  // The enemy was born before these buffs were cached, so it has to be judged once by hand.
  buffs->JudgeAddPassiveBuff(one);
  // The first change leads to the camp that the enemy is in already and must not cost it its buff.
  // The other two lead there and back, so each buff is both gained and lost.
  for (ECamp camp : {ECamp::Enemy, ECamp::Our, ECamp::Enemy}) {
    characters->ChangeChaCamp(one, camp);
    frames(2);
    EXPECT_EQ(one->HasBuff(theirs), camp == ECamp::Enemy);
    EXPECT_EQ(one->HasBuff(ours), camp == ECamp::Our);
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
