/*
 * Checks how logic actors, their views and actors without a logic half hold on to what they are
 * told until there is something to apply it to. A castle passes its state, messages and place to
 * its view; the view notes each call in a string, so a test can compare what arrived and in which
 * order. Further tests cover actions and callbacks, also from Lua, the proxy that collects changes
 * to a transform, and actors that load their own model. To use a castle and view again after
 * Disable, start the castle, give it to the view, then start the view.
 */
#include <gtest/gtest.h>

#include "client/assets/res_manager.h"
#include "client/core/actions/delay_action.h"
#include "client/core/lua/lua_state.h"
#include "client/core/threads/loom.h"
#include "client/scene/only_ractor.h"
#include "client/scene/ractor.h"
#include "client/scene/res_actor.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Transform;
using engine::Vec3;

class Castle : public LActor {
 public:
  explicit Castle(int id) : LActor(id) {}
  BOOST_DESCRIBE_CLASS(Castle, (LActor), (), (), ())
};

// A view of a castle that notes what it is asked to show.
class CastleView : public RActor {
 public:
  CastleView(int id, const Ref<LActor>& castle) : RActor(id, castle) {}
  void OnResLoaded() override { notes += "model "; }
  void ProcessStateChange(int state) override { notes += "state" + std::to_string(state) + " "; }
  void OnReceiveMsg(int message, const Args& ps) override {
    notes += "message" + std::to_string(message) + " ";
    // A first argument of true makes the handler destroy the model, as if it were lost in the
    // middle of a message. The size is tested first because other messages come without arguments.
    if (ps.size() > 0 && ps.Get<bool>(0)) engine::destroyNow(Target()->object());
  }
  void WorldTransformPositionChange(Vec3 place) override {
    // Only x is noted, cut to a whole number, which is enough to tell the places in these tests
    // apart.
    notes += "x" + std::to_string(static_cast<int>(place.x)) + " ";
  }
  std::string notes;
  BOOST_DESCRIBE_CLASS(CastleView, (RActor), (), (), ())
};

class ActorTest : public ClientTest {
 protected:
  static Ref<Transform> model() { return engine::createObject("model")->transform(); }

  Ref<Castle> castle = New<Castle>(17);
  // Must be declared after the castle, because members are initialised in order and this one uses
  // it.
  Ref<CastleView> view = New<CastleView>(1, castle);
};

TEST_F(ActorTest, AViewWithoutAModelCatchesUpWhenItComes) {
  // The view was made with 1 but answers with the castle's id.
  EXPECT_EQ(view->ID(), 17);
  EXPECT_EQ(view->ToString(), "CastleView17");
  castle->SetCurPosition({3, 0, 0}, false);
  castle->ChangeState(4);
  castle->ChangeState(5);
  castle->SendMessage(1, {});
  castle->SendMessage(2, {});
  EXPECT_EQ(view->notes, "");
  view->Target(model());
  // Of the two state changes only the last is shown, while both messages are kept for the next
  // Tick. The place set before the model came gives no note.
  EXPECT_EQ(view->notes, "model state5 ");
  view->Tick(0.1f);
  castle->SetCurPosition({4, 0, 0}, false);
  // With a model in place, a new position reaches the view at once, without another Tick.
  EXPECT_EQ(view->notes, "model state5 message1 message2 x4 ");
}

// Message 1 destroys the model, so 2 and 3 stay in the queue and 4 joins behind them. The second
// model then gets them in the order they were sent.
TEST_F(ActorTest, MessagesWaitAgainWhenAHandlerLosesTheModel) {
  castle->SendMessage(1, {true});
  castle->SendMessage(2, {});
  castle->SendMessage(3, {});
  view->Target(model());
  view->Tick(0.1f);
  castle->SendMessage(4, {});
  EXPECT_EQ(view->notes, "model message1 ");
  view->Target(model());
  view->Tick(0.1f);
  EXPECT_EQ(view->notes, "model message1 model message2 message3 message4 ");
}

TEST_F(ActorTest, ADisabledCastleSwitchesItsViewOffAndBothCanStartAgain) {
  Ref<Transform> there = model();
  view->Target(there);
  // Held by the proxy and not yet written to the model when the castle is disabled.
  view->transAgent->position({7, 0, 0});
  castle->Disable();
  EXPECT_FALSE(view->IsEnable());
  EXPECT_FALSE(there->object()->active());
  EXPECT_EQ(there->position().x, 7);  // the view writes its place once more at the end
  view->notes.clear();
  castle->Start();
  view->LogicActor(castle);
  view->Start();
  EXPECT_TRUE(there->object()->active());
  castle->ChangeState(0);
  // The restart and the state change together leave exactly one note, so the view isn't linked
  // twice.
  EXPECT_EQ(view->notes, "state0 ");
}

