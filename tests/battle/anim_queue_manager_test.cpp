/*
 * Checks how the queue hands out the commands of models over several ticks, and what becomes of a
 * waiting command when its model gets another one or goes away. The first three tests call Tick by
 * hand and read the order from heard, which both the notes and the Model write to. The last two go
 * through soldiers and frames, and watch used() fall as fades end or are cut short.
 */
#include "client/battle/soldiers/anim/anim_queue_manager.h"

#include "tests/battle/soldier_test.h"

namespace client {
namespace {

using testing::ElementsAre;

// Models are numbers here, and commands note themselves.
class AnimQueueManagerTest : public SoldierTest {
 protected:
  // Hit leaves a trace in the fixture's list, which is held by reference. Death calls back at
  // once, so a death that is run with the callback never fails the test.
  struct Model : Object, Vorn::Anim::IPlayHit, Vorn::Anim::IPlayDeath {
    Model(std::vector<std::string>& heard, int uid) : heard(heard), uid(uid) {}
    void Hit() override { heard.push_back("hit " + std::to_string(uid)); }
    void Death(const Delegate<void()>& callback) override { callback(); }
    std::vector<std::string>& heard;
    int uid;
  };

  void note(int uid) {
    queue->AddDeferAction(uid, [this, uid] { heard.push_back(std::to_string(uid)); });
  }
  Ref<Model> model(int uid) { return New<Model>(heard, uid); }
  Delegate<void()> never = [] { ADD_FAILURE() << "the command was dropped"; };

  std::vector<std::string> heard;
};

TEST_F(AnimQueueManagerTest, OnlySomeCommandsRunInAFrameInTheirOrder) {
  for (int uid = 0; uid < 100; ++uid) note(uid);
  queue->Tick(0);
  // A tick runs 60 of the 100 notes, the next one the other 40.
  EXPECT_EQ(heard.size(), 60u);
  queue->Tick(0);
  ASSERT_EQ(heard.size(), 100u);
  for (int uid = 0; uid < 100; ++uid) EXPECT_EQ(heard[uid], std::to_string(uid));
}

TEST_F(AnimQueueManagerTest, AModelsNextCommandTakesThePlaceOfTheWaitingOne) {
  for (int uid : {1, 2, 3, 4}) note(uid);
  // The death takes the place of note 2, and the hit that of the death, still ahead of 3. Model 9
  // has nothing waiting, and a hit without a model leaves no trace.
  queue->AddPlayDeath(2, model(2), never);
  queue->AddPlayHit(2, model(2));
  queue->Release(4);  // stops the last model
  queue->Release(1);  // stops the first model
  queue->Release(9);
  note(5);
  queue->AddPlayHit(6, none);
  queue->Tick(0);
  EXPECT_THAT(heard, ElementsAre("hit 2", "3", "5"));
}

TEST_F(AnimQueueManagerTest, ACommandMayBringTheNextOneOfItsModelOrFail) {
  engine.expectError("too tired");
  // The new hit is queued while its own model's command runs, and must come after 3.
  queue->AddDeferAction(1, [this] {
    heard.push_back("first");
    queue->AddPlayHit(1, model(1));
  });
  // The error must not keep 3 from its turn.
  queue->AddDeferAction(2, [] { throw engine::Error("too tired"); });
  note(3);
  queue->Tick(0);
  queue->Tick(0);
  EXPECT_THAT(heard, ElementsAre("first", "3", "hit 1"));
}

TEST_F(AnimQueueManagerTest, AModelFadesAwayAndComesBack) {
  Ref<Soldier> soldier = ready();
  Ref<engine::Transform> body = soldier->target();
  auto role = body->object()->inChildren<BakeRoleController>();
  soldier->PlayDeathFadeOut(0.5f);
  // The soldier is given up at once, but counts as used until the fade ends.
  EXPECT_FALSE(soldier->IsInUse);
  frames(1);
  EXPECT_EQ(role->GetCurrAnimType(), AnimType::Death);
  EXPECT_EQ(used(), 1);
  frames(12);
  EXPECT_EQ(used(), 0);
  EXPECT_EQ(body->object()->layer(), GameDefine::INT_INVISIBLE_LAYER());

  soldier = ready();
  EXPECT_EQ(soldier->target(), body);
  EXPECT_EQ(body->object()->layer(), soldier->_currLayer);
  for (int uid = -99; uid < 0; ++uid) note(uid);
  soldier->DeleteSoldierFadeOut(0.1f);
  // The fade waits behind 99 notes. At 30 a frame three frames run 90 of them, and the fourth runs
  // the last 9 and the fade.
  queue->maxExcuteCountPerFrame = 30;
  frames(3);
  EXPECT_EQ(used(), 1);
  frames(1);  // by its turn the command is too late for a fade
  EXPECT_EQ(used(), 0);
}

TEST_F(AnimQueueManagerTest, NoModelIsLostWhenItsFadeCantEnd) {
  std::vector<Ref<Soldier>> all;
  for (int i = 0; i < 4; ++i) all.push_back(spawn());
  arrive();
  std::vector<Ref<BakeRoleController>> roles;
  for (const auto& soldier : all) {
    roles.push_back(soldier->target()->object()->inChildren<BakeRoleController>());
    // A fade of 60 seconds can't end here by itself, so each fall of used() comes from the step
    // before it.
    soldier->DeleteSoldierFadeOut(60);
  }
  queue->Release(roles[0]->id());
  EXPECT_EQ(used(), 3);
  queue->AddPlayHit(roles[1]->id(), model(1));
  EXPECT_EQ(used(), 2);
  frames(1);
  engine::destroyNow(roles[2]->transform()->parent()->object());
  frames(1);
  EXPECT_EQ(used(), 1);
  queue->Destroy();
  EXPECT_EQ(used(), 0);
}

}  // namespace
}  // namespace client
