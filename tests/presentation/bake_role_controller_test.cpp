/*
 * Checks how a role with baked animation turns commands into clips and fades its model in and out.
 * The tests give commands, move time on with Tick() or engine.step(), and read the results from
 * the material's values, while callbacks leave their names in a list. A fade uses a material other
 * than the shared one, so getting that one back is the sign that it has ended. Much of the rest
 * concerns interruptions: by death, another fade, a fight, the return to the pool or the
 * destruction of the model.
 */
#include "client/presentation/baked/bake_role_controller.h"

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "client/presentation/effects/effect_mngr.h"
#include "tests/presentation/baked_test.h"

namespace client {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::Ge;
using testing::IsEmpty;
using testing::Le;

class BakeRoleControllerTest : public BakedTest {
 protected:
  BakeRoleControllerTest() { role->Init(7, 0); }

  // The callback writes into this fixture, so it must not be called after the test. The order of
  // the names shows the order of the calls.
  Delegate<void()> note(const char* what) {
    return [this, what] { heard.emplace_back(what); };
  }
  float alpha() { return model.value("_AlphaScale"); }
  int firstFrame() { return model.value<int>("_StartFrame"); }

  Model model = make();
  Ref<BakeRoleController> role = model.role;
  std::vector<std::string> heard;
};

TEST_F(BakeRoleControllerTest, CommandsBecomeClipsUntilTheRoleIsDead) {
  role->Walk(true);  // the model has no such clip
  EXPECT_EQ(role->GetCurrAnimType(), AnimType::Run);
  // The clips lie one behind the other: idle takes frames 0 to 59, and the run the 40 from 60 on,
  // so the attack starts at 100.
  EXPECT_EQ(firstFrame(), 60);
  role->Death(none);
  role->Idle(false, true);
  role->Attack();
  EXPECT_EQ(role->GetCurrAnimType(), AnimType::Death);
  // Unlike the commands above, this call plays its clip even on a dead role.
  role->NewGuidePlayAnim(AnimType::Attack);
  EXPECT_EQ(firstFrame(), 100);
}

TEST_F(BakeRoleControllerTest, ItRestsUntilItIsToldWhatToPlay) {
  EXPECT_EQ(model.value<int>("_FrameCount"), 60);
}

TEST_F(BakeRoleControllerTest, AFormationDoesNotMoveInStep) {
  // Only role 8 gets an entry, which turns the random start off; role 7 has none and starts at
  // random.
  SkillConfigManager::Instance()->_roleEffectDic.emplace();
  (*SkillConfigManager::Instance()->_roleEffectDic)[8].animRandom = false;
  std::set<int> offsets;
  role->Init(7, 0);
  for (int i = 0; i < 200; ++i) {
    // Another clip comes between, so that each run begins anew and draws a new offset.
    role->Idle(false, false);
    role->Run();  // a clip of 40 frames
    // The start is stored as negative seconds, at 30 frames a second: -0.4 gives frame 12. That is
    // the largest offset, 30% of the 40 frames.
    offsets.insert(engine::toInt(std::round(-30 * model.value("_BeginTime"))));
  }
  EXPECT_EQ(*offsets.begin(), 0);
  EXPECT_EQ(*offsets.rbegin(), 12);
  role->Init(8, 0);
  for (int i = 0; i < 20; ++i) {
    role->Idle(false, false);
    role->Run();
    EXPECT_EQ(model.value("_BeginTime"), 0);
  }
}

TEST_F(BakeRoleControllerTest, ARoleWithSeveralIdleClipsChoosesAgainWhenOneIsOver) {
  AnimRat variants{7, {AnimType::Idle, AnimType::Run}, {0, 5}};
  ArmConfigManager::Instance()->roleAnimRat[7][AnimType::Idle] = variants;
  role->PlayAnim(AnimType::Idle, 6, AnimLayer::Layer0, true);  // a clip of 60 frames
  // The 60 frames last 2 seconds, so at 1.7 the choice isn't due yet. Later choices may fall on
  // the same clip again, hence up to 20 tries.
  role->Tick(1.7f);
  EXPECT_EQ(role->GetCurrAnimType(), AnimType::Idle);
  for (int i = 0; i < 20 && role->GetCurrAnimType() == AnimType::Idle; ++i) role->Tick(1.8f);
  EXPECT_EQ(role->GetCurrAnimType(), AnimType::Run);

  role->PlayAnim(AnimType::Idle, 0, AnimLayer::Layer0, true);
  role->SetUpAndDownPart(true);
  role->Attack();
  role->Tick(9);  // no idle clip comes between two attacks
  EXPECT_EQ(role->GetCurrAnimType(), AnimType::Attack);
}

TEST_F(BakeRoleControllerTest, TheDeadFadeAtTheEndOfTheirClip) {
  role->Death(note("gone"));  // the death takes 1 second
  engine.step(0.5);
  EXPECT_EQ(alpha(), 1);
  // The fade fills only the last part of the clip: alpha is still 1 at half a second, and in
  // between at three quarters.
  engine.step(0.25);
  EXPECT_THAT(alpha(), AllOf(Ge(0.1f), Le(0.9f)));
  EXPECT_EQ(model.renderer->sharedMaterial()->queue(), 3000);
  EXPECT_THAT(heard, IsEmpty());
  engine.step(0.25);
  EXPECT_EQ(model.renderer->sharedMaterial(), material);
  EXPECT_THAT(heard, ElementsAre("gone"));
  // A role that is dead already answers at once, so nobody waits in vain for a second death.
  role->Death(note("already"));
  EXPECT_THAT(heard, ElementsAre("gone", "already"));
}

TEST_F(BakeRoleControllerTest, WhoDiesWhileHeAppearsFadesAllTheSame) {
  // This fade lasts half a second and ends before that of the death begins. Both run in turn, and
  // the first callback still comes.
  role->ToSetToTransparent(0, 1, 0.5f, note("here"), none);
  role->Death(note("gone"));
  engine.step(0.5);
  EXPECT_THAT(heard, ElementsAre("here"));
  engine.step(0.25);
  EXPECT_LT(alpha(), 1);
  EXPECT_EQ(model.renderer->sharedMaterial()->queue(), 3000);
  engine.step(0.25);
  EXPECT_EQ(model.renderer->sharedMaterial(), material);
}

TEST_F(BakeRoleControllerTest, ANewFadeEndsTheRunningOneWithoutAWord) {
  role->ToSetToTransparent(1, 0, 1, note("first"), note("first unloaded"));
  engine.step(0.5);
  // The new fade replaces the first, neither of whose callbacks is called. It starts at its own 0
  // instead of the value reached so far.
  role->ToSetToTransparent(0, 1, 1, note("second"), note("second unloaded"));
  EXPECT_EQ(alpha(), 0);  // the role is invisible in this very frame
  engine.step(0.75);
  EXPECT_THAT(heard, IsEmpty());
  EXPECT_GT(alpha(), 0.5f);
  engine.step(0.25);
  EXPECT_THAT(heard, ElementsAre("second"));
  // The fade has ended, so taking the role back no longer reports it as unloaded.
  role->AutoRecovery();
  EXPECT_THAT(heard, ElementsAre("second"));
}

TEST_F(BakeRoleControllerTest, WhoGoesOrFightsWhileHeAppearsNeverFlashesUp) {
  auto appear = [this] {
    role->ToSetToTransparent(0, 1, 1, none, none);
    engine.step(0.25);
    return alpha();
  };
  float faint = appear();
  EXPECT_LT(faint, 0.5f);
  role->SetUpAndDownPart(true);  // the role is to fight at once
  EXPECT_EQ(alpha(), faint);
  EXPECT_EQ(model.renderer->sharedMaterial()->queue(), 3000);
  // A fade from 1 would flash up here; it starts at the faint value instead and only goes down.
  role->ToSetToTransparent(1, 0, 1, none, none);
  EXPECT_EQ(alpha(), faint);
  engine.step(0.25);
  EXPECT_LT(alpha(), faint);
  // Readies the same role to appear a second time, so that death can be tried from a faint value,
  // too.
  role->OnCollect();
  role->ResetAlpha();
  faint = appear();
  role->Death(none);
  EXPECT_EQ(alpha(), faint);
}

TEST_F(BakeRoleControllerTest, AModelTakenBackWhileItFadesTellsThatAlone) {
  role->ToSetToTransparent(1, 0, 1, note("faded"), note("unloaded"));
  role->Death(note("dead"));
  engine.step(0.5);
  role->AutoRecovery();
  // Of the three callbacks only the one for unloading is called. The end of the fade and the death
  // are dropped, and the 20 steps below must not bring them back.
  EXPECT_THAT(heard, ElementsAre("unloaded"));
  EXPECT_EQ(model.renderer->sharedMaterial(), material);
  EXPECT_EQ(firstFrame(), 0);
  engine.steps(20);
  role->Init(7, 0);  // the next life of the pooled role
  role->AutoRecovery();
  EXPECT_THAT(heard, ElementsAre("unloaded"));
}

TEST_F(BakeRoleControllerTest, AModelDestroyedWhileItFadesIsForgotten) {
  EffectMngr::Instance()->Start();
  role->InitRoleAnim(New<TransAgent>());
  role->Death(note("dead"));
  role->ToSetToTransparent(1, 0, 1, note("faded"), note("unloaded"));
  engine.step(0.5);
  engine::destroyNow(model.root);
  // The change of quality and the steps after it reach a role whose model is gone. They must not
  // touch it, and none of the three callbacks may come.
  quality->SetAnimBakeShadowAvailable(true);
  engine.steps(20);
  EXPECT_THAT(heard, IsEmpty());
  EffectMngr::Instance()->Dispose();
}

// The role's emitter notes what it is told.
TEST_F(BakeRoleControllerTest, ItsEffectsFollowWhatItPlays) {
  Write("resources/framework/Release.lua", "");
  Write("resources/main.lua", R"(
    told = ""
    local Hub = Client.Parallal.PEffectHub
    Client.Replace(Hub, "ChangeAnim", function(self, clip, length, offset, speed, playSpeed)
      told = told .. string.format("clip %d, %.1f s at %.1f x %.1f ", clip, length, speed, playSpeed)
    end)
    Client.Replace(Hub, "OnEnmyChange", function(self, uid) told = told .. "enemy " .. uid .. " " end)
    Client.Replace(Hub, "LoseTarget", function() told = told .. "no enemy " end)
    return {}
  )");
  StartResourceMode();
  LuaManager::Instance()->Start();
  Ref<EffectMngr> effects = EffectMngr::Instance();
  effects->Start();
  // The enemy is named before InitRoleAnim(), and the emitter must hear of him ahead of the first
  // clip.
  role->SetEnmyPos(42, true, {1, 2, 3}, 5, 0.5f);
  role->InitRoleAnim(New<TransAgent>());
  role->SetSoldierSpeed(3);
  role->Attack();
  role->SetUpAndDownPart(true);
  role->Run();  // the body alone has no such clip
  EXPECT_TRUE(role->ChildToAttack(AnimType::Idle));
  EXPECT_FALSE(role->ChildToAttack(AnimType::Idle));
  role->SetRoleAnimEndLock();
  EXPECT_EQ(Global("told"),
            "enemy 42 clip 2, 3.0 s at 2.0 x 3.0 clip 0, 2.0 s at 1.0 x 1.0 no enemy ");

  LuaManager::Instance()->LoadString("told = ''");
  role->Disable();
  // Neither the enemy nor the speed of 3 may pass to the next role: the attack is told with a play
  // speed of 1.0 and without an enemy.
  role->Init(7, 0);  // another role, which has no enemy yet
  role->InitRoleAnim(New<TransAgent>());
  role->Attack();
  EXPECT_EQ(Global("told"), "clip 2, 3.0 s at 2.0 x 1.0 ");
  role->Disable();
  role->Init(-101, 0);
  role->InitRoleAnim(New<TransAgent>());
  role->Attack();
  // The text wasn't emptied since the last check, so finding it unchanged means that role -101 has
  // told its emitter nothing.
  EXPECT_EQ(Global("told"), "clip 2, 3.0 s at 2.0 x 1.0 ");
}

}  // namespace
}  // namespace client
