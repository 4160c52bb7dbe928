/*
 * Drives buildings through the fixture's city, first with simulated fingers and then by direct
 * calls to the manager and to single buildings. BuildingTouchTest moves a finger in the engine's
 * input and then calls the building's touch handlers itself, in the order begin, drag, end. The
 * results are read in four places: the events sent to the scripts, the calls the city has heard,
 * the building's own fields, and the objects in the scene. The later tests cover loading and
 * pooling, the one ruler that all buildings share, roads, and the models' rules, which are Lua
 * functions that a test may replace.
 */
#include "client/world/scene/big_world_input_manager.h"
#include "tests/city/building_fixture.h"

namespace client {
namespace {

using engine::Input;
using engine::SceneObject;
using engine::Vec2i;
using testing::ElementsAre;
using testing::IsEmpty;
using Strings = std::vector<std::string>;

// The length of one cell's side in world units.
constexpr float cell = GameDefine::CITY_PER_GRIDE_LENGTH;

// The player's fingers on one building.
class BuildingTouchTest : public BuildingTest {
 protected:
  BuildingTouchTest() {
    // Frees the finger, which the world's input holds.
    Game::Instance()->UnRegisterModule(BigWorldInputManager::Instance());
    // Uid 5 at index 1500. Heard() hands out the city's calls and empties the list, so the call
    // below drops those of the spawn.
    building = spawn(5, {});
    run(5);
    city->Heard();
  }

  // The engine steps first, so that the input's tick already finds the new state of the fingers.
  void next(float seconds = 0.1f) {
    engine.step(seconds);
    UInput::Instance()->Tick(seconds);
  }
  // Starts at the place where the last drag ended, since lifting the finger doesn't reset it.
  void press() {
    finger = Input::press(place);
    next();
    building->OnTouchBegin();
  }
  // Drags the building by so many cells along the city's x, and answers whether it could.
  bool drag(float cells) {
    // Goes by way of the ground: the point under the finger is shifted in the world and turned
    // back into a place on the screen. So a drag of 2.2 cells is 2.2 cells whatever the camera's
    // angle.
    Vec3 from = ground(place);
    place = GameUtility::ConvertWorldPosToScreenPos(camera, from + Vec3{cells * cell, 0, 0});
    Input::move(finger, place);
    next();
    return building->OnTouchDrag(0.1f);
  }
  void lift() {
    Input::lift(finger);
    next();
    building->OnTouchEnd(WorldRayTarget::Terrian, none, {});
  }

