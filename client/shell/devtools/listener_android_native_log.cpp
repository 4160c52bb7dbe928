#include "client/shell/devtools/listener_android_native_log.h"

#include "client/assets/asset_path_helper.h"
#include "client/assets/download/web_request_base.h"
#include "client/core/crypt.h"
#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/text/text_format.h"
#include "client/core/ufile.h"
#include "client/core/uplayer_prefs.h"
#include "client/shooter/level/shoot_scene_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/device/bridge.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"
#include "engine/web/web.h"

namespace client {
namespace {

constexpr const char* objectName = "LogCatchFromNative";

std::vector<std::string> Split(const std::string& text, const std::string& separator) {
  std::vector<std::string> parts;
  size_t from = 0;
  for (size_t at; (at = text.find(separator, from)) != std::string::npos;) {
    parts.push_back(text.substr(from, at - from));
    from = at + separator.size();
  }
  parts.push_back(text.substr(from));
  return parts;
}

// Starts a job of the build server. The address holds the password, so it is shown nowhere.
Ref<engine::WebRequest> Trigger(const std::string& job, const std::string& records) {
  std::string server = Settings::Text("buildServerAddress");
  std::string login = Crypt::UrlEncode(Settings::Text("buildServerUser")) + ":" +
                      Crypt::UrlEncode(Settings::Text("buildServerPassword")) + "@";
  size_t scheme = server.find("://");
  server.insert(scheme == std::string::npos ? 0 : scheme + 3, login);
  auto request = New<engine::WebRequest>(
      server + FormatText(ListenerAndroidNativeLog::JENKINS_URL,
                          {Crypt::UrlEncode(job), Crypt::UrlEncode(records),
                           Crypt::UrlEncode(UPlayerPrefs::GetString("willLoginAccount")),
                           Crypt::UrlEncode(Settings::Text("buildServerToken"))}));
  request->send();
  return request;
}

void TellSuccess(const engine::WebRequest& request) {
  engine::Log::info("admin 上传成功" + std::to_string(request.status()));
}

}  // namespace

void ListenerAndroidNativeLog::CreateListener() {
  LUA_STATIC(ListenerAndroidNativeLog, CreateListener);
  if (!isOpenFun || engine::findObject(objectName)) return;
  engine::createKept(objectName)->add<ListenerAndroidNativeLog>();
}

std::string ListenerAndroidNativeLog::save_temp_Compiled_file() {
  LUA_STATIC_GET(ListenerAndroidNativeLog, save_temp_Compiled_file);
  return engine::device().persistentFolder + "/shaderCompiled.txt";
}

void ListenerAndroidNativeLog::wake() {
  LUA_METHOD(wake);
  engine::Loop::listen(Ref(this), "NativeLogMessageReceived",
                       {this, &ListenerAndroidNativeLog::NativeLogMessageReceived});
  engine::Bridge::callStatic("com.vorn.logcat.CatchLogformNative", "RunLogCatFilter",
                             {"logcat -e Compiled shader -T 0"});
  engine::Log::info("注册native 监听开始  " + std::to_string(engine::Time::frame()));

  std::string saved = UFile::ReadFileStr(save_temp_Compiled_file());
  if (!saved.empty()) {
    nativeLogs_.insert(saved);
    engine::Log::info("admin 备本地读取" + saved);
    engine::start(*this, HttpGet(0));
  }
  engine::start(*this, LoadCompiledList("shaderCompiled.txt", BASE_NAME));
  engine::start(*this, LoadCompiledList("shaderCompiledStageA.txt", STAGEA));
  engine::start(*this, LoadCompiledList("shaderCompiledStageB.txt", STAGEB));
  engine::start(*this, LoadCompiledList("shaderCompiledStageC.txt", STAGEC));
}

engine::Routine ListenerAndroidNativeLog::LoadCompiledList(std::string path, std::string job) {
  LUA_ROUTINE(LoadCompiledList, path, job);
  using Vorn::Res::AssetPathHelper;
  auto request = New<Vorn::Download::WebGetRequest>(
      AssetPathHelper::ConvertToWWWPath(AssetPathHelper::MakeStreamingLoadPath(path)));
  request->DownLoad();
  while (!request->IsDone()) co_await engine::nextFrame();
  if (request->HasError()) {
    request->ReportError();
  } else {
    std::vector<std::string> records = Split(*request->GetText(), "\r\n");
    packageSvcLists_[job] = {records.begin(), records.end()};
  }
  request->Dispose();
}

void ListenerAndroidNativeLog::NativeLogMessageReceived(const std::string& nativeLog) {
  LUA_METHOD(NativeLogMessageReceived, nativeLog);
  const std::string marker = "Compiled shader: ";
  size_t at = nativeLog.find(marker);
  if (at == std::string::npos || at == 0) return;
  parseNewCompiledShaderInfo(nativeLog.substr(at + marker.size()));
}

// Turns a line of the log into a record: "Name, pass: Forward, stage: vertex, keywords
// FOG" becomes "Name*Forward*vertex*FOG".
void ListenerAndroidNativeLog::parseNewCompiledShaderInfo(const std::string& shaderInfo) {
  LUA_METHOD(parseNewCompiledShaderInfo, shaderInfo);
  constexpr size_t labels[] = {0, 7, 8, 10};
  std::vector<std::string> fields = Split(shaderInfo, ",");
  if (fields.size() < std::size(labels)) return;
  std::string record;
  for (size_t i = 0; i < std::size(labels); ++i) {
    if (fields[i].size() < labels[i]) return;
    record += (i ? "*" : "") + fields[i].substr(labels[i]);
  }
  addStr_ = record;
  engine::start(*this, HttpGet2());
  if (packageSvcLists_[BASE_NAME].contains(record)) return;
  nativeLogs_.insert(record);
  if (!commiting_) engine::start(*this, HttpGet(1));
  engine::Log::info("注册 收集结果 shader + 1 " + shaderInfo);
}

std::string ListenerAndroidNativeLog::Waiting() {
  LUA_METHOD(Waiting);
  return Crypt::ConcatString(std::vector(nativeLogs_.begin(), nativeLogs_.end()), "|");
}

engine::Routine ListenerAndroidNativeLog::HttpGet(int delay) {
  LUA_ROUTINE(HttpGet, delay);
  commiting_ = true;
  if (delay != 0) co_await engine::seconds(3);
  std::string content = Waiting();
  if (!content.empty()) {
    Ref<engine::WebRequest> request = Trigger(BASE_NAME, content);
    nativeLogs_.clear();
    co_await request;
    if (request->failed()) {
      nativeLogs_.insert(content);
    } else {
      TellSuccess(*request);
    }
  }
  co_await engine::nextFrame();
  commiting_ = false;
}

engine::Routine ListenerAndroidNativeLog::HttpGet2() {
  LUA_ROUTINE(HttpGet2);
  std::string job = GetJenkinsUrl();
  if (job.empty() || addStr_.empty() || packageSvcLists_[job].contains(addStr_)) co_return;
  Ref<engine::WebRequest> request = Trigger(job, addStr_);
  co_await request;
  if (!request->failed()) TellSuccess(*request);
}

std::string ListenerAndroidNativeLog::GetJenkinsUrl() {
  LUA_STATIC(ListenerAndroidNativeLog, GetJenkinsUrl);
  Ref<LuaManager> rules = LuaManager::InstanceIfAlive();
  if (!rules || !rules->LuaEnvExist()) return "";
  int stage = rules->CallLuaIntFunc("GuideData.GetGuideShootState");
  if (stage == 1) return STAGEA;
  if (refCast<Vorn::ShootingGame::ShootSceneManager>(
          BigWorldManager::Instance()->GetCurSceneManager()))
    return "";
  return stage == 3 ? STAGEC : stage == 2 ? STAGEB : "";
}

void ListenerAndroidNativeLog::onPause(bool paused) {
  LUA_METHOD(onPause, paused);
  if (!paused) return UFile::DeleteFile(save_temp_Compiled_file());
  UFile::CreateFile(save_temp_Compiled_file(), Waiting());
  if (!commiting_) engine::start(*this, HttpGet(0));
  engine::Log::info("admin 备份到本地");
}

REGISTER_TYPE(ListenerAndroidNativeLog);

}  // namespace client
