#include "engine/web/http_listener.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <optional>
#include <thread>

#include "engine/base/log.h"

namespace engine {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using boost::beast::error_code;

// The part of the listener that runs on its thread, one step after the other: accept, read,
// answer, accept ...
struct HttpListener::Server : std::enable_shared_from_this<Server> {
  explicit Server(Handler handler) : handler(std::move(handler)) {}

  void accept() {
    acceptor.async_accept([this](error_code failure, tcp::socket socket) {
      if (failure) return Log::error("The HTTP listener has ended: " + failure.message());
      connection.emplace(std::move(socket));
      read();
    });
  }

  void read() {
    parser.emplace();
    parser->body_limit(largestBody);
    buffer.clear();
    connection->expires_after(patience);
    http::async_read(*connection, buffer, *parser, [this](error_code failure, size_t) {
      if (failure == http::error::body_limit) return answer({413, "", ""});
      if (failure) {
        connection.reset();  // the client spoke no HTTP, or said nothing at all
        return accept();
      }
      auto& message = parser->get();
      if (!isFromTool(message)) return answer({403, "", ""});
      HttpRequest request{message.method_string(), message.target(), std::move(message.body())};
      guarded("HTTP listener",
              [&] { handler(std::make_shared<Exchange>(weak_from_this(), std::move(request))); });
    });
  }

  // Whether a request comes from a tool, and not from a web page that somebody has open: browsers
  // let pages post here. They tell the page's origin, or call this machine by a name of the page's.
  bool isFromTool(const http::request<http::string_body>& message) const {
    if (message.count(http::field::origin) > 0) return false;
    std::string host(message[http::field::host]);
    if (size_t port = host.rfind(':'); port != host.npos && !host.ends_with(']')) host.resize(port);
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    if (host.empty() || host == "localhost") return true;
    error_code noAddress, gone;
    auto address = asio::ip::make_address(host, noAddress);
    auto here = connection->socket().local_endpoint(gone).address();
    return !noAddress && (address.is_loopback() || address == here);
  }

  void answer(const HttpResponse& given) {
    response = {static_cast<http::status>(given.status), 11, given.body};
    if (!given.reason.empty()) response.reason(given.reason);
    response.keep_alive(false);
    response.prepare_payload();
    connection->expires_after(patience);
    http::async_write(*connection, response, [this](error_code failure, size_t) {
      if (failure) Log::error("An HTTP answer didn't arrive: " + failure.message());
      error_code ignored;
      connection->socket().shutdown(tcp::socket::shutdown_send, ignored);
      connection->expires_after(std::chrono::seconds(1));
      hangUp();
    });
  }

  // Closes the connection once the client has closed its side. One that still sends would
  // lose its answer.
  void hangUp() {
    buffer.clear();
    connection->async_read_some(buffer.prepare(1 << 16), [this](error_code failure, size_t) {
      if (!failure) return hangUp();
      connection.reset();
      accept();
    });
  }

  static constexpr std::chrono::seconds patience{30};  // how long to wait for a silent client

  const Handler handler;
  asio::io_context io{1};
  // Keeps the thread running while a request waits for its answer.
  asio::executor_work_guard<asio::io_context::executor_type> work{io.get_executor()};
  tcp::acceptor acceptor{io};
  std::optional<boost::beast::tcp_stream> connection;
  boost::beast::flat_buffer buffer;
  std::optional<http::request_parser<http::string_body>> parser;
  http::response<http::string_body> response;
  std::thread thread;
};

HttpListener::HttpListener(Handler handler)
    : server_(std::make_shared<Server>(std::move(handler))) {}

HttpListener::~HttpListener() {
  server_->io.stop();
  if (server_->thread.joinable()) server_->thread.join();
}

void HttpListener::start(const std::string& address, int port) {
  try {
    tcp::endpoint place(asio::ip::make_address(address), static_cast<uint16_t>(port));
    server_->acceptor = tcp::acceptor(server_->io, place);
  } catch (const boost::system::system_error& failure) {
    throw Error(failure.code().message());  // the exception's own text names lines of Boost
  }
  port_ = server_->acceptor.local_endpoint().port();
  server_->accept();
  server_->thread = std::thread([server = server_.get()] { server->io.run(); });
}

HttpListener::Exchange::~Exchange() {
  std::shared_ptr<Server> server = server_.lock();
  if (!server) return;
  asio::post(server->io,
             [server = server.get(), response = std::move(response)] { server->answer(response); });
}

}  // namespace engine
