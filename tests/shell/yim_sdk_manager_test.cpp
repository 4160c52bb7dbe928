/*
 * Checks the manager between the game's Lua rules and the chat service. A recording service takes
 * the place of the real one: it notes the calls that the manager makes and gives prepared answers,
 * which arrive with the next engine step. What the manager then passes on to the rules is caught
 * in two lists, one for events with typed values and one for events with texts. Most tests
 * therefore call the manager, step the engine, and compare calls and events; the last one lets a
 * Lua script do the talking.
 */
#include "client/shell/sdk/yim_sdk_manager.h"

#include <gmock/gmock.h>

#include "client/core/lua_event_key.h"
#include "client/core/lua_manager.h"
#include "client/shell/fsm/fsm_login.h"
#include "engine/services/chat_stand_in.h"
#include "engine/services/services.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::ChatBody;
using engine::ChatType;
using Calls = std::vector<engine::Recorder::Call>;
using Events = std::vector<std::pair<int, Args>>;
using testing::ElementsAre;

struct ChatTest : ClientTest {
  ChatTest() {
    // The members below have initializers, so the service and the lists exist before this body
    // runs.
    engine::services().chat = service;
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      events.emplace_back(id, values);
    };
    LuaManager::Instance()->FunHandleEvent = [this](int id, const std::vector<std::string>& texts) {
      textEvents.emplace_back(id, texts);
    };
    // By default a login succeeds and a logout is confirmed. A test that needs another result
    // calls AnswerLogin again, which replaces this answer.
    AnswerLogin(0);
    service->answer("logout", [](auto& to, auto&) { to.OnLogout(); });
  }
  void AnswerLogin(int errorCode) {
    // The error code is captured by value, because the answer runs long after this function has
    // returned.
    service->answer("login", [=](auto& to, auto&) { to.OnLogin(errorCode); });
  }
  // Logged in as player 42 of server group 3.
  void LogIn() {
    // The order matters: Login refuses without Init and without a user. The step delivers the
    // answer, and then the traces of the login are dropped, so that a test sees nothing but its
    // own calls and events.
    Chat()->Init();
    Chat()->SetUserUid("42", "3");
    Chat()->Login();
    engine.step();
    service->takeCalls();
    events.clear();
  }
  static Ref<YIMSDKManager> Chat() { return YIMSDKManager::GetInstance(); }
  static engine::ChatMessage Hello() {
    engine::ChatMessage message;
    message.chatType = ChatType::Private;
    message.senderID = "5";
    message.text = "hello";
    return message;
  }
  // Empties the list as it answers, so that the next comparison starts afresh.
  Events TakeEvents() { return std::exchange(events, {}); }

  Ref<engine::ChatStandIn> service = New<engine::ChatStandIn>();
  Events events;
  std::vector<std::pair<int, std::vector<std::string>>> textEvents;
};

TEST_F(ChatTest, StartsOnceAndAgainAfterAFailure) {
  service->startResult = 5;
  engine.expectError("YIM 初始化失败");
  Chat()->Init();
  // After the failed start no further call follows: neither folders nor download mode are set.
  EXPECT_EQ(service->takeCalls().size(), 1u);

  service->startResult = 0;
  // The two calls of Init together make three service calls; a second one that wasn't ignored
  // would make more.
  Chat()->Init();
  Chat()->Init();
  Calls calls = service->takeCalls();
  ASSERT_EQ(calls.size(), 3u);
  EXPECT_EQ(calls[0][1], "QXZRW3A9C51E07D28B6F4C0E95A1D37B82F6C04E9D15A");
  EXPECT_EQ(calls[0][3], "2");
  EXPECT_THAT(calls[1], ElementsAre("setVoiceFolders", folder + "/data/audiofile/",
                                    folder + "/data/audiocache/"));
  EXPECT_THAT(calls[2], ElementsAre("setDownloadByItself", "true"));
  // The second argument of the start call must not turn up in any line of the log.
  for (const auto& line : engine.log()) EXPECT_EQ(line.text.find(calls[0][2]), std::string::npos);
}

