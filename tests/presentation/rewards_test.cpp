// Icons that fly, the wheel of prizes and the scene in which heroes are recruited.
#include <gmock/gmock.h>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/core/timers/timer_system.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/presentation/rewards/coin_fly_effect.h"
#include "client/presentation/rewards/lucky_wheel_tween.h"
#include "client/presentation/rewards/recruit_effect_control.h"
#include "client/presentation/rewards/recruit_tween.h"
#include "client/render/quality/game_quality.h"
#include "client/ui/widgets/uimage.h"
#include "client/ui/widgets/uraw_image.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::SceneObject;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;

// Shared ground for the flights, the wheel and the recruits: a small resource tree on disk, a
// running Lua environment, and a list in which callbacks leave their names. Tests move time with
// frames() and read the list with told().
class RewardsTest : public ClientTest {
 protected:
  RewardsTest() {
    engine.finishAll = true;
    // The files have to exist before the resource mode and the Lua environment start below.
    Write("Works/Resources/framework/Release.lua", "");
    // Whatever key is asked of QualityConfig, the metatable answers with a function that does
    // nothing, so calls into it need no real configuration.
    Write("Works/Resources/main.lua", R"(
      QualityConfig = setmetatable({}, { __index = function() return function() end end })
      return {}
    )");
    // The size of 8 by 8 is what an icon at its native size is measured against later.
    Write("Works/Resources/coin.asset", R"({"class": "Texture", "width": 8, "height": 8})");
    for (const char* effect : {"burst", "tail"}) {
      Write("Works/Resources/" + std::string(effect) + ".asset",
            R"({"class": "Template", "name": ")" + std::string(effect) + R"("})");
    }
    StartResourceMode();
    LuaManager::Instance()->InitLuaEnv();
    // The recruit camera's mask is compared with this number, as 1 << 14.
    engine::Layers::setName(14, "RecruitLayer");
  }

  // At the default step 20 frames are one second, so frames(14) is 0.7 seconds.
  void frames(int count, float seconds = 0.05f) {
    for (int i = 0; i < count; ++i) engine.step(seconds);
  }
  Delegate<void()> note(const std::string& text) {
    // The callback takes its own share of the list and not the fixture, so it may still run after
    // the fixture is gone.
    return [heard = heard, text] { heard->push_back(text); };
  }
  // Reading also empties the list, so an expectation covers just what was told since the last
  // call.
  std::vector<std::string> told() { return std::exchange(*heard, {}); }

  // Kept by a pointer, since some callbacks come only when the engine ends, after the test.
  std::shared_ptr<std::vector<std::string>> heard = std::make_shared<std::vector<std::string>>();
};

// Icons

class FlightTest : public RewardsTest {
 protected:
  // The icon is a sleeping template with three parts, bg, icon and frame. Tests rely on that
  // number when they count the children of a flying copy.
  FlightTest() {
    canvas->add<engine::Canvas>();
    icon = rect("coin", canvas);
    rect("bg", icon)->add<Vorn::UI::UImage>();
    rect("icon", icon)->add<Vorn::UI::URawImage>();
    rect("frame", icon)->add<Vorn::UI::UImage>();
    icon->setActive(false);
    open();
    frames(1);
  }

