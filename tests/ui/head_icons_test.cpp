/*
 * Checks the head icons that swing out of their plates in a fight, give way to each other and play
 * timed steps of animations and effects. Lua replacements answer the icons' questions about the
 * fight's direction and write down the army effects they ask for, so no real fight is needed.
 * Icons are built by hand and then driven through ToFight, the play calls and FightEnd, with
 * engine steps in between. Effect objects wander between an icon and its manager, which keeps them
 * for reuse; the later tests watch who holds them and what happens when icon or manager goes
 * first.
 */
#include "client/ui/panels/hud/role_head_anim_manager.h"
#include "engine/frame/frame_rate.h"
#include "engine/motion/emitter.h"
#include "tests/ui/hud_fixture.h"

namespace client {
namespace {

// Head icons of armies whose enemies stand on their left: heads go to the right.
class HeadIconsTest : public HudTest {
 protected:
  HeadIconsTest() {
    // The first value says whether there is a fight, the second gives its direction. Army effects
    // are gathered in one text, such as "7 models/prefabs/dust 1.5; ", which shows their order and
    // number as well.
    LuaManager::Instance()->LoadString(R"(
      Fights, Effects = true, ""
      Client.Replace(Client.FightManager, "GetFrightSceneDir", function()
        return Fights, Fights and Client.engine.Vec2(1, 0) or Client.engine.Vec2(0, 1)
      end)
      Client.Replace(Client.ArmEffectManager, "ShowArmEffect", function(_, uid, kind, path, scale, values)
        Effects = Effects .. uid .. " " .. path .. " " .. values[1] .. "; "
      end))");
    // The manager is a member with an initializer, so it is there before this body runs.
    heads->Start();
  }

  Ref<RoleHeadAnim> icon() {
    Ref<Transform> root = plate();
    root->setLocalPosition({0, 0, 0});
    auto made = root->object()->add<RoleHeadAnim>();
    made->headTrans = plate(root->object());
    // The place at rest lies 10 above the plate's centre, so that a head that has come home can be
    // told from one at the centre.
    made->headTrans->setLocalPosition({0, 10, 0});
    made->lineTrans = plate(root->object());
    made->effectParent = made->headTrans;
    made->fightLength = 200;
    // Comes last, when all parts are in place. A test that adds a part later has to call it again.
    made->Init();
    return made;
  }
  static Vec3 head(const Ref<RoleHeadAnim>& icon) { return icon->headTrans->localPosition(); }
  static AnimItem step(RoleHeadAnim::RoleHeadType kind, const char* path, float delay, float time) {
    return {delay, time, static_cast<int>(kind), path};
  }
  // The object of the effect, wherever it is.
  static std::vector<Ref<engine::SceneObject>> effects() {
    std::vector<Ref<engine::SceneObject>> found;
    // Looks through all living objects rather than the icon's children, because a finished effect
    // hangs under the manager and is switched off.
    for (const auto& object : engine::liveObjects<engine::SceneObject>()) {
      if (object->name() == "headEffect") found.push_back(object);
    }
    return found;
  }

