/*
 * Starts the client as its own process and judges it by its exit code, its printed text and the
 * files it leaves. A typical test changes the fixture's copy of the content, hands over a Lua
 * script that steers the game from inside, and searches the output for the lines that prove the
 * behaviour. Where order matters, a position moves through the text, so a line counts only if it
 * comes after the one before. Tests about connections and updates run a server in the test
 * process, and the updates also pack releases there, while the client knows only the address or
 * the folder it is given.
 */
#include "tests/host/client_program.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <sstream>

#include "client/core/lua/directory.h"
#include "client/core/settings.h"
#include "engine/graphics/picture.h"
#include "tests/peers/content_server.h"
#include "tests/peers/game_server.h"
#include "tools/packer/release.h"

TEST_F(ClientProgram, StartsTheSampleRulesAndEndsInTheGame) {
  // The printed state must turn up between the start of the rules and the change to the game,
  // which shows when the script runs.
  Write("more.lua",
        "print('script in state ' .. Client.Vorn.Fsm.FsmManager.Instance.RunStateType)");
  Outcome run = Run("--frames 6 --step 0.1 --script " + (content / "more.lua").string());
  EXPECT_EQ(run.code, 0) << run.text;
  size_t at = 0;
  for (const char* line : {"State Start", "State Login", "Rules started", "script in state",
                           "State Game", "Rules ended", "6 frames, median"}) {
    // Searching on from the last hit checks the order as well as the presence.
    size_t found = run.text.find(line, at);
    EXPECT_NE(found, std::string::npos) << line << " is missing in\n" << run.text;
    // A missing line leaves the position where it was, so the lines after it are still checked and
    // one run reports all that is absent.
    if (found != std::string::npos) at = found;
  }
}

TEST_F(ClientProgram, BeginsWithTheLogoAndShowsTheVideoAtTheFirstLogin) {
  // This also deletes the prefs.json in which the fixture noted the video as seen, so the client
  // starts like one on a new device.
  fs::remove_all(content / "saved");
  Write("more.lua", "print('script runs')");
  std::string script = " --script " + (content / "more.lua").string();
  Outcome run = Run("--frames 60 --step 0.1" + script);
  EXPECT_EQ(run.code, 0) << run.text;
  size_t at = 0;
  // "State Login" stands here twice on purpose: the second search begins at "Video ends", so the
  // login before the video can't satisfy it.
  for (const char* line :
       {"State Start", "State Login", "State CGVideo", "Logo ends", "Video plays: video01.mp4",
        "Video ends", "State Login", "script runs", "State Game"}) {
    at = run.text.find(line, at);
    ASSERT_NE(at, std::string::npos) << line << " is missing in\n" << run.text;
  }
  // This run uses the same content folder and finds what the first one saved there. The bare word
  // "Video" also matches "State CGVideo", so neither the state nor the playing may occur again.
  EXPECT_EQ(Run("--frames 20 --step 0.1").text.find("Video"), std::string::npos);
}

TEST_F(ClientProgram, TalksToItsOwnGameServerUnlessOffline) {
  // The original handler runs first and the game quits afterwards, so the run ends as soon as one
  // message has been handled. The 30 seconds are only the limit for a server that stays silent.
  Write("more.lua", R"(
    local handle = NetSystem.HandleMsg
    function NetSystem.HandleMsg(...)
      handle(...)
      Client.SDKManager.Instance:QuitGame()
    end)");
  std::string script = " --script " + (content / "more.lua").string();
  Outcome run = Run("--seconds 30" + script);
  EXPECT_EQ(run.code, 0) << run.text;
  EXPECT_NE(run.text.find("The server sends Archers to 10, 5"), std::string::npos) << run.text;

  // A given frame length without a named server must keep the client from connecting just as
  // --offline does.
  for (const char* offline : {"--offline --frames 5", "--step 0.1 --frames 5"}) {
    EXPECT_EQ(Run(offline).text.find("Connection"), std::string::npos) << offline;
  }
  // The same file is written anew, so the script option from above still fits. This time the
  // wrapper quits on state 3, after the original function has had its chance to report.
  Write("more.lua", R"(
    local notice = NetSystem.OnNoticeNetState
    function NetSystem.OnNoticeNetState(state)
      notice(state)
      if state == 3 then Client.SDKManager.Instance:QuitGame() end
    end)");
  // Normally nothing listens on port 1 of the own machine, so the connection is refused at once
  // instead of running into a long wait.
  Outcome closed = Run("--server 127.0.0.1:1 --seconds 30" + script);
  EXPECT_NE(closed.text.find("Connection: none"), std::string::npos) << closed.text;
}