  static Ref<SceneObject> rect(const std::string& name, const Ref<SceneObject>& parent) {
    Ref<SceneObject> made = engine::createObject(name, parent);
    made->transform()->makeRect();
    return made;
  }
  // Makes a fresh panel. Tests that destroy theirs call it again to go on.
  void open() {
    fly = rect("panel", canvas)->add<CoinFlyEffect>();
    fly->moveSpeed = 1000;
    fly->tempItemTemplate = icon;
    // Flights with effects first bring the icon to this point, 50 above their start.
    fly->iconOffsetVec3 = {{0, 50, 0}};
  }
  void play(int count, const std::string& name, bool cache = true) {
    // Notes the name with the phase, such as "a0" or "a1", and adds "stopped" if a transform comes
    // along. Phase 1 closes a burst in the tests below, even one that never flew; phase 0 is left
    // out when a burst is empty or cut off with its panel.
    auto hear = [this, name](int phase, const Ref<Transform>& stopped) {
      heard->push_back(name + std::to_string(phase) + (stopped ? " stopped" : ""));
    };
    fly->Play(icon, "coin", "", "", "", {0, 0, 5}, {400, 300, 5}, count, cache, false, hear,
              {50, 50});
  }
  // Icons of bursts below the panel: those that fly and all.
  std::pair<int, int> icons() const {
    // Bursts are children of the panel and icons are children of the bursts. An icon that has
    // landed and waits for reuse counts in the second number but not in the first.
    int flying = 0, all = 0;
    for (int group = 0; group < fly->transform()->childCount(); ++group) {
      Ref<Transform> icons = fly->transform()->child(group);
      for (int i = 0; i < icons->childCount(); ++i, ++all) {
        flying += EngineObjectExtensions::IsUILocalAcitive(icons->child(i)->object());
      }
    }
    return {flying, all};
  }
  // How many owners hold assets of the flights.
  int held() {
    // 80 frames are 4 seconds, which is past that limit, so whatever is still listed has an owner.
    frames(80);  // what nobody uses goes after 3 seconds
    int count = 0;
    for (const auto& loader : Vorn::Res::AssetSystem::GetAllLoaders()) {
      const std::string& path = loader->diskAssetInfo->LocalPath;
      // The comparison adds 1 for a loader whose path names either effect, and the coin is left
      // out.
      count += path.find("burst") != path.npos || path.find("tail") != path.npos;
    }
    return count;
  }

  Ref<SceneObject> canvas = engine::createObject("canvas"), icon;
  Ref<CoinFlyEffect> fly;
};

TEST_F(FlightTest, IconsLeaveOneAfterTheOtherAndWaitForTheNextBurst) {
  play(4, "a");
  // The four icons are spread over 0.7 seconds, which is why the next check finds fewer than four
  // and the one after 14 frames finds them all.
  EXPECT_FLOAT_EQ(fly->generateTime, 0.7f);
  EXPECT_LT(icons().second, 4);
  frames(14);
  EXPECT_EQ(icons().second, 4);
  EXPECT_EQ(icons().first, 4);
  Ref<Transform> first = fly->transform()->child(0)->child(0);
  EXPECT_GT(first->localScale().x, 1);
  EXPECT_THAT(told(), IsEmpty());
  frames(100);
  EXPECT_THAT(told(), ElementsAre("a0", "a1"));
  // The landed icons sleep but stay. The burst of three below takes from these four, so the total
  // doesn't grow to seven.
  EXPECT_EQ(icons(), std::pair(0, 4));

  play(3, "b");
  frames(100);
  EXPECT_THAT(told(), ElementsAre("b0", "b1"));
  EXPECT_EQ(icons(), std::pair(0, 4));
  // A burst without the cache must leave the four stored icons as they were.
  play(2, "c", false);
  frames(100);
  EXPECT_EQ(icons(), std::pair(0, 4));
  fly->Destroy();
  frames(1);
  // Destroy empties the store as well, though the objects are gone only after a frame.
  EXPECT_EQ(icons(), std::pair(0, 0));
  told();
  // With nothing to fly the closing call comes within Play, without a frame and without phase 0.
  play(0, "none");
  EXPECT_THAT(told(), ElementsAre("none1"));
}

TEST_F(FlightTest, AnIconThatFliesAgainLooksAsThisBurstWantsIt) {
  // Starts one icon and returns the copy that is awake after two frames, or null if there is none.
  // Sleeping icons in the group are those that wait for reuse.
  auto flying = [&](const Ref<SceneObject>& from, const std::string& frame, bool isNative) {
    fly->Play(from, "coin", "", frame, "", {}, {400, 300, 0}, 1, true, isNative, none, {50, 50});
    frames(2);
    Ref<Transform> group = fly->transform()->child(0);
    for (int i = 0; i < group->childCount(); ++i) {
      Ref<Transform> one = group->child(i);
      if (EngineObjectExtensions::IsUILocalAcitive(one->object())) return one;
    }
    return Ref<Transform>();
  };
  // Both rounds use the same copy, as the total of 1 shows, so the sprite of the round before has
  // to be replaced.
  for (std::string frame : {"silver", "gold"}) {
    Ref<Transform> framed = flying(icon, frame, false);
    ASSERT_TRUE(framed);
    EXPECT_EQ(framed->find("frame")->object()->get<Vorn::UI::UImage>()->spriteName(), frame);
    frames(60);
    EXPECT_EQ(icons(), std::pair(0, 1));
  }
  // The native size of the texture wins over the 50 by 50 that the call asks for.
  EXPECT_EQ(flying(icon, "gold", true)->find("icon")->sizeDelta(), Vec2(8, 8));
  frames(60);
  // This template has no frame. Handing out the stored copy of the other template would bring one
  // along.
  Ref<SceneObject> bare = rect("bare", canvas);
  rect("icon", bare)->add<Vorn::UI::URawImage>();
  Ref<Transform> unframed = flying(bare, "", false);
  ASSERT_TRUE(unframed);
  EXPECT_FALSE(unframed->find("frame"));
}

