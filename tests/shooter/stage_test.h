#pragma once
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {

// A hero, a mate and a few enemies who only stand there, as Game/SkillStage.lua tells. It writes down what a skill or
// buff does.
class StageTest : public LevelTest {
 protected:
  StageTest() {
    Run("require('Game/SkillStage')");
    Begin("", "", "maxTime = 100000, shootWinTimes = 3, heroIdList = SkillStage.heroes");
    Run("SkillStage.Open()");
  }

  // What happens within these seconds. The places are those of the enemies, the act is one of the stage's.
  std::string Story(const std::string& places, const std::string& act, float seconds) {
    Run("SkillStage.Begin(" + places + ") " +
        "local _ENV = setmetatable({}, { __index = function(_, name) return SkillStage[name] or "
        "_G[name] end }) " +
        act);
    for (int i = static_cast<int>(seconds * 20); i > 0; --i) {
      frame();
      Run("SkillStage.Watch()");
    }
    Run("story = SkillStage.Story()");
    return Global("story");
  }

  struct Scene {
    const char* act;
    float seconds;
    const char* story;
  };
  void Check(const std::string& places, const std::vector<Scene>& scenes) {
    for (const Scene& one : scenes) {
      EXPECT_EQ(Story(places, one.act, one.seconds), one.story) << one.act;
    }
  }
};

}  // namespace client::Vorn::ShootingGame
