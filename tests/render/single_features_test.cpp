/*
 * Checks fur, the texture for colour grading, depth writing, mirrors and captures of a camera's
 * picture into an image. A test installs a feature in a new pipeline asset or adds a component to
 * an object, steps the engine, and then looks up a pass in the record by its name and its camera's
 * name. Next() steps before it looks, while Last() reads the frame already drawn, so several
 * questions about one frame take one Next() followed by calls of Last().
 */
#include <gmock/gmock.h>

#include "client/assets/asset_system.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/features/command_buffer_zwrite.h"
#include "client/render/features/fur_render_feature.h"
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/features/kwrite_depth_render_feature.h"
#include "client/render/features/render_camera_to_texture.h"
#include "client/render/features/telm_mirror_reflection.h"
#include "client/scene/camera_manager.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::CameraSettings;
using engine::Vec3;
using engine::Vec4;
using Lines = std::vector<std::string>;

// A camera that looks at what stands 10 ahead, and the record of what it draws.
class SingleFeaturesTest : public ClientTest {
 protected:
  SingleFeaturesTest() {
    camera->isMain = true;
    settings = camera->object()->add<CameraSettings>();
  }

  static Ref<engine::Shader> Shader(const std::string& name, const Lines& passes = {"Surface"}) {
    auto shader = New<engine::Shader>();
    shader->shader = name;
    shader->passes = passes;
    return shader;
  }
  // Object, shader and material share one name, by which a recorded step can be tied to its cube.
  // Shader and material are new for each cube, so changing them touches no other cube unless a
  // test shares them.
  static Ref<engine::MeshRenderer> Cube(const std::string& name, const Lines& passes = {"Surface"},
                                        const Vec3& place = {0, 1, 10}) {
    Ref<engine::MeshRenderer> cube = engine::createObject(name)->add<engine::MeshRenderer>();
    cube->transform()->setPosition(place);
    cube->mesh = New<engine::Mesh>();
    cube->mesh->vertices = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    cube->setSharedMaterial(New<engine::Material>(Shader(name, passes)));
    cube->sharedMaterial()->setName(name);
    return cube;
  }
  // Replaces the whole asset. Tests call it again after changing a feature's settings, so that the
  // feature is taken up anew with them.
  static void Use(const Ref<engine::RenderFeature>& feature) {
    auto asset = New<engine::PipelineAsset>();
    asset->features = {feature};
    engine::PipelineAsset::setGraphics(asset);
  }

  // The draws of a camera in a pass of the next frame, or nothing.
  engine::DrawnPass Next(const std::string& pass, const std::string& by = "camera") {
    engine.step();
    return Last(pass, by);
  }
  // Returns the first match, so of two passes with the same name and camera the earlier one is
  // seen. Without a match the result is empty, with 0 draws, so a pass that didn't run looks like
  // one that drew nothing.
  static engine::DrawnPass Last(const std::string& pass, const std::string& by = "camera") {
    for (const engine::DrawnPass& one : engine::Rendering::passes()) {
      if (one.camera == by && one.name == pass) return one;
    }
    return {};
  }

  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
  Ref<CameraSettings> settings;
};

// Fur

