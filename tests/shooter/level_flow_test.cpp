// How a level begins, pauses, is lost and ends, whatever the rules do meanwhile.
#include "client/core/player_leaves.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/game_settings.h"
#include "client/shooter/characters/unit_anim.h"
#include "client/shooter/content/base_skill_obj.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/graphics/shader_values.h"
#include "engine/scene/navigation.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

using LevelFlowTest = LevelTest;

// Plays levels of the shooting game frame by frame and checks how they pause, are lost or won, and
// are left while loading, in play or in the middle of a callback. A test lays out a level with
// Begin, or with Ask where the level may never become playable, then steps time with Play and
// frames. What the level tells the Lua rules is recorded, and News and Shown remove the lines they
// return, so a second question hears just what came since. Tests of leaving compare Present before
// and after, which counts scene objects and held assets.
TEST_F(LevelFlowTest, APausedLevelStandsStill) {
  Begin();
  float begun = Level()->LevelTime();
  Level()->PauseLevel();
  Play(1);
  EXPECT_EQ(Level()->LevelTime(), begun);
  // The battle is paused before the level resumes, so the two pauses overlap. From here the
  // level's clock runs again while the characters still wait.
  Level()->PauseBattle();
  Level()->ResumeLevel();
  Player()->OrderMoveBy({5, 0, 0});
  Play(1);
  // Play(1) is 20 frames of 0.05 s, so the margin of 0.06 forgives one frame.
  EXPECT_NEAR(Level()->LevelTime(), begun + 1, 0.06f);
  EXPECT_EQ(Player()->transform->position().x, 0);
  Level()->ResumeBattle();
  frame();
  // The order was given during the pause. It has to be kept, not dropped, for one frame after the
  // resume to move the player.
  EXPECT_GT(Player()->transform->position().x, 0);
  // Four calls pause or resume, but the display hears of two changes.
  EXPECT_THAT(Shown(Show::GamePauseChange), SizeIs(2));
}

// A model that performs does so at its own pace.
TEST_F(LevelFlowTest, WhoPerformsStandsStillInABattlesPause) {
  Begin();
  auto walker =
      CharacterManager::Instance()->CreateCharacter(3002, 1, {0, 0, 8}, 180, 1, 2, 1, true, {});
  walker->SetAIEnable(false);
  frames(10);
  float played = 0;
  // The callback reports the seconds played, which makes `played` the measure of the model's own
  // progress.
  walker->_unitAnim->actionMgr->PlayModelSkill(1, {}, {}, false,
                                               {walker, [&](float seconds) { played = seconds; }});
  frames(5);
  // Without this check a model that never performed would pass the comparison below with 0 on both
  // sides.
  ASSERT_GT(played, 0);
  Level()->PauseBattle();
  // One frame runs before the sample is taken, so the test asks for stillness from the frame after
  // the pause, not within it.
  frame();
  float before = played;
  frames(5);
  EXPECT_EQ(played, before);
  Level()->ResumeBattle();
  frames(5);
  EXPECT_GT(played, before);
  Level()->PauseBattle();
  Player()->Kill(true, true);  // the player can fall even while the battle pauses
  EXPECT_EQ(Player()->_animator->speed(), 1);
}
TEST_F(LevelFlowTest, WhoIsBeingBornStandsStillInABattlesPause) {
  Begin();
  Know("RoleBaseEnemy", 3070,
       "{ chaType = 5, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, bornDuration "
       "= 1 }");
  Ref<ChaState> one = Enemy({0, 0, 8}, 3070);
  // Five frames are 0.25 s of a birth that lasts 1 s, so the pause catches the beetle with 0.75 s
  // to go.
  frames(5);
  Ref<UnitAnim> beetle = one->_unitAnim;
  Level()->PauseBattle();
  // Two seconds are twice the whole birth. If its clock ran on in the pause, the beetle would be
  // past Born by now.
  Play(2);
  EXPECT_EQ(beetle->currBakeAnimType, AnimType::Born);
  // The newcomer moves in a battle's pause, but not behind a menu.
  Ref<ChaState> newcomer = Enemy({3, 0, 8});
  Play(1);
  Ref<UnitAnim> late = newcomer->_unitAnim;
  const float shown = late->currBakeAnimTime;
  EXPECT_GT(shown, 0);
  // The level's pause comes on top of the battle's, and this one must freeze the newcomer's clip
  // to the exact value.
  Level()->PauseLevel();
  Play(1);
  EXPECT_EQ(late->currBakeAnimTime, shown);
  Level()->ResumeLevel();
  Level()->ResumeBattle();
  Play(2);
  EXPECT_EQ(beetle->currBakeAnimType, AnimType::Idle);
}

