/*
 * Follows a wall from loading to its return to the pool, and checks what its owner, the rules and
 * the screen get to see. Most tests start a wall, let it load, make requests and then look at the
 * scene objects below castle/City_wall through Find, Value and Shader. Requests may come before
 * the model is there and must have the same effect as later ones. Disable gives the wall back and
 * has to clear them, unless another wall has taken them over first.
 */
#include "client/city/buildings/building_manager.h"
#include "client/city/wall/dower_index_building.h"
#include "client/core/lua_event_key.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "tests/city/wall_fixture.h"

namespace client {
namespace {

using engine::Input;
using engine::Renderer;
using engine::SceneObject;

// The path is relative to the wall, and an empty one means the wall itself. A missing part gives
// none, but the wall has to be there, since its transform is used unchecked.
Ref<SceneObject> Find(const std::string& path) {
  Ref<engine::Transform> wall = engine::findObject("castle/City_wall")->transform();
  Ref<engine::Transform> found = path.empty() ? wall : wall->find(path);
  return found ? found->object() : none;
}
// Reads the values set on this one renderer, not those of the material it shares with others.
float Value(const std::string& path, const char* name) {
  engine::ShaderValues values;
  Find(path)->get<Renderer>()->getBlock(values);
  return values.get<float>(name);
}
std::string Shader(const std::string& path) {
  return Find(path)->get<Renderer>()->sharedMaterial()->shader()->name();
}

// The wall is scaled by its cells over 55: 44 / 55 = 0.8, and 55 / 55 = 1 for the next city. After
// Enable the report comes at once, without Load, because model and land are there already.
TEST_F(WallModelTest, ItIsThereWhenItsLandIsToo) {
  Ref<WallActor> wall = NewWall(true, 44);
  wall->Start();
  EXPECT_EQ(finished, 0);
  Load();
  EXPECT_EQ(finished, 1);
  EXPECT_FLOAT_EQ(wall->localSacle().x, 0.8f);
  EXPECT_EQ(wall->landMeshRenderer()->object()->layer(), 0);

  // The pool gives the wall to another city.
  wall->Disable();
  EXPECT_FALSE(engine::findObject("City_wall"));
  Prepare(wall);
  wall->Enable();
  EXPECT_EQ(finished, 2);
  EXPECT_FLOAT_EQ(wall->localSacle().x, 1);
}

TEST_F(WallModelTest, ItsShadowComesAndGoesWithIt) {
  auto shadows = ShadowMananger::Instance();
  auto request = Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
  Ref<WallActor> wall = NewWall();
  wall->Start();
  // This answer belongs to the time before loading and is not checked. Loading, hiding, showing,
  // scaling and giving back must then each be followed by a valid request.
  request->Valid();
  Load();
  EXPECT_TRUE(request->Valid());
  for (bool shows : {false, true}) {
    wall->SetCityWallActive(shows);
    EXPECT_TRUE(request->Valid());
  }
  wall->ScaleCityWall(0.5f);
  EXPECT_TRUE(request->Valid());
  wall->Disable();
  EXPECT_TRUE(request->Valid());
}

// What may go wrong while a wall loads.
TEST_F(WallModelTest, EveryOwnerHearsOfItsWallOnce) {
  // One way for loading to end: happen runs between Start and Load, finished is the number of
  // reports due, and stands tells whether the model is in the scene afterwards. A missing model or
  // a deleted city still brings a report; a wall given back, or one whose castle is gone, brings
  // none.
  struct Case {
    const char* name;
    bool isPlayer;
    std::string model;
    std::function<void(const Ref<WallActor>&)> happen;
    int finished;
    bool stands;
  };
  std::string model = "models/prefabs/wall";
  for (const Case& one : std::initializer_list<Case>{
           {"no player's: without land", false, model, [](auto&) {}, 1, true},
           {"without a model", true, "models/prefabs/missing", [](auto&) {}, 1, false},
           {"the city is deleted", true, model, [](auto& wall) { wall->cityDeleted = true; }, 1,
            false},
           {"it is given back", true, model, [](auto& wall) { wall->Disable(); }, 0, false},
           {"its castle is gone", true, model,
            [this](auto&) {
              // Destroying the castle also ends the report bound to it. The new one takes the same
              // name, so later cases find their walls under the same path.
              engine::destroyNow(castle);
              castle = engine::createObject("castle");
            },
            0, false}}) {
    SCOPED_TRACE(one.name);
    finished = 0;
    Ref<WallActor> wall = NewWall(false, 55, one.model, one.isPlayer);
    wall->Start();
    one.happen(wall);
    Load();
    EXPECT_EQ(finished, one.finished);
    Ref<SceneObject> root = engine::findObject("castle/City_wall");
    EXPECT_EQ(root && root->transform()->find("wall(Clone)"), one.stands);
    wall->Destroy();
    for (int i = 0; i < 3; ++i) engine.step(4);  // the next wall loads all of it anew
  }
  // The error may be announced after it has occurred, as here, or beforehand, as in the next test.
  engine.expectError("Failed to load asset object : models/prefabs/missing");
}

TEST_F(WallModelTest, ItsLandShowsThoughItsModelIsMissing) {
  engine.expectError("Failed to load asset object : models/prefabs/missing");
  Ref<WallActor> wall = NewWall(true, 55, "models/prefabs/missing");
  wall->Start();
  Load();
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(wall->landMeshRenderer()->object()->layer(), 0);
}

// The first wall loads the model but no land, so the second has its model at hand and waits for
// the land alone when the castle goes.
TEST_F(WallModelTest, ItsOwnerHearsOfItThoughTheCastleGoesBeforeTheLandComes) {
  // A wall that is no player's has no land.
  NewWall(false, 55, "models/prefabs/wall", false)->Start();
  Load();
  Ref<WallActor> wall = NewWall();
  Ref<engine::SceneObject> owner = engine::createObject("owner");
  int told = 0;
  // Replaces the report that NewWall had bound to the castle. With an owner of its own it outlives
  // the castle and must still arrive.
  wall->SetData(castle->transform(), 12, 55, 500, 51, 0, true,
                {owner, [&](const Ref<WallActor>&) { ++told; }});
  wall->wallModelPath = "models/prefabs/wall";
  wall->Start();  // the model is loaded already
  engine::destroyNow(castle);
  Load();
  EXPECT_EQ(told, 1);
  castle = engine::createObject("castle");
}

// Five touches are made and two count. Holding for 0.3 seconds, moving by 100 or touching in the
// state LeMaxExpandCity keeps a touch from being a tap.
TEST_F(WallModelTest, ATapOnItReachesTheRules) {
  std::vector<Args> taps;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    if (id == LuaEventKey::ClickCityBuilding) taps.push_back(values);
  };
  Ref<WallActor> wall = NewWall();
  wall->Start();
  Load();
  CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::LeMinExpandCity);
  // Each pass of time steps the engine first and then lets UInput read that frame. The lift is
  // seen in the second step, so seconds is how long the touch lasts.
  auto touch = [&](const std::string& collider, double seconds, float moved = 0) {
    Ref<LBuilding> building = wall->OnCheckStaticCast(Find("chengqiangbox(Clone)/" + collider));
    auto next = [this](double passed) {
      engine.step(passed);
      UInput::Instance()->Tick(0);
    };
    int finger = Input::press({500, 500});
    next(0.01);
    building->OnTouchBegin();
    Input::move(finger, {500 + moved, 500});
    Input::lift(finger);
    next(seconds);
    building->OnTouchEnd(WorldRayTarget::WorldActor, building, {});
  };
  touch("doorSouth", 0.1);
  touch("east", 0.1);
  touch("east", 0.3);
  touch("east", 0.1, 100);  // a swipe of the map
  CastleManager::Instance()->citylodStates = static_cast<int>(LodChangeStates::LeMaxExpandCity);
  touch("east", 0.1);
  EXPECT_THAT(taps, testing::ElementsAre(Args{int64_t{12}, int64_t{500}},
                                         Args{int64_t{12}, int64_t{600}, 2}));
  // An object that is none and indices outside the range give no building instead of failing.
  EXPECT_FALSE(wall->OnCheckStaticCast(none));
  EXPECT_FALSE(wall->GetStaticBuilding(3));
  EXPECT_FALSE(wall->GetStaticBuilding(-1));
  // Building 2 takes the new number, while building 0 keeps the 61 from SetTowerData.
  wall->ChangeCityTowerConfid(7);
  EXPECT_EQ(wall->GetStaticBuilding(0)->confId, 61);
  EXPECT_EQ(wall->GetStaticBuilding(2)->confId, 7);
}

