#pragma once
#include "client/core/object.h"
#include "client/shell/net/net_receive_package.h"
#include "client/shell/net/net_send_package.h"

namespace client {

class NetChannel;
class NetSocket;
enum class SocketError;

enum class ENetworkState { None = 3, Connecting, Connected, ConnectTimeOut };
BOOST_DESCRIBE_ENUM(ENetworkState, None, Connecting, Connected, ConnectTimeOut)

BOOST_DEFINE_ENUM_CLASS(DisconnectReason, TimeOut, LocalCutOff, Other, Refuse)

// The state of the server connection: makes it, notices its loss and tells the rules of
// every change.
class NetModel : public Object {
 public:
  ~NetModel() override;

  ENetworkState State() const;
  void State(ENetworkState state);
  // Whether messages are enciphered by now.
  bool IsExchangeEncrypt() const;

  // Connects to a server. Does nothing while there is a connection, or one is being made.
  void ConnectServer(const std::string& host, int port);
  void DisconnectServer(DisconnectReason reason);
  void SendMsg(const Ref<NetSendPackage>& package);
  Ref<NetReceivePackage> PickMsg();
  void Tick(float deltaTime);
  // Does nothing until the rules replace it.
  void PrintSocketState();
  BOOST_DESCRIBE_CLASS(NetModel, (Object), (), (), ())

 private:
  void ConnectAsync(const std::string& host, int port);
  void ProcessConnected(const Ref<NetSocket>& socket, SocketError error, const std::string& remote);
  void UpdateCheckState();
  void CheckTimeOut();
  bool IsOverdue() const;
  void CloseSocket();

  ENetworkState state_ = ENetworkState::None;
  Ref<NetSocket> socket_;
  Ref<NetChannel> mainChanel_;
  double deadline_ = 0;  // outside time by which the present step towards the server must be done
};

}  // namespace client
