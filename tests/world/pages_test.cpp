/*
 * Moves the camera through bands of height and checks what the ground is made of: terrains with a
 * plain ground below them when near, baked pages of three levels when high up. The fixture writes
 * the assets as JSON, starts the managers and begins below the pages. Tests load blocks with Load,
 * change the height with Band and let models come with Arrive. Many look at Ground both before and
 * after Arrive, because the old ground has to stay until the new one is there. Later tests cover
 * the border of the world and the tables that map a band to a level.
 */
#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/pages/map_vt_config.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using Lines = std::vector<std::string>;

constexpr int below = 2;  // a band without pages; levels begin at 3, 5 and 7

// Blocks of 100 by 100, ten in a row, under the world's camera. A band is 10 high; pages begin with the
// one from 30 on.
class PagesTest : public CameraTest {
 protected:
  PagesTest() {
    engine.finishAll = true;
    // Needs its name first, as Drawn tells hidden renderers by this layer.
    engine::Layers::setName(7, "InVisableLayer");
    // The tables give no MipMapLevel. TheLevelFollowsFromTheBand expects 0, 1 and 2 for them in
    // this order.
    Write("Works/Resources/Asset/MapVTConfig.asset", R"({"class": "MapVTConfig", "VTTables": [
      {"LodId": 3, "PageResolution": 512}, {"LodId": 5}, {"LodId": 7}]})");
    Write("Works/Resources/Asset/MapLod.asset", R"({"class": "MapLod",
      "LodDatas": [{"Id": 0, "Max": 10}, {"Id": 1, "Min": 10, "Max": 20},
        {"Id": 2, "Min": 20, "Max": 30}, {"Id": 3, "Min": 30, "Max": 40},
        {"Id": 4, "Min": 40, "Max": 50}, {"Id": 5, "Min": 50, "Max": 60},
        {"Id": 6, "Min": 60, "Max": 70}, {"Id": 7, "Min": 70, "Max": 80}]})");
    // With ten blocks in a row these four form a square at the corner of the world: 11 is the
    // second block of the second row.
    for (const char* block : {"0", "1", "10", "11"}) {
      std::string name = std::string("Works/Resources/Asset/Map");
      Write(name + "Data" + block + ".asset", R"({"class": "MapData"})");
      Write(name + "QuadTree" + block + ".asset", R"({"class": "MapQuadTree"})");
    }
    for (const char* model : {"MapTerrain", "MapBakeTerrain0", "MapBakeTerrain1", "MapBakeTerrain2",
                              "S3MapBakeTerrain1", "world_boundary", "world_boundary_lod1"}) {
      // Each model has a single renderer, so counting renderers counts models.
      Write(std::string("Works/Resources/models/prefabs/") + model + ".asset",
            std::string(R"({"class": "Template", "components": [{"class": "MeshRenderer"}],)") +
                R"("name": ")" + model + R"("})");
    }
    Write("Works/Resources/models/textures/world_bake.asset",
          R"({"class": "Texture", "width": 4, "height": 4})");
    Write("resources/materials/block.asset", R"({"class": "Material"})");
    Write("resources/Shaders/TelmZrpShader/Environment/TelmZrp_LandLod.asset",
          R"({"class": "Shader", "shader": "TelmZrpShader/Environment/TelmZrp_LandLod"})");
    Write("Works/Resources/Asset/MapActor.asset", R"({"class": "MapActor"})");
    // The engine has listed the folders before these files were written.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    // The rules have to be known before the world is entered further down. From band 4 on the
    // simpler border is due.
    LuaManager::Instance()->LoadString(R"(
      Config.GetWorldBakeTexPath = "models/textures/world_bake"
      Config.GetWorldBoundaryResPath = "models/prefabs/world_boundary"
      Config.WaterBoundarySwitchLod = 4
      Config.GetBlockMatPath = "materials/block"
      Client.Replace(Client.BigWorldSceneManager, "OnEnter", function() end)   -- the test does it
    )");
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    // A WorldSize of 250 times this 4 is 1000, the same as ten blocks of 100.
    // ThePlainGroundCoversTheWorld relies on that.
    map->LogicSize = 4;
    map->WorldSize = {250, 250};
    map->MapSize = {100, 100};
    map->MapCellCount = {10, 10};
    // This world needs no more than these assets.
    map->LoadWorldBaseConfig(WorldEnum::SmallWorld, none);
    Arrive();
    BigWorldManager::Instance()->ChangeSceneManager(ESceneType::BigWorld);
    terrain->Init();
    // The camera stands in band 2 before the bands are followed, so a test begins near the ground.
    Climb(below);
    lods->Start();
    Arrive();
  }

  // Lets everything that is loading arrive.
  void Arrive() {
    // Ten steps leave room for loads that begin only when others have ended.
    for (int i = 0; i < 10; ++i) engine.step();
  }
  void Climb(int lod) {
    // The middle of a band: band 3 gives 35, between 30 and 40.
    camera->transform()->setPosition({500, 10 * static_cast<float>(lod) + 5, 450});
  }
  // Goes through a change of band in the order of manager, pages and blocks. Tick comes last
  // because the change takes effect there. It doesn't wait for models, so a test can look at the
  // moment in between.
  void Band(int lod) {
    Climb(lod);
    lods->FollowCamera();
    terrain->UpdateLodVTTables(lod);
    maps->Tick(0.1f);
  }
  // The view is refreshed once after all blocks are there, which asks for the pages of the new
  // ones if pages are on.
  void Load(const std::vector<int>& blocks) {
    for (int block : blocks) maps->LoadMap(block, false);
    terrain->UpdateMapsViewVTTables(false);
  }

  static std::vector<Ref<engine::Renderer>> Drawn(const std::string& name) {
    std::vector<Ref<engine::Renderer>> found;
    for (const auto& renderer : engine::allComponents<engine::Renderer>()) {
      bool hidden = renderer->object()->layer() == engine::Layers::number("InVisableLayer");
      // Copies are named like "MapTerrain(Clone)", so the beginning has to do. "world_boundary"
      // therefore finds the simpler border too.
      if (!hidden && renderer->object()->name().starts_with(name)) found.push_back(renderer);
    }
    return found;
  }
  // What the ground is made of, by name and number.
  static std::map<std::string, int> Ground() {
    std::map<std::string, int> ground;
    for (const char* name : {"MapTerrain", "MapBakeTerrain0", "MapBakeTerrain1", "MapBakeTerrain2",
                             "BelowVTTerrain"}) {
      // Names that aren't drawn are left out, so a comparison also fails on ground that shouldn't
      // be there. No name here begins with another one, so nothing counts twice.
      if (int count = static_cast<int>(Drawn(name).size())) ground[name] = count;
    }
    return ground;
  }
  using Made = std::map<std::string, int>;

  // These are fetched before the constructor's body writes the assets, which is why Init and Start
  // are called there and not earlier.
  Ref<MapVTTerrainManager> terrain = MapVTTerrainManager::Instance();
  Ref<MapManager> maps = MapManager::Instance();
  Ref<LodManager> lods = LodManager::Instance();
};