// The building site looks the same, whether the wish comes before the model or after it.
TEST_F(WallModelTest, ItRisesFromABuildingSite) {
  const std::string stones = "wall(Clone)/cityWall/stones";
  for (bool early : {true, false}) {
    SCOPED_TRACE(early);
    Ref<WallActor> wall = NewWall();
    wall->Start();
    if (early) wall->ChangeBuildingShader("City/Site", 3, 4, true);
    Load();
    if (!early) wall->ChangeBuildingShader("City/Site", 3, 4, true);
    EXPECT_EQ(Shader(stones), "City/Site");
    // With 3 of 4 seconds left the progress is 1 - 3 / 4 = 0.25. One second later it is 1 - 2 / 4
    // = 0.5.
    EXPECT_NEAR(Value(stones, "_Progress"), 0.25f, 0.02f);
    EXPECT_FLOAT_EQ(Value(stones, "_ModelHeight"), 3);
    engine.advanceReal(1);  // leaves time for the loading in the background
    // The tick passes no time of its own, so the progress has to come from the real clock advanced
    // above.
    wall->Tick(0);
    EXPECT_NEAR(Value(stones, "_Progress"), 0.5f, 0.02f);
    wall->Tick(5);
    wall->ResetBuildingUpState();
    EXPECT_EQ(Shader(stones), "City/PBR");
    // Find goes by path, so this wall must be gone before the next pass makes another with the
    // same name.
    wall->Destroy();
    engine.step();
  }
}

