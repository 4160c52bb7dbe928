/*
 * Checks, frame by frame, when a city's ground and road tiles are drawn into a picture and when
 * the tiles' own models stand in for it. The fixture puts a walled city into the scene and leaves
 * a first bake due. A test then changes something, calls Baked() to run one frame, and compares
 * the draw steps which that frame recorded. The renderer and its configuration are reached through
 * statics and so are shared by the tests.
 */
#include "client/city/ground/bake_city_road_render.h"
#include "client/city/layout/city_building_builder.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/pipeline/rendering.h"
#include "tests/city/wall_fixture.h"

namespace client {
namespace {

using engine::Renderer;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;
using Lines = std::vector<std::string>;

Vorn::Rendering::KMixDirectionShadowParams& Shadows() {
  return *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
}

// A city with three road tiles, the last of them hidden, whose land shows its colours.
class CityBakeTest : public WallModelTest {
 protected:
  // The links go both ways: the city gets the wall, through which its land is found, and the wall
  // gets the city as its baker. A bake is due when this body ends, so a test that wants a quiet
  // start has to let a frame pass first.
  CityBakeTest() {
    Ref<WallActor> wall = NewWall();
    wall->Start();
    Load();
    city->_inCity = true;
    city->cityWall(wall);
    wall->cityBaker = city;
    city->SetCityWallActive(true);
    city->SetLandVisible(true, true);
    auto mesh = New<engine::Mesh>();
    mesh->setName("tile");
    auto material = New<engine::Material>(New<engine::Shader>());
    material->setName("Road");
    // The tiles share one mesh and one material, so one call can draw them together. Their vectors
    // differ in the third component: 0, 0.25 and 0.5.
    for (int i = 0; i < 3; ++i) {
      auto road = engine::createObject("road")->add<engine::MeshRenderer>();
      road->mesh = mesh;
      road->setSharedMaterial(material);
      city->AddRoad(road, {0.25f, 0.25f, 0.25f * static_cast<float>(i), 0});
      roads.push_back(road);
    }
    // With one of the three hidden, a full bake draws two tiles and hands over two vectors.
    roads.back()->object()->setActive(false);
    // The world's shadow has been drawn.
    engine::Rendering::onBeginCamera().add(
        {castle, [](const Ref<engine::DrawContext>& context, const Ref<engine::Camera>&) {
           Shadows().Execute(context, none);
         }});
  }
  // Tests switch baking off, add shadows or choose a size of 512. The setting is static and would
  // carry over into the next test.
  ~CityBakeTest() override { BakeCityRoadRender::ChangeConfig(true, false, 1024); }

  // The draws with which the next frame bakes, without the steps that are always the same.
  Lines Baked(const std::string& buffer = "_BakeCityRoad") {
    // Running the frame is part of the question: two calls in a row describe two frames, and a
    // call whose result is dropped lets pending work finish.
    engine.step(0.02);
    Lines steps;
    for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
      for (const std::string& step : pass.steps) {
        // A step recorded as "_BakeCityRoad: _BAKELAND off" is returned as "_BAKELAND off".
        if (step.starts_with(buffer + ": ")) steps.push_back(step.substr(buffer.size() + 2));
      }
    }
    return steps;
  }
  // The first tile's layer serves as a sample for the others.
  bool AreModels() const { return roads.front()->object()->layer() == 0; }
  // A global keyword keeps its value between frames, so this tells the present state even if the
  // last frame recorded no step.
  static bool IsOn(const char* keyword) { return engine::shaderGlobals().keyword(keyword); }