TEST_F(ChatTest, LogsInAKnownPlayer) {
  engine.expectError("YIM Login: YIMSDK NO INIT");
  Chat()->Login();
  Chat()->Init();
  service->takeCalls();
  engine.expectError("YIM Login: YIMSDK NO SetUserUid");
  Chat()->Login();
  EXPECT_EQ(service->takeCalls(), Calls{});

  Chat()->SetUserUid("42", "3");
  // Code 9 leaves the player logged out, while 7 counts as logged in just like 0. The failure
  // comes first, when no earlier login could hide it.
  for (auto [errorCode, in] : {std::pair(9, false), {0, true}, {7, true}}) {
    AnswerLogin(errorCode);
    Chat()->Login();
    EXPECT_EQ(service->takeCalls(), (Calls{{"login", "42", "pondwicker", ""}}));
    engine.step();
    EXPECT_EQ(Chat()->IsLogin(), in) << errorCode;
    // The first value tells a login from a logout, not success from failure: it is true for code 9
    // too, and the rules have to look at the code.
    EXPECT_EQ(TakeEvents(), (Events{{LuaEventKey::OnYIMSDKLogin, {true, errorCode}}}));
  }
  Chat()->LoginOut();
  engine.step();
  EXPECT_FALSE(Chat()->IsLogin());
  EXPECT_EQ(TakeEvents(), (Events{{LuaEventKey::OnYIMSDKLogin, {false}}}));
}

TEST_F(ChatTest, LogsInAgainInPlaceOfSendingAndSendsTheNextTime) {
  Chat()->SetUserUid("42", "3");
  engine.expectError("YIM reInit");
  engine.expectError("YIM reLogin");
  // There has been neither Init nor Login, so the manager makes up for both and answers 0 for a
  // message that wasn't sent. It isn't sent later either; the caller has to send it again.
  EXPECT_EQ(Chat()->SendTextMessage(17, ChatType::Room, "hello", ""), 0u);
  engine.step();
  service->takeCalls();

  // Message numbers start at 1 and also go to the service as the last argument. A room gets the
  // server group appended, 17 becoming 17_3, while a private receiver stays a plain 5.
  EXPECT_EQ(Chat()->SendTextMessage(17, ChatType::Room, "hello", "red"), 1u);
  EXPECT_EQ(Chat()->SendCustomMessage(5, ChatType::Private, "état"), 2u);
  EXPECT_EQ(service->takeCalls(), (Calls{{"sendText", "17_3", "Room", "hello", "red", "1"},
                                         {"sendCustom", "5", "Private", "état", "2"}}));
}

// The next player doesn't send what the last one has recorded, either.
TEST_F(ChatTest, NobodySpeaksUnderTheNameOfTheLastPlayer) {
  LogIn();
  // In the second round the login is still unanswered when the login state is entered. Its late
  // answer must not leave the player logged in.
  for (bool isAnswered : {true, false}) {
    Chat()->SetUserUid("42", "3");
    Chat()->Login();
    if (isAnswered) engine.step();
    service->takeCalls();
    New<Vorn::Fsm::FsmLogin>()->Enter();
    engine.step();
    EXPECT_FALSE(Chat()->IsLogin());
    // Recording and playing are stopped before the logout, in both rounds alike.
    EXPECT_EQ(service->takeCalls(), (Calls{{"cancelVoice"}, {"stopPlaying"}, {"logout"}}));
    // The user is forgotten as well, so a login without a new SetUserUid is refused.
    engine.expectError("YIM Login: YIMSDK NO SetUserUid");
    Chat()->Login();
  }
}

