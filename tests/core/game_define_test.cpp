/*
 * Checks values that the game derives from the screen, the layer names and the settings. The tests
 * set these first and then read the result.
 */
#include "client/core/game_define.h"

#include <gtest/gtest.h>

#include "client/core/settings.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

class GameDefineTest : public testing::Test {
 protected:
  engine::TestEngine engine;
};

TEST_F(GameDefineTest, ScreenValuesAreThoseOfTheScreenInLandscape) {
  engine::device().screen = {1080, 2340};
  // The longer side counts as the width although the screen is given upright: 2340 * 0.006 =
  // 14.04.
  EXPECT_FLOAT_EQ(GameDefine::ClickCityBias(), 14.04f);
  EXPECT_EQ(GameDefine::DragLegionEdgeLimit(), (engine::Vec2{234, 108}));
  EXPECT_EQ(GameDefine::ScreenCenter(), (engine::Vec2{1170, 540}));
  engine::device().screen = {100, 100};
  EXPECT_FLOAT_EQ(GameDefine::ClickCityBias(), 0.6f);
  EXPECT_EQ(GameDefine::DragLegionEdgeLimit(), (engine::Vec2{10, 10}));
  EXPECT_EQ(GameDefine::ScreenCenter(), (engine::Vec2{50, 50}));
}

TEST_F(GameDefineTest, MasksLeaveOutExactlyTheirLayers) {
  engine::Layers::setName(9, "FogLayer");
  engine::Layers::setName(31, "TerrianLayer");
  EXPECT_EQ(GameDefine::fogLayerMask(), 1 << 9);
  EXPECT_EQ(static_cast<uint32_t>(GameDefine::worldActorLayerMask()), 0x7FFFFDFFu);
  // Bit 31 is set here, so read as an int this mask would be negative; the cast lets it be
  // compared with an unsigned number.
  EXPECT_EQ(static_cast<uint32_t>(GameDefine::noFogLayerMask()), 0xFFFFFDFFu);
}

TEST_F(GameDefineTest, CityRulesCountEdgesIn) {
  EXPECT_EQ(GameDefine::CITY_BUILD_INGORE(), 13);
  engine::RectInt rect{0, 0, 10, 10};
  // The far edge belongs to the rectangle: 0 + 10 = 10 is inside, 11 is not.
  EXPECT_TRUE(GameDefine::ContainEdges(rect, {10, 10}));
  EXPECT_TRUE(GameDefine::ContainEdges(rect, {0, 0}));
  EXPECT_FALSE(GameDefine::ContainEdges(rect, {11, 5}));
  EXPECT_FALSE(GameDefine::ContainEdges(rect, {-1, 0}));
}

TEST_F(GameDefineTest, LuaKeyMustHaveItsLength) {
  // Five letters are refused with an exception; 32 are handed over as bytes, one for each letter.
  Settings::Set("luaKey", "short");
  EXPECT_THROW(GameDefine::luaKey(), BadSetting);
  Settings::Set("luaKey", std::string(32, 'k'));
  EXPECT_EQ(GameDefine::luaKey(), Bytes(32, 'k'));
}

}  // namespace
}  // namespace client