  // Members are initialised after the base fixture and before the constructor's body, so castle
  // exists here and the body can already use the city.
  Ref<CityBuildingBuilder> city =
      New<CityBuildingBuilder>(12, 101, engine::createObject("city", castle)->transform(), true);
  Ref<BakeCityRoadRender> bake = BakeCityRoadRender::Instance();
  std::vector<Ref<Renderer>> roads;
};

// The eight steps listed here are a full bake, which other tests recognise by SizeIs(8).
TEST_F(CityBakeTest, RequestsOfOneFrameMakeOneBake) {
  city->BakeRoad();
  city->BakeRoad();
  const std::string color = R"({"r":1,"g":1,"b":1,"a":1})";
  EXPECT_THAT(Baked(),
              ElementsAre("target _InsideLandBakeTexture", "clear depth and colour to " + color,
                          "view and projection", "_MAIN_LIGHT_SHADOWS off", "_BAKELAND on",
                          "_BAKESHADOW off", "draw p1010_insideland(Clone) with ground, pass 1",
                          "draw tile x 2 with Road, pass 0, _RoadUVOffset = 2 vectors"));
  EXPECT_FALSE(AreModels());
  EXPECT_THAT(Baked(), IsEmpty());
  EXPECT_TRUE(IsOn("_BAKELAND"));

  // The whole ground fills the picture, which is turned by an eighth.
  constexpr float corner = 1.88595f * 1.41421356f;
  Vec3 land = city->cityWall()->landMeshRenderer()->transform()->position();
  Vec3 place = transformPoint(bake->frustum * bake->view, land + Vec3{0, 0, corner});
  EXPECT_NEAR(place.x, -1, 1e-4f);
  EXPECT_NEAR(place.y, -1, 1e-4f);
}

TEST_F(CityBakeTest, WithoutRoadsTheLandIsBakedAlone) {
  // This walks the fixture's own list, so taking tiles out of the city doesn't disturb the loop.
  for (const Ref<Renderer>& road : roads) city->RemoveRoad(road);
  EXPECT_EQ(Baked().back(), "draw p1010_insideland(Clone) with ground, pass 1");
}

TEST_F(CityBakeTest, RoadsMayChangeInAnyWay) {
  // A tile that is already listed keeps its place and gets the new vector, so there are still
  // three entries.
  city->AddRoad(roads[0], {1, 2, 3, 4});
  EXPECT_EQ(city->roads->size(), 3);
  EXPECT_EQ((*city->uvs)[0], (engine::Vec4{1, 2, 3, 4}));
  city->uvs->clear();  // the rules may clear this list
  // The destroyed renderer was never removed from the city, so the later calls and the bake meet
  // it in the list.
  engine::destroyNow(roads[0]->object());
  // Turns baking off, as a low quality level does.
  BakeCityRoadRender::ChangeConfig(false, false, 0);
  city->AddRoad(none, {});
  city->RemoveRoad(roads[2]);
  city->RemoveRoad(roads[1]);
  city->AddRoad(roads[1], {});
  EXPECT_EQ(city->roads->size(), 2);
  BakeCityRoadRender::ChangeConfig(true, false, 1024);
  // Of the two entries one can be drawn: roads[0] is destroyed and roads[2] was removed, which
  // leaves roads[1] with its one vector.
  EXPECT_EQ(Baked().back(), "draw tile x 1 with Road, pass 0, _RoadUVOffset = 1 vectors");
}

// Whenever the picture doesn't show, the models do.
TEST_F(CityBakeTest, ModelsStandInForThePicture) {
  // One of the cases takes the wall from the city, and this reference is what gives it back.
  Ref<WallActor> wall = city->cityWall();
  struct Case {
    const char* name;
    std::function<void()> begin, end;
  };
  // The cases run in turn on the same city. Each end must undo its begin and leave a bake due,
  // because the next round starts by expecting a full one.
  for (const Case& one : std::initializer_list<Case>{
           {"pause",
            [&] {
              // A reason counts once however often it is added: one removal at the end lifts it.
              // Removing the camera's reason must not resume baking while this one holds.
              bake->AddPauseBakeKey(PauseBakeKey::EnvChange);
              bake->AddPauseBakeKey(PauseBakeKey::EnvChange);
              bake->AddPauseBakeKey(PauseBakeKey::CameraShake);
              bake->RemovePauseBakeKey(PauseBakeKey::CameraShake);
            },
            [&] { bake->RemovePauseBakeKey(PauseBakeKey::EnvChange); }},
           {"closed land view", [&] { city->SetLandVisible(false, true); },
            [&] { city->SetLandVisible(true, true); }},
           {"wall that is gone", [&] { city->cityWall(none); }, [&] { city->cityWall(wall); }},
           {"city that is only coming into view", [&] { castle->setActive(false); },
            [&] {
              // The bake is asked for while the castle is inactive, and a frame passes before the
              // castle shows.
              city->BakeRoad();
              Baked();
              castle->setActive(true);
            }},
           {"city that is hidden for a moment", [&] { castle->setActive(false); },
            [&] { castle->setActive(true); }},
           {"quality level", [] { BakeCityRoadRender::ChangeConfig(false, false, 0); },
            [] { BakeCityRoadRender::ChangeConfig(true, false, 512); }}}) {
    SCOPED_TRACE(one.name);
    EXPECT_THAT(Baked(), testing::SizeIs(8));
    Ref<engine::RenderTexture> picture = bake->renderTarget;
    one.begin();
    // Switching the keyword off takes a single step in one frame. The frame after it has nothing
    // more to do.
    EXPECT_THAT(Baked(), ElementsAre("_BAKELAND off"));
    EXPECT_TRUE(AreModels());
    EXPECT_THAT(Baked(), IsEmpty());
    EXPECT_FALSE(IsOn("_BAKELAND"));
    one.end();
    // The picture is compared by identity, so an interruption must not replace the render target.
    EXPECT_EQ(bake->renderTarget, picture);
  }
  bake->RemovePauseBakeKey(PauseBakeKey::EnvChange);  // baking isn't paused for this reason
  // Uses up the bake that the last case left due. Had the needless removal asked for another, the
  // next frame would show it.
  Baked();
  EXPECT_THAT(Baked(), IsEmpty());
}

TEST_F(CityBakeTest, AnotherCityTakesThePicture) {
  Baked();
  auto other = New<CityBuildingBuilder>(13, 101, engine::createObject("other")->transform(), false);
  // With its land open the other city takes over at once: the first city's models are back before
  // a frame has run.
  other->openChangeLand(true);
  bake->Bake(other);
  EXPECT_TRUE(AreModels());
  other->openChangeLand(false);
  // Once its land is closed the other city has nothing to show, so the next frame just switches
  // the keyword off.
  bake->Bake(other);
  EXPECT_THAT(Baked(), ElementsAre("_BAKELAND off"));
}

TEST_F(CityBakeTest, OnlyCamerasOfTheWorldBake) {
  // The bake due from the fixture must survive a frame that another camera draws, and happen when
  // the first camera is back.
  camera->setEnabled(false);
  engine::createObject("another")->add<engine::Camera>();
  EXPECT_THAT(Baked(), IsEmpty());
  camera->setEnabled(true);
  EXPECT_THAT(Baked(), testing::SizeIs(8));
}

TEST_F(CityBakeTest, ShadowsAreBakedWhileABuildingMovesAndOnceAfterwards) {
  auto draws = [this] {
    // Pass 3 of the ground occurs once in a shadow bake, so the count is the number of shadow
    // bakes in the frame.
    return std::ranges::count_if(Baked("_BakeCityShadow"), [](auto& step) {
      return step == "draw p1010_insideland(Clone) with ground, pass 3";
    });
  };
  // Lets the first frame pass, with the road bake that was due.
  draws();
  EXPECT_EQ(draws(), 0);  // nothing is baked at this quality level
  BakeCityRoadRender::ChangeConfig(true, true, 1024);
  EXPECT_EQ(draws(), 1);
  EXPECT_EQ(draws(), 0);
  EXPECT_TRUE(IsOn("_BAKESHADOW"));
  constexpr int house = 5, cell = 1500;
  city->SpawnBuilding(house, 0, 0, {1, 1}, cell, 10, false, true, false);
  // From here until the drag ends the shadows must be baked anew in each frame. The calls on
  // behalf of another city inside the loop must not stop that.
  city->OnBuildingDraging(house, cell, {});
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(draws(), 1);
    city->OnBuildingLoadFinish(false);   // a building of another city has loaded
    bake->LandRenderer = roads.front();  // and that city has told of its ground
  }
  // One more bake catches the shadow at the building's final place, and then it rests.
  city->OnBuildingEndDrag(house);
  EXPECT_EQ(draws(), 1);
  EXPECT_EQ(draws(), 0);
  Shadows().updateBaseMap = true;
  EXPECT_EQ(draws(), 1);
  Shadows().ConfigDynamicPass = true;  // moving casters have a map of their own
  EXPECT_EQ(draws(), 0);
  EXPECT_FALSE(IsOn("_BAKESHADOW"));
}

