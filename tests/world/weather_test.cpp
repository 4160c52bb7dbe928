/*
 * Checks rain, clouds, weather by quality and the drawing of water rings against short Lua rules
 * with round numbers. The fixture gives the camera a picture whose contrast can be read, and its
 * helpers step time, start rain and list what is active below a root object. Rain is read back as
 * three numbers from shaders and contrast, so fades can be followed step by step. Time passes
 * either through engine steps or through a manager's own Tick, and models need a few steps to load
 * before they can be counted.
 */
#include <set>

#include "client/assets/res_manager.h"
#include "client/render/quality/game_quality.h"
#include "client/render/quality/post_process_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/environment/big_world_environment_manager.h"
#include "client/world/environment/cloud_manager.h"
#include "client/world/environment/kwater_ring_render_feature.h"
#include "client/world/environment/rain_manager.h"
#include "client/world/environment/weather_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "engine/motion/emitter.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

// Rules whose rain comes in 2 seconds, and whose clouds pass from band 3 on, each for 4 seconds.
class WeatherTest : public CameraTest {
 protected:
  // The models are handed to the base fixture, so they are written before the managers are used.
  // The rules are loaded before any Init that would ask for them.
  WeatherTest()
      : CameraTest({{models + "gfx_common_rain.asset", R"({"class": "Template"})"},
                    {models + "gfx_common_rain_screen.asset", R"({"class": "Template"})"},
                    {models + "cloud.asset",
                     R"({"class": "Template", "components": [{"class": "MeshRenderer"}]})"}}) {
    LuaManager::Instance()->LoadString(R"(
      function GlobalConfig.GetWeatherParams() return { 0, 0, 0, -10, 40, 1, 1, 1, 10, 0, 2 } end
      function GlobalConfig.GetCloudParam()
        return { CloudLod = 3, MaxCloudCount = 4.5, SpwanDelta = 5, CloudMinDistance = 20,
                 CloudMaxDistance = 20, ChangeDelay = 4, ScaleFrom = 1, ScaleTo = 3, CloudTilling = 0.5,
                 AlphaUPPoint = 0.5, AlphaDownPoint = 0.75, ScaleChangePoint = 0.5 }
      end
      Config.GetCloudPath = "models/prefabs/cloud"
    )");
    auto profile = New<engine::VolumeProfile>();
    profile->settings = {picture};
    camera->object()->add<engine::Volume>()->profile = profile;
    PostProcessManager::Instance()->Init(camera);
    engine.finishAll = true;
  }

  // Static because the constructor uses it in the arguments for the base class, when ordinary
  // members don't exist yet.
  static inline const std::string models = "Works/Resources/models/prefabs/";

  // Half a second is a quarter of the two seconds in which rain comes or goes, so one step moves
  // the fade by 0.25.
  void Step(float seconds = 0.5f) { engine.step(seconds); }
  // Gives loads five frames while just 0.05 seconds pass, which moves the fade of the rain by
  // 0.025 at most.
  void Load() {
    for (int i = 0; i < 5; ++i) Step(0.01f);
  }
  // Rain in 0..1, as the shaders and the contrast tell, and whether they show it at all.
  std::vector<float> Rain() const {
    // A contrast of 10 reads as 0 and one of -10 as 1. At a quarter of the rain the contrast is 5,
    // and (10 - 5) / 20 gives 0.25, the same as the shaders' own value.
    const engine::ShaderState& shaders = engine::shaderGlobals();
    return {shaders.get<float>("_Rainy"), (10 - picture->contrast.value) / 20,
            static_cast<float>(shaders.keyword("_RAINY"))};
  }
  // Inactive children are left out, as hidden squares and clouds stay below their root for later
  // use. If the root doesn't exist the list is empty, so a test that cares about the root itself
  // has to look for it by name.
  static std::vector<Ref<engine::SceneObject>> Shown(const std::string& root) {
    std::vector<Ref<engine::SceneObject>> shown;
    Ref<engine::SceneObject> object = engine::findObject(root);
    for (int i = 0; object && i < object->transform()->childCount(); ++i) {
      Ref<engine::SceneObject> child = object->transform()->child(i)->object();
      if (child->active()) shown.push_back(child);
    }
    return shown;
  }
  // Tells the band as an event, without moving the camera, so a test can change the band and the
  // height apart from each other.
  static void Band(int id) {
    auto message = New<LodIdChange>();
    message->lodId = id;
    EventManager::Instance()->PostMessage(EEventType::LodChange, message);
  }
  // Leaves the rain just begun: the keyword is on and the strength still 0. Some tests call it
  // again in a loop, so it must also work on managers that have been set up before.
  void StartRain() {
    Step();
    RainManager::Instance()->Init();
    weather->Init();
    weather->Show(true);
    weather->Run();
    weather->ChangeWeather(1);
  }

