// The camera of a level: it follows, runs where the script sends it, presents a boss and shakes.
#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/show/cam_follow.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/scene/pace.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Vec3;
using testing::ElementsAre;

// Sends the level's camera about by script events and compares its place, angles and field of view
// with what they should lead to. The helpers ask the manager anew at each call, so they also work
// after a test has begun another level. At rest the camera keeps 11 above and 10.6 behind the
// hero. A script has to end this following before it can run the camera elsewhere; otherwise the
// run is refused with an error. Tests that look for jumps measure the longest way within a single
// frame.
class ShootCameraTest : public ScriptTest {
 protected:
  static Ref<ShootCameraManager> Manager() { return ShootCameraManager::Instance(); }
  static Ref<engine::Camera> Camera() { return Manager()->GetCurCamera(); }
  static Vec3 Place() { return Camera()->transform()->position(); }
  static bool Shows(int layer) { return Camera()->layers & engine::Layers::bit(layer); }
};

// BCamFollow is left out, which ends the following. This step comes first wherever a run is meant
// to succeed.
constexpr const char* away = R"({ "doEvent": "SetCameraFollow" })";
// Place, turn and field of view all change within half a second. The target names no z, so the run
// ends at 5, 20, 0.
constexpr const char* run =
    R"({ "doEvent": "SetCameraMove", "CameraOperationType": "All", "CameraDuration": 0.5,
         "CameraTargetPos": { "x": 5, "y": 20 }, "CameraTargetRota": { "x": 80 },
         "CameraTargetFov": 60 })";
// The camera looks at the boss as it looks at the hero: he stands at z 20, and 20 - 10.6 gives the
// 9.4 of the target, with the same height of 11.
constexpr const char* boss =
    R"({ "doEvent": "ShowBossFeature", "CameraSpeed": 20, "CameraTargetPos": { "y": 11, "z": 9.4 },
         "CameraTargetRota": { "x": 40 }, "CameraDuration": 1, "DynamicEnableGroup_ID": 1001,
         "BossName": "Walker", "BossSkill1": "a", "BossSkill2": "b", "BossSkill3": "c" })";
// The boss is disabled until the presentation enables his group 1001.
constexpr const char* bossLayout =
    R"("group": [{ "id": 1001, "objIdList": [5001] }],
       "units": [{ "id": 5001, "groupId": 1001, "configId": 3002, "unitScale": 1,
                   "isEnable": false, "position": { "z": 20 }, "posList": [{}] }])";

TEST_F(ShootCameraTest, ItFollowsRunsAndComesBack) {
  Script(
      Event(1, std::string(away) + "," + run) + "," +
      Event(2, R"({ "doEvent": "ResetFollowPos", "CameraSpeed": 40 })") + "," +
      Event(3, R"({ "doEvent": "SetCameraFollow", "BCamFollow": true })") + "," + Event(4, run) +
      "," +
      Event(
          5,
          R"({ "doEvent": "SetCameraMove", "CameraOperationType": "All", "CameraDuration": 0.5 })"));
  const Vec3 behind{0, 11, -10.6f};
  Stand({3, 0, 0});
  EXPECT_EQ(Place(), Vec3(3, 0, 0) + behind);
  float pitch = Camera()->transform()->eulerAngles().x, fov = Camera()->fieldOfView;

  Start(1);
  Play(0.3f);
  EXPECT_TRUE(Runs(1));
  Play(0.4f);
  EXPECT_FALSE(Runs(1));
  EXPECT_EQ(Place(), Vec3(5, 20, 0));
  EXPECT_NEAR(Camera()->transform()->eulerAngles().x, 80, 0.01f);
  EXPECT_EQ(Camera()->fieldOfView, 60);

  // The way home is about 14 long and takes some 0.35 seconds at speed 40. The hero moves after
  // 0.2 of them, so the camera has to aim at where he is now and not at where he was when it set
  // out.
  Start(2);
  Play(0.2f);
  Stand({4, 0, 0});
  Play(0.4f);
  EXPECT_FALSE(Runs(2));
  EXPECT_EQ(Place(), Vec3(4, 0, 0) + behind) << "where the hero is by then";
  Stand({5, 0, 0});
  EXPECT_EQ(Place(), Vec3(5, 0, 0) + behind) << "it doesn't halt before it follows again";
  Stand({4, 0, 0});
  EXPECT_NEAR(Camera()->transform()->eulerAngles().x, pitch, 0.01f);
  EXPECT_EQ(Camera()->fieldOfView, fov);

  // This run names no field of view, and the present one has to be kept instead of being taken for
  // 0.
  Start(5);
  Play(0.6f);
  EXPECT_EQ(Camera()->fieldOfView, fov) << "the script names none";
  Start(2);
  Play(0.6f);

  // From here the camera follows by the script's own order, so the next run is refused. The
  // refusal is reported, but the event has to end all the same, or the script would hang.
  Start(3);
  frame();
  engine.expectError("can't be sent away while it follows");
  Start(4);
  Play(1);
  EXPECT_FALSE(Runs(4)) << "the script goes on";
  EXPECT_EQ(Place(), Vec3(4, 0, 0) + behind) << "it follows";
}