TEST_F(ChatTest, KnowsRoomsByTheGamesIds) {
  LogIn();
  service->answer("joinRoom", [](auto& to, auto& call) { to.OnJoinRoom(0, call[1]); });
  // Leaving fails with code 3 here, and the rules hear nothing of it; the event expected below is
  // that of joining.
  service->answer("leaveRoom", [](auto& to, auto& call) { to.OnLeaveRoom(3, call[1]); });
  Chat()->JoinChatRoom(17);
  Chat()->LeaveChatRoom(17);
  engine.step();
  EXPECT_EQ(service->takeCalls(), (Calls{{"joinRoom", "17_3"}, {"leaveRoom", "17_3"}}));
  EXPECT_EQ(TakeEvents(), (Events{{LuaEventKey::OnYIMSDKJoinRoom, {0, int64_t{17}}}}));

  // A room without a group still gives its number but logs an error, and a room that can't be read
  // gives 0. The long private id is 2^53 + 1, which a double can't hold, so it has to be read as
  // an integer.
  struct Case {
    std::string id;
    ChatType type;
    int64_t game;
    int errors;
  } cases[] = {{"17_3", ChatType::Room, 17, 0},
               {"17", ChatType::Room, 17, 1},
               {"a_b", ChatType::Room, 0, 1},
               {"5_3_1", ChatType::Room, 0, 2},
               {"9007199254740993", ChatType::Private, 9007199254740993, 0},
               {"17_3", ChatType::Private, 0, 1}};
  engine.expectError("Yim RoomId error ");
  for (const Case& one : cases) {
    size_t before = engine.log().size();
    EXPECT_EQ(Chat()->GetGameRoomId(one.id, one.type), one.game) << one.id;
    EXPECT_EQ(engine.log().size() - before, one.errors) << one.id;
  }
}

TEST_F(ChatTest, TellsTheRulesWhatTheServiceAnswers) {
  LogIn();
  using Key = LuaEventKey;
  using Messages = std::vector<engine::ChatMessage>;
  using Ids = std::vector<std::string>;
  engine::ChatMessage message = Hello();
  // The values differ from each other, so that two fields in the wrong order would be noticed.
  engine::ChatSendStatus sent{8, 2, 1700000000, true, 4, 1800000000};
  std::vector<engine::ChatBan> bans{{"17_3", 4, 1800000000}};
  std::vector<engine::ChatContact> contacts{{"5", 1700000000}};

  // Pairs an answer of the service with the events that the rules must hear; an empty list means
  // that they are told nothing. A failed join or server history is passed on with its code,
  // whereas a failed download, block or local history is dropped.
  struct Case {
    engine::ChatStandIn::News news;
    Events heard;
  } cases[] = {
      {[&](auto& to) { to.OnJoinRoom(6, "17_3"); }, {{Key::OnYIMSDKJoinRoom, {6, int64_t{17}}}}},
      {[&](auto& to) { to.OnLeaveRoom(0, "17_3"); }, {{Key::OnYIMSDKLeaveRoom, {int64_t{17}}}}},
      {[&](auto& to) { to.OnRecvMessage(message); }, {{Key::OnYIMSDKRecMessage, {message}}}},
      {[&](auto& to) { to.OnGetContact(contacts); }, {{Key::OnYIMSDKGetContact, {contacts}}}},
      {[&](auto& to) { to.OnGetContact({}); }, {}},
      {[&](auto& to) { to.OnQueryHistoryMessage(0, "5", 2, {message}); },
       {{Key::OnYIMSDKQueryHistoryMes, {int64_t{5}, 2, Messages{message}}}}},
      {[&](auto& to) { to.OnQueryHistoryMessage(0, "17_3", 0, {}); },
       {{Key::OnYIMSDKQueryHistoryMes, {int64_t{17}, 0, Messages{}}}}},
      {[&](auto& to) { to.OnQueryHistoryMessage(1, "5", 0, {}); }, {}},
      {[&](auto& to) { to.OnDownload(0, message, "a.wav"); },
       {{Key::OnYIMSDKDownLoad, {message, "a.wav"}}}},
      {[&](auto& to) { to.OnDownload(1, message, "a.wav"); }, {}},
      {[&](auto& to) { to.OnQueryRoomHistoryMessageFromServer(1, "17_3", 0, {}); },
       {{Key::OnYIMSDKQueryRoomHisMesFromSer, {1, int64_t{17}, 0, Messages{}}}}},
      {[&](auto& to) { to.OnSendMessageStatus(sent); },
       {{Key::OnYIMSDKSendMesStatus,
         {uint64_t{8}, 2, 1700000000u, true, 4, uint64_t{1800000000}}}}},
      {[&](auto& to) { to.OnSendAudioMessageStatus(sent, "b.wav", 12); },
       {{Key::OnYIMSDKSendAudioStatus,
         {uint64_t{8}, 2, "b.wav", 12, 1700000000u, true, 4, uint64_t{1800000000}}}}},
      {[&](auto& to) { to.OnPlayCompletion(0, "b.wav"); },
       {{Key::OnYIMSDKPlayCompletion, {0, "b.wav"}}}},
      {[&](auto& to) { to.OnGetForbiddenSpeakInfo(0, bans); },
       {{Key::OnYIMSDKGetForbiddenSpeakInfo, {0, bans}}}},
      {[&](auto& to) { to.OnAccusationResultNotify(2, "5", 1700000000); },
       {{Key::OnYIMSDKAccusationResultNotify, {"5", 2, 1700000000u}}}},
      {[&](auto& to) { to.OnBlockUser(0, "5", true); }, {{Key::OnYIMSDKBlockUser, {"5", true}}}},
      {[&](auto& to) { to.OnBlockUser(1, "5", true); }, {}},
      {[&](auto& to) { to.OnGetBlockUsers(0, {"5"}); }, {{Key::OnYIMSDKGetBlockUsers, {Ids{"5"}}}}},
      {[&](auto& to) { to.OnGetBlockUsers(1, {}); }, {}},
  };
  // Stepping after each case keeps its events apart from those of the next; the pointer difference
  // in the message is the index of the case that failed.
  for (const Case& one : cases) {
    service->tell(one.news);
    engine.step();
    EXPECT_EQ(TakeEvents(), one.heard) << "case " << &one - cases;
  }

  service->tell([](auto& to) { to.OnGetUserInfo(0, "5", {"level 3"}); });
  service->tell([](auto& to) { to.OnGetUserInfo(1, "5", {"level 3"}); });
  engine.step();
  // User info goes through the handler for texts, and the failed query adds nothing to it.
  EXPECT_THAT(textEvents, ElementsAre(std::pair(Key::OnYIMSDKGetUserInfo, Ids{"5", "level 3"})));
}