  Ref<engine::ColorAdjustments> picture = New<engine::ColorAdjustments>();
  Ref<WeatherManager> weather = WeatherManager::Instance();
};

TEST_F(WeatherTest, RainComesAndGoesSlowly) {
  StartRain();
  EXPECT_THAT(Rain(), ElementsAre(0, 0, 1));
  Step();
  EXPECT_THAT(Rain(), ElementsAre(0.25f, 0.25f, 1));
  // Five more steps would lead to 0.25 + 1.25 = 1.5, so this also shows that the strength stops at
  // 1.
  for (int i = 0; i < 5; ++i) Step();
  EXPECT_THAT(Rain(), ElementsAre(1, 1, 1));
  EXPECT_EQ(picture->filter.value, engine::Color::black);
  weather->ChangeWeather(1);  // the same weather is told again
  EXPECT_THAT(Rain(), ElementsAre(1, 1, 1));
  weather->ChangeWeather(0);
  // The keyword goes off at once, while strength and contrast begin to fade from 1.
  EXPECT_THAT(Rain(), ElementsAre(1, 1, 0));
  Step();
  EXPECT_THAT(Rain(), ElementsAre(0.75f, 0.75f, 0));
  weather->ChangeWeather(1);  // the rain comes back while it fades
  // The fade turns round at 0.75. Starting again from 0 would make the picture jump.
  EXPECT_THAT(Rain(), ElementsAre(0.75f, 0.75f, 1));
  // With true, Resume drops the rain at once and without a fade. Telling fine weather afterwards
  // must not start a fade from full rain either.
  weather->Resume(true);
  EXPECT_THAT(Rain(), ElementsAre(0, 0, 0));
  weather->ChangeWeather(0);
  EXPECT_THAT(Rain(), ElementsAre(0, 0, 0));
  Step();
  EXPECT_THAT(Rain(), ElementsAre(0, 0, 0));
}

TEST_F(WeatherTest, RainEndsWithAnyOtherWeather) {
  engine.expectError("There is no weather");
  // Rain has to fade for the other values too, even for those that are no real weather. Five steps
  // last 2.5 seconds, longer than the two that a fade takes.
  for (WeatherEnum other : {WeatherEnum::Fine, WeatherEnum::None, WeatherEnum::Max}) {
    StartRain();
    for (int i = 0; i < 5; ++i) Step();
    weather->ChangeWeather(static_cast<int>(other));
    for (int i = 0; i < 5; ++i) Step();
    EXPECT_THAT(Rain(), ElementsAre(0, 0, 0)) << engine::enumName(other);
  }
}