TEST_F(ShootCameraTest, TheLevelTurnsIt) {
  Begin();
  Manager()->SetCameraEulerY(90);
  // The angle takes effect on the offset when the camera is set up again. The camera then stands
  // at x 10.6 instead of z -10.6, and from there it has to look along -x, which is a turn of 270.
  Manager()->Init();
  EXPECT_LT(distance(Manager()->offset, {10.6f, 11, 0}), 0.001f);
  EXPECT_NEAR(Camera()->transform()->eulerAngles().y, 270, 0.01f);
  // The middle of the screen is on the ground, and the corners are around it.
  std::vector<Vec3> corners = Manager()->GetCameraViewPos();
  ASSERT_EQ(corners.size(), 4u);
  for (Vec3 corner : corners) EXPECT_NEAR(corner.y, 0, 0.01f);
}

TEST_F(ShootCameraTest, ABossIsPresented) {
  Script(Event(1, std::string(away) + "," + boss), bossLayout);
  Start(1);
  frames(2);
  EXPECT_TRUE(Level()->IsPauseBattle());
  EXPECT_FALSE(Shows(0));
  Play(4);
  EXPECT_FALSE(Runs(1));
  EXPECT_FALSE(Level()->IsPauseBattle());
  EXPECT_TRUE(Shows(0));
  // Key 23 frames the scene, with false at its start and true at its end. Between them, 21 brings
  // the boss's name and skills, and 22 follows it.
  EXPECT_THAT(notices, ElementsAre(Args{23, none, false}, Args{21, none, "Walker", "a", "b", "c"},
                                   Args{22}, Args{23, none, true}));
  EXPECT_EQ(CharacterManager::Instance()->enemysChars.size(), 1u);
  // The script has no step that lets the camera follow again, so the presentation itself has to
  // bring it home.
  EXPECT_EQ(Place(), Vec3(0, 11, -10.6f));
}

TEST_F(ShootCameraTest, ABossWhomItCantPresentComesAllTheSame) {
  engine.expectError("can't be sent away while it follows");
  // There is no step that ends the following, so the camera can't go to the boss. He must come
  // nevertheless and the event must end, or the level would lack its enemy.
  Script(Event(1, boss), bossLayout);
  Start(1);
  Play(1);
  EXPECT_FALSE(Runs(1));
  EXPECT_EQ(CharacterManager::Instance()->enemysChars.size(), 1u);
}

TEST_F(ShootCameraTest, WhoAsksForMoveAfterMoveIsntAnsweredWhileItFollows) {
  engine.expectError("can't be sent away while it follows");
  Script(Event(1, run, "", R"("runType": "passive", "canRepeat": true)"));
  Start(1);
  int ends = 0;
  // A single refused run lets its event end, as event 4 of the first test shows. Here a second
  // request comes right after it, and neither is answered: the event still runs a second later,
  // and this callback hasn't been called.
  Manager()->MoveCamera(ECameraOperation::Move, 0, {}, 0, 0, {}, 0, 0, 0, 0, [&] { ++ends; });
  Play(1);
  EXPECT_TRUE(Runs(1));
  EXPECT_EQ(ends, 0);
}

