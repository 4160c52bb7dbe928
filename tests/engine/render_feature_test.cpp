/*
 * Lets render features add passes to the frame and checks when they run, what a failure costs and
 * how long the features live. Setting a PipelineAsset puts its features to work: on the next frame
 * they are created, and in every frame addPasses fills the list of passes, which run in the order
 * of their events. The passes and features of the tests write into notes, and next returns the
 * notes of a single frame. Rendering::record gives the drawing commands as text for closer checks.
 */
#include "engine/pipeline/render_feature.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/assets/bundle.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

using Lines = std::vector<std::string>;

Lines notes;  // features write to the end of the engine

// A pass that writes down what happens to it.
class NotingPass final : public RenderPass {
 public:
  using RenderPass::RenderPass;

  void configure(const Ref<CommandBuffer>& buffer,
                 const RenderTexture::Description& camera) override {
    // The texture gets the pass's own name and twice the size of the camera's picture. It is found
    // again under that name among the shader globals, 3840 wide for a camera of 1920.
    buffer->takeTarget(name(), {camera.size * 2});
    drawInto(name(), Color::black);
  }
  void execute(const Ref<DrawContext>&, const Ref<FrameData>&) override {
    notes.push_back(name());
    taken_ = shaderGlobals().get<Ref<Texture>>(name());
    EXPECT_EQ(taken_->width, 3840);
    // The exception comes after the note and the texture, so a failing pass leaves something
    // behind that has to be cleaned up.
    if (name() == "bad") throw std::runtime_error("no luck");
  }
  void frameCleanup(const Ref<CommandBuffer>&) override { notes.push_back(name() + " cleans up"); }
  // The pass has not let go of its texture itself, so an empty reference here means that the
  // texture was given back.
  void finishStack() override { EXPECT_FALSE(taken_); }

 private:
  Ref<Texture> taken_;
};

class NotingFeature final : public RenderFeature {
 public:
  using Passes = std::vector<std::pair<const char*, DrawEvent>>;
  explicit NotingFeature(Passes passes = {}) : passes_(std::move(passes)) {}

  void create(const Ref<PipelineAsset>&) override { notes.push_back("create"); }
  void addPasses(PassList& passes, const Ref<FrameData>&) override {
    for (auto [name, event] : passes_) passes.push_back(New<NotingPass>(name, event));
  }
  void dispose() override { notes.push_back("dispose"); }

 private:
  Passes passes_;
};

class RenderFeatureTest : public EngineTest {
 protected:
  Lines next() {
    notes.clear();
    engine.step();
    // The notes are returned as a copy, so they also tell what happens after the frame until the
    // next call clears them.
    return notes;
  }
};

TEST_F(RenderFeatureTest, PassesRunByEventAndAFailureCostsOne) {
  createObject("camera")->add<Camera>()->clear = Camera::Clear::Nothing;
  auto asset = New<PipelineAsset>();
  using Passes = NotingFeature::Passes;
  // The pass called bad is listed after late but has the earlier event, so it runs first. The
  // passes late and second share an event and keep the order of their features. The empty entry
  // between the features is passed over.
  asset->features = {
      New<NotingFeature>(Passes{{"late", DrawEvent::AfterSky}, {"bad", DrawEvent::BeforeShadows}}),
      none, New<NotingFeature>(Passes{{"second", DrawEvent::AfterSky}})};
  PipelineAsset::setGraphics(asset);
  engine.expectError("no luck");
  // The failure of bad stops neither the other two passes nor its own cleanup.
  EXPECT_EQ(next(), (Lines{"create", "create", "bad", "late", "second", "bad cleans up",
                           "late cleans up", "second cleans up"}));
  EXPECT_EQ(Rendering::record().at(2), "    take bad, 3840 x 2160");
  EXPECT_EQ(Rendering::record().at(3), "    target bad");
}

