/*
 * Checks how the greatest shader level follows the camera's height, the goal of a dive and the
 * level of quality. Lua rules supply the levels and the borders of the distances; the fixture
 * loads them before the manager starts, moves the camera, calls LateUpdate by hand and reads the
 * level from engine::Shader. That level is global, so the constructor begins with a known 600.
 */
#include "client/scene/lod/lod_shader_manager.h"

#include "client/render/quality/game_quality.h"
#include "engine/graphics/graphics.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

class LodShaderManagerTest : public CameraTest {
 protected:
  LodShaderManagerTest() { engine::Shader::setMaxLevel(600); }

  void Start(const std::string& rules) {
    LuaManager::Instance()->LoadString(rules);
    shaders->Start();
  }
  int levelAt(float height) {
    camera->transform()->setPosition({500, height, 500});
    shaders->LateUpdate(0.1f);
    return engine::Shader::maxLevel();
  }
  void dive(float target, bool begins) {
    auto message = New<LodDiveMsg>();
    message->TargetPos.y = target;
    message->IsDive = begins;
    EventManager::Instance()->PostMessage(EEventType::CamDiveEvent, message);
  }

  Ref<LodShaderManager> shaders = LodShaderManager::Instance();
};

// The hundreds tell the distance and the units the quality: 302 is near at High, 100 is far at
// Low. Distances count from 0, so the first entry needs its key, while Lua numbers the next two 1
// and 2 by itself.
constexpr const char* config = R"(
  local function nothing() end
  QualityConfig = {
    SetLowLevel = nothing, SetNormalLevel = nothing, SetHighLevel = nothing,
    SetUltimateLevel = nothing,
    GetShaderLod = function(quality)
      return { Near = 300 + quality, Middle = 200 + quality, Far = 100 + quality }
    end,
    GetShaderDistance = function(distance)
      return ({ [0] = { Min = 0, Max = 30 }, { Min = 30, Max = 80 }, { Min = 80 } })[distance]
    end,
  }
)";

TEST_F(LodShaderManagerTest, DetailFallsAsTheCameraClimbs) {
  Start(config);
  GameQuality::Instance()->SwitchLevel(QualityLevel::High);
  EXPECT_EQ(levelAt(10), 302);
  EXPECT_EQ(levelAt(30), 202);  // a border belongs to the upper distance
  EXPECT_EQ(levelAt(100), 102);
  EXPECT_EQ(levelAt(10), 302);
  EXPECT_EQ(levelAt(900), 102);  // the last distance has no end
  // The message alone changes the level here, before any LateUpdate.
  dive(20, true);
  EXPECT_EQ(engine::Shader::maxLevel(), 302);
  EXPECT_EQ(levelAt(100), 302);  // the dive's goal counts until the dive is over
  dive(20, false);
  EXPECT_EQ(levelAt(99), 102);
  GameQuality::Instance()->SwitchLevel(QualityLevel::Low);
  EXPECT_EQ(engine::Shader::maxLevel(), 100);
  shaders->End();  // what comes next is seen from near
  EXPECT_EQ(engine::Shader::maxLevel(), 300);
}

TEST_F(LodShaderManagerTest, WhatTheRulesLeaveOpenIsUpToTheLevelOfQuality) {
  engine.expectError("no level");
  // Quality 3 fails, 1 knows just the far level and 0 gets nil, so High alone still has its 302.
  // The first function is kept in known, since a call through QualityConfig would end in the new
  // one again and never return.
  Start(std::string(config) + R"(
    local known = QualityConfig.GetShaderLod
    QualityConfig.GetShaderLod = function(quality)
      if quality == 3 then error("no level") end
      if quality == 1 then return { Far = 101 } end
      return quality ~= 0 and known(quality) or nil
    end
    local function finest() Client.GameQuality.Instance:SetShaderLod(600) end
    QualityConfig.SetUltimateLevel, QualityConfig.SetLowLevel = finest, finest
    QualityConfig.SetNormalLevel = finest
  )");
  for (auto [quality, level] : {std::pair(QualityLevel::High, 302),
                                {QualityLevel::Ultimate, 600},
                                {QualityLevel::Normal, 600},
                                {QualityLevel::Low, 600}}) {
    GameQuality::Instance()->SwitchLevel(quality);
    EXPECT_EQ(engine::Shader::maxLevel(), level);
  }
  GameQuality::Instance()->SwitchLevel(QualityLevel::Normal);
  EXPECT_EQ(levelAt(100), 101);
  EXPECT_EQ(levelAt(10), 600);  // the level for a camera that comes back from afar
}

}  // namespace
}  // namespace client