// The server needs real time, while frames of a given length pass at once.
TEST_F(ClientProgram, TalksToAServerInFramesOfAGivenLength) {
  GameServer server("sample-server-seed-of-32-letters");
  server.behave({.delay = 200});
  Write("more.lua", "NetSystem.HandleMsg = function() Client.SDKManager.Instance:QuitGame() end");
  // At 0.1 seconds a frame, a million seconds are ten million frames. That many are needed because
  // they don't wait for the clock, and the delayed answer must still arrive before they run out.
  // The script quits on the first message.
  Outcome run =
      Run("--step 0.1 --seconds 1000000 --server 127.0.0.1:" + std::to_string(server.port()) +
          " --script " + (content / "more.lua").string());
  EXPECT_EQ(run.code, 0) << run.text;
  EXPECT_EQ(run.text.find("Connection: none"), std::string::npos) << run.text;
}

// The sample's rules, with a server that is only played.
TEST_F(ClientProgram, FindsBackToALostOrSilentServer) {
  // No real connection is used: the replaced methods only print, set isReady, or hand the sent
  // message straight back as its answer. Begin sets the conditions of each phase and restarts the
  // clock, so a printed time counts from the start of its phase and not from the start of the
  // game.
  Write("more.lua", R"(
    local isReady, answers, began, isFull = false, true, 0, false
    local function Tell(what) print(string.format("%s after %.0f", what, Client.engine.Time.now() - began)) end
    Client.Replace(Client.NetManager, "get_IsReady", function() return isReady end)
    Client.Replace(Client.NetManager, "ConnectServer", function()
      Tell("attempt")
      isReady = isFull   -- it takes the player, and turns him away at once
      Game.After(0.2, function() isReady = false end)
    end)
    Client.Replace(Client.NetManager, "DisconnectServer", function() Tell("given up") end)
    Client.Replace(Client.NetManager, "SendBytesMsg", function(_, number, body)
      if answers then NetSystem.HandleMsg(number, body) end
    end)
    local function Begin(ready, answering)
      isReady, answers, began = ready, answering, Client.engine.Time.now()
    end
    Client.TaskManager.CreateTask(function()
      while not World.ready do Game.Frames(1) end
      Begin(true, true)
      NetSystem.host, NetSystem.port = "game.example.org", "4711"
      Game.Seconds(60)
      print("it answers")
      Begin(true, false)
      Game.Seconds(22)
      print("it is lost")
      Begin(false, false)
      Game.Seconds(17)
      print("it is full")
      isFull = true
      Begin(false, true)
      Game.Seconds(20)
      Client.SDKManager.Instance:QuitGame()
    end))");
  Outcome run =
      Run("--offline --step 0.05 --seconds 200 --script " + (content / "more.lua").string());
  // Between these two lines lie 60 seconds in which each message is answered. A client that gave
  // up here would mistake a quiet line for a dead one.
  size_t at = run.text.find("The world is ready");
  EXPECT_EQ(run.text.substr(at, run.text.find("it answers") - at).find("given up"),
            std::string::npos);
  // The attempts come after 0, 1, 3, 7 and 15 seconds, so the pauses double: 1, 2, 4, 8. The phase
  // lasts 17 seconds, enough for the fifth attempt. "given up after 2" is only the beginning of a
  // number and also fits 20 to 22. The last entry repeats an earlier one: a server that takes the
  // player and drops him 0.2 seconds later must count as out of reach, too.
  for (const char* line :
       {"it answers", "given up after 2", "it is lost", "attempt after 0", "attempt after 1",
        "attempt after 3", "attempt after 7", "attempt after 15",
        "The game server can't be reached", "it is full", "The game server can't be reached"}) {
    at = run.text.find(line, at);
    ASSERT_NE(at, std::string::npos) << line << " is missing in\n" << run.text;
  }
}

// The sample's rules: a market that was still on its way, and a line of houses that was dropped where it can't stand.
TEST_F(ClientProgram, ForgetsWhatThePlayerHasTurnedAwayFrom) {
  // World.Close comes right after the tap, while the market is still being opened, and the second
  // that follows gives it time to appear wrongly. In the other half the houses get the numbers 10
  // * 55 + 20 = 570 and 572. The line is selected from the first house, so the second one's
  // multiSelected tells whether the line still exists after the drag.
  Write("more.lua", R"(
    local Frames, Vec3, Vec2i = Game.Frames, Client.engine.Vec3, Client.engine.Vec2i
    local function House(layout, uid, column)
      layout:SpawnBuilding(uid, 1, 2, Vec2i(2, 2), 10 * 55 + column, 10, false, true, false)
      return layout:GetBuildingData()[uid]
    end
    Client.TaskManager.CreateTask(function()
      while not World.ready do Frames(1) end
      Game.Seconds(1)
      Game.Tap(Game.PlaceOf(UIManager.Root("Main").UiManifestDic[3].component))
      World.Close()
      Game.Seconds(1)
      print("The market is " .. (UIManager.Root("Shop") and "open" or "closed"))

      World.Open()
      while not World.ready do Frames(1) end
      local layout = City.Found(Vec3(480, 0, 480))
      local first, second = House(layout, 2, 20), House(layout, 3, 22)
      layout:SelectBuildingsLine(first)
      print("The line has both: " .. tostring(second.multiSelected))
      World.events[Client.LuaEventKey.DragCityBuilding](1001, 2)
      Frames(5)
      print("It still has both: " .. tostring(second.multiSelected))
      Client.SDKManager.Instance:QuitGame()
    end))");
  Outcome run =
      Run("--offline --step 0.05 --seconds 60 --script " + (content / "more.lua").string());
  for (const char* line :
       {"The market is closed", "The line has both: true", "It still has both: false"}) {
    EXPECT_NE(run.text.find(line), std::string::npos) << line << " is missing in\n" << run.text;
  }
}

