/*
 * Follows picture settings from the quality singletons to the pipeline asset, the cameras'
 * settings and the post-process volume. A target may come after its setting, vanish or be
 * replaced, so the tests vary the order of setting, installing, initialising and destroying. The
 * nested scene tests add a world camera and three assets to the same fixture, and watch which
 * asset is current and whether the world's camera runs as scenes open and close.
 */
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/quality/change_render_pipline.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/render/quality/post_process_manager.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/pipeline/picture_settings.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Camera;
using engine::CameraSettings;
using engine::PipelineAsset;

struct PipelineSettingsTest : ClientTest {
  // Only makes the asset the graphics one; a test calls InitRenderPipelineAsset itself where
  // settings chosen earlier must reach it.
  static Ref<PipelineAsset> Install() {
    auto asset = New<PipelineAsset>();
    PipelineAsset::setGraphics(asset);
    return asset;
  }
  static Ref<Camera> AddCamera(const std::string& name) {
    Ref<Camera> camera = engine::createObject(name)->add<Camera>();
    camera->object()->add<CameraSettings>();
    return camera;
  }
  static Ref<CameraSettings> SettingsOf(const Ref<Camera>& camera) {
    return camera->object()->get<CameraSettings>();
  }

  Ref<RenderPipeLineManager> pipeline = RenderPipeLineManager::Instance();
};

TEST_F(PipelineSettingsTest, TexturesOfThePictureAreThereWhileSomebodyNeedsThem) {
  pipeline->SetDepthRender(true);  // the pipeline's asset hasn't come yet
  Ref<PipelineAsset> asset = Install();
  pipeline->InitRenderPipelineAsset();
  // The results fit a count that starts at 0 with the asset, without the early request: false
  // makes it -1, true brings it back to 0, which is still off, and the next true reaches 1 and
  // turns the texture on.
  pipeline->SetDepthRender(false);
  pipeline->SetDepthRender(true);
  EXPECT_FALSE(asset->depthTexture);
  pipeline->SetDepthRender(true);
  EXPECT_TRUE(asset->depthTexture);
  // Unlike SetDepthRender(false), this turns the texture off whatever was asked for before.
  pipeline->SetDepth(false);
  EXPECT_FALSE(asset->depthTexture);

  // Id 1 registers twice and leaves once, and id 3 leaves without having registered. The texture
  // stays for id 2, whose release further down is enough to turn it off.
  pipeline->RegisterNeedGrab(1);
  pipeline->RegisterNeedGrab(1);
  pipeline->RegisterNeedGrab(2);
  pipeline->UnregisterNeedGrab(1);
  pipeline->UnregisterNeedGrab(3);
  EXPECT_TRUE(asset->opaqueTexture);
  pipeline->Destroy();  // the world ends, and an effect plays on
  EXPECT_FALSE(asset->opaqueTexture);
  // The need of id 2 has outlived Destroy, so the texture comes back without a new registration.
  pipeline->InitRenderPipelineAsset();
  EXPECT_TRUE(asset->opaqueTexture);
  pipeline->UnregisterNeedGrab(2);
  EXPECT_FALSE(asset->opaqueTexture);
  pipeline->Destroy();
  pipeline->RegisterNeedGrab(4);  // a level of the shooting game asks for the picture behind it
  EXPECT_TRUE(asset->opaqueTexture);
}

