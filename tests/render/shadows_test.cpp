/*
 * Checks frame by frame which casters are drawn into the main light's shadow map, when that work
 * is skipped, and whether the map covers what the camera sees. A test changes something in the
 * scene, runs a frame and compares the recorded draws with short lists such as still and moving. A
 * frame made with tick() gives the camera manager and then the shadow manager their turn before
 * the engine draws, while frame() lets the engine draw alone. Some tests destroy objects between
 * frames, and one does so in the middle of a frame through a pass of its own.
 */
#include <gmock/gmock.h>

#include "client/core/lua_manager.h"
#include "client/render/features/enum_feature_mask.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/render/shadows/kdirection_shadow_feature_render.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/world_camera_helper.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client::Vorn::Rendering {
namespace {

using engine::Camera;
using engine::CameraSettings;
using engine::DrawnPass;
using engine::Light;
using engine::PipelineAsset;
using engine::Vec3;
using Lines = std::vector<std::string>;

// The world's camera 50 above the ground, with a house and an army in its view.
class ShadowTest : public ClientTest {
 protected:
  // The scene and the asset are built before the managers are told of them, so LoadCamera and Init
  // come last. Layer 2 on the house and layer 1 on the army match StaticShadowLayer and
  // DynamicShadowLayer, which decides which of them is drawn as still and which as moving.
  ShadowTest() {
    camera = engine::createObject("Main Camera", engine::createObject("camera"))->add<Camera>();
    camera->object()->add<CameraSettings>();
    camera->transform()->setPosition({500, 50, 450});
    // Looking down by 46 degrees from a height of 50, the middle of the view meets the ground 50 /
    // tan(46) = 48 ahead, near z 498, close to the casters at z 500.
    camera->transform()->setEulerAngles({46, 0, 0});
    proxy = engine::createObject("ShadowProxyCamera")->add<Camera>();
    proxy->orthographic = true;
    proxy->depth = -10;
    proxy->object()->add<CameraSettings>()->shadowProxy = true;
    light = addLight("MainLight");
    assistLight = addLight("ShadowAssistLight", light->object());
    light->transform()->setEulerAngles({50, -30, 0});
    house = addCaster("house", 2);
    army = addCaster("army", 1);
    feature->m_Settings.mix = true;
    feature->m_Settings.StaticShadowLayer = 2;
    feature->m_Settings.DynamicShadowLayer = 1;
    feature->m_Settings.CopyDepthShader = New<engine::Shader>();
    asset->features = {feature};
    PipelineAsset::setGraphics(asset);

    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->ClientFogWorldRealSize = {1000, 1000};
    map->MinCameraHeight = 10;
    map->MaxCameraHeight = 200;
    map->MinCameraFov = map->MaxCameraFov = 30;
    cameras->LoadCamera(CamEnum::BIGWORLD);
    shadows->Init(camera);
  }

  static Ref<Light> addLight(const std::string& name,
                             const Ref<engine::SceneObject>& parent = none) {
    Ref<Light> made = engine::createObject(name, parent)->add<Light>();
    made->kind = Light::Kind::Directional;
    made->shadows = Light::Shadows::Soft;
    return made;
  }
  static Ref<engine::Renderer> addCaster(const std::string& name, int layers) {
    auto made = engine::createObject(name)->add<engine::MeshRenderer>();
    made->mesh = New<engine::Mesh>();
    made->mesh->vertices = {{-1, 0, -1}, {1, 2, 1}};
    made->setSharedMaterial(New<engine::Material>(New<engine::Shader>()));
    made->renderingLayers = layers;
    made->transform()->setPosition({500, 0, 500});
    return made;
  }