TEST_F(WeatherTest, APauseLooksFineAndEndsInFullRain) {
  StartRain();
  Ref<engine::Transform> drops = camera->transform()->find("gfx_common_rain_screen(Clone)");
  ASSERT_TRUE(drops);
  EXPECT_TRUE(drops->object()->active());
  Step();
  // The rain has reached 0.25 by now. The pause takes it to 0, and Resume then shows full rain at
  // once instead of going on from that quarter.
  weather->Pause(0);
  Step();
  EXPECT_THAT(Rain(), ElementsAre(0, 0, 0));
  weather->Resume();  // ends while the fade is under way
  EXPECT_THAT(Rain(), ElementsAre(1, 1, 1));
  Step();
  EXPECT_THAT(Rain(), ElementsAre(1, 1, 1));
  EXPECT_TRUE(drops->object()->active());
}

// Rain is seen wholly or not at all. While the player is away, or has chosen a quality without
// weather, the game only remembers it.
TEST_F(WeatherTest, RainBeginsAndEndsWithWhatItIsSeenIn) {
  StartRain();
  for (int i = 0; i < 5; ++i) Step();
  const std::map<std::string, std::function<void(bool)>> reasons{
      {"the world", [&](bool yes) { weather->Show(yes); }},
      {"the weather", [&](bool yes) { yes ? weather->Run() : weather->Stop(); }}};
  Ref<engine::Transform> drops = camera->transform()->find("gfx_common_rain_screen(Clone)");
  for (const auto& [name, set] : reasons) {
    set(false);
    // Told while nothing is shown, so the last of the two has to be remembered without any effect
    // on the picture. The Tick after them must not lay out squares of rain either.
    weather->ChangeWeather(0);
    weather->ChangeWeather(1);
    weather->Tick(0.1f);
    EXPECT_THAT(Rain(), ElementsAre(0, 0, 0)) << name;
    EXPECT_FALSE(drops->object()->active()) << name;
    EXPECT_THAT(Shown("RainRoot"), testing::IsEmpty()) << name;
    set(true);
    // Goes on past the two seconds of the fade, so the check holds whether the rain comes back at
    // once or slowly. The next reason starts from this restored state.
    for (int i = 0; i < 5; ++i) Step();
    weather->Tick(0.1f);
    EXPECT_THAT(Rain(), ElementsAre(1, 1, 1)) << name;
    EXPECT_TRUE(drops->object()->active()) << name;
    EXPECT_THAT(Shown("RainRoot"), testing::Not(testing::IsEmpty())) << name;
  }
}

// Run, ChangeWeather and Resume all come before Init here. They must leave the shaders alone, yet
// be remembered, so that Init by itself brings the rain.
TEST_F(WeatherTest, WeatherWaitsForItsWorld) {
  weather->Run();
  weather->ChangeWeather(1);
  weather->Resume();
  EXPECT_FALSE(Rain()[2]);
  weather->Init();
  EXPECT_TRUE(Rain()[2]);
}

TEST_F(WeatherTest, ShortAnswersOfTheRulesLeaveTheUsualLook) {
  LuaManager::Instance()->LoadString(
      "GlobalConfig.GetWeatherParams = function() return { 1, 2 } end");
  engine.expectError("GetWeatherParams must answer 11 numbers");
  RainManager::Instance()->Init();
  // Two numbers where eleven are due. None of them may be taken over, so contrast and saturation
  // keep the values that the manager has by itself.
  EXPECT_EQ(RainManager::Instance()->FineContrastAndSaturation, (Vec2{20, 5}));
}

TEST_F(WeatherTest, RulesThatFailCostNobodyElseHisTurn) {
  // The parameters fail during Init and the drops while rain is set. Each error must be caught
  // where it arises, so that the keyword still goes on and the fog, which has its turn in the same
  // world, still tells its colours once.
  LuaManager::Instance()->LoadString(R"(
    QualityConfig = { SetHighLevel = function() end }
    GlobalConfig.GetWeatherParams = function() error("no answer") end
    Client.Replace(Client.PostProcessManager, "SetRainIndensity", function() error("no drops") end)
  )");
  engine.expectError("no answer");
  engine.expectError("no drops");
  // The world shows weather at high quality alone, so without this switch the failing drops would
  // not be reached.
  GameQuality::Instance()->SwitchLevel(QualityLevel::High);
  Ref<BigWorldEnvironmentManager> world = BigWorldEnvironmentManager::Instance();
  world->Init();
  weather->Run();
  weather->ChangeWeather(1);
  EXPECT_TRUE(Rain()[2]);
  int told = 0;  // how often the fog has told of its colours
  BigworldFogManager::Instance()->SetColorBufferDirty([&] { ++told; }, false, true);
  world->Tick(0.1f);
  world->LateUpdate(0.1f);
  EXPECT_EQ(told, 1);
  world->Destroy();
}

