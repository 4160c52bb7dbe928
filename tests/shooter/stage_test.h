#pragma once
#include <regex>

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

  // What happens on the stage within these seconds: `places` are those of the enemies, `act` is one
  // of the stage's.
  std::string Story(const std::string& places, const std::string& act, float seconds,
                    int rate = 20) {
    Run("SkillStage.Begin(" + places + ") " +
        "local _ENV = setmetatable({}, { __index = function(_, name) return SkillStage[name] or "
        "_G[name] end }) " +
        act);
    for (int i = static_cast<int>(seconds * static_cast<float>(rate)); i > 0; --i) {
      frame(1.0f / static_cast<float>(rate));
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
      CompareRates(places, one.act, one.seconds, one.story);
    }
  }
  // Each story is the same at other numbers of frames a second.
  void CompareRates(const std::string& places, const std::string& act, float seconds,
                    const std::string& story) {
    for (int rate : {15, 30, 60, 120}) {
      SCOPED_TRACE(testing::Message() << act << " at " << rate << " frames a second");
      Compare(story, Story(places, act, seconds, rate), seconds);
    }
  }

 private:
  // Deeds such as "hero hits enemy1", with their times and amounts. A buff or a fall counts ten.
  using Deeds = std::map<std::string, std::map<float, int>>;
  static Deeds DeedsOf(const std::string& story) {
    static const std::regex deed(
        R"((\w+ (?:hits|heals) \w+) by (\d+)|\w+ (?:has \d+(?! left)\b|loses \d+|falls|is done))");
    Deeds deeds;
    std::istringstream lines(story);
    for (std::string line; std::getline(lines, line);) {
      if (line.empty()) continue;
      float time = std::stof(line);
      for (std::sregex_iterator one(line.begin(), line.end(), deed), end; one != end; ++one) {
        bool isBlow = (*one)[1].matched;
        deeds[isBlow ? (*one)[1] : (*one)[0]][time] += isBlow ? std::stoi((*one)[2]) : 10;
      }
    }
    return deeds;
  }
  // At any time as much has happened in one story as in the other, but for a frame.
  static void Compare(const std::string& story, const std::string& other, float seconds) {
    // A frame of both stories, and one more in which things are told.
    constexpr float frames = 0.15f;
    constexpr int rounding = 2;
    Deeds some = DeedsOf(story), others = DeedsOf(other);
    for (const auto& [deed, times] : others) some[deed];
    for (const auto& [deed, times] : some) {
      auto till = [](const std::map<float, int>& amounts, float time) {
        int sum = 0;
        for (auto [when, amount] : amounts) sum += when <= time ? amount : 0;
        return sum;
      };
      for (float time = 0; time < seconds - frames; time += 0.05f) {
        int now = till(others[deed], time);
        if (now >= till(times, time - frames) - rounding &&
            now <= till(times, time + frames) + rounding)
          continue;
        ADD_FAILURE() << deed << " until " << time << ": " << now << " and " << till(times, time)
                      << "\nat 20 frames a second:" << story << "\nnow:" << other;
        break;
      }
    }
  }
};

}  // namespace client::Vorn::ShootingGame