  // The draws of the next frame into shadow maps.
  Lines frame() {
    engine.step(0.02);
    return drawn();
  }
  // Collects the draws of the last frame, whichever camera made them. Both names of passes are
  // accepted, so the same lists serve the mixed and the simple feature. "draw ShadowCaster: house"
  // is kept as "ShadowCaster: house". Steps without a draw are left out, so an empty list doesn't
  // prove that no pass ran.
  static Lines drawn() {
    Lines found;
    for (const DrawnPass& pass : engine::Rendering::passes()) {
      if (pass.name != "Render Mix Shadow" && pass.name != "Render Direction Shadowmap") continue;
      for (const std::string& step : pass.steps) {
        size_t draw = step.find("draw ");
        if (draw != std::string::npos) found.push_back(step.substr(draw + 5));
      }
    }
    return found;
  }
  // The draws of the next frame into shadow maps, after the modules had their turn.
  Lines tick() {
    // The shadow manager comes second, so that it meets the camera as this step has left it.
    cameras->Step(0.02f);
    shadows->LateUpdate(0.02f);
    return frame();
  }
  void settle() {
    for (int i = 0; i < 4; ++i) tick();
  }

  // Where the shadow map has a point, within 0 to 1.
  static Vec3 inMap(const Vec3& point) {
    auto matrices =
        engine::shaderGlobals().get<std::vector<engine::Mat4>>("_MainLightWorldToShadow");
    return engine::transformPoint(matrices.at(0), point);
  }