TEST_F(PagesTest, PagesTakeThePlaceOfTheTerrainsHighUp) {
  Load({0, 1, 10, 11});
  Band(below);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapTerrain", 4}, {"BelowVTTerrain", 1}}));

  Band(3);
  // The pages are still loading. Without the terrains there would be a hole until they come.
  EXPECT_EQ(Ground(), (Made{{"MapTerrain", 4}, {"BelowVTTerrain", 1}}));
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 4}}));
  std::vector<int> layers;
  for (const auto& page : Drawn("MapBakeTerrain0")) {
    engine::ShaderValues block;
    // The pages share one texture array, and each finds its picture by this number. The same
    // number twice would show one block's picture on another.
    page->getBlock(block);
    layers.push_back(block.get<int>("_tex2DArrayIdx"));
  }
  EXPECT_THAT(layers, ElementsAre(0, 1, 2, 3));
  Ref<engine::Transform> last = Drawn("MapBakeTerrain0").back()->transform();
  // The middle of block 11: 100 + 50 on both axes. The page lies a little above the plain ground,
  // which is at -0.1.
  EXPECT_EQ(last->position(), Vec3(150, -0.01f, 150));
  EXPECT_EQ(last->forward(), Vec3(0, 0, -1));

  // Band 6 has no table and uses the one that begins at 5. The pages of the level before stay
  // until those of the new one are there, with the plain ground below.
  Band(6);
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 4}, {"BelowVTTerrain", 1}}));
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain1", 4}}));

  Band(below);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapTerrain", 4}, {"BelowVTTerrain", 1}}));
}