// Where the land seems to have no end, no rain is laid out to its end.
TEST_F(WeatherTest, RainKeepsToWhatTheCameraSees) {
  for (float below : {0.2f, 2.0f}) {  // degrees between the horizon and the view's upper edge
    // Tilts the camera so that the upper edge of its view lies this far under the horizon. At 0.2
    // degrees that edge meets the ground about 286 times the camera's height away, at 2 degrees
    // about 29 times.
    camera->transform()->setRotation(engine::fromEuler(camera->fieldOfView / 2 + below, 0, 0));
    StartRain();
    Load();
    camera->farPlane = 5000;
    weather->Tick(0.1f);
    // Both tilts must end with the same four squares, so their number doesn't grow with the length
    // of the view.
    EXPECT_EQ(Shown("RainRoot").size(), 4u);
  }
}

TEST_F(WeatherTest, DropsThatComeLateFallOnlyInTheRain) {
  StartRain();
  // This Tick asks for the squares, so their model is still loading when the weather turns fine.
  // What arrives then must stay hidden, but serve when it rains again.
  weather->Tick(0.1f);
  weather->ChangeWeather(0);  // the weather changes before the model of the rain has come
  Load();
  EXPECT_TRUE(Shown("RainRoot").empty());
  weather->ChangeWeather(1);
  weather->Tick(0.1f);
  EXPECT_FALSE(Shown("RainRoot").empty());
}

// The camera looks straight down on 60 units in the one direction and a few more in the other.
TEST_F(WeatherTest, SquaresOfRainCoverTheView) {
  camera->transform()->setRotation(engine::fromEuler(90, 0, 0));
  camera->transform()->setPosition({500, 40, 500});
  camera->orthographic = true;
  camera->orthographicSize = 30;
  // Squares are 15 units wide, and two more are needed for those cut by the edges. At a ratio of
  // 16 to 9, for instance, the view is 106.7 wide: 106.7 / 15 gives 7, plus 2 makes 9 columns. The
  // 60 units the other way make 4 + 2 rows.
  int columns = static_cast<int>(60 * camera->ratio() / 15) + 2;
  StartRain();
  Load();
  weather->Tick(0.1f);
  auto shown = Shown("RainRoot");
  ASSERT_EQ(std::ssize(shown), columns * (4 + 2));
  // A place is covered if the centre of an active square lies within 7.5 units of it both ways,
  // half a square's width, and exactly at height 3.
  auto covers = [&](Vec2 place) {
    return std::ranges::any_of(Shown("RainRoot"), [&](const auto& square) {
      Vec3 way = square->transform()->position() - Vec3{place.x, 3, place.y};
      return std::abs(way.x) <= 7.5f && way.y == 0 && std::abs(way.z) <= 7.5f;
    });
  };
  float half = 30 * camera->ratio();
  for (float x : {500 - half, 500.f, 500 + half}) {
    for (float z : {470.f, 500.f, 530.f}) EXPECT_TRUE(covers({x, z})) << x << " " << z;
  }

  // The squares of rain follow the view, and it rains on where there was rain before.
  for (float x = 500; x <= 522; x += 2) {
    camera->transform()->setPosition({x, 40, 500});
    weather->Tick(0.1f);
    for (float z : {470.f, 530.f}) EXPECT_TRUE(covers({x - half, z}) && covers({x + half, z})) << x;
  }
  // This place lies 29.5 units behind the view's present edge. Squares that are left behind must
  // be taken along or hidden.
  EXPECT_FALSE(covers({500 - half - 7.5f, 470}));
  for (const auto& square : shown) {
    float x = square->transform()->position().x;
    // A square of the first layout may be hidden only if it lies outside the strip seen from both
    // ends of the way, from 522 - half to 500 + half. Within that strip the rain must not break
    // off.
    EXPECT_TRUE(square->active() || x < 522 - half || x > 500 + half);
  }
  weather->ChangeWeather(1);  // the weather is told twice
  weather->ChangeWeather(0);
  // Rain told twice must still end with a single change to fine weather.
  EXPECT_TRUE(Shown("RainRoot").empty());
  RainManager::Instance()->Destroy();
  // The root goes with the end of a frame and not within Destroy, so one step has to pass before
  // it is looked for.
  Step();
  EXPECT_FALSE(engine::findObject("RainRoot"));
}

