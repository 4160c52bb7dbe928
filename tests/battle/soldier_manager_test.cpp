/*
 * Checks how SoldierManager shares a limited number of models among soldiers, from the first
 * request until the asset itself is let go. The tests spawn soldiers through the fixture, step
 * frames and then compare used(), models() and the counter of the role. A model is either held by
 * a soldier or waits under the cached root for the next one, so used() may fall to 0 while
 * models() stays as it is. The Lua global limit decides how many may be held at once, and tests
 * about scarcity lower it before they spawn.
 */
#include "client/battle/soldiers/soldier_manager.h"

#include "client/battle/armies/arm_config_manager.h"
#include "tests/battle/soldier_test.h"

namespace client {
namespace {

class SoldierManagerTest : public SoldierTest {};

// However soldiers go, their models come back, and the next ones take them.
TEST_F(SoldierManagerTest, WhenTheLastSoldierHasGoneEveryModelWaits) {
  const std::vector<std::function<void(const Ref<Soldier>&)>> ends = {
      [](auto& soldier) { soldier->DeleteSoldier(); },
      [](auto& soldier) { soldier->PlayDeathFadeOut(0.5f); },
      [](auto& soldier) { soldier->DeleteSoldierFadeOut(0.5f); },
      [](auto& soldier) { soldier->PlayAnim(AnimType::Death); },
      [](auto& soldier) { soldier->AutoRecovery(); },
      [](auto& soldier) { soldier->Destroy(); },
      [](auto& soldier) {  // a waiting soldier takes the model from the fade
        soldier->DeleteSoldierFadeOut(5);
        SoldierManager::Instance()->CounterOf(7)->ForceFree();
      },
  };
  const int count = static_cast<int>(ends.size());
  for (int framesBefore : {8, 1, 0}) {  // the model has come, still loads, or wasn't asked for yet
    for (bool isMine : {false, true}) {
      for (const auto& end : ends) {
        Ref<Soldier> soldier = spawn(SoldierType::Infantry, isMine);
        frames(framesBefore);
        end(soldier);
      }
    }
    // The same endings once more, now with all soldiers alive together, so that one's end meets
    // the loads and waiting places of the others.
    std::vector<Ref<Soldier>> all;
    for (int i = 0; i < count; ++i) all.push_back(spawn());
    frames(framesBefore);
    for (int i = 0; i < count; ++i) ends[i](all[i]);
    // Sixty steps of 0.1 s make 6 seconds, enough for the longest fade of 5 seconds to run out
    // before the counts are read.
    frames(60);
    EXPECT_EQ(used(), 0);
    EXPECT_EQ(soldiers->_totalShow(), 0);
    EXPECT_EQ(soldiers->CounterOf(7)->GetLoadingCount(), 0);
  }
  // Exactly as many soldiers as there are models: a lost model would leave used() short or force a
  // new one, which would raise models() above made.
  int made = models();
  std::vector<Ref<Soldier>> next;
  for (int i = 0; i < made; ++i) next.push_back(spawn());
  arrive();
  EXPECT_EQ(used(), made);
  EXPECT_EQ(models(), made);  // no model was lost, and none is new
  for (const auto& soldier : next) {
    EXPECT_EQ(soldier->GetCurrRoleAnim(), AnimType::Idle);
    soldier->DeleteSoldier();
  }
  EXPECT_EQ(used(), 0);
}

// Fifteen soldiers ask and one is deleted, so fourteen stay in the queue. The first tick starts 12
// loads, for soldiers 2 to 13. Soldier 14 and soldier 0, who went to the back, wait for the second
// tick. A load counts as used from its start, before any model has come.
TEST_F(SoldierManagerTest, AFewLoadsBeginInAFrameTheOldestFirst) {
  std::vector<Ref<Soldier>> waiting;
  for (int i = 0; i < 15; ++i) waiting.push_back(spawn());
  soldiers->AddSpwanSoldier(waiting[0]);  // who asks again stands at the end of the queue
  waiting[1]->DeleteSoldier();
  soldiers->Tick(0);
  EXPECT_EQ(used(), 12);
  EXPECT_FALSE(waiting[0]->loader);
  EXPECT_TRUE(waiting[2]->loader);
  soldiers->Tick(0);
  EXPECT_EQ(used(), 14);
}

// Covers a role without a path, a missing asset, a template without clips and an asset of the
// wrong kind. No soldier becomes ready, yet each one's handler still runs, so whoever waits for
// the model isn't left hanging, and neither a use nor an asset reference may remain.
TEST_F(SoldierManagerTest, ARoleWithoutAUsableModelCostsOneErrorLine) {
  for (int role : {8, 9, 10, 11}) {
    engine.expectError(std::to_string(role));
    int heard = 0;
    for (int i = 0; i < 3; ++i) {
      Ref<Soldier> soldier = spawn(SoldierType::Infantry, false, role);
      soldier->__SetResLoadedHandler([&] { ++heard; });
      soldier->PlayAttack();
      arrive();
      EXPECT_FALSE(soldier->CheckReady());
      soldier->PlayDeathFadeOut(1);
    }
    EXPECT_EQ(heard, 3) << role;
    EXPECT_EQ(used(role), 0) << role;
    EXPECT_EQ(soldiers->CounterOf(role)->assetRefCount, 0) << role;
  }
  EXPECT_EQ(soldiers->_totalShow(), 0);
}

// The object vanishes while the soldier's use is still counted. LoadRes(false) has to fall back to
// AnimType::None and ask for a replacement, and the lost model must not be counted beside the new
// one.
TEST_F(SoldierManagerTest, ASoldierWhoseModelWasDestroyedMayGetAnother) {
  Ref<Soldier> soldier = ready();
  engine::destroyNow(soldier->target()->object());
  soldier->LoadRes(false);
  EXPECT_EQ(soldier->GetCurrRoleAnim(), AnimType::None);
  arrive();
  EXPECT_EQ(soldier->GetCurrRoleAnim(), AnimType::Idle);
  EXPECT_EQ(used(), 1);
}

TEST_F(SoldierManagerTest, ThePlayersOwnSoldiersTakeModelsFromOthers) {
  LuaManager::Instance()->LoadString("limit = 2");
  Ref<Soldier> first = ready(), second = ready(), third = spawn();
  arrive();
  EXPECT_FALSE(third->CheckReady());
  Ref<Soldier> mine = ready(SoldierType::Infantry, true);
  EXPECT_FALSE(first->CheckReady());
  second->DeleteSoldierFadeOut(5);
  // This soldier isn't kept in a variable but goes on holding his model. From here on both models
  // belong to the player's soldiers.
  ready(SoldierType::Infantry, true);
  Ref<Soldier> last = spawn(SoldierType::Infantry, true);
  arrive();
  EXPECT_FALSE(last->CheckReady());  // nobody is left to take a model from
  EXPECT_EQ(used(), 2);
  EXPECT_EQ(models(), 2);
  mine->DeleteSoldier();
  arrive();
  EXPECT_TRUE(last->CheckReady());  // the player's own soldier comes before the others who wait
  // One model becomes free while third and first both wait. third has waited since his spawn,
  // first only since he lost his model to mine.
  last->DeleteSoldier();
  arrive();
  EXPECT_TRUE(third->CheckReady());  // of the others, who has waited longest comes first
  EXPECT_FALSE(first->CheckReady());
  third->DeleteSoldierFadeOut(0.5f);
  EXPECT_EQ(soldiers->_totalShow(), 1);  // the one soldier who still shows fades out
  frames(10);
  EXPECT_TRUE(first->CheckReady());
  EXPECT_EQ(used(), 2);
}

TEST_F(SoldierManagerTest, AnotherQualityShowsMoreSoldiersOrFewer) {
  LuaManager::Instance()->LoadString("limit = 3");
  std::vector<Ref<Soldier>> crowd;
  for (int i = 0; i < 6; ++i) crowd.push_back(spawn());
  arrive();
  EXPECT_EQ(used(), 3);
  // The message makes the manager apply the new limit. Soldiers who lose their model must stay in
  // line, or the step from 2 up to 4 would find nobody to serve.
  for (int limit : {5, 2, 4}) {
    LuaManager::Instance()->LoadString("limit = " + std::to_string(limit));
    EventManager::Instance()->PostMessage(EEventType::GameQualityChangeEvent, none);
    arrive();
    EXPECT_EQ(used(), limit);
    EXPECT_EQ(std::ranges::count_if(crowd, [](auto& one) { return one->CheckReady(); }), limit);
  }
}

TEST_F(SoldierManagerTest, WaitingModelsAreDroppedAndAtLastTheirAsset) {
  std::vector<Ref<Soldier>> crowd;
  for (int i = 0; i < 9; ++i) crowd.push_back(spawn());
  arrive();
  for (const auto& soldier : crowd) soldier->DeleteSoldier();
  std::vector<int> left;
  // Nine models wait at first: halving leaves 4, then 2, and there the count stands still.
  for (int i = 0; i < 4; ++i) {
    soldiers->ClearAllUnused();  // half of the unused models go, but two always stay
    left.push_back(models());
  }
  EXPECT_THAT(left, testing::ElementsAre(4, 2, 2, 2));
  EXPECT_EQ(soldiers->CounterOf(7)->assetRefCount, 1);
  ready(SoldierType::Infantry, true);
  // Unlike ClearAllUnused this also takes the model in use, and the asset's reference goes with
  // the last model. The ready() at the end shows that the role can be loaded again from nothing.
  soldiers->DeleteAllSoldier();
  EXPECT_EQ(models(), 0);
  EXPECT_EQ(used(), 0);
  EXPECT_EQ(soldiers->CounterOf(7)->assetRefCount, 0);
  ready();
}

TEST_F(SoldierManagerTest, AShareOfAllModelsIsTakenBackFromOthersFirst) {
  std::vector<Ref<Soldier>> waiting, fading, others, own;
  for (int i = 0; i < 4; ++i) waiting.push_back(spawn());
  for (int i = 0; i < 2; ++i) fading.push_back(spawn());
  for (int i = 0; i < 3; ++i) others.push_back(spawn());
  arrive();
  for (int i = 0; i < 5; ++i) own.push_back(spawn(SoldierType::Infantry, true));
  arrive();
  for (const auto& soldier : fading) soldier->DeleteSoldierFadeOut(60);
  for (const auto& soldier : waiting) soldier->DeleteSoldier();
  // The 7 are the 4 waiting models, the 2 fading ones and just one from the 3 others. That leaves
  // 2 others and the player's 5, which are the 7 still in use.
  soldiers->ImmediateRecover();  // takes back 7 of 14 models
  EXPECT_EQ(models(), 7);
  EXPECT_EQ(used(), 7);
  int enabled = 0;
  for (const auto& soldier : others) enabled += soldier->IsEnable();
  EXPECT_EQ(enabled, 2);
  for (const auto& soldier : own) EXPECT_TRUE(soldier->CheckReady());
}

TEST_F(SoldierManagerTest, AFormationCanBeReadyBeforeItIsSeen) {
  FormationNewData formation;
  for (int type : {1, 1, 2}) {
    PositionNewParam place;
    place.soldierData.RoleId = 7;
    place.soldierData.TypeId = type;
    formation.PositionLod.push_back(place);
  }
  // Group 1 leads to formation 3, whose three places make PreLodSoldier create three models that
  // nobody holds yet.
  ArmConfigManager::Instance()->_formationData[3][0] = {formation};
  ArmConfigManager::Instance()->_formationGroupData[1].formatDataID = {3};
  soldiers->PreLodSoldier(1);
  arrive();
  EXPECT_EQ(models(), 3);
  EXPECT_EQ(used(), 0);
  Ref<Soldier> soldier;
  // Preloading has made this soldier, so he is reused.
  EXPECT_FALSE(soldiers->SpwanSoldier(7, 2, 1, false, soldier, false));
  // No frame is stepped before the check: the model already waits, so LoadRes hands it over within
  // the call.
  soldier->LoadRes(false);
  EXPECT_TRUE(soldier->CheckReady());
  // No soldier of another class was preloaded, so he is new.
  EXPECT_TRUE(soldiers->SpwanSoldier(7, 3, 1, false, soldier, false));
}

TEST_F(SoldierManagerTest, TheFullerTheMapTheFewerEffects) {
  LuaManager::Instance()->LoadString("limit = 48");
  std::vector<int> levels;
  // Nobody is deleted, so the counts add up to 5, 6 and 18 of 48. Below an eighth of the limit the
  // level is 0, at 6, exactly an eighth, it is 1, and at 18 it is 3.
  for (int count : {5, 1, 12}) {
    for (int i = 0; i < count; ++i) spawn();
    arrive();
    levels.push_back(soldiers->GetCurrEffectLOD(7));
  }
  EXPECT_THAT(levels, testing::ElementsAre(0, 1, 3));
  EXPECT_EQ(EffectMngr::Instance()->CurEffectLevel(), 2);
  EXPECT_EQ(EffectMngr::Instance()->CurEffectQuality(), 2);
}

}  // namespace
}  // namespace client
