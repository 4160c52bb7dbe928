// A level's events take things from the player, and others give them back. Here it is the battle
// and the controls, and at times the camera.
#include "client/shooter/script/player_loans.h"

#include "client/core/uplayer_prefs.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/motion/animator.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

// The flags read the other way round from what one expects: MonsterGroupOpen pauses the battle,
// and UpdatePlayerControlState without LimitPlayer takes the controls. giveBack has the opposite
// flags.
const std::string take = R"({ "doEvent": "PauseLogic", "MonsterGroupOpen": true },
                            { "doEvent": "UpdatePlayerControlState" })";
const std::string giveBack = R"({ "doEvent": "PauseLogic" },
                                { "doEvent": "UpdatePlayerControlState", "LimitPlayer": true })";

class PlayerLoansTest : public ScriptTest {
 protected:
  // Scenes can be repeated and, unless told otherwise, broken off. Several tests depend on one
  // scene that can't be.
  static std::string Scene(int id, const std::string& steps, const char* canInterrupt = "true") {
    return Event(
        id, steps, "",
        R"("runType": "passive", "canRepeat": true, "canInterrupt": )" + std::string(canInterrupt));
  }
  static std::string Wait(const char* seconds) {
    return R"({ "doEvent": "WaitTime", "Wait_Time": )" + std::string(seconds) + " }";
  }
  static std::string Next(int event) {
    return R"({ "doEvent": "TriggerEventID", "TriggerEvent_ID": )" + std::to_string(event) + " }";
  }
  // A teammate performs, and then acts again.
  static std::string MatesScene(int id, const char* seconds, const char* canInterrupt = "true") {
    // The object is left open on purpose: the first use adds PlayObjAni_Enable and closes it, the
    // second closes it at once and so ends the gesture.
    const std::string gesture =
        R"({ "doEvent": "PlayObjAnim", "PlayObj_ID": 7, "PlayObjAni_Path": "Skill")";
    return Scene(id,
                 gesture + R"(, "PlayObjAni_Enable": true }, )" + Wait(seconds) + "," + gesture +
                     R"( }, { "doEvent": "EnableAI", "DelObj_ID": 7, "Enable_AI": true })",
                 canInterrupt);
  }
  static Ref<ChaState> Mate() {
    // The dialogId is the 7 by which the steps of MatesScene find the teammate.
    Know("RoleBaseHero", 2050,
         "{ chaType = 2, camp = 1, dialogId = 7, modelPath = 'models/prefabs/shoot_hero', "
         "attributeId = 200 }");
    return CharacterManager::Instance()->CreateTeammate(2050, 1, {}, 0);
  }
  static bool IsFree() {
    // Battle and controls are lent together, so each call also checks that the two agree, and the
    // answer of one stands for both.
    bool canMove = Player()->controlState().canMove;
    EXPECT_EQ(Level()->IsPauseBattle(), !canMove);
    return canMove;
  }
};

// Two events hold the same things at once, and the end of the first must not free what the second
// still needs.
TEST_F(PlayerLoansTest, OfSeveralEventsTheLastOneGivesBack) {
  Script(Scene(1, take + "," + Wait("0.5") + "," + giveBack) + "," +
         Scene(2, take + "," + Wait("1") + "," + giveBack) + "," + Scene(3, take + "," + Next(4)) +
         "," + Scene(4, Wait("0.5") + "," + giveBack));
  for (int other : {1, 3}) {
    SCOPED_TRACE(other == 1 ? "it gives back itself" : "it leaves that to the next one");
    Start(other);
    Start(2);
    // After 0.8 seconds the wait of 0.5 is over, whether in event 1 or in event 4 that event 3
    // started, but event 2 waits for a full second. At 1.2 it is over too and the player is free.
    Play(0.8f);
    EXPECT_FALSE(Runs(1) || Runs(4));
    EXPECT_FALSE(IsFree());
    Play(0.4f);
    EXPECT_FALSE(Runs(2));
    EXPECT_TRUE(IsFree());
  }
}

TEST_F(PlayerLoansTest, AnEventThatIsBrokenOffGivesBackWhatItHad) {
  // Event 1 would give back itself and event 2 has yet to start the one that would. Event 3 has
  // already started 6, which is broken off along with it. Event 4 has started 5, which can't be
  // broken off and keeps the player until its second is over.
  Script(Scene(1, take + "," + Wait("9") + "," + giveBack) + "," +
         Scene(2, take + "," + Wait("9") + "," + Next(5)) + "," + Scene(3, take + "," + Next(6)) +
         "," + Scene(4, take + "," + Next(5) + "," + Wait("9")) + "," +
         Scene(5, Wait("1") + "," + giveBack, "false") + "," +
         Scene(6, Wait("9") + "," + giveBack));
  for (auto [event, isFreeAtOnce] : {std::pair(1, true), {2, true}, {3, true}, {4, false}}) {
    SCOPED_TRACE(event);
    // The hero has to be below full health first, or the 600 further down would be no healing and
    // break nothing off.
    Player()->ForceChangeHP(500);
    Start(event);
    frames(5);
    EXPECT_FALSE(IsFree());
    Player()->ForceChangeHP(600);  // a hero who is healed breaks the skill off
    frame();
    EXPECT_FALSE(Runs(event) || Runs(6));
    EXPECT_EQ(IsFree(), isFreeAtOnce) << "another one goes on with it";
    // Longer than the one second of event 5, which gives back at its end.
    Play(1.5f);
    EXPECT_TRUE(IsFree());
  }
}

