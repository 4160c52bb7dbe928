/*
 * Plays tween components on scene objects and checks where the objects stand after a given stretch
 * of engine time. The fixture holds one object with a local-position tween, whose two finish
 * callbacks write to a shared list, so that a test can check positions and the order of the
 * callbacks together. Time passes only when a test steps the engine, so a value read straight
 * after a call shows what that call did by itself. Other tests add further tweens to the same
 * object or build small panels of their own.
 */
#include <gmock/gmock.h>

#include "client/core/engine_object_extensions.h"
#include "client/ui/panels/tweens/transform_tweens.h"
#include "client/ui/panels/tweens/tween_alpha.h"
#include "client/ui/panels/tweens/tween_base.h"
#include "client/ui/panels/tweens/uitween_group_manager.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Ease;
using testing::ElementsAre;

class TweenComponentTest : public ClientTest {
 protected:
  // A full run takes 3 seconds: 1 of delay and 2 of movement, so x is 5 after 2 seconds and 10
  // after 3. `from` keeps its default, and the tests count on that being the origin.
  TweenComponentTest() {
    tween->to = {10, 0, 0};
    tween->duration = 2;
    tween->delay = 1;
    tween->tweenerFinish = [this] { heard.push_back("there"); };
    tween->rewindFinish = [this] { heard.push_back("back"); };
  }
  // Runs whole steps of 0.1 seconds and then reads x, so after(1.1) makes 11 steps. Rounding hides
  // the small errors of the summed steps. after(0) makes no step and just reads.
  float after(double seconds) {
    engine.steps(engine::toInt(seconds * 10), 0.1);
    return std::round(object->transform()->localPosition().x);
  }

  Ref<engine::SceneObject> object = engine::createObject("thing");
  Ref<TweenLocalPosition> tween = object->add<TweenLocalPosition>();
  std::vector<std::string> heard;
};

TEST_F(TweenComponentTest, ItGoesThereAfterItsDelayAndBackAtOnce) {
  object->transform()->setLocalPosition({5, 5, 5});
  tween->Play();
  // Play puts the object at its start before the delay is over: x is 0 here and no longer the 5
  // set above. The next 11 steps end at 2.0 seconds, half way through the move.
  EXPECT_EQ(after(0.9), 0);
  EXPECT_EQ(after(1.1), 5);
  EXPECT_EQ(after(1.5), 10);
  EXPECT_FALSE(tween->isTweenAlive());
  tween->backPlay(false);
  // The way back has no delay. With one, x would still be 10 after this second.
  EXPECT_EQ(after(1), 5);
  EXPECT_EQ(after(1.5), 0);
  EXPECT_THAT(heard, ElementsAre("there", "back"));
  // Backwards, an In curve turns into its Out twin and the other way round, while an InOut curve
  // stays as it is.
  EXPECT_EQ(tween->GetCurDirEase(Ease::InQuad, false), Ease::OutQuad);
  EXPECT_EQ(tween->GetCurDirEase(Ease::OutBounce, false), Ease::InBounce);
  EXPECT_EQ(tween->GetCurDirEase(Ease::InOutSine, false), Ease::InOutSine);
  EXPECT_EQ(tween->GetCurDirEase(Ease::OutFlash, false), Ease::InFlash);
}

TEST_F(TweenComponentTest, AnImmediateMoveStopsAfterASecond) {
  tween->delay = 0;
  tween->Restart(true);
  EXPECT_EQ(after(1), 5);
  tween->Stop();
  // The tween was stopped at 5. The jump needs no step, since after(0) already reads 10.
  tween->TryImmediateFinish(1);
  EXPECT_EQ(after(0), 10);
  tween->TryImmediateFinish(0);
  EXPECT_EQ(after(0), 0);
  // Ten steps follow this call, and x is 2 after them: the object neither runs on to 10 nor falls
  // back to 0.
  tween->TryImmediateFinish(0.4f);
  EXPECT_EQ(after(1), 2);
}

