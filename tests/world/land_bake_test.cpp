/*
 * Checks when registered ground renderers are drawn into a shared texture, and when the shaders
 * are told to use that texture. A test changes one condition through the feature, the camera or
 * the shadow parameters, then lets a frame pass and counts the draws of the named pass. The count
 * itself advances a frame, so the order of the checks is part of each test: a bake shows up once,
 * and the frame after it is idle again.
 */
#include "client/render/features/enum_feature_mask.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/world/map/pages/inside_land_base_map_render_feature.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/device/device.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client::Vorn::Rendering {
namespace {

using Land = KBigWorldLandBakeRenderFeature;

// A camera that may take its ground from the texture, and one piece of land.
class LandBakeTest : public ClientTest {
 protected:
  LandBakeTest() {
    settings->features = EnumFeatureMask::BigWorldLandBake;
    Use(New<Land>());
    Land::Enable(true);
  }

  static void Use(const Ref<engine::RenderFeature>& feature) {
    auto asset = New<engine::PipelineAsset>();
    asset->features = {feature};
    engine::PipelineAsset::setGraphics(asset);
  }
  static Ref<engine::Renderer> NewLand() {
    auto land = engine::createObject("land")->add<engine::MeshRenderer>();
    land->mesh = New<engine::Mesh>();
    auto shader = New<engine::Shader>();
    shader->passes = {engine::Shader::surface};
    land->setSharedMaterial(New<engine::Material>(shader));
    return land;
  }
  // How many draws the pass makes in the next frame.
  int Draws(const std::string& pass = "BigWorldland Bake") {
    // The step comes first so that the list belongs to the new frame. Two calls in a row therefore
    // look at two different frames.
    engine.step();
    for (const engine::DrawnPass& one : engine::Rendering::passes()) {
      if (one.name == pass) return one.draws;
    }
    // A pass that isn't in the list counts as no draws, so 0 covers both a skipped pass and one
    // that drew nothing.
    return 0;
  }
  static bool IsShown() { return engine::shaderGlobals().keyword("_ENABLE_SCREENSPACE_LAND"); }

  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
  Ref<engine::CameraSettings> settings = camera->object()->add<engine::CameraSettings>();
  Ref<engine::Renderer> land = NewLand();
};

TEST_F(LandBakeTest, TheLandIsDrawnOnlyWhenSomebodyAsks) {
  Land::AddLand(land);
  // Adding the same renderer twice must not register it twice, or the next frame would make 2
  // draws.
  Land::AddLand(land);
  EXPECT_EQ(Draws(), 1);
  EXPECT_TRUE(IsShown());
  EXPECT_TRUE(engine::shaderGlobals().get<Ref<engine::Texture>>("_BigWorldLandRenderTexture"));
  EXPECT_EQ(Draws(), 0);
  EXPECT_TRUE(IsShown());
  Land::Bake();
  EXPECT_EQ(Draws(), 1);

  Land::Enable(false);
  EXPECT_FALSE(IsShown());
  Land::Bake();
  EXPECT_EQ(Draws(), 0);
  // Switching the feature on again is enough for a draw; no new request is made after it.
  Land::Enable(true);
  EXPECT_EQ(Draws(), 1);
  camera->target = engine::RenderTexture::temporary({64, 32});
  Land::Bake();
  EXPECT_EQ(Draws(), 0);
  // The exchange empties the camera's target before the texture is given back, so the camera never
  // points at a released one.
  engine::release(std::exchange(camera->target, none));
  EXPECT_EQ(Draws(), 1);
  Land::RemoveLand(land);
  Land::Bake();
  EXPECT_EQ(Draws(), 0);
}

TEST_F(LandBakeTest, LandThatComesOrGoesIsDrawnWithoutAWord) {
  Land::AddLand(land);
  EXPECT_EQ(Draws(), 1);
  Ref<engine::Renderer> late = NewLand();
  // A newcomer has the whole texture drawn again, hence 2 draws and not 1.
  Land::AddLand(late);
  EXPECT_EQ(Draws(), 2);
  Land::RemoveLand(late);
  EXPECT_EQ(Draws(), 1);
  Land::RemoveLand(land);
  EXPECT_EQ(Draws(), 0);
  EXPECT_FALSE(IsShown());
}

TEST_F(LandBakeTest, OtherPlacesDontShowTheWorldsLand) {
  Land::AddLand(land);
  EXPECT_EQ(Draws(), 1);
  settings->features = 0;
  Land::Clear();
  EXPECT_EQ(Draws(), 0);
  EXPECT_FALSE(IsShown());
}

TEST_F(LandBakeTest, APictureOfAnotherSizeGetsItsLandAnew) {
  Land::AddLand(land);
  EXPECT_EQ(Draws(), 1);
  // The texture takes the size of the screen. A new size costs one bake without a request, and the
  // frame after that is idle.
  engine::device().screen = {800, 600};
  EXPECT_EQ(Draws(), 1);
  EXPECT_EQ(Land::m_Params()->m_LandRenderTexture->width, 800);
  EXPECT_EQ(Draws(), 0);
}

TEST_F(LandBakeTest, APauseEndsWithItsLastReason) {
  Land::AddLand(land);
  Draws();
  Land::AddPauseBakeKey(PauseBakeKey::EnvChange);
  // A reason counts once however often it is given: the single removal below takes EnvChange away,
  // and only CameraShake still holds the pause.
  Land::AddPauseBakeKey(PauseBakeKey::EnvChange);
  Land::AddPauseBakeKey(PauseBakeKey::CameraShake);
  EXPECT_EQ(Draws(), 0);
  EXPECT_FALSE(IsShown());
  Land::Bake();  // the pause uses this request up
  EXPECT_EQ(Draws(), 0);
  Land::RemovePauseBakeKey(PauseBakeKey::EnvChange);
  EXPECT_EQ(Draws(), 0);
  Land::RemovePauseBakeKey(PauseBakeKey::CameraShake);
  EXPECT_EQ(Draws(), 1);
  // Removing a reason that is no longer held must not start another bake.
  Land::RemovePauseBakeKey(PauseBakeKey::CameraShake);
  EXPECT_EQ(Draws(), 0);
}

TEST_F(LandBakeTest, MovingShadowsPutTheBakeOff) {
  Land::AddLand(land);
  KMixDirectionShadowParams& shadow = *KMixDirectionShadowFeatureRender::K_Params();
  shadow.ConfigDynamicPass = shadow.UseConfigDynamicPass = true;
  EXPECT_EQ(Draws(), 0);
  EXPECT_FALSE(IsShown());
  shadow.UseConfigDynamicPass = false;
  EXPECT_EQ(Draws(), 1);
}

TEST_F(LandBakeTest, OnlyCamerasThatShowTheWorldBake) {
  Land::AddLand(land);
  settings->features = 0;
  EXPECT_EQ(Draws(), 0);
  settings->features = EnumFeatureMask::BigWorldLandBake;
  Land::ConfigEnable(false);
  EXPECT_EQ(Draws(), 0);
  Land::ConfigEnable(true);
  EXPECT_EQ(Draws(), 1);
}

TEST_F(LandBakeTest, TooManyLandsAreAnErrorAndDrawnAllTheSame) {
  for (int i = 0; i < 6; ++i) Land::AddLand(NewLand());
  Land::AddLand(land);
  // The renderer dies without RemoveLand, so the feature has to cope with a dead reference among
  // its lands and draw the six others.
  engine::destroy(land->object());
  engine.step();
  Land::Bake();
  engine.expectError("地块数量超过上线");
  EXPECT_EQ(Draws(), 6);
}

TEST_F(LandBakeTest, ChosenRenderersHaveAMapOfTheirOwn) {
  // This replaces the pipeline asset from the constructor, so the feature under test is the only
  // one in it.
  Use(New<InsideLandBaseMapRenderFeature>());
  EXPECT_EQ(Draws("Create InsideLandBaseMap"), 0);
  InsideLandBaseMapRenderFeature::k_Params()->objectRenders.push_back(land);
  EXPECT_EQ(Draws("Create InsideLandBaseMap"), 1);
}

}  // namespace
}  // namespace client::Vorn::Rendering
