/*
 * Spawns marks on the world map and checks the events that the rules receive as well as the sign
 * in the scene. A mark has no position until its sign is loaded; a deleted mark passes its sign on
 * to the next, which then has its place at once. Height messages from the camera scale the sign
 * and move it to a hidden layer near the ground, and hiding or showing it is reported as an event.
 * A mark that is being placed follows the finger and can pull the camera along.
 */
#include "client/world/scene/marks/mark_manager.h"

#include "client/core/lua_event_key.h"
#include "client/scene/camera_messages.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/emitter.h"
#include "tests/world/overlay_fixture.h"

namespace client {
namespace {

using engine::Color;

class MarksTest : public OverlayTest {
 protected:
  using Told = std::vector<Args>;

  // Hands over what came since the last call and empties the list, so a bare call discards earlier
  // events.
  Told Heard() { return OverlayTest::Heard(LuaEventKey::CastleStateChange); }
  // The camera rises to this part of its way, from 0 to 1.
  void Rise(float height) {
    auto message = New<LodChangeMessage>();
    message->CurFovVal = height;
    EventManager::Instance()->PostMessage(EEventType::OnCameraLodChange, message);
  }
  static Ref<engine::Transform> Sign() {
    // Finds the first sign by name, so tests that use it should have only one in the scene.
    for (const auto& place : engine::allComponents<engine::Transform>()) {
      if (place->name() == "gfx_root_01") return place;
    }
    return none;
  }
  void touch(const Ref<LMark>& mark, Vec2 to) {
    engine::Input::move(finger, to);
    // The engine and the input must take in the new finger position before the mark is dragged.
    // The ground is measured afterwards, since the drag may have moved the camera.
    engine.step(0.1);
    UInput::Instance()->Tick(0.1f);
    EXPECT_TRUE(mark->OnTouchDrag(0.1f));
    Vec3 away = mark->GetCurPosition() - ground(to);
    EXPECT_LT(std::hypot(away.x, away.z), 0.01f);
  }

