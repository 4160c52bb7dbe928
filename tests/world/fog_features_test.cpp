/*
 * Runs the fog's render features, its soft edge texture and its picture for the interface in a
 * small pipeline, and reads back the passes, draw counts, targets and shader globals that the test
 * engine recorded. A test installs features with Use, starts the fog, then lets Next run a frame
 * and look up a pass by name. Shader globals outlive a frame, so some checks depend on what an
 * earlier frame of the same test left set.
 */
#include "client/render/features/enum_feature_mask.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/world/fog/big_world_genarate_fog_map_feature_render.h"
#include "client/world/fog/kfog_mask_render_feature.h"
#include "client/world/fog/kfog_render_pass_feature.h"
#include "client/world/fog/render_dense_fog_to_image.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "tests/world/fog_fixture.h"

namespace client {
namespace {

using Vorn::Rendering::BigWorldGenarateFogMapFeatureRender;
using Vorn::Rendering::EnumFeatureMask;
using Vorn::Rendering::KFogMaskRenderFeature;
using Vorn::Rendering::KFogRenderPassFeature;
using Vorn::Rendering::KMixDirectionShadowFeatureRender;

class FogFeaturesTest : public FogTest {
 protected:
  static void Use(const std::vector<Ref<engine::RenderFeature>>& features) {
    auto asset = New<engine::PipelineAsset>();
    asset->features = features;
    engine::PipelineAsset::setGraphics(asset);
  }
  static Ref<engine::Shader> Shader() {
    auto shader = New<engine::Shader>();
    shader->passes = {"Surface"};
    return shader;
  }
  // What the camera drew in a pass of the next frame.
  engine::DrawnPass Next(const std::string& pass) {
    frame();
    for (const engine::DrawnPass& one : engine::Rendering::passes()) {
      if (one.name == pass) return one;
    }
    // A pass that did not run gives an empty record, which the tests read as zero draws.
    return {};
  }

  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
  // Members are built in the order of their declaration, so the camera has to stand above the
  // settings that are added to its object.
  Ref<engine::CameraSettings> settings = camera->object()->add<engine::CameraSettings>();
};

TEST_F(FogFeaturesTest, TheWorldsCameraGetsAPictureOfTheFog) {
  auto feature = New<BigWorldGenarateFogMapFeatureRender>();
  feature->m_Settins.fogMaterial = New<engine::Material>(Shader());
  auto shadows = New<KMixDirectionShadowFeatureRender>();
  shadows->m_Settings.useScreenSpaceShadow = true;  // without this there is no such shadow
  shadows->m_Settings.CopyDepthShader = Shader();
  Use({shadows, feature});
  settings->externalShadow = true;
  EXPECT_EQ(Next("Create FogMap").draws, 0);
  // The replacement reads the global band when it is called, so lookFrom can change the height
  // later by setting that one variable.
  Run("band = 0  Client.Replace(Client.LodManager, 'GetCurLod', function() return { Id = band } "
      "end)");
  auto lookFrom = [this](int band) {
    Run("band = " + std::to_string(band));
    frame();
  };
  StartFogged();
  lookFrom(0);  // low down the mask is hidden, also when its materials come later
  frames(5);
  EXPECT_EQ(Next("Create FogMap").draws, 0);
  // Band 7 lies above the fixture's MaskVisibleLod of 6, so the mask takes over and the pass draws
  // once into its texture.
  lookFrom(7);
  engine::DrawnPass drawn = Next("Create FogMap");
  EXPECT_EQ(drawn.draws, 1);
  EXPECT_EQ(drawn.targets, std::vector<std::string>{"_FogMapTexture"});
  // The other cameras don't get the fog's keyword.
  EXPECT_FALSE(engine::shaderGlobals().keyword("_DECAl_ON"));

  lookFrom(0);
  EXPECT_EQ(Next("Create FogMap").draws, 0);
  fog->Stop();
  EXPECT_FALSE(BigWorldGenarateFogMapFeatureRender::K_Params()->fogRender);
}

TEST_F(FogFeaturesTest, OtherCamerasAreFreedFromTheWorldsFog) {
  auto feature = New<KFogMaskRenderFeature>();
  auto white = New<engine::Texture>();
  feature->m_Settings.defaultFogMask = white;
  Use({feature});
  StartFogged();
  frames(5);  // the fog's materials have to be loaded
  Next("Set FogMaskDefault");
  EXPECT_TRUE(engine::shaderGlobals().keyword("_MASK_ON"));
  // With the FOGMASK bit this camera swaps the world's mask for the plain default texture and
  // turns the keyword off. Both are shader globals, so they stay that way in later frames until
  // something sets them back.
  settings->features = EnumFeatureMask::FOGMASK;
  Next("Set FogMaskDefault");
  EXPECT_FALSE(engine::shaderGlobals().keyword("_MASK_ON"));
  EXPECT_EQ(engine::shaderGlobals().get<Ref<engine::Texture>>("_FogMaskTex"), white);
  EXPECT_EQ(engine::shaderGlobals().get<int>("_MIRROR_NO_SHADOW"), -1);
  settings->features = 0;
  fog->RecoveryFog();
  Next("Set FogMaskDefault");
  EXPECT_TRUE(engine::shaderGlobals().keyword("_MASK_ON"));
  EXPECT_NE(engine::shaderGlobals().get<Ref<engine::Texture>>("_FogMaskTex"), white);
}

TEST_F(FogFeaturesTest, TheSoftEdgeOfTheMaskFitsThePicture) {
  Use({});
  Run("local camera = Client.engine.SceneObject.find('camera'):component('Camera') "
      "Client.Replace(Client.CameraManager, 'GetBigWorldCamera', function() return camera end) "
      "Client.Replace(Client.LodManager, 'GetCurLod', function() return { Id = 7 } end)");
  StartFogged();
  // A quarter of the width is expected, 200 for the wide screen and then 100 for the tall one, so
  // the texture has to follow a change of the screen.
  for (engine::Vec2i screen : {engine::Vec2i{800, 400}, {400, 800}}) {
    engine::device().screen = screen;
    frames(5);
    auto edge = engine::shaderGlobals().get<Ref<engine::Texture>>("_SoftFogMask");
    ASSERT_TRUE(edge);
    EXPECT_EQ(edge->width, screen.x / 4);
  }
  fog->Stop();  // a stopped fog gives its texture back
}

TEST_F(FogFeaturesTest, FogOverTheWholePictureNeedsItsShader) {
  auto feature = New<KFogRenderPassFeature>();
  feature->m_Settings.screenSpaceShader = Shader();
  Use({feature});
  EXPECT_EQ(Next("Screen Space Fog").draws, 0);
  settings->features = EnumFeatureMask::ScreenSpaceFog;
  EXPECT_EQ(Next("Screen Space Fog").draws, 1);
  engine.expectError("Missing shader. KFogRenderPassFeature render pass will not execute.");
  Use({New<KFogRenderPassFeature>()});
  EXPECT_EQ(Next("Screen Space Fog").draws, 0);
}

TEST_F(FogFeaturesTest, AnImageShowsASquareOfTheMask) {
  Ref<engine::SceneObject> object = engine::createObject("map");
  object->add<engine::RawImage>()->setMaterial(New<engine::Material>());
  StartFogged();
  Ref<RenderDenseFogToImage> map = object->add<RenderDenseFogToImage>();
  map->RefershFogArena(3, 4, 8);
  // The area has a border of two points before the world: (3, 4) becomes (5, 6), followed by the
  // side of 8 and the 20 points of the area's side.
  EXPECT_EQ(map->UIDenseFogMat->get<engine::Vec4>("_MaskPos"), (engine::Vec4{5, 6, 8, 20}));

  Ref<engine::SceneObject> hidden = engine::createObject("never shown");
  hidden->setActive(false);
  hidden->add<engine::RawImage>()->setMaterial(New<engine::Material>());
  map = hidden->add<RenderDenseFogToImage>();
  // The component is told its square while its object is inactive. The request has to be kept
  // until activation, since the material is looked at afterwards.
  map->RefershFogArena(3, 4, 8);
  hidden->setActive(true);
  EXPECT_EQ(map->UIDenseFogMat->get<engine::Vec4>("_MaskPos"), (engine::Vec4{5, 6, 8, 20}));
}

}  // namespace
}  // namespace client
