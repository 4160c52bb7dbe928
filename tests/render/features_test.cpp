/*
 * Drives the render singletons with whole steps of the engine loop and checks what is left
 * afterwards. Notes register with the render context and write their ids into a shared list as
 * they are drawn, so the list shows both order and membership. The other tests look at textures
 * handed to the feature manager and at a flag that a reset clears until the next step.
 */
#include <vector>

#include "client/render/features/kcolor_grading_lut_feature.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/features/render_context.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client::Vorn::Rendering {
namespace {

using FeaturesTest = ClientTest;

// Outlives a single test, so it is cleared before each step that is checked.
std::vector<int> drawn;

class Note : public Object, public ICommandBufferRender {
 public:
  Note(int id, int order) : id(id) { priority = order; }
  void Render(const Ref<engine::DrawContext>&, const Ref<engine::Camera>&) override {
    drawn.push_back(id);
    // Changes the registrations while the context is still drawing them; the later notes must be
    // drawn in that same step all the same.
    if (leaves) RenderContext::Instance()->UnRegister(Ref(this));
  }

  int id;
  bool leaves = false;
};

TEST_F(FeaturesTest, WhatDrawsBeforeCamerasGoesByItsPriority) {
  engine::createObject("Camera")->add<engine::Camera>();
  Ref<RenderContext> renders = RenderContext::Instance();
  Ref<Note> leaving = New<Note>(2, 1);
  leaving->leaves = true;
  renders->Register(New<Note>(1, 5));
  renders->Register(leaving);
  renders->Register(leaving);
  renders->Register(New<Note>(3, 5));
  renders->Register(New<Note>(4, 9));
  renders->Begin();
  renders->Begin();
  drawn.clear();
  engine::Loop::step(0.1);
  // Low priorities draw first: 2 has priority 1, and 4 with priority 9 comes last. Of the two with
  // priority 5, the one registered later, 3, precedes 1. The second registration of 2 and the
  // second Begin add no further draws.
  EXPECT_EQ(drawn, (std::vector{2, 3, 1, 4}));
  drawn.clear();
  engine::Loop::step(0.1);
  EXPECT_EQ(drawn, (std::vector{3, 1, 4}));
  renders->End();
  drawn.clear();
  engine::Loop::step(0.1);
  EXPECT_TRUE(drawn.empty());
}

TEST_F(FeaturesTest, TexturesOfFeaturesAreReleasedAtOnce) {
  Ref<KRenderFeatrueManager> features = KRenderFeatrueManager::Instance();
  EXPECT_EQ(features, KRenderFeatrueManager::Instance());
  EXPECT_EQ(features->object()->name(), "KRenderTextrueManager");
  Ref<engine::RenderTexture> map = engine::RenderTexture::temporary({64, 64});
  Ref<engine::RenderTexture> other = engine::RenderTexture::temporary({64, 64});
  features->Add(map);
  features->Add(other);
  features->Release(other);
  EXPECT_FALSE(other);
  EXPECT_TRUE(map);
  features->CleanUP();
  EXPECT_FALSE(map);
}

TEST_F(FeaturesTest, ColoursAreWorkedOutAnewAFrameAfterTheReset) {
  // A reference into the shared parameters, so the last check sees what the step wrote.
  bool& asked = KColorGradingLutFeature::K_Params()->immediately;
  KRenderFeatrueManager::Instance()->ResetRenderSettings();
  EXPECT_FALSE(asked);
  engine::Loop::step(0.1);
  EXPECT_TRUE(asked);
}

}  // namespace
}  // namespace client::Vorn::Rendering