TEST_F(PipelineSettingsTest, EdgesAreSmoothedByMoreSamplesOrAfterwards) {
  Ref<CameraSettings> camera = SettingsOf(AddCamera("Camera"));
  engine::createObject("Plain")->add<Camera>();
  Ref<PipelineAsset> asset = Install();
  pipeline->InitRenderPipelineAsset();
  struct Case {
    int level, samples;
    CameraSettings::Smoothing smoothing;
  };
  using enum CameraSettings::Smoothing;
  // Levels 1 and 2 take 2 and 4 samples and no smoothing, level 3 takes one sample and smooths
  // afterwards, and 5 does neither. Level 3 comes twice so that it is also reached from level 2,
  // where the samples must fall from 4 to 1 and the smoothing must return.
  for (const Case& one :
       {Case{3, 1, Fine}, {1, 2, None}, {2, 4, None}, {3, 1, Fine}, {5, 1, None}}) {
    pipeline->SetAA(one.level);
    EXPECT_EQ(asset->samples, one.samples) << one.level;
    EXPECT_EQ(camera->smoothing, one.smoothing) << one.level;
  }

  // This camera is inactive while the level changes from 5 to 3. It must have the smoothing of
  // level 3 once it is the base camera.
  Ref<Camera> hidden = AddCamera("Hidden");
  hidden->object()->setActive(false);
  pipeline->SetAA(3);
  hidden->object()->setActive(true);
  CameraManager::Instance()->SetBaseCamera(hidden, SettingsOf(hidden));
  EXPECT_EQ(SettingsOf(hidden)->smoothing, Fine);
}

TEST_F(PipelineSettingsTest, TheGameDrawsOnWithoutAnAsset) {
  AddCamera("Camera");
  pipeline->Init();
  pipeline->SetShadow(true);
  pipeline->SetHDR(true);
  pipeline->SetAA(2);
  // With no asset to ask, the answer is -1 instead of a size.
  EXPECT_EQ(pipeline->CurRenderPipelineMainLightShadowmapResolution(), -1);
  engine.step();
  EXPECT_FALSE(engine::Rendering::passes().empty());

  Ref<PipelineAsset> asset = Install();  // the asset comes after the setting
  // InitRenderPipelineAsset is not called again here, so the setter has to find the newly
  // installed asset by itself.
  pipeline->SetShadow(false);
  EXPECT_FALSE(asset->mainLightShadows);
  // The test still holds a reference to the destroyed asset. Drawing, setting and asking must then
  // work as if there had never been one.
  engine::destroy(asset);
  engine.step();
  pipeline->SetHDR(true);
  EXPECT_EQ(pipeline->CurRenderPipelineMainLightShadowmapResolution(), -1);
}

TEST_F(PipelineSettingsTest, EachAssetGetsTheQualityThatWasChosenBeforeItCame) {
  pipeline->SetHDR(false);  // set at the login
  pipeline->SetAA(2);
  pipeline->SetSRPBacther(false);
  pipeline->SetShadow(false);
  // The second round shows that the first asset does not use up the choice: level 2 gives 4
  // samples on both.
  for (const char* asset : {"of the game", "of the world"}) {
    Ref<PipelineAsset> come = Install();
    pipeline->InitRenderPipelineAsset();
    EXPECT_FALSE(come->highRange || come->batches || come->mainLightShadows) << asset;
    EXPECT_EQ(come->samples, 4) << asset;
  }
}

TEST_F(PipelineSettingsTest, InALevelTheRulesChangeItsShadowMap) {
  Ref<PipelineAsset> asset = Install();
  pipeline->InitRenderPipelineAsset();
  pipeline->Destroy();  // the world ends
  // Destroy leaves the graphics asset installed, so its size is still answered, and not -1, and
  // the setter below still changes it.
  EXPECT_EQ(pipeline->CurRenderPipelineMainLightShadowmapResolution(), asset->shadowMapSize);
  pipeline->SetShadowMapResolution(512);
  EXPECT_EQ(asset->shadowMapSize, 512);
}