TEST_F(SingleFeaturesTest, FurTakesTwentyDrawsACamera) {
  // The wall has no pass for fur and the far cat stands behind the camera, which leaves one cat to
  // draw.
  Cube("wall");
  Cube("cat", {"Surface", "FurRendererBase"});
  Cube("far cat", {"FurRendererBase"}, {0, 0, -10});
  // A camera that sees only shadows.
  auto proxy = engine::createObject("shadows")->add<engine::Camera>();
  proxy->object()->add<CameraSettings>()->shadowProxy = true;
  auto fur = New<FurRenderFeature>();
  Use(fur);
  engine::DrawnPass drawn = Next("FurRender");
  EXPECT_EQ(drawn.draws, 20);
  EXPECT_EQ(Last("FurRender", "shadows").draws, 0);
  // Twenty layers give forty steps, since each layer sets _FurStep and then draws. The value is
  // the layer's index over 20, so the last one leaves 19 / 20 = 0.95 behind.
  ASSERT_EQ(drawn.steps.size(), 40);
  EXPECT_EQ(drawn.steps[0], "_FurStep = 0");
  EXPECT_EQ(drawn.steps[1], "draw FurRendererBase: cat");
  EXPECT_FLOAT_EQ(engine::shaderGlobals().get<float>("_FurStep"), 0.95f);

  // Even with 0 layers one draw remains. It takes an empty list of pass names to get none.
  fur->settings.PassLayerNum = 0;
  Use(fur);
  EXPECT_EQ(Next("FurRender").draws, 1);
  fur->settings.filterSettings.PassNames.clear();
  Use(fur);
  EXPECT_EQ(Next("FurRender").draws, 0);
}

// Colour grading

class GradingTest : public SingleFeaturesTest {
 protected:
  GradingTest() {
    settings->colorGrading = true;
    feature->m_Settings.lutBuilderHdrPS = Shader("bright");
    feature->m_Settings.lutBuilderLdrPS = Shader("dark");
    feature->m_Settings.updateMode = Vorn::Rendering::UpdateFeatureMode::Manual;
  }

  // Returns a reference to the shared flag, so assigning true to it makes a request.
  static bool& Asked() { return Vorn::Rendering::KColorGradingLutFeature::K_Params()->immediately; }
  // Steps a frame, and Graded() then looks at that same frame, so the order of the two calls
  // matters.
  int Bakes() { return Next("Color Grading LUT").draws; }
  static bool Graded() { return Last("grading").draws > 0; }

  Ref<Vorn::Rendering::KColorGradingLutFeature> feature =
      New<Vorn::Rendering::KColorGradingLutFeature>();
};

TEST_F(GradingTest, TheTextureIsWorkedOutOnceForEachRequest) {
  Use(feature);
  EXPECT_EQ(Bakes(), 1);
  EXPECT_EQ(Last("Color Grading LUT").targets, Lines{"_InternalGradingLut"});
  EXPECT_TRUE(Graded());
  EXPECT_EQ(Bakes(), 0);
  EXPECT_TRUE(Graded());

  settings->colorGrading = false;
  Asked() = true;
  EXPECT_EQ(Bakes(), 0);
  EXPECT_FALSE(Graded());
  settings->colorGrading = true;
  EXPECT_EQ(Bakes(), 1);  // the request has waited until grading was on

  feature->m_Settings.updateMode = Vorn::Rendering::UpdateFeatureMode::PerFrame;
  EXPECT_EQ(Bakes(), 1);
  EXPECT_EQ(Bakes(), 1);
}

TEST_F(GradingTest, AnotherRangeOfColoursHasATextureOfItsOwn) {
  Use(feature);
  for (bool highRange : {true, false, true}) {
    // Each change of range costs one draw with the shader for that range. The third round returns
    // to the high range and pays again, so the texture of the first round isn't reused.
    engine::PipelineAsset::graphics()->highRange = highRange;  // the player changes the quality
    EXPECT_THAT(Next("Color Grading LUT").steps,
                testing::ElementsAre(testing::HasSubstr(highRange ? "bright" : "dark")));
    EXPECT_EQ(Bakes(), 0);
  }
}

