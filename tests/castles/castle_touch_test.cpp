// Fingers on castles: taps, and troops that are dragged out.
#include "client/battle/armies/arm_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/wall/static_city_building.h"
#include "tests/castles/castle_fixture.h"

namespace client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

// Tests lead a finger through the engine's input and compare what the rules hear, as texts of an
// event's number and its values. Heard() gives only what came since its last call, so a test must
// call it between steps to tell them apart.
class CastleTouchTest : public CastleTest {
 protected:
  static constexpr Vec3 own{500, 0, 500}, other{510, 0, 500};

  // Both castles are members with initializers, so they are spawned before these frames run.
  CastleTouchTest() { frames(2); }

  // A finger rests on the castle until the rules find it long.
  int PressLong() {
    // The test itself answers for the rules with SetLongResult(). The answer swaps the two states
    // 9035 and 9036, and the end of a drag must swap them back.
    int finger = engine::Input::press(onScreen(own));
    frames(2);
    EXPECT_THAT(Heard(), ElementsAre("9045 1 yes"));
    BigWorldManager::Instance()->SetLongResult(1, true);
    EXPECT_THAT(Heard(), ElementsAre("9035 1 no", "9036 1 yes"));
    return finger;
  }
  void DragTo(int finger, Vec3 place) {
    // Moving the finger tells nothing by itself; the frames after it let the drag look at what
    // lies under the new point.
    engine::Input::move(finger, onScreen(place));
    frames(4);
  }
  Told Lift(int finger) {
    // Drops what the drag has told so far, so that the result holds only what lifting the finger
    // causes.
    Heard();
    engine::Input::lift(finger);
    frames(2);
    return Heard();
  }

  Ref<LCastle> castle = Spawn(1, own, city, true), target = Spawn(2, other);
};

TEST_F(CastleTouchTest, ATapIsAPressWithoutAMove) {
  tap(onScreen(own));
  // 9045 names the castle and whether it is pressed. 9032 is the tap, with the castle's kind,
  // whether it is the player's own, and its number.
  EXPECT_THAT(Heard(), ElementsAre("9045 1 yes", "9045 1 no", "9032 101 yes 1"));
  tap(onScreen(other));
  EXPECT_THAT(Heard(), ElementsAre("9045 2 yes", "9045 2 no", "9032 102 no 2"));

  // While dragging is forbidden the press isn't told, but the release and the tap still are.
  Run("canDrag = false");
  tap(onScreen(other));
  EXPECT_THAT(Heard(), ElementsAre("9045 2 no", "9032 102 no 2"));
  Run("canDrag = true");

  int finger = engine::Input::press(onScreen(own));
  frames(2);
  for (int i = 1; i < 5; ++i) {
    engine::Input::move(finger, onScreen(own) + Vec2(10.0f * i, 0));
    frames();
  }
  EXPECT_THAT(Lift(finger), IsEmpty());  // the finger has dragged the map, so it selects nothing
  tap(onScreen(other));                  // stops the gliding map, and taps a castle
  EXPECT_THAT(Heard(), ElementsAre("9045 2 yes", "9045 2 no", "9032 102 no 2"));

  castle->OnTouchBegin();
  // The ground under the screen's centre shifts by 0.2 between touch and release while no finger
  // moves. Such a small shift must still count as a tap.
  GameUtility::ScreenCenterToTerrainPos(GameUtility::ScreenCenterToTerrainPos() + Vec3(0.2f, 0, 0));
  castle->OnTouchEnd(WorldRayTarget::WorldActor, castle, {});
  EXPECT_THAT(Heard(),
              // The map may follow an army under a finger that taps.
              ElementsAre("9045 1 yes", "9045 1 no", "9032 101 yes 1"));
}