// The shader plays the dead one's clip on, and may repeat it until the pose follows.
TEST_F(LevelFlowTest, WhoFallsInAPauseFallsOnce) {
  Begin();
  Ref<ChaState> one = Enemy({0, 0, 8});
  frames(5);
  one->Kill(true, true);
  // The fall is 0.25 s old when the level pauses. The pose must still follow behind the menu, or
  // the clip would be seen to start over.
  frames(5);
  Level()->PauseLevel();
  Play(2);
  EXPECT_EQ(one->_unitAnim->currBakeAnimType, AnimType::DeathPose);
}

TEST_F(LevelFlowTest, ALevelIsLostOnce) {
  // The third argument goes into the level's info, so this level may last 1 s. Play(2) runs a
  // further second past the limit, in which a repeated loss would add a second line.
  Begin("", "", "maxTime = 1");
  Play(2);
  EXPECT_THAT(Shown(Show::GameFail), ElementsAre("3 0.0"));
  EXPECT_TRUE(ShootSkillReleaseManager::Instance()->banRelease)
      << "he would aim over the news of his defeat";
  Level()->ControlReleaseSkill(false);  // a panel that closes late allows skills again
  EXPECT_TRUE(ShootSkillReleaseManager::Instance()->banRelease);
}

TEST_F(LevelFlowTest, WhoHasWonLosesNoMore) {
  Begin("", R"("triggers": [{ "eventId": 1, "triggerType": "Wait",
                 "model": { "runType": "passive", "nodes": [{ "doEvent": "GameSuccess" }] } }])");
  // The events must be started before the waiting one is triggered by its id. The frame after that
  // lets its GameSuccess run.
  MapEventManager::Instance()->StartEvent();
  MapEventManager::Instance()->TriggerWaitEvent(1);
  frame();
  Player()->Kill(true, true);  // the player falls while the rules show his victory
  frames(3);
  EXPECT_THAT(Shown(Show::GameFail), IsEmpty());
}

TEST_F(LevelFlowTest, WhoFallsWithTheLastEnemyHasLost) {
  Begin(
      R"("units": [{ "id": 5001, "configId": 3001, "unitGroupId": 7, "unitScale": 1, "posList": [{ "x": 5 }] }])",
      R"("triggers": [{ "eventId": 1, "triggerType": "EnemyGroupKilled", "EnemyGroupKilled_GroupId": 7,
           "model": { "runType": "passive", "nodes": [{ "doEvent": "GameSuccess" }] } }])");
  MapEventManager::Instance()->StartEvent();
  // The unit needs these frames to appear, as it is looked up by its configId right after.
  frames(3);
  CharacterManager::Instance()->GetChaStateByConfigId(3001)->Kill(true, true);
  // No frame runs between the two deaths, so the group's victory and the player's defeat fall due
  // together. The defeat must win although the enemy died first.
  Player()->Kill(true, true);
  frames(3);
  EXPECT_THAT(Shown(Show::GameFail), ElementsAre("1 2.0"));
  EXPECT_THAT(News(LuaEventKey::ShootingGameEvent, ShootingGameEventKey::GameSuccess), IsEmpty());
}

