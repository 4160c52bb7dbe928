/*
 * Plays frames on the test engine and compares the text record that the renderer keeps of them
 * with the lines expected. A test sets up cameras, objects and settings, then frame() steps the
 * engine once and fetches the record, which names the cameras in drawing order with their passes
 * and draws indented below. Where the text says too little, the tests read the passes or the
 * shader globals instead. Pipeline and picture settings are reached through static functions, so a
 * test puts them in place before it steps.
 */
#include "engine/pipeline/rendering.h"

#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/graphics/camera_settings.h"
#include "engine/graphics/light.h"
#include "engine/motion/emitter.h"
#include "engine/pipeline/frame_draws.h"
#include "engine/pipeline/grading.h"
#include "engine/pipeline/picture_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

using Lines = std::vector<std::string>;

Ref<Material> material(const std::string& name, int queue = 2000) {
  auto shader = New<Shader>();
  shader->shader = name;
  auto made = New<Material>(shader);
  made->setName(name);
  made->setQueue(queue);
  return made;
}

// Two opposite corners are the whole mesh; there are no triangles. The record names the object and
// not the material, as in "draw Surface: wall".
Ref<MeshRenderer> cube(const std::string& name, const Vec3& place, int queue = 2000) {
  Ref<MeshRenderer> made = createObject(name)->add<MeshRenderer>();
  made->transform()->setPosition(place);
  made->mesh = New<Mesh>();
  made->mesh->vertices = {{-1, -1, -1}, {1, 1, 1}};
  made->setSharedMaterial(material("Stone", queue));
  return made;
}

class RenderingTest : public EngineTest {
 protected:
  static Ref<Camera> camera(const std::string& name = "camera", float depth = 0) {
    Ref<Camera> made = createObject(name)->add<Camera>();
    made->depth = depth;
    made->clear = Camera::Clear::Nothing;
    return made;
  }
  static Ref<CameraSettings> settings(const Ref<Camera>& camera) {
    return camera->object()->add<CameraSettings>();
  }

  // Each call advances the game by one step, so two calls in a test compare two successive frames.
  Lines frame() {
    engine.step();
    return Rendering::record();
  }
};

// Draws may be asked for without a renderer, for one frame.
TEST_F(RenderingTest, EveryCameraMakesTheDrawsOfThisFrameInTheirTurn) {
  camera("one");
  camera("two")->layers = 2;
  cube("wall", {0, 0, 5}, 2000);
  auto mesh = New<Mesh>();
  mesh->setName("grass");
  auto block = New<PropertyBlock>();
  block->set("_Speed", 2.f);
  // The 1500 copies are split into groups of at most 1023, here 1023 + 477. With the wall that
  // makes the 3 opaque draws.
  drawInstanced(mesh, std::vector<Mat4>(1500), material("Green"), 0, block);
  drawMesh(mesh, {}, material("Smoke", 3000));
  // A draw that lacks its material or its mesh is dropped and leaves no line in the record.
  drawMesh(mesh, {}, none);
  drawMesh(none, {}, material("Green"));
  EXPECT_EQ(frame(), (Lines{"one", "  opaque: 3 draws into screen", "    draw Surface: wall",
                            "    draw grass x 1023 with Green, pass 0, _Speed = 2",
                            "    draw grass x 477 with Green, pass 0, _Speed = 2",
                            "  transparent: 1 draws into screen",
                            "    draw grass with Smoke, pass 0", "two"}));
  EXPECT_EQ(frame().size(), 4u);
}

TEST_F(RenderingTest, ParticlesAreDrawnAlsoWhereTheirEmitterIsOutOfView) {
  using Space = Emitter::Space;
  camera();
  // Both rounds put the particle at (0, 0, 5), in front of the camera: directly in world space, or
  // as (0, 50, 0) added to the emitter's (0, -50, 5). The emitter itself stays far below the view.
  for (auto [space, place] : {std::pair(Space::World, Vec3(0, 0, 5)), {Space::Local, {0, 50, 0}}}) {
    Ref<SceneObject> chimney = createObject("chimney");
    chimney->transform()->setPosition({0, -50, 5});
    chimney->add<ParticleRenderer>()->setSharedMaterial(material("Smoke"));
    auto smoke = chimney->add<Emitter>();
    smoke->rate = 0;
    smoke->space = space;
    EXPECT_EQ(frame().size(), 1u) << "without a particle";
    smoke->write({{.position = place, .lifetime = 9}}, 1);
    EXPECT_EQ(frame().back(), "    draw Surface: chimney") << enumName(space);
    destroyNow(chimney);
  }
}

TEST_F(RenderingTest, CamerasDrawByDepthAndOverlaysOnTheirBase) {
  Ref<Camera> above = camera("above", 2), below = camera("below", -1);
  Ref<Camera> overlay = camera("overlay", 0), unused = camera("unused", 0);
  // An overlay that stands in no stack is not drawn, and an empty entry in a stack is passed over.
  settings(overlay)->kind = settings(unused)->kind = CameraSettings::Kind::Overlay;
  settings(below)->stack = {overlay, none};
  EXPECT_EQ(frame(), (Lines{"below", "overlay", "above"}));
  destroyNow(overlay->object());
  above->isMain = true;
  EXPECT_EQ(frame(), (Lines{"below", "above"}));
  EXPECT_EQ(Camera::main(), above);
}

