/*
 * Checks how a soldier's or a plain role's state reaches its model. Models load later than their
 * owners are made, so animations, places and scales set early have to be kept and applied when
 * arrive() brings the model. Deleted soldiers and their models are used again, so nothing of the
 * former life may remain. The tests spawn a soldier, give it orders before or after the model
 * comes, and read the result from its holder or its current animation.
 */
#include "client/battle/soldiers/tracks/track_manager.h"
#include "tests/battle/soldier_test.h"

namespace client {
namespace {

using engine::Vec3;

class SoldierActorTest : public SoldierTest {};

TEST_F(SoldierActorTest, WhatIsAskedBeforeTheModelComesIsPlayedThen) {
  const std::vector<std::pair<AnimType, AnimType>> cases = {
      {AnimType::None, AnimType::Idle},
      {AnimType::Run, AnimType::Run},
      // Odd, but the models name their clips so.
      {AnimType::FollowAttack, AnimType::FollowAttackUp},
      {AnimType::RunStart, AnimType::RunEnd},
      {AnimType::AttackUp, AnimType::AttackUp},
      {AnimType::Hit, AnimType::Hit},
      {AnimType::IdleC, AnimType::IdleC},
      {AnimType::Alert, AnimType::Idle},
      {AnimType::Walk, AnimType::Walk},
  };
  for (auto [asked, played] : cases) {
    Ref<Soldier> soldier = spawn(SoldierType::Fly);
    // Asked while there is no model yet, so the request has to be remembered. None and Alert both
    // end as Idle.
    soldier->PlayAnim(asked);
    arrive();
    EXPECT_EQ(soldier->GetCurrRoleAnim(), played) << static_cast<int>(asked);
  }
}

TEST_F(SoldierActorTest, TheModelStandsWhereItsSoldierDoes) {
  Ref<Soldier> soldier = spawn();
  soldier->UpdatePositionHeight(0.5f);
  soldier->SetOffectPos({1, 9, 2});
  soldier->SetRootPos({10, 0, 10});
  soldier->InitDir(Vec3::right);
  soldier->initScale = 2;
  soldier->SetNormalScaleNoInit({1.5f, 1.5f, 1.5f});
  arrive();
  Ref<engine::Transform> holder = soldier->target();
  // The root 10, 0, 10 and the offset 1, 9, 2 add up on the ground to 11 and 12. The height comes
  // from UpdatePositionHeight, so the offset's 9 has no effect. The scale is 2 x 1.5 = 3.
  EXPECT_EQ(holder->position(), Vec3(11, 0.5f, 12));
  EXPECT_EQ(holder->forward(), Vec3::right);
  EXPECT_EQ(holder->localScale(), Vec3(3, 3, 3));
  EXPECT_EQ(holder->child(0)->forward(), -Vec3::right);  // the models are built to look backwards
  soldier->SetRootPos({20, 0, 10});
  soldier->UpdateMoveDir(Vec3::forward);
  // Once the model is there, a new place and direction reach the holder through Update().
  soldier->Update();
  EXPECT_EQ(holder->position(), Vec3(21, 0.5f, 12));
  EXPECT_EQ(holder->forward(), Vec3::forward);
}

TEST_F(SoldierActorTest, AHiddenSoldiersModelIsSeenOnTheNextOne) {
  Ref<Soldier> soldier = ready();
  // The model is given back while it is switched off, so it has to be switched on again for its
  // next soldier.
  soldier->SetVisible(false);
  soldier->DeleteSoldier();
  EXPECT_TRUE(ready()->target()->object()->active());
}

TEST_F(SoldierActorTest, ASoldierKeepsNothingOfItsLastArmy) {
  Ref<Soldier> soldier = ready();
  soldier->UpdatePositionHeight(3);
  soldier->SetOffectPos({1, 0, 2});
  soldier->InitDir(Vec3::right);
  soldier->SetNormalScaleNoInit({2, 2, 2});
  soldier->DeleteSoldier();
  Ref<engine::Transform> holder = ready()->target();
  EXPECT_EQ(holder->position(), Vec3());
  EXPECT_EQ(holder->forward(), Vec3::forward);
  EXPECT_EQ(holder->localScale(), Vec3::one);
}

TEST_F(SoldierActorTest, ASoldierThatGoesAtItsSecondDeathLeavesALivingModel) {
  Ref<Soldier> soldier = ready();
  soldier->PlayDeath([&] { soldier->DeleteSoldier(); });
  frames(1);
  soldier->PlayTraining();
  // Ending the first death runs its callback, which deletes the soldier in the middle of this
  // call. The second death must not then play on a model that has already been given back, or the
  // next soldier would get a dying one.
  soldier->PlayDeath([] {});  // a second death ends the first one
  frames(1);
  EXPECT_EQ(used(), 0);
  EXPECT_EQ(ready()->GetCurrRoleAnim(), AnimType::Idle);
}

TEST_F(SoldierActorTest, AMarchingSoldierLeavesFootprintsByItsSpeed) {
  LuaManager::Instance()->LoadString(R"(
    prints = 0
    Client.Replace(Client.TrackManager, "SpwanTrack", function() prints = prints + 1 end)
  )");
  Ref<Soldier> soldier = ready();
  auto march = [&](int steps) {
    for (int i = 0; i < steps; ++i) soldier->UpdateTrack(0.25f);
    return Global<int>("prints");
  };
  // The first print comes at once, then one for each four steps of 0.25. At double speed four
  // steps leave two, so the count goes from 2 to 4.
  EXPECT_EQ(march(1), 1);
  EXPECT_EQ(march(4), 2);
  soldier->SetSoldierStage(GameDefine::ArmRState::WALK);
  soldier->SetMoveSpeed(3);  // the soldier walks twice as fast
  EXPECT_EQ(march(4), 4);
  soldier->CurTrackType = TrackType::None;
  EXPECT_EQ(march(40), 4);
}

TEST_F(SoldierActorTest, APlainRoleLoadsItsOwnModel) {
  auto role = New<RoleActor>();
  role->ID(7);
  role->Start();
  int heard = 0;
  role->SetResLoadedHandler([&](const Ref<engine::Transform>&) { ++heard; });
  // The animation is asked for and the scale is set before loading starts. Both have to reach the
  // model once it arrives.
  role->PlayTraining();
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.BakeRoleController, "SetSoldierScale", function(_, scale) effects = scale end)
  )");
  role->SetLocalScale({2, 2, 2});
  role->LoadRes(false);
  // A second request while the first is under way must not load the model twice, so the handler is
  // heard once.
  role->LoadRes(false);
  arrive();
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(Global<int>("effects"), 2);
  EXPECT_EQ(role->GetCurrRoleAnim(), AnimType::training);
  role->PlayAnim(AnimType::Death);  // a role that belongs to no soldier
  role->Disable();
  EXPECT_EQ(role->GetCurrRoleAnim(), AnimType::None);
  role->Destroy();
  engine::finishDestroying();
  EXPECT_FALSE(engine::findObject("Role"));

  // Neither id yields a model, and an error that names the id is expected. Such a role must still
  // be destroyed without trouble.
  for (int bad : {8, 9}) {
    engine.expectError(std::to_string(bad));
    auto missing = New<RoleActor>();
    missing->ID(bad);
    missing->Start();
    missing->LoadRes(false);
    arrive();
    missing->Destroy();
  }
}

TEST_F(SoldierActorTest, ARoleShowsItsModelThoughTheEffectsOfTheWorldHaveEnded) {
  auto role = New<RoleActor>();
  role->ID(7);
  role->Start();
  role->PlayTraining();
  role->LoadRes(false);
  // The effects end between the request and the model's arrival, so the code that receives the
  // model can't count on their manager.
  Game::Instance()->UnRegisterModule(EffectMngr::Instance());
  arrive();
  EXPECT_EQ(role->GetCurrRoleAnim(), AnimType::training);
  role->Destroy();
}

}  // namespace
}  // namespace client
