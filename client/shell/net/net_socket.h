#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "client/core/object.h"

namespace client {

// What ended a socket's work, by the numbers that the platform uses.
enum class SocketError {
  Success = 0,
  OperationAborted = 995,
  NetworkUnreachable = 10051,
  ConnectionAborted = 10053,
  ConnectionReset = 10054,
  TimedOut = 10060,
  ConnectionRefused = 10061,
  HostUnreachable = 10065,
  HostNotFound = 11001,
  SocketError = -1,  // any other error
};
BOOST_DESCRIBE_ENUM(SocketError, Success, OperationAborted, NetworkUnreachable, ConnectionAborted,
                    ConnectionReset, TimedOut, ConnectionRefused, HostUnreachable, HostNotFound,
                    SocketError)

// One TCP connection. Any thread may call; the work is done on the one network thread,
// which calls back there. Memory that is passed must stay until the callback.
class NetSocket : public Object {
 public:
  using Done = std::function<void(SocketError error, size_t count)>;

  NetSocket();
  ~NetSocket() override;

  // Connects to a host, trying its addresses one after the other.
  void Connect(const std::string& host, int port, Done done);
  bool Connected() const { return connected_; }

  void Send(const uint8_t* from, size_t count, Done done);  // sends all bytes
  // Receives the bytes that are there. 0 bytes mean the stream's end.
  void Receive(uint8_t* to, size_t room, Done done);
  // Closes the connection. Work that is under way ends as aborted.
  void Close();
  BOOST_DESCRIBE_CLASS(NetSocket, (Object), (), (), ())

 private:
  struct Tcp;
  const std::unique_ptr<Tcp> tcp_;
  std::atomic<bool> connected_ = false;
  bool closed_ = false;  // used by the network thread alone
};

}  // namespace client
