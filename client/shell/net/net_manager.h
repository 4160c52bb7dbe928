#pragma once
#include "client/core/module_manager.h"
#include "client/shell/net/net_model.h"
#include "engine/device/device.h"
#include "engine/frame/interval.h"

namespace client {

// The rules' way to the game server. They hear of each change of the connection and of the network,
// and decide on what follows: the client itself never connects again.
class NetManager : public ModuleManager<NetManager> {
 public:
  NetManager();

  ENetworkState State() const;
  bool IsExchangeEncrypt() const;
  bool IsReady() const;  // connected, and messages are enciphered

  void Start() override;
  void Tick(float deltaTime) override;
  void End() override;

  void ConnectServer(const std::string& host, int port);
  void DisconnectServer(DisconnectReason reason);
  // Dropped unless connected.
  void SendBytesMsg(uint16_t msgType, const Bytes& bytesData);
  void SendExplicit(const std::string& content);  // a text without a message number
  // Hands the rules the messages that have arrived, in order and as many as have room in a frame.
  void PickUpMsg();

  // The length of a file on the web, from its headers. Blocks for up to 5 seconds.
  int64_t GetNetObjSize(const std::string& url, Out<bool> hasError);
  void PrintSocketState();
  BOOST_DESCRIBE_CLASS(NetManager, (ModuleManager<NetManager>), (), (), ())

 private:
  void checkNetReachability(float deltaTime);

  const Ref<NetModel> mainServer_;
  engine::Reachability networkReachability_;
  engine::Interval reachability_{0.5f};
};

}  // namespace client