TEST_F(PagesTest, BlocksThatAreLoadedHighUpGetTheirTerrainOnTheWayDown) {
  Load({0});
  Band(3);
  // This block is loaded while pages are shown, so its terrain has to be made up for when the
  // camera comes down.
  Load({1});
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 2}}));
  Band(below);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapTerrain", 2}, {"BelowVTTerrain", 1}}));
}

// Where the camera turns while something is loading.
TEST_F(PagesTest, TheLastBandOfAFrameCounts) {
  Load({0});
  terrain->UpdateLodVTTables(3);
  // Both bands come before the Tick. If the first one took effect as well, pages would replace the
  // terrain near the ground.
  terrain->UpdateLodVTTables(below);
  maps->Tick(0.1f);
  Arrive();
  EXPECT_FALSE(terrain->IsActive());
  EXPECT_EQ(Ground(), (Made{{"MapTerrain", 1}, {"BelowVTTerrain", 1}}));
}

TEST_F(PagesTest, ACameraThatIsSentOnAsItRisesSeesPages) {
  Load({0});
  Climb(3);
  terrain->UpdateLodVTTables(3);
  // Band isn't used here, as its Tick would come before the move is announced.
  maps->WillMoveTo({50, 50}, {});
  Arrive();
  maps->Tick(0.1f);
  Arrive();
  EXPECT_TRUE(terrain->IsActive());
}

TEST_F(PagesTest, PagesStayWhenTheCameraGoesUpAgainBeforeTheTerrainsAreThere) {
  Band(3);
  Load({0, 1});
  Arrive();
  Band(below);
  // The terrains that band 2 asked for arrive after this and must not take the place of the pages.
  Band(3);
  Arrive();
  EXPECT_TRUE(terrain->IsActive());
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 2}}));
}

TEST_F(PagesTest, AnOvertakenPageLeavesNothingBehind) {
  Load({0});
  Band(3);
  Arrive();
  // Keeps the model of band 7 in memory, so that it is there at once while that of band 5 is still
  // on its way. It has to be released at the end.
  auto known = ResManager::Instance()->AsyncLoad("models/prefabs/MapBakeTerrain2", none);
  Arrive();
  // Holds back the page of band 5 until band 7 has overtaken it.
  engine.finishAll = false;
  Band(5);
  Band(7);  // the page of band 7 is loaded already
  engine.finishAll = true;
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain2", 1}}));
  known->Release();
}

TEST_F(PagesTest, AViewThatShowsNothingNewAwaitsNoPageTwice) {
  Load({0, 1});
  Band(3);
  // The same view again while its two pages are loading. Counting them anew would wait for pages
  // that don't come.
  terrain->UpdateMapsViewVTTables(false);
  Arrive();
  terrain->UpdateMapsViewVTTables(false);
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 2}}));
  // Shows the terrains behind the pages' back. There is no Arrive after the next Band, so they
  // have to be hidden at once and without loading.
  maps->SetMapTerrainsVisible(true);
  Band(3);  // the same band only sees to it that terrains are hidden
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 2}}));
}

TEST_F(PagesTest, TerrainsStayWhileTheCameraFlies) {
  Load({0});
  Arrive();
  world->IsCameraQuickMove = true;
  Band(3);
  Arrive();
  // The pages are there, but terrains and plain ground stay as long as the camera moves quickly.
  // The next update after the flight hides them.
  EXPECT_EQ(Ground(), (Made{{"MapTerrain", 1}, {"MapBakeTerrain0", 1}, {"BelowVTTerrain", 1}}));
  world->IsCameraQuickMove = false;
  Band(3);
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 1}}));
}

TEST_F(PagesTest, ABlockWithoutItsPageStaysBareAndHoldsNobodyUp) {
  std::filesystem::remove(folder + "/package/Works/Resources/models/prefabs/MapBakeTerrain0.asset");
  // The failed load is logged, and without this line the error would count against the test.
  engine.expectError("MapBakeTerrain0");
  Load({0, 1});
  Band(3);
  Arrive();
  // A page that failed counts as done. Otherwise the terrains would wait for it for good, and the
  // step to band 5 would too.
  EXPECT_EQ(Ground(), (Made{}));
  Band(5);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain1", 2}}));
}

TEST_F(PagesTest, ABlockBetweenOthersGetsItsPage) {
  Band(3);
  Load({0, 11});
  Arrive();
  Load({1});  // the page comes at once, as where the camera jumps
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 3}}));
}

