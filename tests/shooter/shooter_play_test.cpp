// Levels of any layout, played by somebody who does anything, under rules that do anything.
#include "engine/ui/canvas.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {
namespace {

// Plays levels of random layout under Lua rules that act, fail or give no answer, and checks that
// nothing of them remains. The constructor installs these rules, and the Lua flag Wild turns them
// on only while playLevel runs. LeaveAll turns them off, leaves the level and the world and counts
// what is present. The test compares this count, and the drawing of a plain level, with those
// taken before the first wild level.
class ShooterPlay : public LevelTest {
 protected:
  ShooterPlay() {
    auto canvas = engine::createObject("UICanvas(Clone)");
    canvas->add<engine::Canvas>();
    engine::createObject("UIRoot", canvas)->transform()->makeRect();
    // Anchors from 0 to 1 stretch the rect over the whole canvas, whatever its size.
    canvas->transform()->find("UIRoot")->setAnchorMin({0, 0});
    canvas->transform()->find("UIRoot")->setAnchorMax({1, 1});
    // Wraps the sample's rules so that each notice or question can also play, leave or fail. A
    // doing can raise further notices, so Moment stops once depth is above 2, which allows three
    // moments within each other. The pcall makes sure that depth goes down again when a doing
    // fails, and the error is then passed on. The flag fails begins as true, so the first wild
    // moment that gets that far raises an error for certain, and later ones do so once in 50.
    // Leave ends the level in two of its four ways.
    Run(R"(
      local game = Client.Vorn.ShootingGame
      local function Level() return game.ShootGameManager.Instance end
      local function Any(list) return #list > 0 and list[math.random(#list)] or nil end
      local function Characters()
        local all = {}
        for _, side in ipairs { game.CharacterManager.Instance.ourChars, game.CharacterManager.Instance.enemysChars } do
          for _, one in ipairs(side) do all[#all + 1] = one end
        end
        return all
      end
      local weapons = { 1001, 1002, 1003, 1004, 1005, 1006, 1007, 1009 }
      local doings = {
        function(level) level:SwitchWeapon() end,
        function(level) level:ChangeAutoBattle() end,
        function(level) level:PauseLevel() end,
        function(level) level:ResumeLevel() end,
        function(level) level:ResumeLevel() end,
        function(level) level:PauseBattle() end,
        function(level) level:ResumeBattle() end,
        function(level) level:ResumeBattle() end,
        function(level) level:StartFillingBullets() end,
        function(level) level:FinishFillingBullets() end,
        function(level) level:MainPlayerResurrection() end,
        function(level) level:UpdateTaskProgress(11, 1) end,
        function(level) level:TriggerEvent(math.random(4)) end,
        function(level) level:ExitBulletTime() end,
        function(level) level:GetHeroStatuses() end,
        function(level) level:SetPowerPoint(math.random(100)) end,
        function(level)
          if level:GetPlayer() then game.CharacterManager.Instance:CollectWeapon(level:GetPlayer(), Any(weapons)) end
        end,
        function()
          local one = Any(Characters())
          if one and not one.IsMainPlayer then game.CharacterManager.Instance:ChangeChaCamp(one, math.random(0, 2)) end
        end,
        function()
          local one = Any(Characters())
          if one then one:Kill(math.random(2) == 1, false) end
        end,
        function()
          local one = Any(Characters())
          if one and not one.IsMainPlayer then game.CharacterManager.Instance:PoolClose(one) end
        end,
        function() game.DynamicGroupManager.Instance:SetGroupEnable(1001, math.random(2) == 1) end,
        function() game.DynamicUnitManager.Instance:UnitBorn(1001) end,
      }
      function Play() Any(doings)(Level()) end
      function Leave()
        local way = math.random(4)
        if way == 1 then Client.BigWorldManager.Instance:ExitSceneManager()
        elseif way == 2 then Level():QuitLevel()
        else Level():EndLevel() end
      end

      -- Notices and questions are moments to do something, to fail, or to answer nothing.
      Wild = false
      local depth, fails = 0, true
      local function Moment()
        if not Wild or depth > 2 then return end
        depth = depth + 1
        local fine, problem = pcall(function()
          if math.random(20) == 1 and game.ShootGameManager.InstanceIfAlive() then Play() end
          if math.random(500) == 1 and game.ShootGameManager.InstanceIfAlive() then Leave() end
        end)
        depth = depth - 1
        if not fine then error(problem, 0) end
        if fails or math.random(50) == 1 then
          fails = false
          error("a wild rule")
        end
      end
      OnNews = function(id, ...)
        Sample[id](...)
        Moment()
      end
      for _, name in ipairs { "DamageValue", "CheckIsShowDialog", "ShootMazeCheckPlayerResurrection", "GetStageIsPass",
                              "CheckPlayerPrefsAuto", "GetDropNatvInfo" } do
        local sample = _G[name]
        _G[name] = function(...)
          Moment()
          if Wild and math.random(20) == 1 then return nil end
          if Wild and name ~= "DamageValue" and name ~= "GetDropNatvInfo" and math.random(10) == 1 then return true end
          return sample(...)
        end
      end
    )");
    Know("Task", 11, "{ taskType = 1, taskLimit = 3 }");
    // One of the three kinds that layout chooses from, beside 3001 and 3002. Its life of 4 seconds
    // lets enemies vanish without being killed.
    Know("RoleBaseEnemy", 3010,
         "{ chaType = 6, modelPath = 'models/prefabs/shoot_beetle', attributeId = 200, "
         "subordinateId = 3001, aiType = 4, "
         "searchRadius = 30, corpseTime = 0, maxLifeTime = 4, bornDuration = 0.5 }");
  }

  std::string text(int below) { return std::to_string(number(below)); }
  std::string spot() { return R"({ "x": )" + text(30) + R"(, "y": 90, "z": )" + text(30) + " }"; }
  // A size or radius may come out as 0. The level tells of such a shape, and the end of the test
  // allows for that.
  std::string shape() {
    return chance(2) ? R"({ "shapeType": "Box", "size": { "x": )" + text(9) + R"(, "z": )" +
                           text(9) + " } }"
                     : R"({ "radius": )" + text(6) + " }";
  }
  std::string layout() {
    std::string units,
        objects =
            R"("group": [{ "id": 1001, "groupId": 1001, "objIdList": [2001, 3001, 4001, 5001] }],)";
    // The bound is drawn anew in each round. The first unit is certain, a second follows in 3 of 4
    // draws, a third then in 2 of 4 and a fourth in 1 of 4, so there are one to four units.
    for (int i = 0; i <= number(4); ++i) {
      const char* kinds[] = {"3001", "3002", "3010"};
      // The ids begin at 5001, so the group above, which lists 5001, has a unit in every layout.
      units += std::string(i ? "," : "") + R"({ "id": )" + std::to_string(5001 + i) +
               R"(, "groupId": 1001, "configId": )" + kinds[number(3)] +
               R"(, "unitGroupId": 3, "dropId": 1, "unitScale": 1, "position": )" + spot() +
               R"(, "posList": [)" + spot() + ", " + spot() + R"(], "bornTimeList": [0, )" +
               text(3) + R"(], "roguelike": )" + (chance(3) ? "true" : "false") +
               R"(, "bornEndTime": 9, "minNum": 2, "maxNum": 5, "interval": 1, "bornNum": 2 })";
    }
    objects +=
        R"("view": [{ "id": 2001, "groupId": 1001, "path": "models/prefabs/shoot_crate", "position": )" +
        spot() +
        R"( }], "obstacle": [{ "id": 3001, "groupId": 1001, "deleteWithUnit": true, "position": )" +
        spot() + R"(, "mapShape": )" + shape() + R"( }], "collider": [{ "id": 4001, "position": )" +
        spot() + R"(, "mapShape": )" + shape() + " }],";
    return objects +
           R"("levelInfo": { "taskConfigList": [{ "id": 11, "autoStart": true }], "autoBattleMovePos": [)" +
           spot() + R"(] }, "units": [)" + units + "]";
  }
  // The trigger names collider 4001 of the layout. The event may repeat, so it can start at each
  // new entry, by itself or by the button.
  std::string script() {
    return R"("triggers": [{ "eventId": 1, "triggerType": "ColliderEnter", "ColliderEnter_ColliderId": 4001,
        "model": { "runType": ")" +
           std::string(chance(2) ? "passive" : "Active") + R"(", "canRepeat": true,
          "nodes": [{ "doEvent": "WaitTime", "Wait_Time": 0.2 }] } }])";
  }

  void playLevel() {
    // The rules stay tame until the level has been asked for, so that it gets its data. After that
    // even loading may be disturbed.
    Run("Wild = false");
    facade->ChangeSceneManager(ESceneType::Shoot);
    engine.finishAll = chance(2);
    Ask(layout(), script(),
        "auto = true, maxTime = 60, heroIdList = { 2001, 2002, 2002 }, boxcolliderPath = '" +
            std::string(chance(2) ? "models/prefabs/shoot_yard_walls" : "") +
            "', useWeaponsIdList = { 100" + std::to_string(1 + number(7)) + ", 1009 }");
    Run("Wild = true");
    // Some levels are left within 20 frames, perhaps before they are loaded, and others last up to
    // 399. A rule may end the level at any moment, so the loop looks for it before each frame.
    for (int i = number(chance(4) ? 20 : 400); i-- > 0 && ShootGameManager::InstanceIfAlive();) {
      if (chance(10)) Run("Play()");
      playFingers();
      frame();
    }
    if (ShootGameManager::InstanceIfAlive()) Run("Leave()");
    frame();
  }
  // Leaves the level and the world, and counts what remains.
  std::map<std::string, int> LeaveAll() {
    // The rules are tamed first, so that leaving isn't disturbed. The input is reset, since a
    // finger still down would reach into the next level. Loads then finish at once, and 60 frames
    // give objects time to go before they are counted.
    Run("Wild = false Shooter.Clear()");
    engine::Input::reset();
    facade->ExitSceneManager();
    engine.finishAll = true;
    frames(60);
    return Present();
  }
};

