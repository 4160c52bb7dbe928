/*
 * Puts failing or meddling Lua code where the client asks its rules or calls a hook, and checks
 * that soldiers and their model counts stay right. rules() loads the code, usually replacing a
 * function, then a soldier goes through part of his life, and used(), models() or his state must
 * still fit. An expected error is announced to the engine before the step that raises it. Several
 * hooks keep the soldier they were given in a Lua global, so that a later hook can act on him in
 * the middle of another operation.
 */
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/skill_config_manager.h"
#include "tests/battle/soldier_test.h"

namespace client {
namespace {

// The rules fail, or take the chance to change something.
class SoldierRulesTest : public SoldierTest {
 protected:
  static void rules(const std::string& code) { LuaManager::Instance()->LoadString(code); }
};

TEST_F(SoldierRulesTest, WithoutAnAnswerARoleStillHasModels) {
  rules("limit = nil");
  ready()->DeleteSoldier();
  engine.expectError("no limit");
  // The global must be nil before this, because Lua asks __index only for names without a value.
  // From here on a read of limit raises an error instead of giving nil.
  rules(
      R"(setmetatable(_G, {__index = function(_, name) if name == "limit" then error("no limit") end end}))");
  Game::Instance()->UnRegisterModule(soldiers);
  // The fixture's field has to follow the restart, because spawn() and used() work through it.
  soldiers = SoldierManager::Instance();
  engine.expectError("no share");
  rules(R"(QualityConfig.GetSoldierRecoverMaxCount = function() error("no share") end)");
  Game::Instance()->RegisterModuleAndRun(soldiers);
  ready()->DeleteSoldier();
}

TEST_F(SoldierRulesTest, ARandomStartIsDividedByWhateverTheyGive) {
  SkillConfigManager::Instance()->_roleEffectDic.emplace();
  ready();
  // Passes 0, the one number that can't be divided by, and the offset must still come out as 0.
  rules(R"(
    local role = Client.engine.SceneObject.find('Footman(Clone)'):component("BakeRoleController")
    assert(role:GetAnimRandomOffset(Client.AnimType.Run, 0) == 0)
  )");
}

TEST_F(SoldierRulesTest, WhoHearsOfAModelMayFailOrEndItsSoldier) {
  Ref<Soldier> soldier = spawn();
  engine.expectError("no show");
  soldier->__SetResLoadedHandler([] { throw engine::Error("no show"); });
  arrive();
  EXPECT_EQ(soldier->GetCurrRoleAnim(), AnimType::Idle);
  soldier->DeleteSoldier();

  int heard = 0;
  soldier = spawn();
  soldier->__SetResLoadedHandler([&] {
    soldier->DeleteSoldier();
    // The same soldier is handed out again while the handler of his former life still runs. The
    // handler set next belongs to the new life and may run only when the new model comes, so heard
    // is 1 after both waits.
    ASSERT_EQ(spawn(), soldier);
    soldier->__SetResLoadedHandler([&] { ++heard; });
  });
  arrive();
  arrive();
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(soldier->CheckReady());
  EXPECT_EQ(used(), 1);
}

TEST_F(SoldierRulesTest, AnAttackerThatFailsKeepsNobodyFromHearingOfTheTarget) {
  Ref<Soldier> target = ready(), broken = ready(), other = ready();
  rules(R"(Client.Replace(Client.Soldier, "TargetDisAble", function(self)
    if self.CurLeftCount == 1 then error("no target") end
    lost = (lost or 0) + 1
  end))");
  for (const auto& attacker : {broken, other}) {
    target->ResignDisAbleAndChangeAction(attacker, attacker);
  }
  // CurLeftCount merely marks broken for the hook above, which raises an error at the value 1.
  // broken signed on first, yet other must still hear of the end, so lost reaches 1.
  broken->CurLeftCount = 1;
  engine.expectError("no target");
  target->DeleteSoldier();
  EXPECT_EQ(Global<int>("lost"), 1);
  EXPECT_FALSE(target->IsInUse);
}

TEST_F(SoldierRulesTest, AModelWhoseEndFailsComesBack) {
  engine.expectError("immortal");
  for (const std::string step : {"Death", "Disable"}) {
    Ref<Soldier> soldier = ready();
    rules("Client.Replace(Client.BakeRoleController, '" + step +
          "', function() error('immortal') end)");
    soldier->PlayDeathFadeOut(1);
    // Twenty frames are 2 seconds, well past the fade of 1 second.
    frames(20);
    EXPECT_EQ(used(), 0) << step;
    // Passing nil takes the replacement away, or Death would still fail in the round for Disable.
    // The second round's soldier gets the first one's model, hence the single model at the end.
    rules("Client.Replace(Client.BakeRoleController, '" + step + "', nil)");
  }
  EXPECT_EQ(models(), 1);
}

// Every hook fails, and some end the soldier once more.
TEST_F(SoldierRulesTest, AModelComesAndGoesOnceWhateverTheRulesDoMeanwhile) {
  // act runs before the error, so what a hook does stays done although it fails. The last hook
  // deletes the soldier again while his deletion is under way, and his model must not be counted
  // out twice.
  rules(R"(
    local function hook(class, name, act)
      Client.Replace(class, name, function(_, soldier)
        act(soldier)
        error("bad hook")
      end)
    end
    hook(Client.SoldierManager, "AddSoldierRefrence", function(soldier) victim = soldier end)
    hook(Client.SoldierManager, "AddLodItem", function() end)
    hook(Client.SoldierManager, "RemoveSoldierRefrence", function() victim:DeleteSoldier() end)
  )");
  engine.expectError("bad hook");
  for (int life = 0; life < 3; ++life) {  // the later soldiers get the first one's model
    ready()->DeleteSoldier();
    EXPECT_EQ(used(), 0);
    EXPECT_EQ(models(), 1);
  }
}

TEST_F(SoldierRulesTest, ModelsThatTheRulesBringInAHookComeBackToo) {
  // times is lowered before Enable and LoadRes, since these can lead back into the same hooks and
  // would otherwise go round without end. It starts at 0 so that the first ready() passes
  // undisturbed.
  rules(R"(
    local function bring(soldier)
      if times == 0 then return end
      times = times - 1
      soldier:Enable()
      soldier:LoadRes(false)
    end
    Client.Replace(Client.SoldierManager, "AddSoldierRefrence", function(_, soldier)
      victim = soldier
      bring(soldier)
    end)
    Client.Replace(Client.SoldierManager, "RemoveSoldierRefrence", function() bring(victim) end)
    times = 0
  )");
  Ref<Soldier> soldier = ready();
  rules("times = 1");
  // The hook fetches a model again just as AutoRecovery gives one back, so Destroy has to release
  // that one too.
  soldier->AutoRecovery();
  soldier->Destroy();
  EXPECT_EQ(used(), 0);
  rules("times = 1");
  ready()->DeleteSoldier();
  EXPECT_EQ(used(), 0);
}

TEST_F(SoldierRulesTest, AModelMayBeTakenBackAsItShoots) {
  auto shot = New<BulletItem>();
  shot->objPath = "roles/10";
  auto action = New<RoleAction>();
  action->bulletItem = {shot, shot};  // of two equal ones the rules are asked how many may show
  SkillConfigManager::Instance()->_roleEffectConfigDic = {{7, {{AnimType::Attack, action}}}};
  // The answer about the count also takes the archer's model away, in the midst of his attack.
  // ReadRules comes last, after the function has been replaced.
  rules(R"(
    Client.Replace(Client.SoldierManager, "AddSoldierRefrence", function(_, soldier) archer = soldier end)
    QualityConfig.GetEffectCountByLevel = function() archer:AutoRecovery() return 2 end
    Client.EffectMngr.Instance:ReadRules()
  )");
  Ref<Soldier> soldier = ready(SoldierType::Truck);
  soldier->PlayAttack();
  frames(1);
  EXPECT_FALSE(soldier->CheckReady());
}

TEST_F(SoldierRulesTest, AFadeFromBeforeARestartCountsNoMore) {
  // Both fades of 1 second are still running when the manager restarts, and the 20 frames later
  // carry them past their end. Were they still counted, used() would not be the 1 of the soldier
  // made after the restart.
  for (bool isMine : {false, true}) ready(SoldierType::Infantry, isMine)->PlayDeathFadeOut(1);
  frames(1);
  Game::Instance()->UnRegisterModule(soldiers);
  soldiers = SoldierManager::Instance();
  Game::Instance()->RegisterModuleAndRun(soldiers);
  ready();
  frames(20);
  EXPECT_EQ(used(), 1);
}

TEST_F(SoldierRulesTest, ACastlesSizeIsAskedAgainAfterAFailure) {
  rules(R"(GetAttackSize = function() error("no size") end)");
  // The failed call must leave no stored size behind, or the next one would not give 4.
  EXPECT_ANY_THROW(FightManager::Instance()->GetCityAttackDis(5));
  rules("GetAttackSize = function() return 4 end");
  EXPECT_EQ(FightManager::Instance()->GetCityAttackDis(5), 4);
}

// The rules find every object that their hooks are given.
TEST_F(SoldierRulesTest, TheRulesReadWhatTheirHooksAreGiven) {
  // A call of the first hook adds the ID 7 and the loaderID 0 to seen, so two soldiers make 7070.
  // The block is created with the first item and takes in the later ones.
  rules(R"(
    seen = ""
    Client.Replace(Client.SoldierManager, "AddSoldierRefrence", function(_, soldier)
      seen = seen .. soldier.ID .. soldier.loaderID
    end)
    blocks = Client.SoldierManager.Instance._lodBlocks
    Client.Replace(Client.SoldierManager, "AddLodItem", function(_, lod, uid, soldier)
      blocks[1] = blocks[1] or Client.SoldierManager.SoldierLodBlock(9)
      blocks[1]:Add(uid, soldier)
    end)
  )");
  ready()->DeleteSoldier();
  Ref<Soldier> soldier = ready();  // the soldier's model has waited in the pool
  rules("blocks[1]:HideAll()");
  EXPECT_FALSE(soldier->IsEnable());
  EXPECT_EQ(Global("seen"), "7070");

  soldier = ready();
  // The object with the controller hangs one level below a child of the cached root, hence two
  // steps of child(0). The hit is queued and shows only once a frame has been stepped.
  rules(R"(
    local body = Client.SoldierManager.Instance._cachedSoldierBody:child(0)
    Client.Vorn.Anim.AnimQueueManager.Instance:AddPlayHit(1, body:child(0):object():component("BakeRoleController"))
  )");
  frames(1);
  EXPECT_EQ(soldier->GetCurrRoleAnim(), AnimType::Hit);
}

}  // namespace
}  // namespace client