TEST_F(WallModelTest, APooledWallKeepsNothingOfItsBuildingSite) {
  Ref<WallActor> wall = NewWall();
  wall->Start();
  // The site is called off before the model has loaded, so nothing of it may appear afterwards.
  wall->ChangeBuildingShader("City/Site", 3, 4, true);
  wall->ResetBuildingUpState();
  Load();
  const std::string stones = "wall(Clone)/cityWall/stones",
                    gate = "wall(Clone)/cityWall/pd1011_building",
                    tower = "wall(Clone)/turret/pd1012_building_02";
  EXPECT_EQ(Shader(stones), "City/PBR");
  wall->ChangeBuildingShader("City/Site", 3, 4, true);
  wall->SetWallUptColorState(true, engine::Color::white);
  wall->SetTurretUptColorState(true, engine::Color::white);
  EXPECT_EQ(Value(gate + "/gate", "_Fresnel"), 1);
  EXPECT_EQ(Value(tower + "/tower", "_Fresnel"), 1);
  EXPECT_TRUE(Find(gate + "/fx_common_construct_02")->active());
  EXPECT_TRUE(Find(tower + "/works/fx_common_construct_01")->active());
  // Shader, glow and construction effects must all be back as they were, though nobody called
  // ResetBuildingUpState or switched the colours off.
  wall->Disable();
  Prepare(wall);
  wall->Enable();
  EXPECT_EQ(Shader(stones), "City/PBR");
  EXPECT_EQ(Value(gate + "/gate", "_Fresnel"), 0);
  EXPECT_FALSE(Find(gate + "/fx_common_construct_02")->active());
  EXPECT_FALSE(Find(tower + "/works/fx_common_construct_01")->active());
}

