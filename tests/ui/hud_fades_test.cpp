/*
 * Checks how interface elements fade in and out as the camera's band changes. Most tests enter
 * elements with a shared manager, post a message with the new band and then advance time; the last
 * one drives a component that looks after a single element. A hidden element is at alpha 0 and
 * also out of sight, either by its z position or by culling, and both sides are checked. Fades run
 * on the action sequences, which have to be ticked along with the engine.
 */
#include "client/core/actions/action_sequence_manager.h"
#include "client/core/engine_object_extensions.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/lod_manager.h"
#include "client/ui/panels/hud/hud_tween_alpha.h"
#include "client/ui/panels/hud/hud_tween_alpha_manager.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::CanvasGroup;
using engine::Graphic;

// Elements that show in bands 2 to 4.
class FadesTest : public ClientTest {
 protected:
  struct Element {
    Ref<engine::Transform> place;
    Ref<Graphic> graphic;
    Ref<CanvasGroup> group;
    Ref<HudComponentData> data;

    // The manager hides an element by moving it away in depth and shows it again at z = 0.
    bool isInSight() const { return place->localPosition().z == 0; }
  };

  // Parts that aren't asked for stay none and are passed on as such, so the manager has to manage
  // with either, both or neither.
  Element element(bool withGraphic, bool withGroup) {
    Ref<engine::SceneObject> object = engine::createObject("element");
    object->transform()->makeRect();
    Element made{object->transform(), none, none, none};
    if (withGraphic) made.graphic = object->add<Graphic>();
    if (withGroup) made.group = object->add<CanvasGroup>();
    made.data = manager->Enter(made.place, made.graphic, made.group, 2, 4);
    return made;
  }
  void change(int band) {
    auto message = New<LodIdChange>();
    message->lodId = band;
    EventManager::Instance()->PostMessage(EEventType::LodChange, message);
  }
  void steps(int count) {
    for (int i = 0; i < count; ++i) {
      // The sequences have a clock of their own here, so both are moved by the same time. Without
      // the second call a fade would never advance.
      engine.step(0.05);
      actions->Tick(0.05f);
    }
  }

  // Declared before the manager and therefore created and started before it.
  Ref<ActionSequenceManager> actions = [] {
    Ref<ActionSequenceManager> made = ActionSequenceManager::Instance();
    made->Start();
    return made;
  }();
  Ref<HudTweenAlphaManager> manager = engine::createObject("manager")->add<HudTweenAlphaManager>();
};

TEST_F(FadesTest, ElementsFadeInAndOutWithTheirBand) {
  Element shown = element(false, true);
  EXPECT_EQ(shown.group->alpha, 0);
  change(2);
  steps(2);
  EXPECT_EQ(shown.group->alpha, 0);  // the fade is still delayed
  steps(4);
  float halfWay = shown.group->alpha;
  EXPECT_TRUE(halfWay > 0 && halfWay < 1);
  change(4);  // the next band doesn't begin the fade anew
  // 0.55 seconds have passed since the element was wanted, but only 0.25 since band 4, when a fade
  // begun anew would still be under way.
  steps(5);
  EXPECT_EQ(shown.group->alpha, 1);
  EXPECT_EQ(shown.data->currStatue, HudFade::TweenAlphaEnum::Show);

  change(5);
  steps(4);
  // It stays in place while it fades and is moved away only at the end.
  EXPECT_TRUE(shown.isInSight());
  steps(6);
  EXPECT_EQ(shown.group->alpha, 0);
  EXPECT_FALSE(shown.isInSight());
  manager->SetShowHUDLevel(5, 5, shown.data);
  EXPECT_EQ(shown.data->currStatue,
            HudFade::TweenAlphaEnum::HIDE);  // the camera is asleep, so it has entered no band yet
}

TEST_F(FadesTest, AnElementThatNobodyHasSeenYetIsOff) {
  Element plain = element(false, false), shown = element(true, true);
  EXPECT_FALSE(shown.graphic->culled());
  steps(1);
  // Entering alone doesn't switch it off; the next frame does.
  EXPECT_TRUE(shown.graphic->culled());
  change(3);
  steps(1);
  EXPECT_TRUE(plain.isInSight());
  change(5);  // an element without anything to fade goes at once
  steps(1);
  EXPECT_FALSE(plain.isInSight());
}

TEST_F(FadesTest, ElementsOutliveTheWorldInWhichTheyWait) {
  Element shown = element(false, true);
  steps(1);
  change(3);
  // No frame lies between the change and the end, so the element is still waiting to be switched.
  // It must not be left hidden.
  actions->Destroy();
  EXPECT_TRUE(shown.isInSight());
}