TEST_F(PagesTest, NothingStaysOfBlocksThatLeaveWhileTheirPagesLoad) {
  Load({0, 1});
  Band(3);
  // The page of block 0 is still loading and has no block to lie on when it arrives.
  maps->UnLoadMap(0);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 1}}));
  Band(5);
  maps->End();
  terrain->OnDestroy();
  Arrive();
  EXPECT_THAT(engine::allComponents<engine::MeshRenderer>(), IsEmpty());
  // Twelve seconds in long steps, so that models nobody uses have time to leave memory before the
  // loaders are looked at.
  for (int i = 0; i < 3; ++i) engine.step(4);
  for (const auto& loader : Vorn::Res::AssetSystem::GetAllLoaders()) {
    EXPECT_THAT(loader->diskAssetInfo->LocalPath, Not(StartsWith("models/")));
  }
}

TEST_F(PagesTest, PagesComeOnceALongMoveLetsThem) {
  Load({0});
  terrain->ForceValidate(true);
  Band(3);
  Arrive();
  EXPECT_FALSE(terrain->IsActive());
  // The band is still 3, so no change of band would bring the pages. The end of the long move has
  // to ask for them itself.
  terrain->ForceValidate(false);  // the check finds the same band
  maps->Tick(0.1f);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 1}}));
}

TEST_F(PagesTest, TheGroundIsPinnedDuringALongMove) {
  Band(3);
  terrain->ForceValidate(true);
  // Has no effect while the ground is pinned; the same call after the release switches the pages
  // off.
  terrain->SetVTTerrainValidate(false);
  EXPECT_TRUE(terrain->IsActive());
  terrain->ForceValidate(false);
  terrain->SetVTTerrainValidate(false);
  EXPECT_FALSE(terrain->IsActive());
  // A height of 30 already belongs to band 3, the first with pages, and 29 to band 2.
  camera->transform()->setPosition({0, 30, 0});
  EXPECT_TRUE(terrain->CheckValidateDirect());
  camera->transform()->setPosition({0, 29, 0});
  EXPECT_FALSE(terrain->CheckValidateDirect());
}

TEST_F(PagesTest, WhereTheRulesSwitchPagesOffTheGroundIsAsNearIt) {
  Load({0});
  Band(3);
  Arrive();
  terrain->SetVTTerrainValidate(false);
  // The plain ground has to be there at once, as the terrain arrives only later.
  EXPECT_EQ(Ground()["BelowVTTerrain"], 1);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"BelowVTTerrain", 1}, {"MapTerrain", 1}}));
  terrain->SetVTTerrainValidate(true);
  maps->Tick(0.1f);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 1}}));
}

TEST_F(PagesTest, ReleasedPagesComeBackWithTheNextView) {
  Load({0});
  Band(3);
  Arrive();
  terrain->ReleaseAllPageTexs();
  engine.step();
  // Neither pages nor terrain are left. The band hasn't changed, so it takes a new look at the
  // view to bring the pages back.
  EXPECT_EQ(Ground(), (Made{{"BelowVTTerrain", 1}}));
  terrain->UpdateMapsViewVTTables(false);
  Arrive();
  EXPECT_EQ(Ground(), (Made{{"MapBakeTerrain0", 1}}));
}

// The plain ground and the border

TEST_F(PagesTest, ThePlainGroundCoversTheWorld) {
  Ref<engine::Renderer> ground = Drawn("BelowVTTerrain").front();
  // Half of the world's 1000 on both axes, and below pages and terrains so that these cover it.
  EXPECT_EQ(ground->transform()->position(), Vec3(500, -0.1f, 500));
  EXPECT_EQ(ground->transform()->localScale(), Vec3(1000, 1, 1000));
  EXPECT_TRUE(ground->sharedMaterial()->get<Ref<engine::Texture>>("_BaseMap"));
}

