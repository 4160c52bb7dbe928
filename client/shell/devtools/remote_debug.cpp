#include "client/shell/devtools/remote_debug.h"

#include "client/core/crypt.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/settings.h"
#include "client/core/threads/loom.h"
#include "engine/base/log.h"

namespace client {
namespace {

// Runs posted Lua, and answers each result on a line of its own.
std::string RunChunk(const std::string& posted) {
  Ref<LuaManager> rules = LuaManager::InstanceIfAlive();
  auto [decoded, code] = Crypt::Base64DecodeToString(posted);
  if (!decoded || !rules || !rules->LuaEnvExist()) return "";
  std::optional<Args> results = rules->LoadString(code);
  if (!results || results->empty()) return "OK";
  std::string lines;
  for (const Value& result : *results) lines += ToText(result) + "\n";
  return lines;
}

}  // namespace

void RemoteDebug::StartListen() {
  LUA_METHOD(StartListen);
  if (!Enabled || httpListener_) return;
  Loom::Initialize();  // requests may come before anybody else has started the Loom
  httpListener_ = std::make_unique<engine::HttpListener>(
      [this](const std::shared_ptr<Exchange>& exchange) { ListenerCallback(exchange); });
  const std::string place =
      "Remote debugging on port " + std::to_string(Port) + " of \"remoteDebugAddress\"";
  engine::guarded(place, [this] {
    httpListener_->start(Settings::Text("remoteDebugAddress", "127.0.0.1"), Port);
    Port = httpListener_->port();  // a port of 0 took a free one
  });
}

void RemoteDebug::Stop() {
  LUA_METHOD(Stop);
  httpListener_ = nullptr;
}

bool RemoteDebug::IsListening() {
  LUA_METHOD(IsListening);
  return httpListener_ && httpListener_->port() != 0;
}

void RemoteDebug::ListenerCallback(const std::shared_ptr<Exchange>& exchange) {
  LUA_METHOD(ListenerCallback, exchange);
  if (exchange->request.method != "POST") {
    exchange->response.status = 405;
    return;
  }
  Loom::QueueOnMainThread([self = Weak<RemoteDebug>(this), exchange] {
    if (!exchange->open()) return;  // the listener was stopped meanwhile
    exchange->response.body = self->HandleRequest(exchange->request, exchange->response);
  });
}

std::string RemoteDebug::HandleRequest(const engine::HttpRequest& request,
                                       engine::HttpResponse& response) {
  LUA_METHOD(HandleRequest, request, response);
  try {
    std::string results = RunChunk(request.body);
    response.status = 200;
    response.reason = "200";
    return results;
  } catch (const std::exception& failure) {
    response.status = 404;
    response.reason = "404";
    return std::string("在接收数据时发生错误:") + failure.what();
  }
}

}  // namespace client

template class client::Singleton<client::RemoteDebug>;