TEST_F(FadesTest, AFadeTurnsRoundWhereItIs) {
  Element shown = element(true, true);
  change(3);
  steps(6);
  float before = shown.graphic->color().a;
  change(1);
  steps(1);
  EXPECT_GT(before, 0);
  // The way back starts at the alpha reached so far. A start from 1 would show as a jump.
  EXPECT_NEAR(shown.graphic->color().a, before, 0.05f);
  EXPECT_EQ(shown.group->alpha, shown.graphic->color().a);
  steps(10);
  EXPECT_EQ(shown.graphic->color().a, 0);
  // Only the alpha is touched; the colour itself stays.
  EXPECT_EQ(shown.graphic->color().r, 1);
}

TEST_F(FadesTest, ManyElementsAreSwitchedInTheNextFrame) {
  std::vector<Element> many;
  for (int i = 0; i < 6; ++i) {
    many.push_back(element(false, true));
    // Moved away by hand, so that each one has to be brought back to count as seen.
    many.back().place->setLocalPosition({0, 0, 30000});
  }
  change(3);
  steps(1);
  EXPECT_TRUE(std::ranges::all_of(many, [](auto& one) { return one.isInSight(); }));
}

TEST_F(FadesTest, AnElementThatWasGivenBackStaysAsItIs) {
  Element one = element(false, true), last = element(false, true);
  one.place->setLocalPosition({0, 0, 30000});
  change(3);
  manager->Exit(one.data);
  // Giving it back a second time must do nothing, neither to it nor to the element that remains.
  manager->Exit(one.data);
  steps(12);
  EXPECT_FALSE(one.isInSight());
  // The band fits, but nobody tells this element any more.
  EXPECT_EQ(one.group->alpha, 0);
  EXPECT_EQ(last.group->alpha, 1);

  one.group->alpha = 1;
  manager->OnCameraLodChange(1, one.data);
  one.data = none;  // the element's data go while it fades
  steps(12);
  // The fade has to hold what it needs by itself, since the data are gone before its first step.
  EXPECT_EQ(one.group->alpha, 0);
}

TEST_F(FadesTest, ElementsMayGoWhileTheyFade) {
  Element one = element(true, true), last = element(true, true);
  change(3);
  steps(4);
  engine::destroy(one.place->object());
  steps(4);
  change(1);
  // The manager goes while the other element begins to fade out; the message after that must start
  // no new fade.
  engine::destroy(manager->object());
  steps(10);
  change(3);
  steps(10);
  EXPECT_NE(last.data->currStatue, HudFade::TweenAlphaEnum::ShowTween);
}

TEST_F(FadesTest, ASingleElementIsToldItsBand) {
  Write("resources/scenes/hud.asset", R"({"class": "SceneFile", "objects": [{"name": "badge",
    "transform": {"rect": {}}, "components": [{"class": "CanvasGroup"}, {"class": "HudTweenAlpha",
    "_group": ".", "downLevel": 2, "upLevel": 4}]}]})");
  engine::openSceneNow("hud");
  // A step without time lets the new scene begin before its parts are used.
  engine.step(0);
  Ref<engine::SceneObject> badge = engine::SceneObject::find("badge");
  auto fade = badge->get<HudTweenAlpha>();
  auto group = badge->get<CanvasGroup>();
  auto picture = badge->add<Graphic>();
  fade->ShowHud();
  EXPECT_EQ(group->alpha, 0);
  auto isInSight = [&] { return EngineObjectExtensions::IsUIAcitive(badge) && !picture->culled(); };
  EXPECT_FALSE(isInSight());  // fingers don't meet the hidden element, either
  fade->OnCameraLodChange(4);
  // It is in sight at once, before its alpha has begun to rise, or the fade couldn't be seen.
  EXPECT_TRUE(isInSight());
  steps(12);
  EXPECT_EQ(group->alpha, 1);
  fade->SetShowHUDLevel(5, 6);
  steps(12);
  // New limits alone start nothing. Only the next report of band 4, now outside 5 to 6, lets it
  // fade.
  EXPECT_EQ(group->alpha, 1);
  fade->OnCameraLodChange(4);
  steps(12);
  EXPECT_EQ(group->alpha, 0);
  EXPECT_FALSE(isInSight());
  fade->OnCameraLodChange(5);
  steps(4);
  float halfWay = group->alpha;
  fade->DestroyHud();
  steps(12);
  // The fade stops where it is and is neither finished nor taken back.
  EXPECT_EQ(group->alpha, halfWay);
}

}  // namespace
}  // namespace client