// A wall can be asked while it loads, or when it stands.
TEST_F(WallModelTest, WhatIsAskedOfItShowsWheneverItWasAsked) {
  // In the early pass the requests are made right after Start and must be kept until there is a
  // model to apply them to.
  const std::string gate = "wall(Clone)/cityWall/pd1011_building",
                    tower = "wall(Clone)/turret/pd1012_building_02";
  for (bool early : {true, false}) {
    SCOPED_TRACE(early);
    Ref<WallActor> wall = NewWall();
    wall->Start();
    if (!early) Load();
    wall->SetWallUptColorState(true, engine::Color::white);
    wall->SetTurretUptColorState(true, engine::Color::white);
    wall->ScaleWallModelSize(2);
    wall->ScaleCityWall(0.5f);
    wall->ChangeCityTowerConfid(7);
    // The wall's own template serves as a second effect here, as PlayEffectAtWall can take it like
    // another model.
    for (const char* effect : {"models/prefabs/sparks", "models/prefabs/wall"}) {
      wall->PlayEffectAtWall(effect, engine::Vec3::one, {}, "");
    }
    wall->StopPlayWallEffect("models/prefabs/wall", "");
    Load();
    Load();
    EXPECT_EQ(Value(gate + "/gate", "_Fresnel"), 1);
    EXPECT_TRUE(Find(gate + "/fx_common_construct_02")->active());
    EXPECT_EQ(Value(tower + "/tower", "_Fresnel"), 1);
    // The two scales are separate: ScaleWallModelSize works on the model, ScaleCityWall on the
    // wall object above it.
    EXPECT_EQ(Find("wall(Clone)")->transform()->localScale(), engine::Vec3::one * 2);
    EXPECT_EQ(Find("")->transform()->localScale(), engine::Vec3::one * 0.5f);
    EXPECT_EQ(wall->GetStaticBuilding(2)->confId, 7);
    // Two effects were asked for and one was stopped, so one holder may be active, even if the
    // stop came before the effect had loaded.
    int playing = 0;
    for (const auto& holder : Find("wall(Clone)/cityWall_levelup")->children()) {
      playing += holder->active();
    }
    EXPECT_EQ(playing, 1);

    wall->Disable();  // the next city gets it as new
    Prepare(wall);
    wall->Enable();
    EXPECT_EQ(Find("wall(Clone)")->transform()->localScale(), engine::Vec3::one);
    EXPECT_EQ(Find("")->transform()->localScale(), engine::Vec3::one);
    wall->Destroy();
    engine.step();
  }
}

TEST_F(WallModelTest, ItsLightsAreDarkWhileTheyAreBanned) {
  auto isLit = [] { return Find("wall(Clone)/light")->get<engine::Light>()->layers != 0; };
  CastleManager::Instance()->bBanBuildingLight = true;
  Ref<WallActor> wall = NewWall();
  wall->Start();
  Load();
  EXPECT_FALSE(isLit());
  // Lifting the ban does not light anything by itself, nor does showing a wall that shows already.
  // The lights come on with OnShowBuildingLight.
  CastleManager::Instance()->bBanBuildingLight = false;
  wall->SetCityWallActive(true);  // the wall shows already
  EXPECT_FALSE(isLit());
  wall->OnShowBuildingLight(true);
  EXPECT_TRUE(isLit());
}

TEST_F(WallModelTest, AnEffectSpreadsOverItsLand) {
  Ref<WallActor> wall = NewWall();
  wall->Start();
  Load();
  int ends = 0;
  Ref<SceneObject> effect;
  for (int i = 0; i < 2; ++i) {  // the second time the effect's model is loaded already
    wall->SpreadCityWall("models/prefabs/spread", 2, {castle, [&] { ++ends; }});
    Load();
    effect = Find("spread(Clone)");
    auto progress = [&] { return effect->get<Renderer>()->material()->get<float>("_Progress"); };
    // The first tick leaves the progress at 0, and the second brings it to 1 / 2 = 0.5. The third
    // reaches the end, where the progress returns to 0 and the effect is hidden.
    wall->Tick(1);
    wall->Tick(1);
    EXPECT_FLOAT_EQ(progress(), 0.5f);
    EXPECT_EQ(ends, i);
    wall->Tick(1);
    EXPECT_EQ(progress(), 0);
    EXPECT_FALSE(effect->active());
    wall->Tick(1);
    EXPECT_EQ(ends, i + 1);
  }
  // Who waits for a wall to spread is told also if that ends otherwise.
  wall->SpreadCityWall("models/prefabs/spread", 2, {castle, [&] { ++ends; }});
  // The three spreads end in different ways: one is replaced by the next, one has no model, and
  // one is cut short by Disable. With the two that ran to their end, that makes 5 reports.
  wall->SpreadCityWall("models/prefabs/missing", 2, {castle, [&] { ++ends; }});
  Load();
  engine.expectError("Failed to load asset object : models/prefabs/missing");
  wall->SpreadCityWall("models/prefabs/spread", 2, {castle, [&] { ++ends; }});
  wall->Disable();
  BuildingManager::Instance()->Tick(0);
  EXPECT_EQ(ends, 5);

  wall->Start();
  Load();
  // A spread needs no listener.
  wall->SpreadCityWall("models/prefabs/spread", 2, none);
  Load();
  effect = Find("spread(Clone)");
  EXPECT_TRUE(effect->active());
  wall->Disable();
  EXPECT_FALSE(effect->active());  // the next city with this wall doesn't show the effect
}

