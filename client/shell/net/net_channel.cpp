#include "client/shell/net/net_channel.h"

#include <sodium.h>

#include "client/assets/crypt.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/threads/loom.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/pool.h"

namespace client {
namespace {

// The mask over the server's answer, agreed with it.
Bytes Seed() {
  Bytes seed = Crypt::FromHex(Settings::Text("serverSeed"));
  if (seed.size() != 32) throw BadSetting("The setting \"serverSeed\" must have 64 hex digits");
  return seed;
}

std::optional<int64_t> StoredAccount() {
  std::string text = UPlayerPrefs::GetString("willLoginAccount");
  try {
    return UStringConvert::StringToValue<int64_t>(text);
  } catch (const std::invalid_argument&) {
    return std::nullopt;
  }
}

// Which server of this address the player wants.
int32_t ServerId() {
  std::optional<int64_t> account = StoredAccount();
  if (SDKManager::Instance()->isSdkLogin() || !account)
    return UPlayerPrefs::GetInt("willLoginArea");
  auto id = LuaManager::Instance()->CallLuaFunc("GameConstant.GetServerID", {*account});
  if (!id || id->empty()) throw std::runtime_error("GameConstant.GetServerID gave no id");
  return id->Get<int32_t>(0);
}

}  // namespace

NetChannel::NetChannel()
    : _enCodeSendPackageParser(New<NetProtoEncodePackageParser>()),
      _decodeReceiveParser(New<NetProtoDecodePackageParser>()) {
  LUA_CONSTRUCTOR(NetChannel);
}

void NetChannel::InitChannel(const Ref<NetSocket>& socket) {
  LUA_METHOD(InitChannel, socket);
  if (!socket) return Logger::LogError("NetChannel.InitChannel failed: socket is null");
  IOSocket = socket;
  _isRunWorkerThread = true;
  StartReceive();
  engine::runOnPool([self = Ref(this)] { self->ThreadUpdate(); });
}

void NetChannel::ExchangeEncrypt() {
  LUA_METHOD(ExchangeEncrypt);
  uint32_t id = ServerId();
  _client_pk.resize(crypto_kx_PUBLICKEYBYTES);
  _client_sk.resize(crypto_kx_SECRETKEYBYTES);
  if (crypto_kx_keypair(_client_pk.data(), _client_sk.data()) != 0) {
    return Logger::LogError("NetChannel.ExchangeEncrypt failed");
  }
  auto package = New<NetSendPackage>();
  package->IsExplicit = true;
  package->BytesData = _client_pk;
  for (int shift : {24, 16, 8, 0}) package->BytesData.push_back(static_cast<uint8_t>(id >> shift));
  _waitsForReply = true;
  _exchangeCryptState = EncryptState::Exchanging;
  SendMsg(package);
}

void NetChannel::OnExchangeCrypt(const Bytes& body) {
  LUA_METHOD(OnExchangeCrypt, body);
  if (_exchangeCryptState != EncryptState::Exchanging) return;
  if (body.size() < crypto_kx_PUBLICKEYBYTES) {
    return Logger::LogError("ExchangeCrypt error, byte length:" + std::to_string(body.size()));
  }
  Bytes _server_pk = Seed();
  for (size_t i = 0; i < _server_pk.size(); ++i) _server_pk[i] ^= body[i];
  _nonce = _server_pk[4] | _server_pk[5] << 8;
  _client_tx.resize(crypto_kx_SESSIONKEYBYTES);
  bool isGood = crypto_kx_client_session_keys(nullptr, _client_tx.data(), _client_pk.data(),
                                              _client_sk.data(), _server_pk.data()) == 0;
  if (isGood) _exchangeCryptState = EncryptState::Done;
}

void NetChannel::SendMsg(const Ref<NetSendPackage>& package) {
  LUA_METHOD(SendMsg, package);
  std::unique_lock held(lock_);
  if (!_isRunWorkerThread) {
    held.unlock();
    return Logger::LogError("SendMsg failed because NetChannel is Disposed");
  }
  _sendQueue.push_back(package);
  wakeWorker_.notify_one();
}

Ref<NetReceivePackage> NetChannel::PickMsg() {
  LUA_METHOD(PickMsg);
  std::unique_lock held(lock_);
  if (_receiveQueue.empty()) return none;
  Ref<NetReceivePackage> package = std::move(_receiveQueue.front());
  _receiveQueue.pop_front();
  held.unlock();
  if (!std::exchange(_waitsForReply, false)) return package;
  OnFirstPackage(package);
  return PickMsg();
}

// The server answers the offered key, or refuses the login by a message without a body.
void NetChannel::OnFirstPackage(const Ref<NetReceivePackage>& package) {
  LUA_METHOD(OnFirstPackage, package);
  if (!package->BytesData.empty()) return OnExchangeCrypt(package->BytesData);
  int reason = NetPackageParser::ReverseValue(package->Num);
  HandleError(true, "ProcessReceive error :" + std::to_string(reason), true);
}

bool NetChannel::IsValid() const {
  LUA_GET(IsValid);
  return _isRunWorkerThread;
}

bool NetChannel::IsConnected() const {
  LUA_METHOD(IsConnected);
  return IsValid() && !_isServerClose && IOSocket->Connected();
}

bool NetChannel::IsServerClose() const {
  LUA_GET(IsServerClose);
  return _isServerClose;
}

EncryptState NetChannel::CurExchangeCryState() const {
  LUA_GET(CurExchangeCryState);
  return _exchangeCryptState;
}

void NetChannel::ProcessHeartBeatPackage(int num, const Bytes& bytes) {
  LUA_METHOD(ProcessHeartBeatPackage, num, bytes);
  if (!LuaManager::Instance()->CallLuaBoolFunc("NetSystem.HandlerHeartBeat", {num, bytes})) {
    Logger::LogError("Set lua heart bear failure");
  }
}

void NetChannel::Dispose() {
  LUA_METHOD(Dispose);
  std::lock_guard held(lock_);
  _isRunWorkerThread = false;
  _exchangeCryptState = EncryptState::None;
  _sendQueue.clear();
  wakeWorker_.notify_one();
}

void NetChannel::ThreadUpdate() {
  LUA_METHOD(ThreadUpdate);
  const ByteBuffer& batch = *_enCodeSendPackageParser->GetBuffer();
  while (WaitForPackages()) {
    try {
      _enCodeSendPackageParser->ClearBuffer();
      while (Ref<NetSendPackage> package = TakePackage()) EncodePackage(package);
    } catch (const std::exception& failure) {
      return MainThreadHandleException(failure.what());
    }
    if (batch.ReadableBytes() == 0) {  // all of them were dropped
      ProcessSend(SocketError::Success);
      continue;
    }
    IOSocket->Send(batch.Buf.data(), batch.ReadableBytes(),
                   [self = Ref(this)](SocketError error, size_t) { self->ProcessSend(error); });
  }
}

// False when the worker is to leave.
bool NetChannel::WaitForPackages() {
  LUA_METHOD(WaitForPackages);
  std::unique_lock held(lock_);
  wakeWorker_.wait(held,
                   [this] { return !_isRunWorkerThread || (!_sendQueue.empty() && !_isSending); });
  _isSending = _isRunWorkerThread;
  return _isSending;
}

// The next one for this batch, or none when it must wait for the next batch.
Ref<NetSendPackage> NetChannel::TakePackage() {
  LUA_METHOD(TakePackage);
  std::lock_guard held(lock_);
  if (_sendQueue.empty() || !_enCodeSendPackageParser->HasRoomFor(_sendQueue.front())) return none;
  Ref<NetSendPackage> package = std::move(_sendQueue.front());
  _sendQueue.pop_front();
  return package;
}

void NetChannel::EncodePackage(const Ref<NetSendPackage>& package) {
  LUA_METHOD(EncodePackage, package);
  EncryptState state = _exchangeCryptState;
  if (state == EncryptState::Exchanging) _enCodeSendPackageParser->Encode(package);
  if (state != EncryptState::Done) return;
  if (!_enCodeSendPackageParser->EncodeWithEncrypy(package, _client_tx, _nonce)) return;
  if (++_nonce >= std::numeric_limits<uint32_t>::max()) _nonce = 1;
}

void NetChannel::ProcessSend(SocketError error) {
  LUA_METHOD(ProcessSend, error);
  if (!_isRunWorkerThread) return;
  auto fail = [this, error] {
    HandleError(true, "ProcessSend error : {0}", {engine::enumName(error)});
  };
  if (error != SocketError::Success) return Loom::QueueOnMainThread({this, fail});
  std::lock_guard held(lock_);
  _isSending = false;
  wakeWorker_.notify_one();
}

void NetChannel::StartReceive() {
  LUA_METHOD(StartReceive);
  ByteBuffer& buffer = *_decodeReceiveParser->GetBuffer();
  if (buffer.WriteableBytes() == 0) {
    std::string before = std::to_string(buffer.Capacity());
    _decodeReceiveParser->Resize();
    MainThreadHandleError(false, "ProcessReceive Resize Happend: From[" + before + "]To[" +
                                     std::to_string(buffer.Capacity()) + "]");
  }
  IOSocket->Receive(
      buffer.Buf.data() + buffer.WriterIndex(), buffer.WriteableBytes(),
      [self = Ref(this)](SocketError error, size_t count) { self->ProcessReceive(error, count); });
}

void NetChannel::ProcessReceive(SocketError error, size_t count) {
  LUA_METHOD(ProcessReceive, error, count);
  if (!_isRunWorkerThread) return;
  if (error != SocketError::Success) {
    return MainThreadHandleError(true, "ProcessReceive error :" + engine::enumName(error));
  }
  if (count == 0) {
    _isServerClose = true;
    return MainThreadHandleError(true, "Server Close");
  }
  std::string failure;
  try {
    _decodeReceiveParser->SetDataSize(static_cast<int>(count));
    _decodeReceiveParser->Decode(_decodeTempList);
  } catch (const std::exception& broken) {
    failure = broken.what();
  }
  {
    std::lock_guard held(lock_);
    std::ranges::move(_decodeTempList, std::back_inserter(_receiveQueue));
  }
  _decodeTempList.clear();
  if (!failure.empty()) return MainThreadHandleException(failure);
  StartReceive();
}

void NetChannel::MainThreadHandleError(bool isDispose, const std::string& error) {
  LUA_METHOD(MainThreadHandleError, isDispose, error);
  Loom::QueueOnMainThread({this, [=, this] { HandleError(isDispose, error, false); }});
}

void NetChannel::MainThreadHandleException(const std::string& error) {
  LUA_METHOD(MainThreadHandleException, error);
  std::string text = "ProcessReceive error :" + error;
  Loom::QueueOnMainThread({this, [this, text] { HandleError(true, text, true); }});
}

void NetChannel::HandleError(bool isDispose, const std::string& error, bool isException) {
  LUA_METHOD(HandleError, isDispose, error, isException);
  if (isException) {
    Logger::LogError(" NetChannel Exception:" + error);
  } else {
    Logger::LogWarning(" NetChannel Error:" + error);
  }
  if (isDispose) Dispose();
}

void NetChannel::HandleError(bool isDispose, const std::string& format, const Rest& args) {
  LUA_METHOD_N(2, HandleError, isDispose, format, args);
  Logger::LogError(format, args);
  if (isDispose) Dispose();
}

}  // namespace client
