#pragma once
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {

// A hero, a mate and a few enemies who only stand there, as Game/SkillStage.lua tells. It writes down what a skill or
// buff does.
class StageTest : public LevelTest {
 protected:
  StageTest() {
    Run("require('Game/SkillStage')");
    Begin("", "", "heroIdList = SkillStage.heroes");
    Run("SkillStage.Open()");
  }

  // What happens within these seconds. The places are those of the enemies.
  std::string Story(const std::string& places, const std::string& act, float seconds) {
    Run("SkillStage.Begin(" + places + ") " + act);
    for (int i = static_cast<int>(seconds * 20); i > 0; --i) {
      frame();
      Run("SkillStage.Watch()");
    }
    Run("story = SkillStage.Story()");
    return Global("story");
  }
};

}  // namespace client::Vorn::ShootingGame