TEST_F(GradingTest, TheVolumesTellHow) {
  auto tones = New<engine::Tonemapping>();
  tones->mode.set(engine::Tonemapping::Mode::Aces);
  auto colors = New<engine::ColorAdjustments>();
  // Hue is given in degrees and contrast in hundredths: 180 / 360 = 0.5 and 1 + 50 / 100 = 1.5 are
  // the first and third parts of _HueSatCon below. Saturation isn't set and stays at 1.
  colors->hue.set(180);
  colors->contrast.set(50);
  Ref<engine::Volume> volume = engine::createObject("volume")->add<engine::Volume>();
  volume->profile = New<engine::VolumeProfile>();
  volume->profile->settings = {tones, colors};
  Use(feature);
  EXPECT_EQ(Bakes(), 1);
  // The feature's material is found among the live ones by the name of its shader. The return
  // after the checks matters, since getting past the loop means that there was no such material.
  for (const Ref<engine::Material>& builder : engine::liveObjects<engine::Material>()) {
    if (!builder->shader() || builder->shader()->name() != "bright") continue;
    // The numbers fit a strip 32 high and 32 * 32 = 1024 wide: half a texel in either direction is
    // 0.5 / 1024 and 0.5 / 32, and 32 / 31 stretches 32 samples over the full range.
    EXPECT_EQ(builder->get<Vec4>("_Lut_Params"), Vec4(32, 0.5f / 1024, 0.5f / 32, 32.f / 31));
    EXPECT_EQ(builder->get<Vec4>("_HueSatCon"), Vec4(0.5f, 1, 1.5f, 0));
    EXPECT_EQ(builder->get<Vec4>("_ChannelMixerGreen"), Vec4(0, 1, 0, 0));
    EXPECT_EQ(builder->keywords(), std::set<std::string>{"_TONEMAP_ACES"});
    return;
  }
  FAIL() << "nothing was worked out";
}

TEST_F(GradingTest, APictureWithoutTheTextureKeepsThePipelinesColours) {
  Use(feature);
  EXPECT_EQ(Bakes(), 1);
  auto textures = Vorn::Rendering::KRenderFeatrueManager::Instance();
  // After this the feature neither makes a new texture by itself nor grades with the lost one;
  // ResetRenderSettings() lets it work again.
  textures->CleanUP();
  EXPECT_EQ(Bakes(), 0);
  EXPECT_FALSE(Graded());
  textures->ResetRenderSettings();
  EXPECT_EQ(Bakes(), 1);

  engine::PipelineAsset::setGraphics(none);
  EXPECT_EQ(Bakes(), 0);
  feature->m_Settings.lutBuilderHdrPS = none;
  engine.expectError("Missing shader. ");
  Use(feature);
  EXPECT_EQ(Bakes(), 0);
  EXPECT_FALSE(Graded());
}

// Depth

TEST_F(SingleFeaturesTest, QueuedRenderersLeaveTheirDepth) {
  using Vorn::Rendering::KWriteDepthRenderFeature;
  Use(New<KWriteDepthRenderFeature>());
  EXPECT_EQ(Next("Write Depth").draws, 0);
  Ref<engine::MeshRenderer> glass = Cube("glass"), ghost = Cube("ghost"), bare = Cube("bare");
  // A renderer without materials may wait in the queue but gives no draw. glass is queued twice
  // and so drawn twice, in the order of the queue.
  bare->sharedMaterials.clear();
  auto queue = KWriteDepthRenderFeature::K_Params();
  for (const auto& renderer : {glass, ghost, bare, glass}) queue->Add(renderer);
  EXPECT_EQ(Next("Write Depth").steps,
            (Lines{"draw glass with glass, pass 1", "draw ghost with ghost, pass 1",
                   "draw glass with glass, pass 1"}));
  // Takes out one entry, not both: of glass, ghost, bare and glass, a single glass is left to draw
  // once the ghost is destroyed.
  queue->Remove(glass);
  engine::destroyNow(ghost->object());
  EXPECT_EQ(Next("Write Depth").draws, 1);
  settings->shadowProxy = true;
  EXPECT_EQ(Next("Write Depth").draws, 0);
}