TEST_F(ActorTest, AReusedViewForgetsTheMessagesOfItsEarlierLife) {
  // No model has come, so this message is still waiting when the view is disabled, and it must not
  // reach the view's next life with another castle.
  castle->SendMessage(1, {});
  view->Disable();
  auto other = New<Castle>(18);
  view->LogicActor(other);
  view->Start();
  other->SendMessage(2, {});
  view->Target(model());
  view->Tick(0.1f);
  EXPECT_EQ(view->notes, "model state0 message2 ");
}

TEST_F(ActorTest, ANewActionEndsTheOneBefore) {
  auto first = New<GameAction::ActionBase>(), second = New<GameAction::ActionBase>();
  int ended = 0;
  castle->PlayAction(first, 0);
  first->CallBack = [&] { ++ended; };
  // Playing the same action again must not count as replacing it, so its callback stays silent.
  castle->PlayAction(first, 2);  // an action that plays already only waits anew
  EXPECT_TRUE(first->isDelayStart);
  EXPECT_EQ(ended, 0);
  castle->PlayAction(second, 0);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(castle->CurAction(), second);
  second->CallBack = [&] { ++ended; };
  // Stopping an action doesn't call its callback, unlike replacing it with another one, so the
  // count stays at 1.
  castle->StopCurAction();
  castle->PlayAction(none, 0);
  EXPECT_EQ(ended, 1);
}

TEST_F(ActorTest, AnActionEndsWithItsCastleAndNotInTheNextOne) {
  auto glide = New<GameAction::DelayAction>();
  int ended = 0;
  glide->Delay = 1;
  glide->CallBack = [&] { ++ended; };
  castle->PlayAction(glide, 0);
  castle->NextFrameDelegate = [&] { ++ended; };
  castle->Disable();
  castle->Enable();
  // Two seconds would be enough to finish the delay of one second and to run the delegate, had
  // either survived Disable.
  castle->Tick(2);
  EXPECT_EQ(ended, 0);
}

TEST_F(ActorTest, RulesThatFailCostOnlyTheirOwnCall) {
  LuaState lua;
  lua.SetGlobal("castle", castle);
  lua.SetGlobal("first", New<GameAction::ActionBase>());
  lua.SetGlobal("second", New<GameAction::ActionBase>());
  // The three errors are announced before the script runs, because each is raised by a Lua
  // callback and must be reported without ending the script.
  engine.expectError("no frame");
  engine.expectError("no end");
  engine.expectError("no night");
  lua.Run(R"(
    frames = 0
    castle.NextFrameDelegate = function() frames = frames + 1; error("no frame") end
    castle:Tick(0.1)
    castle:Tick(0.1)
    castle:PlayAction(first, 0)
    first.CallBack = function() error("no end") end
    castle:PlayAction(second, 0)
    playing = Client.Is(castle.CurAction, Client.GameAction.ActionBase) and castle.CurAction == second
    castle.OnDisableHandler = function() error("no night") end
    castle:Destroy()
  )",
          "rules");
  // Two ticks but one call: the delegate is dropped after its turn, even when it fails.
  EXPECT_EQ(lua.Global<int>("frames"), 1);
  EXPECT_TRUE(lua.Global<bool>("playing"));
  // The castle is destroyed completely although its disable handler raised an error on the way.
  EXPECT_TRUE(castle->IsDestroyed());
  EXPECT_FALSE(castle->CurAction());
}

TEST_F(ActorTest, DestroyedHalvesHearNothingOfEachOther) {
  view->Target(model());
  view->Destroy();
  // Cleared after Destroy, so that only what the castle sends from here on counts.
  view->notes.clear();
  castle->SendMessage(1, {});
  castle->SetCurPosition({1, 0, 0}, false);
  castle->ChangeState(9);
  EXPECT_EQ(view->notes, "");
  castle->Destroy();
  EXPECT_TRUE(castle->IsDestroyed());
}

