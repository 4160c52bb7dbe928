/*
 * Drives the world's light through four phases in quarter-second ticks and checks what shows after
 * them. A phase is requested with SetEnviroment, which jumps, or UpdateEnviroment, which blends;
 * Tick then carries it to the sun, the sky colour and the listener. While a blend runs, a key in
 * the land bake parameters marks baking as paused. The manager keeps its phase beyond a world, so
 * several tests leave with Destroy and come back with Init or Begin. The last test plays a
 * separate light controller through the engine's own steps.
 */
#include "client/castles/castle_manager.h"
#include "client/world/environment/big_world_light_ctrl.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/graphics/scene_look.h"
#include "engine/graphics/shader_values.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;
using Listener = EnviromentTimeManager::IEnvLightChanged;

constexpr int morning = 0, day = 1, dusk = 2, night = 3;

struct Wall : Object, Listener {
  void OnEnvLightChanged() override {
    // Counting comes before the throw, so a notice that fails is counted as well.
    ++heard;
    if (fails) throw engine::Error("No light");
  }
  int heard = 0;
  bool fails = false;
};

// Each phase is brighter by 1 than the one before: the morning has 1, the night 4. A change takes a
// second, which a test passes in quarters.
class TimeOfDayTest : public CameraTest {
 protected:
  TimeOfDayTest() {
    float strength = 0;
    // The list follows the phase numbers, so a phase's strength is its number plus 1. The sky's
    // blue gets the same value, which lets Quarters compare sky and sun directly.
    for (TimeFactor* phase :
         {&param->MoringTFactor, &param->DayTFactor, &param->DuskTFactor, &param->NightTFactor}) {
      phase->MainLightStrength = ++strength;
      phase->SkyColor.b = strength;
    }
    times->RegisterAction(wall);
  }

  void Start(int phase) {
    times->Init(param);
    times->SetEnviroment(phase);
    // SetEnviroment is followed by a tick so that the phase already shows when a test begins its
    // change.
    times->Tick(0.25f);
  }
  // The light after each of the next quarters of a second.
  std::vector<float> Quarters(int count) {
    std::vector<float> strengths;
    for (int i = 0; i < count; ++i) {
      times->Tick(0.25f);
      strengths.push_back(light->intensity);
      EXPECT_FLOAT_EQ(engine::sceneLook().skyColor.b, light->intensity);
    }
    return strengths;
  }
  static bool Paused() { return !LandBake::m_Params()->externalPauseKeys.empty(); }
  static bool NightShows() { return engine::shaderGlobals().keyword("_NIGHT_PARAM"); }
  static bool CastlesAreLit() { return !CastleManager::Instance()->bBanBuildingLight; }

  Ref<EnviromentTimeManager> times = EnviromentTimeManager::Instance();
  Ref<ETParam> param = New<ETParam>();
  Ref<Wall> wall = New<Wall>();
};

TEST_F(TimeOfDayTest, TheLightChangesStepByStepWhileNoGroundIsBaked) {
  Start(dusk);
  wall->heard = 0;
  times->UpdateEnviroment(night);
  EXPECT_TRUE(NightShows());
  EXPECT_TRUE(CastlesAreLit());
  // A change's first tick still shows the old light, so one second takes five ticks: 3, 3.25, 3.5,
  // 3.75 and 4.
  EXPECT_EQ(Quarters(2), (std::vector{3.f, 3.25f}));
  times->UpdateEnviroment(night);  // the same light is asked for again
  EXPECT_TRUE(Paused());
  // The repeated request doesn't start the blend over; it goes on from 3.25.
  EXPECT_EQ(Quarters(2), (std::vector{3.5f, 3.75f}));
  EXPECT_EQ(times->GetCurTime(), dusk);
  times->Tick(0.25f);
  EXPECT_EQ(times->GetCurTime(), night);
  EXPECT_FALSE(Paused());
  EXPECT_EQ(wall->heard, 5);
  EXPECT_EQ(light->intensity, 4);

  times->UpdateEnviroment(morning);
  EXPECT_FALSE(CastlesAreLit());
  Quarters(4);
  // Castle lights go out with the request, but the night keyword holds until the fifth tick, when
  // the morning is reached.
  EXPECT_TRUE(NightShows());
  times->Tick(0.25f);
  EXPECT_FALSE(NightShows());
}