// Where the camera jumps to, it has rained all the time, and drops fall already. Only where rain
// begins do they appear slowly.
TEST_F(WeatherTest, ItRainsWhereverTheCameraComesTo) {
  // At ten drops a second that live two seconds each, a square in steady rain holds 20. This
  // replaces the plain model of the fixture and has to be written before the rain loads it.
  Write(models + "gfx_common_rain.asset",
        R"({"class": "Template", "components": [{"class": "Emitter", "rate": 10, "lifetime": 2},
           {"class": "ParticleRenderer", "sharedMaterials": [null]}]})");
  camera->transform()->setRotation(engine::fromEuler(90, 0, 0));
  camera->transform()->setPosition({500, 40, 500});
  StartRain();
  Load();
  auto drops = [] {
    std::set<int> counts;
    for (const auto& square : Shown("RainRoot"))
      counts.insert(square->get<engine::Emitter>()->count());
    return counts;
  };
  weather->Tick(0.1f);
  // The set holds the different counts of all squares shown, so a single 0 means that none has
  // begun with drops.
  EXPECT_EQ(drops(), std::set{0});
  for (int i = 0; i < 10; ++i) Step();
  // After five seconds the rain is steady. The first jump is shorter than a square, the second
  // leaves the old view far behind. Squares laid out anew must come with drops already falling; 19
  // instead of 20 leaves room for one that has just ended.
  for (float x : {507, 800}) {
    camera->transform()->setPosition({x, 40, 500});
    weather->Tick(0.1f);
    // The set is sorted, so its first element is the emptiest square.
    EXPECT_GE(*drops().begin(), 19) << x;
  }
}

TEST_F(WeatherTest, CloudsPassWhileTheCameraIsHighUp) {
  Ref<CloudManager> clouds = CloudManager::Instance();
  clouds->Init();
  Band(2);
  EXPECT_FALSE(clouds->IsAvaible());
  Band(3);
  Load();
  auto shown = Shown("CloudRoot");
  ASSERT_EQ(shown.size(), 5u);  // one cloud for each number from 0 to 4
  Ref<engine::MeshRenderer> cloud = shown[0]->get<engine::MeshRenderer>();
  engine::ShaderValues values;
  cloud->getBlock(values);
  EXPECT_EQ(values.get<float>("_Alpha"), 0);

  // A change of height makes all clouds anew. The old ones end their pass, and wait for the next
  // time.
  auto climbTo = [&](float height) {
    camera->transform()->setPosition({500, height, 450});
    clouds->Tick(0);
    Load();
    return Shown("CloudRoot").size();
  };
  EXPECT_EQ(climbTo(54), 5u);
  // Now the height differs enough: five new clouds join the five old ones, which are still ending
  // their pass.
  EXPECT_EQ(climbTo(56), 10u);
  for (int i = 0; i < 60; ++i) clouds->Tick(0.1f);
  // Six seconds have gone by, longer than the four of a pass, so the five dismissed clouds have
  // ended. A further rise of 6 makes five more beside the current five: 10, not 15.
  EXPECT_EQ(climbTo(62), 10u);
  Band(2);
  clouds->Tick(0.3f);  // the clouds fade in this band
  EXPECT_EQ(Shown("CloudRoot").size(), 10u);
  // After 0.3 seconds in the lower band the clouds still show, after 0.6 they have gone. The step
  // that follows lets the engine remove their root.
  clouds->Tick(0.3f);
  Step();
  EXPECT_FALSE(engine::findObject("CloudRoot"));
}