TEST_F(ActorTest, TheProxyWritesWhatChangedAndWorldValuesWin) {
  auto agent = New<TransAgent>();
  Ref<Transform> place = model();
  place->setPosition({1, 1, 1});
  agent->SyncTRS(place, false);
  // A new proxy has nothing marked as changed, so it leaves the model where it is.
  EXPECT_EQ(place->position(), Vec3(1, 1, 1));
  agent->localPosition({5, 0, 0});
  agent->position({6, 0, 0});
  agent->SyncTRS(place, false);
  // Both a local and a world place were set; the world one is written, and the marks are cleared
  // afterwards.
  EXPECT_EQ(place->position(), Vec3(6, 0, 0));
  EXPECT_FALSE(agent->isChange());
  // Any one of these marks must be enough by itself to report a change.
  for (bool TransAgent::*mark : {&TransAgent::isMove, &TransAgent::isTurn, &TransAgent::isZoom,
                                 &TransAgent::isLocalMove, &TransAgent::isLocalTurn}) {
    (*agent).*mark = true;
    EXPECT_TRUE(agent->isChange());
    (*agent).*mark = false;
  }

  agent->position({10, 0, 0});
  EXPECT_THROW(agent->SyncTRS(none, false), engine::NoObject);
  EXPECT_TRUE(agent->isMove);  // the new place still has to be written
  agent->eulerAngles({0, 90, 0});
  agent->localScale({2, 2, 2});
  // Read from the proxy before anything is written: (1, 0, 0) is scaled to (2, 0, 0), turned about
  // y to (0, 0, -2) and moved by 10 along x.
  EXPECT_LT(engine::distance(agent->TransformPoint({1, 0, 0}), {10, 0, -2}), 1e-5f);
  // A direction of zero length is ignored, so the turn of 90 degrees stays and forward still
  // points right.
  agent->forward({});
  EXPECT_LT(engine::distance(agent->forward(), Vec3::right), 1e-5f);
}

class Tree : public OnlyRActor {
 public:
  BOOST_DESCRIBE_CLASS(Tree, (OnlyRActor), (), (), ())
};

TEST_F(ActorTest, ARenderOnlyActorKeepsWhatItIsToldBeforeItsModelComes) {
  auto tree = New<Tree>();
  tree->Start();
  int loaded = 0;
  tree->SetResLoadedHandler([&] { ++loaded; });
  tree->SetPosition({3, 0, 0}, false);
  tree->SetPosition({9, 0, 0}, true);  // without a parent, the place counts in the world
  Ref<Transform> there = model();
  tree->target(there);
  tree->OnResLoaded();
  tree->Update();
  // The world place 3 wins over the local 9, although that was set later.
  EXPECT_EQ(there->position().x, 3);
  EXPECT_EQ(loaded, 1);
  tree->Disable();
  tree->Update();
  EXPECT_EQ(there->position(), OnlyRActor::inVisiblePos);
  // Holding the target keeps the model alive after Destroy; the step gives a destruction put off
  // to the frame time to happen.
  tree->holdTarget = true;
  tree->Destroy();
  engine.step();
  EXPECT_TRUE(there);
}

TEST_F(ActorTest, AResourceActorStandsAsideWhileDisabled) {
  auto actor = New<ResActor>();
  actor->Start();
  actor->SetCurrLayer(5);
  Ref<engine::SceneObject> copy = engine::createObject("tower");
  actor->OnInstance(copy);
  EXPECT_EQ(copy->layer(), 5);
  copy->transform()->setPosition({1, 2, 3});
  actor->Disable();
  // The second call must not remember the place aside as the actor's own, or Enable would bring
  // the copy back there.
  actor->Disable();
  EXPECT_EQ(copy->transform()->position(), Vec3(-2000, 0, 2000));
  actor->Enable();
  EXPECT_EQ(copy->transform()->position(), Vec3(1, 2, 3));
  copy->transform()->setPosition({4, 5, 6});
  actor->Enable();  // the copy stands in its place before the actor is enabled
  EXPECT_EQ(copy->transform()->position(), Vec3(4, 5, 6));
  actor->Destroy();
  engine.step();
  EXPECT_FALSE(copy);
}

TEST_F(ActorTest, AResourceLoadsAgainAfterAFailureAndStaysAsideWhenItComesTooLate) {
  // Only the tower exists, so loading the ruin fails with the error expected below.
  Write("Works/Resources/models/tower.asset", R"({"class": "Template", "name": "tower"})");
  StartResourceMode();
  Loom::Initialize();
  auto frames = [&] {
    for (int i = 0; i < 5; ++i) engine.step();
  };
  engine::TestEngine::finishAll = true;
  auto actor = New<ResActor>();
  actor->Start();
  engine.expectError("models/ruin");
  actor->LoadRes("models/ruin");
  frames();
  EXPECT_FALSE(actor->isValid());
  actor->LoadRes("models/tower");
  actor->LoadRes("models/ruin");  // only one model loads at a time
  // Disabled while the model is still on its way, so it must be put aside on arrival. Start then
  // brings it to the origin.
  actor->Disable();
  frames();
  ASSERT_TRUE(actor->isValid());
  EXPECT_EQ(actor->resPath(), "models/tower");
  EXPECT_EQ(actor->Root()->position(), Vec3(-2000, 0, 2000));
  actor->Start();
  EXPECT_EQ(actor->Root()->position(), Vec3());
  actor->Destroy();
  frames();
}

}  // namespace
}  // namespace client