  Ref<LCityBuilding> building;
  // Where the finger is on the screen, kept from one touch to the next.
  Vec2 place = middle;
  int finger = -1;
};

TEST_F(BuildingTouchTest, ASelectedBuildingIsDraggedByCellsAndSettlesWhereItIsFree) {
  press();
  // The finger still moves by four cells, so the next press begins off the middle. That doesn't
  // matter, because a drag counts from where the finger went down.
  EXPECT_FALSE(drag(4));  // nobody has selected the building, so the finger moves the camera
  lift();
  building->buildingState(BuildingState::Selected);
  city->Heard();
  events.clear();

  press();
  // 2.2 cells round to 2, which gives 1502; one more makes 3.2, rounded to 3, thus 1503.
  EXPECT_TRUE(drag(2.2f));
  EXPECT_TRUE(drag(1));
  // Two drags, but one event: the scripts hear only that the dragging has begun.
  EXPECT_EQ(events, (std::vector<std::pair<int, Args>>{
                        {LuaEventKey::DragCityBuilding, {int64_t{7}, int64_t{5}}}}));
  EXPECT_THAT(city->Heard(), ElementsAre("begin", "clear", "drag 1502", "drag 1503"));
  EXPECT_EQ(city->box.center, building->BuildingBounds.center + Vec3(3 * cell, 0, 0));
  run(1);
  EXPECT_EQ(node(5)->transform()->localPosition(),
            building->buildingLocalPos + Vec3(3 * cell, 0, 0));
  events.clear();
  // Lifting the finger reports the new index 1503 but doesn't take it over. The building keeps
  // 1500 until its state returns to Normal.
  lift();
  EXPECT_EQ(events, (std::vector<std::pair<int, Args>>{
                        {LuaEventKey::DragCityToNewPos, {int64_t{7}, int64_t{5}, 1503}}}));
  EXPECT_EQ(building->buildingIndex(), 1500);
  city->Heard();
  building->buildingState(BuildingState::Normal);
  EXPECT_EQ(building->buildingIndex(), 1503);
  EXPECT_THAT(city->Heard(), ElementsAre("at 1503", "settled", "paint"));

  // Where the ground isn't free, the building goes back.
  building->buildingState(BuildingState::Selected);
  // This drag would lead to another index, but the place is marked as not free before the finger
  // lifts. So no event is sent, and the building returns to 1503.
  press();
  drag(5);
  building->PlaceVaild(false);
  events.clear();
  lift();
  EXPECT_THAT(events, IsEmpty());
  building->buildingState(BuildingState::Normal);
  run(1);
  EXPECT_EQ(building->buildingIndex(), 1503);
  EXPECT_EQ(node(5)->transform()->localPosition(), building->buildingLocalPos);
  EXPECT_TRUE(building->PlaceVaild());  // the next drag begins where the building may stand
}

TEST_F(BuildingTouchTest, OnlyAShortTapOnAnOwnBuildingThatNobodyEditsCounts) {
  // Answers how many events one tap has caused. Lifting adds a step of 0.1 s, so the building sees
  // touches of about 0.2 s and 0.6 s for the two values below.
  auto taps = [&](float seconds) {
    events.clear();
    press();
    next(seconds);
    lift();
    return events.size();
  };
  EXPECT_EQ(taps(0.1f), 1u);
  EXPECT_EQ(events.front().first, LuaEventKey::ClickCityBuilding);
  EXPECT_EQ(taps(0.5f), 0u);

  // The limit for a moving finger depends on the screen's density. At 515 dots per inch, 20 pixels
  // are about 1 mm and still a tap; 40 are about 2 mm and count as a move.
  engine::device().dpi = 515;
  for (float pixels :
       {20, 40}) {  // a finger that rolls on a fine screen, and one that moves the map
    press();
    Input::move(finger, middle + Vec2{pixels, 0});
    next();
    // Drops what the move itself has sent, so that only the lifting counts.
    events.clear();
    lift();
    EXPECT_EQ(events.size(), pixels < 30 ? 1u : 0u);
  }

  building->ShowBuilding(false, true);
  EXPECT_EQ(taps(0.1f), 0u);
  building->ShowBuilding(true, true);
  building->buildingState(BuildingState::Selected);
  EXPECT_EQ(taps(0.1f), 0u);

  // A second finger during a drag cancels the placing. The building still answers that it is being
  // dragged, but its place is no longer valid.
  press();
  drag(2);
  int other = Input::press({100, 100});
  next();
  events.clear();
  EXPECT_TRUE(building->OnTouchDrag(0.1f));
  EXPECT_EQ(events, (std::vector<std::pair<int, Args>>{{LuaEventKey::OnCancelPlaceBuilding, {}}}));
  EXPECT_FALSE(building->PlaceVaild());
  Input::lift(other);
}

using BuildingManagerTest = BuildingTest;

TEST_F(BuildingManagerTest, TheRulesTellWhichModelsThereAre) {
  EXPECT_FLOAT_EQ(buildings->MinExpandCityLOD, 0.1f);
  EXPECT_FLOAT_EQ(buildings->MaxExpandCityLOD, 0.25f);
  EXPECT_FLOAT_EQ(buildings->replaceModelLOD, 0.5f);
  // Both the type and the number of the surroundings must match a rule; 0 means that there is no
  // such model.
  EXPECT_EQ(buildings->GetModelIdByAroundType(52, 6), 3);
  EXPECT_EQ(buildings->GetModelIdByAroundType(52, 8), 0);
  EXPECT_EQ(buildings->GetModelIdByAroundType(53, 6), 0);
  EXPECT_TRUE(buildings->CheckIsCityRoad(52));
  EXPECT_FALSE(buildings->CheckCanShowLoadEffect(60));
  // The path is empty until a building of this model has been spawned, as the next lines show.
  EXPECT_EQ(buildings->GetModelPath(1, true), "");
  Ref<LCityBuilding> house = spawn(1, {}), tower = spawn(2, {.model = 2});
  EXPECT_EQ(buildings->GetModelPath(1, true), "models/prefabs/house");
  EXPECT_EQ(buildings->GetModelPath(1, false), "models/prefabs/house_lod1");
  EXPECT_EQ(house->CompareTo(tower), -10);
  run(10);
  // The size is in the second and third number, so { 0, 3, 4 } makes 3 by 4 cells. The function
  // reads the global anew at each call, which lets the test change the size without replacing the
  // function.
  LuaManager::Instance()->LoadString(R"(
    Space = { 0, 3, 4 }
    function GetModelNatvInfo(id)
      return { skin = "models/prefabs/house", rotate = 10, scale = 1, priority = 1, space = Space }
    end)");
  // Reads the rules again at once, for buildings that already stand, too; no frame is needed.
  buildings->SetCacheModelConfDirty();
  EXPECT_EQ(house->buildingSize, Vec2i(3, 4));
  Run("Space = { 0, 0, 0 }");  // a building without a size would vanish
  buildings->SetCacheModelConfDirty();
  EXPECT_EQ(house->buildingSize, Vec2i(3, 4));
  EXPECT_NEAR(model(1)->transform()->localEulerAngles().y, 10, 0.01f);
  // The model's scale is as the rules say.
  EXPECT_EQ(model(1)->transform()->localScale(), Vec3::one);
  // The new rules give the house's path for model 2 as well, while building 2 was loaded as a
  // tower. Its deletion and the next spawn must cope with that.
  buildings->DeleteCityBuilding(2);  // by now the building's model has another path
  EXPECT_EQ(spawn(3, {.model = 2})->uniqueId, 3);
}

TEST_F(BuildingManagerTest, AFingerFindsOwnBuildingsAndFirstTheOneThatIsPlaced) {
  Ref<LCityBuilding> first = spawn(1, {}), second = spawn(2, {}),
                     foreign = spawn(3, {.own = false});
  first->isPlaceFinish = second->isPlaceFinish = true;
  Ref<SceneObject> roof = engine::createObject("roof", node(1));
  // Besides the two own houses there are things to pass over: the city's root, a foreign building,
  // an empty hit, and a roof that belongs to house 1.
  std::vector<Ref<SceneObject>> hits{root->object(), node(3), node(1), none, node(2), roof};
  // The first number is the place in the hits that was chosen, the others are the uids of the
  // buildings found.
  auto find = [&](bool all) {
    std::vector<Ref<LActor>> found;
    int index = 0;
    EXPECT_TRUE(buildings->OnCastArrar(hits, found, index, {}, all));
    std::vector<int> answer{index};
    for (const auto& actor : found) answer.push_back(refCast<LCityBuilding>(actor)->uniqueId);
    return answer;
  };
  // House 1 is the first own building, at place 2. When all are asked for, the index stays 0, and
  // house 1 is listed once although its roof is hit, too.
  EXPECT_THAT(find(false), ElementsAre(2, 1));
  EXPECT_THAT(find(true), ElementsAre(0, 1, 2));
  first->ShowBuilding(false, true);  // another building may show in its place
  EXPECT_THAT(find(false), ElementsAre(4, 2));
  first->ShowBuilding(true, true);
  // House 2 lies behind house 1 in the hits but wins, because it is being placed.
  second->buildingState(BuildingState::Placing);
  EXPECT_THAT(find(false), ElementsAre(4, 2));
  hits = {roof};  // a model's own colliders are its building's
  EXPECT_THAT(find(false), ElementsAre(0, 1));
  hits = {root->object(), node(3)};
  std::vector<Ref<LActor>> found;
  int index = 0;
  EXPECT_FALSE(buildings->OnCastArrar(hits, found, index, {}, false));
}

TEST_F(BuildingManagerTest, ABuildingKeepsItsLifeUnderItsUid) {
  Ref<LCityBuilding> building = spawn(1, {});
  // The uid is taken, so the building that has it is returned, and the other model is ignored.
  EXPECT_EQ(spawn(1, {.model = 2}), building);
  EXPECT_EQ(building->modelId, 1);
  buildings->ChangeBuildingUniquieId(1, 8);
  EXPECT_FALSE(buildings->GetRBuilding(1));
  EXPECT_TRUE(buildings->GetRBuilding(8));
  // Nobody has uid 1 any more, so this changes nothing; the next line deletes the building while
  // its model still loads.
  buildings->DeleteCityBuilding(1);
  buildings->DeleteCityBuilding(8);
  run(10);
  // Nobody hears of a model that was loaded after its building went.
  EXPECT_THAT(city->Heard(), ElementsAre("at 1500"));
  std::vector<std::string> loads;
  building = spawn(9, {});
  building->AddModelLoadListener([&](bool hd, bool well) {
    loads.push_back(std::string(hd ? "HD" : "simple") + (well ? "" : " failed"));
  });
  run(10);
  EXPECT_THAT(loads, ElementsAre("HD"));
  // Model 4 can't be loaded. The listener hears of the failure, the old model is gone, and a later
  // change to a model that exists works as usual.
  engine.expectError("Failed to load asset object");
  building->ChangeBuildingModel(4);
  run(10);
  EXPECT_THAT(loads, ElementsAre("HD", "HD failed"));
  EXPECT_FALSE(model(9));
  building->ChangeBuildingModel(2);
  run(10);
  EXPECT_EQ(model(9)->name(), "tower(Clone)");
}

TEST_F(BuildingManagerTest, ABuildingAndTheRulerOutliveACityThatIsDestroyedAboveThem) {
  Ref<LCityBuilding> selected = spawn(1, {});
  run(10);
  // Selecting hangs the ruler below the building, so the destruction of the city takes both the
  // node and the ruler along.
  selected->buildingState(BuildingState::Selected);
  engine::destroy(root->object());
  run(2);
  // The building's node is already destroyed here, yet its deletion has to go through.
  buildings->DeleteCityBuilding(1);
  root = engine::createObject("city")->transform();
  spawn(2, {})->buildingState(BuildingState::Selected);
  run(10);
  EXPECT_TRUE(model(2));
  EXPECT_TRUE(node(2)->transform()->isChildOf(root));
  // The old ruler went with the first city, so a new one must have been made.
  EXPECT_TRUE(node(2)->transform()->find("selected_build(Clone)/ruler"));
}

TEST_F(BuildingManagerTest, AMainBuildingShowsOneModelInTheCityAndOneFromAfar) {
  castles->citylodStates = static_cast<int>(LodChangeStates::LeMax);
  castles->cityExpandProcess = 0;
  Ref<LCityBuilding> castle = spawn(1, {.main = true});
  run(10);
  Ref<RCityBuilding> shown = buildings->GetRBuilding(1);
  // The layer of the model from near and of the one from afar, in this order: 0 is shown, 7 is
  // hidden, -1 means that no model is there. The lamp of a model may light something only while
  // the model is shown.
  auto layers = [&] {
    std::vector<int> found;
    for (const auto& view : {shown->defaultHDBuilding, shown->worldLodBuilding}) {
      Ref<SceneObject> model = view->GetRoot();
      found.push_back(model ? model->layer() : -1);
      int lit = model ? model->get<engine::Light>()->layers : 0;
      EXPECT_EQ(lit != 0, found.back() == 0) << "its lamp";
    }
    return found;
  };
  EXPECT_THAT(layers(), ElementsAre(-1, 0));
  EXPECT_EQ(shown->GetCurrBuild(), shown->worldLodBuilding);
  float scale = shown->worldLodBuilding->GetRoot()->transform()->localScale().x;
  // 0.5 * 2 * 2 / 63 is about 0.032.
  EXPECT_FLOAT_EQ(scale, 0.5f * 2 * 2 / 63);
  // Loads the near model ahead of its use. It must stay hidden, with the far one still showing.
  castle->preLoadHDMainBuilding();
  run(10);
  EXPECT_THAT(layers(), ElementsAre(7, 0));
  castles->citylodStates = static_cast<int>(LodChangeStates::LeMaxExpandCity);
  // Both models are loaded, so the message swaps them without any frame in between.
  castle->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::ONCHANGEBUILDMODEL), {true});
  EXPECT_THAT(layers(), ElementsAre(0, 7));

