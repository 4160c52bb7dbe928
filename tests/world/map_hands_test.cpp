#include "tests/hand.h"
#include "tests/world/touch_fixture.h"

namespace client {
namespace {

TEST_F(TouchTest, TheMapGlidesEquallyFarOnEveryPhone) {
  const Stroke hands[] = {{{1300, 540}, {900, 540}, 0.03, 0.23},   // a fling
                          {{1200, 540}, {1080, 540}, 0.02, 0.08},  // a flick
                          {{1200, 540}, {1000, 540}, 0.05, 0.65}};
  for (const Stroke& hand : hands) {
    float expected = 0;
    for (const Phone& phone : phones) {
      cameras->MoveBigWorldCamera({500, 0, 500}, true);
      touchFrames(3);
      const float before = place().x;
      play(phone, {hand}, [this](double seconds) {
        engine.step(seconds);
        input->Tick(static_cast<float>(seconds));
        cameras->Tick(static_cast<float>(seconds));
      });
      const float way = place().x - before;
      if (expected == 0) expected = way;
      EXPECT_GT(way, 1);
      EXPECT_NEAR(way, expected, expected * 0.1f) << phone.name();
    }
  }
}

}  // namespace
}  // namespace client
