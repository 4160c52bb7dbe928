#include "client/core/lua_event_key.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

// How low the world's camera may go. Fog and cities lie where a test puts them.
class WorldCameraControllerTest : public CameraTest {
 protected:
  WorldCameraControllerTest() {
    MapConfigManager::Instance()->OutCityCamHeight = 32;
    heights = New<WorldCameraController>(camera);
    LuaManager::Instance()->LoadString(R"(
      fog, castle = false, -1
      Client.Replace(Client.BigworldFogManager, "CheckOccFogAtWorldPos", function() return fog end)
      Client.Replace(Client.CastleManager, "MinsqrDistanceInViewPort",
                     function() return castle end)
    )");
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      if (id == LuaEventKey::CamReachLimitHeight) limits.push_back(values.Get<int>(0));
      if (id == LuaEventKey::CamReachLimitArea) limits.push_back(0);
    };
  }

  // The lowest height that the camera may have there, and where its target moves.
  std::pair<float, Vec3> at(float height) {
    Vec3 target{500, height, 500};
    float lowest = heights->UpdateCameraHeight(target);
    heights->FireCameraEvent();
    return {lowest, target};
  }
  static void rules(const std::string& code) { LuaManager::Instance()->LoadString(code); }

  Ref<WorldCameraController> heights;
  std::vector<int> limits;  // limits in the order in which the rules heard of them
};

TEST_F(WorldCameraControllerTest, TheFloorFollowsWhatLiesBelow) {
  struct Case {
    const char* below;
    float height, floor, corrected;
  };
  for (const Case& c : {
           Case{"fog, castle = false, -1", 12, 32, 12},  // empty land lifts the camera afterwards
           {"fog, castle = false, 25.5", 12, 32, 12},
           // Far above the city its height limit isn't asked for.
           {"fog, castle = false, -1", 43, 10, 43},
           {"fog, castle = false, 2.9", 12, 10, 12},
           {"fog, castle = false, 3", 5, 10, 10},
           {"fog, castle = false, 14", 12, 10, 21},  // half the way out of the city
           {"fog, castle = false, 25", 12, 10, 32},
           {"fog, castle = true, 2.9", 12, 20, 20},
           {"fog, castle = true, 2.9", 500, 20, 200},
       }) {
    rules(c.below);
    auto [floor, target] = at(c.height);
    EXPECT_FLOAT_EQ(floor, c.floor) << c.below << " from " << c.height;
    EXPECT_FLOAT_EQ(target.y, c.corrected) << c.below << " from " << c.height;
    // The same ground stays in the middle of the picture.
    EXPECT_NEAR(target.z, 500 - (c.corrected - c.height) * 0.9656888f, 0.001f);
  }
}

TEST_F(WorldCameraControllerTest, AFingerAtTheEdgeLiftsTheCameraOutOfACity) {
  camera->transform()->setPosition({500, 12, 500});
  rules("fog, castle = false, 14");
  engine::Input::press({1800, 540});
  engine.step(0.02);
  heights->MoveCamraToDir(0.05f);
  EXPECT_FLOAT_EQ(place().y, 21);
}

TEST_F(WorldCameraControllerTest, ALimitOfTheRulesIsToldOnceForEachTouch) {
  heights->SetCamHeightRangeLimit(true, 30, 80);
  // A range can't begin at 0, so the former one stays.
  heights->SetCamHeightRangeLimit(true, 0, 90);
  EXPECT_EQ(at(25).second.y, 30);
  EXPECT_EQ(at(30).first, 30);
  EXPECT_THAT(limits, ElementsAre(-1));
  at(50);
  EXPECT_EQ(at(80).second.y, 80);
  EXPECT_EQ(at(95).second.y, 80);
  EXPECT_THAT(limits, ElementsAre(-1, 1));
  heights->SetCamHeightRangeLimit(false, 0, 0);
  EXPECT_EQ(at(95).second.y, 95);
  // The next step of the tutorial waits for the limit, too.
  heights->SetCamHeightRangeLimit(true, 30, 80);
  at(95);
  EXPECT_THAT(limits, ElementsAre(-1, 1, 1));
}

TEST_F(WorldCameraControllerTest, ATutorialHoldsTheCameraAndHearsWhenItWantsOut) {
  rules(
      "Config.GetGuideCameraViewAreaMin = Client.engine.Vec2(400, 400)"
      "Config.GetGuideCameraViewAreaMax = Client.engine.Vec2(500, 500)");
  heights->SetCameraGuideViewArea();
  heights->AdjustView({450, 0, 450});
  heights->FireCameraEvent();
  EXPECT_THAT(limits, ElementsAre());
  EXPECT_EQ(heights->AdjustView({600, 0, 450}).x, 500);
  heights->FireCameraEvent();
  EXPECT_THAT(limits, ElementsAre(0));
  heights->MoveCameraPosAndFov(0, {450, 10, 440}, 0.1f, 0, {46, 0, 0}, 0.1f, 0, 20, 0.1f, none);
  engine.steps(5, 0.05);
  heights->FireCameraEvent();  // the rules have taken the limit back
  EXPECT_THAT(limits, ElementsAre(0));
  heights->RestoreCameraViewArea();
  EXPECT_EQ(heights->AdjustView({600, 0, 450}).x, 600);
  heights->FireCameraEvent();
  EXPECT_THAT(limits, ElementsAre(0));
}

}  // namespace
}  // namespace client
