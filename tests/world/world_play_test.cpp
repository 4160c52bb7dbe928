// The sample's world, looked at from anywhere, left for other scenes in any order, and told of changes meanwhile.
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

class WorldPlay : public PlayTest {
 protected:
  WorldPlay() { exploreWorld(); }

  const Vec3 home{480, 0, 480};

  Vec3 ground() {
    return home + Vec3(static_cast<float>(number(80) - 40), 0, static_cast<float>(number(80) - 40));
  }
  float height() {
    return chance(2) ? 10 + static_cast<float>(number(40)) : 60 + static_cast<float>(number(130));
  }

  void playCamera() {
    switch (number(5)) {
      case 0: return facade->MoveCameraToWorldPos(ground(), none, none, false);
      case 1: return facade->MoveCameraToHeight(height(), none, none);
      case 2: return facade->MoveCameraToPosImmediate(home + Vec3(400, 0, 400), height());
      default: return facade->MoveCameraToPosImmediate(ground(), height());
    }
  }
  void playScenes() {
    bool enters = chance(2);
    switch (number(6)) {
      case 0: facade->ChangeEditorModel(enters, chance(2)); break;
      case 1: facade->ChangePVEModel(enters); break;
      case 2: facade->ChangeEndlessModel(enters, chance(2)); break;
      case 3: facade->PreviewWorldMap(ground() + Vec3(0, 20, 0), {64, 64}); return;
      case 4: return facade->CancelPreviewWorldMap();
      default: break;
    }
    facade->SetCameraActive(!chance(3), chance(2));
  }
  void playNews() {
    Vec3 place = ground();
    std::string name = std::to_string(700 + number(5));
    switch (number(5)) {
      case 0: return MapManager::Instance()->SetManualEmptyActor(name, {place.x, place.z});
      case 1: return MapManager::Instance()->DelManualEmptyActor(name);
      case 2: return EnviromentTimeManager::Instance()->UpdateEnviroment(number(4));
      case 3: return Run("World.Explore(string.rep('\\xAA', 625))");
      default:
        return BigworldFogManager::Instance()->DigHollowFogRect({place.x, place.z}, 24, -1,
                                                                chance(2), true, false);
    }
  }

  // Leads the player back to the world, wherever he is.
  void lookAtTheWorld() {
    facade->CancelPreviewWorldMap();
    facade->ChangePVEModel(false);
    facade->SetCameraActive(true, true);
  }
};

// For a longer play set WORLD_ROUNDS=500, for another one WORLD_SEED=2.
TEST_F(WorldPlay, ThePlayerSeesWhatIsThereWhereverHeHasBeen) {
  random.seed(setting("WORLD_SEED", 1));
  for (int round = setting("WORLD_ROUNDS", 3); round > 0 && !HasFailure(); --round) {
    enterWorld();
    for (int i = 0; i < 25; ++i) {
      engine.finishAll = chance(2);  // models come at once or late
      playCamera();
      playScenes();
      playNews();
      frames(number(8));
    }
    lookAtTheWorld();
    expectSameAfterTrips(home, round % 2 == 0 ? 100 : 20);
    leaveWorld();
  }
}

// The client turns the ground's pages round, and not its blocks: the sample's pages are made for that.
TEST_F(WorldPlay, RoadsLieWhereTheyDoFromAnyHeight) {
  enterWorld();
  engine.finishAll = true;
  // A point of the road, counted from the corner of its block.
  auto road = [&](float height, const char* name) {
    facade->MoveCameraToPosImmediate(home, height);
    frames(50);
    auto paths = engine::SceneObject::find(name);
    if (!paths) return Vec2();
    Vec3 point = paths->transform()->toWorld(Vec3(155.9f, 0, 224.1f));
    return Vec2(std::fmod(point.x, 480.f), std::fmod(point.z, 480.f));
  };
  Vec2 near = road(40, "land(Clone)/paths");
  EXPECT_GT(near.x, 0);
  EXPECT_LT(engine::distance(near, road(75, "page0(Clone)/page0/paths")), 0.1f);
  leaveWorld();
}

// High up a few woods stand for all trees.
TEST_F(WorldPlay, TreesGoBeforeTheyTurnIntoWoods) {
  enterWorld();
  engine.finishAll = true;
  // The second time the wood's model is still in memory.
  for (auto [height, stays] : {std::pair{75.f, 50}, {58.f, 10}, {75.f, 50}}) {
    facade->MoveCameraToPosImmediate(home + Vec3(-10, 0, 10), height);
    int most = 0;
    for (int i = 0; i < 5; ++i) {
      frame();
      most = std::max(most, drawn()["wood(Clone)"]);
    }
    frames(stays);
    int stay = drawn()["wood(Clone)"];
    EXPECT_TRUE(height < 60 || most <= stay) << most << " before " << stay;
  }
  EXPECT_GT(drawn()["wood(Clone)"], 0);
  leaveWorld();
}

}  // namespace
}  // namespace client
