/*
 * Plays through the life of a city: buildings that come, change their uid, go and are used again,
 * the wall, the grid, and the end of the city or the game. Many cases let something happen at an
 * awkward moment, such as a listener that builds or deletes while the city is still busy, or a
 * castle that goes while models load. Deleted buildings return to a pool, so several tests check
 * that an object's earlier life or earlier city has no hold on it.
 */
#include "client/castles/guide_manager.h"
#include "client/city/buildings/rcity_building.h"
#include "client/city/ground/land_effect_manager.h"
#include "tests/city/city_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

TEST_F(CityTest, TheMainBuildingStandsUnderTheCastlesIdUntilItsOwnIsKnown) {
  Building main =
      city->SpawnMainBuilding(55, castle, 1, 1, {4, 4}, cell(25, 25), true, true, false);
  // The main building was entered under the castle's id, 7. This call enters it under 1 and moves
  // it by a cell, after which nothing may be left under 7.
  city->ChangeMainBuildingIndex(mainUid, cell(26, 25));
  EXPECT_TRUE(main->PlaceVaild());  // the main building isn't in its own way
  EXPECT_EQ(city->GetBuildingData()->find(castle), nullptr);
  // A uid that is already taken gives back its building, whatever model, size and cell are asked
  // for.
  EXPECT_EQ(city->SpawnBuilding(mainUid, 1, 2, {2, 2}, 0, house, false, true, false), main);
  // The server's answer gives a new building its uid, under which an older one may still stand.
  Build(2, 30, 30);
  Building fresh = Build(-1, 35, 30);
  city->ChangeBuildingUniquieId(-1, 2);
  EXPECT_EQ(*city->GetBuildingData()->find(2), fresh);
  // The main building and the new one are left. The older building under uid 2 is gone, and its
  // cells are free again.
  EXPECT_EQ(city->GetBuildingData()->size(), 2);
  EXPECT_TRUE(city->CheckIndexVaildPlaceArena(cell(30, 30), {2, 2}));
  city->DelBuilding(mainUid);
  EXPECT_EQ(city->mainBuilding(), none);
  // Without a main building, and with the unknown uid 77, these calls must find nothing to do.
  city->ChangeMainBuildingIndex(3, 0);
  city->DelBuilding(77);
}

TEST_F(CityTest, ADeletedBuildingServesAnotherCityUndisturbed) {
  Found();
  Building building = Build(2, 30, 30);
  city->DelBuilding(2);
  auto other = New<CityBuildingBuilder>(8, 101, root, true);
  // The pool hands the deleted object to the second city, which is why the very same building is
  // expected.
  EXPECT_EQ(other->SpawnBuilding(3, 1, 2, {2, 2}, cell(5, 27), house, false, true, false),
            building);
  Vec3 place = building->GetMoveCurPosition();
  // The first city grows and clears itself. If it still held the building, it would move or hide
  // it.
  city->ExpandCity(50);
  city->ExpandCity(100);
  city->ClearAllBuilding();
  EXPECT_EQ(building->GetMoveCurPosition(), place);
  EXPECT_TRUE(building->isShowing);
}

TEST_F(CityTest, ANewLifeBeginsAsNew) {
  Found();
  Building tile = Pave(100, 20, 20);
  Pave(101, 21, 20);
  // The neighbour in the next column gives this tile the shape 4, which the object must have lost
  // when it comes back as a house.
  EXPECT_EQ(tile->roadAroundType, 4);
  city->DelBuilding(100);
  // A size of zero leaves the bounds empty, so extents of the earlier tile would be seen.
  EXPECT_EQ(Build(2, 30, 30, {0, 0}), tile);
  EXPECT_EQ(tile->roadAroundType, 0);
  EXPECT_EQ(tile->BuildingBounds.extents, Vec3());
}

