/*
 * Checks how the game gets from its start to its rules. The first test lets an update fail and
 * then changes to several states by way of Lua, after which the rules have to run whichever state
 * was chosen. The second runs the sample's ContentCheck and Dialogs scripts under a small main.lua
 * and varies what the server answers as its version. The fixture notes the states that are
 * entered, and the tests step the engine until the expected one appears.
 */
#include "client/shell/fsm/fsm_manager.h"
#include "tests/assets/release_test.h"

namespace client {
namespace {

// Entering is static and outlives the test. The listener uses this object, so it has to be removed
// before the object is gone.
struct ContentCheckTest : ReleaseTest {
  ContentCheckTest() {
    Vorn::Fsm::FsmManager::Entering.clear();
    Vorn::Fsm::FsmManager::Entering.add([this](int state) { states.push_back(State(state)); });
  }
  ~ContentCheckTest() override { Vorn::Fsm::FsmManager::Entering.clear(); }

  bool Entered(State state) const { return std::ranges::count(states, state) > 0; }

  std::vector<State> states;
};

}  // namespace

TEST_F(ContentCheckTest, WhoeverPlaysWithoutAFailedUpdateHasRules) {
  Release(1);
  Save("Data/New.txt", "new");
  Release(2);
  // The archive of version 2 can't be downloaded, so the update from 1 to 2 ends in a failure.
  server.fault("2/Default_HD.zip", Fault::Status, 500);
  engine.expectError("HTTP status 500");
  for (State next : {State::Game, State::CheckResUpdate, State::Login}) {
    SCOPED_TRACE(engine::enumName(next));
    Start(1);
    EXPECT_EQ(Update(2), "faildownloadfail");
    LuaManager::Instance()->LoadString("Client.Vorn.Fsm.FsmManager.Instance:ChangeState(" +
                                       std::to_string(static_cast<int>(next)) + ")");
    engine.steps(2);
    EXPECT_TRUE(LuaManager::Instance()->RulesStarted());
    EXPECT_EQ(Global("seen"), "");
    Stop();
  }
}

// The sample's own check, on whatever the address of the version answers.
TEST_F(ContentCheckTest, OnlyAVersionLeadsToTheCheck) {
  for (const char* part : {"ContentCheck", "Dialogs"}) {
    const std::string file = std::string("Game/") + part + ".lua";
    std::filesystem::create_directories(content + "/Works/Resources/Game");
    std::filesystem::copy("content/Works/Resources/" + file, content + "/Works/Resources/" + file);
  }
  // State 1 starts the check, while a change to another state notes the address from which more
  // can be loaded. What is printed is joined without separators.
  Save("main.lua", R"(
    printed = ""
    print = function(text) printed = printed .. text end
    require("Game/ContentCheck")
    require("Game/Dialogs")
    Game = {
      texts = require("language_en"), After = function() end, SetLanguageType = function() end,
      ExitLoginState = function() end, Say = function(_, text) print(text) end,
      ChangeFsmState = function(state)
        if state == 1 then return ContentCheck.Start() end
        address = Client.Vorn.Res.Patch.DLCDownloaderManager.Instance.remoteCDNURL
      end,
    }
    UIManager = {open = {}, Close = function() end, Open = function(panel) print(panel) end}
    QualityConfig = {SetHighLevel = function() end}
    return {Update = ContentCheck.Update, GetLanguage = function(key) return Game.texts[key] end}
  )");
  Release(1);
  const std::string version = releases + "/network/GameVersion.txt";
  // A byte order mark and line breaks around the version do no harm. A page that merely contains a
  // version, as a network's login page may, doesn't count as one.
  for (auto [text, isVersion] : std::initializer_list<std::pair<const char*, bool>>{
           {"1.0.1", true},
           {"\xEF\xBB\xBF\r\n1.0.1\r\n", true},
           {"", false},
           {"<html>Log in to this network: 1.0.2</html>", false}}) {
    SCOPED_TRACE(text);
    UFile::CreateFile(version, text);
    // The states of the round before would otherwise satisfy the wait below at once.
    states.clear();
    Start(1);
    StepUntil([&] { return Entered(State::Game); });
    EXPECT_EQ(Entered(State::CheckResUpdate), isVersion);
    // From this server the game may load more, also when the network comes back later.
    EXPECT_EQ(Global("address"), server.address() + "/Android/1/0");
    Stop();
  }
  // The first number is above that of the running client, so no update helps. The text and the
  // name of the opened panel, Dialog, follow each other directly in printed.
  UFile::CreateFile(version, "2.0.1");
  Start(1);
  StepUntil([] { return !Global("printed").empty(); });
  EXPECT_EQ(Global("printed"), "Version 2.0.1 has to be installedDialog");
}

}  // namespace client