TEST_F(FlightTest, AStoredTemplateFliesAsAnObjectDoes) {
  Ref<engine::Entity> stored;
  // The handle is kept for the whole test, since the template is used again further down.
  auto held = ResManager::Instance()->AsyncLoadAsset(
      "tail", [&](const Ref<engine::Entity>& asset) { stored = asset; });
  frames(5);
  fly->Play(stored, "coin", "", "", "", {}, {400, 300, 0}, 2, true, false, none, {50, 50});
  frames(10);
  EXPECT_EQ(icons(), std::pair(2, 2));
  // PlayGfx takes no template of its own, so the panel's is replaced to let the stored kind be
  // tried there too.
  fly->tempItemTemplate = stored;
  fly->PlayGfx({}, {400, 0, 0}, "tail", "", note("end"));
  fly->PlayGfxWithIcon(stored, "coin", "", {}, {400, 0, 0}, "burst", "tail", none, note("end"), "");
  frames(40);
  EXPECT_THAT(told(), ElementsAre("end", "end"));
  // Whoever gives a part of an object hears it at once, not when the first icon fails to come.
  EXPECT_THROW(fly->Play(fly->transform(), "coin", "", "", "", {}, {}, 1, true, false, none, {}),
               std::invalid_argument);
}

TEST_F(FlightTest, StoppingEndsAllBurstsThatRunAndNoLaterOne) {
  // A stop without a flight must not be remembered and end the bursts that follow.
  fly->StopPlay();  // there is no flight to stop yet
  play(2, "a");
  play(2, "b");
  frames(6);
  fly->StopPlay();
  // A burst begun between the stop and the next frame doesn't fly: it gets its closing call at
  // once. The bursts that were running hear of the stop a frame later, both phases each, and after
  // that flights work again.
  play(2, "late");
  EXPECT_THAT(told(), ElementsAre("late1"));
  frames(1);
  EXPECT_THAT(told(), ElementsAre("a0 stopped", "a1", "b0 stopped", "b1"));
  play(1, "c");
  frames(60);
  EXPECT_THAT(told(), ElementsAre("c0", "c1"));
}

TEST_F(FlightTest, ABurstThatIsCutOffWithItsPanelGivesItsIconsBack) {
  for (int time = 0; time < 3; ++time) {
    play(4, "cut");
    // 12 frames are 0.6 seconds, still within the 0.7 in which icons are sent out, so the panel
    // sleeps in the middle of a burst.
    frames(12);
    fly->object()->setActive(false);
    frames(5);
    fly->object()->setActive(true);
    EXPECT_THAT(told(), ElementsAre("cut1"));
    EXPECT_EQ(icons().first, 0);
    // After three rounds there are still no more than four icons; if a cut burst lost its icons,
    // the number would grow.
    EXPECT_LE(icons().second, 4);
    fly->StopPlay();  // no flight is left to be stopped
    play(1, "next");
    frames(60);
    EXPECT_THAT(told(), ElementsAre("next0", "next1"));
  }
  play(4, "closed");
  frames(12);
  // Destroying the panel ends the burst just as putting it to sleep does, with phase 1 alone.
  engine::destroy(fly->object());
  frames(60);
  EXPECT_THAT(told(), ElementsAre("closed1"));
}