TEST_F(TimeOfDayTest, AChangeLeadsAllTheWayHoweverShortItIs) {
  // With 0.3 seconds the three ticks stand at 0, 0.25 and 0.5 seconds; the last is past the end
  // and must stop at 4. A length of 0 has to arrive as well.
  for (float seconds : {0.f, 0.3f}) {
    times->Destroy();
    param->ChangeDelay = seconds;
    Start(day);
    times->UpdateEnviroment(night);
    EXPECT_EQ(Quarters(3).back(), 4) << seconds;
  }
}

TEST_F(TimeOfDayTest, AnotherTargetBeginsWithTheLightThatShows) {
  Start(morning);
  times->UpdateEnviroment(day);
  EXPECT_EQ(Quarters(3), (std::vector{1.f, 1.25f, 1.5f}));
  times->UpdateEnviroment(night);
  // The new blend runs from 1.5 to 4 and again takes a full second, so a quarter adds 2.5 / 4 =
  // 0.625.
  EXPECT_EQ(Quarters(3), (std::vector{1.5f, 2.125f, 2.75f}));
}

TEST_F(TimeOfDayTest, ACancelledChangeLetsTheGroundBeBakedAgain) {
  Start(morning);
  times->UpdateEnviroment(night);
  Quarters(2);
  times->SetEnviroment(day);
  EXPECT_FALSE(Paused());
  EXPECT_FALSE(NightShows());
  EXPECT_EQ(Quarters(2), (std::vector{2.f, 2.f}));
  times->UpdateEnviroment(day);
  EXPECT_FALSE(NightShows()) << "the night was never reached";

  times->UpdateEnviroment(dusk);
  Quarters(1);
  EXPECT_TRUE(Paused());
  // Leaving in the middle of a change must give back the pause key, or it would still be held in
  // the next world.
  times->Destroy();
  EXPECT_FALSE(Paused());
}

TEST_F(TimeOfDayTest, APauseShowsItsOwnPhaseAfterwards) {
  Start(morning);
  times->Pause(night);
  EXPECT_TRUE(NightShows());
  times->Pause(day);  // the day is paused already
  EXPECT_EQ(Quarters(1), (std::vector{1.f}));
  // Without an argument, the phase given to the first Pause shows at the next tick, without a
  // blend; the second Pause has changed nothing.
  times->Resume();
  EXPECT_EQ(Quarters(1), (std::vector{4.f}));
  // With a phase, Resume blends towards it, even though the pause is already over.
  times->Resume(dusk);
  EXPECT_EQ(Quarters(3), (std::vector{4.f, 3.75f, 3.5f}));
}

TEST_F(TimeOfDayTest, AChangeThatWaitsMayLeadIntoTheNight) {
  Start(day);
  times->UpdateEnviroment(dusk);
  Quarters(2);
  times->Pause();
  // Requests during a pause replace one another, and castle lights and the night keyword follow
  // each at once.
  for (int next : {night, morning, night}) {
    times->UpdateEnviroment(next);
    EXPECT_EQ(CastlesAreLit(), next == night);
    EXPECT_EQ(NightShows(), next == night);
  }
  times->Resume();
  // Three ticks are enough after the two before the pause; a change begun afresh would need five.
  Quarters(3);
  EXPECT_EQ(times->GetCurTime(), night);
  EXPECT_TRUE(CastlesAreLit());
}

TEST_F(TimeOfDayTest, APhaseIsRememberedUntilThereIsLight) {
  times->UpdateEnviroment(dusk);
  // Unlike the request for dusk, a static phase asked for before Init isn't kept.
  times->SetStaticEnviroment(night);
  times->Init(param);
  EXPECT_EQ(Quarters(1), (std::vector{3.f}));
  times->Destroy();
  // Darkening the sun proves that the 3 below is set anew by Init and the tick, not left over.
  light->intensity = 0;
  times->Init(param);
  EXPECT_EQ(Quarters(1), (std::vector{3.f}));
  times->SetStaticEnviroment(night);
  EXPECT_EQ(light->intensity, 4);
  EXPECT_EQ(times->GetCurTime(), dusk);
  times->UpdateEnviroment(dusk);  // the light of another phase shows
  EXPECT_EQ(Quarters(1), (std::vector{3.f}));
  times->Destroy();
  times->Pause(night);
  times->Init(param);
  EXPECT_EQ(light->intensity, 4);  // a pause that began before this world holds its light, too
  times->Resume();
  EXPECT_EQ(Quarters(1), (std::vector{4.f}));
}