TEST_F(WeatherTest, CloudsThatTheRulesStoppedGoWithTheHeight) {
  Ref<CloudManager> clouds = CloudManager::Instance();
  clouds->Init();
  Band(3);
  Load();
  // Stopping leaves the clouds where they are. They still have to go with the band, and here
  // without any Tick to fade them.
  clouds->Stop();
  Step();
  EXPECT_EQ(Shown("CloudRoot").size(), 5u);
  Band(2);
  Step();
  EXPECT_FALSE(engine::findObject("CloudRoot"));
}

TEST_F(WeatherTest, CloudsWithoutAModelComeAndGo) {
  // Counts how many clouds are ever made. As their model fails to load, none can end its pass in
  // the usual way, and each must still find its way back for reuse.
  LuaManager::Instance()->LoadString(R"(
    Config.GetCloudPath, made = "", 0
    Client.Replace(Client.Cloud, "new", function() made = made + 1 end)
  )");
  engine.expectError("Failed to load asset object");
  Ref<CloudManager> clouds = CloudManager::Instance();
  clouds->Init();
  Band(3);
  for (int i = 0; i < 20; ++i) {
    // The height swings between 60 and 70, so the clouds are renewed each round. Five new ones a
    // round would make 100 after 20 rounds; with reuse, two sets of five are enough.
    camera->transform()->setPosition({500, 60 + i % 2 * 10.f, 450});
    Load();
    for (int k = 0; k < 10; ++k) clouds->Tick(0.1f);
  }
  EXPECT_LE(Global<int>("made"), 10);
}

// The cloud is put straight ahead, where it is neither off the screen nor too far away.
TEST_F(WeatherTest, ACloudGrowsAndFadesInAndOut) {
  auto cloud = New<Cloud>();
  cloud->Start();
  cloud->ChangeDelay = 4;
  cloud->Scale = {1, 3};
  cloud->MoveSpeed = 0;
  cloud->CloudMinDistance = 20;
  cloud->AlphaDownPoint = 0.75f;
  // Play waits for the model, as the callback comes once the cloud has been generated. Until then
  // there is nothing to fade or scale.
  cloud->GenerateCloud([&] { cloud->Play(true, 0); });
  Load();
  Ref<engine::Transform> model = cloud->target();
  ASSERT_TRUE(model);
  bool gone = false;
  cloud->OnCloudDismiss = [&](Ref<Cloud>) { gone = true; };
  cloud->Dismiss();  // a cloud on its way out stays where it is put
  std::vector<float> alphas, sizes;
  cloud->SetPosition(camera->transform()->position() + camera->transform()->forward() * 40, false);
  // Each step is an eighth of the four seconds of a pass. The limit of five seconds ends the loop
  // if the cloud should not go, so the test fails instead of hanging.
  for (float passed = 0; !gone && passed < 5; passed += 0.5f) {
    cloud->Tick(0.5f);
    engine::ShaderValues values;
    model->object()->get<engine::MeshRenderer>()->getBlock(values);
    alphas.push_back(values.get<float>("_Alpha"));
    sizes.push_back(model->localScale().x);
  }
  EXPECT_TRUE(gone);
  // At twice the nearest distance a cloud shows a quarter of its alpha.
  EXPECT_NEAR(*std::ranges::max_element(alphas), 0.25f, 0.001);
  EXPECT_LT(alphas.back(), 0.2f);
  // The growth must be complete when the cloud goes: the last size is the upper end of its scale.
  EXPECT_EQ(sizes.back(), 3);
}

