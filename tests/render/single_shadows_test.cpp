/*
 * Runs the per-object shadow features in whole frames of a test engine and compares what was
 * recorded: the steps, targets and draw counts of two passes, and the places and matrices held by
 * the helper's implementation. The fixture puts both features into one pipeline asset; renderers
 * go in through the shared helper, and the next frame gives each group that finds room one slice
 * of the atlas. A frame is stepped before renderers are registered, because the first one makes
 * the atlas, and another before places or matrices are read. Tests that change feature settings
 * later take the asset out and put it back.
 */
#include <algorithm>

#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/render/shadows/per_object_shadow_renderer_feature.h"
#include "client/render/shadows/per_object_shadow_resolve_renderer_feature.h"
#include "engine/assets/builtin.h"
#include "engine/frame/debug.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client::Vorn::RenderFeature {
namespace {

using engine::Vec3;
using Lines = std::vector<std::string>;

// A camera at the origin that looks forward, with both features, and heroes in front of it.
class SingleShadowsTest : public ClientTest {
 protected:
  // The member initialisers have made the features and the cube before this body runs, so their
  // settings can be filled here.
  SingleShadowsTest() {
    camera = engine::createObject("camera")->add<engine::Camera>();
    settings = camera->object()->add<engine::CameraSettings>();
    settings->externalShadow = true;
    drawing->perObjectShadowSettings.depthMaterial = MaterialOf("Depth");
    resolving->perObjectShadowResolveSettings.resolveMat = MaterialOf("Resolve");
    engine::PipelineAsset::setGraphics(asset = AssetOf(drawing, resolving));
    helper = PerObjectShadowHelper::Instance();
    // Two opposite corners are enough for a box of side 1 around the object's own position.
    cube->vertices = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
  }

  // The name given here is what the recorded steps show, as in "draw hero with Depth".
  static Ref<engine::Material> MaterialOf(const std::string& name) {
    auto shader = New<engine::Shader>();
    shader->passes = {"Surface"};
    auto material = New<engine::Material>(shader);
    material->setName(name);
    return material;
  }

  static Ref<engine::PipelineAsset> AssetOf(const Ref<engine::RenderFeature>& first,
                                            const Ref<engine::RenderFeature>& second = none) {
    auto made = New<engine::PipelineAsset>();
    made->features = {first, second};
    return made;
  }

  // The default place is ten units ahead of the camera, so a hero is seen unless a test moves it.
  // Several heroes may share a name and a place.
  Ref<engine::Renderer> Hero(const std::string& name, const Vec3& place = {0, 0, 10}) {
    auto renderer = engine::createObject(name)->add<engine::MeshRenderer>();
    renderer->mesh = cube;
    renderer->transform()->setPosition(place);
    return renderer;
  }

  // The helper writes the id through its second argument. It stays 0 when no slice was given,
  // which the tests for a full atlas and for unusable sizes rely on.
  int Register(const std::vector<Ref<engine::Renderer>>& renderers, int scale = 1) {
    int id = 0;
    helper->RegisterSliceData(renderers, id, scale);
    return id;
  }

  // The steps of a pass in the next frame, or nothing when it didn't run.
  Lines Steps(const std::string& pass) {
    // Every call runs a whole frame. To look at another pass of the same frame, use Last, which
    // steps nothing.
    engine.step();
    return Last(pass).steps;
  }
  // A pass that didn't run comes back as an empty value, so its steps can be tested for emptiness,
  // while at() on them throws.
  static engine::DrawnPass Last(const std::string& pass) {
    for (engine::DrawnPass& drawn : engine::Rendering::passes()) {
      if (drawn.name == pass) return drawn;
    }
    return {};
  }

  // Offsets and sizes of all shadows that have a place in the atlas, in order.
  std::vector<engine::RectInt> Places() {
    engine.step();
    std::vector<engine::RectInt> places;
    // Slices that are registered but out of view or without room are not in this list, so its size
    // can be below the number of registrations.
    for (const Ref<SliceData>& slice : helper->Impl()->ValidList) places.push_back(slice->place);
    return places;
  }

  static constexpr const char* draw = "PerObjectShadowPass";
  static constexpr const char* resolve = "PerObjectShadowResolvePass";

