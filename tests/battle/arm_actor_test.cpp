/*
 * Checks that an actor tells its listeners of a new position, death index or scale when the engine
 * steps, and of nothing when its values stay as they were.
 */
#include "client/battle/armies/arm_actor.h"

#include "client/battle/armies/formations.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using ArmActorTest = EngineTest;

TEST_F(ArmActorTest, ItTellsWhatChangesInItsFormation) {
  auto place = engine::createObject("place")->add<ArmActor>();
  int moves = 0, changes = 0;
  place->OnTransformChanged = [&] { ++moves; };
  place->OnDeathIndexChanged = [&] { ++changes; };
  place->transform()->setPosition({1, 0, 0});
  place->SetInit(4, 2);
  struct {
    float x;
    int death;
    float scale;
    int moves, changes;
    float shownScale;
  } frames[] = {
      {1, 4, 2, 0, 0, 2},         {3, 4, 2, 1, 0, 2},           {3, 5, 2.5f, 1, 2, 2.5f},
      {3, 5, 2.508f, 1, 2, 2.5f}, {3, 5, 2.516f, 1, 3, 2.516f},  // small steps add up
  };
  // The expected counts are running totals. In the third frame death index and scale both change,
  // so changes rises by 2. Scale 2.508 is too near to 2.5 to be shown, but 2.516 is compared with
  // the shown 2.5, not with 2.508.
  for (const auto& frame : frames) {
    place->transform()->setPosition({frame.x, 0, 0});
    place->DeathIndex = frame.death;
    place->Scale = frame.scale;
    engine.step(0.1);
    EXPECT_EQ(moves, frame.moves);
    EXPECT_EQ(changes, frame.changes);
    EXPECT_EQ(place->transform()->localScale().x, frame.shownScale);
  }
}

}  // namespace
}  // namespace client