  castles->citylodStates = static_cast<int>(LodChangeStates::LeMax);
  // Showing the building chooses the model by the current state again, so no message is needed.
  castle->ShowBuilding(true, true);
  EXPECT_THAT(layers(), ElementsAre(7, 0));
  castle->BuildingLevelUP(1, 2);
  run(10);
  EXPECT_THAT(layers(), ElementsAre(7, 0)) << "it has no model for afar: that from near stands in";
}

// One ruler serves all buildings. Who selects a second one before the first is let go keeps it.
TEST_F(BuildingManagerTest, TheRulerGoesToTheBuildingThatWasSelectedLast) {
  Ref<LCityBuilding> first = spawn(1, {}), second = spawn(2, {.index = 1520});
  run(5);
  first->buildingState(BuildingState::Selected);
  // Selecting has put the ruler below the first building, so the path leads through its node. The
  // handle is kept and follows the ruler from one building to the next.
  Ref<SceneObject> ruler = engine::findObject("city/citybuild(Clone)/selected_build(Clone)/ruler");
  ASSERT_TRUE(ruler);
  EXPECT_EQ(ruler->get<engine::Renderer>()->material()->get<int>("_gridTest"), 8);
  second->buildingState(BuildingState::Selected);
  // The first building lets go after the second has taken the ruler, and must not take it away.
  first->buildingState(BuildingState::Normal);
  EXPECT_TRUE(ruler->transform()->isChildOf(node(2)->transform()));
  second->buildingState(BuildingState::Placing);
  // With the place not free, the ruler turns red. The colour has to follow the building that holds
  // the ruler, as the next step shows.
  second->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::OVERLARP), {false});
  engine::ShaderValues values;
  ruler->get<engine::Renderer>()->getBlock(values);
  EXPECT_EQ(values.get<engine::Color>("_Color"), RCityBuilding::redRulerColor);
  // The first building stands well, so its ruler is green.
  first->buildingState(BuildingState::Selected);
  ruler->get<engine::Renderer>()->getBlock(values);
  EXPECT_EQ(values.get<engine::Color>("_Color"), RCityBuilding::greenRulerColor);
  first->buildingState(BuildingState::Normal);
  // The second building is still being placed.
  EXPECT_TRUE(ruler->transform()->isChildOf(node(2)->transform()));
  // The ruler must leave for the idle root before the building goes, since the other buildings
  // need it again.
  buildings->DeleteCityBuilding(2);
  EXPECT_TRUE(ruler->transform()->isChildOf(buildings->IdleRoot()));
}

