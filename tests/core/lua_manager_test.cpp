/*
 * Checks LuaManager from the loading of the main chunk to the end of its state. A test writes
 * main.lua with Rules, Start runs it, and the table it returns holds the functions by which the
 * manager passes on frames, messages, events and questions. Most questions have a neutral answer,
 * such as 0, an empty text or nullopt, when the rules fail or answer with another kind, and the
 * failure goes to the log. Expected log lines are announced before the call that causes them.
 */
#include "client/core/lua_manager.h"

#include <gmock/gmock.h>

#include "client/assets/asset_bundle_manager.h"
#include "client/core/crypt.h"
#include "client/core/game_define.h"
#include "client/core/lua/watch.h"
#include "client/core/lua_data_interface.h"
#include "client/core/lua_event_manager.h"
#include "client/shell/net/net_receive_package.h"
#include "engine/device/prefs.h"
#include "engine/frame/time.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using Vorn::Res::AssetBundleManager;
using Vorn::Res::AssetSystem;
using Vorn::Res::Patch::PatchElement;

class LuaManagerTest : public ClientTest {
 protected:
  // Release.lua notes whether HotFixEnable was still unset when it ran. The first test reads this
  // back as "start true true", which means that the flag is set after Release.lua and before Start
  // of the rules.
  LuaManagerTest() {
    StartResourceMode();
    Write("resources/framework/Release.lua", "released = HotFixEnable == nil");
  }
  // Has to come before Start, which reads the file.
  void Rules(const std::string& code) { Write("resources/main.lua", code); }
  static Ref<LuaManager> Lua() { return LuaManager::Instance(); }
};

}  // namespace

TEST_F(LuaManagerTest, BindsTheEntryTableAndHandsTheRulesWhatHappens) {
  // The last entry has a function as its key, so the binding must cope with keys that are not
  // strings.
  Rules(R"(
    log = ""
    local function note(...) log = log .. table.concat({...}, " ") .. "; " end
    return {
      Start = function() note("start", tostring(released), tostring(HotFixEnable)) end,
      Update = function(seconds) note("update", string.format("%.1f", seconds)) end,
      GetLanguage = function(key) return key:upper() end,
      HandleMsg = function(number, body) note(number, #body) end,
      HandleEvent = function(id, texts) note(id, #texts, table.unpack(texts)) end,
      HandleSpecialEvent = function(id, values) note(id, values.n, tostring(values[2])) end,
      GetLuaValue = function(name, arguments) return _G[name](table.unpack(arguments, 1, arguments.n)) end,
      [note] = "anything else of the rules",
    }
  )");
  EXPECT_EQ(Lua()->GetLuaLanguage("key"), "");
  // The event is dropped, since no rules run.
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::ArmMove, {1});
  Lua()->Start();
  // Neither this scale nor the zero given to Tick reaches Update: the log shows 0.1, the length of
  // the last step. It shows it once, because only Tick calls Update and the steps don't.
  engine::Time::setScale(0);
  engine.step(0.1);
  engine.step(0.1);
  Lua()->Tick(0);
  EXPECT_EQ(Lua()->GetLuaLanguage("key"), "KEY");
  auto package = New<NetReceivePackage>();
  package->Num = 65535;
  package->BytesData = {0, 1, 0};
  LuaEventManager::Instance()->SendNetBytes(package);
  LuaEventManager::Instance()->SendEventToLua(LuaEventKey::InitAllMapLoaded, {});
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::ArmMove, {int64_t{7}, none, 3});
  // The message body counts 3 bytes, so its zeros have not cut it short. The special event keeps
  // its count of 3 although its second value is none.
  EXPECT_EQ(Global("log"), "start true true; update 0.1; 65535 3; 9001 0; 9003 3 nil; ");
}

TEST_F(LuaManagerTest, RulesThatHoldTheirManagerEndWithAllSingletons) {
  // The rules hold the manager that holds their state, a ring that counting references alone would
  // never undo. ForgetAll must break it, and the 0 from the next manager shows that the
  // replacement went too.
  Rules(R"(
    manager = Client.LuaManager.Instance
    Client.Replace(Client.LuaManager, "CallLuaIntFunc", function() return manager and 7 end)
    return {}
  )");
  Lua()->Start();
  EXPECT_EQ(Lua()->CallLuaIntFunc("Anything"), 7);
  Singletons::ForgetAll();
  EXPECT_EQ(Lua()->CallLuaIntFunc("Anything"), 0);
}