TEST_F(LevelFlowTest, ALevelIsLostWithThoseWhomItProtects) {
  Know("RoleBaseEnemy", 3012,
       "{ chaType = 9, camp = 1, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200 }");
  // In the first round the guarded one is closed into the pool and SizeIs(falls) expects 0 losses.
  // In the second it is killed and 1 is expected.
  for (bool falls : {false, true}) {  // the protected one falls or leaves
    Begin(R"("levelInfo": { "protectUnitGroupId": 7 },
             "units": [{ "id": 5001, "configId": 3012, "unitGroupId": 7, "unitScale": 1, "posList": [{ "x": 5 }] }])");
    frames(3);
    EXPECT_THAT(Shown(Show::GameFail), IsEmpty());
    auto characters = CharacterManager::Instance();
    Ref<ChaState> guarded = characters->GetChaStateByConfigId(3012);
    falls ? guarded->Kill(true, true) : characters->PoolClose(guarded);
    frames(3);
    EXPECT_THAT(Shown(Show::GameFail), SizeIs(falls));
    // A level must be gone before the next Begin, since asking for one while another is there
    // throws.
    Level()->EndLevel();
    frame();
  }
}

TEST_F(LevelFlowTest, ALevelMayBeLeftAtAnyMomentOfItsLoading) {
  const char* layout = R"(
      "view": [{ "id": 2001, "path": "models/prefabs/shoot_crate" }],
      "units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "posList": [{ "z": 5 }] }])";
  // One full level runs first, so that whatever stays after a level is already part of `before`.
  Begin(layout);
  Level()->EndLevel();
  auto before = Present();
  // Twenty-five moments give waits of 0 to 12 frames, tried with finishAll off and then on. Moment
  // 7, for example, waits 3 frames with it on. Moment 24 ends the row with 12 frames and it off.
  for (int moment = 0; moment < 25; ++moment) {
    engine.finishAll = moment % 2;
    Ask(layout);
    frames(moment / 2);
    // No frame follows, so the next round asks for a level directly after this one was left.
    Level()->QuitLevel();
  }
  engine.finishAll = true;
  EXPECT_EQ(Present(), before);
}

TEST_F(LevelFlowTest, ALevelThatLoadsOnTheWayBeginsWithItsScene) {
  // The fixture has already entered the shooting scene. Leaving it lets the level load with no
  // scene to begin in.
  facade->ExitSceneManager();
  Ask(R"("levelInfo": { "bornPosition": { "x": 20 }, "mapRotaAngle": 90 })");
  Play(1);
  EXPECT_THAT(News(ready), IsEmpty());
  facade->ChangeSceneManager(ESceneType::Shoot);
  Play(1);
  EXPECT_THAT(News(ready), SizeIs(1));
  Vec3 camera = ShootCameraManager::Instance()->GetCurCamera()->transform()->position();
  // The hero is born at x = 20, so the camera stands 10.6 away from him. The map's angle of 90
  // turns that distance onto x, which leaves z at 0.
  EXPECT_NEAR(camera.x, 30.6f, 0.1f) << "it looks at the hero from behind";
  EXPECT_NEAR(camera.z, 0, 0.1f);
}

TEST_F(LevelFlowTest, ALevelThatLoadsAheadLeavesWithItsPlayer) {
  facade->ExitSceneManager();
  Ask();
  frames(3);
  PlayerLeaves::Tell();
  frame();
  // Ask makes levels through Instance, so the question goes to InstanceIfAlive, which leaves a
  // missing level missing.
  EXPECT_FALSE(ShootGameManager::InstanceIfAlive());
}

TEST_F(LevelFlowTest, ASceneOpensThoughItsLevelCannotBegin) {
  facade->ExitSceneManager();
  // Fields given here overwrite Ask's defaults, so the empty list replaces the usual hero 2001.
  Ask("", "", "heroIdList = {}");
  Play(1);
  engine.expectError("has no heroes");
  EXPECT_NO_THROW(facade->ChangeSceneManager(ESceneType::Shoot));
}

TEST_F(LevelFlowTest, AHeroHasHisSkillsWithoutFurtherSheets) {
  Begin("", "", "heroSkillIdList = { { 100101, 100501 } }");
  EXPECT_TRUE(ShootSkillManager::Instance()->GetActiveSkillDataByIndex(1));
}