TEST_F(RenderingTest, ACameraDrawsWhatItSeesByQueue) {
  // Made in the reverse of the expected order: queue 2000 comes before 2450 within the opaque
  // pass, and 3000 falls into the transparent one.
  cube("glass", {0, 0, 10}, 3000);
  cube("tree", {0, 0, 10}, 2450);
  cube("wall", {0, 0, 10});
  // From here on the cubes must stay out of the record: behind the camera, on a masked layer,
  // without a material, or marked for destruction.
  cube("behind", {0, 0, -10});
  cube("hidden", {0, 0, 10})->object()->setLayer(5);
  cube("bare", {0, 0, 10})->sharedMaterials.clear();
  destroy(cube("going", {0, 0, 10})->object());
  camera()->layers = ~(1 << 5);
  EXPECT_EQ(frame(),
            (Lines{"camera", "  opaque: 2 draws into screen", "    draw Surface: wall, tree",
                   "  transparent: 1 draws into screen", "    draw Surface: glass"}));
}

TEST_F(RenderingTest, ACameraBeginsWithASkyOrAColour) {
  using enum Camera::Clear;
  Ref<Camera> only = camera(), overlay = camera("overlay");
  settings(overlay)->kind = CameraSettings::Kind::Overlay;
  settings(only)->stack = {overlay};
  cube("glass", {0, 0, 10}, 3000);
  // Both ask for the sky, but the overlay clears just the depth, or it would paint over the
  // picture of its base.
  only->clear = overlay->clear = Sky;
  EXPECT_EQ(frame(), (Lines{"camera", "  clear", "    clear depth", "  sky: 1 draws into screen",
                            "    draw the whole target with sky, pass 0",
                            "  transparent: 1 draws into screen", "    draw Surface: glass",
                            "overlay", "  clear", "    clear depth",
                            "  transparent: 1 draws into screen", "    draw Surface: glass"}));
  only->clear = overlay->clear = Color;
  // Written with its namespace because the enumerator Color, brought in by using enum, hides the
  // type here.
  only->background = engine::Color::black;
  EXPECT_EQ(frame().at(2), R"(    clear depth and colour to {"r":0,"g":0,"b":0,"a":1})");
}

TEST_F(RenderingTest, AttachedStepsRunOnceOrUntilTheyAreDetached) {
  Ref<Camera> only = camera();
  // Both carry the name "black", so detaching by reference must take out `other` alone, while
  // detaching by name takes out what is left.
  auto black = New<CommandBuffer>("black"), other = New<CommandBuffer>("black");
  black->clearTarget(true, false, {});
  other->setKeyword("OTHER", true);
  only->attach(black, DrawEvent::AfterAll, true);
  EXPECT_EQ(frame(), (Lines{"camera", "  black", "    clear depth"}));
  EXPECT_EQ(frame(), Lines{"camera"});
  only->attach(black);
  // Attached second but recorded first, since the event decides the order.
  only->attach(other, DrawEvent::AfterSky);
  engine.step();
  EXPECT_EQ(frame(), (Lines{"camera", "  black", "    OTHER on", "  black", "    clear depth"}));
  only->detach(other);
  EXPECT_EQ(frame().size(), 3);
  only->detach("black");
  EXPECT_EQ(frame(), Lines{"camera"});
}

TEST_F(RenderingTest, ACameraDrawnByHandLeavesThePassAroundItWhole) {
  Ref<Camera> first = camera("first"), mirror = camera("mirror");
  mirror->setEnabled(false);
  auto texture = New<RenderTexture>(RenderTexture::Description{{64, 32}});
  texture->setName("water");
  mirror->target = texture;
  cube("wall", {0, 0, 10});
  auto set = [](const Ref<DrawContext>& context, int value) {
    auto buffer = New<CommandBuffer>("mirror");
    buffer->setGlobal("_MIRROR", value);
    context->execute(buffer);
  };
  // The handler sets the global to 1, draws the mirror and sets the global to -1. The record must
  // keep both settings together in one section and list the mirror's drawing after it, not in its
  // midst.
  Rendering::onBeginFrame().add([&](const Ref<DrawContext>& context) {
    set(context, 1);
    mirror->drawNow();
    set(context, -1);
  });
  EXPECT_EQ(frame(),
            (Lines{"  begin of the frame", "    mirror: _MIRROR = 1", "    mirror: _MIRROR = -1",
                   "mirror", "  opaque: 1 draws into water", "    draw Surface: wall", "first",
                   "  opaque: 1 draws into screen", "    draw Surface: wall"}));
  EXPECT_EQ(shaderGlobals().get<int>("_MIRROR"), -1);
}

