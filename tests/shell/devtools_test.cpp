/*
 * Checks the developer tools against a real HTTP server on the local machine and an engine that is
 * stepped by hand. Shader lines from the native log pass through the collector and arrive at the
 * Peer as build requests, long chat messages arrive there in pieces, and profiler captures run on
 * engine time. Sending takes time, so the tests step the engine or wait for the pool before they
 * look at what the Peer holds.
 */
#include <ctime>
#include <mutex>

#include "client/core/crypt.h"
#include "client/core/settings.h"
#include "client/core/ufile.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/devtools/debug_tools.h"
#include "client/shell/devtools/listener_android_native_log.h"
#include "client/shell/devtools/profiler_utils.h"
#include "engine/base/pool.h"
#include "engine/device/bridge.h"
#include "engine/frame/debug.h"
#include "engine/frame/time.h"
#include "engine/web/http_listener.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using Texts = std::vector<std::string>;

// A server that notes what it gets.
class Peer {
 public:
  // Port 0 lets the system choose a free port, so Address() has to ask the listener for the real
  // one.
  Peer() { listener_.start("127.0.0.1", 0); }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(listener_.port()); }
  // Hands over the requests and leaves the list empty, so each call tells only what came since the
  // last one.
  std::vector<engine::HttpRequest> Take() {
    std::lock_guard held(lock_);
    return std::exchange(requests_, {});
  }
  std::atomic<int> status = 200;

 private:
  std::mutex lock_;
  std::vector<engine::HttpRequest> requests_;
  // Declared last, so it is built after the lock, the list and the status that its handler uses,
  // and is destroyed before them.
  engine::HttpListener listener_{[this](const auto& exchange) {
    std::lock_guard held(lock_);
    requests_.push_back(exchange->request);
    exchange->response.status = status;
  }};
};

struct ShaderCollector : ShellTest {
  ShaderCollector() {
    engine::TestEngine::finishAll = true;
    Settings::Set("buildServerAddress", peer.Address());
    // The token, and the account below, hold characters that a URL must escape: "a&b" has to
    // arrive as a%26b and "player 1" as player%201.
    Settings::Set("buildServerUser", "admin");
    Settings::Set("buildServerPassword", "p@ss:word");
    Settings::Set("buildServerToken", "a&b");
    UPlayerPrefs::SetString("willLoginAccount", "player 1");
    // A record is shader*pass*stage*keywords. The two lines end differently, with \r\n and with
    // nothing, and the first must still be recognised without its line end.
    Write("shaderCompiled.txt", "Known*Forward*vertex*FOG\r\nOld*a*b*c");
    for (const char* stage : {"A", "B", "C"}) {
      Write(std::string("shaderCompiledStage") + stage + ".txt", "Staged*Forward*vertex*FOG");
    }
    engine::Bridge::answer("com.vorn.logcat.CatchLogformNative", "RunLogCatFilter",
                           [](const auto&) { return engine::JavaValue(); });
    // The switch is static, so the destructor turns it off again for the tests that follow.
    ListenerAndroidNativeLog::isOpenFun = true;
  }
  ~ShaderCollector() override { ListenerAndroidNativeLog::isOpenFun = false; }

  void StartCollecting() {
    ListenerAndroidNativeLog::CreateListener();
    engine.steps(3);
  }
  // Sends one line as the native log would. Compile("One") should become the record
  // One*Forward*vertex*FOG.
  void Compile(const std::string& shader) {
    engine::Loop::sendText(
        "LogCatchFromNative", "NativeLogMessageReceived",
        "I/log: Compiled shader: " + shader + ", pass: Forward, stage: vertex, keywords FOG");
    engine.step();
  }
  // The uploads that the server got, after enough time for the next one.
  Texts Uploads() {
    engine.steps(40);
    Texts targets;
    for (const engine::HttpRequest& request : peer.Take()) targets.push_back(request.target);
    return targets;
  }
  // Builds the request target that is expected for a job. Records are joined by | before they are
  // escaped, so a whole batch is one parameter.
  static std::string Upload(const std::string& job, const std::string& records) {
    return "/job/Pelgo/job/" + Crypt::UrlEncode(job) +
           "/buildWithParameters?token=a%26b&&mergesvcstr=" + Crypt::UrlEncode(records) +
           "&&username=player%201";
  }
  std::string Saved() {
    return UFile::ReadFileStr(ListenerAndroidNativeLog::save_temp_Compiled_file());
  }

