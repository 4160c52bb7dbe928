/*
 * Checks the choice between the normal rate of 30, the high rate of 60 and a locked one. The
 * settings are static, so the fixture sets both rates first and forces the high rate off at the
 * end.
 */
#include "client/shell/game_settings.h"

#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/testing.h"

namespace client {
namespace {

class GameSettingsTest : public testing::Test {
 protected:
  GameSettingsTest() { GameSettings::SetDefualtFrameRate(30, 60); }
  ~GameSettingsTest() override { GameSettings::UseHighFrameRate(false, true); }

  // The rate changes only when the check runs, so it must follow the step.
  int RateAfter(double seconds) {
    engine.step(seconds);
    GameSettings::CheckHighFrameRate();
    return engine::device().targetFrameRate;
  }

  engine::TestEngine engine;
};

TEST_F(GameSettingsTest, HighRateFallsBackTwoSecondsAfterTheLastRequest) {
  GameSettings::UseHighFrameRate(true, false);
  GameSettings::UseHighFrameRate(false, false);  // only a forced call ends the high frame rate
  EXPECT_EQ(RateAfter(1), 60);
  GameSettings::UseHighFrameRate(true, false);
  EXPECT_EQ(RateAfter(1.5), 60);
  // 2.5 seconds after the last request the rate is still high, since the fallback is switched off;
  // switching it on lets the next check act.
  GameSettings::EnableDynamicFrameRate(false);
  EXPECT_EQ(RateAfter(1), 60);
  GameSettings::EnableDynamicFrameRate(true);
  EXPECT_EQ(RateAfter(0.1), 30);
}

TEST_F(GameSettingsTest, LockHoldsItsRate) {
  GameSettings::LockFrameRate(20);
  GameSettings::UseHighFrameRate(true, true);
  EXPECT_EQ(RateAfter(0.1), 20);
  EXPECT_EQ(GameSettings::CurFrameCount(), 30);
  // Is remembered behind the lock and takes effect once the lock ends.
  GameSettings::SetFrameRate(25);  // power saving or a level sets such a rate
  EXPECT_EQ(RateAfter(0.1), 20);
  GameSettings::CancelLock();
  EXPECT_EQ(RateAfter(0.1), 25);
}

}  // namespace
}  // namespace client