TEST_F(ShootCameraTest, ItDoesntJumpHomeFromABossWhomItHasShownBefore) {
  // The first run already ends at the place from which the boss is shown, so the presentation's
  // own way there has no length.
  Script(Event(1, std::string(away) + R"(, { "doEvent": "SetCameraMove", "CameraDuration": 0.5,
                                             "CameraTargetPos": { "y": 11, "z": 9.4 } },
                                           { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 1 },)" +
                      boss),
         bossLayout);
  Start(1);
  Play(1);
  // Home is 20 away, from z 9.4 to -10.6. A jump there in one frame would show as 20, well over
  // the limit of 5.
  float most = 0;
  for (int i = 0; i < 60; ++i) {
    Vec3 before = Place();
    frame();
    most = std::max(most, distance(before, Place()));
  }
  EXPECT_EQ(Place(), Vec3(0, 11, -10.6f));
  EXPECT_LT(most, 5);
}

TEST_F(ShootCameraTest, TwoBossesArePresentedOneAfterTheOther) {
  const std::string all = std::string(away) + "," + boss +
                          R"(, { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 1 },
                             { "doEvent": "SetCameraFollow", "BCamFollow": true })";
  Script(Event(1, all) + "," + Event(2, all), bossLayout);
  Start(1);
  Start(2);
  // By now the first presentation is over and the second is under way. The end of the first must
  // not have ended the pause or brought back layer 0 for the second.
  Play(3.5f);
  EXPECT_FALSE(Runs(1));
  EXPECT_TRUE(Runs(2));
  EXPECT_TRUE(Level()->IsPauseBattle());
  EXPECT_FALSE(Shows(0));
  // Home lies at z -10.6 and the place before the boss at 9.4, so a positive z shows that the
  // camera is past the middle of the way.
  EXPECT_GT(Place().z, 0) << "it has left the hero once more";
  Play(3);
  EXPECT_FALSE(Runs(2));
  EXPECT_FALSE(Level()->IsPauseBattle());
  EXPECT_TRUE(Shows(0));
  EXPECT_EQ(notices.back(), (Args{23, none, true}));
  EXPECT_EQ(Place(), Vec3(0, 11, -10.6f));
}

// A boss who was on the field before is introduced, too.
TEST_F(ShootCameraTest, ABossMovesWhileHeIsPresented) {
  for (bool wasThere : {false, true}) {
    SCOPED_TRACE(wasThere);
    Script(Event(1, std::string(away) + "," + boss), bossLayout);
    DynamicUnitManager::Instance()->SetUnitEnable(5001, wasThere);
    // A boss who is enabled beforehand gets time to come onto the field.
    Play(0.5f);
    Start(1);
    Play(1.5f);
    ASSERT_TRUE(Level()->IsPauseBattle());
    ASSERT_EQ(CharacterManager::Instance()->enemysChars.size(), 1u);
    Ref<engine::Transform> walker = CharacterManager::Instance()->enemysChars[0]->transform;
    // The battle is paused here, but the boss has to be animated at full pace while he is
    // introduced.
    EXPECT_EQ(engine::paceOf(walker->object()->inChildren<ShootPreAniActionMgr>()), 1);
    Level()->EndLevel();
    frame();
  }
}

