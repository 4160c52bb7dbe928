/*
 * Checks that footprints are drawn, grow old and vanish, and that none appear for types without a
 * material or while the quality forbids them. step() adds a footprint at a fixed place, and
 * drawn() lets time pass and returns the draw steps that name the human material. The tests read
 * the number of footprints from the x and number in that text. Materials need some frames to load,
 * so load() comes before the first footprint is expected.
 */
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/game.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Footprints of people fade in 2 seconds. Those of guides have no path, and type 5 names no material.
class TracksTest : public ClientTest {
 protected:
  TracksTest() {
    Write("resources/tracks/ground.asset", R"({"class": "Shader", "shader": "Ground"})");
    Write("resources/tracks/human.asset", R"({"class": "Material", "shader": "tracks/ground"})");
    Write("resources/tracks/text.asset", R"({"class": "Template", "name": "Text"})");
    Write("resources/framework/Release.lua", "");
    // GetLuaValue takes the last word of a dotted name, so GlobalConfig.GetTrackScale calls
    // GetTrackScale, and unpacking up to n keeps nil arguments in their places. asked counts the
    // questions about the delay, which is type / 8 and thus 0.5 for type 4.
    Write("resources/main.lua", R"(asked = 0
      GlobalConfig = {
        IsTrackAvailable = function(type) return type ~= 9 end,
        GetTrackTypeBySoldierType = function(type) return type == 4 and 1 or 7 end,
        GetTrackSwapnDelay = function(type) asked = asked + 1 return type / 8 end,
        GetTrackResPath = function(type) return ({"tracks/human", [5] = "tracks/text"})[type] or "" end,
        GetTrackScale = function() return 0.5 end,
        GetTrackDelay = function() return 2 end,
      }
      return {
        GetLuaValue = function(name, arguments)
          return GlobalConfig[name:match("%w+$")](table.unpack(arguments, 1, arguments.n))
        end,
      })");
    engine.finishAll = true;
    StartResourceMode();
    LuaManager::Instance()->Start();
    engine::createObject("camera")->add<engine::Camera>();
    GameQuality::Instance()->SetTrackAvailable(true);
    tracks->Start();
  }

  void step(TrackType type = TrackType::Human) {
    tracks->SpwanTrack(static_cast<int>(type), {1, 0, 2}, engine::Quat::identity);
  }
  // Footprints grow older by the seconds given to Tick; the engine's own step is 0 and serves to
  // fill the passes read below.
  std::vector<std::string> drawn(float seconds = 0) {
    tracks->Tick(seconds);
    tracks->Update();
    engine.step(0);
    std::vector<std::string> steps;
    for (const engine::DrawnPass& pass : engine::Rendering::passes()) {
      for (const std::string& step : pass.steps) {
        if (step.find("with human") != std::string::npos) steps.push_back(step);
      }
    }
    return steps;
  }
  // Five frames of 0 seconds, so footprints don't age while their material loads.
  void load() {
    for (int i = 0; i < 5; ++i) drawn();
  }

  Ref<TrackManager> tracks = TrackManager::Instance();
};

TEST_F(TracksTest, FootprintsFadeAndGoAFewSecondsLater) {
  step();
  load();
  EXPECT_THAT(drawn(1), ElementsAre(AllOf(HasSubstr("x 1"), HasSubstr("_AlphaScale"))));
  step();
  // The first footprint is now 2.5 seconds old and past its fade of 2, yet it is still part of the
  // draw.
  EXPECT_THAT(drawn(1.5f), ElementsAre(HasSubstr("x 2")));
  drawn(1.5f);
  // By the next draw the old two are 5.5 and 4.5 seconds old and gone, while these are 1.5. The
  // count is 2 as before, but of other footprints.
  for (int i = 0; i < 2; ++i) step();  // as many footprints come as go
  EXPECT_THAT(drawn(1.5f), ElementsAre(HasSubstr("x 2")));
  tracks->ClearAll();
  EXPECT_THAT(drawn(), IsEmpty());
  step();
  EXPECT_THAT(drawn(), ElementsAre(HasSubstr("x 1")));
  // With the one above, 2001 footprints are asked for. One draw of 1023 is the most that appears,
  // and no second draw takes the rest.
  for (int i = 0; i < 2000; ++i) step();
  EXPECT_THAT(drawn(), ElementsAre(HasSubstr("x 1023")));
}

TEST_F(TracksTest, TypesWithoutAMaterialTakeNone) {
  engine.expectError("have no material");
  // The path of 5 leads to a template, 7 gets an empty path, and 9 isn't available at all.
  for (int type : {5, 7, 9}) step(static_cast<TrackType>(type));
  load();
  step(static_cast<TrackType>(5));
  EXPECT_THAT(drawn(1), IsEmpty());
}

TEST_F(TracksTest, TheQualitySwitchesThem) {
  EXPECT_EQ(tracks->GetTrackTypeBySoldierType(4), TrackType::Human);
  // The rules are asked just once; the second answer comes from what the manager has kept.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(tracks->GetSpwanTrackDelay(4), 0.5f);
  EXPECT_EQ(Global<int>("asked"), 1);
  step();
  load();
  GameQuality::Instance()->SetTrackAvailable(false);
  tracks->OnGameQualityChange();
  // Dropped, not kept for later: once footprints are allowed again, only the step made after that
  // is drawn.
  step();
  EXPECT_THAT(drawn(), IsEmpty());
  EXPECT_EQ(tracks->GetTrackTypeBySoldierType(4), TrackType::None);
  EXPECT_EQ(tracks->GetSpwanTrackDelay(4), 0);
  GameQuality::Instance()->SetTrackAvailable(true);
  tracks->OnGameQualityChange();
  EXPECT_EQ(tracks->GetSpwanTrackDelay(4), 0.5f);
  step();
  load();
  EXPECT_THAT(drawn(), ElementsAre(HasSubstr("x 1")));
}

}  // namespace
}  // namespace client