TEST_F(LuaManagerTest, AnswersNeutralValuesWhenTheRulesHaveNone) {
  EXPECT_EQ(Lua()->CallLuaIntFunc("Anything"), 0);
  EXPECT_EQ(Lua()->CallLuaFunc("print"), std::nullopt);
  // GetLuaValue looks names up inside Config, so questions that go through it use the bare "Text",
  // while CallLuaFunc takes the whole path, such as "Config.Get".
  Rules(R"(
    number = 5
    Config = {
      Get = function(id) return {id = id, name = "gate"} end,
      Two = function() return {}, {} end,
      List = function(...) return {...} end,
      Text = function() return "text" end,
      Fail = function() error("no config") end,
    }
    return {GetLuaValue = function(name, arguments) return Config[name](table.unpack(arguments)) end}
  )");
  Lua()->Start();
  // A global that exists but is no function is answered like a missing one, without an error in
  // the log.
  EXPECT_EQ(Lua()->CallLuaFunc("number"), std::nullopt);
  EXPECT_EQ(Lua()->CallLuaFunc("Config.Missing"), std::nullopt);
  engine.expectError("no config");
  EXPECT_EQ(Lua()->CallLuaFunc("Config.Fail"), std::nullopt);
  engine.expectError("LuaManager.CallLuaFunc<Config.Missing> failed");
  EXPECT_EQ(Lua()->CallLuaFuncAs<int>("Config.Missing", {}), 0);
  EXPECT_EQ(Lua()->CallLuaStringFunc("Text"), "text");

  EXPECT_EQ(LuaDataInterface::GetLuaConfigTable("Config.Get", 9).Get<int>("id"), 9);
  // Two returned tables are not taken for one: the answer is none and not the first of them.
  EXPECT_EQ(LuaDataInterface::GetLuaConfigTable("Config.Two", 9), none);
  using Numbers = std::vector<int>;
  EXPECT_EQ(LuaDataInterface::CallLuaFunction<Numbers>("", "Config", "List", {3, 4}),
            (Numbers{3, 4}));
  // Lua counts from 1, so the second number, 7, stands at index 2.
  EXPECT_EQ(Lua()->ConvertArrayToLuaTable(Numbers{5, 7}).Get<int>(2), 7);
}

// Each error line names the function and both kinds, in words that authors of rules know.
TEST_F(LuaManagerTest, AnAnswerOfAnotherKindIsNamedAndNeutral) {
  Rules(R"(
    five, Quality = 5, {Mode = 3}
    Config = {
      Get = function(id) return {id = id, name = "gate"} end,
      Text = function() return "text" end,
      Flag = function() return true end,
    }
    return {}
  )");
  Lua()->Start();
  using Numbers = std::vector<int>;
  engine.expectError("Config.Get: client::WrongKind: a table where a number was expected");
  EXPECT_EQ(Lua()->CallLuaFuncAs<int>("Config.Get", {1}), 0);
  engine.expectError("Config.Text: client::WrongKind: a string where a list was expected");
  EXPECT_EQ(Lua()->Ask<Numbers>("Config.Text"), std::nullopt);
  engine.expectError("Config.Flag: client::WrongKind: a boolean where a string was expected");
  EXPECT_EQ(LuaDataInterface::CallLuaFunction<std::string>("", "Config", "Flag", {}), "");
  engine.expectError("five: client::WrongKind: an integer where a table was expected");
  EXPECT_EQ(Lua()->GetLuaGlobalTable<LuaTable>("five"), none);
  // Unlike the calls above, reading a field of a table throws to the caller, so the message is
  // checked in the exception and not in the log.
  try {
    Lua()->GetLuaGlobalTable<LuaTable>("Quality").Get<Delegate<void()>>("Mode");
    ADD_FAILURE() << "The number was taken for a function";
  } catch (const WrongKind& failure) {
    EXPECT_STREQ(failure.what(), "field 'Mode': an integer where a function was expected");
  }
}