// The castle's collider reaches around all of its city.
TEST_F(CastleTouchTest, AFingerFindsTheGateBeforeItsCastle) {
  const std::string prefabs = "Works/Resources/models/prefabs/";
  Write(prefabs + "p1010_insideland.asset", R"({"class": "Template"})");
  Write(prefabs + "chengqiangbox.asset", R"({"class": "Template", "children": [
    {"name": "door", "components": [{"class": "BoxCollider"}]}]})");
  // The folders are unloaded after the assets are written and before the wall is built, so that
  // the wall finds the new models.
  for (const auto& files : engine::Builtin::folders()) files->unload(false);
  Run("function GetModelNatvInfo() return { skin = 'models/prefabs/mill', scale = 1 } end");
  castle->GetCityBuilder()->CreateCityWall(true, 1, 500, 1, 600, 1, none);
  frames(5);
  auto gate = refCast<staticCityBuilding>(castle->GetCityBuilder()->GetStaticBuilding(0));
  ASSERT_TRUE(gate);
  auto find = [&](LodChangeStates height) {
    castles->citylodStates = static_cast<int>(height);
    std::vector<Ref<LActor>> found;
    int index = 0;
    // The castle's object stands first in the list, so finding the gate shows that the kind of
    // building decides here and not the order of hits.
    castles->OnCastArrar({castle->rootTrans->object(), gate->curCollider}, found, index, {}, false);
    return found;
  };
  EXPECT_THAT(find(LodChangeStates::LeMinExpandCity), ElementsAre(gate));
  // From that height nobody taps a gate.
  EXPECT_THAT(find(LodChangeStates::LeMaxExpandCity), ElementsAre(castle));
}

TEST_F(CastleTouchTest, TroopsAreDraggedOntoGroundAndCastles) {
  Vec3 before = place();
  int finger = PressLong();
  DragTo(finger, {505, 0, 505});
  EXPECT_EQ(Heard().back(), "9012 1 505,505");
  DragTo(finger, other);
  Told told = Heard();
  // 9028 marks castle 2, of kind 102, as the goal of troops from castle 1. From then on 9012,
  // which reports the dragged point, also carries the goal's number.
  EXPECT_THAT(told, Contains("9028 2 yes 102 1"));
  EXPECT_EQ(told.back(), "9012 1 510,500 2");
  // The first three undo the long press. 9008 then names the castle the troops come from and the
  // one they go to, and the goal's mark is taken away.
  EXPECT_THAT(Lift(finger), ElementsAre("9035 1 yes", "9036 1 no", "9045 1 no", "9013 1",
                                        "9008 1 2", "9028 2 no 102 1", "9028 2 no 102 1"));

  finger = PressLong();
  DragTo(finger, {505, 0, 505});
  // The finger leaves the castle before anyone looks where it points.
  engine::Input::move(finger, onScreen(other));
  EXPECT_THAT(Lift(finger), Contains("9028 2 no 102 1"));

  finger = PressLong();
  DragTo(finger, other);
  Heard();
  DragTo(finger, {505, 0, 495});
  EXPECT_THAT(Heard(), Contains("9028 2 no 102 1"));
  // On open ground 9005 gives the point instead of a castle. No mark is left to take away, because
  // that happened when the finger moved off the castle.
  EXPECT_THAT(Lift(finger),
              ElementsAre("9035 1 yes", "9036 1 no", "9045 1 no", "9013 1", "9005 1 505,495"));

  finger = PressLong();
  DragTo(finger, other);
  // A castle in transfer can't be a goal: the drop sends no troops and shows a tip instead.
  target->bTransfer(true);
  EXPECT_THAT(Lift(finger), Not(Contains(StartsWith("9008"))));
  EXPECT_EQ(Global("tips"), "bantotransfercastle");

  finger = PressLong();
  DragTo(finger, {505, 0, 505});
  DragTo(finger, own);  // drags the troops back home
  // Neither 9005 nor 9008 follows, so troops dropped on their own castle go nowhere.
  EXPECT_THAT(Lift(finger), ElementsAre("9035 1 yes", "9036 1 no", "9045 1 no", "9013 1"));
  EXPECT_EQ(place(), before);  // the camera stays where it was
}