  Ref<engine::Camera> camera;
  Ref<engine::CameraSettings> settings;
  Ref<PerObjectShadowRendererFeature> drawing = New<PerObjectShadowRendererFeature>();
  Ref<PerObjectShadowResolveRendererFeature> resolving =
      New<PerObjectShadowResolveRendererFeature>();
  // Kept so that a test can put the same asset back after taking it out.
  Ref<engine::PipelineAsset> asset;
  Ref<PerObjectShadowHelper> helper;
  Ref<engine::Mesh> cube = New<engine::Mesh>();
};

// Each Register call makes one slice, so hero and sword share the first viewport and boss gets the
// second. The hidden renderer is disabled after it was registered, and is still left out of the
// draws.
TEST_F(SingleShadowsTest, AllSlicesComeIntoThePictureInOneDraw) {
  engine.step();  // the first frame makes the atlas
  Ref<engine::Renderer> sword = Hero("sword"), hidden = Hero("hidden");
  Register({Hero("hero"), sword, hidden});
  Register({Hero("boss")});
  hidden->setEnabled(false);
  // The second viewport starts at 128 but is 122 wide, so 6 texels stay free between neighbours.
  // The matrices are set once for each slice and once more after the last draw.
  EXPECT_EQ(
      Steps(draw),
      (Lines{"take _PerObjectShadowAtlas, 512 x 512", "target _PerObjectShadowAtlas",
             "clear depth and colour to {\"r\":0,\"g\":0,\"b\":0,\"a\":1}",
             "begin PerObjectShadowPass", "viewport {\"x\":0,\"y\":0,\"width\":122,\"height\":122}",
             "view and projection", "draw hero with Depth", "draw sword with Depth",
             "viewport {\"x\":128,\"y\":0,\"width\":122,\"height\":122}", "view and projection",
             "draw boss with Depth", "view and projection", "end PerObjectShadowPass"}));
  EXPECT_EQ(Last(resolve).draws, 1);
  EXPECT_EQ(Last(resolve).targets, Lines{"screen"});
  // The number after x counts the slices, not the three renderers drawn. The expected text is 43
  // characters long, so whatever follows it in the step is not compared.
  EXPECT_EQ(Last(resolve).steps.at(2).substr(0, 43), "draw Frustum Cube x 2 with Resolve, pass 0,");
}

// The camera setting works from the next frame on, without putting the asset in again. With no
// slices the resolving pass doesn't run, though the atlas is still drawn.
TEST_F(SingleShadowsTest, OnlyBaseCamerasWithExternalShadowsTakePart) {
  EXPECT_FALSE(Steps(draw).empty());  // the atlas is there for shaders, also without objects
  EXPECT_TRUE(Last(resolve).steps.empty());
  settings->externalShadow = false;
  EXPECT_TRUE(Steps(draw).empty());
}

// With this flag the resolving pass takes a texture of its own and targets it in place of the
// screen.
TEST_F(SingleShadowsTest, ATextureIsDarkenedInstead) {
  resolving->perObjectShadowResolveSettings.resolveToRenderTexture = true;
  engine.step();
  Register({Hero("hero")});
  EXPECT_EQ(Steps(resolve).at(0), "take _ScreenSpaceShadowMap, 1920 x 1080");
  EXPECT_EQ(Last(resolve).targets, Lines{"_ScreenSpaceShadowMap"});
}

TEST_F(SingleShadowsTest, EachPointOfAnObjectFallsIntoItsSlice) {
  engine.step();
  Register({Hero("first")});
  // Registered second, so its data has index 1 in all the arrays read below.
  Register({Hero("hero", {2, 0, 10})});
  engine.step();
  const PerObjectShadowImpl& atlas = *helper->Impl();
  ASSERT_EQ(atlas.WorldToAtlasUVMatrixArray().size(), 2u);
  const engine::Mat4& toAtlas = atlas.WorldToAtlasUVMatrixArray()[1];
  engine::Vec4 part = atlas.SliceUVOffsetExtendArray()[1];
  // The second slice starts at texel 128 of 512, which is 0.25, and is 122 texels wide and high.
  EXPECT_EQ(part, (engine::Vec4{0.25f, 0, 122 / 512.f, 122 / 512.f}));
  Vec3 center = transformPoint(toAtlas, {2, 0, 10});
  // The middle of the object lands in the middle of its slice: 0.25 + 0.2383 / 2 is about 0.369.
  EXPECT_NEAR(center.x, part.x + part.z / 2, 1e-5f);
  EXPECT_NEAR(center.y, part.y + part.w / 2, 1e-5f);
  EXPECT_NEAR(center.z, 0, 1e-5f);
  // A point that lies further along the light is deeper in the map, and at the same place.
  Vec3 light = engine::fromEuler(50, -30, 0) * Vec3::forward;
  Vec3 behind = transformPoint(toAtlas, Vec3{2, 0, 10} + light * 0.5f);
  EXPECT_GT(behind.z, 0.1f);
  EXPECT_NEAR(behind.x, center.x, 1e-5f);
  // The cube around what may be darkened begins where the object does, and goes on behind it.
  const engine::Mat4& frustum = atlas.FrustumLocalToWorldMatrixArray()[1];
  // The local origin of the cube lies at depth -1, while the middle of the object lies at 0.
  EXPECT_NEAR(transformPoint(toAtlas, transformPoint(frustum, {})).z, -1, 1e-5f);
  Vec3 depth = transformDirection(frustum, Vec3::forward);
  // The object's box is only about 1.73 long from corner to corner, so a length above 4 reaches
  // well past it.
  EXPECT_GT(length(depth), 4);
  // The light vector has length 1, so the dot product equals the length of depth only when both
  // point the same way.
  EXPECT_NEAR(dot(depth, light), length(depth), 1e-4f);
}

// The loaded asset replaces the one from the fixture, so the draws come from the features and
// materials set up in that asset.
TEST_F(SingleShadowsTest, TheSampleDrawsThem) {
  engine::device().dataFolder = "content";
  engine::device().packageFolder = "content/package";
  asset = engine::Builtin::load<engine::PipelineAsset>("Pipeline/Standard");
  engine::PipelineAsset::setGraphics(asset);
  engine.step();
  Register({Hero("hero")});
  engine.step();
  EXPECT_EQ(Last(draw).draws, 1);
  EXPECT_EQ(Last(resolve).draws, 1);
}

// Slices of 128 in an atlas of 512 give 4 x 4 places. Index 5, for example, goes to column 5 % 4 =
// 1 and row 5 / 4 = 1, at (128, 128).
TEST_F(SingleShadowsTest, SixteenObjectsFillTheAtlasRowByRow) {
  engine.step();
  std::vector<int> ids;
  for (int i = 0; i < 16; ++i) ids.push_back(Register({Hero("hero")}));
  EXPECT_EQ(Register({Hero("late")}), 0);
  std::vector<engine::RectInt> places = Places();
  ASSERT_EQ(places.size(), 16u);
  for (int i = 0; i < 16; ++i) {
    EXPECT_EQ(places[i], (engine::RectInt{i % 4 * 128, i / 4 * 128, 122, 122}));
  }
  helper->UnRegisterSliceData(ids[3]);
  // An id that was not given out changes nothing; 15 slices are still registered.
  helper->UnRegisterSliceData(12345678);
  // The new id is above all earlier ones, so the freed id is not given out again.
  EXPECT_GT(Register({Hero("late")}, 2), ids.back());
  places = Places();  // the last shadows don't fit beside the large one
  // At scale 2 a slice covers four places and leaves 12, so 12 of the 15 small slices stay and
  // three get none.
  EXPECT_EQ(places.size(), 13u);
  // The large slice comes first although it was registered last. It is 250 wide, which leaves the
  // same 6 texels of its 256 free.
  EXPECT_EQ(places[0], (engine::RectInt{0, 0, 250, 250}));
  EXPECT_EQ(places[1], (engine::RectInt{256, 0, 122, 122}));
  helper->Clear();
  EXPECT_TRUE(Steps(resolve).empty());
}

TEST_F(SingleShadowsTest, WhatTheCameraDoesNotSeeLeavesItsPlaceToOthers) {
  engine.step();
  // Behind the camera, so the boss gets the first place although it was registered later. Once the
  // hero is moved into view it has a place again without a new registration.
  Ref<engine::Renderer> hero = Hero("hero", {0, 0, -50});
  Register({hero});
  Register({Hero("boss")});
  EXPECT_EQ(Places(), (std::vector<engine::RectInt>{{0, 0, 122, 122}}));
  EXPECT_EQ(helper->Impl()->ValidSliceCount(), 1);
  hero->transform()->setPosition({0, 0, 10});
  EXPECT_EQ(Places().size(), 2u);
}

TEST_F(SingleShadowsTest, AHugeGapLeavesATexel) {
  // Set before the first frame, so the atlas is made with it. The place shrinks to 1 x 1 and not
  // to an empty or negative size.
  drawing->perObjectShadowSettings.padding = 1;
  engine.step();
  Register({Hero("hero")});
  EXPECT_EQ(Places(), (std::vector<engine::RectInt>{{0, 0, 1, 1}}));
}

TEST_F(SingleShadowsTest, SettingsWithoutASliceDrawNothing) {
  // Zero, a slice larger than the atlas of 512, and a negative size: each leaves the pass without
  // steps and the registration with id 0.
  for (int size : {0, 1024, -128}) {
    drawing->perObjectShadowSettings.sliceResolution = size;
    // Taking the asset out and putting it back makes the features take up the changed settings.
    engine::PipelineAsset::setGraphics(none);
    engine::PipelineAsset::setGraphics(asset);
    EXPECT_TRUE(Steps(draw).empty()) << size;
    EXPECT_EQ(Register({Hero("hero")}), 0);
  }
}

TEST_F(SingleShadowsTest, TheMainLightTurnsShadowsWhenTheSettingsSaySo) {
  // The forward axis of the first slice's frustum, in the world, is the direction that its shadow
  // falls.
  auto direction = [&] {
    engine.step();
    return normalized(
        transformDirection(helper->Impl()->FrustumLocalToWorldMatrixArray().at(0), Vec3::forward));
  };
  engine.step();
  Register({Hero("hero")});
  // This direction has no effect yet, because the settings still use their own angles. It is kept
  // while the asset is exchanged below, and then 90 degrees about x turn forward straight down.
  helper->SetMainLightDirection({90, 0, 0});
  EXPECT_EQ(direction(), engine::fromEuler(50, -30, 0) * Vec3::forward);
  drawing->perObjectShadowSettings.lightDirectionFrom =
      PerObjectShadowSettings::LightDirectionFrom::MainDirectionalLight;
  engine::PipelineAsset::setGraphics(none);
  engine::PipelineAsset::setGraphics(asset);
  EXPECT_EQ(direction(), -Vec3::up);
}

TEST_F(SingleShadowsTest, AColourReachesTheMaterialOnce) {
  Ref<engine::Material> material = resolving->perObjectShadowResolveSettings.resolveMat;
  helper->SetShadowColor({0, 0, 0, 0.5f});  // the colour is set before anything is drawn
  engine.step();
  EXPECT_EQ(material->get<engine::Color>("_ShadowColor").a, 0.5f);
  // Overwritten by hand to see whether the next frame writes the colour again. It must not, so the
  // alpha stays 1.
  material->set("_ShadowColor", engine::Color::white);
  engine.step();
  EXPECT_EQ(material->get<engine::Color>("_ShadowColor").a, 1);
}

// The bounds of a skinned mesh are as much too large as its bones are scaled.
TEST_F(SingleShadowsTest, SkinnedObjectsAreMeasuredByTheirBones) {
  engine.step();
  auto hero = engine::createObject("hero")->add<engine::SkinnedRenderer>();
  hero->mesh = cube;
  hero->rootBone = hero->transform();
  // The negative x also checks that only the size of the scale counts, not its sign. The frustum
  // must equal that of the unscaled hero at the same place.
  hero->transform()->setLocalScale({-4, 4, 4});
  hero->transform()->setPosition({0, 0, 10});
  Register({hero});
  Register({Hero("same")});
  engine.step();
  const auto& frustums = helper->Impl()->FrustumLocalToWorldMatrixArray();
  for (int i = 0; i < 16; ++i) EXPECT_NEAR(frustums.at(0).m[i], frustums.at(1).m[i], 1e-4f);
}

TEST_F(SingleShadowsTest, ShadowsOutliveAnotherPipelineAsset) {
  engine.step();
  int hero = Register({Hero("hero")}), boss = Register({Hero("boss")});
  helper->SetShadowColor({0, 0, 0, 0.5f});
  engine.step();
  auto other = New<PerObjectShadowResolveRendererFeature>();
  Ref<engine::Material> material = MaterialOf("Other");
  other->perObjectShadowResolveSettings.resolveMat = material;
  // The quality asset goes before the graphics asset while it is set, and setting none brings the
  // graphics asset back.
  engine::PipelineAsset::setQuality(AssetOf(New<PerObjectShadowRendererFeature>(), other));
  EXPECT_EQ(Places().size(), 2u);
  // The colour was set before this feature existed, and its material must still receive it.
  EXPECT_EQ(material->get<engine::Color>("_ShadowColor").a, 0.5f);
  // Removed while the other asset is in use; the change must still hold when the first asset
  // returns.
  helper->UnRegisterSliceData(boss);
  engine::PipelineAsset::setQuality(New<engine::PipelineAsset>());
  EXPECT_TRUE(Steps(draw).empty());
  engine::PipelineAsset::setQuality(none);
  EXPECT_EQ(Places().size(), 1u);
  EXPECT_EQ(helper->Impl()->ValidList.at(0)->ID, hero);
}

TEST_F(SingleShadowsTest, WhatIsGoneIsLeftOut) {
  engine.step();
  Ref<engine::Renderer> hero = Hero("hero");
  Register({hero, Hero("sword")});
  // An empty group is accepted and adds no draw.
  Register({});
  engine::destroyNow(hero->object());
  EXPECT_EQ(std::ranges::count(Steps(draw), "draw sword with Depth"), 1);
  EXPECT_EQ(Last(draw).draws, 1);
  engine::destroyNow(drawing->perObjectShadowSettings.depthMaterial);
  engine::destroyNow(resolving->perObjectShadowResolveSettings.resolveMat);
  // No frame has run since the materials were destroyed, so this still reads the earlier one. The
  // next Steps call runs the frame without them.
  EXPECT_EQ(Last(draw).draws, 1);
  EXPECT_TRUE(Steps(resolve).empty());
  EXPECT_EQ(Last(draw).draws, 0);
}

// A feature that destroys its camera before the atlas is drawn.
class EndingFeature final : public engine::RenderFeature {
 public:
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>&) override {
    class Pass final : public engine::RenderPass {
     public:
      // This event puts the pass ahead of the atlas pass, so the passes after it in the same frame
      // run without their camera.
      Pass() : RenderPass("end", engine::DrawEvent::BeforeShadows) {}
      void execute(const Ref<engine::DrawContext>&, const Ref<engine::FrameData>& frame) override {
        engine::destroyNow(frame->camera->object());
      }
    };
    passes.push_back(New<Pass>());
  }
};

