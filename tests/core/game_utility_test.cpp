/*
 * Runs GameUtility inside a started game shell and checks its helpers for scene changes, object
 * trees, battle records, text and brightness. Changes of state and removals of objects need
 * frames, so tests step the engine between a call and its check.
 */
#include "client/core/game_utility/game_utility.h"

#include "client/core/ufile.h"
#include "engine/assets/template.h"
#include "tests/shell/shell_test.h"

namespace client {

using GameUtilityTest = ShellTest;

TEST_F(GameUtilityTest, LeadsFromTheGameBackToTheFirstScene) {
  // The starter in this scene is called "Again", so finding that name later proves that the first
  // scene was loaded anew.
  Write(
      "resources/scenes/Start.asset",
      R"({"class": "SceneFile", "objects": [{"name": "Again", "components": [{"class": "GameStarter"}]}]})");
  Start();
  ChangeState(State::Game);
  engine.steps(3);
  states.clear();
  GameUtility::BackGameToLogin();
  engine.steps(3);
  EXPECT_EQ(states, (std::vector{State::Start, State::Login}));
  EXPECT_EQ(GameStarter::Instance->object()->name(), "Again");

  // The second way back starts from the login and must still pass through both states.
  states.clear();
  GameUtility::FixGameToLogin();
  engine.steps(3);
  EXPECT_EQ(states, (std::vector{State::Start, State::Login}));
}

TEST_F(GameUtilityTest, HidesTreesByLayerAndMakesNodes) {
  engine::Layers::setName(9, "InVisableLayer");
  auto root = engine::createObject("Root");
  auto child = GameUtility::CreatePrimitiveLocalObj("Child", root->transform());
  auto grandchild = engine::createObject("Grandchild", child);
  child->setActive(false);
  root->setLayer(4);
  // The whole tree moves to the hidden layer, the inactive child and what lies below it included.
  GameUtility::SetVisible(root, false);
  for (const auto& hidden : {root, child, grandchild}) EXPECT_EQ(hidden->layer(), 9);
  GameUtility::SetVisible(root, true);
  // Showing does not bring back layer 4, which the root had before, but sets 0.
  EXPECT_EQ(root->layer(), 0);

  root->transform()->setPosition({1, 2, 3});
  auto copy = GameUtility::InstanceNodeObject(child, root->transform(), "");
  // An empty name leaves the copy the one that cloning gave it.
  EXPECT_EQ(copy->object()->name(), "Child(Clone)");
  EXPECT_EQ(copy->position(), (engine::Vec3{1, 2, 3}));
  copy = GameUtility::InstanceNodeObject(New<engine::Template>(), root->transform(), "Loaded");
  EXPECT_EQ(copy->parent(), root->transform());
  EXPECT_EQ(GameUtility::InstanceNodeObject(root->transform(), "Node")->parent(),
            root->transform());
  GameUtility::DestroryAllChild(root->transform());
  // Child, its clone, Loaded and Node are still there, as removal waits for the next step.
  EXPECT_EQ(root->children().size(), 4u);
  engine.step();
  EXPECT_EQ(root->children().size(), 0u);
}

TEST_F(GameUtilityTest, KeepsBattleRecordsInTheirFolder) {
  GameUtility::SaveBattleRecord("a/one", {1, 2});
  GameUtility::SaveBattleRecord("two", {3});
  GameUtility::DeleBattleRecord("two");  // "two" is a file here, no folder
  EXPECT_EQ(GameUtility::ReadBattleRecord("two"), Bytes{3});
  GameUtility::DeleBattleRecord("a");
  EXPECT_EQ(GameUtility::ReadBattleRecord("a/one"), std::nullopt);
  GameUtility::ClearAllBattleRecord();
  EXPECT_EQ(GameUtility::ReadBattleRecord("two"), std::nullopt);

  Write("resources/secret", "x");
  GameUtility::SaveBattleRecord("two", {3});
  engine.expectError("leads out of its folder");
  GameUtility::SaveBattleRecord("../out", {1});
  EXPECT_FALSE(UFile::Exist(engine::device().persistentFolder + "/out"));
  // The path leads back to a record that exists, so it is refused for its way out of the folder
  // and not for a missing file.
  EXPECT_EQ(GameUtility::ReadBattleRecord("../BattleRecord/two"), std::nullopt);
  EXPECT_EQ(GameUtility::ReadGuideBattleRecord("../../resources/secret"), std::nullopt);
  GameUtility::DeleBattleRecord(".");  // the folder itself is no record
  EXPECT_EQ(GameUtility::ReadBattleRecord("two"), Bytes{3});
}

TEST_F(GameUtilityTest, CountsTextsIn16BitUnits) {
  // The second character lies beyond the 16-bit range and takes two units: 1 + 2 + 1 = 4.
  EXPECT_EQ(GameUtility::GetStringLength("城𠀀a"), 4);
  EXPECT_EQ(GameUtility::GetSubString("城池a", 1, 2), "池a");
  // Start 2 and length 2 need four units of three; this throws instead of giving a shorter text.
  EXPECT_THROW(GameUtility::GetSubString("abc", 2, 2), std::out_of_range);
  for (auto [text, is] : std::initializer_list<std::pair<const char*, bool>>{
           {"", false}, {"城7b", true}, {"a b", false}, {"a!", false}}) {
    EXPECT_EQ(GameUtility::IsLetterOrDigit(text), is) << text;
  }
}

TEST_F(GameUtilityTest, ReadsTheBrightnessOfTheWindowOrTheSystem) {
  EXPECT_EQ(GameUtility::GetScreenBrightness(), 0.5f);
  engine::device().systemBrightness = 255;
  // The system's value is divided by 256, not 255: 255 / 256 = 0.99609375.
  EXPECT_EQ(GameUtility::GetScreenBrightness(), 0.99609375f);
  GameUtility::SetScreenBrightness(0.25f);
  // Once the window has a brightness of its own, it goes before the system's.
  EXPECT_EQ(GameUtility::GetScreenBrightness(), 0.25f);
}

}  // namespace client