TEST_F(ClientProgram, StartsReleasedContentInFramesOfAGivenLength) {
  // The packer runs in the test process, which has loaded no settings of this copy yet. The client
  // started below is another process and gets nothing from this call.
  client::Settings::Load(content / "settings.json");
  packer::Release(content, content / "releases", "1.0.1").write();
  // Client is called directly because Run would put the unpacked copy in --content instead of the
  // release.
  Outcome run = Client("--frames 30 --step 0.1 --content " +
                       (content / "releases/application/1.0.1").string());
  EXPECT_NE(run.text.find("Rules started"), std::string::npos) << run.text;
}

TEST_F(ClientProgram, BringsTheSampleToItsNextRelease) {
  const fs::path releases = content / "releases";
  ContentServer server((releases / "network").string());
  // The address must be in the content before the first release is packed, because the client is
  // started from that release and has to learn from it where updates are.
  Write("package/gameconfig.txt", R"({"CDNUrl": ")" + server.address() + "\"}");
  client::Settings::Load(content / "settings.json");
  packer::Release(content, releases, "1.0.1").write();
  // This is appended after 1.0.1 has been written, so only 1.0.2 contains it. The new rules also
  // end the game, which spares the test the full 60 seconds.
  std::ofstream(content / "Works/Resources/Game/Dialogs.lua", std::ios::app)
      << "print('New rules')\n"
         "Game.After(1, function() Client.SDKManager.Instance:QuitGame() end)\n";
  packer::Release(content, releases, "1.0.2").write();

  Outcome run = Client("--seconds 60 --content " + (releases / "application/1.0.1").string());
  EXPECT_EQ(run.code, 0) << run.text;
  // If the unpacking never showed, this is npos, and a search from npos finds nothing. So the next
  // check fails for a missing screen as well as for missing rules.
  size_t screen = run.text.find("100% Unpacking");
  EXPECT_NE(run.text.find("New rules", screen), std::string::npos) << run.text;
}

TEST(ShownUpdate, EndsWithTheNewGreetingOrTellsThatNoneHasCome) {
  Outcome run = Client("--step 0.05", "./run --update");
  EXPECT_EQ(run.code, 0) << run.text;
  EXPECT_THAT(run.text, testing::HasSubstr("This is version 1.0.2"));

  run = Client("--step 0.05", "no_proxy= http_proxy=http://127.0.0.1:1 ./run --update");
  EXPECT_EQ(run.code, 1) << run.text;
  EXPECT_THAT(run.text, testing::HasSubstr("The update hasn't come"));
}