// Destroys whatever is called "wall" while the camera draws.
class DemolishingFeature final : public RenderFeature {
 public:
  void addPasses(PassList& passes, const Ref<FrameData>&) override {
    struct Demolition final : RenderPass {
      using RenderPass::RenderPass;
      void execute(const Ref<DrawContext>&, const Ref<FrameData>&) override {
        destroyNow(findObject("wall"));
      }
    };
    // The wall is still there when the frame begins and goes just before the opaque objects are
    // drawn, so the renderer must cope with an object that has vanished since.
    passes.push_back(New<Demolition>("demolition", DrawEvent::BeforeOpaques));
  }
};

TEST_F(RenderFeatureTest, WhatIsDestroyedMeanwhileIsLeftOut) {
  createObject("camera")->add<Camera>();
  auto shader = New<Shader>();
  for (const char* name : {"wall", "tower"}) {
    Ref<MeshRenderer> renderer = createObject(name)->add<MeshRenderer>();
    renderer->transform()->setPosition({0, 0, 10});
    renderer->setSharedMaterial(New<Material>(shader));
  }
  auto asset = New<PipelineAsset>();
  asset->features = {New<DemolishingFeature>()};
  PipelineAsset::setGraphics(asset);
  engine.step();
  Lines record = Rendering::record();
  // The tower must be drawn exactly once, although the object beside it was destroyed in the
  // middle of the frame.
  EXPECT_EQ(std::ranges::count(record, "    draw Surface: tower"), 1);
}

TEST_F(RenderFeatureTest, FeaturesLiveAsLongAsTheirAssetIsInUse) {
  createObject("camera")->add<Camera>();
  auto make = [&] {
    auto asset = New<PipelineAsset>();
    asset->features = {New<NotingFeature>()};
    return asset;
  };
  Ref<PipelineAsset> first = make(), second = make();
  PipelineAsset::setGraphics(first);
  EXPECT_EQ(next(), Lines{"create"});
  EXPECT_EQ(next(), Lines{});
  // The quality's asset goes before the one set for graphics. The old features are disposed of at
  // once, within this call, and the new ones are created on the next frame.
  PipelineAsset::setQuality(second);
  EXPECT_EQ(notes, Lines{"dispose"});
  EXPECT_EQ(next(), Lines{"create"});
  PipelineAsset::setGraphics(none);  // features of the other asset go on
  EXPECT_EQ(next(), Lines{});
  // No asset is left after this. The destruction is noticed on the next frame, so the note of the
  // disposal falls into next.
  destroyNow(second);
  EXPECT_EQ(next(), Lines{"dispose"});
  // The features of the first asset were disposed of before, and they are created again when it
  // comes back into use.
  PipelineAsset::setQuality(first);
  EXPECT_EQ(next(), Lines{"create"});
}

// A feature that stands in a stored asset with its settings.
class StoredFeature final : public RenderFeature {
 public:
  void addPasses(PassList&, const Ref<FrameData>&) override {}
  int shells = 1;
  BOOST_DESCRIBE_CLASS(StoredFeature, (RenderFeature), (shells), (), ())
};
// The stored text names the class of each feature, and without registration the reader would not
// know this one.
REGISTER_TYPE(StoredFeature);

TEST_F(RenderFeatureTest, AnAssetListsItsFeaturesWithTheirSettings) {
  std::vector<Bundle::Source> files{{"standard.asset", toBytes(R"({"class": "PipelineAsset",
    "shadowMapSize": 1024, "features": [{"class": "StoredFeature", "shells": 20}]})")}};
  auto asset = Bundle::open(Bundle::pack(files))->load<PipelineAsset>("standard");
  ASSERT_TRUE(asset);
  EXPECT_EQ(asset->shadowMapSize, 1024);
  // The default is 1, so 20 can come only from the stored text.
  EXPECT_EQ(refCast<StoredFeature>(asset->features.at(0))->shells, 20);
}

}  // namespace
}  // namespace engine