TEST_F(SingleFeaturesTest, AMeshWritesItsDepthOnceItsShaderIsThere) {
  StartResourceMode();
  Ref<engine::MeshRenderer> glass = Cube("glass");
  // The shader for depth isn't there yet.
  engine.expectError("There is no shader Transparent/DiffuseZWrite");
  auto depth = glass->object()->add<CommandBufferZWrite>();
  EXPECT_EQ(Next("CommandBufferZWrite").draws, 0);
  depth->LoadCityRulerShader(Shader("Depth"));
  EXPECT_EQ(Next("CommandBufferZWrite").draws, 1);

  // The camera that has the drawing commands loses them, though another one is the main camera by
  // now.
  camera->isMain = false;
  engine::createObject("other")->add<engine::Camera>()->isMain = true;
  depth->setEnabled(false);
  EXPECT_EQ(Next("CommandBufferZWrite").draws, 0);
  // Enabled again, the component gives its commands to the camera that is the main one by now.
  depth->setEnabled(true);
  EXPECT_EQ(Next("CommandBufferZWrite", "other").draws, 1);
  engine::destroyNow(glass->object());
  EXPECT_EQ(Next("CommandBufferZWrite", "other").steps, Lines());
}

TEST_F(SingleFeaturesTest, AMeshWritesItsDepthAtOnceWhereShadersAreFiles) {
  Write("resources/Shaders/Transparent/DiffuseZWrite.asset",
        R"({"class": "Shader", "shader": "Transparent/DiffuseZWrite"})");
  StartResourceMode();
  // In the second round the component is added while the camera is inactive, and a frame passes
  // like that. It has to find the camera later, not just at its start.
  for (const char* name : {"glass", "behind a panel"}) {
    Ref<engine::SceneObject> glass = Cube(name)->object();
    // The std::string makes this a comparison of text; two plain pointers would be compared by
    // address.
    camera->object()->setActive(name == std::string("glass"));
    glass->add<CommandBufferZWrite>();
    engine.step();
    camera->object()->setActive(true);
    engine.step();
    EXPECT_GT(Next("CommandBufferZWrite").draws, 0) << name;
    engine::destroyNow(glass);
  }
}

// Mirror

class MirrorTest : public SingleFeaturesTest {
 protected:
  // The surface is built before this body runs. Its shader needs the property before a test adds a
  // mirror, because a mirror on a shader without it switches itself off.
  MirrorTest() { surface->sharedMaterial()->shader()->properties = {"_ReflectionMap"}; }

  Ref<engine::MeshRenderer> surface = Cube("water", {"Surface"}, {0, 0, 10});
};

TEST_F(MirrorTest, DrawsWhatStandsAboveItsSurface) {
  camera->transform()->setPosition({0, 5, 0});
  camera->transform()->setEulerAngles({20, 0, 0});
  // The surface lies at 2, the tower at 4 and the fish at 0, so the mirror shows the tower and the
  // water itself but not the fish.
  surface->transform()->setPosition({0, 2, 10});
  Cube("tower", {"Surface"}, {0, 4, 12});
  Cube("fish", {"Surface"}, {0, 0, 12});
  auto mirror = surface->object()->add<TelmMirrorReflection>();
  // The angle changes between the two frames, so the second shows that the mirror's camera follows
  // the main one. Points 3 above and 3 below the ground must land in the same place of the two
  // pictures.
  for (int frame = 0; frame < 2; ++frame) {
    EXPECT_EQ(Next("opaque", "refCamera").steps, Lines{"draw Surface: water, tower"});
    EXPECT_EQ(Last("opaque", "refCamera").targets, Lines{"reflection"});
    // The picture is mirrored at the ground, not at the surface, which lies 2 above it.
    Vec3 seen = camera->worldToViewport({0, 3, 12});
    Vec3 reflected = mirror->RefCamera->worldToViewport({0, -3, 12});
    EXPECT_LT(distance(seen, reflected), 1e-4f);
    camera->fieldOfView *= 0.8f;  // the angle changes with the next frame
  }
  EXPECT_EQ(mirror->refTexture->description().size, engine::Vec2i(960, 540));
  EXPECT_EQ(surface->sharedMaterial()->get<Ref<engine::Texture>>("_ReflectionMap"),
            mirror->refTexture);
  EXPECT_EQ(engine::shaderGlobals().get<int>("_MIRROR_NO_SHADOW"), -1);
  EXPECT_EQ(camera->depth, 0);  // the mirror's camera draws after that of the shadows

  // Losing just the mirror's camera must not disturb the main view, which still draws water, tower
  // and fish.
  engine::destroyNow(mirror->RefCamera);
  EXPECT_EQ(Next("opaque").draws, 3);
  engine::destroyNow(mirror);
  EXPECT_FALSE(surface->sharedMaterial()->get<Ref<engine::Texture>>("_ReflectionMap"));
}