TEST_F(LevelFlowTest, TheButtonsFollowTheTeamWhicheverModelComes) {
  // The second hero's model can't be loaded, and his skill must keep its place among the buttons
  // all the same.
  engine.expectError("模型加载失败");
  for (auto [id, type, model, skill] : {std::tuple{2011, 1, "models/prefabs/shoot_hero", 102501},
                                        {2012, 2, "models/none", 102301},
                                        {2013, 2, "models/prefabs/shoot_hero", 101501}}) {
    Know("RoleBaseHero", id,
         "{ camp = 1, attributeId = 100, chaType = " + std::to_string(type) + ", modelPath = '" +
             model + "', activeSkillId = " + std::to_string(skill) + " }");
  }
  Begin("", "",
        "heroIdList = { 2011, 2012, 2013 }, heroSkillIdList = { { 100101, 100101, 102501 }, {}, { "
        "102901 } "
        "}");
  std::vector<int> skills;
  for (const auto& skill : *Level()->GetActiveSkillList()) skills.push_back(skill->info->id);
  // The listed skills come first in team order: 100101 twice and 102501 from the first hero,
  // 102901 from the third. The heroes' own activeSkillId follow: 102301 and 101501. The first
  // hero's 102501 is in his list already and isn't added again, while the 100101 listed twice
  // stays double.
  EXPECT_THAT(skills, ElementsAre(100101, 100101, 102501, 102901, 102301, 101501));
}

TEST_F(LevelFlowTest, OnlyOneLevelIsThereAtATime) {
  Begin();
  Ref<ShootGameManager> first = Level();
  // The refusal has to come as an exception through the Lua call, and the first level must play on
  // untouched, as the same object.
  EXPECT_THROW(Ask(), std::exception);
  frames(5);
  EXPECT_EQ(Level(), first);
  EXPECT_TRUE(Player());
}

TEST_F(LevelFlowTest, TheNextLevelMayBeAskedForBeforeTheOldOneHasGone) {
  Begin();
  // OnNews clears itself before it calls Next, so news from the second end can't call it again.
  // Lua looks up Next when it is called, so it may be defined afterwards, but before EndLevel.
  Run("OnNews = function(id) if id == 10003 then OnNews = nil Next() end end");
  Run("Next = function() local game = Client.Vorn.ShootingGame "
      "game.ShootGameManager.Instance:EndLevel() end");  // a second end changes nothing
  Level()->EndLevel();
  EXPECT_THAT(News(left), SizeIs(1));
  // No frame has run since the end, so the old level may still be on its way out. The id 5 instead
  // of the default 2 tells the new level from the old one.
  Ask("", "", "id = 5");
  for (int i = 0; i < 50 && News(ready).empty(); ++i) frame();
  EXPECT_EQ(Level()->LevelId, 5);
  EXPECT_TRUE(Player());
}

// The rules may end the level in whatever they are asked or told.
TEST_F(LevelFlowTest, TheRulesMayEndTheLevelInTheMiddleOfAFrame) {
  const char* layout = R"(
      "levelInfo": { "taskConfigList": [{ "id": 1, "autoStart": true }] },
      "view": [{ "id": 2001, "path": "models/prefabs/shoot_crate" }],
      "units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "dropId": 1, "posList": [{ "z": 3 }, { "z": -3 }] }])";
  Begin(layout);
  Level()->EndLevel();
  auto before = Present();
  // Some of these are global functions that the game asks, others are events or display keys that
  // it tells. The script below finds out which by looking for a global of that name.
  const char* moments[] = {
      "DamageValue",       "GetDropNatvInfo",   "GetRoleBaseHeroNatvInfo",
      "GetAttrNatvInfo",   "GetWeaponNatvInfo", "CheckPlayerPrefsAuto",
      "CheckIsShowDialog", "GetTaskNatvInfo",   "ShootWeaponChange",
      "ShootBulletChange", "ShootTaskChange",   "ShootAddBullet",
      "ShootHPChange",     "ShootHPRecover",    "PowerPointChange",
      "UpdateKillCount",   "ShootInitEvent",    "ShootMazeCheckPlayerResurrection"};
  for (const std::string moment : moments) {
    SCOPED_TRACE(moment);
    // Ended is set before EndLevel is called, because ending may ask or tell the same thing again
    // and would otherwise recurse. `sample` is left global so that the function can be put back
    // after the round.
    Run("Ended = false local level = Client.Vorn.ShootingGame.ShootGameManager "
        "local function End() if not Ended then Ended = true level.Instance:EndLevel() end end "
        "local moment = '" +
        moment +
        "' sample = _G[moment] "
        "if sample then _G[moment] = function(...) End() return sample(...) end end "
        "local events, keys = Client.LuaEventKey, Client.Vorn.ShootingGame.ShootingShowEventKey "
        "OnNews = function(id, key) "
        "if id == events[moment] or (id == events.ShootingShowEvent and key == keys[moment]) then "
        "End() end end");
    Ask(layout, "", "auto = true, useWeaponsIdList = { 1009 }");
    bool isPlaying = false;
    // The loop gives the moment up to 400 frames, 20 s, to come.
    for (int i = 0; i < 400 && !Global<bool>("Ended"); ++i) {
      if (!isPlaying && !News(ready).empty() && Player()) {
        isPlaying = true;
        Level()->ChangeAutoBattle();
        Know("Weapon", 1009,
             "{ gunType = 1, ballistic = { 1 }, attackDistance = 12, damagePer = { 30000 }, "
             "ammunitionNumber = 2, "
             "ammunitionTime = 1 }");
        // The enemies stand at z = 3 and z = -3, so they are 2 and 4 away, both within the
        // weapon's reach of 12.
        Player()->transform->setPosition({0, 0, 1});
      }
      // Some moments come only when the player falls. After 150 frames of fighting he is killed in
      // each frame until the moment has come.
      if (isPlaying && i > 150 && Player()) Player()->Kill(true, false);
      frame();
    }
    // A moment that never came would let the comparison below pass without having tested anything.
    EXPECT_TRUE(Global<bool>("Ended"));
    // The rules are restored before Present runs its 20 frames, so nothing of this round reaches
    // the next.
    Run("if sample then _G['" + moment + "'] = sample end OnNews = nil");
    EXPECT_EQ(Present(), before);
  }
}