TEST_F(CityBakeTest, AMovedCityIsBakedAnewAlsoWhileItsShadowsAre) {
  BakeCityRoadRender::ChangeConfig(true, true, 1024);
  // Keeps the shadow bake going, which must not hide from the city that it has moved.
  bake->UpdateShadow(true);
  for (int i = 0; i < 2; ++i) {
    castle->transform()->setPosition({static_cast<float>(i + 1), 0, 0});
    Baked();  // the shadows know the new place already
    // The city notices its new place in Tick. The second Tick finds it unmoved and must not ask
    // for another bake.
    city->Tick(1);
    EXPECT_THAT(Baked(), testing::SizeIs(8));
    city->Tick(1);
    EXPECT_THAT(Baked(), IsEmpty());
  }
}

// The player leaves his city for a while.
TEST_F(CityBakeTest, AHiddenWallHearsAllThatTheRulesAskOfIt) {
  const std::string sparks = "models/prefabs/sparks";
  auto stones = engine::findObject("castle/City_wall/wall(Clone)/cityWall/stones")->get<Renderer>();
  auto progress = [&] {
    engine::ShaderValues values;
    stones->getBlock(values);
    return values.get<float>("_Progress");
  };
  auto sparkles = [] {
    // Counts the effect as playing just when its object exists and nothing above it is hidden.
    auto place = engine::findObject("castle/City_wall/wall(Clone)/cityWall_levelup");
    return !place->children().empty() && place->children()[0]->activeInHierarchy();
  };
  int spread = 0;
  // The orders below reach a wall that is inactive. They must be kept and show their result once
  // it is active again.
  city->SetCityWallActive(false);
  city->BeginBuildingUpDate(500, "City/PBR", "City/Site", 3, 4, true);
  city->PlayBuildingEffectsInRD({500}, sparks, Vec3::one, {});
  city->SpreadWallLand("models/prefabs/spread", 2, [&] { ++spread; });
  Load();
  engine.advanceReal(3);
  // The callback must come while the wall is still hidden, and once, though the city ticks three
  // times.
  for (int i = 0; i < 3; ++i) city->Tick(1);
  EXPECT_EQ(spread, 1);
  city->SetCityWallActive(true);
  EXPECT_EQ(stones->sharedMaterial()->shader()->name(), "City/Site");
  EXPECT_EQ(progress(), 1);
  EXPECT_TRUE(sparkles());

  // The same the other way round: work and effects that end behind the player's back must not be
  // there on his return.
  city->SetCityWallActive(false);
  city->ResetBuildingUpdate(500);
  city->StopBuildingEffects({500}, sparks);
  city->SetCityWallActive(true);
  EXPECT_EQ(stones->sharedMaterial()->shader()->name(), "City/PBR");
  EXPECT_FALSE(sparkles());
}

