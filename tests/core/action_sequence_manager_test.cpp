#include "client/core/actions/action_sequence_manager.h"

#include "client/shell/game.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using enum ActionSeqEnum;

struct ActionSequenceTest : ShellTest {
  ~ActionSequenceTest() override {
    Game::Instance()->Destroy();
  }  // the end runs what is left, which still writes here

  // Starts the client and its rules with this quality configuration, then the manager.
  void Start(const std::string& quality) {
    ShellTest::Start();
    engine.steps(3);
    LuaManager::Instance()->LoadString("QualityConfig = " + quality);
    manager->Start();
  }
  void Append(ActionSeqEnum kind, int caller, const std::string& word) {
    manager->AppendAction(kind, caller, [this, word] { text += word + " "; });
  }
  std::string Tick() {
    text.clear();
    manager->Tick(0.1f);
    return text;
  }
  Ref<ActionSequenceManager> manager = New<ActionSequenceManager>();
  std::string text;
};

TEST_F(ActionSequenceTest, RunsTheOldestOfEachCallerUpToTheCountOfTheirKind) {
  Start("nil");
  for (const char* word : {"a", "b", "c"}) Append(GFXPlayer, 1, word);
  for (int caller = 2; caller < 6; ++caller) Append(GFXPlayer, caller, "other");
  Append(RCastle, 1, "castle");
  EXPECT_EQ(Tick(), "a b other other other other castle ");
  EXPECT_EQ(Tick(), "c ");

  Append(GFXPlayer, 1, "old");
  Append(GFXPlayer, 1, "older");
  Append(GFXPlayer, 2, "other");
  manager->RemoveAction(GFXPlayer, 1);
  manager->RemoveAction(GFXPlayer, 3);
  Append(GFXPlayer, 1, "new");
  EXPECT_EQ(Tick(), "new other ");
}

TEST_F(ActionSequenceTest, ACallbackMayRemoveTheNextOne) {
  Start("nil");
  manager->AppendAction(GFXPlayer, 1, [this] { manager->RemoveAction(GFXPlayer, 2); });
  Append(GFXPlayer, 2, "removed");
  EXPECT_EQ(Tick(), "");
}

TEST_F(ActionSequenceTest, TheRulesSayHowManyRun) {
  Start(
      "{ GetActionMaxCount = function(kind) return kind - 1 end } "
      "function print(line) told = line end");
  for (int i = 0; i < 4; ++i) {
    Append(GFXPlayer, 1, "effect");
    Append(HUDComponent, 1, "hud");
    Append(RCastle, 1, "castle");
  }
  EXPECT_EQ(Tick(), "hud castle castle ");
  EXPECT_EQ(Global("told"), "With a GetActionMaxCount of 0 nothing of its kind runs");
}

TEST_F(ActionSequenceTest, AKindWhoseCountTheRulesDontTellHasTheUsualOne) {
  Start("nil");
  engine.expectError("no count");
  for (const char* quality :
       {"{ GetActionMaxCount = function(kind) return kind == 2 and error('no count') or 1 end }",
        "{ GetActionMaxCount = function(kind) return kind == 3 and 1 or nil end }",
        "{ GetActionMaxCount = function() end }", "{}"}) {
    manager = New<ActionSequenceManager>();
    LuaManager::Instance()->LoadString(std::string("QualityConfig = ") + quality);
    manager->Start();
    for (int i = 0; i < 4; ++i) Append(HUDComponent, 1, "hud");
    EXPECT_EQ(Tick(), "hud hud ") << quality;
  }
}

TEST_F(ActionSequenceTest, AFailingCallbackIsOverAndOneAddedMeanwhileWaits) {
  Start("nil");
  engine.expectError("broken");
  manager->AppendAction(GFXPlayer, 1, [this] {
    Append(GFXPlayer, 1, "later");
    throw std::runtime_error("broken");
  });
  EXPECT_EQ(Tick(), "");
  EXPECT_EQ(Tick(), "later ");
}

}  // namespace
}  // namespace client