TEST_F(FlightTest, AnIconBurstsAndSendsThreeTails) {
  fly->PlayGfxWithIcon(icon, "coin", "", {100, 100, 9}, {500, 100, 9}, "burst", "tail",
                       note("tail"), note("end"), "FF0000");
  Ref<Transform> flying = fly->transform()->child(0);
  // The colour is checked before any frame has run, so it has to be set within the call.
  EXPECT_EQ(flying->object()->inChildren<Vorn::UI::URawImage>()->color(),
            (engine::Color{1, 0, 0, 1}));
  frames(11);
  // The icon has risen from y 100 by the offset of 50, and the depth of 9 given with the start is
  // dropped.
  EXPECT_LT(engine::distance(flying->position(), {100, 150, 0}), 0.01f);
  frames(4);
  // The three parts of the template, one burst and three tails. Tails follow the burst in this
  // order, so children 4 and 5 are the first two of them.
  ASSERT_EQ(flying->childCount(), 3 + 1 + 3);
  EXPECT_FALSE(EngineObjectExtensions::IsUILocalAcitive(flying->child(0)->object()));
  EXPECT_THAT(told(), IsEmpty());
  // One tail flies straight to its goal, the others still wait, or fly beside it.
  Vec3 above = flying->child(4)->position(), straight = flying->child(5)->position();
  EXPECT_GT(straight.x, 100);
  EXPECT_LE(above.x, straight.x);
  frames(30);
  // The arriving tails are told apart from the end of the flight, which comes once and last.
  EXPECT_THAT(told(), ElementsAre("tail", "tail", "end"));
  EXPECT_FALSE(flying);
  // With the flight over, neither effect may keep an asset loaded.
  EXPECT_EQ(held(), 0);
}

TEST_F(FlightTest, TailsAloneFlyToBothSides) {
  fly->PlayGfx({0, 0, 0}, {400, 0, 0}, "tail", "", note("end"));
  frames(3);
  Ref<Transform> flying = fly->transform()->child(0);
  EXPECT_FALSE(flying->child(0)->object()->active());
  // Here the parts of the template are followed by two tails and no burst.
  ASSERT_EQ(flying->childCount(), 3 + 2);
  Ref<Transform> upper = flying->child(3), lower = flying->child(4);
  frames(11);
  // Start and goal both lie at y 0, so any height comes from the curve: one tail swings up, the
  // other down. The forward check makes sure that a tail is turned along its way towards x 400.
  EXPECT_GT(upper->position().y, 10);
  EXPECT_LT(lower->position().y, -1);
  EXPECT_GT(upper->forward().x, 0.5f);
  frames(20);
  EXPECT_THAT(told(), ElementsAre("end"));
}

TEST_F(FlightTest, APanelThatClosesInFlightGivesBackWhatItLoaded) {
  // The panel closes at different stages: before the first frame, while the icon rises, about when
  // it has arrived, and while tails are under way. Loads that are still pending must be given back
  // as well as finished ones.
  for (int time : {0, 5, 11, 14, 20}) {
    fly->PlayGfxWithIcon(icon, "coin", "", {}, {500, 100, 0}, "burst", "tail", none, note("end"),
                         "");
    fly->PlayGfx({}, {400, 0, 0}, "tail", "", note("end"));
    frames(time);
    engine::destroy(fly->object());
    EXPECT_EQ(held(), 0) << time;
    frames(1);
    EXPECT_THAT(told(), ElementsAre("end", "end"));
    open();
  }
  // The panel opened after the last round has to fly as usual, untouched by those closed before
  // it.
  fly->PlayGfx({}, {400, 0, 0}, "tail", "", note("end"));
  frames(40);
  EXPECT_THAT(told(), ElementsAre("end"));
}

// The wheel

