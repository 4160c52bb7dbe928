// What the player collects in a level, and what happens when the rules answer wrongly.
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_roguelike_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::ElementsAre;

class RunTest : public LevelTest {
 protected:
  RunTest() {
    AudioManager::Instance()->Start();
    AudioManager::Instance()->Mute(EAudioLayer::Sound, true);
    Begin("", "", "power = 50");
  }
  static Ref<ShootRoguelikeManager> Growth() { return ShootRoguelikeManager::Instance(); }
  // Reading empties the list, so each call returns just the events since the one before. A second
  // look at the same events finds nothing.
  static std::vector<int> Events() {
    std::vector<int> events;
    for (int event : *Growth()->shootMazeEventList) events.push_back(event);
    Growth()->shootMazeEventList->clear();
    return events;
  }
  static Ref<ShootPower> Drop(int item, Vec3 place) {
    return ShootPowerManager::Instance()->SpawnDropObj(
        MapEventManager::Instance()->GetItemConfig(item), place);
  }
  static void Give(int buff) {
    Player()->AddBuff(ShootBuffManager::Instance()->CreateBuffObj(Player(), buff));
  }
  // Orbs are counted by the name of their model's copy, so a drop counts only once its model is
  // there, and no longer when it is switched off.
  static size_t Orbs() {
    size_t seen = 0;
    for (const auto& place : engine::allComponents<engine::Transform>())
      seen += place->name() == "shoot_orb(Clone)" && place->object()->activeInHierarchy();
    return seen;
  }
};

TEST_F(RunTest, OrbsLieForAMomentAndBecomeExperience) {
  Drop(7, {0, 0, 1});
  Drop(8, {20, 0, 0});
  Play(0.2f);
  // The pause falls into the wait before the orbs appear. A second goes by and there are still
  // none, so the wait counts the level's time and not the clock's.
  Level()->PauseBattle();
  Play(1);
  EXPECT_EQ(Orbs(), 0u);
  Level()->ResumeBattle();
  Play(0.3f);
  EXPECT_EQ(Orbs(), 2u);
  EXPECT_EQ(Growth()->CurrExp(), 0);
  // Only the orb at a distance of 1 is near enough to be picked up; it gives 5. The one at 20
  // stays.
  Play(2);
  EXPECT_EQ(Growth()->CurrExp(), 5);
  EXPECT_EQ(Orbs(), 1u);

  Drop(11, {-20, 0, 0});  // this drop holds no experience, so it stays
  Drop(9, {0, 0, 20});
  Give(400501);  // draws all in, also the one whose model hasn't come
  frames(2);
  // The pause now catches the orbs in flight. If they flew on for these 3 seconds, the experience
  // would be there right after the pause.
  Level()->PauseBattle();
  Play(3);
  Level()->ResumeBattle();
  frame();
  EXPECT_EQ(Growth()->CurrExp(), 5);  // the orbs are still on their way
  Play(4);
  EXPECT_EQ(Orbs(), 1u);
  // The two orbs from afar bring 30 on top of the 5. That is more than the first level takes,
  // which is announced once.
  EXPECT_EQ(Growth()->CurrExp(), 35);
  EXPECT_THAT(Events(), ElementsAre(1));
}

TEST_F(RunTest, AnOrbFliesAsFastInLongFrames) {
  for (float seconds : {0.05f, 0.15f}) {
    SCOPED_TRACE(seconds);
    // The experience of the first pass is still there in the second, so only the difference
    // counts.
    const int before = Growth()->CurrExp();
    Ref<ShootPower> orb = Drop(7, {10, 0, 0});
    Play(1);
    orb->StartPickUp();
    for (int share : {0, 5}) {  // experience that the orb has given, after each 0.15 seconds
      // Three frames of 0.05 or one of 0.15 make the same stretch of time. The limit is 0.14
      // because the sum of floats may end just below 0.15 and would then add a frame. The orb
      // arrives in the second stretch in both cases.
      for (float time = 0; time < 0.14f; time += seconds) frame(seconds);
      EXPECT_EQ(Growth()->CurrExp() - before, share);
    }
  }
}

TEST_F(RunTest, BothGiftsOfOnePauseCount) {
  Level()->PauseLevel();
  // Frames pass between the gifts while the level stands still, so the second comes when the first
  // is already waiting. It must not take its place: two times 1000 makes 2000.
  for (int i = 0; i < 2; ++i) {
    Growth()->AddBuff(301601);
    frames(2);
  }
  Level()->ResumeLevel();
  frames(2);
  EXPECT_FLOAT_EQ(Player()->property()->attackPer, 2000);
}

TEST_F(RunTest, TheFirstTimeLooksAndSoundsAsAnyOther) {
  Level()->EndLevel();
  frames(3);
  Begin("", "", "heroSkillIdList = { { 100101 } }, shootMazeHeroStatuses = { { heroid = 2001 } }");
  // This is taken before any gift is given, so whatever is found here was loaded with the level.
  // The hero and his skill are named in Begin because their sounds depend on them.
  std::map<std::string, int> present = Present();
  // Models and sounds of gifts.
  for (const char* of : {"models/effects/rocket", "audio/rougelike_leiji",
                         "audio/shoot_role0200_skill1", "audio/shoot_changeweapon"})
    EXPECT_EQ(present.count(of), 1u) << of;
}