TEST_F(BuildingManagerTest, WhatItIsToldShowsInTheSamePicture) {
  Ref<LCityBuilding> house = spawn(1, {});
  run(5);
  Ref<engine::Transform> place = node(1)->transform();
  // No frame runs from here on: each call has to reach the node by itself.
  house->SetCurPosition({1, 0, 2}, false);
  house->SetCurScale(3);
  EXPECT_EQ(place->localPosition(), Vec3(1, 0, 2));
  EXPECT_EQ(place->localScale(), Vec3(3, 3, 3));
  // Moving to an index puts the building back on its cell and undoes both the free position and
  // the scale of 3.
  house->ChangeBuildingIndex(1510, true);
  EXPECT_EQ(place->localPosition(), house->buildingLocalPos);
  EXPECT_EQ(place->localScale(), Vec3::one);
}

TEST_F(BuildingManagerTest, TheRulesMayTearItDownAsTheyHearOfItsModel) {
  Ref<LCityBuilding> house = spawn(1, {});
  run(20);
  int told = 0;
  house->AddModelLoadListener([&](bool, bool) {
    // Deletes the building from within the call that reports its model. If the listener stayed
    // with the pooled object, the load of building 2 would raise the count to 2.
    if (++told == 1) buildings->DeleteCityBuilding(1);
  });
  spawn(2, {});  // this building comes from the same pool
  run(20);
  EXPECT_EQ(told, 1);
}

