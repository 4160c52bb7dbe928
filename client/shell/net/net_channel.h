#pragma once
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>

#include "client/shell/net/net_proto_decode_package_parser.h"
#include "client/shell/net/net_proto_encode_package_parser.h"
#include "client/shell/net/net_socket.h"

namespace client {

// How far the enciphering of a connection is. None: nothing is sent. While keys are
// exchanged messages go out plain, then enciphered.
BOOST_DEFINE_ENUM_CLASS(EncryptState, None, Exchanging, ExchangeEncrypted, Done)

// One established connection to the game server. A worker sends what any thread has
// queued, the network thread receives, and the main thread picks what has arrived.
// NetModel, which made the socket, closes it.
class NetChannel : public Object {
 public:
  NetChannel();

  void InitChannel(const Ref<NetSocket>& socket);
  // Offers the server a key. The first message from the server is its answer.
  void ExchangeEncrypt();
  void OnExchangeCrypt(const Bytes& body);

  // Queues a message. Any thread may call this.
  void SendMsg(const Ref<NetSendPackage>& package);
  // The oldest message that has arrived, or none. Messages that came before the
  // connection was lost stay.
  Ref<NetReceivePackage> PickMsg();
  bool HasMsg();

  bool IsValid() const;  // whether the channel has a socket and isn't disposed
  bool IsConnected() const;
  bool IsServerClose() const;
  EncryptState CurExchangeCryState() const;
  void ProcessHeartBeatPackage(int num, const Bytes& bytes);
  void Dispose();
  BOOST_DESCRIBE_CLASS(NetChannel, (Object), (), (), ())

 private:
  // These methods run on the worker.
  void ThreadUpdate();
  bool WaitForPackages();
  Ref<NetSendPackage> TakePackage();
  void EncodePackage(const Ref<NetSendPackage>& package);

  // These methods run on the network thread.
  void StartReceive();
  void ProcessReceive(SocketError error, size_t count);
  void ProcessSend(SocketError error);

  void OnFirstPackage(const Ref<NetReceivePackage>& package);
  void HandleError(bool isDispose, const std::string& error, bool isException);
  void HandleError(bool isDispose, const std::string& format, const Rest& args);
  void MainThreadHandleError(bool isDispose, const std::string& error);
  void MainThreadHandleException(const std::string& error);

  Ref<NetSocket> ioSocket_;
  const Ref<NetProtoEncodePackageParser> enCodeSendPackageParser_;  // used by the worker alone
  // The decoder and the list below it are used by the network thread alone.
  const Ref<NetProtoDecodePackageParser> decodeReceiveParser_;
  std::vector<Ref<NetReceivePackage>> decodeTempList_;

  std::mutex lock_;  // guards the next four fields of the channel
  std::deque<Ref<NetSendPackage>> sendQueue_;
  std::deque<Ref<NetReceivePackage>> receiveQueue_;
  size_t receivedBytes_ = 0;  // size of all messages in `receiveQueue_`
  bool isFull_ = false;       // nothing more is received until the main thread has handled some
  bool isSending_ = false;
  std::atomic<bool> isRunWorkerThread_ = false;  // whether the worker runs; false once disposed
  std::condition_variable wakeWorker_;

  // The worker reads key and counter when this state says that they are there.
  std::atomic<EncryptState> exchangeCryptState_ = EncryptState::None;
  Bytes clientPublicKey_, clientSecretKey_, clientSendKey_;
  int64_t nonce_ = 1;
  bool waitsForReply_ = false;
  std::atomic<bool> isServerClose_ = false;
};

}  // namespace client