TEST_F(PipelineSettingsTest, TheWorldsVolumeIsGraded) {
  Ref<Camera> camera = AddCamera("Camera");
  Ref<PostProcessManager> grading = PostProcessManager::Instance();
  grading->SetColorAdjustmentsSaturation(5);  // set before there is anything to grade
  auto volume = camera->object()->add<engine::Volume>();
  volume->profile = New<engine::VolumeProfile>();
  auto colors = New<engine::ColorAdjustments>();
  volume->profile->settings = {colors};
  // The profile has to hold its settings before this call, and the call is repeated below after
  // the list has been replaced.
  grading->Init(camera);
  grading->SetOptimizedEnable(true);  // this profile has no bloom
  grading->SetColorAdjustmentsColorFilter(0.5f, 0.25f, 1, 1);
  grading->SetColorAdjustmentsConstrast(-16);
  grading->SetColorAdjustmentsSaturation(45);
  EXPECT_EQ(colors->filter.value, (engine::Color{0.5f, 0.25f, 1, 1}));
  EXPECT_EQ(colors->contrast.value, -16);
  // Read from the blended result and not from colors, so the value must also get through the
  // engine's blending.
  EXPECT_EQ(engine::Volume::blended<engine::ColorAdjustments>()->saturation.value, 45);
  EXPECT_TRUE(Vorn::Rendering::KColorGradingLutFeature::K_Params()->immediately);

  auto bloom = New<engine::Bloom>();
  volume->profile->settings = {bloom};
  grading->Init(camera);
  grading->SetOptimizedEnable(true);
  EXPECT_TRUE(engine::Volume::blended<engine::Bloom>()->optimized.value);
}

TEST_F(PipelineSettingsTest, TheUserInterfaceStaysSharp) {
  Ref<Vorn::Quality::DynamicResolution> resolution = Vorn::Quality::DynamicResolution::Instance();
  const engine::PictureSettings& picture = engine::pictureSettings();
  Ref<Camera> ui = AddCamera("UI");
  CameraManager::Instance()->SetUICamera(ui);
  // With only the interface's camera there, nothing is scaled yet. The 0.75 is remembered, since
  // it turns up below without being set again.
  resolution->SetGlobalResolutionScale(0.75f);
  EXPECT_FALSE(picture.commonResolution);
  Install();
  Ref<Camera> scene = AddCamera("Scene");
  CameraManager::Instance()->SetBaseCamera(scene, SettingsOf(scene));
  UIHelper::ChangeCameraRenderType(ui, true);
  EXPECT_TRUE(picture.commonResolution);
  EXPECT_EQ(picture.resolution, 0.75f);
  // Full size needs no common resolution, so 1 switches it off instead of being stored as a scale
  // in use.
  resolution->SetGlobalResolutionScale(1);
  EXPECT_FALSE(picture.commonResolution);

  Ref<Camera> map = engine::createObject("Map")->add<Camera>();
  resolution->SetResolutionScale(0.5f, map);
  EXPECT_TRUE(SettingsOf(map)->ownResolution);
  // A scale above 1 doesn't enlarge the picture; it ends the camera's own resolution, which 0.5
  // had started.
  resolution->SetResolutionScale(1.2f, map);
  EXPECT_FALSE(SettingsOf(map)->ownResolution);
}

// The world's camera, and scenes that come to lie on top of it.
struct NestedScenesTest : PipelineSettingsTest {
  // The camera must exist before LoadCamera, which is told only the kind and has to find the
  // object in the scene.
  NestedScenesTest() {
    Ref<engine::SceneObject> object =
        engine::createObject("Main Camera", engine::createObject("camera"));
    camera = object->add<Camera>();
    CameraManager::Instance()->LoadCamera(CamEnum::BIGWORLD);
  }
  // The scene is created asleep so that targetAsset is set before the component wakes. The asset
  // may be null, and the step lets the switch take effect before the caller looks.
  Ref<engine::SceneObject> Open(const std::string& name, const Ref<PipelineAsset>& asset) {
    Ref<engine::SceneObject> scene = engine::createAsleep(name);
    scene->add<Camera>();
    scene->add<ChangeRenderPipline>()->targetAsset = asset;
    engine::wakeTree(scene);
    engine.step();
    return scene;
  }
  // The step lets the destruction take effect, so the caller can check at once what was brought
  // back.
  void Close(const Ref<engine::SceneObject>& scene) {
    engine::destroy(scene);
    engine.step();
  }