TEST_F(LevelFlowTest, TheSceneMayBeLeftInTheMiddleOfAFrame) {
  // The first round has nothing to compare with, so it just fills `before`. Later rounds must
  // leave exactly what the one before them left.
  std::map<std::string, int> before;
  for (int round = 0; round < 3; ++round) {
    facade->ChangeSceneManager(ESceneType::Shoot);
    Begin(
        R"("units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "posList": [{ "z": 3 }] }])");
    // DamageValue puts the sample back before it leaves the scene, so it does so once. It still
    // returns a number, because the hit that asked is in progress and goes on after the level has
    // gone.
    Run("local sample = DamageValue DamageValue = function(...) DamageValue = sample "
        "Client.BigWorldManager.Instance:ExitSceneManager() return 5 end");
    for (int i = 0; i < 100 && ShootGameManager::InstanceIfAlive(); ++i) frame();
    EXPECT_FALSE(ShootGameManager::InstanceIfAlive());
    auto now = Present();
    if (round > 0) {
      EXPECT_EQ(now, before);
    }
    before = now;
  }
}

TEST_F(LevelFlowTest, ALevelThatIsLeftAmidItsStartTakesNoOtherCamera) {
  Run("local sample = GetAttrNatvInfo GetAttrNatvInfo = function(...) GetAttrNatvInfo = sample "
      "Client.BigWorldManager.Instance:ExitSceneManager() return sample(...) end");
  // Ask is used instead of Begin, which would insist on a player. The rest of the interrupted
  // start must not bring the camera manager back to life.
  Ask();
  frames(10);
  EXPECT_FALSE(ShootGameManager::InstanceIfAlive());
  EXPECT_FALSE(ShootCameraManager::InstanceIfAlive());
}

TEST_F(LevelFlowTest, AHeroWhoLeavesAMazeComesBackAsHurt) {
  Begin("", "", "shootMazeHeroStatuses = { { heroid = 2001, hp = 5000 } }");
  // The maze keeps health in ten-thousandths: 5000 of 10000 is half of the hero's 1000, hence 500.
  // On the way back 300 of 1000 becomes 3000.
  EXPECT_EQ(Player()->resource->hp, 500);
  Player()->ForceChangeHP(300);
  EXPECT_EQ((*Level()->GetHeroStatuses())[0]->hp, 3000);
}