TEST_F(CastleTouchTest, ASecondFingerCallsTheTroopsBack) {
  int finger = PressLong();
  DragTo(finger, other);
  Heard();
  int second = engine::Input::press({300, 300});
  frames(3);
  EXPECT_THAT(Heard(), ElementsAre("9019 1", "9035 1 yes", "9036 1 no", "9045 1 no",
                                   "9028 2 no 102 1"));  // nothing of the first drag is left
  engine::Input::lift(second);
  // The first finger still rests when the drag is called off, and lifting it later must neither
  // send troops nor select a castle. The tap below shows that the castle takes touches again.
  EXPECT_THAT(Lift(finger), IsEmpty());
  tap(onScreen(own));
  EXPECT_THAT(Heard(), Contains("9032 101 yes 1"));
}

TEST_F(CastleTouchTest, TheRulesDecideWhatALongPressMeans) {
  // The answer comes while the finger rests, and Lift() drops what that causes. The results below
  // thus show only how the release is taken.
  auto press = [this](int64_t uid, bool isLong) {
    int finger = engine::Input::press(onScreen(uid == 1 ? own : other));
    frames(2);
    BigWorldManager::Instance()->SetLongResult(uid, isLong);
    return Lift(finger);
  };
  EXPECT_THAT(press(1, false), IsEmpty());
  EXPECT_THAT(press(2, true), IsEmpty());  // another player's castle lets no troops be dragged
  Run("canDrag = false");
  // Without dragging, even a long press ends as a tap.
  EXPECT_THAT(press(2, true), ElementsAre("9045 2 no", "9032 102 no 2"));
  // No finger rests on castle 1 any more, and no castle 9 exists, so both answers must pass
  // unheard.
  BigWorldManager::Instance()->SetLongResult(1, true);  // the rules answer the long press too late
  BigWorldManager::Instance()->SetLongResult(9, true);
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(CastleTouchTest, ThePressOnACastleThatGoesIsOver) {
  int finger = engine::Input::press(onScreen(own));
  frames(2);
  EXPECT_THAT(Heard(), ElementsAre("9045 1 yes"));
  castles->DeleteCastle(1, false);
  castles->DeleteCastleImmediate();
  EXPECT_THAT(Heard(), Contains("9045 1 no"));
  EXPECT_THAT(Lift(finger), IsEmpty());
}

TEST_F(CastleTouchTest, ALongDragIsExplainedOnce) {
  int explained = 0;
  LuaManager::Instance()->FunHandleEvent = [&](int id, const auto&) {
    explained += id == LuaEventKey::ShowLongDragLegionTips;
  };
  int finger = PressLong();
  // Resting doesn't count towards the tip. The drag then lasts 4 + 40 = 44 frames without it and 4
  // + 40 + 100 = 144 with it, and the count of 1 shows that it isn't repeated.
  frames(60);
  EXPECT_EQ(explained, 0);
  DragTo(finger, {505, 0, 505});
  frames(40);
  EXPECT_EQ(explained, 0);
  frames(100);
  EXPECT_EQ(explained, 1);
  Lift(finger);
}

TEST_F(CastleTouchTest, ATargetThatGoesIsForgotten) {
  int finger = PressLong();
  DragTo(finger, other);
  castles->DeleteCastle(2, false);
  castles->DeleteCastleImmediate();
  // The pool gives the same object out as another castle.
  EXPECT_EQ(Spawn(3, {490, 0, 500}), target);
  Heard();
  // The finger is now where castle 2 stood. Had the drag kept the reused object as its goal, a
  // 9028 would be told for it.
  DragTo(finger, {510, 0, 501});
  EXPECT_THAT(Heard(), Not(Contains(StartsWith("9028"))));
  castles->DeleteCastle(1, false);
  castles->DeleteCastleImmediate();
  EXPECT_THAT(Heard(), testing::IsSupersetOf({"9035 1 yes", "9036 1 no", "9045 1 no"}));
  EXPECT_THAT(Lift(finger), IsEmpty());
  // A new castle on the same spot must take a tap as if the broken-off drag had not been.
  Spawn(4, own, tower, true);
  frames(2);
  tap(onScreen(own));
  EXPECT_THAT(Heard(), Contains("9032 102 yes 4"));
}

}  // namespace
}  // namespace client