  Peer peer;
};

TEST_F(ShaderCollector, SendsNewShadersTogetherAndAgainAfterAFailure) {
  StartCollecting();
  // The server refuses the first upload, so its records must stay in the queue.
  peer.status = 500;
  Compile("One");
  Compile("Two");
  // Stands in shaderCompiled.txt already and is therefore missing from the upload.
  Compile("Known");
  // The first line lacks the "I/log: " in front, the second the labels of its fields; neither may
  // yield a record.
  for (const char* other :
       {"Compiled shader: X, pass: a, stage: b, keywords c", "I/log: Compiled shader: X, a, b"}) {
    engine::Loop::sendText("LogCatchFromNative", "NativeLogMessageReceived", other);
  }
  const std::string both = "One*Forward*vertex*FOG|Two*Forward*vertex*FOG";
  EXPECT_EQ(Uploads(), Texts{Upload("Pelgo-Auto-MergeSVC", both)});
  peer.status = 200;
  Compile("Zero");
  // The refused records come again, ahead of the new one and in the same request. Once the server
  // has accepted them, nothing is left to send.
  EXPECT_EQ(Uploads(), Texts{Upload("Pelgo-Auto-MergeSVC", both + "|Zero*Forward*vertex*FOG")});
  EXPECT_EQ(Uploads(), Texts{});
}

TEST_F(ShaderCollector, ATutorialStageGetsItsOwnAndLeavesTheOthersWaiting) {
  Start();
  engine.steps(2);
  // The replaced call answers 3, which makes the collector work for STAGEC.
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.LuaManager, 'CallLuaIntFunc', function() return 3 end)");
  StartCollecting();
  // The three shaders differ in the lists that know them: Known is only in the general list,
  // Staged only in the lists of the stages, New in none. So the stage's job gets Known and New,
  // one request each, and the general job gets New and Staged together.
  Compile("Known");
  Compile("New");
  Compile("Staged");
  const std::string stage = ListenerAndroidNativeLog::STAGEC;
  EXPECT_EQ(
      Uploads(),
      (Texts{Upload(stage, "Known*Forward*vertex*FOG"), Upload(stage, "New*Forward*vertex*FOG"),
             Upload("Pelgo-Auto-MergeSVC", "New*Forward*vertex*FOG|Staged*Forward*vertex*FOG")}));
}

TEST_F(ShaderCollector, KeepsWhatWaitsThroughAPause) {
  StartCollecting();
  Compile("One");
  Compile("Two");
  // A pause writes the waiting records to the file, as the game may not come back; going on
  // empties the file again.
  engine::Loop::pause(true);
  engine.step();
  const std::string both = "One*Forward*vertex*FOG|Two*Forward*vertex*FOG";
  EXPECT_EQ(Saved(), both);
  engine::Loop::pause(false);
  engine.step();
  EXPECT_EQ(Saved(), "");
  // Sends and discards what still waits, so that the count at the end covers only the restored
  // records.
  Uploads();

  // With the old object gone, a new listener has to start from the file alone. No shader is
  // compiled after that, so the one request can only come from the saved records.
  engine::destroyNow(engine::findObject("LogCatchFromNative"));
  UFile::CreateFile(ListenerAndroidNativeLog::save_temp_Compiled_file(), both);
  StartCollecting();
  EXPECT_EQ(peer.Take().size(), 1u);
}

