/*
 * Sends numbered messages at a steady pace to a server that returns them in pieces, and checks the
 * number and body of each against a running count. Afterwards it measures the process at rest,
 * where waiting threads should use hardly any processor time.
 */
#include <sys/resource.h>

#include "tests/threads/net_test.h"

namespace client {
namespace {

using Clock = std::chrono::steady_clock;

double ProcessorSeconds() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  auto seconds = [](const timeval& time) { return time.tv_sec + time.tv_usec / 1e6; };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

// SOAK_SECONDS=120 runs the long form.
double SoakSeconds() {
  const char* wanted = std::getenv("SOAK_SECONDS");
  return wanted ? std::stod(wanted) : 2;
}

// Two thousand messages a second there and back, in random pieces: each comes once, in order.
TEST_F(NetTest, Soak) {
  constexpr int perSecond = 2000;
  server.behave({.most = 300});
  ASSERT_TRUE(ConnectWhole());
  int sent = 0, back = 0, wrong = 0;
  auto body = [](int number) {
    // The length follows from the number, between 0 and 199 dots: message 1 has 7919 % 200 = 119.
    // So the receiver can rebuild each body.
    return engine::toBytes(std::to_string(number) + std::string(number * 7919 % 200, '.'));
  };
  LuaManager::Instance()->FunHandleMsg = [&](uint16_t number, const Bytes& bytes) {
    // Message numbers wrap after 65535, but the body holds the full count, so a message that is
    // lost or doubled still shows.
    wrong += number != static_cast<uint16_t>(back) || bytes != body(back);
    ++back;
  };
  const int all = static_cast<int>(SoakSeconds() * perSecond);
  auto start = Clock::now();
  auto isDone = [&] {
    std::chrono::duration<double> passed = Clock::now() - start;
    // Sends as many as the clock allows by now, which makes up for slow frames.
    for (; sent < all && sent < passed.count() * perSecond; ++sent) {
      Net()->SendBytesMsg(static_cast<uint16_t>(sent), body(sent));
    }
    return back == all;
  };
  while (sent < all) ASSERT_TRUE(Until([&, before = sent] { return isDone() || sent > before; }));
  EXPECT_TRUE(Until(isDone));
  EXPECT_EQ(wrong, 0);
  EXPECT_EQ(server.received().size(), 1000u) << "the server remembers all that it ever heard";

  double before = ProcessorSeconds();
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  EXPECT_LT(ProcessorSeconds() - before, 0.1) << "a thread spins while nothing happens";
}

}  // namespace
}  // namespace client
