/*
 * Checks how a level is loaded at a given position, replaced by another one and unloaded. The
 * fixture stores levels 5 and 6 in the format of blocks; the tests call the level manager and let
 * frames pass with run(), since loading spans several frames. Callbacks made by noteId() write
 * into heard, while told receives the news about places, so the two lists show who was informed
 * and in which order.
 */
#include "client/assets/asset_system.h"
#include "client/world/map/levels/level_manager.h"
#include "tests/world/blocks_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class LevelsTest : public BlocksTest {
 protected:
  LevelsTest() {
    LuaManager::Instance()->LoadString("Config.LevelMapWorldSize = Client.engine.Vec2(200, 120)");
    Model("arena");
    Level(5, {{"oak", 10, 5}, {"rock", -20, 0, R"("MapActorIdx": 6)"}}, {{"place", 0, 7}});
    Level(6, {{"hut", 0, 0, R"("MapActorIdx": 8)"}});
    levels = LevelManager::Instance();
    heard.clear();
  }

  // A level is stored like a block, but for its names, its ground and where its coordinates begin.
  void Level(int id, const std::vector<Thing>& things, const std::vector<Thing>& places = {}) {
    Block(id, things, places);
    std::string number = std::to_string(id);
    std::string assets = folder + "/package/Works/Resources/Asset/";
    // Block() has written the tree under a block's name. Moving the file instead of copying it
    // leaves no block tree of that number behind.
    std::filesystem::rename(assets + "MapQuadTree" + number + ".asset",
                            assets + "LevelMapQuadTree" + number + ".asset");
    Asset("LevelMapData" + number, R"("MapData", "TerrainPrefabName": "arena")");
  }
  Delegate<void(int)> noteId(const std::string& text) {
    // The text is captured by value, because the delegate is called frames after the caller's
    // temporary string is gone.
    return [this, text](int id) { heard.push_back(text + std::to_string(id)); };
  }
  static Vec3 PlaceOf(const std::string& model) {
    for (const auto& renderer : engine::allComponents<engine::MeshRenderer>()) {
      // The name only has to begin with the model's, and the first match wins, so this suits
      // models that stand once in the level.
      if (renderer->object()->name().starts_with(model)) return renderer->transform()->position();
    }
    ADD_FAILURE() << "There is no " << model;
    return {};
  }

  Ref<LevelManager> levels;
};

TEST_F(LevelsTest, ALevelShowsAllThatStandsOnItAtOnce) {
  levels->LoadLevel(5, {1000, 0, 0}, noteId("loaded "));
  // A second request for a level that is still loading joins the first. Its callback is kept, but
  // its position is not: the things below stand by the first one's x of 1000.
  levels->LoadLevel(5, {}, noteId("also "));
  EXPECT_THAT(heard, IsEmpty());
  run(10);
  EXPECT_THAT(heard, ElementsAre("loaded 5", "also 5"));
  EXPECT_THAT(told, ElementsAre("!+place"));
  // Coordinates count from the middle of the 200 by 120 level: 1000 + 100 + 10 = 1110 and 0 + 60 +
  // 5 = 65.
  EXPECT_EQ(PlaceOf("oak"), Vec3(1110, 0, 65));
  EXPECT_EQ(PlaceOf("rock"), Vec3(1080, 0, 60));
  Ref<engine::SceneObject> ground = engine::findObject("Level5");
  ASSERT_TRUE(ground);
  EXPECT_EQ(ground->transform()->position(), Vec3(1100, 0, 60));
  // The level's data switch this renderer off.
  EXPECT_FALSE(ground->get<engine::MeshRenderer>()->enabled());

  // The level is already there, so the callback comes within the call and no frame has to pass.
  levels->LoadLevel(5, {}, noteId("at once "));
  EXPECT_EQ(heard.back(), "at once 5");
  levels->UnloadCurLevel();
  run(2);
  EXPECT_THAT(told, ElementsAre("!+place", "!-place"));
  EXPECT_EQ(Count(""), 0);
}

TEST_F(LevelsTest, AnotherLevelTakesThePlaceOfTheFirst) {
  levels->LoadLevel(5, {}, noteId("loaded "));
  run(10);
  levels->LoadLevel(6, {}, noteId("loaded "));
  run(10);
  EXPECT_THAT(heard, ElementsAre("loaded 5", "loaded 6"));
  EXPECT_EQ(Count("oak"), 0);
  EXPECT_EQ(Count("hut"), 1);
}

TEST_F(LevelsTest, ALevelThatIsCalledOffHalfWayLeavesNothing) {
  // Stopping after 0 to 5 frames hits the load at different stages, beginning with an unload in
  // the very frame of the request.
  for (int steps = 0; steps < 6; ++steps) {
    levels->LoadLevel(5, {}, noteId("over "));
    run(steps);
    levels->UnloadCurLevel();
    run(3);
    EXPECT_EQ(std::exchange(heard, {}).size(), 1u);  // whoever waited was told
    EXPECT_EQ(Count(""), 0);
  }
  // The rules may also close the level when they hear of its place.
  onTold = [&](const std::string& text) {
    // The unload is called from inside the news of the place, so the manager must bear being
    // closed in the middle of its own work.
    if (text == "!+place") levels->UnloadCurLevel();
  };
  levels->LoadLevel(5, {}, none);
  run(10);
  EXPECT_EQ(Count(""), 0);
}

TEST_F(LevelsTest, WhatIsMissingKeepsALevelLoadingUntilItIsUnloaded) {
  engine.expectError("LevelMapData7");
  engine.expectError("LevelMapQuadTree7");
  levels->LoadLevel(7, {}, noteId("over "));
  run(10);
  EXPECT_THAT(heard, IsEmpty());
  levels->UnloadCurLevel();
  run(2);
  EXPECT_THAT(heard, ElementsAre("over 7"));
}

// The level has the number of a block of the world that shares its scenery.
TEST_F(LevelsTest, ALevelHasNoSceneryOfTheWorld) {
  Ref<MapQuadTree> base = MapConfigManager::Instance()->GetBaseMapQuadTree(1);
  auto body = New<MapSTreeBody>();
  body->AData.MapActorIdx = 6;
  base->MSTBodies.push_back(body);
  // All ten numbers get an entry, 6 included, so the level's number has one just as a block's
  // would.
  MapConfigManager::Instance()->MapQuadTreeIndexData()->IndexConfig.assign(10, 1);
  levels->LoadLevel(6, {}, noteId("loaded "));
  run(10);
  EXPECT_EQ(Count("hut"), 1);
  EXPECT_EQ(Count("rock"), 0);
}

}  // namespace
}  // namespace client
