#include <gmock/gmock.h>

#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/sdk/bvsdk_api.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/file.h"
#include "engine/device/bridge.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"
#include "tests/peers/content_server.h"

namespace client {
namespace {

using engine::Bridge;
using engine::JavaValue;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* publisher = Bvsdk::BvsdkAPI::bvsdkapiClassname;
constexpr const char* publisherScreens = Bvsdk::BvsdkAPI::bvsdkEngineWrapClassname;

// The facade on the sample's services. The rules note the events that they hear.
class SDK : public ClientTest {
 protected:
  SDK() {
    StartResourceMode();
    Bridge::answerFrom(engine::toText(engine::readFile("content/phone.json").value()));
    Write("resources/framework/Release.lua", "");
    Write("resources/main.lua", R"(
      heard, sdk = "", Client.SDKManager.Instance
      local function note(id, values)
        for i = 1, values.n or #values do id = id .. " " .. tostring(values[i]) end
        heard = heard .. id .. ";"
      end
      return { HandleEvent = note, HandleSpecialEvent = note }
    )");
  }

  void Start(const std::string& config) {
    Write("gameconfig.txt", config);
    LuaManager::Instance()->Start();
    sdk->Init();
  }
  // Runs a line of the rules, and the frames in which its answers come.
  std::string After(const std::string& code) {
    LuaManager::Instance()->LoadString(code);
    engine.steps(5);
    std::string heard = Global("heard");
    LuaManager::Instance()->LoadString("heard = ''");
    return heard;
  }
  // From now on a call of Java is answered with a message of the publisher's SDK.
  static void Answer(const char* java, const std::string& call, const std::string& message,
                     const std::string& text = "") {
    Bridge::answer(java, call, [=](const Bridge::Call&) {
      engine::Loop::sendText("BvsdkAPI", message, text);
      return JavaValue();
    });
  }
  static std::vector<std::string> Calls() {
    std::vector<std::string> names;
    for (const Bridge::Call& call : Bridge::takeCalls()) names.push_back(call.method);
    return names;
  }