TEST_F(TimeOfDayTest, EachSunShowsIt) {
  Start(day);
  auto other = engine::createObject("editorLight")->add<engine::Light>();
  engine::createObject("editCityCamera")->add<engine::Camera>();
  cameras->LoadCamera(CamEnum::EDITORCITYBUILDING);
  times->SetEnviroment(night);
  times->Tick(0.25f);
  EXPECT_EQ(other->intensity, 4);
  // Switching the camera back lights its sun without a tick.
  cameras->LoadCamera(CamEnum::BIGWORLD);
  EXPECT_EQ(light->intensity, 4);

  times->UpdateEnviroment(morning);
  times->Destroy();  // the world is left before the morning has come
  light->intensity = 0;
  times->Begin();
  // What is remembered is the target of the unfinished change, not the night it started from.
  EXPECT_EQ(Quarters(1), (std::vector{1.f}));
}

TEST_F(TimeOfDayTest, TheNightEndsWithItsWorld) {
  // These values differ from those of the phases, so finding them after Destroy shows that the
  // earlier look was restored.
  light->intensity = 5;
  engine::sceneLook().skyColor.b = 6;
  Start(night);
  times->Destroy();
  EXPECT_EQ(light->intensity, 5);
  EXPECT_EQ(engine::sceneLook().skyColor.b, 6);
  EXPECT_FALSE(NightShows());
  times->Begin();
  EXPECT_EQ(Quarters(1), (std::vector{4.f}));
}

TEST_F(TimeOfDayTest, PhasesWithoutALightAreRefused) {
  times->SetEnviroment(9);
  // Before Init there is nothing to check a phase against, so the bad number is reported here
  // rather than when it was set.
  engine.expectError("EnviromentTimeManager.SetEnviroment9 not find the key");
  times->Init(param);
  EXPECT_EQ(times->GetCurTime(), -1);
  times->SetEnviroment(morning);
  Quarters(1);
  engine.expectError("EnviromentTimeManager.SetEnviromentMax not find the key");
  times->UpdateEnviroment(4);
  engine.expectError("EnviromentTimeManager.SetEnviroment-7 not find the key");
  times->SetEnviroment(-7);
  // A refused request leaves both the light and the current phase as they were.
  EXPECT_EQ(Quarters(2), (std::vector{1.f, 1.f}));
  EXPECT_EQ(times->GetCurTime(), morning);
}

TEST_F(TimeOfDayTest, APhaseThatWasLeftOutLooksLikeTheMorning) {
  param->NightTFactor = {};
  Start(night);
  EXPECT_EQ(light->intensity, 1);
}

TEST_F(TimeOfDayTest, TheLandIsBakedAlsoWhenAListenerFails) {
  LandBake::Enable(true);
  // The flag is cleared first so that ChangeShowLight alone can account for its being set.
  LandBake::m_Params()->beginBake = false;
  wall->fails = true;
  engine.expectError("No light");
  times->ChangeShowLight();
  EXPECT_TRUE(LandBake::m_Params()->beginBake);
  times->UnregisterAction(wall);
  times->ChangeShowLight();
  EXPECT_EQ(wall->heard, 1);
}

// The light has two stretches, of 2 and 3 seconds.
TEST_F(TimeOfDayTest, ALightPlaysItsStretchesForwardAndBack) {
  Ref<BigWorldLightCtrl> play = light->object()->add<BigWorldLightCtrl>();
  play->CLDatas.resize(2);
  play->CLDatas[0].Length = play->CLDatas[0].LightIntensityTo = 2;
  play->CLDatas[1].Length = 3;
  play->CLDatas[1].LightIntensityFrom = 10;
  play->CLDatas[1].LightIntensityTo = 13;
  play->Make();
  auto seconds = [&](int count) {
    std::vector<float> strengths;
    for (int i = 0; i < count; ++i) {
      engine.step(1);
      strengths.push_back(std::round(light->intensity * 100) / 100);
    }
    return strengths;
  };
  play->Play();
  // Where the stretches meet, at 2 seconds, the one being played decides: forward shows the first
  // one's end, 2, and backward the second one's start, 10.
  EXPECT_EQ(seconds(6), (std::vector<float>{1, 2, 11, 12, 13, 13}));
  play->PlayBack();
  EXPECT_EQ(seconds(6), (std::vector<float>{12, 11, 10, 1, 0, 0}));
  play->CLDatas.clear();
  // With no stretches left, playing must leave the light at its last value.
  play->PlayBack();
  EXPECT_EQ(seconds(1), (std::vector<float>{0}));
}

}  // namespace
}  // namespace client