TEST_F(BuildingManagerTest, TheRulerGrowsWithItsBuilding) {
  Ref<LCityBuilding> house = spawn(1, {});
  run(5);
  // Names the node "1", so that the path below finds it.
  house->ChangeUid(1);
  house->buildingState(BuildingState::Selected);
  // The building is already selected, so the ruler must follow the new size: the right arrow
  // stands at the width, three cells out.
  house->SetBuildSpace({3, 2});
  auto arrow = engine::findObject("city/1/selected_build(Clone)/rightArrow");
  ASSERT_TRUE(arrow);
  EXPECT_NEAR(arrow->transform()->localPosition().x, 3 * GameDefine::CITY_PER_GRIDE_LENGTH, 1e-5f);
}

TEST_F(BuildingManagerTest, TheRulerShowsOnlyWhileItsBuildingDoes) {
  Ref<LCityBuilding> house = spawn(1, {});
  run(5);
  auto shows = [&] {
    return static_cast<bool>(engine::findObject("city/1/selected_build(Clone)"));
  };
  house->ChangeUid(1);
  struct Case {
    const char* name;
    std::function<void()> edit;
  };
  // Each edit runs twice: on a visible building, where hiding and showing takes the ruler along,
  // and on a hidden one, where the ruler has to wait until the building shows. Going back to
  // Normal in between removes it.
  for (const Case& one : std::initializer_list<Case>{
           {"selected", [&] { house->buildingState(BuildingState::Selected); }},
           {"lifted", [&] { house->buildingState(BuildingState::Placing); }},
           {"first of a line", [&] {
              // Nothing sets this back, so a case added after this one would start with it.
              house->multiSelected = true;
              house->buildingState(BuildingState::Selected);
              house->SetOrResetMultiCommonRuler(true, {4, 2});
            }}}) {
    SCOPED_TRACE(one.name);
    one.edit();
    EXPECT_TRUE(shows());
    house->ShowBuilding(false, true);
    EXPECT_FALSE(shows());
    house->ShowBuilding(true, true);
    EXPECT_TRUE(shows());
    house->buildingState(BuildingState::Normal);
    EXPECT_FALSE(shows());
    house->ShowBuilding(false, true);
    one.edit();
    EXPECT_FALSE(shows());
    house->ShowBuilding(true, true);
    EXPECT_TRUE(shows());
    house->buildingState(BuildingState::Normal);
  }
}

