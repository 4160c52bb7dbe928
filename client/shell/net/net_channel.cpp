/*
 * Carries messages to and from the server over one socket, after a key exchange that gives the key
 * for sending. SendMsg queues a package and wakes the worker, which encodes as many as fit into
 * one batch, sends it and waits for ProcessSend before the next. StartReceive and ProcessReceive
 * call each other in turn, pause when too much waits, and are set going again by PickMsg. lock_
 * guards both queues, and errors met off the main thread are handed to it through Loom.
 * InitChannel comes first, then ExchangeEncrypt.
 */
#include "client/shell/net/net_channel.h"

#include <sodium.h>

#include "client/core/crypt.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/threads/loom.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/pool_turns.h"

namespace client {
namespace {

// 4 << 20 is 4194304 bytes, or 4 MiB.
constexpr size_t mostReceived = 4 << 20;  // bytes that wait for the main thread

size_t SizeOf(const NetReceivePackage& package) {
  // The package itself counts too, so that many messages without a body also reach the limit.
  return sizeof package + package.BytesData.size();
}

// The mask over the server's answer to the offered key, which both sides know.
Bytes Seed() {
  Bytes seed;
  try {
    seed = Crypt::FromHex(Settings::Text("serverSeed"));
  } catch (const std::invalid_argument&) {
    // A setting that is no hexadecimal text leaves the mask empty, which is refused below.
  }
  // 64 digits make 32 bytes, the length of a public key. OnExchangeCrypt relies on this, as it
  // runs over the mask's length while it reads the answer.
  if (seed.size() != 32) throw BadSetting("The setting \"serverSeed\" must have 64 hex digits");
  return seed;
}

std::optional<int64_t> StoredAccount() {
  std::string text = UPlayerPrefs::GetString("willLoginAccount");
  try {
    return UStringConvert::StringToValue<int64_t>(text);
  } catch (const std::invalid_argument&) {
    // A text that is no number counts as no account, and ServerId then takes the stored area.
    return std::nullopt;
  }
}

// Which server of this address the player wants.
int32_t ServerId() {
  std::optional<int64_t> account = StoredAccount();
  if (SDKManager::Instance()->isSdkLogin() || !account)
    return UPlayerPrefs::GetInt("willLoginArea");
  auto id = LuaManager::Instance()->CallLuaFunc("GameConstant.GetServerID", {*account});
  bool missing = !id || id->empty() || (*id)[0].IsNone();
  // A missing answer is an error, so that it doesn't pass for some server's number.
  if (missing) throw std::runtime_error("GameConstant.GetServerID gave no id");
  return id->Get<int32_t>(0);
}

}  // namespace

NetChannel::NetChannel()
    : enCodeSendPackageParser_(New<NetProtoEncodePackageParser>()),
      decodeReceiveParser_(New<NetProtoDecodePackageParser>()) {
  LUA_CONSTRUCTOR(NetChannel);
}

void NetChannel::InitChannel(const Ref<NetSocket>& socket) {
  LUA_METHOD(InitChannel, socket);
  if (!socket) return Logger::LogError("NetChannel.InitChannel failed: socket is null");
  ioSocket_ = socket;
  // Set before receiving and sending begin, because ProcessReceive and the worker both leave when
  // they find it false. The worker's own reference keeps the channel alive until then.
  isRunWorkerThread_ = true;
  StartReceive();
  // Sends as long as the channel is open, on a worker of its own, so that no frame waits for it.
  engine::PoolTurns::runAtOnce([self = Ref(this)] { self->ThreadUpdate(); });
}

void NetChannel::ExchangeEncrypt() {
  LUA_METHOD(ExchangeEncrypt);
  // Comes first because it may throw: the keys and the state are then still untouched.
  uint32_t id = ServerId();
  clientPublicKey_.resize(crypto_kx_PUBLICKEYBYTES);
  clientSecretKey_.resize(crypto_kx_SECRETKEYBYTES);
  if (crypto_kx_keypair(clientPublicKey_.data(), clientSecretKey_.data()) != 0) {
    return Logger::LogError("NetChannel.ExchangeEncrypt failed");
  }
  auto package = New<NetSendPackage>();
  package->IsExplicit = true;
  package->BytesData = clientPublicKey_;
  // The id follows the key with its highest byte first, unlike the integers of ByteBuffer: 258 is
  // sent as 0, 0, 1, 2. Key and id make 36 bytes.
  for (int shift : {24, 16, 8, 0}) package->BytesData.push_back(static_cast<uint8_t>(id >> shift));
  // Both fields are set before the package is queued. The worker drops packages while the state is
  // None, and PickMsg must know the reply however soon it comes.
  waitsForReply_ = true;
  exchangeCryptState_ = EncryptState::Exchanging;
  SendMsg(package);
}

void NetChannel::OnExchangeCrypt(const Bytes& body) {
  LUA_METHOD(OnExchangeCrypt, body);
  // An answer that nobody waits for, such as one after Dispose, is ignored.
  if (exchangeCryptState_ != EncryptState::Exchanging) return;
  if (body.size() < crypto_kx_PUBLICKEYBYTES) {
    return Logger::LogError("ExchangeCrypt error, byte length:" + std::to_string(body.size()));
  }
  Bytes _server_pk = Seed();
  // Applying the mask by XOR uncovers the server's public key: a mask byte 0x0F over a received
  // 0xF1 gives 0xFE.
  for (size_t i = 0; i < _server_pk.size(); ++i) _server_pk[i] ^= body[i];
  // The count starts from two bytes of the server's key, the lower one first: 0x34 and 0x12 give
  // 0x1234.
  nonce_ = _server_pk[4] | _server_pk[5] << 8;
  clientSendKey_.resize(crypto_kx_SESSIONKEYBYTES);
  // The null pointer stands for the receiving key, which isn't needed, as Decode takes no key.
  bool isGood =
      crypto_kx_client_session_keys(nullptr, clientSendKey_.data(), clientPublicKey_.data(),
                                    clientSecretKey_.data(), _server_pk.data()) == 0;
  if (isGood) exchangeCryptState_ = EncryptState::Done;
}

void NetChannel::SendMsg(const Ref<NetSendPackage>& package) {
  LUA_METHOD(SendMsg, package);
  std::unique_lock held(lock_);
  if (!isRunWorkerThread_) {
    held.unlock();
    return Logger::LogError("SendMsg failed because NetChannel is Disposed");
  }
  sendQueue_.push_back(package);
  wakeWorker_.notify_one();
}

Ref<NetReceivePackage> NetChannel::PickMsg() {
  LUA_METHOD(PickMsg);
  std::unique_lock held(lock_);
  if (receiveQueue_.empty()) return none;
  Ref<NetReceivePackage> package = std::move(receiveQueue_.front());
  receiveQueue_.pop_front();
  receivedBytes_ -= SizeOf(*package);
  // isFull_ is cleared only once there is room again, and just one call gets the true value, so
  // receiving starts once. With 4194400 bytes waiting, taking a package of 200 leaves 4194200,
  // which is below the limit.
  const bool hasRoom = receivedBytes_ < mostReceived && std::exchange(isFull_, false);
  held.unlock();
  // Runs without the lock, since ProcessReceive takes the same lock when the bytes arrive.
  if (hasRoom) StartReceive();
  if (!std::exchange(waitsForReply_, false)) return package;
  // The reply to the key exchange is used up here and not shown to the caller, who gets the
  // package after it or none. The flag is already down, so that next package is treated as an
  // ordinary one.
  OnFirstPackage(package);
  return PickMsg();
}

bool NetChannel::HasMsg() {
  LUA_METHOD(HasMsg);
  std::lock_guard held(lock_);
  return !receiveQueue_.empty();
}

// The server answers the offered key, or refuses the login by a message without a body.
void NetChannel::OnFirstPackage(const Ref<NetReceivePackage>& package) {
  LUA_METHOD(OnFirstPackage, package);
  if (!package->BytesData.empty()) return OnExchangeCrypt(package->BytesData);
  // A refusal has no body, and its number carries the reason. HandleError then disposes of the
  // channel.
  int reason = NetPackageParser::ReverseValue(package->Num);
  HandleError(true, "ProcessReceive error :" + std::to_string(reason), true);
}

bool NetChannel::IsValid() const { LUA_GET(IsValid, isRunWorkerThread_); }

bool NetChannel::IsConnected() const {
  LUA_METHOD(IsConnected);
  // IsValid is asked first, as there is no socket to ask before InitChannel has stored one.
  return IsValid() && !isServerClose_ && ioSocket_->Connected();
}

bool NetChannel::IsServerClose() const { LUA_GET(IsServerClose, isServerClose_); }

EncryptState NetChannel::CurExchangeCryState() const {
  LUA_GET(CurExchangeCryState);
  return exchangeCryptState_;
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
  // Changed under the lock, so that the worker can't miss it between its test and its wait. Unsent
  // messages are dropped below, while received ones stay for PickMsg.
  isRunWorkerThread_ = false;
  exchangeCryptState_ = EncryptState::None;
  sendQueue_.clear();
  wakeWorker_.notify_one();
}

void NetChannel::ThreadUpdate() {
  LUA_METHOD(ThreadUpdate);
  const ByteBuffer& batch = *enCodeSendPackageParser_->GetBuffer();
  while (WaitForPackages()) {
    try {
      // The socket sends straight from this buffer, so it may be emptied only now, when
      // WaitForPackages has seen the last send end.
      enCodeSendPackageParser_->ClearBuffer();
      while (Ref<NetSendPackage> package = TakePackage()) EncodePackage(package);
    } catch (const std::exception& failure) {
      return MainThreadHandleException(failure.what());
    }
    if (batch.ReadableBytes() == 0) {  // all messages of the batch were dropped
      // No send will report its end for an empty batch. Without this call isSending_ would stay
      // true and the worker would wait until Dispose.
      ProcessSend(SocketError::Success);
      continue;
    }
    ioSocket_->Send(batch.Buf.data(), batch.ReadableBytes(),
                    [self = Ref(this)](SocketError error, size_t) { self->ProcessSend(error); });
  }
}

// Waits for messages to send. False when the worker is to leave.
bool NetChannel::WaitForPackages() {
  LUA_METHOD(WaitForPackages);
  std::unique_lock held(lock_);
  wakeWorker_.wait(held,
                   [this] { return !isRunWorkerThread_ || (!sendQueue_.empty() && !isSending_); });
  isSending_ = isRunWorkerThread_;
  return isSending_;
}

// The next message for this batch, or none when that has to wait for the next batch.
Ref<NetSendPackage> NetChannel::TakePackage() {
  LUA_METHOD(TakePackage);
  std::lock_guard held(lock_);
  // A message that doesn't fit stays at the front, so the order is kept across batches.
  if (sendQueue_.empty() || !enCodeSendPackageParser_->HasRoomFor(sendQueue_.front())) return none;
  Ref<NetSendPackage> package = std::move(sendQueue_.front());
  sendQueue_.pop_front();
  return package;
}

void NetChannel::EncodePackage(const Ref<NetSendPackage>& package) {
  LUA_METHOD(EncodePackage, package);
  EncryptState state = exchangeCryptState_;
  // There is no session key yet during the exchange, so the offered key goes out by the plain
  // encoding. In the state None a package is dropped.
  if (state == EncryptState::Exchanging) enCodeSendPackageParser_->Encode(package);
  if (state != EncryptState::Done) return;
  // A package that isn't encoded uses up no nonce.
  if (!enCodeSendPackageParser_->EncodeWithEncrypy(package, clientSendKey_, nonce_)) return;
  // After 4294967294 the count goes on with 1, so it takes neither 4294967295 nor 0 on the way.
  if (++nonce_ >= std::numeric_limits<uint32_t>::max()) nonce_ = 1;
}

void NetChannel::ProcessSend(SocketError error) {
  LUA_METHOD(ProcessSend, error);
  if (!isRunWorkerThread_) return;
  auto fail = [this, error] {
    HandleError(true, "ProcessSend error : {0}", {engine::enumName(error)});
  };
  // isSending_ stays true after an error, which holds the worker back until the main thread has
  // disposed of the channel.
  if (error != SocketError::Success) return Loom::QueueOnMainThread({this, fail});
  std::lock_guard held(lock_);
  isSending_ = false;
  wakeWorker_.notify_one();
}

void NetChannel::StartReceive() {
  LUA_METHOD(StartReceive);
  ByteBuffer& buffer = *decodeReceiveParser_->GetBuffer();
  // A full buffer holds the beginning of a message that is longer than the buffer. It has to grow,
  // as a receive without room could bring only 0 bytes, which ProcessReceive takes for a closed
  // connection.
  if (buffer.WriteableBytes() == 0) {
    std::string before = std::to_string(buffer.Capacity());
    decodeReceiveParser_->Resize();
    MainThreadHandleError(false, "ProcessReceive Resize Happend: From[" + before + "]To[" +
                                     std::to_string(buffer.Capacity()) + "]");
  }
  ioSocket_->Receive(
      buffer.Buf.data() + buffer.WriterIndex(), buffer.WriteableBytes(),
      [self = Ref(this)](SocketError error, size_t count) { self->ProcessReceive(error, count); });
}

void NetChannel::ProcessReceive(SocketError error, size_t count) {
  LUA_METHOD(ProcessReceive, error, count);
  if (!isRunWorkerThread_) return;
  if (error != SocketError::Success) {
    return MainThreadHandleError(true, "ProcessReceive error :" + engine::enumName(error));
  }
  if (count == 0) {
    isServerClose_ = true;
    return MainThreadHandleError(true, "Server Close");
  }
  std::string failure;
  try {
    decodeReceiveParser_->SetDataSize(static_cast<int>(count));
    decodeReceiveParser_->Decode(decodeTempList_);
  } catch (const std::exception& broken) {
    // The failure is only noted here, so that the packages decoded before it still reach the
    // queue.
    failure = broken.what();
  }
  bool isFull;
  {
    std::lock_guard held(lock_);
    // The sizes are added up before the move, which leaves the list's references empty.
    for (const auto& package : decodeTempList_) receivedBytes_ += SizeOf(*package);
    std::ranges::move(decodeTempList_, std::back_inserter(receiveQueue_));
    // After a failure the channel doesn't count as full, or PickMsg would start receiving again on
    // a broken stream.
    isFull = isFull_ = failure.empty() && receivedBytes_ >= mostReceived;
  }
  decodeTempList_.clear();
  if (!failure.empty()) return MainThreadHandleException(failure);
  // The copy made under the lock decides, because PickMsg may have cleared isFull_ and begun to
  // receive since, and a second receive must not run beside that one.
  if (!isFull) StartReceive();
}

void NetChannel::MainThreadHandleError(bool isDispose, const std::string& error) {
  LUA_METHOD(MainThreadHandleError, isDispose, error);
  // The text is captured by value, since the caller's string may be gone when the main thread gets
  // to it.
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