// Nothing has failed yet, so authors read these hints among what the rules print.
TEST_F(LuaManagerTest, TellsTheAuthorsOfRulesWhatTheyMayHaveMissed) {
  // Shortened so that the waiting loops end soon. The value is shared by every state, so the old
  // one is put back at the end.
  auto patience = std::exchange(lua::Watch::patience, std::chrono::milliseconds(20));
  // The replaced print collects the first line of each hint. Wait loops until something has been
  // told, so it can end only if the hint is printed while the rules are still running.
  Rules(R"(
    told = {}
    function print(line) table.insert(told, (line:match("[^\n]*"))) end
    function Wait() while #told == 0 do end end      -- without end, as long as nobody says so
    function WaitInTask() coroutine.wrap(Wait)() end
    function Speed() local _ = 5 end                 -- lacks its return
    return { GetLuaValue = function(name) return _G[name]() end }
  )");
  Lua()->Start();
  // Empties the list after reading it, so each check sees only the hints since the one before.
  auto told = [&] {
    auto lines = Global<std::vector<std::string>>("told");
    Lua()->LoadString("told = {}");
    return lines;
  };
  // Asked twice but told once: a hint is not repeated for the same name.
  for (int i = 0; i < 2; ++i) Lua()->CallLuaFunc("NoFunction");
  EXPECT_EQ(told(), std::vector<std::string>{"The rules have no function NoFunction"});
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Lua()->CallLuaFloatFunc("Speed"), 0);
  EXPECT_EQ(told(), std::vector<std::string>{"Speed answers nothing, where a number was expected"});

  // WaitInTask runs the same loop inside a coroutine, which the watch has to reach as well.
  for (const char* function : {"Wait", "WaitInTask"}) {
    Lua()->CallLuaFunc(function);
    EXPECT_THAT(told(), testing::ElementsAre(testing::HasSubstr("waiting for the rules")));
  }
  lua::Watch::patience = patience;
}

TEST_F(LuaManagerTest, ABadSettingIsLoggedAndNeutral) {
  Rules(R"(
    return {
      GetLuaValue = function(name)
        if name == "Fails" then error("no such setting") end
        return function() end  -- fits no kind but the truth
      end,
      GetLanguage = function(key) error("no text " .. key) end
    }
  )");
  Lua()->Start();
  engine.expectError("no text title");
  EXPECT_EQ(Lua()->GetLuaLanguage("title"), "");
  for (const char* name : {"Fails", "Mistyped"}) {
    // One expected line stands for all the calls below, which ask for the same name in different
    // kinds.
    engine.expectError(std::string(name) + ": client::");
    EXPECT_EQ(Lua()->CallLuaIntFunc(name), 0);
    EXPECT_EQ(Lua()->CallLuaFloatFunc(name), 0);
    EXPECT_EQ(Lua()->CallLuaStringFunc(name), "");
    EXPECT_EQ(Lua()->CallLuaVector2Func(name), engine::Vec2());
    EXPECT_EQ(Lua()->CallLuaVector3Func(name), engine::Vec3());
    EXPECT_EQ(Lua()->CallLuaVector2IntFunc(name), engine::Vec2i());
    EXPECT_EQ(Lua()->CallLuaRectFunc(name), engine::Rect());
  }
  // Only "Fails" is asked here, since the function that "Mistyped" returns counts as true.
  EXPECT_FALSE(Lua()->CallLuaBoolFunc("Fails"));
  // The size of the log is compared to show that a known failure is not logged again, which would
  // flood the log if rules repeat it often.
  const size_t told = engine.log().size();
  Lua()->CallLuaIntFunc("Mistyped");  // the rules ask the same wrong question again, as at each hit
  EXPECT_EQ(engine.log().size(), told);
}

TEST_F(LuaManagerTest, KeepsHouseAlsoWhenTheUpdateFails) {
  // Each Update makes a new function and hands it to the client before it fails, so a hundred
  // frames make a hundred. Fewer than 50 may be left, which holds only if Tick cleans up even when
  // Update throws.
  Rules(R"(
    return {Update = function()
      Client.EventManager.Instance:RemoveListener(Client.EEventType.OnAppQuit, function() end)
      error("no update")
    end}
  )");
  Lua()->Start();
  for (int frame = 0; frame < 100; ++frame) {
    engine.step(0.1);
    EXPECT_THROW(Lua()->Tick(0.1f), LuaError);
  }
  EXPECT_LT(LuaState::Stats().functions, 50);  // the client has given back the others
}

TEST_F(LuaManagerTest, AScreenThatFailsDoesntStopWhoTellsIt) {
  Rules(R"(
    local function fail(id) error("bad screen") end
    return {HandleSpecialEvent = fail, HandleEvent = fail}
  )");
  Lua()->Start();
  engine.expectError("Lua event 9003: client::LuaError: Main:2: bad screen");
  engine.expectError("Lua event 9001: client::LuaError: Main:2: bad screen");
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::ArmMove, {1});
  LuaEventManager::Instance()->SendEventToLua(LuaEventKey::InitAllMapLoaded);
}