// A hero's companion follows the player, and counts as a mate for all else.
TEST_F(LevelFlowTest, AHerosCompanionTakesNoMatesPlaceInTheMaze) {
  // The hero's record is copied field by field before the companion is added, so the sample's own
  // table stays as it was.
  Run("local hero = {} for key, value in pairs(GetRoleBaseHeroNatvInfo(2001)) do hero[key] = value "
      "end hero.subordinateId = 2002 Known.RoleBaseHero[2001] = hero");
  Begin("", "",
        "heroIdList = { 2001, 2002 }, shootMazeHeroStatuses = { { heroid = 2001 }, "
        "{ heroid = 2002, hp = 5000 } }");
  Ref<ChaState> companion = Player()->subordinateList.at(0);
  EXPECT_EQ(companion->GetFollowTarget(), Player());
  // The companion has the same id 2002 as the mate. If it were taken for him, his status would
  // turn from 5000 to 1000.
  companion->ForceChangeHP(companion->property()->HPLimit() / 10);
  EXPECT_EQ((*Level()->GetHeroStatuses())[1]->hp, 5000);

  // A mate whom the script lets go alive doesn't count as fallen, either.
  auto mates = CharacterManager::Instance()->GetAllTeamPlayer();
  for (const auto& mate : *mates) CharacterManager::Instance()->PoolClose(mate);
  frame();
  EXPECT_EQ((*Level()->GetHeroStatuses())[1]->hp, 5000);
}

TEST_F(LevelFlowTest, ATeamMayHaveTooFewOfEverything) {
  engine.expectError("has no weapons");
  engine.expectError("has 3 places for 4 teammates");
  // Of five heroes the first is the player, which leaves four teammates for three places. The
  // fourth must still be created.
  Begin("", "", "heroIdList = { 2001, 2002, 2002, 2002, 2002 }, useWeaponsIdList = {}");
  EXPECT_THAT(*CharacterManager::Instance()->GetAllTeamPlayer(), SizeIs(4));
  // Attacking, switching and counting bullets must all bear an empty hand. The count then answers
  // -1, not 0.
  InputManager::Instance()->OnActivateAttack(0);
  EXPECT_FALSE(Level()->SwitchWeapon());
  Play(1);
  EXPECT_EQ(Level()->GetBulletNumByIsCur(true), -1);

  Level()->EndLevel();
  frames(3);
  engine.expectError("has no heroes");
  Ask("", "", "heroIdList = {}");
  Play(1);
  EXPECT_FALSE(Player());
}

// A level gives back what belongs to the whole game, whichever way it is left.
TEST_F(LevelFlowTest, TheGameIsAsBeforeTheLevel) {
  // This ground lies far outside the level's 80 by 80, and the point (505, 507) is inside its
  // triangle. It stands for what the rest of the game has registered.
  auto ground = New<engine::Mesh>();
  ground->vertices = {{500, 0, 500}, {500, 0, 510}, {510, 0, 510}};
  ground->triangles = {0, 1, 2};
  engine::Navigation::add(ground);
  const auto settings = [] {
    return std::tuple(GameSettings::CurFrameCount(), GameQuality::Instance()->GetCurShaderLod(),
                      engine::shaderGlobals().keyword("_LIGHTPROBE"),
                      engine::Navigation::nearest({505, 0, 507}, 1).has_value());
  };
  GameSettings::SetFrameRate(GameSettings::normalFrameRate = 60);
  const auto before = settings();
  // The overlay changes one quality value and passes other lookups on to the former table. It is
  // set after `before` was taken, so it shows only through what the level applies.
  Run("local known = QualityConfig or {} QualityConfig = setmetatable({ ShootSceneShaderLod = 250 "
      "}, "
      "{ __index = known })");
  for (bool isLeft : {false, true}) {
    Begin();
    // The tuple differs as soon as one setting does. This makes sure that there is something to
    // give back.
    EXPECT_NE(settings(), before);
    EXPECT_FALSE(engine::Navigation::nearest({505, 0, 507}, 1))
        << "the level's ground alone counts";
    isLeft ? Level()->QuitLevel() : Level()->EndLevel();
    frames(3);
    EXPECT_EQ(settings(), before);
  }
  // The navigation and the frame rate are shared by the whole process, so the test's own changes
  // must be undone for the tests that follow.
  engine::Navigation::remove(ground);
  GameSettings::normalFrameRate = 30;
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