TEST_F(RewardsTest, ASlowWheelInATurnedPanelGoesOnSmoothlyToItsPrize) {
  // The parent is turned by 90 degrees, so a mix of local and world angles would miss the prize.
  // The test reads local angles throughout.
  Ref<engine::SceneObject> panel = engine::createObject("panel");
  panel->transform()->setEulerAngles({0, 0, 90});
  Ref<LuckyWheelTween> wheel = engine::createObject("wheel", panel)->add<LuckyWheelTween>();
  wheel->rotSpeed = 90;
  for (float direction : {1.0f, -1.0f}) {
    wheel->_clockwise = direction;
    wheel->StartRotate(30, note("prize"));
    float last = wheel->transform()->localEulerAngles().z, way = 0, widest = 0;
    // Runs until the callback is heard; told() empties the list, so the next direction starts
    // clean.
    while (told().empty()) {
      frames(1, 0.02f);
      float angle = wheel->transform()->localEulerAngles().z;
      // The remainder takes the short way round: from 10 to 350 the difference of -340 becomes a
      // step of 20. The direction makes steps forward positive for both ways of turning.
      float step = std::remainder(last - angle, 360.0f) * direction;
      way = std::min(way, step);
      widest = std::max(widest, step);
      last = angle;
    }
    // A single frame may not jump by a third of a turn, and the smallest step shows whether the
    // wheel ever ran backwards.
    EXPECT_LT(widest, 120);
    EXPECT_GT(way, -0.1f) << "it turned back";
    EXPECT_NEAR(last, 30, 1.01f);
  }
}

TEST_F(RewardsTest, TheWheelStopsOnThePrizeAndMayBeSpunAgainAtOnce) {
  Ref<LuckyWheelTween> wheel = engine::createObject("wheel")->add<LuckyWheelTween>();
  // Pairs of the angle asked for and the one reached: -30 ends at 30 and 720 at 0, so the sign and
  // whole turns don't count.
  for (auto [angle, prize] : {std::pair(90.0f, 90.0f), {-30.0f, 30.0f}, {720.0f, 0.0f}}) {
    wheel->StartRotate(angle, note("prize"));
    // The wheel still turns after 4 seconds and has come to rest after 10.
    frames(80);
    EXPECT_THAT(told(), IsEmpty());
    frames(120);
    EXPECT_THAT(told(), ElementsAre("prize"));
    float off = wheel->transform()->eulerAngles().z - prize;
    // An angle of 359.5 is half a degree from 0, which a plain difference would not show.
    EXPECT_NEAR(std::remainder(off, 360.0f), 0, 1.01f) << angle;
  }
  const float settling = std::exchange(wheel->k, 0);  // without a speed it is there at once
  wheel->StartRotate(90, note("prize"));
  frames(120);
  EXPECT_THAT(told(), ElementsAre("prize"));
  EXPECT_NEAR(wheel->transform()->eulerAngles().z, 90, 1.01f);
  wheel->k = settling;
  // The callback starts the next spin while the first is being ended. StopRotate must end the
  // first one alone, and the second has to run to its own prize.
  wheel->StartRotate(90, [&] {
    heard->push_back("first");
    wheel->StartRotate(180, note("second"));
  });
  frames(20);
  wheel->StopRotate();
  EXPECT_THAT(told(), ElementsAre("first"));
  frames(200);
  EXPECT_THAT(told(), ElementsAre("second"));
  wheel->StopRotate();
  EXPECT_THAT(told(), IsEmpty());
  // A new spin ends the one under way and calls its callback at once, so no caller is left
  // waiting.
  wheel->StartRotate(90, note("overtaken"));
  wheel->StartRotate(90, note("closed"));
  EXPECT_THAT(told(), ElementsAre("overtaken"));
  engine::destroy(wheel->object());
  frames(1);
  EXPECT_THAT(told(), ElementsAre("closed"));
}

// Recruits