  Ref<Camera> camera;
  // These initialisers run before the constructor's body, so world is already installed when the
  // camera is loaded. The other two are only created, and become current through Open.
  Ref<PipelineAsset> world = Install(), first = New<PipelineAsset>(), second = New<PipelineAsset>();
};

TEST_F(NestedScenesTest, BringBackWhatTheyReplacedWhicheverEndsFirst) {
  using Rendering = Vorn::Rendering::KRenderFeatrueManager;
  for (bool latestFirst : {true, false}) {
    Ref<engine::SceneObject> below = Open("Below", first);
    EXPECT_EQ(PipelineAsset::current(), first);
    EXPECT_FALSE(camera->running());
    Ref<engine::SceneObject> above = Open("Above", second);
    EXPECT_EQ(PipelineAsset::current(), second);
    Ref<engine::RenderTexture> map = engine::RenderTexture::temporary({64, 64});
    Rendering::Instance()->Add(map);

    // When the lower scene ends first, the upper one still lies on top, so second stays current.
    // When the upper one ends first, first returns. The world's camera rests in both cases, as one
    // scene is still open.
    Close(latestFirst ? above : below);
    EXPECT_EQ(PipelineAsset::current(), latestFirst ? first : second);
    EXPECT_FALSE(camera->running());
    Close(latestFirst ? below : above);
    EXPECT_EQ(PipelineAsset::current(), world);
    EXPECT_TRUE(camera->running());
    // The map was handed to the feature manager while the scenes were open, and it must be gone
    // once the world is back.
    EXPECT_FALSE(map);
  }
}

TEST_F(NestedScenesTest, WithoutAnAssetChangeNothing) {
  Ref<engine::SceneObject> below = Open("Below", first);
  engine.expectError("当前场景没有挂切换的管线资源，Broken");
  // A scene that replaced nothing must not take anything away when it closes, so first stays
  // current.
  Close(Open("Broken", none));
  EXPECT_EQ(PipelineAsset::current(), first);
  CameraManager::Instance()->DeleteCamera(CamEnum::BIGWORLD);  // the world has ended meanwhile
  Close(below);
  EXPECT_EQ(PipelineAsset::current(), world);
  // The asset returns, but the camera stays stopped, because it was deleted from the manager while
  // the scene lay on top of it.
  EXPECT_FALSE(camera->running());
}

TEST_F(NestedScenesTest, AQualityThatIsChosenThereIsTheWorlds) {
  Ref<engine::SceneObject> scene = Open("Below", first);
  // The settings go to the world's asset, which isn't the current one now, so they are still there
  // when the scene closes. The scene's own asset keeps its one sample.
  pipeline->SetShadow(false);
  pipeline->SetAA(2);
  EXPECT_FALSE(world->mainLightShadows);
  EXPECT_EQ(world->samples, 4);
  EXPECT_EQ(first->samples, 1);
}

TEST_F(NestedScenesTest, EffectsHaveTheirPictureToo) {
  Ref<engine::SceneObject> scene = Open("Below", first);
  // Steps first, because the list of passes tells what the latest frame drew. The pass is looked
  // up by name since first has no flag of its own that the test could trust to reach the screen.
  auto isKept = [this] {
    engine.step();
    auto keeps = [](const engine::DrawnPass& pass) { return pass.name == "opaque texture"; };
    return std::ranges::any_of(engine::Rendering::passes(), keeps);
  };
  EXPECT_FALSE(isKept());
  pipeline->RegisterNeedGrab(1);
  EXPECT_TRUE(isKept());
  pipeline->UnregisterNeedGrab(1);
  EXPECT_FALSE(isKept());
}

// There is no Close here, so the end of the test itself has to cope with an open scene and a
// replaced asset.
TEST_F(NestedScenesTest, MayStillBeOpenAtTheEnd) { Open("Below", first); }

}  // namespace
}  // namespace client