// The line is away every few seconds, and the player or his phone ends the game at any moment. Still nobody has to do
// anything, and nothing that has arrived comes twice.
TEST_F(ClientProgram, ALargeUpdateComesByItselfOverALineThatBlinks) {
  using Fault = ContentServer::Fault;
  constexpr int mega = 1 << 20;
  const fs::path releases = content / "releases";
  ContentServer server((releases / "network").string());
  Write("package/gameconfig.txt", R"({"CDNUrl": ")" + server.address() + "\"}");
  client::Settings::Load(content / "settings.json");
  packer::Release(content, releases, "1.0.1").write();
  // The fixed seed gives the same bytes in each run, so a failure can be repeated.
  std::mt19937 random(1);
  std::string large(32 * mega, ' ');
  // Random bytes can hardly be compressed. A file of 32 MiB of spaces would shrink to almost
  // nothing in the package, and the download would be over before the faults and kills could hit
  // it.
  for (char& letter : large) letter = static_cast<char>(random());
  Write("Works/Resources/Large.txt", large);
  std::ofstream(content / "Works/Resources/Game/Dialogs.lua", std::ios::app)
      << "Game.After(1, function() print('New rules') Client.SDKManager.Instance:QuitGame() end)\n";
  packer::Release(content, releases, "1.0.2").write();

  for (int i = 0; i < 6; ++i) {
    server.fault("Default_HD.zip", Fault::Cut, 5 * mega, 1);
    server.fault("Default_HD.zip", Fault::Cut, 0, 1);  // a second passes until the next try
    server.fault("Default_HD.zip", Fault::Page, 0, i % 2);
  }
  const std::string options =
      " --seconds 180 --content " + (releases / "application/1.0.1").string();
  // All starts share one release folder, so each must carry on from what the last one left. KILL
  // can't be caught: the client has no chance to tidy up or save at the end, and whatever it wants
  // to keep must be on the disk already.
  for (const char* seconds : {"0.7", "2.1", "1.4", "3.3"}) {
    std::string killed = std::string("timeout -s KILL ") + seconds + " " + CLIENT_PROGRAM + options;
    // Being killed is the expected end, so the status isn't judged. A result of -1 means that no
    // process could be started at all.
    EXPECT_NE(std::system((killed + " >/dev/null 2>&1").c_str()), -1);
  }
  Outcome run = Client(options);
  EXPECT_EQ(run.code, 0) << run.text;
  EXPECT_NE(run.text.find("New rules"), std::string::npos) << run.text;
  EXPECT_EQ(run.text.find("Trying again"), std::string::npos) << run.text;
  int64_t latest = 0;
  // Requests without a range are passed over. From "Default_HD.zip bytes=5242880-" the number
  // after the equals sign is read up to the dash, giving 5242880. The starts may stay equal, when
  // a try brought nothing, but must never fall back, over all five runs of the client.
  for (const std::string& request : server.requests()) {
    size_t range = request.find("Default_HD.zip bytes=");
    if (range == std::string::npos) continue;
    int64_t from = std::atoll(request.c_str() + request.find('=', range) + 1);
    EXPECT_GE(from, latest) << "what had come is asked for again";
    latest = from;
  }
  EXPECT_GE(latest, 10 * mega);  // a try that ended at once may have met two of the cuts in vain
}

TEST_F(ClientProgram, PlaysOnAfterAReturnToTheLogin) {
  // 80 frames of 0.1 make 8 seconds, and the way back begins 3 seconds after the script, which
  // leaves at most 5 for the second login and world.
  for (const char* way : {"BackGameToLogin", "FixGameToLogin"}) {
    Write("more.lua",
          std::string("Game.After(3, function() Client.GameUtility.") + way + "() end)");
    Outcome run = Run("--frames 80 --step 0.1 --script " + (content / "more.lua").string());
    EXPECT_EQ(run.code, 0) << run.text;
    size_t first = run.text.find("The world is ready");
    // If even the first line is missing, npos + 1 wraps to 0 and the search covers the whole text
    // again, in vain, so the check still fails.
    EXPECT_NE(run.text.find("The world is ready", first + 1), std::string::npos) << run.text;
  }
}

TEST_F(ClientProgram, ANewcomerFoundsHisCityAndGoesAlongWithAnArmy) {
  // The finger rests for 1.5 seconds because a long press, not a tap, founds the city. Then the
  // camera goes to the place where the army appears, the army marches off, and the tap on it
  // should make the camera follow. The sum of squares below 25 means less than 5 from the middle
  // of the view: an offset of 3 and 3 gives 18 and passes, 3 and 4 gives 25 and doesn't.
  Write("newcomer.lua", R"(
    local map, input = Client.BigWorldManager.Instance, Client.engine.Input
    local Vec2, Vec3, Seconds, army = Client.engine.Vec2, Client.engine.Vec3, Game.Seconds, 42
    Client.TaskManager.CreateTask(function()
      while not World.ready do Game.Frames(1) end
      World.AwaitCurtain()
      local finger = input.press(Game.Spot(0.5, 0.5))
      Seconds(1.5)
      input.lift(finger)
      Seconds(3)
      map:MoveCameraToPosImmediate(Vec3(520, 0, 480), 90)
      map:SpwanArmyByFormat(army, 1, 60, 0, Client.ArmType.HUMEN, Vec3(520, 0, 480), true, Vec2(1, 0), false)
      Armies.March(army, Vec2(600, 480))
      Seconds(2)
      Game.Tap(map:GetArmyClientScreenPos(army) + Vec2(0, 20))
      Seconds(5)
      local way = map:GetArmyPos(army) - map:GetCameraViewPortCenter()
      print(way.x ^ 2 + way.y ^ 2 < 25 and "He goes along" or "The army has gone")
      Client.SDKManager.Instance:QuitGame()
    end))");
  Outcome run =
      Run("--offline --step 0.05 --seconds 60 --script " + (content / "newcomer.lua").string());
  for (const char* text : {"This is your city", "He goes along"}) {
    EXPECT_NE(run.text.find(text), std::string::npos) << run.text;
  }
}