// Two events move the camera, and each may keep it for any time.
TEST_F(ShootCameraTest, ItComesHomeSmoothlyFromTwoEventsAtOnce) {
  // Nodes count from 0: the run is 1 and the way home is 3, and each is awaited before the next
  // step. The follow step at the end closes the tour.
  auto tour = [](int id, const std::string& x, const std::string& seconds) {
    return Event(
        id,
        std::string(away) +
            R"(, { "doEvent": "SetCameraMove", "CameraOperationType": "All", "CameraDuration": )" +
            seconds + R"(, "CameraTargetPos": { "y": 14, "x": )" + x +
            R"( }, "CameraTargetRota": { "x": 60 } },
                        { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 1 },
                        { "doEvent": "ResetFollowPos", "CameraSpeed": 15 },
                        { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 3 },
                        { "doEvent": "SetCameraFollow", "BCamFollow": true })",
        "", R"("runType": "passive", "canRepeat": true)");
  };
  // The tours go to opposite sides, 16 apart, so a camera that snapped from one target to the
  // other would exceed the limit of 5.
  Script(tour(1, "8", "1") + "," + tour(2, "-8", "2.2") + "," + tour(3, "-8", "1"));
  Vec3 home = Place(), angles = Camera()->transform()->eulerAngles();
  // Each pair names the second event and how long after the first it starts. Event 1 needs 1
  // second out and a little under 0.9 back, some 13 at speed 15, so a start after 1.9 falls just
  // as it gets home.
  for (auto [other, later] : {std::pair(2, 0.0f), {2, 1.9f}, {3, 0.0f}, {3, 0.5f}, {3, 1.5f}}) {
    SCOPED_TRACE(testing::Message() << other << " after " << later);
    Start(1);
    Play(later);
    Start(other);
    float most = 0;
    for (int i = 0; i < 140; ++i) {
      Vec3 before = Place();
      frame();
      most = std::max(most, distance(before, Place()));
    }
    EXPECT_LT(most, 5) << "it jumps";
    EXPECT_FALSE(Runs(1) || Runs(other));
    EXPECT_EQ(Place(), home);
    EXPECT_LT(distance(Camera()->transform()->eulerAngles(), angles), 0.01f);
    // The player stays where he is put, so home moves on by 1 with each round.
    Stand(PlaceOf(Player()) + Vec3{1, 0, 0});
    EXPECT_EQ(Place(), home + Vec3(1, 0, 0)) << "it follows again";
    home.x += 1;
  }
}

TEST_F(ShootCameraTest, AnEventThatGoesBackToItsRunsLeavesItToTheNextOne) {
  engine.expectError("can't be sent away while it follows");
  const std::string done = R"(, { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 1 })";
  // GotoIndex 1 leads back to the run and passes over the step that ended the following. After
  // event 2 has made the camera follow again, the repeated runs of event 1 are refused, and they
  // must not disturb event 3, whose run has to reach its target.
  Script(Event(1, std::string(away) + R"(, { "doEvent": "SetCameraMove", "CameraDuration": 0.5,
                                             "CameraTargetPos": { "x": -5, "y": 20 } })" +
                      done + R"(, { "doEvent": "GotoNode", "GotoIndex": 1 })") +
         "," + Event(2, R"({ "doEvent": "SetCameraFollow", "BCamFollow": true })") + "," +
         Event(3, std::string(away) + "," + run));
  Start(1);
  Play(1.2f);
  Start(2);
  Play(1);
  Start(3);
  Play(2);
  EXPECT_EQ(Place(), Vec3(5, 20, 0));
}

TEST_F(ShootCameraTest, ItComesHomeFromAnEventThatIsBrokenOff) {
  Script(Event(1, std::string(away) + "," + run + R"(, { "doEvent": "WaitTime", "Wait_Time": 9 },
                     { "doEvent": "SetCameraFollow", "BCamFollow": true })",
               "", R"("runType": "passive", "canInterrupt": true)"));
  Stand({3, 0, 0});
  Vec3 angles = Camera()->transform()->eulerAngles();
  Start(1);
  Play(1);
  EXPECT_EQ(Place(), Vec3(5, 20, 0));
  // The hero's move breaks the event off during its wait of 9 seconds, so its last step, which
  // would let the camera follow, isn't reached. The camera has to find its way home without it, to
  // the hero's new place.
  Stand({4, 0, 0});
  EXPECT_FALSE(Runs(1));
  Play(1);
  EXPECT_EQ(Place(), Vec3(4, 11, -10.6f));
  EXPECT_LT(distance(Camera()->transform()->eulerAngles(), angles), 0.01f);
}

