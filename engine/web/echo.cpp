#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "engine/device/device.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

int64_t millisecondsSince(Clock::time_point start) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
}

// Sends one echo request and waits for its answer. The system numbers the requests of such a socket
// by itself and hands it only its own answers.
bool answers(int socket, const addrinfo& host, int limit) {
  icmphdr request{};
  request.type = ICMP_ECHO;
  timeval wait{limit / 1000, limit % 1000 * 1000};
  icmphdr answer{};
  return setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &wait, sizeof wait) == 0 &&
         sendto(socket, &request, sizeof request, 0, host.ai_addr, host.ai_addrlen) > 0 &&
         recv(socket, &answer, sizeof answer, 0) >= static_cast<ssize_t>(sizeof answer) &&
         answer.type == ICMP_ECHOREPLY;
}

}  // namespace

int64_t echo(const std::string& host, int limit) {
  addrinfo kind{};
  kind.ai_family = AF_INET;
  addrinfo* found = nullptr;
  if (getaddrinfo(host.c_str(), nullptr, &kind, &found) != 0) return -1;
  int64_t time = -1;
  int socket = ::socket(AF_INET, SOCK_DGRAM, IPPROTO_ICMP);
  if (socket >= 0) {
    Clock::time_point start = Clock::now();
    if (answers(socket, *found, limit)) time = millisecondsSince(start);
    close(socket);
  }
  freeaddrinfo(found);
  return time;
}

}  // namespace engine