TEST_F(PagesTest, TheBorderIsSimplerFromAfar) {
  auto border = [] {
    Lines names;
    for (const auto& renderer : Drawn("world_boundary"))
      names.push_back(renderer->object()->name());
    return names;
  };
  // Posts the band as a message, so the border changes without a camera that moves.
  auto tell = [](int lod) {
    auto message = New<LodIdChange>();
    message->lodId = lod;
    EventManager::Instance()->PostMessage(EEventType::LodChange, message);
  };
  // The models of the ground come when the camera is there already.
  MapVTTerrainManager::Instance()->OnDestroy();
  // The member still holds the destroyed manager, so it has to be fetched again.
  terrain = MapVTTerrainManager::Instance();
  terrain->Init();
  // Told before the models have arrived: they have to come up in the right look without another
  // message.
  tell(4);
  Arrive();
  EXPECT_THAT(border(), ElementsAre("world_boundary_lod1(Clone)"));
  // No Arrive from here on, as both borders are loaded and merely take turns.
  tell(3);
  EXPECT_THAT(border(), ElementsAre("world_boundary(Clone)"));
  tell(4);
  EXPECT_THAT(border(), ElementsAre("world_boundary_lod1(Clone)"));
  tell(3);
  terrain->SetBlockLayerVisible(true);
  // The blocked layer is a second copy of the border with a material of its own, slightly higher
  // so that both don't lie in one plane.
  ASSERT_EQ(border().size(), 2);
  Ref<engine::Renderer> blocked = Drawn("world_boundary").back();
  EXPECT_EQ(blocked->sharedMaterial()->name(), "block");
  EXPECT_FLOAT_EQ(blocked->transform()->position().y, 0.3f);
  terrain->SetBlockLayerVisible(false);
  // The copy is gone only after a step.
  engine.step();
  EXPECT_EQ(border().size(), 1);
  tell(4);
  terrain->SetBlockLayerVisible(true);
  EXPECT_EQ(border().size(), 2);
}

// Tables of pages

TEST_F(PagesTest, TheLevelFollowsFromTheBand) {
  Ref<MapVTConfig> config = MapConfigManager::Instance()->GetMapVTConfig();
  config->Init();
  EXPECT_EQ(config->MaxLod, 7);
  Ref<MapVTTable> block = config->LoadVtTables(5);
  EXPECT_EQ(config->LoadVtTables(5), block);
  EXPECT_EQ(block->VTTables.front()->PageResolution, 512);
  std::vector<int> levels;
  // Band 2 lies below the first table and has none, hence -1. Bands 4 and 6 use the table before
  // them, and the last table has no upper end, so 99 still gets level 2.
  for (int lod : {2, 3, 4, 5, 6, 7, 99}) {
    block->UpdateVtTable(lod);
    levels.push_back(block->CurVtTable() ? block->CurVtTable()->MipMapLevel : -1);
  }
  EXPECT_THAT(levels, ElementsAre(-1, 0, 0, 1, 1, 2, 2));
  EXPECT_EQ(config->GetVTTableByLodId(5)->LodId, 5);
  EXPECT_EQ(config->FindLowerValidateVTTable(6)->LodId, 5);
  EXPECT_FALSE(config->FindLowerValidateVTTable(7));

  config->DestroyVtTables(5);
  // A destroyed table loses its block. GetVtTable then reports an error instead of making a new
  // one as LoadVtTables does.
  EXPECT_EQ(block->MapId, -1);
  engine.expectError("MapVtConfig.GetVtTable getVTTable failed：5");
  EXPECT_FALSE(config->GetVtTable(5));
}

TEST_F(PagesTest, TwoLevelsOfOneBandAreAnError) {
  auto config = New<MapVTConfig>();
  // Neither table gets a LodId, so both stand for band 0. The first one is kept.
  for (int level : {0, 1}) {
    config->VTTables.push_back(New<VTTable>());
    config->VTTables.back()->MipMapLevel = level;
  }
  engine.expectError("Find same lod VTtable");
  config->Init();
  EXPECT_EQ(config->GetVTTableByLodId(0)->MipMapLevel, 0);
}

TEST_F(PagesTest, BlocksOfASmallWorldHavePagesOfTheirOwn) {
  MapConfigManager::Instance()->CurWorldMode = WorldEnum::SmallWorld;
  auto level = New<VTTable>();
  level->MipMapLevel = 1;
  level->LoadTable(3);
  std::vector<int> told;
  level->LoadAllPages([&](int map) { told.push_back(map); });
  // A second request for the same pages isn't told.
  level->LoadAllPages([&](int) { told.push_back(-1); });
  Arrive();
  EXPECT_THAT(told, ElementsAre(3));
  // The name is put together from block 3 and level 1. In the big world the blocks share one model
  // for each level instead.
  EXPECT_EQ(level->TileTran()->object()->name(), "S3MapBakeTerrain1(Clone)");
  level->Destroy();
}

}  // namespace
}  // namespace client