TEST_F(MirrorTest, WaitsForACamera) {
  camera->object()->setActive(false);  // a panel covers the world
  auto mirror = surface->object()->add<TelmMirrorReflection>();
  EXPECT_TRUE(engine.logged("TelmMirrorReflection: !Camera"));
  // The mirror has switched itself off but goes on waiting, however many frames that takes, and
  // returns within two frames once the camera is there.
  engine.steps(5);
  EXPECT_FALSE(mirror->enabled());
  camera->object()->setActive(true);
  engine.steps(2);
  EXPECT_TRUE(mirror->refTexture);
  EXPECT_EQ(Last("opaque", "refCamera").targets, Lines{"reflection"});
}

TEST_F(MirrorTest, OutlivesAnotherOneOfItsMaterial) {
  auto mirror = surface->object()->add<TelmMirrorReflection>();
  Ref<engine::MeshRenderer> pond = Cube("pond");
  // Both mirrors now write to the same property of one material. When the pond goes, the material
  // has to end up with the survivor's texture, not an empty or destroyed one.
  pond->setSharedMaterial(surface->sharedMaterial());
  pond->object()->add<TelmMirrorReflection>();
  engine.step();
  engine::destroyNow(pond->object());
  engine.step();
  EXPECT_EQ(surface->sharedMaterial()->get<Ref<engine::Texture>>("_ReflectionMap"),
            mirror->refTexture);
}

TEST_F(MirrorTest, DrawsOnceAFrameHoweverOftenTheRulesSwitchItOn) {
  surface->object()->add<TelmMirrorReflection>();
  // These calls come on top of the engine's own enabling. If each of them led to a picture,
  // refCamera would stand in the record several times.
  LuaManager::Instance()->LoadString(
      "local water = Client.engine.SceneObject.find('water')\n"
      "for _ = 1, 3 do water:component('TelmMirrorReflection'):onEnable() end");
  engine.step();
  EXPECT_EQ(std::ranges::count(engine::Rendering::record(), "refCamera"), 1);
}

TEST_F(MirrorTest, ComesBackAfterAnAdditiveScene) {
  surface->sharedMaterial()->shader()->properties.clear();
  auto mirror = surface->object()->add<TelmMirrorReflection>();
  EXPECT_TRUE(engine.logged("TelmMirrorReflection: wrong Shader"));
  EXPECT_FALSE(mirror->enabled());
  surface->sharedMaterial()->shader()->properties = {"_ReflectionMap"};
  GameUtility::ControlAddtiveSceneCamera(false);
  engine.steps(5);
  EXPECT_FALSE(mirror->enabled());
  GameUtility::ControlAddtiveSceneCamera(true);
  engine.steps(2);
  GameUtility::ControlAddtiveSceneCamera(true);  // the wait for the scene's camera begins anew
  // Four frames have passed since the first call but two since the second, so the mirror is still
  // off. The third frame after the latest call brings it back.
  engine.steps(2);
  EXPECT_FALSE(mirror->enabled());
  engine.step();
  EXPECT_TRUE(mirror->enabled());
  EXPECT_TRUE(mirror->refTexture);
}

// Capture

class CaptureTest : public SingleFeaturesTest {
 protected:
  CaptureTest() {
    image = engine::createObject("image")->add<engine::RawImage>();
    capture = image->object()->add<RenderCameraToTexture>();
  }