TEST_F(TweenComponentTest, ThoseOfAPanelsGroupAreFoundTogether) {
  // The panel is built asleep, so that PanelId and TweenGroup are set before its components wake.
  auto panel = engine::createAsleep("panel");
  auto root = panel->add<UI::StaticBindComponent::UIPrefabManifest>();
  root->PanelId = 100;
  std::vector<Ref<UTween>> group;
  for (int i = 0; i < 2; ++i) {
    group.push_back(engine::createObject("part", panel)->add<TweenLocalPosition>());
    group.back()->TweenGroup = 3;
  }
  engine::wakeTree(panel);
  Ref<UITweenGroupManager> groups = UITweenGroupManager::Instance();
  // The key is the sum of PanelId, TweenGroup and the manifest's own id, here 100 + 3 + id. The id
  // keeps panels with equal numbers apart.
  const int key = 103 + root->id();
  EXPECT_EQ(groups->FindTweensByGroupId(key), group);
  engine::destroy(group[0]->object());
  engine.step();
  EXPECT_THAT(groups->FindTweensByGroupId(key), ElementsAre(group[1]));

  // A copy belongs to the panel where it is, and a tween to the group that it was given last.
  auto other = engine::createObject("other")->add<UI::StaticBindComponent::UIPrefabManifest>();
  Ref<UTween> copied = engine::copy(group[1]->object())->get<TweenLocalPosition>();
  copied->transform()->setParent(other->transform());
  Ref<UTween> later = engine::createObject("later", panel)->add<TweenLocalPosition>();
  later->TweenGroup = 3;
  Ref<UTween> longest;
  later->duration = 5;
  copied->duration = 9;
  // `copied` lasts 9 but stands under the other panel by now, so `later` with its 5 is the longest
  // here. Its group was set after it woke and counts all the same.
  EXPECT_EQ(root->GetGroupMaxDuration(3, longest), 5);
  EXPECT_EQ(longest, later);
  EXPECT_EQ(other->GetGroupMaxDuration(3, longest), 9);
}

TEST_F(TweenComponentTest, WhatIsHiddenStaysSoWhileItMoves) {
  Ref<engine::Transform> place = object->transform();
  place->makeRect();
  auto inWorld = object->add<TweenPosition>();
  auto simple = object->add<TweenLocalPos>();
  tween->delay = 0;
  simple->duration = 1;
  for (const auto& play : std::vector<std::function<void()>>{
           [&] { tween->Play(); }, [&] { inWorld->Play(); }, [&] { simple->Play(); }}) {
    EngineObjectExtensions::SetUIActive(object, false);
    play();
    // The check comes in the middle of the move, when the tween has already written positions to
    // the hidden object. Those writes must not bring it back into view.
    engine.steps(5);
    EXPECT_FALSE(EngineObjectExtensions::IsUIAcitive(object));
    engine.steps(20);
    EngineObjectExtensions::SetUIActive(object, true);
    EXPECT_EQ(place->localPosition().z, 0);
  }
}