  Ref<MarkManager> marks = MarkManager::Instance();
  int finger = 0;
};

TEST_F(MarksTest, TheRulesHearOfAMarkAndFindIt) {
  camera->transform()->setPosition({500, 36.6f, 450});  // from this height a mark has its own size
  Ref<LMark> mark = marks->SpawnMark(7, 5, {480, 490}, 2, false);
  EXPECT_EQ(Heard(), Told({{int64_t{7}, 2, true, 5, false}}));
  EXPECT_EQ(marks->GetMarkWorldPos(7), Vec3());
  load();
  EXPECT_EQ(marks->GetMarkWorldPos(7), Vec3(480, 0.1f, 490));
  EXPECT_NEAR(marks->GetMarkBandPos(7).y, 2.1f, 0.01f);
  // The id is taken, so the existing mark comes back unchanged and no event is sent.
  EXPECT_EQ(marks->SpawnMark(7, 6, {1, 1}, 3, true), mark);
  EXPECT_EQ(mark->TabId, 5);
  EXPECT_EQ(Heard(), Told());

  marks->DeleteMark(7);
  // Deleting twice is harmless and reported once.
  marks->DeleteMark(7);
  EXPECT_EQ(Heard(), Told({{int64_t{7}, 2, false}}));
  EXPECT_EQ(marks->GetMarkWorldPos(7), Vec3());
}

TEST_F(MarksTest, ASignGrowsWithTheCamerasHeightAndHidesBelow) {
  marks->SpawnMark(7, 5, {480, 490}, 2, true);
  load();
  Heard();
  // Sizes between the fixed heights are interpolated: 0.68 is midway between 0.36 and 1, so its
  // size 4.75 is midway between 2 and 7.5. The map is sorted, so the camera rises from 0.07 to 1.
  for (auto [height, scale] : std::map<float, float>{
           {1, 7.5f}, {0.68f, 4.75f}, {0.36f, 2}, {0.25f, 1.5f}, {0.14f, 1}, {0.07f, 0.875f}}) {
    Rise(height);
    EXPECT_FLOAT_EQ(Sign()->localScale().x, scale) << height;
  }
  Rise(0.14f);
  EXPECT_EQ(Sign()->object()->layer(), Layer("marklayer"));
  Rise(0.049f);
  EXPECT_EQ(Sign()->object()->layer(), Layer("InVisableLayer"));
  Rise(0.05f);
  EXPECT_EQ(Sign()->object()->layer(), Layer("marklayer"));
  // Exactly one event for hiding and one for showing: changes of size alone tell the rules
  // nothing.
  EXPECT_EQ(Heard(), Told({{int64_t{7}, 2, false, 5, true}, {int64_t{7}, 2, true, 5}}));
  Rise(0);
  Rise(1);  // the camera jumps from the lowest height to the greatest
  EXPECT_FLOAT_EQ(Sign()->localScale().x, 7.5f);
}

TEST_F(MarksTest, AMarkThatBeginsAtTheLowestHeightIsHidden) {
  camera->transform()->setPosition({500, 10, 490});
  Ref<LMark> mark = marks->SpawnMark(7, 5, {480, 490}, 2, false);
  load();
  // The test posts no height message, so the mark has to take its first state from the camera's
  // height of 10.
  EXPECT_EQ(Sign()->object()->layer(), Layer("InVisableLayer"));
  mark->Disable();
  mark->Enable();
  // Enabling a mark must not bring it into view while the camera is too low.
  EXPECT_EQ(Sign()->object()->layer(), Layer("InVisableLayer"));
}

TEST_F(MarksTest, ANewMarkKeepsNothingOfTheOneWhoseSignItGets) {
  Ref<LMark> mark = marks->SpawnMark(7, 5, {480, 490}, 2, false);
  load();
  auto colour = [] {
    engine::ShaderValues values;
    Sign()->object()->get<engine::MeshRenderer>()->getBlock(values);
    return values.get<Color>("_Color");
  };
  mark->ChangeColor("#ff0000");
  engine.expectError("Not a colour: nonsense");
  mark->ChangeColor("nonsense");
  // The unreadable colour is reported as an error and leaves the red in place.
  EXPECT_EQ(colour(), Color(1, 0, 0, 1));
  EXPECT_EQ(Sign()->object()->get<engine::Emitter>()->startColor, Color(1, 0, 0, 0.5f));
  // The camera stays low from here on, so the next mark is reported as shown and then at once as
  // hidden.
  Rise(0.01f);
  marks->DeleteMark(7);
  Heard();

  marks->SpawnMark(8, 6, {1, 2}, 3, false);
  // Red has no green in it, so a green of 1 shows that the former colour is gone.
  EXPECT_EQ(colour().g, 1);
  EXPECT_EQ(marks->GetMarkWorldPos(8), Vec3(1, 0.1f, 2));
  EXPECT_EQ(Heard(), Told({{int64_t{8}, 3, true, 6, false}, {int64_t{8}, 3, false, 6, false}}));
}

TEST_F(MarksTest, TheRulesMayAskForAMarkAndDeleteItAsSoonAsTheyHearOfIt) {
  marks->SpawnMark(7, 5, {480, 490}, 2, false);
  load();
  marks->DeleteMark(7);
  Heard();
  std::vector<Vec3> places;
  // This replaces the handler that records events, so it has to record them itself for Heard().
  // Deleting the mark calls it again from within, and the check of the third value ends that inner
  // call.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    events[id].push_back(values);
    if (!values.Get<bool>(2)) return;
    places.push_back(marks->GetMarkWorldPos(8));
    marks->DeleteMark(8);
  };
  for (int round = 0; round < 2; ++round) marks->SpawnMark(8, 6, {1, 2}, 3, false);
  EXPECT_EQ(places, std::vector<Vec3>(2, {1, 0.1f, 2}));
  // Each of the two rounds gives one event for the spawn and one for the deletion.
  EXPECT_EQ(Heard().size(), 4);
  EXPECT_EQ(marks->GetMarkWorldPos(8), Vec3());
}

TEST_F(MarksTest, AMarkThatTheRulesHaveDisabledComesAgain) {
  Vec3 heardAt;
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args& values) {
    if (id != LuaEventKey::CastleStateChange) return;
    heardAt = marks->GetMarkWorldPos(values.Get<int64_t>(0));
  };
  // The mark is deleted once while disabled and once after being enabled again. Either way the
  // next mark must have its place by the time its event is sent.
  for (bool isShownAgain : {false, true}) {
    Ref<LMark> mark = marks->SpawnMark(7, 5, {480, 490}, 2, false);
    load();
    mark->Disable();
    if (isShownAgain) mark->Enable();
    marks->DeleteMark(7);
    marks->SpawnMark(8, 6, {1, 2}, 3, false);
    EXPECT_EQ(heardAt, Vec3(1, 0.1f, 2));
    marks->Update();
    EXPECT_EQ(marks->GetMarkWorldPos(8), Vec3(1, 0.1f, 2));
    marks->DeleteMark(8);
  }
}

TEST_F(MarksTest, AMarkThatIsBeingPlacedFollowsTheFinger) {
  // The mark is put on the ground under this point of the screen, so the ray and the finger below
  // both meet it.
  Vec3 start = ground({500, 500});
  Ref<LMark> mark = marks->SpawnMark(7, 5, {start.x, start.z}, 2, false);
  load();
  mark->bPlacing = true;
  marks->Tick(0.1f);
  auto hit = engine::rayNearest(camera->screenRay({500, 500}), engine::endless,
                                engine::Layers::bit(Layer("marklayer")));
  ASSERT_TRUE(hit);
  Ref<LActor> found;
  EXPECT_TRUE(marks->OnCast(hit->object, found));
  EXPECT_EQ(found, mark);

  finger = engine::Input::press({500, 500});
  engine.step(0.1);
  EXPECT_FALSE(mark->OnTouchBegin());
  Vec3 before = place();
  touch(mark, {600, 450});
  EXPECT_EQ(place(), before);
  // Close to the left edge the drag also moves the camera, whereas the touch at 600 left it alone.
  touch(mark, {2, 450});
  EXPECT_LT(place().x, before.x);  // the camera has moved with the finger

  cameras->DeleteCamera(CamEnum::BIGWORLD);
  Vec3 last = mark->GetCurPosition();
  // Without a camera the drag still counts as handled, but the mark stays where it was.
  EXPECT_TRUE(mark->OnTouchDrag(0.1f));
  EXPECT_EQ(mark->GetCurPosition(), last);
  mark->bPlacing = false;
  EXPECT_FALSE(mark->OnTouchDrag(0.1f));
  EXPECT_FALSE(marks->OnCast(hit->object, found));
}

}  // namespace
}  // namespace client