// Each sample tells in its first lines how to run it and what it says.
struct Sample : ClientProgram, testing::WithParamInterface<std::string> {};

TEST_P(Sample, SaysWhatItPromises) {
  const std::string command = "--   ./run ", promise = "-- It says among others, in this order:";
  std::ifstream script("content/samples/" + GetParam() + ".lua");
  std::string line, arguments;
  // The loop stops with the stream just behind the promise line, where the second loop reads on.
  // If a sample names several commands, the last one is used.
  while (std::getline(script, line) && line != promise) {
    if (line.starts_with(command)) arguments = line.substr(command.size());
  }
  // The stream has failed if the file couldn't be opened or ended before the promise, so a sample
  // without one can't pass by promising nothing.
  ASSERT_TRUE(script) << "it lacks the line \"" << promise << '"';
  Outcome run = Run("--seconds 120 " + arguments);
  EXPECT_EQ(run.code, 0) << run.text;
  size_t at = 0;
  // The list ends at the first line that isn't indented like this. Five characters, the dashes and
  // three spaces, are cut off before the search.
  while (std::getline(script, line) && line.starts_with("--   ")) {
    at = run.text.find(line.substr(5), at);
    ASSERT_NE(at, std::string::npos) << line << " is missing in\n" << run.text;
  }
}

// The parameter is the file name without its ending and becomes part of the test's name, where
// GoogleTest accepts only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Content, Sample, testing::ValuesIn(Samples()),
                         [](const auto& sample) { return sample.param; });

// Rules authors run a changed module again in the middle of the game.
TEST_F(ClientProgram, ItsModulesKeepWhatTheyHadWhenTheyRunAgain) {
  // State notes each field of each global table. Running a module again makes new functions that
  // never equal the old ones, so for functions only their kind is noted, and for event handlers
  // the line where they are defined. Tables are compared by identity: a module that builds its
  // table anew instead of keeping the old one counts as lost. The text ends inside the function
  // given to Game.After, and the lines below continue it.
  std::string script = R"(
    local function State()
      local state = {}
      for name, module in pairs(_G) do
        if type(module) == "table" then
          for key, value in pairs(module) do
            state[name .. "." .. tostring(key)] = type(value) == "function" and "function" or value
          end
        end
      end
      for event, answer in pairs(World.events) do
        state["event " .. event] = debug.getinfo(answer, "S").linedefined
      end
      return state
    end
    Game.After(3, function()
      local before, lost = State(), 0
      )";
  for (const char* folder : {"Define", "Game"}) {
    // The iterator promises no order, so a module must bear being run again before or after any
    // other.
    for (const auto& module : fs::directory_iterator(content / "Works/Resources" / folder)) {
      if (module.path().extension() == ".lua")
        script += "dofile('" + module.path().string() + "')\n";
    }
  }
  // Only names that existed before are compared, so a module may add new ones.
  Write("more.lua", script + R"(
      local after = State()
      for name, value in pairs(before) do
        if after[name] ~= value then print(name .. " is another"); lost = lost + 1 end
      end
      print(lost .. " lost")
    end))");
  Outcome run = Run("--seconds 5 --step 0.1 --script " + (content / "more.lua").string());
  EXPECT_EQ(run.code, 0) << run.text;
  // The line break in front keeps "10 lost" from passing as "0 lost".
  EXPECT_NE(run.text.find("\n0 lost"), std::string::npos) << run.text;
}

TEST_F(ClientProgram, RecordsWhatIsDrawnAndHeard) {
  fs::path file = content / "record.txt";
  Outcome run =
      Run("--seconds 120 --step 0.05 --script content/samples/stage.lua --record " + file.string());
  EXPECT_EQ(run.code, 0) << run.text;
  std::ifstream record(file);
  std::string text{std::istreambuf_iterator<char>(record), {}};
  size_t at = 0;
  // The parts leave out the frame number in front, and those that end in a tab leave open what
  // follows. So the test fixes the order of events but not the exact moment of each.
  for (const char* part :
       {"frame\tpass\tcamera", "\tpass\tMain Camera\tgrading\tscreen\t2\n",
        "\tsound\tstarts\tbattle\tMusic\t0, 0, 0\t", "\teffect\tcomes\tblow\t478.4, 0, 480\n",
        "\tsound\tstops\tsword\t", "\teffect\tgoes\tblow\t"}) {
    at = text.find(part, at);
    ASSERT_NE(at, std::string::npos) << part << " is missing";
  }

  // The folder doesn't exist in the copy, so the file can't be created. The exit code is 2, as for
  // wrong options, and not the 1 of broken content.
  run = Run("--record " + (content / "nowhere/record.txt").string());
  EXPECT_EQ(run.code, 2) << run.text;
  EXPECT_NE(run.text.find("can't write"), std::string::npos) << run.text;
}