TEST_F(ShootCameraTest, ItStaysWithAnEventWhenAnotherIsBrokenOff) {
  const std::string scene =
      std::string(away) + "," + run + R"(, { "doEvent": "WaitTime", "Wait_Time": 2 },
                     { "doEvent": "SetCameraFollow", "BCamFollow": true })";
  Script(Event(1, scene, "", R"("runType": "passive", "canInterrupt": true)") + "," +
         Event(2, scene));
  Stand({3, 0, 0});
  Start(1);
  Start(2);
  Play(1);
  // This breaks off event 1, while event 2 can't be interrupted and goes on. The camera must stay
  // at the target as long as event 2 still needs it.
  Stand({4, 0, 0});
  EXPECT_FALSE(Runs(1));
  Play(0.5f);
  EXPECT_EQ(Place(), Vec3(5, 20, 0));
  // The run of 0.5 and the wait of 2 make 2.5 seconds, which are over after this one.
  Play(1);
  EXPECT_FALSE(Runs(2));
  EXPECT_EQ(Place(), Vec3(4, 11, -10.6f));
}

TEST_F(ShootCameraTest, ItsRunsPauseWithTheLevel) {
  Script(Event(1, std::string(away) + "," + run));
  Start(1);
  Play(0.2f);
  // The pause falls into the middle of the run, 0.2 seconds after its start. The camera has to
  // halt there and afterwards finish the rest, neither starting again nor leaping to the end.
  Level()->PauseLevel();
  Vec3 place = Place();
  Play(1);
  EXPECT_EQ(Place(), place);
  Level()->ResumeLevel();
  Play(0.5f);
  EXPECT_FALSE(Runs(1));
  EXPECT_EQ(Place(), Vec3(5, 20, 0));
}

// The level ends at each moment of a boss's introduction, once in one of its notices.
TEST_F(ShootCameraTest, ItEndsWithItsLevel) {
  // A negative number marks the round in which a notice ends the level; its amount is still the
  // time to play.
  for (float seconds : {0.0f, 0.3f, 0.9f, 1.4f, 2.2f, -1.0f}) {
    // The handler of an earlier round would otherwise end this round's level as well.
    Run("OnNews = nil");
    Script(Event(1, std::string(away) + "," + boss) + "," + Event(2, run), bossLayout);
    float fov = Camera()->fieldOfView;
    if (seconds < 0) {
      Run("OnNews = function(id, key) if key == 23 then "
          "Client.Vorn.ShootingGame.ShootGameManager.Instance:EndLevel() end end");
    }
    Start(1);
    Start(2);
    Play(std::abs(seconds));
    // In the marked round the handler has ended the level already.
    if (seconds >= 0) Level()->EndLevel();
    frame();
    EXPECT_TRUE(Shows(0)) << seconds;
    // The run of event 2 goes for a field of view of 60, so the old value has to be restored even
    // if the level ends midway.
    EXPECT_EQ(Camera()->fieldOfView, fov) << seconds;
    Vec3 place = Place();
    notices.clear();
    // Nothing that was begun may go on after the end: no notice is told, the camera stays put, and
    // the game's manager isn't brought back to life.
    Play(3);
    EXPECT_THAT(notices, testing::IsEmpty()) << seconds;
    EXPECT_EQ(Place(), place) << seconds;
    EXPECT_FALSE(ShootGameManager::InstanceIfAlive()) << seconds;
  }
}

TEST_F(ShootCameraTest, ALevelMayBeLeftAsItsBossWasShown) {
  Script(
      Event(
          1,
          std::string(away) +
              R"(, { "doEvent": "ShowBossFeature", "DynamicEnableGroup_ID": 1001, "CameraDuration": 0.5 })"),
      bossLayout);
  // The whole scene is left from inside the notice, so the presentation has to cope with its level
  // vanishing while it still tells of itself.
  Run("OnNews = function(id, key) if key == 22 then "
      "Client.BigWorldManager.Instance:ExitSceneManager() end end");
  Start(1);
  Play(1);
  EXPECT_FALSE(ShootGameManager::InstanceIfAlive());
}