TEST_F(CityTest, TheRulesHearHowMuchHasLoaded) {
  std::vector<float> shares;
  Found();
  Build(2, 30, 30);
  Build(3, 35, 30);
  city->AddModelListener([&](float share) { shares.push_back(share); });
  // This building is deleted before a frame has passed. Its share must not keep the total from
  // reaching 1.
  city->DelBuilding(3);  // nobody waits for the deleted building any more
  frames(20);
  // Loading the finer model afterwards must not make the share fall, as is_sorted checks over the
  // whole run.
  city->mainBuilding()->preLoadHDMainBuilding();
  frames(20);
  EXPECT_EQ(shares.front(), 0);
  EXPECT_EQ(shares.back(), 1);
  EXPECT_TRUE(std::ranges::is_sorted(shares));
  engine.expectError("knows no 777");
  // No model will ever come for this id. The failure must count as finished, or the share would
  // stay below 1.
  Build(4, 40, 30, {2, 2}, 777);
  EXPECT_EQ(shares.back(), 1);
  shares.clear();
  city->ClearAllBuilding();
  {
    engine::Turn rules;
    Found();  // a main building alone, whose model has been used before
  }
  // The listener outlives ClearAllBuilding. Clearing and founding together give one report, which
  // says at once that everything is there.
  EXPECT_EQ(shares, std::vector<float>{1});
}

TEST_F(CityTest, ACastleMayGoWhileItsBuildingsLoad) {
  Found();
  Build(2, 30, 30);
  // This destroys the castle's object with the city below it, while models are still on their way.
  // Later frames and Destory() then work without the scene objects.
  engine::destroy(root->parent()->object());
  frames();
  city->Destory();
}

TEST_F(CityTest, SizesBeyondTheGridAreCutToIt) {
  Found();
  Building building = Build(2, 30, 30);
  frames();
  // One side is below zero, the other is 1073741824, whose square doesn't fit into an int. Both
  // must be cut before they are used to count cells.
  for (int side : {-5, 1 << 30}) {
    city->ChangeCitySize(side);
    building->SetBuildSpace({side, side});
    building->buildingState(BuildingState::Selected);  // the selected building has its ruler
    building->buildingState(BuildingState::Normal);
  }
  EXPECT_EQ(GameDefine::CITY_BUILD_SET_LENGTH, 55);
}

TEST_F(CityTest, TheRulesMayAskForABuildingWhileItIsMade) {
  Found();
  Pave(100, 20, 20);
  frames();
  Building inner;
  bool isOver = false;
  city->AddModelListener([&](float) {
    // std::exchange returns the old value, so the first call just sets isOver and a later one lays
    // the tile. That happens inside the Pave below, for the same uid.
    if (std::exchange(isOver, true) && !inner) inner = Pave(101, 21, 20);
  });
  // The outer call must return the building that the inner one made, not a second one. The macro
  // takes inner by reference, so it is compared after Pave has set it.
  EXPECT_EQ(Pave(101, 21, 20), inner);  // the new road gave its neighbour another shape
  EXPECT_TRUE(inner);
}

class CityWallTest : public CityTest {
 protected:
  static constexpr int64_t wallUid = 500, towerUid = 501;

  void Wall(int model) {
    // The model is captured by value, because the callback may come long after Wall() has
    // returned. It writes into the fixture, which has to live until then.
    city->CreateCityWall(true, model, wallUid, 1, towerUid, 1,
                         [=, this] { finished.push_back(model); });
  }
  // The walls that stand around this castle, whoever owns them.
  int walls() const {
    // The wall hangs beside the city under the castle, so this counts the castle's direct children
    // by name.
    Ref<engine::Transform> above = root->parent();
    int count = 0;
    for (int i = 0; i < above->childCount(); ++i) count += above->child(i)->name() == "City_wall";
    return count;
  }

  std::vector<int> finished;
};

TEST_F(CityWallTest, OnlyTheWallThatWasAskedForLastStays) {
  Found();
  LuaManager::Instance()->LoadString("models[9].scale = 0");  // the wall is as large as it was made
  Wall(9);
  frames(20);
  // Deleting the wall leaves its model in the pool, so the next wall of model 9 is ready before
  // the wall of model 2 that was asked for earlier.
  city->DeleteCityWall();
  EXPECT_EQ(walls(), 0);
  Wall(2);  // this wall's model has to load
  Wall(9);  // this wall waits in its pool
  frames(20);
  // Everybody who waits for a wall is told, also of those that were replaced.
  EXPECT_THAT(finished, ElementsAre(9, 9, 2));
  EXPECT_EQ(city->cityWall()->wallModelId, 9);
  EXPECT_EQ(walls(), 1);
  // Now the wall that has to give way is finished and not just loading.
  Wall(2);
  frames(20);
  EXPECT_EQ(city->cityWall()->wallModelId, 2);
  EXPECT_EQ(walls(), 1);
}