  const Ref<SDKManager> sdk = SDKManager::Instance();
};

const char* const withPublisher = R"({"sdkType": 1})";

TEST_F(SDK, ALoginWithoutPublisherSucceedsAtOnce) {
  Start("{}");
  EXPECT_EQ(After("sdk:Login()"), "9150 false;");
  EXPECT_EQ(After("heard = sdk.appId .. sdk.appUid .. sdk.restoreCode .. sdk.appToken"),
            "nosdkTu7k-Rw3e-Qa9b");
}

TEST_F(SDK, APublishersLoginEndsWithOneEvent) {
  Start(withPublisher);
  After("");  // by now the SDK has started
  EXPECT_EQ(After("heard = tostring(sdk.appUid)"), "nil");
  EXPECT_EQ(After("sdk:Login()"), "9150 false;");
  UPlayerPrefs::SetString("LoginRoleListInfo", "of the account before");

  struct Case {
    const char *call, *message, *rules, *heard;
  };
  for (const Case& one : std::initializer_list<Case>{
           {"loginInit", "loginInitFail", "sdk:Login()", "9158;"},
           {"loginInit", "loginInitSuccess", "sdk:Login()", "9150 false;"},
           {"loginGetUser", "loginGetUserFail", "sdk:Login()", "9158;"},
           {"loginNewUser", "loginNewUserSuccess", "sdk.ClsSDK.bvsdkAPI:loginNewUser()",
            "9150 true;"},
           {"loginNewUser", "loginNewUserFail", "sdk.ClsSDK.bvsdkAPI:loginNewUser()", ""},
           {"loginRestoreUser", "loginRestoreUserSuccess",
            "sdk.ClsSDK.bvsdkAPI:loginRestoreUser('code')", "9150 true;"},
           {"loginRestoreUser", "loginRestoreUserFail",
            "sdk.ClsSDK.bvsdkAPI:loginRestoreUser('code')", "9162;"}}) {
    Answer(publisher, one.call, one.message, "why");
    EXPECT_EQ(After(one.rules), one.heard) << one.message;
  }
  EXPECT_FALSE(UPlayerPrefs::HasKey("LoginRoleListInfo"));
}

TEST_F(SDK, AnEarlyLoginWaitsForTheStart) {
  Bridge::answer(publisherScreens, "sdk_start", [](const Bridge::Call&) { return JavaValue(); });
  Start(withPublisher);
  Calls();
  EXPECT_EQ(After("sdk:Login() sdk:SetUserInfo(42, 7)"), "");
  EXPECT_EQ(After("heard = tostring(sdk.appUid) .. tostring(sdk.appToken)"), "nilnil");
  EXPECT_THAT(Calls(), IsEmpty());

  engine::Loop::sendText("BvsdkAPI", "onAutoFcmToken", "early");
  engine.step();
  engine::Loop::sendText("BvsdkAPI", "sdkInitSuccess", "");
  EXPECT_EQ(After(""), "9150 false;");
  EXPECT_THAT(Calls(), ElementsAre("loginInit", "loginGetUser"));
  EXPECT_EQ(After("heard = sdk.appUid .. sdk.pushToken"), "1000001early");
  EXPECT_EQ(After("sdk.ClsSDK.bvsdkAPI:fetchFcmToken()"), "9160 sample-push-token;");

  Calls();
  sdk->SetUserInfo(42, 7);
  EXPECT_THAT(Bridge::takeCalls().at(0).arguments, ElementsAre(JavaValue("7"), JavaValue("42")));
  EXPECT_EQ(sdk->playerUid(), 42);
}

TEST_F(SDK, AfterAFailedStartEachLoginStartsItAgain) {
  engine.expectError("BVSDK INIT FAIL");
  Answer(publisherScreens, "sdk_start", "sdkInitFail");
  Start(withPublisher);
  EXPECT_EQ(After("sdk:Login()"), "9158;");
  // Rules may try to log in again as soon as they hear of a failure.
  EXPECT_EQ(After("sdk:Login() heard = heard .. 'later '"), "later 9158;");

  Answer(publisherScreens, "sdk_start", "sdkInitSuccess");
  EXPECT_EQ(After("sdk:Login()"), "9150 false;");
}

TEST_F(SDK, AStartThatJavaRefusesHasFailedToo) {
  engine.expectError("no memory");
  engine.expectError("BVSDK INIT FAIL");
  Bridge::answer(publisherScreens, "sdk_start",
                 [](const Bridge::Call&) -> JavaValue { throw engine::BridgeError("no memory"); });
  Start(withPublisher);
  EXPECT_EQ(After("sdk:Login()"), "9158;");
}

TEST_F(SDK, TheConfigurationChoosesTheAdapterOnce) {
  UPlayerPrefs::SetInt("WebServerUrlIndex", 2);
  UPlayerPrefs::SetInt("IsExamineServer", 1);
  Start(R"({"sdkType": 2, "CDNUrl": "https://example.org"})");
  EXPECT_EQ(sdk->sdkType, ESDKType::NOSDK);
  EXPECT_EQ(sdk->GameConfig->CDNUrl, "https://example.org");
  EXPECT_EQ(UPlayerPrefs::GetInt("WebServerUrlIndex"), 2);
  EXPECT_EQ(UPlayerPrefs::GetInt("IsExamineServer"), 0);

  Ref<SDKBase> adapter = sdk->ClsSDK;
  UPlayerPrefs::SetInt("IsExamineServer", 1);
  sdk->Init();
  EXPECT_EQ(sdk->ClsSDK, adapter);
  EXPECT_EQ(UPlayerPrefs::GetInt("IsExamineServer"), 1);
}

TEST_F(SDK, ABrokenConfigurationGivesTheGlobalOne) {
  engine.expectError("GameConfig is null, load default global");
  engine.expectError("gameconfig.txt");
  for (const char* text : {"", "{", "[]"}) {
    Write("gameconfig.txt", text);
    auto manager = New<SDKManager>();
    manager->Init();
    EXPECT_EQ(manager->GameConfig->CDNUrl, Settings::Text("defaultCdnUrl")) << text;
    EXPECT_EQ(manager->GameConfig->AppType, "Global");
    EXPECT_TRUE(manager->isSdkLogin());
  }
}

TEST_F(SDK, TheDeviceIsReachedThroughJava) {
  Start("{}");
  sdk->VibrateOnce(200, 0.5f);  // without effect, since nobody holds the device
  EXPECT_THAT(Calls(), IsEmpty());

  auto activity = New<engine::JavaObject>("Activity");
  Bridge::setActivity(activity);
  sdk->VibrateOnce(200, 0.5f);
  EXPECT_THAT(Bridge::takeCalls().at(0).arguments,
              ElementsAre(JavaValue(activity), JavaValue(int64_t{200}), JavaValue(127)));
  EXPECT_EQ(After("sdk.canVibrate = false sdk:VibrateOnce(200, 1)"), "");
  EXPECT_THAT(Calls(), IsEmpty());
  EXPECT_EQ(UPlayerPrefs::GetInt("CanVibrate", 1), 0);

  After("sdk:CallJavaFunc('goReview', {sdk:GetCurActivity(), 5, 5000000000, 1.5, 'x', true})");
  EXPECT_THAT(Bridge::takeCalls().at(0).arguments,
              ElementsAre(JavaValue(activity), JavaValue(5), JavaValue(int64_t{5'000'000'000}),
                          JavaValue(1.5), JavaValue("x"), JavaValue(true)));

  EXPECT_EQ(sdk->GetDeviceSafeArea(), 0);
  Bridge::answerFrom(R"({"com.vorn.notch.NotchUtils": {"hasNotch": true, "getNotchHeight": 80}})");
  EXPECT_EQ(sdk->GetDeviceSafeArea(), 80);

  EXPECT_EQ(sdk->GetAndroidVersion(), 33);
  After("version = sdk:CallJavaFuncWithReturn('getOsVersion', {})");
  EXPECT_EQ(Global<int>("version"), 33);
  engine.expectError("callSdk error:");
  Bridge::answerFrom(R"({"com.vorn.vornsdk.VornSDK": {"getOsVersion": "unknown"}})");
  EXPECT_EQ(sdk->GetAndroidVersion(), 0);
}

TEST_F(SDK, TheRulesHearTheAnswersOfWebServers) {
  Start("{}");
  Write("list", "hello");
  ContentServer server(folder + "/package");
  engine::TestEngine::finishAll = true;
  After("address = '" + server.address() + "'");
  EXPECT_EQ(After("sdk:SendWebRequest(7, address .. '/list', '', true, 'mine')"),
            "9155 7 true hello mine;");
  EXPECT_EQ(After("sdk:SendWebRequest(8, address .. '/list', '{}', true, nil)"),
            "9155 8 true hello nil;");
  EXPECT_EQ(After("sdk:SendWebRequest(9, address .. '/list', '[1]', false, 5)"),
            "9155 9 true hello 5;");
  server.fault("/none", ContentServer::Fault::Status, 404);
  engine.expectError("http error HTTP status 404 trouble");
  EXPECT_EQ(After("sdk:SendWebRequest(10, address .. '/none', '', false, nil)"),
            "9155 10 false HTTP status 404 nil;");
  EXPECT_THAT(server.requests(),
              ElementsAre("GET /list", "GET /list {}", "POST /list [1]", "POST /none"));
}

TEST_F(SDK, ThePublishersBridgeSpeaksUnderOneName) {
  Write("resources/BvsdkAPI.asset", R"({"class": "BVSDKData", "debugOn": false})");
  Start(withPublisher);
  Ref<Bvsdk::BvsdkAPI> api = Bvsdk::BvsdkAPI::Instance();
  EXPECT_TRUE(engine.logged("BvsdKAPIEngine v1.0:sdkStart"));
  EXPECT_THAT(Calls(), ElementsAre("getSdkVersion", "setDebug", "sdk_start"));
  api->isDebug = false;
  api->sdkStart();
  api->logLevel(12, 2);
  std::vector<Bridge::Call> calls = Bridge::takeCalls();
  ASSERT_EQ(calls.size(), 3u);  // the third call, for the version, wasn't made
  EXPECT_THAT(calls[0].arguments, ElementsAre(JavaValue(false)));
  EXPECT_THAT(calls[2].arguments, ElementsAre(JavaValue(12), JavaValue("level_guild")));

  EXPECT_EQ(After("local api = Client.Bvsdk.BvsdkAPI "
                  "heard = api.bvsdkapiClassname .. ' ' .. api.BVlevelType.level_guild"),
            std::string(publisher) + " 2");

  Answer(publisher, "logLevel", "logLevelFail", "why");
  After("Client.Bvsdk.BvsdkAPICallback.logLevelFailCallback:Add(function(text) heard = text end)");
  EXPECT_EQ(After("sdk:LogLevel(1, 0)"), "why");
  Calls();

  engine.expectError("ERROR: Multiple BVSDK Instance Found");
  Weak<engine::SceneObject> second = engine::createObject("BvsdkAPI");
  second->add<Bvsdk::BvsdkAPI>();
  EXPECT_EQ(second, none);
  EXPECT_EQ(Bvsdk::BvsdkAPI::Instance(), api);
  EXPECT_THAT(Calls(), IsEmpty());
}

}  // namespace
}  // namespace client