TEST_F(ChatTest, IsDrivenByTheRules) {
  Write("resources/framework/Release.lua", "");
  // SetUserInfo is called with a string and with a table, and the translation is handed to a Lua
  // callback. The rules answer a received message at once, from within the event.
  Write("resources/main.lua", R"(
    local chat = Client.YIMSDKManager.GetInstance()
    return {
      Start = function()
        chat:Init()
        chat:SetUserUid(42, 3)
        chat:Login()
        chat:SetUserInfo("level 3")
        chat:SetUserInfo({extra = "level 4"})
        chat:TranslateText("gate", "fr", "en", function(code, text, to, from)
          translated = table.concat({code, text, to, from}, " ")
        end)
      end,
      HandleSpecialEvent = function(id, values)
        if id ~= Client.LuaEventKey.OnYIMSDKRecMessage then return end
        heard = values[1].senderID .. " says " .. values[1].text
        chat:SendTextMessage(tonumber(values[1].senderID), Client.engine.ChatType.Private, "hello, too")
      end,
    }
  )");
  StartResourceMode();
  LuaManager::Instance()->Start();
  engine.step();
  service->tell([](auto& to) { to.OnRecvMessage(Hello()); });
  // Drops the calls made since the start, while the message still waits for the next step. What is
  // left afterwards is the reply alone.
  service->takeCalls();
  engine.step();
  EXPECT_EQ(Global("translated"), "0 gate fr en");
  EXPECT_EQ(Global("heard"), "5 says hello");
  EXPECT_EQ(service->takeCalls(), (Calls{{"sendText", "5", "Private", "hello, too", "", "1"}}));
}

}  // namespace
}  // namespace client