TEST_F(CityWallTest, ItStaysHiddenThoughItStillLoadsOrIsReplaced) {
  Found();
  for (int model : {9, 2}) {
    Wall(model);
    // The wall is hidden once, while the first model loads. The second wall must take this over
    // without being told again.
    if (model == 9) city->SetCityWallActive(false);
    frames(20);
    EXPECT_FALSE(root->parent()->find("City_wall")->object()->active()) << model;
  }
}

TEST_F(CityWallTest, ACityThatEndsWhileItLoadsLeavesNothing) {
  Found();
  Wall(9);
  city->CityGridFadeIn(false);
  city->SetCityDeletedFlag();
  // The end comes before a frame has passed, with the wall and the grid still under way. Here the
  // wall's callback must not come at all, unlike that of a wall that is replaced.
  city->Destory();
  city = none;
  // The engine is stepped directly, because frames() would use the city that was just let go.
  for (int i = 0; i < 20; ++i) engine.step();
  EXPECT_THAT(finished, ElementsAre());
  EXPECT_EQ(walls(), 0);
  EXPECT_EQ(BuildingManager::Instance()->GetRBuilding(mainUid), none);
}

TEST_F(CityWallTest, ABuildingTheWallAndItsTowersAreAddressedByUid) {
  // The replaced methods do nothing but note their name and first value, so the order and the
  // addressee of each call can be read from heard().
  LuaManager::Instance()->LoadString(R"(
    local function note(class, ...)
      for _, name in ipairs({ ... }) do
        Client.Replace(class, name, function(_, ...) heard[#heard + 1] = name .. " " .. tostring((...)) end)
      end
    end
    note(Client.WallActor, "PlayEffectAtWall", "PlayEffectAtTurret", "OnShowBuildingLight")
    note(Client.LCityBuilding, "PlayBuildingEffectInRD", "SetBuildingLight")
  )");
  Found();
  auto play = [&] {
    city->PlayBuildingEffectsInRD({mainUid, wallUid, towerUid, 77}, "fx", {}, {});
  };
  // There is no wall yet, so the uids of the wall and its tower lead nowhere. The uid 77 belongs
  // to nobody throughout.
  play();
  Wall(9);
  frames(20);
  // Drops what was noted before the wall was finished.
  heard();
  play();
  city->BanBuildingLight(true);
  // After the flag is set the wall and its tower are no longer addressed, so the last play() adds
  // one line for the main building.
  city->SetCityDeletedFlag();
  play();
  EXPECT_THAT(heard(), ElementsAre("PlayBuildingEffectInRD fx", "PlayEffectAtWall fx",
                                   "PlayEffectAtTurret fx", "SetBuildingLight false",
                                   "OnShowBuildingLight false", "PlayBuildingEffectInRD fx"));
}

TEST_F(CityTest, NewBuildingsAreMarkedLikeTheOthers) {
  engine.expectError("citygridstencil");  // the marks show without their look
  for (int mark = 0; mark < 3; ++mark) engine.expectError("shader load fail");
  Found();
  // The marks are switched on before the buildings below exist, so new ones must take the setting
  // from the city.
  city->SetBuildingGridStenceilVisible(true);
  auto isMarked = [](int64_t uid) {
    Ref<RCityBuilding> view = BuildingManager::Instance()->GetRBuilding(uid);
    // The mark hangs below the model. If it was never made, the building counts as unmarked.
    Ref<engine::Transform> mark = view->Target()->find("model/GridStencil");
    return mark && mark->object()->active();
  };
  Build(2, 10, 20);
  Building placed = city->SpawnBuilding(3, 1, 2, {2, 2}, cell(15, 20), house, true, true, false);
  placed->buildingState(BuildingState::Placing);
  frames();
  EXPECT_TRUE(isMarked(2));
  EXPECT_FALSE(isMarked(3));
  // A building that is still being placed carries no mark. It gets one when its place is settled
  // and its state returns to Normal.
  placed->isPlaceFinish = true;
  placed->buildingState(BuildingState::Normal);
  EXPECT_TRUE(isMarked(3));
}

TEST_F(CityTest, WhileNoBuildingCanBeTouchedNeitherCanNewOnes) {
  Found();
  auto answers = [](int64_t uid) {
    Ref<RCityBuilding> view = BuildingManager::Instance()->GetRBuilding(uid);
    // A touch is answered by the box collider on the view's object, so its enabled flag is what
    // the setting has to change.
    return view->Target()->object()->get<engine::BoxCollider>()->enabled();
  };
  for (bool touchable : {false, true}) {
    city->SetBuildingBcVisible(touchable);
    // Building 3 is made while touching is off and building 2 while it is on. The loop checks the
    // older buildings as well as the new one.
    Build(touchable ? 2 : 3, 10, 20);
    for (const auto& [uid, building] : *city->GetBuildingData()) {
      EXPECT_EQ(answers(uid), touchable) << uid;
    }
  }
  // Touching is off, but a building that is being placed must answer until its place is settled.
  city->SetBuildingBcVisible(false);
  Building placed = city->SpawnBuilding(4, 1, 2, {2, 2}, cell(15, 20), house, true, true, false);
  placed->buildingState(BuildingState::Placing);
  EXPECT_TRUE(answers(4));  // the player drags the building to its place
  placed->isPlaceFinish = true;
  placed->buildingState(BuildingState::Normal);
  EXPECT_FALSE(answers(4));
  Building tile = Pave(5, 30, 10);
  // Selecting and turning a line must not leave the tile touchable once it is Normal again.
  city->SelectBuildingsLine(tile);
  city->RotateBuildingsLine(tile);
  city->ClearMultiSelectState();
  tile->buildingState(BuildingState::Normal);
  EXPECT_FALSE(answers(5));
}

TEST_F(CityTest, TheGridShowsTheCellsThatBuildingsMayCover) {
  Found(45);
  city->ChangeCitySize(45);
  // The fade begins while the castle is inactive. It must still reach its end when the castle
  // shows.
  root->parent()->object()->setActive(false);  // the player comes from elsewhere
  city->CityGridFadeIn(false);
  frames(10);
  root->parent()->object()->setActive(true);
  frames(10);
  Ref<engine::SceneObject> ruler = engine::findObject("castle/cityRuler");
  Ref<engine::MeshRenderer> renderer = ruler->get<engine::MeshRenderer>();
  auto alpha = [&] {
    engine::ShaderValues block;
    renderer->getBlock(block);
    return block.get<float>("_Alpha");
  };
  EXPECT_EQ(alpha(), 0.5f);
  const engine::Mesh& mesh = *renderer->mesh;
  for (int row = 0; row < 55; ++row) {
    for (int column = 0; column < 55; ++column) {
      // The mesh has a margin of 4 cells on each side, so a row holds 55 + 8 = 63 cells with six
      // corners each. Cell 0, 0 begins at 6 * (4 * 63 + 4) = 1536.
      size_t quad = 6 * ((row + 4) * 63 + column + 4);
      // Seen from above, the first half of a cell goes up before it goes right.
      bool isShown =
          mesh.vertices[mesh.triangles[quad + 1]].y > mesh.vertices[mesh.triangles[quad]].y;
      // A cell is expected to show exactly when a building of one cell could stand there, so the
      // mesh and the placing rule can't drift apart.
      ASSERT_EQ(isShown, !city->CheckOutShowArena(cell(column, row), {1, 1}))
          << column << ' ' << row;
    }
  }
  // The larger size must not restart the fade, so the grid keeps the strength it had.
  city->ChangeCitySize(55);  // the city grows while the player edits it
  EXPECT_EQ(alpha(), 0.5f);
  city->CityGridFadeIn(false);
  frames(1);
  EXPECT_EQ(alpha(), 0.5f);  // the grid goes on fading from where it was
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.GuideManager, 'CheckShowQuad', function() return false end)");
  // The tutorial goes on, and frees its area.
  GuideManager::Instance()->SetShowBuilderOutArea(true);
  frames(1);
  const engine::Mesh& now = *renderer->mesh;
  // Without the margin this is cell 27, 27, under the main building. Equal heights of the first
  // two corners mean that it is no longer shown.
  size_t middle = 6 * (31 * 63 + 31);
  EXPECT_EQ(now.vertices[now.triangles[middle + 1]].y, now.vertices[now.triangles[middle]].y);
  city->CityGridFadeOut(false);
  frames();
  EXPECT_EQ(alpha(), 0);
  city->CityGridFadeOut(false);
  frames(1);
  EXPECT_EQ(alpha(), 0);  // the hidden grid doesn't flash
}

// The rules lay the grid cell by cell, which once took minutes.
TEST_F(CityTest, TheRulesMayLayTheGridThemselves) {
  // The replacement leaves the other cells to the original function. For cell 0, 0 it writes 7
  // into the six places after first, as Lua counts from 1.
  LuaManager::Instance()->LoadString(R"(
    local own
    own = Client.Replace(Client.CreateCityGrid, "CreateTriangle", function(self, x, y, corners, first, ...)
      if x + y > 0 then return own(self, x, y, corners, first, ...) end
      for i = 1, 6 do corners[first + i] = 7 end
      return corners
    end)
  )");
  Found(45);
  city->CityGridFadeIn(false);
  frames(10);
  auto renderer = engine::findObject("castle/cityRuler")->get<engine::MeshRenderer>();
  std::vector<int> corners = renderer->mesh->triangles;
  EXPECT_EQ(corners.size(), 6u * 63 * 63);
  // Seven entries show both halves: six come from the script, and the seventh, 1, is the first
  // corner of the next cell from the original function.
  corners.resize(7);
  EXPECT_EQ(corners, (std::vector{7, 7, 7, 7, 7, 7, 1}));
}

TEST_F(CityTest, TheGridGoesWithItsCityOrWhenAnotherComes) {
  auto grids = [&] {
    // A destroyed grid may still hang there until the frame ends, so one frame passes before
    // counting.
    frames(1);
    int count = 0;
    for (const auto& object : root->parent()->object()->children()) {
      count += object->name() == "cityRuler";
    }
    return count;
  };
  Found();
  city->CityGridFadeIn(false);
  city->CityGridFadeIn(false);  // fades in before the first grid is there
  EXPECT_EQ(grids(), 1);
  frames(10);
  // A grid of another size must replace the one that is there, not stand beside it.
  city->SpawnCityRuler(45, true);
  EXPECT_EQ(grids(), 1);
  city->Destory();
  EXPECT_EQ(grids(), 0);
  // The city ends before this new grid has appeared. It must not turn up during the frames that
  // follow.
  city->CityGridFadeIn(false);
  city->Destory();
  frames(10);
  EXPECT_EQ(grids(), 0);
}

TEST_F(CityTest, TheGridShowsWithItsPicture) {
  Found();
  city->SpawnCityRuler(55, false);
  engine::ShaderValues values;
  for (int frame = 0; frame < 10; ++frame) {
    city->CityGridFadeIn(true);
    frames(1);
    auto grid = engine::findObject("castle/cityRuler")->get<engine::MeshRenderer>();
    grid->getBlock(values);
    bool hasPicture = grid->material() && grid->material()->mainTexture();
    // While its picture is still loading the grid has to stay at alpha 0, or it would show bare.
    EXPECT_TRUE(hasPicture || values.get<float>("_Alpha") == 0) << frame;
  }
  // Without this check a grid that never appears would pass the loop as well.
  EXPECT_GT(values.get<float>("_Alpha"), 0);
}

TEST_F(CityTest, ABuildingBesideTheGridIsReported) {
  Found();
  // These are the cells just outside the grid, whose numbers run from 0 to 3024. The uids become 8
  // and 3034.
  for (int wrong : {-1, 55 * 55}) {
    engine.expectError("A city has no cell " + std::to_string(wrong));
    city->SpawnBuilding(9 + wrong, 1, 2, {2, 2}, wrong, house, false, true, false);
  }
}

TEST_F(CityTest, ListenersThatFailCostOnlyThemselves) {
  Found();
  Building house = Build(2, 30, 30);
  int calls = 0;
  city->AddModelListener([&](float) {
    // The listener fails once, on its second call, and must still be called a third time.
    if (++calls == 2) throw std::runtime_error("progress");
  });
  house->OnModelLoadResult = [](bool, bool) { throw std::runtime_error("result"); };
  city->OnBuildingRePlaceHandler = [] { throw std::runtime_error("workers"); };
  for (const char* error : {"progress", "result", "workers"}) engine.expectError(error);
  frames(20);
  // The handler for changed places fails within this call, and the building must be made all the
  // same.
  EXPECT_TRUE(Build(3, 40, 30));
  frames(20);
  EXPECT_EQ(calls, 3);
}

TEST_F(CityTest, ABuildingWhoseLookFailsCanBeTakenDown) {
  Found();
  Build(2, 30, 30);
  frames();  // from now on the model comes at once
  // The original runs first and the error comes after it, so the building fails with its look
  // already there.
  LuaManager::Instance()->LoadString(R"(
    local own
    own = Client.Replace(Client.RCityBuilding, "ShowView", function(building)
      own(building)
      error("no look")
    end))");
  engine.expectError("no look");
  Build(3, 40, 30);
  // Setting the replacement to nil brings the original back, so the deletion is tested without the
  // error.
  LuaManager::Instance()->LoadString("Client.Replace(Client.RCityBuilding, 'ShowView', nil)");
  city->DelBuilding(3);
  EXPECT_FALSE(BuildingManager::Instance()->GetRBuilding(3));
}

// The new tile's neighbour gets another model, and the rules take it away when they hear of that.
TEST_F(CityTest, ATileThatIsLaidWhileItsNeighbourGoesEndsTheRoad) {
  Found();
  Building last = Pave(100, 20, 20), next;
  frames();
  // The callback is set after the first model has loaded, so it answers to the model that the new
  // neighbour brings.
  last->OnModelLoadResult = [&](bool, bool) { city->DelBuilding(100); };
  {
    engine::Turn callOfTheRules;
    next = Pave(101, 21, 20);
  }
  EXPECT_EQ(city->GetBuildingData()->find(100), nullptr);
  // Shape 0 is a tile without neighbours. The new tile must not keep the shape it got while the
  // other one still stood.
  EXPECT_EQ(next->roadAroundType, 0);
}

// The pool makes the house from what was the tile.
TEST_F(CityTest, AHouseStaysOneThoughItWasBuiltWhileTheRulesWereAskedAboutATile) {
  Found();
  Pave(100, 20, 20);
  // Model 5204 is asked for when the new neighbour gives tile 100 the shape 4. At that moment the
  // script deletes the tile and builds a house. The tile is then gone, so this happens once.
  LuaManager::Instance()->LoadString(R"(
    local own, size, cell = GetModelNatvInfo, Client.engine.Vec2i(2, 2), 10 * 55 + 10
    function GetModelNatvInfo(id)
      local tile = Client.BuildingManager.Instance:GetRBuilding(100)
      if id == 5204 and tile then
        local city = tile.LogicActor.cityBuilderDelegate
        city:DelBuilding(100)
        city:SpawnBuilding(5, 1, 2, size, cell, 10, false, true, false)
      end
      return own(id)
    end)");
  Pave(101, 21, 20);
  const Building* built = city->GetBuildingData()->find(5);
  // The lookup gives a pointer, which must not be null when the next line follows it.
  ASSERT_TRUE(built);
  // The city was about to give the object model 5204. It must see that the object has become
  // building 5 and leave the house its model 2.
  EXPECT_EQ((*built)->modelId, 2);
}

TEST_F(CityTest, ItsPeopleHearWhenTheirWaysChange) {
  Found();
  int told = 0;
  // The handler is set after the main building stands, so founding isn't counted. From here each
  // change must be told exactly once.
  city->OnBuildingRePlaceHandler = [&] { ++told; };
  Building house = Build(2, 30, 30);
  EXPECT_EQ(told, 1);
  city->ChangeMainBuildingIndex(mainUid, cell(20, 20));
  EXPECT_EQ(told, 2);
  house->ChangeBuildingIndex(cell(35, 30), true);
  EXPECT_EQ(told, 3);
  house->SetBuildSpace({3, 3});
  EXPECT_EQ(told, 4);
  city->DelBuilding(2);
  EXPECT_EQ(told, 5);
  city->ClearAllBuilding();
  EXPECT_EQ(told, 6);
}

TEST_F(CityTest, AtTheGamesEndItNeedsNoManager) {
  Found();
  city->CreateCityWall(true, 9, 500, 1, 501, 1, none);
  frames(20);
  // The managers end before the city does. Ticking and ending the city must get along without
  // them, and must not bring them to life again.
  BuildingManager::Instance()->End();
  LandEffectManager::Instance()->End();
  city->Tick(0.1f);
  city->SetCityDeletedFlag();
  city->Destory();
  EXPECT_FALSE(BuildingManager::InstanceIfAlive());
  EXPECT_FALSE(LandEffectManager::InstanceIfAlive());
}

}  // namespace
}  // namespace client