TEST_F(BuildingManagerTest, ARoadLiesInTheGroundUnlessItMoves) {
  Ref<LCityBuilding> road = spawn(1, {.model = 3, .type = 52, .road = true});
  run(5);
  road->ChangeRoadModelPlace(6);
  ASSERT_EQ(city->roads.size(), 1u);
  // The pair in the map holds where the road's picture lies in its texture: two thirds is 0.6667.
  EXPECT_EQ(city->roads.begin()->second, engine::Vec4(1, 1, 0.3333f, 0.6667f));
  road->buildingState(BuildingState::Selected);
  // A selected road may move, so it leaves the baked ones and stays out, even when it gets a new
  // place.
  road->ChangeRoadModelPlace(6);
  EXPECT_THAT(city->roads, IsEmpty());
  road->buildingState(BuildingState::Normal);
  road->ChangeRoadModelPlace(0);
  EXPECT_EQ(city->roads.size(), 1u);
  buildings->DeleteCityBuilding(1);
  EXPECT_THAT(city->roads, IsEmpty());
  // At a low quality level roads aren't baked, but a higher one will draw this road.
  BakeCityRoadRender::Enable = false;
  // The road is registered although baking is off. The switch is shared by all cities, so it is
  // turned on again below.
  spawn(2, {.model = 3, .type = 52, .road = true});
  run(5);
  EXPECT_EQ(city->roads.size(), 1u);
  BakeCityRoadRender::Enable = true;
}