TEST_F(ShootCameraTest, TheStrongerShakeWins) {
  // Shakes 21 and 22 last equally long and have a strength of 1; what ranks 21 above 22 is its
  // vibrato, 7 to 3. The two entries for 21 differ in their axis, so a shake along x shows that
  // the first one counts.
  Write("level0/resources/level0/shakes.asset", R"({ "class": "CameraShakeScriptObj",
    "cameraShakeInfos": [
      { "id": 21, "duration": 1, "strength": { "x": 1 }, "vibrato": 7 },
      { "id": 21, "duration": 1, "strength": { "z": 1 }, "vibrato": 7 },
      { "id": 22, "duration": 1, "strength": { "y": 1 }, "vibrato": 3 }] })");
  Begin();
  // The path is shared by all managers, so the old one is kept and put back at the end. Otherwise
  // later tests would read these shakes.
  std::string path = std::exchange(ShootCameraManager::cameraShakeConfigPath, "level0/shakes");
  engine.expectError("of two shakes 21 the first counts");
  // The manager has to start afresh to read the new path, and gets some frames for loading before
  // it is set up.
  Manager()->Destroy();
  Manager()->Start();
  frames(10);
  Manager()->Init();
  // How far the camera shakes within a third of a second.
  auto shake = [&](int id) {
    // The greatest distance is kept for each axis, because a single frame may catch the camera as
    // it passes through the middle.
    Manager()->CameraShakeById(id);
    Vec3 most;
    for (int i = 0; i < 7; ++i) {
      frame();
      Vec3 place = Camera()->transform()->localPosition();
      most = {std::max(most.x, std::abs(place.x)), std::max(most.y, std::abs(place.y)),
              std::max(most.z, std::abs(place.z))};
    }
    return most;
  };
  EXPECT_EQ(shake(21), Vec3()) << "it doesn't follow";
  Manager()->SetFollowEnable(true);
  EXPECT_GT(shake(21).x, 0.01f);
  // Shake 21 is still going after the seven frames, so the weaker 22 is turned away. Once 21 has
  // run out, 22 is let in, and 21 may then break into it.
  EXPECT_EQ(shake(22).y, 0);
  Play(1);
  EXPECT_EQ(Camera()->transform()->localPosition(), Vec3());
  EXPECT_GT(shake(22).y, 0.01f);
  EXPECT_GT(shake(21).x, 0.01f);
  Level()->PauseLevel();
  Vec3 place = Camera()->transform()->localPosition();
  Play(1);
  EXPECT_EQ(Camera()->transform()->localPosition(), place);
  Level()->ResumeLevel();
  Play(1);
  EXPECT_EQ(shake(7), Vec3()) << "nobody knows it";
  // Each new shake comes while the last one still displaces the camera. It has to start from the
  // resting place: if the offsets added up, 40 shots would carry the camera beyond the strength of
  // 1.
  for (int shot = 0; shot < 40; ++shot) {
    Manager()->CameraShakeById(21);
    frames(3);
    EXPECT_LE(length(Camera()->transform()->localPosition()), 1.001f) << "it strays";
  }
  ShootCameraManager::cameraShakeConfigPath = path;
}

TEST_F(ShootCameraTest, AnotherOneFollows) {
  Begin();
  // A second camera with the same component takes over the same offset from the hero, while the
  // manager's own camera stays where it is.
  auto other = engine::createObject("camera")->add<CamFollow>();
  other->isEnable = true;
  Stand({4, 0, 0});
  frame();
  EXPECT_EQ(other->transform()->position(), Vec3(4, 11, -10.6f));
  Vec3 place = Place();
  Stand({8, 0, 0});
  EXPECT_EQ(Place(), place);
  Level()->EndLevel();
  frames(3);
  EXPECT_FALSE(ShootGameManager::InstanceIfAlive());
  // The test made this object itself, so the end of the level isn't relied on to remove it.
  engine::destroy(other->object());
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