TEST_F(WeatherTest, ACloudThatIsTooFarAwayToBeSeenBeginsAnewElsewhere) {
  auto cloud = New<Cloud>();
  cloud->Start();
  // A pass of 100 seconds can't end during the one short Tick, so a dismissal here could only come
  // from the distance.
  cloud->ChangeDelay = 100;
  cloud->CloudMinDistance = 20;
  cloud->CloudMaxDistance = 30;
  cloud->GenerateCloud([&] { cloud->Play(true, 0); });
  Load();
  cloud->OnCloudDismiss = [](Ref<Cloud>) { ADD_FAILURE() << "it has left"; };
  engine::Vec3 from = camera->transform()->position();
  // At 90 units the cloud is three times as far away as its greatest distance. It must be put to a
  // new place nearer the camera, without telling its owner that it has left.
  cloud->SetPosition(from + camera->transform()->forward() * 90, false);
  cloud->Tick(0.1f);
  EXPECT_LT(engine::distance(cloud->target()->position(), from), 80);
}

TEST_F(WeatherTest, TheWorldHasWeatherOnlyAtHighQuality) {
  engine.finishAll = false;
  Ref<BigWorldEnvironmentManager> world = BigWorldEnvironmentManager::Instance();
  world->Init();
  weather->Run();
  weather->ChangeWeather(1);
  world->Tick(0.1f);
  EXPECT_FALSE(Rain()[2]);
  LuaManager::Instance()->LoadString("QualityConfig = { SetHighLevel = function() end }");
  GameQuality::Instance()->SwitchLevel(QualityLevel::High);
  // The rain was told while the quality was too low. It must be remembered and show with the next
  // Tick, without being told again.
  world->Tick(0.1f);
  EXPECT_TRUE(Rain()[2]);
  world->Destroy();
  EXPECT_FALSE(Rain()[2]);
}

TEST_F(WeatherTest, RingsAreDrawnIntoTheirOwnTexture) {
  auto feature = New<Vorn::Rendering::KWaterRingRenderFeature>();
  // The mask holds bit 4, that is 16. The ring on layer 5 would need 32, so one of the two rings
  // is to be drawn.
  feature->m_Settings.LayerMask = 1 << 4;
  auto asset = New<engine::PipelineAsset>();
  asset->features = {feature};
  engine::PipelineAsset::setGraphics(asset);
  auto ring = [&](int layer) {
    Ref<engine::SceneObject> object = engine::createObject("ring");
    auto renderer = object->add<engine::MeshRenderer>();
    renderer->setSharedMaterial(New<engine::Material>(New<engine::Shader>()));
    object->setLayer(layer);
    object->transform()->setPosition(camera->transform()->position() +
                                     camera->transform()->forward() * 20);
  };
  ring(4);
  ring(5);
  // Draws a whole new frame at each call and looks for the pass by name. If that pass did not run,
  // an empty one is returned, and its number of draws is 0.
  auto drawn = [&] {
    engine.step();
    for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
      if (pass.name == "Draw Watering") return pass;
    }
    return engine::DrawnPass();
  };
  // The feature belongs to the pipeline already, but the camera has not asked for it. Nothing is
  // drawn until the camera's own settings name it.
  EXPECT_EQ(drawn().draws, 0);
  auto settings = camera->object()->get<engine::CameraSettings>();
  // The camera may carry settings already, and a second component beside them would leave open
  // which one counts.
  if (!settings) settings = camera->object()->add<engine::CameraSettings>();
  settings->features = 8;
  EXPECT_EQ(drawn().draws, 1);
  EXPECT_THAT(drawn().targets, ElementsAre("_WaveRingMap"));
}

}  // namespace
}  // namespace client