// For more levels set SHOOTER_LEVELS=500, for other ones SHOOTER_SEED=2.
TEST_F(ShooterPlay, EveryLevelLeavesTheWorldAsItWasAndTheNextOneLooksNew) {
  engine.expectError("dropId names drop 1");
  int seed = setting("SHOOTER_SEED", 1);
  // The test, the engine and Lua each draw from a source of their own. All three get the seed, so
  // that a failing run can be repeated.
  random.seed(seed);
  engine::Random::restart(seed);
  Run("math.randomseed(" + std::to_string(seed) + ")");
  // A level from which nobody leads elsewhere ends in the world.
  Run("World.Open = function() end");
  engine.expectError("a wild rule");
  // Plays the same plain level for one second and returns what is drawn. A difference from the
  // first time means that an earlier level has left something behind.
  auto look = [this] {
    facade->ChangeSceneManager(ESceneType::Shoot);
    Begin(
        R"("units": [{ "id": 5001, "configId": 3001, "unitScale": 1, "posList": [{ "z": 5 }] }])");
    Play(1);
    return drawn();
  };
  auto fresh = look();
  // This sound stays loaded for the next button.
  Run("Client.AudioManager.Instance:PlayUISound('audio/btn_click')");
  Play(4);
  // Counted after a first level, so that what is loaded once and kept isn't taken for a remainder
  // of the wild levels.
  auto before = LeaveAll();
  for (int levels = setting("SHOOTER_LEVELS", 4); levels-- > 0;) {
    playLevel();
    // Counted before look begins another level. The second LeaveAll below clears that one away
    // again, so each round starts from the same state.
    ASSERT_EQ(LeaveAll(), before);
    ASSERT_EQ(look(), fresh);
    LeaveAll();
  }
  for (const char* slip :
       {"isn't 0 or more", "its mapShape has no ", "DamageValue answers no number"}) {
    // Whether these messages come depends on the random shapes and answers, so they are expected
    // only if they were logged.
    if (engine.logged(slip)) engine.expectError(slip);
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
