#include "engine/graphics/rendering.h"

#include <gtest/gtest.h>

#include "engine/graphics/camera_settings.h"
#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

class RenderingTest : public EngineTest {
 protected:
  using Lines = std::vector<std::string>;

  static Ref<Camera> camera(const std::string& name, float depth) {
    Ref<Camera> made = createObject(name)->add<Camera>();
    made->depth = depth;
    return made;
  }
};

TEST_F(RenderingTest, CamerasDrawByDepthAndOverlaysOnlyWithOthers) {
  Ref<Camera> above = camera("above", 2), below = camera("below", -1);
  Ref<Camera> overlay = camera("overlay", 0);
  overlay->object()->add<CameraSettings>()->kind = CameraSettings::Kind::Overlay;
  engine.step();
  EXPECT_EQ(Rendering::record(), (Lines{"below", "above"}));
  below->object()->setActive(false);
  above->isMain = true;
  engine.step();
  EXPECT_EQ(Rendering::record(), Lines{"above"});
  EXPECT_EQ(Camera::main(), above);
}

TEST_F(RenderingTest, AttachedStepsRunOnceOrUntilTheyAreDetached) {
  Ref<Camera> only = camera("camera", 0);
  auto black = New<CommandBuffer>("black");
  black->clearTarget(true, false, {});
  only->attach(black, true);
  engine.step();
  EXPECT_EQ(Rendering::record(), (Lines{"camera", "  black: clear depth"}));
  engine.step();
  EXPECT_EQ(Rendering::record(), Lines{"camera"});
  only->attach(black);
  engine.steps(2);
  EXPECT_EQ(Rendering::record().size(), 2);
  only->detach("black");
  engine.step();
  EXPECT_EQ(Rendering::record(), Lines{"camera"});
}

TEST_F(RenderingTest, ATemporaryTextureIsGoneOnceReleased) {
  Ref<RenderTexture> texture = RenderTexture::temporary({320, 200});
  Ref<Camera> only = camera("camera", 0);
  only->target = texture;
  EXPECT_EQ(only->pixelRect(), Rect(0, 0, 320, 200));
  release(texture);
  release(texture);
  EXPECT_FALSE(texture);
  EXPECT_EQ(only->pixelRect().width, 1920);
}

}  // namespace
}  // namespace engine