TEST_F(CityBakeTest, LandThatOpensWhileNothingIsBakedIsBakedLater) {
  city->SetLandVisible(false, true);
  BakeCityRoadRender::ChangeConfig(false, false, 1024);
  // The land opens while baking is off. Switching baking on must be enough to make up for it,
  // without a new request.
  city->SetLandVisible(true, true);
  Baked();
  EXPECT_TRUE(AreModels());
  BakeCityRoadRender::ChangeConfig(true, false, 1024);
  EXPECT_THAT(Baked(), testing::SizeIs(8));
  EXPECT_FALSE(AreModels());
}

TEST_F(CityBakeTest, ItWaitsForTheCamerasVisitAndForTheMask) {
  Baked();
  auto other = New<CityBuildingBuilder>(13, 101, engine::createObject("other")->transform(), true);
  // This city has no wall. Its requests come to nothing both before and after it is entered.
  other->BakeRoad();
  other->_inCity = true;
  other->BakeRoad();
  EXPECT_THAT(Baked(), IsEmpty());
  city->_inCity = false;
  city->BakeRoad();
  EXPECT_THAT(Baked(), IsEmpty());
  // The first notice comes while the city isn't entered, the second after. No frame runs between
  // them, so one full bake answers.
  city->NotifyCastleVisible(true);
  city->_inCity = true;
  city->NotifyCastleVisible(true);
  EXPECT_THAT(Baked(), testing::SizeIs(8));
}

}  // namespace
}  // namespace client