TEST_F(SingleShadowsTest, ACameraMayGoWhileItDraws) {
  engine.step();
  Register({Hero("hero")});
  asset->features.push_back(New<EndingFeature>());
  // The added feature joins in once the asset has been put in again.
  engine::PipelineAsset::setGraphics(none);
  engine::PipelineAsset::setGraphics(asset);
  EXPECT_FALSE(Steps(draw).empty());
  // Same frame as the line above: the resolving pass must still draw although the camera's object
  // is already gone.
  EXPECT_EQ(Last(resolve).draws, 1);
}

TEST_F(SingleShadowsTest, TheDebugDisplayListsTheSlices) {
  engine.step();
  std::string id = std::to_string(Register({Hero("hero")}));
  engine.step();
  // Nothing is shown until the statistics are switched on, even with a slice registered.
  EXPECT_TRUE(engine::DebugDisplay::takeLabels().empty());
  helper->onscreenStatistics = true;
  engine.step();
  EXPECT_EQ(engine::DebugDisplay::takeLabels(),
            (Lines{"-- Per Object Shadow ---", "AtlasRes: (512, 512)", "ObjectCount: 1",
                   " - " + id + ", res: (122, 122)", ""}));
}

}  // namespace
}  // namespace client::Vorn::RenderFeature