  KMixDirectionShadowParams& params = *KMixDirectionShadowFeatureRender::K_Params();
  Ref<KMixDirectionShadowFeatureRender> feature = New<KMixDirectionShadowFeatureRender>();
  Ref<PipelineAsset> asset = New<PipelineAsset>();
  Ref<Camera> camera, proxy;
  Ref<Light> light, assistLight;
  Ref<engine::Renderer> house, army;
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<ShadowMananger> shadows = ShadowMananger::Instance();
};

const Lines all{"ShadowCaster: house, army"}, nothing;
const Lines still{"ShadowCaster: house"};
// The copy of the kept map covers the whole target, so it has to come before the army, whose
// shadow it would otherwise wipe out.
const Lines moving{"the whole target with , pass 0", "ShadowCaster: army"};
Lines both() {
  Lines lines = still;
  lines.insert(lines.end(), moving.begin(), moving.end());
  return lines;
}

// A move of the camera costs two draws, one at once and one when it rests, while a turn of the
// light costs one. The empty frame after each shows that no redraw is left over.
TEST_F(ShadowTest, ItIsDrawnAgainOnlyWhenTheCameraOrTheSunHasMoved) {
  EXPECT_EQ(tick(), all);
  settle();
  EXPECT_EQ(tick(), nothing);
  camera->transform()->setPosition({503, 50, 450});
  EXPECT_EQ(tick(), all);
  EXPECT_EQ(tick(), all);  // the shadows are drawn once more when the camera rests
  EXPECT_EQ(tick(), nothing);
  light->transform()->setEulerAngles({50, 30, 0});
  EXPECT_EQ(tick(), all);
  EXPECT_EQ(tick(), nothing);
}

TEST_F(ShadowTest, MovingThingsAreDrawnInEveryFrameOverACopyOfTheStillOnes) {
  // This setting alone isn't enough: moving things get their own pass once focus mode is on as
  // well.
  params.ConfigDynamicPass = true;
  settle();
  EXPECT_EQ(tick(), nothing);  // nobody would see moving shadows from here
  shadows->SwitchFocusMode(true);
  EXPECT_EQ(tick(), both());
  settle();
  EXPECT_EQ(tick(), moving);
  camera->transform()->setPosition({503, 50, 450});
  EXPECT_EQ(tick(), both());
  settle();
  shadows->EnableShadowLowFrequency(true);
  // The change to few updates renews the map with both casters in it, and the pass for moving
  // things still runs in that same frame. Later frames draw neither.
  EXPECT_EQ(tick(), (Lines{all[0], moving[0], moving[1]}));
  settle();
  EXPECT_EQ(tick(), nothing);
}

TEST_F(ShadowTest, AnotherResolutionDrawsItAnew) {
  Ref<RenderPipeLineManager> pipeline = RenderPipeLineManager::Instance();
  pipeline->InitRenderPipelineAsset();
  settle();
  pipeline->SetShadowMapResolution(512);
  EXPECT_EQ(tick(), all);
  EXPECT_EQ(engine::shaderGlobals().get<Ref<engine::Texture>>("_MainLightShadowmapTexture")->width,
            512);
  pipeline->SetShadowMapResolution(512);
  EXPECT_EQ(tick(), nothing);
}

TEST_F(ShadowTest, NobodyReadsAnOldMapOnceShadowsAreOff) {
  settle();
  EXPECT_TRUE(engine::shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  // Hiding and showing the camera must not bring shadows back while the setting is off. The
  // keyword and the parameters have to be reset too, or shaders would go on using the map from
  // before.
  RenderPipeLineManager::Instance()->SetShadow(false);
  cameras->SetCameraVisible(false);
  cameras->SetCameraVisible(true);
  EXPECT_EQ(tick(), nothing);
  EXPECT_FALSE(engine::shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  EXPECT_EQ(engine::shaderGlobals().get<engine::Vec4>("_MainLightShadowParams"), engine::Vec4());
}

TEST_F(ShadowTest, WhatIsHiddenCastsNone) {
  engine::Layers::setName(7, "InVisableLayer");
  // The fixture ran Init before layer 7 had this name, so it runs again now that the layer can be
  // found.
  shadows->Init(camera);
  house->object()->setLayer(7);
  EXPECT_EQ(tick(), (Lines{"ShadowCaster: army"}));
  // A mask of -1 has all bits set, bit 7 too, yet the hidden layer has to stay out.
  shadows->SetCullingMask(-1);  // a picture of another place
  EXPECT_EQ(tick(), (Lines{"ShadowCaster: army"}));
}

TEST_F(ShadowTest, TheLastOneGoesWithWhatCastIt) {
  settle();
  for (const Ref<engine::Renderer>& caster : {house, army}) engine::destroyNow(caster->object());
  shadows->EnableShadowPass();
  tick();
  // An empty map gives no draw to compare, so the test looks for the pass itself. If it were
  // skipped for want of casters, the map would keep their last shadows.
  auto clears = [](const DrawnPass& pass) { return pass.name == "Render Mix Shadow"; };
  EXPECT_TRUE(std::ranges::any_of(engine::Rendering::passes(), clears));
}

TEST_F(ShadowTest, ThePipelineGetsItsOwnDistanceBack) {
  settle();
  // The fixture leaves the asset's distance alone, so it can be compared with that of a fresh
  // asset.
  EXPECT_NE(asset->shadowDistance, PipelineAsset().shadowDistance);
  shadows->End();
  EXPECT_EQ(asset->shadowDistance, PipelineAsset().shadowDistance);
}

// A battle's camera draws its own shadows, however near the ground the world's stood before.
TEST_F(ShadowTest, OnlyTheWorldsCameraHasTheFittedDistance) {
  const float own = PipelineAsset().shadowDistance;
  engine::createObject("editCityCamera")->add<Camera>();
  for (bool inBattle : {false, true, false}) {
    cameras->LoadCamera(inBattle ? CamEnum::PVEBATTLE : CamEnum::BIGWORLD);
    cameras->SetCameraVisible(true);
    settle();
    EXPECT_EQ(asset->shadowDistance == own, inBattle);
  }
}

TEST_F(ShadowTest, TheMapShowsAllThatTheCameraSees) {
  struct Mode {
    const char* name;
    std::function<void()> enter;
    std::vector<engine::Vec2> seen;  // points of the screen that show ground
  };
  const std::vector<engine::Vec2> corners{{0, 0}, {0, 1}, {1, 0}, {1, 1}};
  const std::vector<Mode> modes{
      {"every frame", [] {}, corners},
      {"few updates", [this] { shadows->EnableShadowLowFrequency(true); }, corners},
      {"focus",
       [this] {
         // The modes share one scene and run in order, so this one first undoes the one before.
         // Just the middle of the screen is tested: it meets the ground within 2 of the focus,
         // while the corners may lie outside the focused area.
         shadows->EnableShadowLowFrequency(false);
         shadows->FocusCenter({500, 0, 500}, {-20, 20, -20, 20});
         shadows->SwitchFocusMode(true);
       },
       {{0.5f, 0.5f}}}};
  for (const Mode& mode : modes) {
    SCOPED_TRACE(mode.name);
    mode.enter();
    settle();
    for (const engine::Vec2& point : mode.seen) {
      engine::Ray ray = camera->viewportRay(point);
      // Follows a point of the screen along its ray to the ground and from there into the map. The
      // hit is used unchecked, so a point in seen must really show ground.
      Vec3 place = inMap(ray.at(*hit(ray, engine::Plane::through({}, Vec3::up))));
      for (float part : {place.x, place.y, place.z}) {
        EXPECT_GE(part, -0.01f);
        EXPECT_LE(part, 1.01f);
      }
    }
  }
}

// Objects that may go while the game runs, each with the shadows that are drawn afterwards.
TEST_F(ShadowTest, ItSurvivesTheLossOfWhatItNeeds) {
  struct Loss {
    const char* name;
    std::function<void()> happen;
    Lines drawn;
  };
  auto gone = [](const auto& component) { engine::destroyNow(component->object()); };
  params.ConfigDynamicPass = true;
  shadows->SwitchFocusMode(true);
  settle();
  // The quality asset goes before the graphics asset. This one has no features, so nothing is
  // drawn until it is taken away and the fixture's asset counts again.
  auto other = New<PipelineAsset>();
  // The rows run in order on one scene and their losses add up, so a row can't be moved without
  // checking those after it. For example, the row of the house expects no copy because the shader
  // went in the row before.
  for (const Loss& loss : std::initializer_list<Loss>{
           {"maps", [] { KRenderFeatrueManager::Instance()->CleanUP(); }, both()},
           {"owner of the maps", [&] { gone(KRenderFeatrueManager::Instance()); }, both()},
           {"asset", [&] { PipelineAsset::setQuality(other); }, nothing},
           {"the other asset", [] { PipelineAsset::setQuality(none); }, both()},
           {"every asset", [] { PipelineAsset::setGraphics(none); }, nothing},
           {"none of them", [&] { PipelineAsset::setGraphics(asset); }, both()},
           {"shader",
            [&] { engine::destroyNow(feature->m_Settings.CopyDepthShader); },
            {moving[1]}},
           {"house", [&] { gone(house); }, {moving[1]}},
           {"assist light", [&] { gone(assistLight); }, nothing},
           {"main light", [&] { gone(light); }, nothing},
           {"shadow camera", [&] { gone(proxy); }, nothing},
           {"camera", [&] { gone(camera); }, nothing}}) {
    SCOPED_TRACE(loss.name);
    loss.happen();
    EXPECT_EQ(tick(), loss.drawn);
    settle();
  }
  engine.expectError("=====>renderPipelineAsset == null");
}

// A feature that destroys something before the shadow passes run.
class Saboteur final : public engine::RenderFeature {
 public:
  explicit Saboteur(std::function<void()> act) : act_(std::move(act)) {}
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>&) override {
    // The pass gets a copy of the function. A lambda that captures by reference still reaches the
    // test's variable from there, so the test can change next between frames.
    passes.push_back(New<Pass>(act_));
  }

 private:
  class Pass final : public engine::RenderPass {
   public:
    explicit Pass(std::function<void()> act)
        : RenderPass("sabotage", engine::DrawEvent::BeforeShadows), act_(std::move(act)) {}
    void execute(const Ref<engine::DrawContext>&, const Ref<engine::FrameData>&) override {
      act_();
    }

   private:
    std::function<void()> act_;
  };
  std::function<void()> act_;
};

TEST_F(ShadowTest, ItSurvivesALossWhileTheCameraDraws) {
  std::function<void()> next;
  // std::exchange empties next before the old function is called, so an act happens in one frame
  // and the following ones run undisturbed.
  asset->features = {New<Saboteur>([&] {
                       if (next) std::exchange(next, nullptr)();
                     }),
                     feature};
  params.ConfigDynamicPass = true;
  shadows->SwitchFocusMode(true);
  settle();
  next = [] { KRenderFeatrueManager::Instance()->CleanUP(); };
  // The maps vanish just before the shadow passes, so this frame draws nothing. The next one makes
  // them anew and fills them from the start.
  EXPECT_EQ(tick(), nothing);
  EXPECT_EQ(tick(), both());
  settle();
  next = [&] { engine::destroyNow(army->object()); };
  EXPECT_EQ(tick(), Lines{moving[0]});
  next = [&] { engine::destroyNow(light->object()); };
  EXPECT_EQ(tick(), nothing);
}

TEST_F(ShadowTest, WithoutItsShaderMovingThingsStillCastShadows) {
  engine.expectError("Missing shader.  render pass will not execute.");
  // The copy drops out of the frame, but the army is still drawn without it.
  feature->m_Settings.CopyDepthShader = none;
  params.ConfigDynamicPass = true;
  shadows->SwitchFocusMode(true);
  settle();
  EXPECT_EQ(tick(), Lines{moving[1]});
}

TEST_F(ShadowTest, OnlyCamerasWithItsBitTakePart) {
  settle();
  // Tells whether the pass for the shadow settings ran in the last frame. An empty list of draws
  // couldn't show this, as a camera that takes part may have nothing to draw. The blank at the
  // start belongs to the name.
  auto reads = [] {
    auto settings = [](const DrawnPass& pass) { return pass.name == " Shadow Params"; };
    return std::ranges::any_of(engine::Rendering::passes(), settings);
  };
  EXPECT_TRUE(reads());
  EXPECT_TRUE(engine::shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  shadows->SetShadowCameraVisible(false);
  shadows->RenderShadow(true);  // a closed shadow camera stays closed
  EXPECT_EQ(tick(), nothing);
  EXPECT_FALSE(engine::shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  shadows->SetShadowCameraVisible(true);
  EXPECT_EQ(tick(), all);
  // RenderShadow() and SetShadowCameraVisible() are separate conditions, and neither overrides a
  // refusal by the other. The preview further down gets its shadows in spite of
  // RenderShadow(false).
  shadows->RenderShadow(false);
  // At this height there are no shadows, whoever shows the camera.
  shadows->SetShadowCameraVisible(true);
  EXPECT_EQ(tick(), nothing);
  shadows->UseBigWorldPreviewShadow(true);  // the preview shows another place
  EXPECT_EQ(tick(), all);
  shadows->UseBigWorldPreviewShadow(false);
  shadows->RenderShadow(true);
  // Clears one bit in both cameras and keeps the rest. The redraw requested afterwards shows that
  // the bit keeps the pass away, not a map that is still up to date.
  for (const Ref<Camera>& one : {camera, proxy}) {
    one->object()->get<CameraSettings>()->features &= ~EnumFeatureMask::KMixDirectionShadow;
  }
  shadows->EnableShadowPass();
  EXPECT_EQ(tick(), nothing);
  EXPECT_FALSE(reads());
}

TEST_F(ShadowTest, LowQualityHasNoneAlsoAfterAPanelHasCoveredTheWorld) {
  RenderPipeLineManager::Instance()->SetShadow(false);
  cameras->SetCameraVisible(false);
  cameras->SetCameraVisible(true);
  EXPECT_EQ(tick(), nothing);
  EXPECT_FALSE(proxy->object()->active());
  EXPECT_FALSE(engine::shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  RenderPipeLineManager::Instance()->SetShadow(true);
  EXPECT_EQ(tick(), all);
}

// Sorts its calls by updateBaseMap: when it is set the call counts as afterMap, otherwise as
// beforePicture. With leaves set, it takes itself off the list from within its own call, so
// whoever walks that list has to bear a change on the way.
class RoadBake final : public Object, public IAfterCasterShaodow {
 public:
  void Execute(const Ref<engine::DrawContext>&, const Ref<engine::FrameData>&) override {
    KMixDirectionShadowParams& params = *KMixDirectionShadowFeatureRender::K_Params();
    ++(params.updateBaseMap ? afterMap : beforePicture);
    if (leaves) params.UnRegisterRender(Ref(this));
  }
  int afterMap = 0, beforePicture = 0;
  bool leaves = false;
};

TEST_F(ShadowTest, OthersMayDrawWhenTheStillSceneIsThere) {
  auto leaving = New<RoadBake>(), staying = New<RoadBake>();
  leaving->leaves = true;
  EXPECT_EQ(params.RegisterRender(leaving), 1);
  EXPECT_EQ(params.RegisterRender(staying), 2);
  // Registering again raises the returned number to 3, yet staying runs once in either phase
  // below, so the repeat brings no extra call.
  EXPECT_EQ(params.RegisterRender(staying), 3);
  tick();
  EXPECT_EQ(leaving->afterMap + leaving->beforePicture, 1);
  EXPECT_EQ(staying->afterMap, 1);
  EXPECT_EQ(staying->beforePicture, 1);
}

TEST_F(ShadowTest, TheRulesAskForItAndReplaceItsSteps) {
  Write("resources/framework/Release.lua", "");
  Write("resources/main.lua", "return {}");
  engine.finishAll = true;
  StartResourceMode();
  LuaManager::Instance()->Start();
  auto rules = [](const char* lines) { LuaManager::Instance()->LoadString(lines); };
  rules("shadow = Client.Vorn.Rendering.KMixDirectionShadowFeatureRender.K_Params");
  settle();
  rules("shadow.immediately = true");
  EXPECT_EQ(tick(), all);
  EXPECT_EQ(tick(), nothing);
  rules("shadow:Clear()");  // the kept map is gone
  EXPECT_EQ(tick(), all);
  EXPECT_EQ(tick(), nothing);
  // Setup is replaced by a function that returns false, which stops the pass although a redraw is
  // requested. The global it sets shows that it was called, and for which camera.
  rules(R"(
    Client.Replace(Client.Vorn.Rendering.KMixDirectionShadowCasterPass, "Setup",
      function(_, frame) seen = frame.camera:name() return false end)
    shadow.immediately = true)");
  EXPECT_EQ(tick(), nothing);
  EXPECT_EQ(Global("seen"), "ShadowProxyCamera");
}

TEST_F(ShadowTest, FewUpdatesFollowAMessageAfterThreeFrames) {
  shadows->EnableShadowLowFrequency(true);
  settle();
  // The point (0, 1, 0) serves as a mark: while the proxy is found there, LateUpdate() hasn't
  // placed it again since moveAway().
  auto still = [&] { return proxy->transform()->position() == Vec3::up; };
  auto moveAway = [&] { proxy->transform()->setPosition(Vec3::up); };
  moveAway();
  shadows->LateUpdate(0);
  EXPECT_TRUE(still());
  EventManager::Instance()->PostMessage(EEventType::DefShadowViewPortChange);
  for (int i = 0; i < 3; ++i) shadows->LateUpdate(0);
  EXPECT_TRUE(still());
  shadows->LateUpdate(0);
  EXPECT_FALSE(still());

  moveAway();
  camera->fieldOfView += 1;  // a change of the angle is drawn at once
  shadows->LateUpdate(0);
  EXPECT_FALSE(still());

  Ref<SceneCameraHelper> world = cameras->GetWorldCamHelper();
  moveAway();
  // Shifts add up from the last placing and have to exceed the limit: 1 leaves the proxy alone,
  // and a further 0.01 makes 1.01 and moves it.
  world->DefShadowPort.ViewPortCenter.x += 1;
  shadows->LateUpdate(0);
  EXPECT_TRUE(still());
  world->DefShadowPort.ViewPortCenter.x += 0.01f;
  shadows->LateUpdate(0);
  EXPECT_FALSE(still());
}

TEST_F(ShadowTest, APreviewBringsBackWhatWasBefore) {
  shadows->UseBigWorldPreviewShadow(false);
  EXPECT_FALSE(shadows->IsDeferShadow);
  shadows->EnableDynamicShadowPass(false);
  proxy->layers = 6;
  shadows->Init(camera);
  shadows->SetCullingMask(1);
  shadows->UseBigWorldPreviewShadow(true);
  // A second start must not save the preview's own state as the one to return to. IsDeferShadow is
  // false during the preview and true after it, so such a mistake would show below.
  shadows->UseBigWorldPreviewShadow(true);
  EXPECT_FALSE(shadows->IsDeferShadow);
  shadows->UseBigWorldPreviewShadow(false);
  shadows->SetCullingDefautMask();
  EXPECT_TRUE(shadows->IsDeferShadow);
  EXPECT_FALSE(params.EnableDynamicPass);
  EXPECT_EQ(proxy->layers, 6);
  shadows->EnableDynamicShadowPass(true);
  shadows->UseBigWorldPreviewShadow(false);  // the preview is over already
  EXPECT_FALSE(shadows->IsDeferShadow);
}

// The simple feature, without the camera made for shadows.
class SingleShadowTest : public ShadowTest {
 protected:
  // The base constructor has already installed this asset, so swapping its list of features is
  // enough.
  SingleShadowTest() {
    asset->features = {single};
    asset->shadowDistance = 200;
  }

  Ref<KDirectionShadowFeatureRender> single = New<KDirectionShadowFeatureRender>();
};

TEST_F(SingleShadowTest, ItFitsTheGroundThatTheCameraSees) {
  EXPECT_EQ(frame(), all);
  EXPECT_EQ(frame(), all);
  // low starts at 1 and high at 0, so corners inside the map pull them to the true bounds, and a
  // corner at 1.2 would still show in high. The last check wants the larger side to fill more than
  // 0.99 of the map, so a fit that is too wide fails as well.
  Vec3 low = Vec3::one, high{};
  for (engine::Vec2 corner : {engine::Vec2{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
    engine::Ray ray = camera->viewportRay(corner);
    Vec3 place = inMap(ray.at(*hit(ray, engine::Plane::through({}, Vec3::up))));
    low = engine::lowest(low, place);
    high = engine::highest(high, place);
  }
  EXPECT_GE(std::min({low.x, low.y, low.z}), 0);
  EXPECT_LE(std::max({high.x, high.y, high.z}), 1);
  // The map of the shadows wastes no room.
  EXPECT_GT(std::max(high.x - low.x, high.y - low.y), 0.99f);
  // 5 is far less than the 50 between camera and ground, so a fit bound to this distance would
  // reach no ground.
  asset->shadowDistance = 5;  // this distance counts for other kinds of shadows alone
  EXPECT_EQ(frame(), all);
  asset->shadowDistance = 200;
  camera->transform()->setEulerAngles({0, 0, 0});  // the camera looks past the ground
  EXPECT_EQ(frame(), all);
}

TEST_F(SingleShadowTest, ByHandItIsDrawnOnRequestAndWhenItsMapIsGone) {
  // With no map yet, the first frame draws without a request. After that the map is kept, and a
  // redraw comes from immediately, which lasts for one frame, or from the loss of the map in
  // CleanUP().
  single->m_Settings.updateMode = UpdateFeatureMode::Manual;
  EXPECT_EQ(frame(), all);
  EXPECT_EQ(frame(), nothing);
  EXPECT_TRUE(engine::shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  KDirectionShadowFeatureRender::K_Params()->immediately = true;
  EXPECT_EQ(frame(), all);
  EXPECT_EQ(frame(), nothing);
  KRenderFeatrueManager::Instance()->CleanUP();
  EXPECT_EQ(frame(), all);
  asset->shadowMapSize = 512;
  KDirectionShadowFeatureRender::K_Params()->immediately = true;
  EXPECT_EQ(frame(), all);
  EXPECT_EQ(engine::shaderGlobals().get<Ref<engine::Texture>>("_MainLightShadowmapTexture")->width,
            512);
  // With externalShadow off, the camera draws none even when a redraw is requested.
  camera->object()->get<CameraSettings>()->externalShadow = false;
  KDirectionShadowFeatureRender::K_Params()->immediately = true;
  EXPECT_EQ(frame(), nothing);
}

}  // namespace
}  // namespace client::Vorn::Rendering
