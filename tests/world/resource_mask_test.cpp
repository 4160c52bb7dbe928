/*
 * Checks the sheets that mark rich and poor areas on the map: from which band on they show, and
 * where they lie. The band comes in as a message and the sizes from the rules, so no camera has to
 * move. Visibility is read from the layer of the sheet, because a hidden sheet still exists.
 */
#include "client/scene/camera_messages.h"
#include "client/world/scene/res_level_effect_manager.h"
#include "tests/world/overlay_fixture.h"

namespace client {
namespace {

class ResourceMaskTest : public OverlayTest {
 protected:
  void Enter(int band) {
    auto message = New<LodIdChange>();
    message->lodId = band;
    EventManager::Instance()->PostMessage(EEventType::LodChange, message);
  }
  static engine::Box BoxOf(const char* name) {
    return engine::findObject(name)->get<engine::MeshRenderer>()->worldBox();
  }
  static bool Shows() {
    Ref<engine::SceneObject> sheet = engine::findObject("ResLevelRoot/LowerResRoot");
    return sheet && sheet->layer() == Layer("FogLayer");
  }
};

TEST_F(ResourceMaskTest, TheRichAreaIsWhiteFromABandOn) {
  LuaManager::Instance()->LoadString(R"(
    Config.GetResLvScale, Config.GetShowResLvLod = 1200, 3
    Config.GetHighTowerArea = { x = 500, y = 400, width = 200, height = 300 }
  )");
  Ref<ResLevelEffectManager> mask = ResLevelEffectManager::Instance();
  // Hiding what was never shown must not build it.
  mask->SetMaskVisible(false);
  EXPECT_FALSE(engine::findObject("ResLevelRoot"));
  Enter(2);
  mask->SetMaskVisible(true);
  load();
  // The sheet is loaded but stays hidden, as band 2 lies below the 3 of the rules.
  EXPECT_FALSE(Shows());
  Enter(3);
  EXPECT_TRUE(Shows());
  engine::Box whole = BoxOf("LowerResRoot"), rich = BoxOf("HighResRoot");
  EXPECT_LT(engine::distance(whole.max(), Vec3(1200, 7, 1200)), 0.01f);
  // The area goes from x = 500 and y = 400 to 500 + 200 and 400 + 300, so its far corner is 700,
  // 700 at height 7.
  EXPECT_LT(engine::distance(rich.min(), Vec3(500, 7, 400)), 0.01f);
  EXPECT_LT(engine::distance(rich.max(), Vec3(700, 7, 700)), 0.01f);

  Enter(2);
  EXPECT_FALSE(Shows());
  Enter(3);
  EXPECT_TRUE(Shows());
  mask->SetMaskVisible(false);
  // A change of band must not bring back a mask that is switched off, yet the band is remembered
  // for when it is switched on again.
  Enter(4);
  EXPECT_FALSE(Shows());
  mask->SetMaskVisible(true);
  EXPECT_TRUE(Shows());
}

TEST_F(ResourceMaskTest, WithoutTheRulesNumbersItHasNoSize) {
  // The rules give no area here, so the sheet has to come out empty instead of failing.
  ResLevelEffectManager::Instance()->SetMaskVisible(true);
  load();
  EXPECT_EQ(BoxOf("HighResRoot").extents, Vec3());
}

}  // namespace
}  // namespace client