class RecruitTest : public RewardsTest {
 protected:
  // Builds the scene asleep and wakes it when the fields are filled, so that the component finds
  // its camera, clips and effects as it wakes.
  RecruitTest() {
    Ref<SceneObject> root = engine::createAsleep("Recruit");
    recruit = root->add<RecruitTween>();
    auto part = [&](const std::string& name) { return engine::createObject(name, root); };
    auto effects = [&](const std::string& name) {
      RecruitTween::Transforms made;
      // Each set has four effects, numbered 0 to 3; the numbers in the expected names are these
      // slots, not qualities.
      for (int i = 0; i < 4; ++i) {
        Ref<SceneObject> effect = part(name + std::to_string(i));
        effect->add<TelmToolkit::TelmGFXPlayer>();
        effect->setActive(false);
        made.emplace_back(effect->transform());
      }
      return made;
    };
    recruit->camera = part("Camera")->add<engine::Camera>();
    recruit->camAnim = recruit->camera->object()->add<engine::ClipPlayer>();
    for (const char* name : {"02_camera_01", "02_camera_02", "03_camera"}) {
      auto clip = New<engine::AnimationClip>();
      clip->setName(name);
      // The player knows a clip by the long name, while clip() returns the short one.
      recruit->camAnim->add("a_ui_summon_" + std::string(name), clip);
    }
    recruit->searchBeam = effects("one");
    recruit->searchBeam1 = effects("left");
    recruit->searchBeam2 = effects("middle");
    recruit->searchBeam3 = effects("right");
    recruit->camEffects = effects("lens");
    recruit->pedestalRoot = part("Pedestals")->transform();
    for (int i = 0; i < 5; ++i) {
      std::string name = "pedestal" + std::to_string(i);
      recruit->pedestals.emplace_back(part(name)->transform());
      recruit->showEffects.push_back({effects(name + " hero"), effects(name + " circle")});
    }
    engine::wakeTree(root);
    recruit->ResetPosition();
  }

  // The effects of the recruits that show.
  std::vector<std::string> shown() const {
    // Names come in the order in which the parts were created, not in that of their appearance:
    // beams, then lens effects, then pedestals.
    std::vector<std::string> names;
    for (int i = 0; i < recruit->transform()->childCount(); ++i) {
      Ref<SceneObject> part = recruit->transform()->child(i)->object();
      if (part->get<TelmToolkit::TelmGFXPlayer>() && part->active()) names.push_back(part->name());
    }
    return names;
  }
  std::string clip() const { return recruit->camAnim->clip ? recruit->camAnim->clip->name() : ""; }

  Ref<RecruitTween> recruit;
};

TEST_F(RecruitTest, PedestalsStandOverTheWholeView) {
  recruit->camera->fieldOfView = 60;  // the camera's angle when the scene woke
  std::vector<Vec3> corners = recruit->GetCorners(9.48f);
  // Half of the 60 degrees gives the tangent of 30, so the view is about 10.95 high at this
  // distance.
  float high = 2 * 9.48f * std::tan(30 * engine::degreesToRadians);
  float wide = high * recruit->camera->ratio();
  EXPECT_NEAR(engine::distance(corners[0], corners[2]), high, 1e-3);
  EXPECT_NEAR(engine::distance(corners[2], corners[3]), wide, 1e-3);
  for (int i = 0; i < 5; ++i) {
    // Five pedestals divide the width into six equal gaps. With a width of 12 they would stand at
    // 4, 2, 0, -2 and -4.
    float x = wide / 2 - wide / 6 * static_cast<float>(i + 1);
    EXPECT_NEAR(recruit->pedestals[i]->position().x, x, 1e-3);
  }
  EXPECT_EQ(recruit->GetPedestalsByIndex(4), recruit->pedestals[4]);
}

TEST_F(RecruitTest, OneHeroComesAfterTheBeamOfItsQuality) {
  // Quality 4 shows slot 2 of the beam and of the lens, and quality 5 shows slot 3: two less than
  // the quality. The first clip runs without effects, and the hero comes by 82 frames.
  recruit->PlayGetRewardTween(4, note("here"));
  frames(7);
  EXPECT_EQ(clip(), "02_camera_01");
  EXPECT_THAT(shown(), IsEmpty());
  frames(20);
  EXPECT_EQ(clip(), "02_camera_02");
  EXPECT_THAT(shown(), ElementsAre("one2", "lens2"));
  EXPECT_THAT(told(), IsEmpty());
  frames(55);
  EXPECT_THAT(told(), ElementsAre("here"));
  EXPECT_THAT(shown(), IsEmpty());
  EXPECT_TRUE(recruit->pedestalRoot->object()->active());

  // When recruiting goes on, the beam is left out: the callback comes within a frame, the clip
  // stays as it was and the pedestals remain.
  recruit->SetContinueRecruit(true, false);
  recruit->PlayGetRewardTween(5, note("next"));
  frames(1);
  EXPECT_THAT(told(), ElementsAre("next"));
  EXPECT_EQ(clip(), "02_camera_02");
  EXPECT_TRUE(recruit->pedestalRoot->object()->active());
  recruit->SetContinueRecruit(true, true);  // the beams of ten shine without them
  EXPECT_FALSE(recruit->pedestalRoot->object()->active());
}