TEST_F(PlayerLoansTest, AGestureEndsWithAnEventThatIsBrokenOff) {
  // Without a PlayObj_ID the gesture is the player's own.
  const std::string gesture = R"({ "doEvent": "PlayObjAnim", "PlayObjAni_Path": "Skill")";
  Script(
      Scene(1, gesture + R"(, "PlayObjAni_Enable": true }, )" + Wait("9") + "," + gesture + " }"));
  Player()->ForceChangeHP(500);
  Start(1);
  frames(3);
  const auto performs = [] {
    return Player()->_animator->getBool(engine::Animator::hash("Skill"));
  };
  EXPECT_TRUE(performs());
  Player()->ForceChangeHP(600);
  frame();
  EXPECT_FALSE(Runs(1));
  EXPECT_FALSE(performs());
}

TEST_F(PlayerLoansTest, OnlyWhoeverStoodStillForAnEventActsWhenItIsBrokenOff) {
  Script(MatesScene(1, "9"));
  Ref<ChaState> mate = Mate();
  for (bool acts : {true, false}) {
    // The scene turns the teammate's own acting off in both rounds. Breaking it off has to bring
    // back what was there before, so a mate who stood still already goes on standing.
    mate->SetAIEnable(acts);
    Player()->ForceChangeHP(500);
    Start(1);
    frames(3);
    EXPECT_FALSE(mate->AIEnabled);
    Player()->ForceChangeHP(600);
    frame();
    EXPECT_FALSE(Runs(1));
    EXPECT_EQ(mate->AIEnabled, acts);
  }
}

TEST_F(PlayerLoansTest, WhoeverPerformsInAnotherSceneStaysThereWhenOneIsBrokenOff) {
  // Both scenes use the same teammate and gesture, but only the first can be broken off. It must
  // leave him alone as long as the second still needs him.
  Script(MatesScene(1, "1") + "," + MatesScene(2, "1", "false"));
  Ref<ChaState> mate = Mate();
  Player()->ForceChangeHP(500);
  Start(1);
  Start(2);
  frames(3);
  Player()->ForceChangeHP(600);
  frame();
  EXPECT_FALSE(Runs(1));
  EXPECT_FALSE(mate->AIEnabled);
  EXPECT_TRUE(mate->_animator->getBool(engine::Animator::hash("Skill")));
  // Now the second of scene 2 is over, and its last step lets him act again.
  Play(1.1f);
  EXPECT_TRUE(mate->AIEnabled);
}

// Saves a level in the middle of a scene, begins it again from what was saved, and expects battle,
// controls and camera as they were at that moment.
TEST_F(PlayerLoansTest, WhoeverReturnsFindsThemAsHeLeftThem) {
  Know("Task", 12, "{ taskType = 2, taskLimit = 5 }");
  // Moves the camera up to 20 within 0.1 seconds, so a camera that didn't come home is easy to
  // tell from the usual height of 11.
  const std::string camera =
      R"({ "doEvent": "SetCameraFollow" }, { "doEvent": "SetCameraMove", "CameraDuration": 0.1,
                                             "CameraTargetPos": { "y": 20 } })";
  const std::string home = R"({ "doEvent": "SetCameraFollow", "BCamFollow": true })";
  // Keeps an event running past the save at 0.7 seconds, so that it is stored as unfinished
  // although another one has given its loans back. It begins with a comma, since it follows other
  // steps.
  const std::string tail =
      R"(, { "doEvent": "WaitEventNodeComplete", "WaitNode_Complete": 1 }, )" + Wait("0.8");
  struct Case {
    const char* what;
    std::string steps[3];  // of events that start each other; the first of them is soon over
    // isFree is the state at the save, and the same is expected after the return. isHeldBack
    // changes a rule for the second round only.
    bool isFree = true, isHeldBack = false;
  };
  // In the first case event 2 takes, event 3 gives back, and event 2 is still waiting at 0.7.
  // Going on with event 2 alone must not take the things again. In the fourth the wait of one
  // second isn't over at 0.7, so the player stays bound until the second Play.
  const Case cases[] = {
      {"another event had ended the scene", {Next(2), take + "," + Next(3) + tail, giveBack}},
      {"the camera had come home",
       {Next(2), camera + "," + Next(3) + tail, Wait("0.2") + "," + home}},
      {"the scene began by itself", {take + "," + Next(2) + tail, giveBack, ""}},
      {"the scene goes on", {take + "," + Next(2), Wait("1") + "," + giveBack, ""}, false},
      {"two events had taken them",
       {take + "," + Next(2), take + "," + Next(3) + tail, Wait("1") + "," + giveBack},
       false},
      {"the rules hold its event back", {Next(2), Wait("1"), ""}, true, true}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    std::string script = Event(4, giveBack + "," + home);  // of a scene that is still to come
    for (int i = 0; i < 3; ++i) script += "," + Event(i + 1, c.steps[i]);
    // The first round starts event 1 and the second doesn't: what happens there comes from the
    // saved data alone.
    for (bool isBack : {false, true}) {
      if (isBack && c.isHeldBack)
        Run("Client.Replace(Client.Vorn.ShootingGame.MapEventManager, 'TriggerWaitEvent', "
            "function() return true end)");
      Script(script, R"("levelInfo": { "taskConfigList": [{ "id": 12, "needRecord": true }] })");
      if (!isBack) Start(1);
      Play(0.7f);
      EXPECT_EQ(IsFree(), c.isFree);
      EXPECT_EQ(ShootCameraManager::Instance()->GetCurCamera()->transform()->position().y, 11);
      // The save happens before the remaining second is played, so the next round begins from 0.7
      // and not from the finished scene.
      Events()->SaveEventData();
      Play(1);
      EXPECT_TRUE(IsFree());
      EXPECT_FALSE(Runs(2));
      Level()->EndLevel();
      frame();
    }
    // The next case uses the same event numbers and would otherwise go on from this one's data.
    ShootLocalDataManager::Instance()->ClearAllData();
  }
  // Takes the replaced rule out again, which would otherwise outlast this test.
  Run("Client.Replace(Client.Vorn.ShootingGame.MapEventManager, 'TriggerWaitEvent', nil)");
}

