#include "engine/frame/input.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct InputTest : testing::Test {
  InputTest() { Input::reset(); }
  ~InputTest() override { Input::reset(); }

  // The touches of the next frame, as "id phase" each.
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
  EXPECT_EQ(Input::press({}), 2);  // the end of finger 0 is still to be shown
  EXPECT_EQ(Frame(), "0C 1S ");  // no finger lands in the frame in which the first one is cancelled
  EXPECT_EQ(Input::press({}), 0);
  EXPECT_EQ(Frame(), "1S 2B 0B ");
}

TEST_F(InputTest, AFingerIsFirstSeenWhereItLanded) {
  int finger = Input::press({10, 10});
  Input::move(finger, {90, 10});
  Input::move(finger, {50, 10});
  Frame();
  EXPECT_EQ(Input::touches()[0].position, Vec2(10, 10));
  EXPECT_FALSE(Input::touches()[0].drags(20));
  Input::lift(finger);
  Frame();
  EXPECT_EQ(Input::touches()[0].movement, Vec2(40, 0));
  EXPECT_TRUE(Input::touches()[0].drags(80));  // on its way the finger was that far from its place
}

// However a resting finger trembles, it isn't dragged.
TEST_F(InputTest, ADragIsAsFarAsAFingerWasFromWhereItLanded) {
  int finger = Input::press({10, 10});
  Frame();
  for (int i = 0; i < 100; ++i) {
    Input::move(finger, {10.0f + 4 * static_cast<float>(i % 2), 10});
    Frame();
  }
  EXPECT_FALSE(Input::touches()[0].drags(5));
  Input::move(finger, {30, 10});
  Frame();
  EXPECT_EQ(Input::touches()[0].dragged(5), Vec2(20, 0));  // the whole way since the finger landed
  Input::move(finger, {10, 10});
  Frame();
  EXPECT_TRUE(Input::touches()[0].drags(5));
  EXPECT_EQ(Input::touches()[0].dragged(5), Vec2(-20, 0));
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
  Input::setEscape(true);  // a press shorter than a frame
  Input::setEscape(false);
  Frame();
  EXPECT_TRUE(Input::escapeDown());
  Frame();
  EXPECT_FALSE(Input::escapeDown());
}