TEST_F(RunTest, ExperienceFillsLevelsThatTheRulesComplete) {
  Growth()->AddExp(35);  // the first level takes 10, the next one 20
  // The level is full already, so more experience raises no second event. Progress isn't capped at
  // 1: 36 of 10 is 3.6.
  Growth()->AddExp(1);
  EXPECT_THAT(Events(), ElementsAre(1));
  EXPECT_FLOAT_EQ(Growth()->CurrExpProgress(), 3.6f);
  // LevelUp takes the price of the level off and keeps the rest. 36 - 10 leaves 26, enough for the
  // next 20, so the event comes again; then 6 are left and it doesn't.
  Growth()->LevelUp();
  EXPECT_THAT(Events(), ElementsAre(1));
  Growth()->LevelUp();
  EXPECT_THAT(Events(), ElementsAre());
  EXPECT_EQ(Growth()->CurrLevel(), 3);
  EXPECT_EQ(Growth()->CurrExp(), 6);
  Growth()->SetLevelExp(99, 1000);  // a level beyond the table
  Growth()->AddExp(1000);
  EXPECT_THAT(Events(), ElementsAre());
}

TEST_F(RunTest, DamageCountsForWhatDealtIt) {
  // With so many hit points the enemy outlives the 2 seconds. The damage must stand under the id
  // of the buff that dealt it, and nothing under 0.
  Enemy({1, 0, 1})->_baseProp->hp = 100000;
  Growth()->AddBuff(300801);
  Play(2);
  auto dealt = Growth()->GetDamageStatistics();
  EXPECT_GT((*dealt)[300801], 0);
  EXPECT_EQ((*dealt)[0], 0);
}

TEST_F(RunTest, OneErrorForEachIdThatTheRulesDontKnow) {
  // The old function is kept in sample, so that only the id 5 becomes unknown and other buffs
  // still get their rows.
  Run("sample = GetBuffNatvInfo "
      "function GetBuffNatvInfo(id) return id ~= 5 and sample(id) or nil end "
      "function GetSkillNatvInfo(id) "
      "  return id > 9 and { id = id, skillType = id == 777800 and 22 or 2 } or nil end "
      "ShootRogueBuffConfig.GetShootRoguelikeBuff300201Config = function() return 1, 2 end");
  engine.expectError("GetBuffNatvInfo knows no 5");
  engine.expectError("No class for the skill 777700");
  engine.expectError("No class for the skill 777800");
  engine.expectError(
      "GetSkillNatvInfo 777800: Vorn.ShootingGame.SkillInfo.skillType: 22 isn't from");
  engine.expectError("GetShootRoguelikeBuff300201Config(1) has 2 of 7 numbers");
  Enemy({1, 0, 1});
  Ref<ChaState> player = Player();
  // Each id is asked for three times but has one error above, so a repeated failure doesn't fill
  // the log.
  for (int i = 0; i < 3; ++i) {
    Give(5);
    for (int skill : {777700, 777800})
      EXPECT_FALSE(ShootSkillManager::Instance()->PlaySkill(player, skill));
    frame();
  }
  // The buff with too few numbers is still given, and the one after it still does its damage.
  Give(300201);
  Give(300801);
  Play(1);
  EXPECT_TRUE(player->HasBuff(300201));
  EXPECT_GT((*Growth()->GetDamageStatistics())[300801], 0);
}

TEST_F(RunTest, TheRulesCanReplaceEachBuffAlone) {
  // The replacement is made before the buffs are given, since they read their numbers through
  // LoadConfig. 301701 keeps its own 1000, so the change doesn't reach its neighbours.
  Run("Client.Replace(Client.Vorn.ShootingGame.ShootRoguelikeBuff301601, 'LoadConfig', "
      "function(buff) "
      "buff.propInfo.attackPer = 7 end)");
  for (int buff : {301601, 301701}) Give(buff);
  frame();
  EXPECT_EQ(Player()->GetBuffObj(301601)->propInfo->attackPer, 7);
  EXPECT_EQ(Player()->GetBuffObj(301701)->propInfo->hpPer, 1000);
}

TEST_F(RunTest, TheRulesMultiplyHitPointsFromEitherSide) {
  // In 0.5 * life the number comes first, and Lua then calls the multiplication of the right
  // operand with the number as first argument. Both orders have to be understood.
  Run("local life = Client.Vorn.ShootingGame.ChaResource(50, 0, 0) "
      "halves = (life * 0.5).hp .. ' ' .. (0.5 * life).hp");
  EXPECT_EQ(Global("halves"), "25 25");
}

TEST_F(RunTest, SkillsAndBuffsGoOnWhereTheRulesFailInTheirPlace) {
  Run("local game = Client.Vorn.ShootingGame "
      "Client.Replace(game.SkillTyrantAI1, 'DoUpdate', function() error('bad skill') end) "
      "Client.Replace(game.ShootMazeBuff101800, 'DoUpdate', function() error('bad buff') end)");
  engine.expectError("bad skill");
  engine.expectError("bad buff");
  Ref<ChaState> player = Player();
  // The buff 101801 runs on the class named after 101800, which is the one replaced above.
  Give(101801);
  auto skills = ShootSkillManager::Instance();
  skills->PlaySkill(player, 911101);
  player->IsSkilling(true);
  frames(2);
  // An error in DoUpdate ends neither the buff nor the skill; both are still held after two
  // frames.
  EXPECT_TRUE(player->HasBuff(101801));
  EXPECT_EQ(skills->runningSkillList.size(), 1u);
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