  void EnterWorld() {
    engine::createObject("Main Camera", camera->object())->add<engine::Camera>();
    CameraManager::Instance()->LoadCamera(CamEnum::BIGWORLD);
    scene = CameraManager::Instance()->GetCurCamera();
    ASSERT_TRUE(scene);
  }
  // The tag is added to told, not stored, so 7 means one answer and 14 would mean two.
  void Take() {
    capture->RenderFrameToTexture(7, [this](int tag) { told += tag; });
  }

  Ref<engine::Camera> scene;
  Ref<engine::RawImage> image;
  Ref<RenderCameraToTexture> capture;
  int told = 0;
};

TEST_F(CaptureTest, ACameraDrawsOneFrameIntoTheImage) {
  EnterWorld();
  Take();
  // The scene's camera draws twice in this frame. The capture is recorded first, so Next() finds
  // it, and the drawing to the screen has to be looked for separately.
  EXPECT_EQ(Next("sky", "Main Camera").targets, Lines{"capture"});
  auto isOnScreen = [](const engine::DrawnPass& one) {
    return one.camera == "Main Camera" && one.targets == Lines{"screen"};
  };
  EXPECT_TRUE(std::ranges::any_of(engine::Rendering::passes(), isOnScreen));  // the player sees on
  // The answer comes one frame after the picture, when the camera is back on the screen.
  EXPECT_EQ(told, 0);
  EXPECT_EQ(Next("sky", "Main Camera").targets, Lines{"screen"});
  EXPECT_EQ(told, 7);
  EXPECT_EQ(image->texture()->width, 100);
}

TEST_F(CaptureTest, WhoMakesTheImageTellsItsSizeAfterwards) {
  EnterWorld();
  capture->textureWidth = 160;
  Take();
  engine.steps(2);
  EXPECT_EQ(image->texture()->width, 160);
}

TEST_F(CaptureTest, ACaptureChangesNothingOfWhatIsInView) {
  EnterWorld();
  // With 0.8 of the height the ratio differs from that of the full target, so a capture that had
  // it worked out anew would be noticed.
  scene->viewport = {0, 0.1f, 1, 0.8f};
  float ratio = scene->ratio();
  Take();
  for (int frame = 0; frame < 3; ++frame) {
    engine.step();
    EXPECT_EQ(scene->ratio(), ratio);
  }
  EXPECT_EQ(told, 7);
}

TEST_F(CaptureTest, ImagesTakeTurns) {
  EnterWorld();
  Take();
  auto other = engine::createObject("other image")->add<RenderCameraToTexture>();
  // Requested in the same frame, the second picture waits for the first. The tags keep the answers
  // apart: told is 7 after the second frame and 107 after the third.
  other->RenderFrameToTexture(100, [this](int tag) { told += tag; });
  EXPECT_EQ(Next("sky", "Main Camera").targets, Lines{"capture"});
  EXPECT_EQ(Next("sky", "Main Camera").targets, Lines{"capture"});
  EXPECT_EQ(told, 7);
  EXPECT_EQ(Next("sky", "Main Camera").targets, Lines{"screen"});
  EXPECT_EQ(told, 107);
}

TEST_F(CaptureTest, ACaptureCutShortGivesThePictureBack) {
  EnterWorld();
  Take();
  engine.step();
  // Hidden in the middle of a capture, the component gives the camera its target back and drops
  // the answer.
  image->object()->setActive(false);
  EXPECT_EQ(Next("sky", "Main Camera").targets, Lines{"screen"});
  image->object()->setActive(true);
  Take();
  engine.step();
  engine::destroyNow(image->object());
  // Checked without another frame: the target has to be given back during the destruction itself.
  EXPECT_FALSE(scene->target);
  EXPECT_EQ(told, 0);
}

TEST_F(CaptureTest, WithoutACameraOnlyTheAnswerComes) {
  // EnterWorld() isn't called, so there is no scene camera to draw. The answer must come all the
  // same, or a caller that waits for it would never go on.
  Take();
  engine.steps(2);
  EXPECT_EQ(told, 7);
  EXPECT_FALSE(image->texture());
}

}  // namespace
}  // namespace client
