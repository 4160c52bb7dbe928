#pragma once
#include <boost/describe/class.hpp>
#include <functional>
#include <memory>
#include <string>

namespace engine {

struct HttpRequest {
  std::string method;
  std::string target;  // path and query, as the client sent them
  std::string body;
};
BOOST_DESCRIBE_STRUCT(HttpRequest, (), (method, target, body))

struct HttpResponse {
  int status = 503;
  std::string reason;  // the words for the status; the usual ones when this is empty
  std::string body;
};
BOOST_DESCRIBE_STRUCT(HttpResponse, (), (status, reason, body))

// A small HTTP server for tools. It takes one request at a time, on a thread of its own, and
// refuses requests of web pages.
class HttpListener {
 public:
  // An HTTP request that waits for its response, which goes out when nobody holds the
  // Exchange any more.
  class Exchange;
  using Handler = std::function<void(const std::shared_ptr<Exchange>& exchange)>;

  // The handler of requests runs on the listener's thread.
  explicit HttpListener(Handler handler);
  // The end of the listener waits for nobody: a request without its response loses its connection.
  ~HttpListener();
  HttpListener(const HttpListener&) = delete;

  // Begins to listen. Throws when the port can't be opened. Port 0 takes a free one.
  void start(const std::string& address, int port);
  int port() const { return port_; }  // the port, or 0 when the server doesn't listen

  static constexpr size_t largestBody = 1 << 20;

 private:
  struct Server;
  std::shared_ptr<Server> server_;
  int port_ = 0;
};

class HttpListener::Exchange {
 public:
  Exchange(std::weak_ptr<Server> server, HttpRequest request)
      : request(std::move(request)), server_(std::move(server)) {}
  ~Exchange();

  // Whether a response can still be sent: false once the listener has ended.
  bool open() const { return !server_.expired(); }

  const HttpRequest request;
  HttpResponse response;

 private:
  std::weak_ptr<Server> server_;
};

}  // namespace engine