TEST_F(ClientProgram, PaintsAPictureForEachSecondAndWhenARuleAsks) {
  const std::string pictures = (content / "pictures").string();
  Write("more.lua", "Client.engine.Painting.save('" + pictures + "/asked.png')");
  // Pictures are due at 0, 1, 2 and 3 seconds, hence the names 0000 to 0003. The extra half second
  // keeps the last one clear of the end of the run.
  Outcome run = Run("--seconds 3.5 --step 0.1 --screen 200x100 --pictures " + pictures +
                    " --script " + (content / "more.lua").string());
  EXPECT_EQ(run.code, 0) << run.text;
  for (const char* name : {"0000.png", "0003.png", "asked.png"}) {
    std::ifstream file(fs::path(pictures) / name, std::ios::binary);
    engine::Bytes bytes{std::istreambuf_iterator<char>(file), {}};
    ASSERT_FALSE(bytes.empty()) << name;
    EXPECT_EQ(engine::readPicture(bytes).size, (engine::Vec2i{200, 100})) << name;
  }
}

// The rules say where each thing is on the screen: a tower of grey stone on a green meadow, and the texts of a panel.
TEST_F(ClientProgram, PicturesShowACastleWhereItStandsAndTextsThatCanBeRead) {
  // Tell turns a point in the world into a rectangle around its place on the screen and prints it
  // with the word "seen", which the test looks for below. The camera gets two seconds to settle
  // before anything is measured, and the two frames after the save let the picture be written
  // before the game quits.
  Write("more.lua", R"(
    local Vec3, world = Client.engine.Vec3, Client.BigWorldManager.Instance
    local function Tell(name, camera, point, width, height)
      local at = camera:worldToScreen(point)
      local x, y = at.x - width / 2, at.y - height / 2
      print(string.format("seen %s %.0f %.0f %.0f %.0f", name, x, y, width, height))
    end
    Client.TaskManager.CreateTask(function()
      while not (World.ready and UIManager.Root("Main")) do Game.Frames(1) end
      local tower = Castles.known[2002].place
      world:MoveCameraToPosImmediate(tower, 40)
      Game.Seconds(2)
      UIManager.TellNews("The tower stands")
      Game.Frames(1)
      local camera = Client.engine.Camera.main()
      Tell("stone", camera, tower + Vec3(0, 1, 0), 20, 20)
      Tell("grass", camera, tower + Vec3(-4, 0, 0), 20, 20)
      for _, part in ipairs(UIManager.Root("Main").UiManifestDic) do
        if part.fullType == "TextView" then
          local place = part.component:transform()
          local rect = place:rect()
          local middle = place:toWorld(Vec3(rect.x + rect.width / 2, rect.y + rect.height / 2, 0))
          Tell("text", Client.CameraManager.Instance:GetUICamera(), middle, rect.width, rect.height)
        end
      end
      Client.engine.Painting.save(')" +
                        (content / "seen.png").string() + R"(')
      Game.Frames(2)
      Client.SDKManager.Instance:QuitGame()
    end))");
  Outcome run = Run("--seconds 60 --step 0.05 --script " + (content / "more.lua").string());
  ASSERT_EQ(run.code, 0) << run.text;
  std::ifstream file(content / "seen.png", std::ios::binary);
  const engine::Picture picture = engine::readPicture({std::istreambuf_iterator<char>(file), {}});

  std::istringstream lines(run.text);
  std::map<std::string, int> found;
  for (std::string line, name; std::getline(lines, line);) {
    std::istringstream words(line);
    int x = 0, y = 0, width = 0, height = 0;
    // The rest of the output is mixed in with these lines, so whatever doesn't begin with the word
    // "seen" is skipped.
    if (!(words >> name && name == "seen")) continue;
    words >> name >> x >> y >> width >> height;
    ++found[name];
    int dark = 255, bright = 0, green = -255;
    for (int i = 0; i < width * height; ++i) {
      // The counter walks the rectangle row by row: with a width of 20, i = 45 is column x + 5 in
      // row y + 2.
      int column = x + i % width, row = y + i / width;
      engine::Color32 pixel = picture.pixels.at(row * picture.size.x + column);
      dark = std::min<int>(dark, pixel.g), bright = std::max<int>(bright, pixel.g);
      // This keeps the largest lead of green over blue. Grey stone has nearly equal channels and
      // stays near 0, while a meadow pixel with green 120 and blue 60 gives 60.
      green = std::max(green, pixel.g - pixel.b);
    }
    // A text needs both light and dark pixels, or it couldn't be read. One green pixel is enough
    // for grass, but for stone every pixel must stay below 30, so the tower has to fill its whole
    // rectangle.
    bool isRight = name == "text" ? bright - dark > 100 : name == "grass" ? green > 50 : green < 30;
    EXPECT_TRUE(isRight) << line << ": from " << dark << " to " << bright << ", green " << green;
  }
  // The count catches rectangles that were never printed, for which the loop would have checked
  // nothing.
  EXPECT_EQ(found, (std::map<std::string, int>{{"grass", 1}, {"stone", 1}, {"text", 4}}));
}

TEST_F(ClientProgram, LogsInThroughThePublisher) {
  Write("package/gameconfig.txt", R"({"sdkType": 1})");
  Outcome run = Run("--frames 15 --step 0.1");
  EXPECT_EQ(run.code, 0) << run.text;
  EXPECT_NE(run.text.find("State Game"), std::string::npos) << run.text;

  // The phone's side of the publisher is answered from this file. Without it the same settings
  // must lead to a reported failure instead of a silent wait.
  fs::remove(content / "phone.json");
  run = Run();
  EXPECT_NE(run.text.find("BVSDK INIT FAIL"), std::string::npos) << run.text;
  EXPECT_NE(run.text.find("The login has failed"), std::string::npos) << run.text;
}

TEST_F(ClientProgram, AnswersWhatTheSampleSaysInItsChatRoom) {
  Outcome run = Run("--frames 12 --step 0.1");
  EXPECT_NE(run.text.find("Player 7 says: Hello"), std::string::npos) << run.text;
}

TEST_F(ClientProgram, TellsWhatIsWrongWithTheContentAndGoesOn) {
  struct Case {
    const char* file;
    const char* text;
    const char* told;
  };
  // Breaking main.lua with "return 5" is tried twice, once for the reason and once for the file
  // name, as the message must tell both.
  for (const Case& broken : std::initializer_list<Case>{
           {"Works/Resources/main.lua", "return {", "Main"},
           {"Works/Resources/main.lua", "return 5", "must return one table"},
           {"Works/Resources/main.lua", "return 5", "Works/Resources/main.lua"},
           {"Works/Resources/Game/Game.lua", "error('no game')", "no game"},
           {"package/resources/scenes/start.asset", "{", "start"},
           {"settings.json", "{ \"luaKey\": 7 }", "settings.json"}}) {
    SCOPED_TRACE(broken.file);
    std::ifstream whole(content / broken.file);
    // The text must be read before Write opens the file, which empties it. It is put back at the
    // end of the round, so each case meets content with a single fault.
    std::string before{std::istreambuf_iterator<char>(whole), {}};
    Write(broken.file, broken.text);
    Outcome run = Run();
    EXPECT_EQ(run.code, 1) << run.text;
    EXPECT_NE(run.text.find(broken.told), std::string::npos) << run.text;
    Write(broken.file, before);
  }
}

TEST_F(ClientProgram, ErrorsAreRedOnATerminalAlone) {
  Write("more.lua", R"(Client.Logger.LogError("first\n\27[32msecond\27]") print("a print"))");
  // The terminal turns each line break into a carriage return and a line break, and the escape
  // characters inside the message appear as question marks, so that a message can't change the
  // colours itself. The line break before "6 frames" shows that no colour code precedes ordinary
  // output.
  const std::string red = "\x1b[0;31mfirst\r\n?[32msecond?]\x1b[0m\r\n", plain = "\n6 frames";
  // In a file the message keeps its own bytes, escape characters included, and gets no colour.
  const std::string unchanged = "first\n\x1b[32msecond\x1b]\n", file = content / "other.txt";
  auto run = [&](const std::string& settings, const std::string& redirection) {
    return Client("--content " + content.string() + " --frames 6 --step 0.1 --script " +
                      (content / "more.lua").string() + redirection + "' /dev/null",
                  "env -u NO_COLOR TERM=xterm " + settings + " script -qec '" CLIENT_PROGRAM)
        .text;
  };
  auto other = [&] {
    std::ifstream text(file);
    return std::string{std::istreambuf_iterator<char>(text), {}};
  };
  using testing::HasSubstr, testing::Not;
  EXPECT_THAT(run("", ""), AllOf(HasSubstr(red), HasSubstr(plain)));
  EXPECT_THAT(run("", " 2>" + file), AllOf(Not(HasSubstr("first")), HasSubstr(plain)));
  EXPECT_EQ(other(), unchanged);
  EXPECT_THAT(run("", " >" + file), HasSubstr(red));
  EXPECT_THAT(other(), AllOf(HasSubstr("a print\n"), HasSubstr("\n6 frames")));
  for (const char* settings : {"NO_COLOR=1", "TERM=dumb"}) {
    EXPECT_THAT(run(settings, ""), Not(HasSubstr("\x1b[0"))) << settings;
  }
}

// The opening video lets the rules begin twice.
TEST_F(ClientProgram, TellsOnceWhatNobodyCanMeanInItsPlansAndLevels) {
  fs::remove_all(content / "saved");
  std::vector<std::string> expected;
  // Each row names a module, a piece of its text, the slip that replaces it, and what the client
  // must say about it. CityConfig comes three times and is read anew each time, so its slips add
  // up in one file. None contains a line break, so the line numbers noted earlier stay right.
  for (const auto& [module, sound, slip, told] : std::initializer_list<std::array<std::string, 4>>{
           {"CityConfig", "ab#obc#cob#", "ZZ#obc#cob#",
            "\"Z\" in row 12 of the plan means nothing"},
           {"CityConfig", "\"w\", 8", "\"w\", 7", "The model number 7 is taken already"},
           {"CityConfig", "function GetModel", "Building('#', 12, 'mill') function GetModel",
            "The letter # is taken"},
           {"Lands", "..k.%.s.s...k", "..k.%.s.O...k", "\"O\" in row 29 of the plan means nothing"},
           {"ShooterLevels", "Level(12", "Level(11", "Two levels have the id 11"}}) {
    const std::string file = "Works/Resources/Define/" + module + ".lua";
    std::ifstream whole(content / file);
    std::string text{std::istreambuf_iterator<char>(whole), {}};
    const size_t at = text.rfind(sound);
    ASSERT_NE(at, std::string::npos) << sound;
    Write(file, text.replace(at, sound.size(), slip));
    const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<ptrdiff_t>(at), '\n');
    expected.push_back("Define/" + module + ":" + std::to_string(line));
    expected.push_back(told);
  }
  Outcome run = Run("--frames 60 --step 0.1");
  for (const std::string& text : expected)
    EXPECT_NE(run.text.find(text), std::string::npos) << text << " is missing in\n" << run.text;
  // Five slips must give five error lines although the rules begin twice, so a repeated message
  // would be noticed here.
  EXPECT_NE(run.text.find(" 5 error lines"), std::string::npos) << run.text;
}