TEST_F(TweenComponentTest, EachKindChangesItsOwnValue) {
  Ref<engine::Transform> place = object->transform();
  place->makeRect();
  // Reads six values in a fixed order, which the indexes given to `with` refer to: x, y, turn
  // about y, scale x, scale y, width. Rounding to hundredths lets them be compared exactly.
  auto state = [&] {
    std::vector<float> all{place->anchoredPosition().x, place->anchoredPosition().y,
                           place->localEulerAngles().y, place->localScale().x,
                           place->localScale().y,       place->sizeDelta().x};
    for (float& value : all) value = std::round(value * 100) / 100;
    return all;
  };
  // Returns the values half way, after 5 of 10 steps, and then plays back. The kinds share one
  // object, so each must leave it as it was found or the next comparison fails.
  auto play = [&](const Ref<UTween>& kind, auto& from, auto& to, auto first, auto last) {
    from = first;
    to = last;
    kind->Play();
    engine.steps(5);
    std::vector<float> half = state();
    kind->backPlay(false);
    engine.steps(11);  // the object is back where it was
    return half;
  };
  auto make = [&]<class Kind>(auto from, auto to) {
    Ref<Kind> kind = object->add<Kind>();
    return play(kind, kind->from, kind->to, from, to);
  };
  using engine::Vec2, engine::Vec3;
  // What a fresh rectangle shows: no offset, no turn, scale 1 and a width of 100.
  const std::vector<float> still{0, 0, 0, 1, 1, 100};
  auto with = [&](int value, float now) {
    std::vector<float> all = still;
    all[value] = now;
    return all;
  };
  EXPECT_EQ(make.operator()<TweenPosition>(Vec3{}, Vec3{0, 10, 0}), with(1, 5));
  EXPECT_EQ(make.operator()<TweenRotation>(Vec3{}, Vec3{0, 90, 0}), with(2, 45));
  EXPECT_EQ(make.operator()<TweenScaleX>(1, 2), with(3, 1.5f));
  EXPECT_EQ(make.operator()<TweenScaleY>(1, 2), with(4, 1.5f));
  EXPECT_EQ(make.operator()<TweenSize>(Vec2{100, 100}, Vec2{200, 100}), with(5, 150));
  EXPECT_EQ(make.operator()<TweenAnchPosition>(Vec2{}, Vec2{10, 0}), with(0, 5));
  EXPECT_EQ(make.operator()<TweenAnchPositionX>(0, 10), with(0, 5));
  EXPECT_EQ(make.operator()<TweenAnchPositionY>(0, 10), with(1, 5));
  // `with` can state just one changed value, so for the overall scale only the y scale is
  // compared.
  EXPECT_EQ(make.operator()<TweenScale>(1, 2)[4], 1.5f);
  EXPECT_EQ(state(), still);
  auto blow = object->add<TweenPunchScale>();
  // Start and end are equal, so whatever change shows up comes from the punch itself.
  blow->from = blow->to = 1;
  blow->Play();
  engine.step(0.05);
  EXPECT_NE(state(), still);
  engine.steps(10);
  EXPECT_EQ(state(), still);
}

TEST_F(TweenComponentTest, FadesAGroupOrElseAGraphic) {
  for (bool hasGroup : {true, false}) {
    auto picture = engine::createObject("picture");
    auto graphic = picture->add<engine::Graphic>();
    // With a group the picture has both a group and a graphic, and it is the group that must fade.
    auto group = hasGroup ? picture->add<engine::CanvasGroup>() : none;
    auto fade = picture->add<TweenAlpha>();
    fade->toAlpha = 1;
    fade->Play();
    engine.steps(5);
    EXPECT_NEAR(hasGroup ? group->alpha : graphic->alpha(), 0.5, 0.01);
  }
  engine.expectError("不存在grahpic 或者 CanvasGroupthing");
  object->add<TweenAlpha>()->Play();
}

TEST_F(TweenComponentTest, SimpleOnesPlayWhileTheyAreEnabled) {
  auto move = object->add<TweenLocalPos>();
  move->end = {10, 0, 0};
  move->duration = 1;
  move->ease = Ease::Linear;
  move->IsAwakePlay = true;
  move->SetAction([&] { heard.push_back("moved"); });
  // IsAwakePlay was set on a component that was already enabled, so it is switched off and on to
  // make it start.
  move->setEnabled(false);
  move->setEnabled(true);
  EXPECT_EQ(after(0.5), 5);
  move->setEnabled(false);
  EXPECT_EQ(after(1), 5);
  move->setEnabled(true);
  // 1.1 seconds are enough for a whole run of 1 second, so this holds whether the move goes on
  // from 5 or starts over.
  EXPECT_EQ(after(1.1), 10);
  move->Play();
  after(0.5);
  move->SetAction([&] { heard.push_back("moved again"); });
  move->Play();  // plays anew, and calls the new action
  // 1.2 seconds after the first Play but only 0.7 after the second. Had the earlier run gone on,
  // it would have ended by now and added an entry.
  after(0.7);
  EXPECT_THAT(heard, ElementsAre("moved"));
  after(0.5);
  EXPECT_THAT(heard, ElementsAre("moved", "moved again"));
}

}  // namespace
}  // namespace client
