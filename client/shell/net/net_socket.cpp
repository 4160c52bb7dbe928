#include "client/shell/net/net_socket.h"

#include <netinet/tcp.h>

#include <boost/asio.hpp>
#include <thread>

#include "engine/base/log.h"

namespace client {
namespace {

namespace asio = boost::asio;
using boost::system::error_code;

// Waits for all sockets on a thread of its own. It is never torn down, since sockets
// may outlive the game.
asio::io_context& Network() {
  static auto* context = [] {
    auto* made = new asio::io_context(1);
    std::thread([made] {
      auto stay = asio::make_work_guard(*made);
      while (!engine::guarded("network", [&] { made->run(); })) {
      }
    }).detach();
    return made;
  }();
  return *context;
}

SocketError ErrorOf(const error_code& code) {
  static const std::pair<error_code, SocketError> known[] = {
      {{}, SocketError::Success},
      {asio::error::eof, SocketError::Success},
      {asio::error::operation_aborted, SocketError::OperationAborted},
      {asio::error::network_unreachable, SocketError::NetworkUnreachable},
      {asio::error::connection_aborted, SocketError::ConnectionAborted},
      {asio::error::connection_reset, SocketError::ConnectionReset},
      {asio::error::broken_pipe, SocketError::ConnectionReset},
      {asio::error::timed_out, SocketError::TimedOut},
      {asio::error::connection_refused, SocketError::ConnectionRefused},
      {asio::error::host_unreachable, SocketError::HostUnreachable},
  };
  for (const auto& [platform, error] : known) {
    if (code == platform) return error;
  }
  bool unnamed = code.category() == asio::error::get_netdb_category() ||
                 code.category() == asio::error::get_addrinfo_category();
  return unnamed ? SocketError::HostNotFound : SocketError::SocketError;
}

// Lets messages go out at once, and notices within half a minute when the other side
// vanishes without a word, as a phone that changes its network does.
void Tune(asio::ip::tcp::socket& socket) {
  auto set = [&](int level, int option, int value) {
    setsockopt(socket.native_handle(), level, option, &value, sizeof value);
  };
  set(IPPROTO_TCP, TCP_NODELAY, 1);
  set(SOL_SOCKET, SO_KEEPALIVE, 1);
  set(IPPROTO_TCP, TCP_KEEPIDLE, 10);  // seconds of silence before the other side is asked
  // Seconds between two questions whether the server is still there.
  set(IPPROTO_TCP, TCP_KEEPINTVL, 5);
  // Milliseconds after which a server that doesn't answer counts as lost.
  set(IPPROTO_TCP, TCP_USER_TIMEOUT, 25'000);
}

}  // namespace

struct NetSocket::Tcp {
  asio::ip::tcp::socket socket{Network()};
  asio::ip::tcp::resolver resolver{Network()};
};

NetSocket::NetSocket() : tcp_(std::make_unique<Tcp>()) {}
NetSocket::~NetSocket() = default;

void NetSocket::Connect(const std::string& host, int port, Done done) {
  asio::post(Network(), [self = Ref(this), host, port, done = std::move(done)] {
    auto connected = [self, done](const error_code& code, const asio::ip::tcp::endpoint&) {
      if (!code) Tune(self->tcp_->socket);
      self->connected_ = !code;
      done(ErrorOf(code), 0);
    };
    if (port < 1 || port > 65535) return done(SocketError::HostNotFound, 0);
    self->tcp_->resolver.async_resolve(
        host, std::to_string(port), asio::ip::tcp::resolver::numeric_service,
        [self, done, connected](const error_code& code, const auto& addresses) {
          if (code || self->closed_)
            return done(code ? ErrorOf(code) : SocketError::OperationAborted, 0);
          asio::async_connect(self->tcp_->socket, addresses, connected);
        });
  });
}

void NetSocket::Send(const uint8_t* from, size_t count, Done done) {
  asio::post(Network(), [self = Ref(this), from, count, done = std::move(done)] {
    asio::async_write(
        self->tcp_->socket, asio::buffer(from, count),
        [self, done](const error_code& code, size_t sent) { done(ErrorOf(code), sent); });
  });
}

void NetSocket::Receive(uint8_t* to, size_t room, Done done) {
  asio::post(Network(), [self = Ref(this), to, room, done = std::move(done)] {
    self->tcp_->socket.async_read_some(
        asio::buffer(to, room),
        [self, done](const error_code& code, size_t count) { done(ErrorOf(code), count); });
  });
}

void NetSocket::Close() {
  connected_ = false;
  asio::post(Network(), [self = Ref(this)] {
    error_code ignored;
    self->closed_ = true;
    self->connected_ = false;
    self->tcp_->resolver.cancel();
    self->tcp_->socket.shutdown(asio::ip::tcp::socket::shutdown_both, ignored);
    self->tcp_->socket.close(ignored);
  });
}

}  // namespace client
