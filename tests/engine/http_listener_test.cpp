/*
 * Starts an HttpListener on the local machine and talks to it as a client would, through Post() or
 * a bare socket. The handler fills in exchange->response, and the tests look at the status and
 * body that reach the client. It runs while the test's own thread blocks in get(), so it works on
 * another thread. Each test makes its CheckedEngine first, so that it outlives the listener.
 */
#include "engine/web/http_listener.h"

#include <boost/asio/ip/tcp.hpp>
#include <future>

#include "engine/web/http.h"
#include "tests/engine_fixture.h"

using namespace engine;

namespace {

struct Answer {
  int status = 0;
  std::string body;
};

// Posts from another thread, as a peer does. Without any answer the status is 0.
std::future<Answer> Post(const HttpListener& listener, const std::string& body) {
  HttpTransfer transfer;
  // The port is read here, before the thread begins, so the listener may be destroyed while the
  // request is under way.
  transfer.url = "http://127.0.0.1:" + std::to_string(listener.port()) + "/path?query";
  transfer.body = toBytes(body);
  return std::async(std::launch::async, [transfer]() mutable {
    Answer answer;
    transfer.began = [&](const HttpAnswer& head) { return (answer.status = head.status) != 0; };
    transfer.receive = [&](std::string_view piece) { return !answer.body.append(piece).empty(); };
    transfer.run();
    return answer;
  });
}

using Exchange = std::shared_ptr<HttpListener::Exchange>;

}  // namespace

TEST(HttpListener, AnswersOneRequestAfterTheOther) {
  CheckedEngine engine;
  engine.expectError("broken");
  HttpListener listener([](const Exchange& exchange) {
    if (exchange->request.body == "broken") throw std::runtime_error("broken");
    exchange->response = {200, "", exchange->request.target + " " + exchange->request.body};
  });
  // Port 0 lets the system choose a free one, so tests don't collide; port() tells which it is.
  listener.start("127.0.0.1", 0);
  EXPECT_EQ(Post(listener, "broken").get().status, 503);
  // One byte above the limit is answered with 413.
  EXPECT_EQ(Post(listener, std::string(HttpListener::largestBody + 1, 'x')).get().status, 413);
  // Both requests are sent before either answer is read, and each client must get the answer to
  // its own body.
  std::future<Answer> answers[] = {Post(listener, "a"), Post(listener, "b")};
  EXPECT_EQ(answers[0].get().body, "/path?query a");
  EXPECT_EQ(answers[1].get().body, "/path?query b");
}

// A page in the developer's browser may post to any port of his machine.
TEST(HttpListener, TakesNothingFromWebPages) {
  CheckedEngine engine;
  HttpListener listener([](const Exchange& exchange) { exchange->response.status = 200; });
  listener.start("127.0.0.1", 0);
  // A Host that names this machine passes, with or without a port. An Origin header is refused
  // whatever it says and however its name is spelled.
  const std::pair<const char*, const char*> cases[] = {
      {"Host: 127.0.0.1:10088", "200"},
      {"Host: localhost", "200"},
      {"Host: [::1]:10088", "200"},
      {"Host: localhost\r\nOrigin: http://localhost", "403"},
      {"Host: localhost\r\norigin: null", "403"},
      {"Host: strange.example:10088", "403"},  // a name that its owner has led here
      {"Host: 192.0.2.1", "403"},
  };
  for (auto [headers, status] : cases) {
    boost::asio::ip::tcp::iostream peer("127.0.0.1", std::to_string(listener.port()));
    // The flush matters: without it the request could stay in the stream's buffer while the test
    // waits for an answer.
    peer << "POST / HTTP/1.1\r\n" << headers << "\r\nContent-Length: 1\r\n\r\na" << std::flush;
    std::string protocol, answer;
    // A status line such as "HTTP/1.1 200 OK" has the status as its second word.
    peer >> protocol >> answer;
    EXPECT_EQ(answer, status) << headers;
  }
}

TEST(HttpListener, HangsUpOnWhoSpeaksNoHttp) {
  CheckedEngine engine;
  HttpListener listener([](const Exchange&) {});
  listener.start("127.0.0.1", 0);
  boost::asio::ip::tcp::iostream peer("127.0.0.1", std::to_string(listener.port()));
  peer << "hello\r\n\r\n" << std::flush;
  EXPECT_EQ(peer.get(), EOF);  // the line is closed at once, not when the next client calls
  // The listener goes on after the bad client. 503 is what a client gets when the handler leaves
  // the response untouched.
  EXPECT_EQ(Post(listener, "a").get().status, 503);
}

TEST(HttpListener, EndsWhileARequestWaits) {
  CheckedEngine engine;
  std::promise<Exchange> received;
  auto listener = std::make_unique<HttpListener>(
      [&](const Exchange& exchange) { received.set_value(exchange); });
  listener->start("127.0.0.1", 0);
  std::future<Answer> answer = Post(*listener, "a");
  Exchange waiting = received.get_future().get();
  EXPECT_TRUE(waiting->open());
  // Destroying the listener must not wait for the open request. The client gets no answer, and the
  // exchange the test still holds reports itself closed.
  listener = nullptr;
  EXPECT_EQ(answer.get().status, 0);
  EXPECT_FALSE(waiting->open());
}

TEST(HttpListener, RefusesAPortThatIsTaken) {
  CheckedEngine engine;
  HttpListener first({}), second({});
  first.start("127.0.0.1", 0);
  EXPECT_THROW(second.start("127.0.0.1", first.port()), std::exception);
  // A failed start leaves the port at 0.
  EXPECT_EQ(second.port(), 0);
}
