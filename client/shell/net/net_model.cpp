/*
 * Takes one server connection from the attempt to connect, through the key exchange, to its end.
 * ConnectServer opens a socket whose result comes back through the main thread's queue to
 * ProcessConnected, which puts a NetChannel on it; from then on messages go through that channel.
 * Tick ends a connection that was lost or has missed its deadline. Apart from destruction, an end
 * goes through DisconnectServer, which disposes the channel, closes the socket and then sets the
 * state.
 */
#include "client/shell/net/net_model.h"

#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/threads/loom.h"
#include "client/shell/net/net_channel.h"
#include "client/shell/net/net_manager.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {
namespace {

std::string FrameCount() { return std::to_string(engine::Time::frame()); }

// The limit is in milliseconds and the clock in seconds. Dividing by 1000.0 keeps fractions, so a
// limit of 1500 would give 1.5.
double NextDeadline() {
  return engine::Time::outsideNow() + GameDefine::MAX_CONNETCT_TIME / 1000.0;
}

// TimeOut alone leads to the state ConnectTimeOut; DisconnectServer turns the other reasons into
// None.
DisconnectReason ReasonOf(SocketError error) {
  if (error == SocketError::TimedOut) return DisconnectReason::TimeOut;
  if (error == SocketError::ConnectionRefused) return DisconnectReason::Refuse;
  return DisconnectReason::Other;
}

}  // namespace

// Sets no state, so the rules aren't called while the object is being destroyed.
NetModel::~NetModel() {
  if (mainChanel_) mainChanel_->Dispose();
  if (socket_) socket_->Close();
}

ENetworkState NetModel::State() const { LUA_GET(State, state_); }

void NetModel::State(ENetworkState state) {
  LUA_SET(State, state);
  if (state_ == state) return;
  // Stored before the rules are told, so that State() already gives them the new value. They get
  // the number of the enum: 3 for None, 5 for Connected.
  state_ = state;
  if (!LuaManager::InstanceIfAlive()) return;
  TellRules("NetSystem.OnNoticeNetState", {static_cast<int>(state)});
}

bool NetModel::IsExchangeEncrypt() const {
  LUA_GET(IsExchangeEncrypt);
  return mainChanel_ && mainChanel_->CurExchangeCryState() == EncryptState::Done;
}

void NetModel::ConnectServer(const std::string& host, int port) {
  LUA_METHOD(ConnectServer, host, port);
  if (state_ == ENetworkState::Connecting || state_ == ENetworkState::Connected) return;
  ConnectAsync(host, port);
  deadline_ = NextDeadline();
  State(ENetworkState::Connecting);
}

void NetModel::ConnectAsync(const std::string& host, int port) {
  LUA_METHOD(ConnectAsync, host, port);
  auto socket = New<NetSocket>();
  // Set before connecting, since ProcessConnected compares its socket with this one to spot the
  // result of an older attempt.
  socket_ = socket;
  std::string remote = " host:" + host + " port:" + std::to_string(port);
  // The callback holds the model weakly, so a pending attempt doesn't keep it alive. It only
  // queues the result, as the model's fields have no lock and are used on the main thread.
  socket->Connect(host, port, [=, model = Weak(this)](SocketError error, size_t) {
    auto tell = [=] { model->ProcessConnected(socket, error, remote); };
    Loom::QueueOnMainThread({model.lock(), tell});
  });
}

void NetModel::ProcessConnected(const Ref<NetSocket>& socket, SocketError error,
                                const std::string& remote) {
  LUA_METHOD(ProcessConnected, socket, error, remote);
  if (socket_ != socket) return;  // this attempt to connect was given up meanwhile
  if (error != SocketError::Success) {
    Logger::LogWarning(FrameCount() + " ProcessConnected error : {0}", {engine::enumName(error)});
    if (error == SocketError::HostNotFound) {
      Logger::LogError(FrameCount() + " NetModel.ConnectServer failed" + remote);
      engine::Log::error("NetModel remote is null");
    }
    return DisconnectServer(ReasonOf(error));
  }
  mainChanel_ = New<NetChannel>();
  mainChanel_->InitChannel(socket);
  // If this fails the connection stays for now; an exchange that never finishes is ended by the
  // deadline set next.
  engine::guarded("NetChannel.ExchangeEncrypt", [&] { mainChanel_->ExchangeEncrypt(); });
  // The key exchange gets a full period of its own, however long connecting took.
  deadline_ = NextDeadline();
  // Comes last, so that rules which send as soon as they hear of it find the channel.
  State(ENetworkState::Connected);
}

// Messages not yet picked are lost with the channel. Socket and channel are both unset before the
// rules hear of the state, so they may connect anew from within that call.
void NetModel::DisconnectServer(DisconnectReason reason) {
  LUA_METHOD(DisconnectServer, reason);
  // The channel goes first, so that it doesn't take the closing for a failure.
  if (Ref<NetChannel> channel = std::exchange(mainChanel_, none)) channel->Dispose();
  CloseSocket();
  State(reason == DisconnectReason::TimeOut ? ENetworkState::ConnectTimeOut : ENetworkState::None);
}

void NetModel::CloseSocket() {
  LUA_METHOD(CloseSocket);
  if (Ref<NetSocket> socket = std::exchange(socket_, none)) socket->Close();
}

void NetModel::SendMsg(const Ref<NetSendPackage>& package) {
  LUA_METHOD(SendMsg, package);
  if (state_ == ENetworkState::Connected && mainChanel_) return mainChanel_->SendMsg(package);
  Logger::LogWarning(FrameCount() + " Network is not connected. current state:{0}",
                     {engine::enumName(state_)});
}

// Still gives messages after the link broke, as the state stays Connected until UpdateCheckState
// finds the channel empty.
Ref<NetReceivePackage> NetModel::PickMsg() {
  LUA_METHOD(PickMsg);
  return state_ == ENetworkState::Connected && mainChanel_ ? mainChanel_->PickMsg() : none;
}

void NetModel::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  UpdateCheckState();
  CheckTimeOut();
}

void NetModel::UpdateCheckState() {
  LUA_METHOD(UpdateCheckState);
  if (!mainChanel_ || mainChanel_->IsConnected()) return;
  // First the rules get what had arrived, which may take some frames. They may connect anew
  // meanwhile.
  if (!mainChanel_->HasMsg()) DisconnectServer(DisconnectReason::Other);
}

void NetModel::CheckTimeOut() {
  LUA_METHOD(CheckTimeOut);
  if (!IsOverdue()) return;
  NetManager::Instance()->PickUpMsg();  // the answer may have come during a long frame
  // Asked again, as the handlers may have disconnected or begun a new attempt with a later
  // deadline.
  if (!IsOverdue()) return;
  if (state_ == ENetworkState::Connected) {
    Logger::LogError("The game server hasn't answered the key exchange in time");
  }
  DisconnectServer(DisconnectReason::Other);
}

// Whether the server is too late. One that accepts and then stays silent counts as lost, too.
bool NetModel::IsOverdue() const {
  LUA_METHOD(IsOverdue);
  // A lost channel doesn't count: UpdateCheckState deals with it, and the deadline must not cut
  // off its unread messages. Once the exchange is done the deadline has no effect.
  bool isExchanging = mainChanel_ && mainChanel_->IsConnected() && !IsExchangeEncrypt();
  bool waits = state_ == ENetworkState::Connecting || isExchanging;
  return waits && engine::Time::outsideNow() >= deadline_;
}

void NetModel::PrintSocketState() { LUA_METHOD(PrintSocketState); }

}  // namespace client