TEST_F(LuaManagerTest, StartsAgainOverALiveStateAndKeepsNothingOfTheOldOne) {
  // End records its argument before it fails, so the test can tell that it ran and with what. The
  // failure must not keep the state from being closed.
  Rules(R"(
    Client.Replace(Client.TestHotFixAvalible, "Test", function() end)
    return {
      End = function(hotUpdate)
        Client.UPlayerPrefs.SetString("ended", tostring(hotUpdate))
        error("the end fails")
      end,
      Update = function()
        if leave then Client.LuaManager.Instance:DestoryLua(true) end
        left = true
      end,
    }
  )");
  auto manager = Lua();
  manager->Start();
  engine.expectError("the end fails");
  engine.expectError("lua旧状态机没有销毁");
  // Starting over a live state first ends the old rules with false. One replacement is left and
  // not two, so the old state has taken its own away.
  manager->Start();
  EXPECT_EQ(engine::Prefs::getText("ended"), "false");
  EXPECT_EQ(LuaState::Stats().replacements, 1);

  manager->LoadString("leave = true");
  // Update calls DestoryLua from inside itself, so End runs and fails once more, this time with
  // true, and the rest of Update runs after its state has been dropped.
  engine.expectError("the end fails");
  manager->Tick(0);  // the rules drop their own state while they run
  EXPECT_EQ(engine::Prefs::getText("ended"), "true");
  EXPECT_FALSE(manager->LuaEnvExist());
  EXPECT_EQ(manager->GetLuaUsedMemorySize(), 0);
  // Dropping the state leaves the manager in place as the instance; only End gives it up. The
  // local reference keeps the old manager in memory, so the new one cannot have the same address.
  EXPECT_EQ(Lua(), manager);
  LuaState::Counts left = LuaState::Stats();
  EXPECT_EQ(left.userdata + left.functions + left.tables + left.replacements, 0);
  manager->End();
  EXPECT_NE(Lua(), manager);
}

TEST_F(LuaManagerTest, TellsWhatIsWrongWithTheMainChunk) {
  engine.expectError("Load Lua failedmain.lua");
  engine.expectError("Failed to load asset object : main.lua : main.lua");
  // A missing main chunk is only logged and leaves the entries unbound, while the broken chunks
  // below make Start throw.
  Lua()->Start();
  EXPECT_FALSE(Lua()->FunHandleEvent);
  // The chunk must return exactly one table, so a number and a pair of tables both fail. The
  // others break while parsing, while running and by naming an unknown class.
  for (const char* code : {"return 1", "return {}, {}", "x = = 1", "error('early')",
                           "blackWrapTypeStrs = {'No.Class'} return {}"}) {
    // Without this the next round would meet the manager and the loaded main.lua of the round
    // before and not the new code.
    Singletons::ForgetAll();
    AssetSystem::ForceReleaseAll();
    if (auto folder = engine::Bundle::findOpen(this->folder + "/package/resources")) {
      folder->unload(true);  // lets the engine read the folder anew
    }
    Rules(code);
    EXPECT_THROW(Lua()->Start(), std::runtime_error) << code;
  }
}

TEST_F(LuaManagerTest, TakesAChunkOfItsOwnBeforeTheCommonBundle) {
  // Written as plain text outside the bundles. Release.lua requires it, so the test also covers a
  // chunk that is found as a loose file.
  Write("resources/language_en.lua", "return 'plain'");
  StartBundleMode();
  Ref<AssetBundleManager> manager = AssetBundleManager::Instance();
  // The chunks come by value, so encrypting them in place touches only this copy. The lookups are
  // rebuilt after the element is in the list, since they are made from it.
  auto add = [&](const std::string& path, std::vector<engine::Bundle::Source> chunks) {
    for (auto& chunk : chunks) {
      chunk.content = Crypt::AESEncrypt(chunk.content, GameDefine::luaKey());
    }
    WriteBundle(path + ".ua", chunks);
    auto element = New<PatchElement>();
    element->path = path;
    element->addr = path + ".ua";
    manager->appPatchManifest->ElementList.push_back(element);
    manager->appPatchManifest->BuildLookups();
  };
  add("logiclua", {{"main.lua", engine::toBytes("require('Game/Fight') return {}")},
                   {"Release.lua", engine::toBytes("texts = require('language_en')")},
                   {"Fight.lua", engine::toBytes("fight = 'old'")}});
  // The path is the required name in lower case under luabyte, while the chunk keeps its own
  // spelling. The same Fight.lua also lies in logiclua as 'old', so the result tells which bundle
  // was asked first.
  add("luabyte/game/fight", {{"Fight.lua", engine::toBytes("fight = 'patched'")}});
  Lua()->Start();
  EXPECT_EQ(Global("fight"), "patched");
  EXPECT_EQ(Global("texts"), "plain");
  engine.expectError("lua旧状态机没有销毁");
  Lua()->Start();  // the bundle is still open
  EXPECT_EQ(Global("fight"), "patched");
}

}  // namespace client