TEST_F(RenderingTest, ATemporaryTextureIsGoneOnceReleased) {
  Ref<RenderTexture> texture = RenderTexture::temporary({320, 200});
  Ref<Camera> only = camera();
  only->target = texture;
  EXPECT_EQ(only->pixelRect(), Rect(0, 0, 320, 200));
  release(texture);
  // The second release finds the texture already gone and must do no harm. The camera that drew
  // into it measures the screen again, 1920 wide.
  release(texture);
  EXPECT_FALSE(texture);
  EXPECT_EQ(only->pixelRect().width, 1920);
  engine.expectError("was never released");
  RenderTexture::temporary({8, 8});
}

TEST_F(RenderingTest, TheCommonResolutionYieldsToACamerasOwnUnlessForced) {
  Ref<Camera> only = camera();
  Vec2i size;
  struct Look final : RenderFeature {
    explicit Look(Vec2i& size) : size(size) {}
    void addPasses(PassList&, const Ref<FrameData>& frame) override { size = frame->target.size; }
    Vec2i& size;
  };
  auto asset = New<PipelineAsset>();
  asset->features = {New<Look>(size)};
  PipelineAsset::setGraphics(asset);
  // Half of the 1920 x 1080 screen is 960 x 540, and the final pass then brings that picture to
  // the screen.
  pictureSettings() = {true, false, 0.5f};
  EXPECT_EQ(frame().at(1), "  final: 1 draws into screen");
  EXPECT_EQ(size, Vec2i(960, 540));
  Ref<CameraSettings> own = settings(only);
  // The camera's own share wins while nothing is forced: 0.75 of 1920 x 1080 is 1440 x 810.
  own->ownResolution = own->skipFinalPass = true;
  own->resolution = 0.75f;
  EXPECT_EQ(frame(), Lines{"camera"});
  EXPECT_EQ(size, Vec2i(1440, 810));
  pictureSettings().forceCommonResolution = true;
  engine.step();
  EXPECT_EQ(size, Vec2i(960, 540));
}

TEST_F(RenderingTest, BloomFollowsTheVolumesAndItsSwitch) {
  camera();
  auto profile = [](float priority, float intensity) {
    Ref<Volume> volume = createObject("volume")->add<Volume>();
    volume->priority = priority;
    volume->profile = New<VolumeProfile>();
    auto bloom = New<Bloom>();
    bloom->intensity.set(intensity);
    volume->profile->settings = {bloom};
    return bloom;
  };
  // The volume of priority 2 is made first and still wins over the later one of priority 1, for
  // the intensity as well as for `optimized`.
  profile(2, 3)->optimized.set(true);
  profile(1, 0)->optimized.set(false);
  EXPECT_EQ(Volume::blended<Bloom>()->intensity.value, 3);
  EXPECT_EQ(frame().back(), "    draw the whole target with optimized bloom, pass 0");
  pictureSettings().bloom = false;
  EXPECT_EQ(frame(), Lines{"camera"});
}

TEST_F(RenderingTest, SettingsThatWereNeverMadeGradeNothing) {
  EXPECT_LT(distance(balanceFactors({}), Vec3::one), 1e-3f);
  EXPECT_EQ(gradingColors(LiftGammaGain()),
            (std::array<Vec4, 3>{{{}, {1, 1, 1, 0}, {1, 1, 1, 0}}}));
}

TEST_F(RenderingTest, TheMainLightCastsShadowsWhereNoFeatureDoes) {
  Ref<Camera> only = camera();
  Ref<CameraSettings> own = settings(only);
  cube("wall", {0, 0, 10});
  // Still drawn by the camera, but kept out of the shadow map. The cube at 900 stays out as well,
  // being too far off, which leaves the wall as the 1 shadow draw.
  cube("ghost", {0, 0, 10})->castsShadows = false;
  cube("far", {0, 0, 900});
  Ref<Light> sun = createObject("sun")->add<Light>();
  sun->kind = Light::Kind::Directional;
  sun->shadows = Light::Shadows::Soft;
  sun->transform()->setEulerAngles({50, 30, 0});
  PipelineAsset::setGraphics(New<PipelineAsset>());
  engine.step();
  auto passes = Rendering::passes();
  ASSERT_GT(passes.size(), 1);
  EXPECT_EQ(passes[1].name, "main light shadow");
  EXPECT_EQ(passes[1].targets, Lines{"_MainLightShadowmapTexture"});
  EXPECT_EQ(passes[1].draws, 1);
  EXPECT_FALSE(shaderGlobals().keyword("_MAIN_LIGHT_SHADOWS"));
  // The matrix leads from the world into the shadow map, where the covered space lies between 0
  // and 1 on all three axes. The middle of the wall has to land strictly inside.
  Mat4 toMap = shaderGlobals().get<std::vector<Mat4>>("_MainLightWorldToShadow").at(0);
  Vec3 inMap = transformPoint(toMap, {0, 0, 10});
  for (float place : {inMap.x, inMap.y, inMap.z}) EXPECT_TRUE(0 < place && place < 1) << place;
  // No shadow pass is made now, so the opaque pass comes straight after the camera's line, with
  // all 3 cubes.
  own->externalShadow = true;
  EXPECT_EQ(frame().at(1), "  opaque: 3 draws into screen");
}

}  // namespace
}  // namespace engine