TEST_F(PlayerLoansTest, WhoeverReturnsFindsEventsGoingOnWhereTheyWere) {
  Know("Task", 12, "{ taskType = 2, taskLimit = 5 }");
  for (bool isBack : {false, true}) {
    // In the first round the first wait is over after 1.2 seconds and the second has begun, which
    // is what gets saved. The return has one second left, so event 2 is over after another 1.2;
    // begun anew it would need two and still be running.
    Script(Event(1, Next(2)) + "," + Event(2, Wait("1") + "," + Wait("1")),
           R"("levelInfo": { "taskConfigList": [{ "id": 12, "needRecord": true }] })");
    if (!isBack) Start(1);
    Play(1.2f);
    EXPECT_EQ(Runs(2), !isBack);
    Events()->SaveEventData();
    Level()->EndLevel();
    frame();
  }
  ShootLocalDataManager::Instance()->ClearAllData();
}

// He would break it off, and couldn't win any more.
TEST_F(PlayerLoansTest, ASceneHoldsWhoeverReturnsUntilItsEnd) {
  Know("Task", 12, "{ taskType = 2, taskLimit = 5 }");
  // The scene may end with the victory or by starting the event that gives back. Either way it has
  // to be running again after the return.
  for (const std::string& end : {std::string(R"({ "doEvent": "GameSuccess" })"), Next(2)}) {
    for (bool isBack : {false, true}) {
      Script(Scene(1, take + "," + Wait("9") + "," + end) + "," + Scene(2, giveBack),
             R"("levelInfo": { "taskConfigList": [{ "id": 12, "needRecord": true }] })");
      if (!isBack) Start(1);
      // Only half a second of the nine, so the scene is far from its end in both rounds.
      Play(0.5f);
      EXPECT_TRUE(Runs(1));
      EXPECT_FALSE(IsFree());
      Events()->SaveEventData();
      Level()->EndLevel();
      frame();
    }
    ShootLocalDataManager::Instance()->ClearAllData();
  }
}

// They stored how many steps of an event had begun, and not what it had taken.
TEST_F(PlayerLoansTest, AnEventGoesOnWhereAFormerClientHadLeftIt) {
  Know("Task", 12, "{ taskType = 2, taskLimit = 5 }");
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  // Event 1 with three steps begun: the two that take and the wait of nine seconds. What it took
  // isn't in there and has to be worked out from the steps that were passed.
  UPlayerPrefs::SetString(saved->GetPlayerUid() + saved->doneSteps, "1,3");
  Script(Event(1, take + "," + Wait("9") + "," + Wait("0.5") + "," + giveBack),
         R"("levelInfo": { "taskConfigList": [{ "id": 12, "needRecord": true }] })");
  frames(3);
  // The taking steps count as done, and yet the player must be bound as they had left him.
  EXPECT_FALSE(IsFree());
  // Enough for the wait of 0.5 that comes fourth. Had the nine seconds begun again, he would still
  // be bound.
  Play(0.5f);
  EXPECT_TRUE(IsFree());
  ShootLocalDataManager::Instance()->ClearAllData();
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