TEST_F(ClientProgram, SurvivesWhateverTheRulesCall) {
  client::lua::refreshDirectory();
  // This builds the head of a Lua script, a table with the name of each class, to which the body
  // from the file is joined. Lua allows the comma after the last name.
  std::string script = "local folder, names = '" + content.string() + "', {";
  for (const std::string& name : client::lua::classNames()) script += "'" + name + "',";
  std::ifstream body("tests/host/call_everything.lua");
  Write("script.lua", script + "}\n" + std::string{std::istreambuf_iterator<char>(body), {}});
  // The program keeps all objects that it can get, which is no leak.
  setenv("ASAN_OPTIONS", "detect_leaks=0", true);
  fs::path before = fs::current_path();
  // The body was opened by a relative path above, so the folder may change only now. The client
  // inherits it, and relative paths used by the calls lead into the copy instead of the source
  // tree.
  fs::current_path(content);  // files are written, too, and deleted
  Outcome run = Client("--frames 5 --step 0.1 --content . --script script.lua");
  // The folder and the variable belong to the whole test process and must be put back, or later
  // tests wouldn't find "content".
  fs::current_path(before);
  unsetenv("ASAN_OPTIONS");

  std::ifstream called(content / "called.txt");
  // If the client dies, its own text may not tell why, so the last line of called.txt is shown
  // with the failure.
  std::string last;
  for (std::string line; std::getline(called, line);) last = line;
  EXPECT_NE(run.text.find(" calls survived"), std::string::npos) << last << "\n" << run.text;
  EXPECT_NE(run.text.find(" frames, median"), std::string::npos) << run.text;
}

// The suite has its own name because GoogleTest doesn't allow TEST and TEST_F to share one. These
// calls need no copy of the content, as the client must refuse them before it plays.
TEST(ClientProgramOptions, RefusesWrongCallsWithOneLine) {
  // Beside misspelt and missing values there are ones just out of range, such as port 70000 above
  // the limit of 65535, and two options that contradict each other.
  for (const char* wrong :
       {"--frame 5", "--frames", "--frames five", "--frames 0", "--step -1", "--step 0.1x",
        "--debug-port 70000", "--content nowhere", "--script nowhere.lua", "--server host",
        "--screen 1920", "--screen 5x0", "--server :1", "--server host:70000",
        "--offline --server host:1"}) {
    Outcome run = Client(wrong);
    EXPECT_EQ(run.code, 2) << wrong;
    EXPECT_EQ(std::count(run.text.begin(), run.text.end(), '\n'), 1) << run.text;
  }
  EXPECT_EQ(Client("--help").code, 0);
  // Asking for help wins over the missing folder, which would otherwise give the code 2.
  EXPECT_EQ(Client("--help --content /nowhere").code, 0);
}
