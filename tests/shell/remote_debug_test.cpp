#include "client/shell/devtools/remote_debug.h"

#include <future>

#include "client/core/crypt.h"
#include "client/core/settings.h"
#include "engine/web/http.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

struct RemoteDebugTest : ShellTest {
  RemoteDebugTest() {
    RemoteDebug::Enabled = true;
    RemoteDebug::Instance()->Port = 0;
  }
  ~RemoteDebugTest() override { RemoteDebug::Enabled = false; }

  // Posts a chunk, and answers the status and body; 0 without an answer. Frames pass meanwhile.
  std::pair<int, std::string> Post(const std::string& body) {
    auto peer = std::async(std::launch::async, [&] {
      std::pair<int, std::string> answer;
      engine::HttpTransfer transfer;
      transfer.url = "http://127.0.0.1:" + std::to_string(RemoteDebug::Instance()->Port);
      transfer.body = engine::toBytes(body);
      transfer.began = [&](const engine::HttpAnswer& head) {
        answer.first = head.status;
        return true;
      };
      transfer.receive = [&](std::string_view piece) {
        answer.second += piece;
        return true;
      };
      transfer.run();
      return answer;
    });
    while (peer.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) engine.step();
    return peer.get();
  }
  std::pair<int, std::string> Run(const std::string& code) {
    return Post(Crypt::Base64Encode(engine::toBytes(code)));
  }
  using Answer = std::pair<int, std::string>;
};

TEST_F(RemoteDebugTest, RunsWhatIsPostedAndAnswersWithTheResults) {
  Start();
  engine.steps(2);
  EXPECT_EQ(Run("return 1, 'a'"), Answer(200, "1\na\n"));
  EXPECT_EQ(Run("posted = 7"), Answer(200, "OK"));
  EXPECT_EQ(Run("return posted --" + std::string(5000, 'x')), Answer(200, "7\n"));
  EXPECT_EQ(Post("%%%"), Answer(200, ""));
  auto [status, text] = Run("error('no such hero')");
  EXPECT_EQ(status, 404);
  EXPECT_TRUE(text.starts_with("在接收数据时发生错误:")) << text;
  EXPECT_NE(text.find("no such hero"), std::string::npos) << text;
}

TEST_F(RemoteDebugTest, ListensAgainOnTheSamePortAfterAPause) {
  Start();
  engine.steps(2);
  engine::Loop::pause(true);
  engine.step();
  EXPECT_EQ(Run("return 1").first, 0);
  engine::Loop::pause(false);
  engine.step();
  EXPECT_EQ(Run("return 1").first, 200);
  // A request that is still waiting when the listener stops gets no answer.
  EXPECT_EQ(Run("Client.RemoteDebug.Instance:Stop()").first, 0);
}

TEST_F(RemoteDebugTest, OpensNothingUnlessItIsSwitchedOn) {
  RemoteDebug::Enabled = false;
  RemoteDebug::Instance()->StartListen();
  EXPECT_FALSE(RemoteDebug::Instance()->IsListening());
  RemoteDebug::Enabled = true;
  engine.expectError("Remote debugging on port 0 of \"remoteDebugAddress\": ");
  Settings::Set("remoteDebugAddress", "nowhere");
  RemoteDebug::Instance()->StartListen();
  EXPECT_FALSE(RemoteDebug::Instance()->IsListening());
}

}  // namespace
}  // namespace client