TEST_F(WallModelTest, WhatWasAskedOfItGoesOnWhenItGetsAnotherModel) {
  const std::string sparks = "models/prefabs/sparks", gate = "wall(Clone)/cityWall/pd1011_building",
                    root = "wall(Clone)/cityWall_levelup";
  Ref<WallActor> former = NewWall();
  former->Start();
  Load();
  former->ChangeBuildingShader("City/Site", 3, 4, true);
  former->SetWallUptColorState(true, engine::Color::white);
  former->PlayEffectAtWall(sparks, engine::Vec3::one, {}, "");
  int ends = 0;
  former->SpreadCityWall("models/prefabs/spread", 2, {castle, [&] { ++ends; }});
  Load();
  // Kept to check later that the new wall receives this very object rather than a copy played
  // anew.
  Ref<SceneObject> effect = Find(root)->children().at(0);
  engine.advanceReal(1);
  former->Tick(1);

  Ref<WallActor> wall = NewWall();
  wall->Start();
  Load();
  // Has to come before Disable, which clears the former wall's requests and would report its
  // spread as ended.
  wall->TakeOver(former);
  former->Disable();
  BuildingManager::Instance()->Tick(0);
  EXPECT_EQ(Shader("wall(Clone)/cityWall/stones"), "City/Site");
  EXPECT_NEAR(Value("wall(Clone)/cityWall/stones", "_Progress"), 0.5f, 0.05f);
  EXPECT_EQ(Value(gate + "/gate", "_Fresnel"), 1);
  EXPECT_TRUE(Find(gate + "/fx_common_construct_02")->active());
  EXPECT_EQ(Find(root)->children(), std::vector{effect});
  // The report has moved along with the spread, so giving the former wall back must not set it
  // off.
  EXPECT_EQ(ends, 0);
  // The former wall's tick counts: two more finish the spread, whereas one begun anew would stand
  // at 0.5 by now.
  wall->Tick(1);
  wall->Tick(1);
  EXPECT_EQ(ends, 1);
  wall->StopPlayWallEffect(sparks, "");
  EXPECT_FALSE(effect->active());
}

TEST_F(WallModelTest, AnEffectStaysAtItsPlaceToBePlayedAgain) {
  Ref<WallActor> wall = NewWall();
  wall->Start();
  Load();
  Ref<SceneObject> root = Find("wall(Clone)/cityWall_levelup");
  auto play = [&](const std::string& effect) {
    wall->PlayEffectAtWall(effect, engine::Vec3::one * 2, {0, 1, 0}, "");
  };
  const std::string sparks = "models/prefabs/sparks";
  // Asking twice before the effect has loaded must give one holder with one model in it, not two.
  play(sparks);
  play(sparks);
  Load();
  ASSERT_EQ(root->children().size(), 1);
  Ref<SceneObject> holder = root->children()[0];
  EXPECT_EQ(holder->name(), sparks);
  ASSERT_EQ(holder->children().size(), 1);
  EXPECT_EQ(holder->children()[0]->transform()->localScale(), engine::Vec3::one * 2);
  // Stopping hides the holder but keeps it, so the next play shows it at once without loading.
  wall->StopPlayWallEffect(sparks, "");
  EXPECT_FALSE(holder->active());
  play(sparks);
  EXPECT_TRUE(holder->active());

  engine.expectError("Failed to load asset object : models/prefabs/missing");
  // Neither an effect that fails to load nor a place that the model lacks may leave a holder
  // behind, so the count stays at 1.
  play("models/prefabs/missing");
  Load();
  wall->PlayEffectAtWall(sparks, {}, {}, "nowhere");
  EXPECT_EQ(root->children().size(), 1);
  // The place is looked up by name inside the model, and the effect is hung beneath the part found
  // there.
  wall->PlayEffectAtWall(sparks, {}, {}, "gate");
  EXPECT_EQ(Find("wall(Clone)/cityWall/pd1011_building/gate")->children().size(), 1);
  wall->Disable();
  // The step lets the removal of the effects take hold before the children are looked at.
  engine.step();
  EXPECT_TRUE(root->children().empty());
}

}  // namespace
}  // namespace client