TEST_F(RecruitTest, TenHeroesComeAfterThreeBeams) {
  recruit->SetContinueRecruit(true, true);
  EXPECT_EQ(recruit->camera->fieldOfView, 45);
  recruit->PlayTenGetRewardTween(2, 9, 5, note("here"));  // no beam exists for 9
  // Qualities 2 and 5 take slots 0 and 3 of the left and right beams, while the middle one stays
  // dark and doesn't keep the others from ending.
  frames(2);
  EXPECT_THAT(shown(), ElementsAre("left0", "right3", "lens0"));
  frames(50);
  EXPECT_THAT(told(), IsEmpty());
  frames(5);
  EXPECT_THAT(told(), ElementsAre("here"));
  EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(RecruitTest, TheCameraShowsTheirPlaceToOneHeroAndToTen) {
  Vec3 ofOne(0, 3, 3), ofTen(0, 4.35f, -4.8f);
  Ref<Transform> camera = recruit->camera->transform();
  recruit->SetContinueRecruit(true, true);
  EXPECT_EQ(camera->position(), ofTen);
  recruit->SetContinueRecruit(true, false);
  EXPECT_EQ(camera->position(), ofOne);
  EXPECT_EQ(recruit->camera->fieldOfView, 30);
  camera->setPosition({1, 3, 3});  // a clip has moved it
  // Nothing changes between one hero and ten here, so the camera isn't set back from where the
  // clip left it.
  recruit->SetContinueRecruit(true, false);
  EXPECT_EQ(camera->position(), Vec3(1, 3, 3));

  recruit->ResetPosition();
  float last = recruit->pedestals[0]->position().x;
  // A distance from the edge moves the outer pedestals towards the middle.
  recruit->edgeDis = 0.5f;
  recruit->ResetPosition();
  EXPECT_LT(std::abs(recruit->pedestals[0]->position().x), std::abs(last));
}

TEST_F(RecruitTest, AHeroWhoFollowsASkippedOneIsSeenFromTheSamePlace) {
  Ref<engine::AnimationClip> beams = recruit->camAnim->named("a_ui_summon_02_camera_02");
  // The clip lowers the camera from 3 to 2 within a second. Its end is what the next hero must be
  // seen from, so (0, 3, 3) becomes (0, 2, 3).
  beams->tracks = {{"", "position.y", {{{0, 3}, {1, 2}}}}};
  // The first hero is skipped before the beam clip starts, during the recruit and long after it;
  // the camera has to end up in the same place.
  for (int seen : {0, 10, 40, 200}) {  // frames for which the first hero was seen
    recruit->ResetPosition();
    recruit->PlayGetRewardTween(4, none);
    frames(seen);
    recruit->SetContinueRecruit(true, false);
    EXPECT_EQ(recruit->camera->transform()->position(), Vec3(0, 2, 3)) << seen;
  }
}

TEST_F(RecruitTest, ASkippedRecruitLeavesTheNextOfTenAlone) {
  recruit->PlayTenGetRewardTween(2, 3, 5, note("skipped"));
  // The beams of ten last a little over 50 frames. A timer left from the skipped recruit would
  // fire early in the second wait and put out the new beams.
  frames(50);
  recruit->SetContinueRecruit(true, true);
  EXPECT_THAT(told(), ElementsAre("skipped"));
  EXPECT_THAT(shown(), IsEmpty());
  recruit->PlayTenGetRewardTween(2, 3, 5, note("next"));
  frames(50);
  EXPECT_THAT(shown(), ElementsAre("left0", "middle1", "right3", "lens0"));
  EXPECT_THAT(told(), IsEmpty());
}

TEST_F(RecruitTest, ARecruitEndsTheOneThatStillPlays) {
  recruit->PlayGetRewardTween(4, note("first"));
  frames(40);
  // The first callback is heard within this call. The 50 frames that follow go beyond the time at
  // which the first recruit would have ended, so its old end must not touch the second.
  recruit->PlayGetRewardTween(5, note("second"));
  EXPECT_THAT(told(), ElementsAre("first"));
  frames(50);
  EXPECT_THAT(shown(), ElementsAre("one3", "lens3"));
  EXPECT_THAT(told(), IsEmpty());
}

TEST_F(RecruitTest, ASkippedRecruitLeavesNothingToTheNextOne) {
  recruit->PlayGetRewardTween(4, note("skipped"));
  frames(40);
  recruit->ResetPosition();
  EXPECT_THAT(told(), ElementsAre("skipped"));
  EXPECT_THAT(shown(), IsEmpty());
  recruit->PlayGetRewardTween(5, note("next"));
  // The next recruit needs its full 82 frames, 70 and 12, however far the skipped one had come.
  frames(70);
  EXPECT_FALSE(recruit->pedestalRoot->object()->active());
  EXPECT_THAT(told(), IsEmpty());
  frames(12);
  EXPECT_THAT(told(), ElementsAre("next"));

  recruit->ShowEffectByIndex(0, 5, none);
  recruit->SetContinueRecruit(false, true);
  // The clip would lead the camera away from the ten recruits.
  EXPECT_FALSE(recruit->camAnim->isPlaying());
}

TEST_F(RecruitTest, EachQualityHasItsAppearance) {
  // The slots of the pedestal effects follow no simple rule, unlike those of the beams, so each
  // quality is listed with its own.
  const std::pair<int, int> slots[] = {{2, 2}, {3, 1}, {4, 3}, {5, 0}, {1, 1}};
  for (auto [quality, slot] : slots) {
    // Clears the effects of the round before, which would otherwise be among those that show.
    recruit->SetContinueRecruit(false, false);
    recruit->ShowEffectByIndex(3, quality, note("shown"));
    std::string number = std::to_string(slot);
    EXPECT_THAT(shown(), ElementsAre("pedestal3 hero" + number, "pedestal3 circle" + number));
  }
  recruit->ShowEffectByIndex(3, 3, none);  // the next hero's effect on the same pedestal
  recruit->ShowEffectByIndex(3, 5, none);
  EXPECT_THAT(shown(), ElementsAre("pedestal3 hero0", "pedestal3 circle0"));
  recruit->SetContinueRecruit(false, false);
  // There is no pedestal 9 and no appearance for quality 77; both calls must pass without showing
  // anything.
  recruit->ShowEffectByIndex(9, 2, none);
  recruit->ShowEffectByIndex(1, 77, none);
  EXPECT_THAT(shown(), IsEmpty());
  frames(1);
  // The five notes of the loop have come by this frame, even though later calls cleared the
  // effects they belonged to.
  EXPECT_EQ(told().size(), 5u);
  EXPECT_EQ(clip(), "03_camera");

  recruit->SetCameraVisible(true);
  EXPECT_EQ(recruit->camera->layers, 1 << 14);
  recruit->SetCameraVisible(false);
  EXPECT_EQ(recruit->camera->layers, 0);
}

TEST_F(RewardsTest, OnlyStrongDevicesBlurTheRecruitsMotion) {
  auto profile = New<engine::VolumeProfile>();
  auto blur = New<engine::MotionBlur>();
  blur->intensity.set(0.5f);
  profile->settings = {blur};
  // The strong level comes last on purpose: had a weaker one written its 0 into the shared
  // profile, 0.5 could no longer be found here.
  const std::pair<QualityLevel, float> levels[] = {
      {QualityLevel::Low, 0}, {QualityLevel::Normal, 0}, {QualityLevel::High, 0.5f}};
  for (auto [level, intensity] : levels) {
    GameQuality::Instance()->SwitchLevel(level);
    Ref<SceneObject> scene = engine::createObject("scene");
    Ref<engine::Volume> volume = engine::createObject("Camera", scene)->add<engine::Volume>();
    volume->profile = profile;  // a stored profile, which is the same at each visit
    scene->add<RecruitEffectControl>();
    frames(1);
    EXPECT_EQ(engine::Volume::blended<engine::MotionBlur>()->intensity.value, intensity);
    // The scene goes before the next round, so that its volume no longer takes part in the blend.
    engine::destroy(scene);
    frames(1);
  }
}

}  // namespace
}  // namespace client
