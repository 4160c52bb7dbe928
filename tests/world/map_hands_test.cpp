/*
 * Plays the same finger strokes on several phones and checks that the big world camera ends up in
 * nearly the same place. The camera is first put back to its start; then after() feeds the strokes
 * through engine, input and cameras and returns the final position. Drags are compared by x and
 * pinches by height, with a tolerance of a tenth. The last test moves two fingers by hand, without
 * strokes, to reach the lower height limit.
 */
#include "tests/hand.h"
#include "tests/world/touch_fixture.h"

namespace client {
namespace {

class MapHandsTest : public TouchTest {
 protected:
  // Where the camera stands in the end.
  Vec3 after(const Phone& phone, const std::vector<Stroke>& strokes) {
    cameras->MoveBigWorldCamera({500, 0, 500}, true);
    touchFrames(3);
    // The engine steps first so that the input sees this frame's fingers, and the cameras come
    // last to use what the input made of them.
    play(phone, strokes, [this](double seconds) {
      engine.step(seconds);
      input->Tick(static_cast<float>(seconds));
      cameras->Tick(static_cast<float>(seconds));
    });
    return place();
  }
};

TEST_F(MapHandsTest, TheMapGlidesEquallyFarOnEveryPhone) {
  onEvent = [this](int id, const Args&) {  // on a slow phone a flick is over as it begins
    if (id == LuaEventKey::StartDragScreen) input->ClearTrackObj();
  };
  const Stroke thumb{{20, 300}, {60, 300}, 0, 1};  // rolls at the side of the screen
  const std::vector<Stroke> hands[] = {
      {{{1300, 540}, {900, 540}, 0.03, 0.23}},   // a fling of the map
      {{{1200, 540}, {1080, 540}, 0.02, 0.08}},  // a flick of the map
      {{{1200, 540}, {1000, 540}, 0.05, 0.65}},
      {{{1700, 540}, {300, 540}, 0.03, 0.33}},  // a stroke over the whole screen
      {thumb, {{1300, 540}, {900, 540}, 0.03, 0.23}}};
  std::vector<float> ways;
  for (const std::vector<Stroke>& hand : hands) {
    float expected = 0;
    for (const Phone& phone : phones) {
      cameras->MoveBigWorldCamera({500, 0, 500}, true);
      touchFrames(3);
      const float before = place().x, way = after(phone, hand).x - before;
      // The first phone sets the measure for the others.
      if (expected == 0) expected = way;
      EXPECT_GT(way, 1);
      EXPECT_NEAR(way, expected, expected * 0.1f) << phone.name();
    }
    ways.push_back(expected);
  }
  // The last hand is the first fling plus a resting thumb, which may change the way by a tenth at
  // most.
  EXPECT_NEAR(ways.back(), ways.front(), ways.front() * 0.1f);
}

TEST_F(MapHandsTest, AQuickPinchZoomsEquallyFarOnEveryPhone) {
  const Stroke left{{860, 540}, {760, 540}, 0.01, 0.16},
      right{{1060, 540}, {1160, 540}, 0.01, 0.16};
  const Stroke goesAlready{{860, 540}, {460, 540}, 0.01, 0.26},
      late{{1060, 540}, {1360, 540}, 0.08, 0.26};
  for (const std::vector<Stroke>& hand : {std::vector{left, right}, {goesAlready, late}}) {
    cameras->MoveBigWorldCamera({500, 0, 500}, true);
    touchFrames(3);
    const float before = place().y, expected = after(phones[0], hand).y;
    // The camera must really have come down, or equal heights on the phones would prove nothing.
    EXPECT_LT(expected, before * 0.9f);
    for (const Phone& phone : phones) {
      EXPECT_NEAR(after(phone, hand).y, expected, expected * 0.1f) << phone.name();
    }
  }
}

TEST_F(MapHandsTest, TheCameraRisesFromItsLowestHeightAsSoonAsItIsLetGo) {
  constexpr float lowest = 20;
  input->LimitCamHeight(true, lowest, 100);
  int one = engine::Input::press({860, 540}), other = engine::Input::press({1060, 540});
  touchFrames();
  // The gap between the fingers grows from 200 to 1800, enough to press the camera against the
  // limit.
  for (int i = 1; i <= 20; ++i) {
    engine::Input::move(one, {860.0f - 40 * i, 540});
    engine::Input::move(other, {1060.0f + 40 * i, 540});
    touchFrames();
  }
  EXPECT_NEAR(place().y, lowest, 0.01f);
  engine::Input::lift(one);
  engine::Input::lift(other);
  touchFrames(50);
  EXPECT_NEAR(place().y, lowest + 1.1f, 0.1f);
}

}  // namespace
}  // namespace client
