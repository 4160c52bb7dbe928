#include "engine/frame/input.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct InputTest : testing::Test {
  InputTest() { Input::reset(); }
  ~InputTest() override { Input::reset(); }

  // The next frame's touches, as "id phase" each.
  std::string Frame() {
    Input::beginFrame();
    std::string text;
    for (const Touch& touch : Input::touches()) {
      text += std::to_string(touch.fingerId) + "BMSEC"[static_cast<int>(touch.phase)] + ' ';
    }
    return text;
  }
};

}  // namespace

TEST_F(InputTest, AFingerGoesThroughItsPhases) {
  int finger = Input::press({10, 10});
  EXPECT_TRUE(Input::touches().empty());
  EXPECT_EQ(Frame(), "0B ");
  EXPECT_EQ(Frame(), "0S ");
  Input::move(finger, {12, 10});
  Input::move(finger, {15, 10});
  EXPECT_EQ(Frame(), "0M ");
  EXPECT_EQ(Input::touches()[0].movement, (Vec2{5, 0}));
  Input::lift(finger);
  EXPECT_EQ(Frame(), "0E ");
  EXPECT_EQ(Frame(), "");
}

TEST_F(InputTest, AShortTapShowsBeginAndEnd) {
  Input::lift(Input::press({}));
  EXPECT_EQ(Frame(), "0B ");
  EXPECT_EQ(Frame(), "0E ");
  EXPECT_EQ(Frame(), "");
}

TEST_F(InputTest, IdsAreUsedAgainAndTheOldestFingerComesFirst) {
  Input::press({});
  Input::press({});
  Frame();
  Input::cancel(0);
  EXPECT_EQ(Input::press({}), 2);  // 0 has still its end to show
  EXPECT_EQ(Frame(), "0C 1S 2B ");
  EXPECT_EQ(Input::press({}), 0);
  EXPECT_EQ(Frame(), "1S 2S 0B ");
}

TEST_F(InputTest, WithoutMultiTouchOneFingerCounts) {
  Input::setMultiTouch(false);
  Input::press({});
  EXPECT_EQ(Input::press({}), -1);
  Input::lift(-1);
  EXPECT_EQ(Frame(), "0B ");
  Input::lift(0);
  Frame();
  EXPECT_EQ(Input::press({}), 0);
}

TEST_F(InputTest, EscapeIsDownFromTheNextFrameOn) {
  Input::setEscape(true);
  EXPECT_FALSE(Input::escapeDown());
  Frame();
  EXPECT_TRUE(Input::escapeDown());
  Input::setEscape(false);
  Frame();
  EXPECT_FALSE(Input::escapeDown());
  Input::setEscape(true);  // shorter than a frame
  Input::setEscape(false);
  Frame();
  EXPECT_TRUE(Input::escapeDown());
  Frame();
  EXPECT_FALSE(Input::escapeDown());
}