TEST(DebugTools, CutsLongMessagesIntoFivePieces) {
  CheckedEngine engine;
  Peer peer;
  Settings::Set("chatRobotAddress", peer.Address());
  // Sends a message and returns the length in bytes of each piece that arrived. The pool does the
  // sending, so the wait must come before Take().
  auto sizes = [&](const std::string& message) {
    DebugTools::Instance()->SendMsgToWechat(message, DebugTools::WechatRoom::NoticeRoom);
    engine::waitForPool();
    std::vector<size_t> sizes;
    for (const engine::HttpRequest& request : peer.Take()) {
      auto json = engine::parseJson(request.body);
      sizes.push_back(json["text"]["content"].GetStringLength());
    }
    return sizes;
  };
  using Sizes = std::vector<size_t>;
  EXPECT_EQ(sizes(""), Sizes{});
  // Pieces hold at most 3800 bytes: 8000 = 3800 + 3800 + 400. A quote takes two bytes once it is
  // escaped in JSON, and these sizes show that the cut counts the plain text.
  EXPECT_EQ(sizes(std::string(8000, '"')), (Sizes{3800, 3800, 400}));
  // Five pieces carry 19000 bytes; the last 1000 are dropped.
  EXPECT_EQ(sizes(std::string(20000, '\n')), Sizes(5, 3800));
  // 3799 bytes of x leave room for one more, but the emoji takes four in UTF-8. It moves to the
  // next piece as a whole instead of being split.
  EXPECT_EQ(sizes("x" + std::string(3798, 'x') + "😀"), (Sizes{3799, 4}));

  // Thirty messages sent without a wait must arrive in the order of writing, although the pool
  // sends them.
  Texts written, arrived;
  for (int i = 0; i < 30; ++i) {
    written.push_back(std::to_string(i));
    DebugTools::Instance()->SendMsgToWechat(written.back(), DebugTools::WechatRoom::NoticeRoom);
  }
  engine::waitForPool();
  for (const engine::HttpRequest& request : peer.Take()) {
    arrived.push_back(engine::parseJson(request.body)["text"]["content"].GetString());
  }
  EXPECT_EQ(arrived, written);

  engine.expectError("no address");
  DebugTools::Instance()->SendMsgToWechat("a", DebugTools::WechatRoom(1));
  engine.expectError("connect");
  // Nothing listens on this port, so the failed connection becomes an error line and no exception.
  Settings::Set("chatRobotAddress", "http://127.0.0.1:1");
  EXPECT_EQ(sizes("a"), Sizes{});
}

struct Profiler : ClientTest {
  // Moves time on by half a second and returns the newest label, or an empty text if none was
  // drawn.
  std::string Label() {
    engine.step(0.5);
    Texts labels = engine::DebugDisplay::takeLabels();
    return labels.empty() ? "" : labels.back();
  }
};

TEST_F(Profiler, CapturesFiveSecondsWithACountdown) {
  ProfilerUtils::BeginRecord();
  EXPECT_TRUE(engine::profiler().binaryLog);
  EXPECT_EQ(Label(), "<size=50><color=blue><size=40>开始记录Profiler日志4</size></color></size>");
  // Label() took half a second and these steps take four, so the log is still on at 4.5 seconds;
  // the next step reaches five and ends it.
  engine.steps(8, 0.5);
  EXPECT_TRUE(engine::profiler().binaryLog);
  engine.step(0.5);
  EXPECT_FALSE(engine::profiler().binaryLog);
  // Before the capture's file exists, reading throws. The file's name is the log's name with .raw
  // added.
  EXPECT_THROW(ProfilerUtils::InternalBehaviour::ReadFile(), FileNotFound);
  UFile::CreateFile(engine::profiler().logFile + ".raw", "capture");
  EXPECT_EQ(ProfilerUtils::InternalBehaviour::ReadFile(), engine::toBytes("capture"));

  // The next capture may begin in the frame in which the last one ends.
  ProfilerUtils::BeginRecord();
  ProfilerUtils::EndRecord();
  ProfilerUtils::BeginRecord();
  // The end of the first capture must not switch off the second one in this step.
  engine.step();
  EXPECT_TRUE(engine::profiler().binaryLog);
}

TEST_F(Profiler, FilesAreNamedByATwelveHourClock) {
  for (int hour : {2, 14}) {
    std::tm time{};
    // tm_year counts from 1900 and tm_mon from 0, so this is 31 May 2024; tm_isdst = -1 lets
    // mktime find out about summer time itself.
    time.tm_year = 124;
    time.tm_mon = 4;
    time.tm_mday = 31;
    time.tm_hour = hour;
    time.tm_min = 5;
    time.tm_isdst = -1;
    engine::Time::setCalendar(std::mktime(&time));
    ProfilerUtils::BeginRecord();
    // Hours 2 and 14 both become 02, so captures taken twelve hours apart share one name.
    EXPECT_EQ(engine::profiler().logFile, folder + "/data/profiler_20240531020500");
    ProfilerUtils::EndRecord();
  }
}

}  // namespace
}  // namespace client