  Ref<RoleHeadAnimManager> heads = RoleHeadAnimManager::Instance();
  using Kind = RoleHeadAnim::RoleHeadType;
};

TEST_F(HeadIconsTest, AHeadSwingsOutOfItsPlateAndBack) {
  Ref<RoleHeadAnim> one = icon();
  one->ToFight(7, false, true);
  engine.step(0.1);
  // Without the swing the head stands at its full length of 200 at once.
  EXPECT_THAT(head(one), Near(Vec3{200, 0, 0}));
  EXPECT_NEAR(one->lineTrans->sizeDelta().y, 120, 0.01f);
  // The line is drawn along its own y axis, and a turn of 270 degrees points that axis to the
  // right.
  EXPECT_NEAR(one->lineTrans->eulerAngles().z, 270, 0.01f);

  one->FightEnd();
  engine.step(engine::tunedFrame);
  // Each tuned frame covers 7 percent of what is left: 200 - 14 = 186 across, and 0.7 of the 10
  // up. After 150 frames less than a hundredth of a pixel remains.
  EXPECT_THAT(head(one), Near(Vec3{186, 0.7f, 0}));
  engine.steps(150);
  EXPECT_THAT(head(one), Near(Vec3{0, 10, 0}));

  one->ToFight(7, true, true);
  engine.step(engine::tunedFrame);
  // The same share on the way out: 14 of 200, and 10 - 0.7 = 9.3.
  EXPECT_THAT(head(one), Near(Vec3{14, 9.3f, 0}));

  one->ToMonsterInitPos();
  engine.steps(20);
  EXPECT_THAT(head(one), Near(Vec3{}));
  one->ToFight(7, false, false);
  engine.step(0.1);
  one->FightEnd();
  engine.steps(150);
  // After ToMonsterInitPos the end of this fight leads to the plate's centre, no longer to the
  // place 10 above it.
  EXPECT_THAT(head(one), Near(Vec3{}));
}

TEST_F(HeadIconsTest, ALaterHeadTurnsAsideFromAnEarlierOne) {
  Ref<RoleHeadAnim> first = icon(), second = icon();
  for (const auto& one : {first, second}) one->ToFight(7, false, true);
  engine.steps(3);
  // Both begin in the same direction; the turn takes time to show.
  EXPECT_THAT(head(second), Near(head(first)));
  engine.steps(200);
  EXPECT_THAT(head(first), Near(Vec3{200, 0, 0}));
  // Only the later head turns, by 10 degrees and upwards. The earlier one keeps its place.
  EXPECT_NEAR(engine::angle(Vec3::right, head(second)), 10, 0.1f);
  EXPECT_GT(head(second).y, 0);

  first->object()->setActive(false);  // nobody sees the first icon, so the second one needs no room
  engine.steps(200);
  EXPECT_THAT(head(second), Near(Vec3{200, 0, 0}));
  first->object()->setActive(true);
  engine.steps(200);
  // Back in sight, the first icon has its precedence again, although the second one stood there in
  // the meantime.
  EXPECT_NEAR(engine::angle(Vec3::right, head(second)), 10, 0.1f);

  // A destroyed icon gives its place back, even in a fight that goes on.
  engine::destroy(first->object());
  engine.steps(200);
  EXPECT_THAT(head(second), Near(Vec3{200, 0, 0}));
}

TEST_F(HeadIconsTest, SkillsStandOnTheOtherSide) {
  Ref<RoleHeadAnim> one = icon();
  one->skillTrans = plate();
  // The x values differ only to tell which of the three places was chosen.
  one->skillTransPos = {{1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
  auto side = [&] {
    engine.step(0.1);
    return one->skillTrans->anchoredPosition().x;
  };
  one->ToFight(7, false, true);
  EXPECT_EQ(side(), 1);
  LuaManager::Instance()->LoadString(R"(Client.Replace(Client.FightManager, "GetFrightSceneDir",
    function() return true, Client.engine.Vec2(-1, 0) end))");
  // The direction is asked for again during the fight, so turning it moves the skills without
  // another ToFight.
  EXPECT_EQ(side(), 2);
  one->SetIsTapArmy(true);
  // The direction is still the opposite one, but being the tapped army outweighs it.
  EXPECT_EQ(side(), 3);
}

TEST_F(HeadIconsTest, StepsPlayOneAfterTheOther) {
  Ref<RoleHeadAnim> one = icon();
  auto controller = New<engine::AnimatorController>();
  controller->layers = {{"base", {{"rest", none}, {"hit", none}}}};
  auto animator = one->headTrans->object()->add<engine::Animator>();
  animator->setController(controller);
  // The first Init ran before there was an animator, so the icon has to look for its parts again.
  one->Init();
  one->ToFight(7, false, true);
  one->attackArmPlayStarAnimList = {{{step(Kind::ShowArmEffect, "dust", 0, 1.5f)}}};
  one->PlayArmEffect(1);
  one->attackPlayAnimList = {{{step(Kind::PlayAnim, "hit", 0.25f, 1)}},
                             {{step(Kind::ShowEffect, "gfx_common_sign", 0.1f, 1.5f)}}};
  one->PlayAttack(2);
  engine.step(0.05);
  // The 7 is the number given to ToFight, the folder is put before the path, and the step's time
  // arrives as the first value.
  EXPECT_EQ(Global("Effects"), "7 models/prefabs/dust 1.5; ");
  // The effect's object is there already, but switched off until its delay of 0.1 has passed.
  EXPECT_FALSE(effects().at(0)->active());
  EXPECT_EQ(animator->state(), engine::Animator::hash("rest"));
  engine.step(0.1);
  load();
  EXPECT_EQ(animator->state(), engine::Animator::hash("hit"));
  EXPECT_EQ(animator->time(), 0);
  ASSERT_EQ(effects().size(), 1);
  EXPECT_EQ(effects()[0]->parent(), one->headTrans->object());
  EXPECT_TRUE(effects()[0]->inChildren<engine::Emitter>());
  engine.step(1);
  // A finished effect isn't destroyed: it goes to the manager, switched off, and waits for its
  // next use.
  EXPECT_EQ(effects()[0]->parent(), heads->GetManagerTrans()->object());
  EXPECT_FALSE(effects()[0]->active());

  Ref<RoleHeadAnim> army = icon();  // an icon that isn't an army's yet
  army->PlayArmEffect(1);
  engine.step(0.05);
  EXPECT_EQ(Global("Effects"), "7 models/prefabs/dust 1.5; ");
}

TEST_F(HeadIconsTest, AStepThatEndedBelongsToItsNextIconAlone) {
  Ref<RoleHeadAnim> first = icon(), second = icon();
  std::vector<AnimItem> flash{step(Kind::ShowEffect, "gfx_common_sign", 0, 0.15f)};
  first->AddEffect(flash);
  engine.step(0.1);
  // Two steps of 0.1 exceed the effect's time of 0.15.
  engine.step(0.1);  // by now the step is back in its pool
  second->AddEffect(flash);
  EXPECT_EQ(effects().size(), 1);
  // The first icon must have forgotten its finished step. Otherwise it would take back the object
  // that now belongs to the second.
  first->ReceiveAnim();
  EXPECT_EQ(effects()[0]->parent(), second->headTrans->object());
  engine.step(0.05);
  EXPECT_TRUE(effects()[0]->active());
  second->ReceiveAnim();
  first->AddEffect(flash);
  second->AddEffect(flash);
  // Both icons want an effect at once, so a second object is needed. Had the returned one gone
  // into the pool twice, both would get the same and only one would be found.
  EXPECT_EQ(effects().size(), 2);
}

TEST_F(HeadIconsTest, AnEffectThatArrivesLateDoesNotShow) {
  Ref<RoleHeadAnim> one = icon();
  one->AddEffect({step(Kind::ShowEffect, "gfx_common_sign", 0, 5)});
  engine.step(0.1);
  // The icon takes its effect back while the prefab is still being loaded.
  one->Receive();
  load();
  ASSERT_EQ(effects().size(), 1);
  // The argument includes what is switched off: the picture did arrive, but nobody sees it.
  EXPECT_TRUE(effects()[0]->inChildren<engine::Emitter>(true));
  EXPECT_FALSE(effects()[0]->active());
}

TEST_F(HeadIconsTest, IconsAndTheirManagerMayGoInAnyOrder) {
  for (bool managerFirst : {true, false}) {
    Ref<RoleHeadAnim> one = icon(), other = icon();
    for (const auto& made : {one, other}) {
      made->ToFight(7, false, true);
      // With a time of 0.2 the effects are still running when the icons and the manager go after
      // 0.1.
      made->AddEffect({step(Kind::ShowEffect, "gfx_common_sign", 0, 0.2f)});
    }
    engine.step(0.1);
    if (managerFirst) RoleHeadAnimManager::Instance()->Dispose();
    engine::destroy(one->object());
    // One icon goes with its object, the other through its own call; both ways must leave no
    // effect behind, before and after the manager's end.
    other->OnDestroyObj();
    engine.steps(5);
    if (!managerFirst) RoleHeadAnimManager::Instance()->Dispose();
    engine.steps(5);
    EXPECT_TRUE(effects().empty());
  }
}

}  // namespace
}  // namespace client