// A road is flat, so a ruler below it couldn't be seen.
TEST_F(BuildingManagerTest, TheRulerShowsBelowAHouseAndOverARoad) {
  constexpr int ruler = 3000;  // the ruler's place in the order of drawing
  for (bool isRoad : {false, true}) {
    int64_t uid = isRoad ? 2 : 1;
    Ref<LCityBuilding> building = spawn(uid, {.model = isRoad ? 3 : 1,
                                              .type = isRoad ? 52 : 1,
                                              .index = isRoad ? 1520 : 1500,
                                              .road = isRoad});
    run(5);
    building->buildingState(BuildingState::Selected);
    auto renderer = model(uid)->get<engine::Renderer>();
    // A lower queue is drawn earlier. A road below 3000 comes before the ruler and is covered by
    // it; a house at 3000 or above is drawn after it.
    EXPECT_EQ(renderer->sharedMaterial()->queue() < ruler, isRoad);
  }
}

TEST_F(BuildingManagerTest, HousesOfOneKindHaveOneSizeInTheirCity) {
  // The second house is spawned at another stage of the city's growth, yet its scale must not
  // depend on that moment.
  castles->cityExpandProcess = 0;
  spawn(1, {});
  castles->cityExpandProcess = 100;
  spawn(2, {.index = 1520});
  run(10);
  EXPECT_EQ(model(1)->transform()->localScale(), model(2)->transform()->localScale());
}

TEST_F(BuildingManagerTest, ModelsThatAreReadAnewLookAsTheRulesSay) {
  spawn(1, {});
  run(10);
  Ref<engine::Transform> place = model(1)->transform();
  Vec3 scale = place->localScale();
  buildings->SetCacheModelConfDirty();
  EXPECT_EQ(place->localScale(), scale);

  // What can't be read costs an error line.
  LuaManager::Instance()->LoadString("function GetModelNatvInfo(id) return { skin = {} } end");
  // Model 1 is read again for the standing house, model 2 for the one spawned below; each costs
  // its own line.
  for (const char* line : {"GetModelNatvInfo 1", "GetModelNatvInfo 2"}) {
    engine.expectError(line);
  }
  buildings->SetCacheModelConfDirty();
  Ref<LCityBuilding> other = spawn(2, {.model = 2});
  // The building keeps the model it was asked for though its rules can't be read, and the standing
  // house keeps its old scale.
  EXPECT_EQ(buildings->GetRBuilding(2)->modelId(), 2);
  EXPECT_EQ(place->localScale(), scale);
}

TEST_F(BuildingManagerTest, ItsCellsAreMarkedAsLargeAsItIs) {
  Ref<LCityBuilding> house = spawn(1, {});
  // Sent before the model is there, so the request has to wait for the load.
  house->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::GRIDSTENCILVISIBLE), {true});
  run(5);
  Ref<engine::Transform> mark = node(1)->transform()->find("model/GridStencil");
  // A house is two cells wide by default, and the mark is 0.01 smaller than its cells. After
  // SetBuildSpace it follows at once, with the width in x and the depth in y.
  EXPECT_FLOAT_EQ(mark->localScale().x, 2 * cell - 0.01f);
  house->SetBuildSpace({3, 4});
  EXPECT_FLOAT_EQ(mark->localScale().x, 3 * cell - 0.01f);
  EXPECT_FLOAT_EQ(mark->localScale().y, 4 * cell - 0.01f);
}

}  // namespace
}  // namespace client
