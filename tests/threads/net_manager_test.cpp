/*
 * Drives the client's connection against a game server in the same process, through key exchange,
 * messages, cuts, silence, refusals, floods and pauses. Until runs frames of no length between its
 * checks, so game time passes only in explicit steps. The server sends the client's messages back,
 * and the handler collects them as "number:body". State changes gather as numbers in the Lua text
 * that TakeHeard reads and empties. A closing WorksAgain shows that a failure left nothing behind
 * that hinders the next connection.
 */
#include <numeric>

#include "client/core/uplayer_prefs.h"
#include "client/shell/fsm/fsm_login.h"
#include "tests/peers/content_server.h"
#include "tests/threads/net_test.h"

namespace client {
namespace {

using Texts = std::vector<std::string>;

TEST_F(NetTest, ExchangesKeysThenEnciphers) {
  UPlayerPrefs::SetInt("willLoginArea", 1001);
  Connect();
  EXPECT_FALSE(Net()->IsReady());
  ASSERT_TRUE(Until([] { return Net()->IsReady(); }));
  EXPECT_EQ(server.serverId(), 1001);
  // 4 tells of the attempt and 5 of the connection; 5 doesn't mean ready, as a server that never
  // answers the key exchange gets that far too.
  EXPECT_EQ(TakeHeard(), "4 5 ");
  for (int i = 0; i < 3; ++i) Net()->SendBytesMsg(7, engine::toBytes(std::to_string(i)));
  Net()->SendExplicit("");
  Net()->SendExplicit("hello");
  ASSERT_TRUE(Until([&] { return messages.size() == 4; }));
  // The first two letters of an explicit text travel as the message number, high byte first: 104 *
  // 256 + 101 = 26725, so "hello" comes back as "26725:llo". The empty text sends nothing, hence
  // four messages from five calls.
  uint16_t firstLetters = 'h' << 8 | 'e';
  EXPECT_EQ(messages, (Texts{"7:0", "7:1", "7:2", std::to_string(firstLetters) + ":llo"}));
  for (const auto& message : server.received()) EXPECT_TRUE(message.enciphered);

  Net()->DisconnectServer(DisconnectReason::Other);
  EXPECT_EQ(TakeHeard(), "3 ");
  Net()->SendBytesMsg(7, {});  // a message that is sent without a connection is dropped
  // The reason decides what the rules hear, 6 instead of 3, even when no connection is left to
  // close.
  Net()->DisconnectServer(DisconnectReason::TimeOut);
  EXPECT_EQ(TakeHeard(), "6 ");
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, AsksTheRulesForTheServerOfAStoredAccount) {
  UPlayerPrefs::SetString("willLoginAccount", "123456789012");
  LuaManager::Instance()->LoadString(
      "GameConstant = { GetServerID = function(account) return account % 1000 end }");
  ASSERT_TRUE(ConnectWhole());
  // 123456789012 % 1000 is 12, so the id came from the Lua function.
  EXPECT_EQ(server.serverId(), 12);
}

TEST_F(NetTest, LogsInToNoServerWithoutAnIdFromTheRules) {
  UPlayerPrefs::SetString("willLoginAccount", "123456789012");
  LuaManager::Instance()->LoadString("GameConstant = { GetServerID = function() return nil end }");
  engine.expectError("GameConstant.GetServerID gave no id");
  engine.expectError("hasn't answered the key exchange");
  Connect();
  ASSERT_TRUE(UntilState(ENetworkState::Connected));
  // Without an id the login is never sent, so the connection stays unanswered until the limit of
  // about 5 s of game time ends it.
  engine.step(5.1);
  EXPECT_EQ(TakeHeard(), "4 5 3 ");
  EXPECT_TRUE(server.received().empty());
}

TEST_F(NetTest, WhatComesBehindTheAnswerIsAMessageAtOnceOrInPieces) {
  const std::string behind = GameServer::frame(5, "first") + GameServer::frame(6, "");
  for (int most : {0, 7}) {
    server.behave({.most = most, .delay = most > 0, .behind = behind});
    messages.clear();
    ASSERT_TRUE(ConnectWhole());
    ASSERT_TRUE(Until([&] { return messages.size() == 2; }));
    // A body may be empty, and the message still counts.
    EXPECT_EQ(messages, (Texts{"5:first", "6:"}));
    Net()->DisconnectServer(DisconnectReason::Other);
  }
}

// A cut may fall into the login, its answer of 38 bytes, or a message of 11.
TEST_F(NetTest, SurvivesACutAtAnyByte) {
  const std::string behind = GameServer::frame(5, "hello");
  // 38 bytes of answer and 11 of message make 49, so the last round alone lets everything through.
  // One byte less must deliver no message at all, not a shortened one.
  for (int bytes = 0; bytes <= 49; ++bytes) {
    SCOPED_TRACE(bytes);
    server.behave({.cutAfter = bytes, .behind = behind});
    messages.clear();
    TakeHeard();
    Connect();
    ASSERT_TRUE(UntilState(ENetworkState::None));
    EXPECT_EQ(TakeHeard(), "4 5 3 ");
    // What had arrived whole comes before the news of the loss.
    EXPECT_EQ(messages, bytes == 49 ? Texts{"5:hello"} : Texts{});
  }
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, ASilentServerCountsAsLost) {
  engine.expectError("hasn't answered the key exchange");
  server.behave({.silent = true});
  Connect();
  // Real time moves here while the connection is still being made; it must not shorten the wait
  // that is measured below.
  engine.advanceReal(3);  // the key exchange has its own time
  ASSERT_TRUE(UntilState(ENetworkState::Connected));
  // 4.9 s are still within the limit, and 0.2 s more pass it.
  engine.step(4.9);
  EXPECT_EQ(Net()->State(), ENetworkState::Connected);
  engine.step(0.2);
  EXPECT_EQ(TakeHeard(), "4 5 3 ");
  EXPECT_TRUE(WorksAgain());
}

// The test waits longer and longer, until the answer arrives within such a frame, however slow the
// machine is.
TEST_F(NetTest, AnAnswerThatComesDuringALongFrameCounts) {
  for (int wait = 1; wait <= 4096 && !Net()->IsReady(); wait *= 2) {
    Net()->DisconnectServer(DisconnectReason::Other);
    Connect();
    ASSERT_TRUE(UntilState(ENetworkState::Connected));
    std::this_thread::sleep_for(std::chrono::milliseconds(wait));
    // The frame is longer than the limit of about 5 s. An answer that is already there must be
    // taken before the time is judged.
    engine.step(6);
  }
  EXPECT_TRUE(Net()->IsReady());
  const char* late = "hasn't answered the key exchange";
  // Whether an early, short wait ran into the limit depends on the machine, so the error is
  // expected only if it was logged.
  if (engine.logged(late)) engine.expectError(late);
}

TEST_F(NetTest, AnUnreachableHostEndsTheAttempt) {
  engine.expectError("NetModel.ConnectServer failed host:nowhere.invalid port:80");
  engine.expectError("NetModel.ConnectServer failed host:127.0.0.1 port:65537");
  engine.expectError("NetModel remote is null");
  // The temporary server is gone at the end of this statement, which leaves a port where nobody
  // listens.
  int closed = GameServer(seed).port();
  // The three fail in different ways: a refused connection, a name that can't be resolved, and a
  // port above 65535, which must not be cut down to 16 bits and tried as port 1.
  for (auto [host, port] :
       {std::pair("127.0.0.1", closed), {"nowhere.invalid", 80}, {"127.0.0.1", 65537}}) {
    SCOPED_TRACE(host);
    Net()->ConnectServer(host, port);
    EXPECT_TRUE(UntilState(ENetworkState::None));
    EXPECT_EQ(TakeHeard(), "4 3 ");
  }
  Net()->ConnectServer("192.0.2.1", 80);  // no server answers at this address
  engine.step(5.1);
  EXPECT_EQ(TakeHeard(), "4 3 ");
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, ARefusalEndsTheConnection) {
  // The refusal 0x1234 is logged in decimal, as 4660.
  engine.expectError("ProcessReceive error :4660");
  server.behave({.refusal = 0x1234});
  Connect();
  ASSERT_TRUE(UntilState(ENetworkState::None));
  EXPECT_EQ(messages, Texts{});
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, TheNextPlayerHearsNothingOfTheLastOnesServer) {
  ASSERT_TRUE(ConnectWhole());
  // Entering the login closes the connection that the last player left open.
  New<Vorn::Fsm::FsmLogin>()->Enter();
  EXPECT_EQ(Net()->State(), ENetworkState::None);
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, ImpossibleLengthsEndTheConnection) {
  engine.expectError("The server sent a message of ");
  // The lengths are given as raw bytes. The explicit counts are needed because a C string would
  // end at its first zero.
  for (const std::string& length :
       {std::string(4, '\0'), std::string("\0\0\0\1", 4), std::string(4, '\xff')}) {
    messages.clear();
    ASSERT_TRUE(ConnectWhole());
    // The good message in front must still reach the rules, while nothing behind the impossible
    // length may be read as one.
    server.sendBytes(GameServer::frame(5, "good") + length + "more");
    EXPECT_TRUE(UntilState(ENetworkState::None));
    EXPECT_EQ(messages, Texts{"5:good"});
  }
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, ConnectsAndClosesAThousandTimes) {
  for (int i = 0; i < 1000; ++i) {
    Connect();
    // Remainder 0 closes during the attempt, 1 as soon as the connection stands, and 2 with a
    // message that was handed over just before.
    if (i % 3 > 0) {
      ASSERT_TRUE(UntilState(ENetworkState::Connected));
    }
    if (i % 3 > 1) Net()->SendBytesMsg(1, Bytes(1000));
    Net()->DisconnectServer(DisconnectReason::Other);
  }
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, RulesMayCloseAndConnectInsideAHandler) {
  ASSERT_TRUE(ConnectWhole());
  TakeHeard();
  // The port goes in as a Lua global, since the raw string can't refer to C++ values.
  LuaManager::Instance()->LoadString("port = " + std::to_string(server.port()) + R"(
    Client.LuaManager.Instance.FunHandleMsg = function(number)
      heard = heard .. "message " .. number .. " "
      local net = Client.NetManager.Instance
      net:DisconnectServer(Client.DisconnectReason.Other)
      net:ConnectServer("127.0.0.1", port)
    end)");
  // Both messages and the cut belong to the old connection. Once the handler has closed it,
  // message 2 must not be delivered, nor may the cut be reported as a loss of the new connection.
  server.sendBytes(GameServer::frame(1, "") + GameServer::frame(2, ""));
  server.cut();
  ASSERT_TRUE(Until([&] { return Heard() == "message 1 3 4 5 " && Net()->IsReady(); })) << Heard();
  // More frames give late news of the old connection the chance to show up.
  engine.steps(3);
  EXPECT_EQ(Heard(), "message 1 3 4 5 ");
}

TEST_F(NetTest, AFailingHandlerCostsItsOwnMessageOnly) {
  engine.expectError("bad rule");
  ASSERT_TRUE(ConnectWhole());
  LuaManager::Instance()->FunHandleMsg = [this](uint16_t number, const Bytes&) {
    if (number == 1) throw std::runtime_error("bad rule");
    messages.push_back(std::to_string(number));
  };
  server.sendBytes(GameServer::frame(1, "") + GameServer::frame(2, ""));
  EXPECT_TRUE(Until([&] { return messages == Texts{"2"}; }));
}

// A large war on a weak phone floods the client like this.
TEST_F(NetTest, AFloodOfMessagesIsSpreadOverFramesInItsOrder) {
  ASSERT_TRUE(ConnectWhole());
  TakeHeard();
  constexpr int count = 500;
  std::vector<int> numbers;
  int inFrame = 0, most = 0;
  LuaManager::Instance()->FunHandleMsg = [&](uint16_t number, const Bytes&) {
    numbers.push_back(number);
    ++inFrame;
    // Each message pretends to take 5 ms of real time, so a frame that handles 5 has spent 25 ms
    // on them.
    engine.advanceReal(0.005);
  };
  std::string flood;
  for (int i = 0; i < count; ++i) flood += GameServer::frame(static_cast<uint16_t>(i), "");
  server.sendBytes(flood);
  server.cut();
  EXPECT_TRUE(Until([&] {
    // The condition is checked once between two frames, so this takes the count of a single frame
    // and starts the next at 0.
    most = std::max(most, std::exchange(inFrame, 0));
    return Net()->State() == ENetworkState::None;
  }));
  EXPECT_LE(most, 5);
  std::vector<int> all(count);
  std::iota(all.begin(), all.end(), 0);
  EXPECT_EQ(numbers, all);
  EXPECT_EQ(TakeHeard(), "3 ");  // the rules hear of the lost connection after the last message
}

TEST_F(NetTest, TheLineSlowsAServerThatIsTooFast) {
  ASSERT_TRUE(ConnectWhole());
  constexpr size_t count = 50;
  // 50 messages of 1 MiB are more than the line holds while no frame runs, so the sender has to
  // block until the client takes some.
  const std::string body(1 << 20, 'x');
  std::atomic<bool> isSent = false;
  std::thread sending([&] {
    for (size_t i = 0; i < count; ++i) server.send(1, body);
    isSent = true;
  });
  std::this_thread::sleep_for(std::chrono::milliseconds(300));  // a long frame of 300 ms
  EXPECT_FALSE(isSent);
  // This must not be an ASSERT: returning early would destroy a thread that hasn't been joined,
  // which ends the whole program.
  EXPECT_TRUE(Until([&] { return messages.size() == count; }));
  sending.join();
}

TEST_F(NetTest, KeepsSendingWhileTheApplicationIsPaused) {
  ASSERT_TRUE(ConnectWhole());
  for (int i = 0; i < 50; ++i) Net()->SendBytesMsg(1, Bytes(10000));
  // No frame runs until the pause is over, so the 500,000 bytes must leave without the help of the
  // main loop.
  engine::Loop::pause(true);
  while (server.received().size() < 50) std::this_thread::yield();
  engine::Loop::pause(false);
  EXPECT_TRUE(Until([&] { return messages.size() == 50; }));
}

TEST_F(NetTest, CarriesLongMessagesAndRefusesTooLongOnes) {
  engine.expectError("is too long to be sent");
  engine.expectError("Send bytes size is larger then 32768");
  ASSERT_TRUE(ConnectWhole());
  // 65529 bytes are the longest body that passes here; 65530 and 200000 are refused. The refused
  // ones must neither close the connection nor disturb the order of the others.
  for (size_t size : {60000, 65529, 200000, 65530, 60001, 3}) Net()->SendBytesMsg(1, Bytes(size));
  ASSERT_TRUE(Until([&] { return messages.size() == 4; }));
  std::vector<size_t> sizes;
  for (const auto& message : server.received()) sizes.push_back(message.body.size());
  EXPECT_EQ(sizes, (std::vector<size_t>{60000, 65529, 60001, 3}));

  // What the client receives may be far longer than what it may send.
  std::string large(3'000'000, 'x');
  server.send(2, large);
  ASSERT_TRUE(Until([&] { return messages.size() == 5; }));
  // EXPECT_EQ would print both texts of three million characters on a failure.
  EXPECT_TRUE(messages.back() == "2:" + large);
}

TEST_F(NetTest, NoticesTheNetworkComingAndGoing) {
  ASSERT_TRUE(ConnectWhole());
  TakeHeard();
  engine::device().reachability = engine::Reachability::None;
  engine.steps(7);
  EXPECT_EQ(TakeHeard(), "3 network 0 ");
  Connect();
  // Without a network an attempt isn't even announced, so no 4 is heard.
  EXPECT_EQ(TakeHeard(), "");
  engine::device().reachability = engine::Reachability::Mobile;
  engine.steps(7);
  EXPECT_EQ(TakeHeard(), "network 1 ");
  EXPECT_TRUE(WorksAgain());
}

TEST_F(NetTest, AsksForTheLengthOfAFileOnTheWeb) {
  ContentServer web(folder);
  Write("castle.bytes", std::string(70'000, 'x'));
  // Starts as true, so that the check below proves that a success clears it.
  bool hasError = true;
  EXPECT_EQ(Net()->GetNetObjSize(web.address() + "/package/castle.bytes", hasError), 70'000);
  EXPECT_FALSE(hasError);

  engine.expectError("HTTP status 404");
  engine.expectError("url 有问题 file:///etc/hosts");
  for (const std::string& wrong : {web.address() + "/nothing", std::string("file:///etc/hosts")}) {
    EXPECT_EQ(Net()->GetNetObjSize(wrong, hasError), 0);
    EXPECT_TRUE(hasError);
  }
}

}  // namespace
}  // namespace client
