/*
 * Sets up the platform services and is the way to them for the rules. Init reads the
 * configuration, chooses the publisher from it, creates the listener for the back key and loads
 * stored settings. Account, login and logging calls go on to ClsSDK, so they need LoadSDK to have
 * run. Calls by name into Java convert arguments and answers, and turn a failure into a log line
 * and a neutral value. Web requests run as coroutines and report to the rules with the code and
 * data that the caller gave.
 */
#include "client/shell/sdk/sdk_manager.h"

#include <filesystem>

#include "client/assets/asset_path_helper.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/settings.h"
#include "client/core/threads/task_manager.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/devtools/remote_debug.h"
#include "client/shell/sdk/bvsdk.h"
#include "client/shell/sdk/nosdk.h"
#include "client/shell/sdk/push_manager.h"
#include "client/shell/sdk/sdk_event_listener.h"
#include "client/shell/sdk/yim_sdk_manager.h"
#include "engine/base/unread_members.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"
#include "engine/web/web.h"

namespace client {
namespace {

Ref<GameConfig> ReadGameConfig() {
  Ref<GameConfig> config;
  // The assignment to config is the last step, so a failure anywhere before it leaves config null.
  // LoadGameConfig takes that as the sign to use the defaults.
  engine::guarded("gameconfig.txt", [&] {
    using Vorn::Res::AssetPathHelper;
    std::string file = AssetPathHelper::MakeStreamingLoadPath("gameconfig.txt");
    auto request = New<engine::WebRequest>(AssetPathHelper::ConvertToWWWPath(file));
    request->send();
    // Waits on the spot instead of suspending, because Init needs the configuration for its very
    // next step, the choice of the SDK.
    engine::waitNow(request);
    if (request->failed()) throw engine::Error(request->error());
    // On a development machine the file is written by hand, and may misspell a name.
    const bool byHand =
        std::filesystem::is_directory(engine::device().dataFolder + "/Works/Resources");
    config = engine::fromHandWritten<GameConfig>(request->text(), byHand ? file : "");
  });
  return config;
}

Ref<GameConfig> GlobalConfig() {
  auto config = New<GameConfig>();
  config->sdkType = static_cast<int>(ESDKType::BVSDK);
  config->AppType = "Global";
  // The type and AppType are set before this, so they hold even if the settings can't be read. If
  // the first text throws, the second isn't read and stays empty.
  engine::guarded("Default configuration", [&] {
    config->CDNUrl = Settings::Text("defaultCdnUrl");
    config->iOSAppID = Settings::Text("iosAppId");
  });
  return config;
}

// A value for Java. Lua has one kind of whole numbers, and Java's methods mostly take
// the shorter one.
engine::JavaValue ToJava(const Value& value) {
  if (value.IsNone()) return {};
  if (value.Is<bool>()) return value.As<bool>();
  if (value.Is<std::string>()) return value.As<std::string>();
  if (value.Is<float>() || value.Is<double>()) return value.As<double>();
  if (value.Is<Ref<engine::JavaObject>>()) return value.As<Ref<engine::JavaObject>>();
  auto number = value.As<int64_t>();
  // 5 goes to Java as a 32-bit number, 3000000000 as a 64-bit one. A Java method that takes a long
  // may therefore be handed a shorter number.
  if (std::in_range<int32_t>(number)) return static_cast<int32_t>(number);
  return number;
}

std::vector<engine::JavaValue> ToJava(const Args& args) {
  std::vector<engine::JavaValue> arguments;
  for (const Value& value : args) arguments.push_back(ToJava(value));
  return arguments;
}

// Calls something in Java. A call that fails is logged, and answers the neutral value.
template <class Call>
auto Guarded(Call call) -> decltype(call()) {
  try {
    return call();
  } catch (const std::exception& failure) {
    Logger::LogError(std::string("callSdk error:") + failure.what());
    // Gives 0, false or a null reference, according to the type of the call, and is valid for void
    // too. Callers can't tell this from a real answer of the same value.
    return decltype(call())();
  }
}

template <class T>
T AskJava(const std::string& method, std::vector<engine::JavaValue> args) {
  return Guarded(
      [&] { return engine::Bridge::ask<T>(SDKManager::vornSDKClass, method, std::move(args)); });
}

Value FromJava(const engine::JavaValue& answer) {
  return std::visit(
      []<class T>(const T& value) -> Value {
        // A call without an answer holds std::monostate, which becomes none for the rules; the
        // other kinds are passed on as they are.
        if constexpr (std::is_same_v<T, std::monostate>)
          return none;
        else
          return value;
      },
      answer);
}

}  // namespace

LUA_EXPOSE(GameConfig);

void SDKManager::Init() {
  LUA_METHOD(Init);
  if (!isInited_) {
    // The configuration comes first because LoadSDK reads sdkType from it. The flag is set only
    // after both, so if one of them throws, a later Init tries again.
    LoadGameConfig();
    LoadSDK();
    isInited_ = true;

    // A listener left from before is removed first; with two of them, one press of the back key
    // would reach the rules twice.
    engine::destroy(goListener_.lock());
    Ref<engine::SceneObject> listener = engine::createObject("SDKEventListener");
    listener->add<SDKEventListener>();
    goListener_ = listener;

    // Vibration is on until the player turns it off. Any stored number other than 1 counts as off.
    canVibrate_ = UPlayerPrefs::GetInt("CanVibrate", 1) == 1;
    if (UPlayerPrefs::GetInt("WebServerUrlIndex") == 0)
      UPlayerPrefs::SetInt("WebServerUrlIndex", 1);
    // Written at each first Init, so a value stored in an earlier run doesn't carry over.
    UPlayerPrefs::SetInt("IsExamineServer", 0);
    RemoteDebug::Instance()->StartListen();
  }
  // Outside the block above, so chat is initialized on every call of Init, not just the first. The
  // guard keeps a failure there from stopping the start.
  engine::guarded("Chat", [] { YIMSDKManager::GetInstance()->Init(); });
}

void SDKManager::LoadGameConfig() {
  LUA_METHOD(LoadGameConfig);
  GameConfig = ReadGameConfig();
  if (GameConfig) return;
  Logger::LogError("GameConfig is null, load default global");
  // From here on GameConfig isn't null, which LoadSDK relies on when it reads sdkType without a
  // check.
  GameConfig = GlobalConfig();
}

void SDKManager::LoadSDK() {
  LUA_METHOD(LoadSDK);
  // Any number other than that of BVSDK means no publisher, so an unknown value still leaves a
  // usable ClsSDK. The member sdkType holds the choice made, while GameConfig keeps the number as
  // it was read.
  bool publisher = GameConfig->sdkType == static_cast<int>(ESDKType::BVSDK);
  sdkType = publisher ? ESDKType::BVSDK : ESDKType::NOSDK;
  // The cast gives both branches a common type; without it, the references to two different
  // classes wouldn't fit into one conditional.
  ClsSDK = publisher ? Ref<SDKBase>(New<BVSDK>()) : New<NOSDK>();
  ClsSDK->Init();
}

std::string SDKManager::appId() const { LUA_GET(appId, ClsSDK->GetAppId()); }
std::optional<std::string> SDKManager::appUid() const { LUA_GET(appUid, ClsSDK->GetAppUid()); }

std::optional<std::string> SDKManager::appToken() const {
  LUA_GET(appToken);
  return ClsSDK->GetAppToken();
}

std::optional<std::string> SDKManager::restoreCode() const {
  LUA_GET(restoreCode);
  return ClsSDK->GetRestoreCode();
}

std::string SDKManager::pushToken() const { LUA_GET(pushToken, ClsSDK->GetRemotePushToken()); }
int64_t SDKManager::playerUid() const { LUA_GET(playerUid, ClsSDK->GetUserUid()); }

void SDKManager::VisitWeb(const std::string& url) {
  LUA_METHOD(VisitWeb, url);
  ClsSDK->VisitWeb(url);
}

void SDKManager::Login() {
  LUA_METHOD(Login);
  ClsSDK->Login();
}

void SDKManager::SetUserInfo(int64_t uid, int serverGroup) {
  LUA_METHOD(SetUserInfo, uid, serverGroup);
  ClsSDK->SetUserInfo(uid, serverGroup);
}

void SDKManager::LogLevel(int level, int type) {
  LUA_METHOD(LogLevel, level, type);
  ClsSDK->LogLevel(level, type);
}

void SDKManager::LogCustomEvent(const std::string& key, const std::string& param) {
  LUA_METHOD(LogCustomEvent, key, param);
  ClsSDK->LogCustomEvent(key, param);
}

bool SDKManager::isSdkLogin() const { LUA_GET(isSdkLogin, sdkType == ESDKType::BVSDK); }
bool SDKManager::isDebugVersion() const { LUA_GET(isDebugVersion, false); }

bool SDKManager::IsSimulator() const {
  LUA_GET(IsSimulator);
  // Both ids must be 0. A device that reports just one of them counts as real.
  return engine::device().graphicsId == 0 && engine::device().graphicsVendor == 0;
}

int SDKManager::runPlatform() const {
  LUA_GET(runPlatform);
  switch (engine::device().platform) {
    case engine::Platform::Android: return 1;
    case engine::Platform::Ios: return 0;
    default: return -1;
  }
}

std::string SDKManager::runPlatformStr() const {
  LUA_GET(runPlatformStr);
  switch (engine::device().platform) {
    case engine::Platform::Android: return "android";
    case engine::Platform::Ios: return "ios";
    default: return "pc";
  }
}

void SDKManager::QuitGame() {
  LUA_METHOD(QuitGame);
  engine::Loop::quit();
}

bool SDKManager::canVibrate() const { LUA_GET(canVibrate, canVibrate_); }

void SDKManager::canVibrate(bool value) {
  LUA_SET(canVibrate, value);
  canVibrate_ = value;
  // Stored at once as 1 or 0, the form that Init reads back at the next start.
  UPlayerPrefs::SetInt("CanVibrate", value ? 1 : 0);
}

void SDKManager::VibrateOnce(int64_t time, float amp) {
  LUA_METHOD(VibrateOnce, time, amp);
  if (!canVibrate_) return;
  if (auto activity = GetCurActivity()) {
    // An amp from 0 to 1 is scaled to the range up to 255 that Android uses, so 1 gives 255. The
    // time is passed as a 64-bit number, without the narrowing that ToJava does.
    AskJava<void>("vibrateOnce", {activity, time, engine::toInt(amp * 255)});
  }
}

void SDKManager::StopVibrate() {
  LUA_METHOD(StopVibrate);
  // canVibrate_ isn't asked here, so a vibration that is still running can be stopped after the
  // setting has been turned off.
  if (auto activity = GetCurActivity()) AskJava<void>("vibrateCancel", {activity});
}

double SDKManager::GetRemainStorage() {
  LUA_METHOD(GetRemainStorage);
  // 0 may mean that the call failed as well as that no space is left; the log tells which.
  return AskJava<double>("GetFreeDisk", {});
}

int SDKManager::GetAndroidVersion() {
  LUA_METHOD(GetAndroidVersion);
  return AskJava<int>("getOsVersion", {});
}

void SDKManager::JumpAndroidPushSet() {
  LUA_METHOD(JumpAndroidPushSet);
  AskJava<void>("jumpPushSetting", {GetCurActivity(), 1001});
}

void SDKManager::GoReview() {
  LUA_METHOD(GoReview);
  AskJava<void>("goReview", {GetCurActivity()});
}

int SDKManager::GetDeviceSafeArea() {
  LUA_METHOD(GetDeviceSafeArea);
  constexpr const char* notch = "com.vorn.notch.NotchUtils";
  // The notch helper gets the activity before it is asked anything. These calls don't go through
  // Guarded, so an exception from them reaches the caller.
  engine::Bridge::callStatic(notch, "init", {GetCurActivity()});
  // Without a notch the height isn't asked for, and 0 means that nothing has to be kept free.
  if (!engine::Bridge::ask<bool>(notch, "hasNotch")) return 0;
  return engine::Bridge::ask<int>(notch, "getNotchHeight");
}

void SDKManager::ClearAllPushMsg() {
  LUA_METHOD(ClearAllPushMsg);
  PushManager::Instance()->ClearAllPushMsg();
}

void SDKManager::PushNotification(const std::string& title, const std::string& content, int time,
                                  bool repeat) {
  LUA_METHOD(PushNotification, title, content, time, repeat);
  PushManager::Instance()->PushMsg(title, content, time, repeat);
}

void SDKManager::SendWebRequest(int requestCode, const std::string& url, const std::string& content,
                                bool isGet, const Value& userData) {
  LUA_METHOD(SendWebRequest, requestCode, url, content, isGet, userData);
  // There is no callback, so the answer comes back only through OnRecWebRequest. The rules match
  // it to their request by requestCode and userData.
  TaskManager::CreateTask(SendRequest(requestCode, url, content, isGet, userData, none), none);
}

// The texts are taken by value because the coroutine goes on after its caller has returned;
// references to the caller's strings would no longer be valid after the wait.
engine::Routine SDKManager::SendRequest(int requestCode, std::string url, std::string content,
                                        bool isGet, Value userData,
                                        Delegate<void(const std::string& text)> callback) {
  LUA_ROUTINE(SendRequest, requestCode, url, content, isGet, userData, callback);
  auto request = New<engine::WebRequest>(url);
  request->setTimeout(10);
  const char* type = content.empty() ? "" : "application/json;charset=utf-8";
  // A POST always sets its body, even an empty one, and then names no content type. A GET gets a
  // body only if there is content, so a plain GET goes out without one.
  if (!isGet) request->setPost(engine::toBytes(content), type);
  if (isGet && !content.empty()) request->setGet(engine::toBytes(content), type);
  request->send();
  co_await request;

  bool ok = !request->failed();
  // The same variable holds the answer or the error, and `ok` tells the rules which of them it is.
  std::string text = ok ? request->text() : request->error();
  if (!ok) Logger::LogError("http error " + text + " " + request->text());
  // While the application is quitting the rules aren't told any more, but the callback below still
  // runs.
  if (!engine::Loop::quitting()) {
    TellRules(LuaEventKey::OnRecWebRequest, {requestCode, ok, text, userData});
  }
  // The callback gets the text alone, without `ok`, so by itself it can't tell an error from an
  // answer.
  callback(text);
}

Ref<engine::JavaObject> SDKManager::GetCurActivity() {
  LUA_METHOD(GetCurActivity);
  Ref<engine::JavaObject> activity = engine::Bridge::activity();
  // Only logged; the caller gets the null reference and has to check it where an activity is
  // needed.
  if (!activity) Logger::Log("activity is null");
  return activity;
}

void SDKManager::CallJavaFunc(const std::string& funcName, const Args& args) {
  LUA_METHOD(CallJavaFunc, funcName, args);
  CallJavaFunc(vornSDKClass, funcName, args);
}

void SDKManager::CallJavaFunc(const std::string& className, const std::string& funcName,
                              const Args& args) {
  LUA_METHOD_N(2, CallJavaFunc, className, funcName, args);
  // The answer is dropped, but a failure is still logged, since the call takes the same guarded
  // path as the one with an answer.
  CallJavaFuncWithReturn(className, funcName, args);
}

Value SDKManager::CallJavaFuncWithReturn(const std::string& funcName, const Args& args) {
  LUA_METHOD(CallJavaFuncWithReturn, funcName, args);
  return CallJavaFuncWithReturn(vornSDKClass, funcName, args);
}

Value SDKManager::CallJavaFuncWithReturn(const std::string& className, const std::string& funcName,
                                         const Args& args) {
  LUA_METHOD_N(2, CallJavaFuncWithReturn, className, funcName, args);
  // The arguments are converted inside the guard as well, so one that doesn't fit is logged like a
  // failed call and the caller gets a default Value.
  return Guarded(
      [&] { return FromJava(engine::Bridge::callStatic(className, funcName, ToJava(args))); });
}

}  // namespace client

// Instantiates the singleton's members for SDKManager in this one place, so that other files can
// link to them.
template class client::Singleton<client::SDKManager>;
