/*
 * Drives the server connection once per frame: a tick samples the device's network, lets the
 * NetModel notice loss and lateness, then hands the arrived messages to the Lua events. Outgoing
 * calls wrap their bytes in a NetSendPackage and pass it to the same model, which holds the state
 * of the connection. Start must run before a connection is made, since libsodium has to be
 * initialised before its ciphers are used.
 */
#include "client/shell/net/net_manager.h"

#include <sodium.h>

#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/core/slips.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"
#include "engine/web/http.h"
#include "engine/web/retries.h"

namespace client {
namespace {

// The part of a frame that messages may take: a large war sends more than a weak phone can handle.
constexpr double mostSeconds = 0.02;

}  // namespace

NetManager::NetManager()
    : mainServer_(New<NetModel>()), networkReachability_(engine::device().reachability) {
  LUA_CONSTRUCTOR(NetManager);
}

ENetworkState NetManager::State() const { LUA_GET(State, mainServer_->State()); }

bool NetManager::IsExchangeEncrypt() const {
  LUA_GET(IsExchangeEncrypt);
  return mainServer_->IsExchangeEncrypt();
}

// The state turns Connected while the key exchange is still open, so both are asked.
bool NetManager::IsReady() const {
  LUA_GET(IsReady);
  return IsExchangeEncrypt() && State() == ENetworkState::Connected;
}

void NetManager::Start() {
  LUA_METHOD(Start);
  // A repeated start passes, since sodium_init gives 1 when the library is already set up and a
  // negative number on failure.
  if (sodium_init() < 0) throw std::runtime_error("libsodium can't be used");
  networkReachability_ = engine::device().reachability;
}

void NetManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  checkNetReachability(deltaTime);
  mainServer_->Tick(deltaTime);
  PickUpMsg();
}

void NetManager::End() {
  LUA_METHOD(End);
  // Held here so that the disconnect after the base's End needs no member of this object.
  Ref<NetModel> server = mainServer_;
  ModuleManager::End();
  server->DisconnectServer(DisconnectReason::Other);
}

void NetManager::ConnectServer(const std::string& host, int port) {
  LUA_METHOD(ConnectServer, host, port);
  // Judges by the last sample, which may be about half a second old.
  if (networkReachability_ == engine::Reachability::None) {
    return Logger::LogWarning("NetManager.ConnectServer NetworkReachability.NotReachable");
  }
  if (host.empty()) TellSlip("ConnectServer needs the name of a server");
  mainServer_->ConnectServer(host, port);
}

void NetManager::DisconnectServer(DisconnectReason reason) {
  LUA_METHOD(DisconnectServer, reason);
  mainServer_->DisconnectServer(reason);
}

void NetManager::SendBytesMsg(uint16_t msgType, const Bytes& bytesData) {
  LUA_METHOD(SendBytesMsg, msgType, bytesData);
  auto package = New<NetSendPackage>();
  package->Num = msgType;
  package->BytesData = bytesData;
  mainServer_->SendMsg(package);
}

void NetManager::SendExplicit(const std::string& content) {
  LUA_METHOD(SendExplicit, content);
  if (content.empty()) return;
  // IsExplicit makes the encoder leave out the message number, so Num stays unset.
  auto package = New<NetSendPackage>();
  package->IsExplicit = true;
  package->BytesData = engine::toBytes(content);
  mainServer_->SendMsg(package);
}

void NetManager::PickUpMsg() {
  LUA_METHOD(PickUpMsg);
  Ref<LuaEventManager> events = LuaEventManager::Instance();
  const double end = engine::Time::outsideNow() + mostSeconds;
  // The clock is read after a message, so one gets through even in a slow frame, and a slow
  // handler can overrun the limit. At 5 ms a message, about four are handled. If a handler
  // disconnects, PickMsg gives none and the loop ends.
  do {
    Ref<NetReceivePackage> package = mainServer_->PickMsg();
    if (!package) return;
    // A handler that fails costs its own message only.
    engine::guarded("HandleMsg", [&] { events->SendNetBytes(package); });
  } while (engine::Time::outsideNow() < end);
}

void NetManager::checkNetReachability(float deltaTime) {
  LUA_METHOD(checkNetReachability, deltaTime);
  if (!reachability_.isOver(deltaTime)) return;
  engine::Reachability now = engine::device().reachability;
  if (now == networkReachability_) return;
  // Stored before the disconnect, which tells the rules of the new state: a ConnectServer they
  // call then must find the network gone.
  networkReachability_ = now;
  if (now == engine::Reachability::None) {
    DisconnectServer(DisconnectReason::LocalCutOff);
  } else {
    engine::Retries::hurry();
  }
  TellRules("NetSystem.OnNoticeNetReachChange", {static_cast<int>(now)});
}

int64_t NetManager::GetNetObjSize(const std::string& url, Out<bool> hasError) {
  LUA_METHOD(GetNetObjSize, url, hasError);
  // Set first, so that each way out but success counts as failed. A 0 with hasError false is a
  // length the server gave.
  hasError = true;
  if (!engine::isWebAddress(url)) {
    Logger::LogError("url 有问题 " + url + " (this is no address of a server)");
    return 0;
  }
  try {
    int64_t length = engine::askServer(url, 5).length;
    hasError = false;
    return length;
  } catch (const engine::Error& failure) {
    Logger::LogError("{0} \n {1}", {url, failure.what()});
    return 0;
  }
}

void NetManager::PrintSocketState() {
  LUA_METHOD(PrintSocketState);
  mainServer_->PrintSocketState();
}

// Disconnects when the player leaves, since the server takes whoever speaks on this
// connection for him.
const PlayerLeaves connection("connection", [] {
  // Without a live manager there is nothing to disconnect.
  Ref<NetManager> net = NetManager::InstanceIfAlive();
  if (net) net->DisconnectServer(DisconnectReason::Other);
});

}  // namespace client

// Instantiates the members of both base templates for NetManager here.
template class client::ManagerBase<client::NetManager>;
template class client::ModuleManager<client::NetManager>;
