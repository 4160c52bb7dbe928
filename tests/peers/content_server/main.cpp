// Serves a folder on the loopback address until it is stopped, as slowly as a phone gets it. Prints the
// address.
#include <csignal>
#include <filesystem>
#include <iostream>

#include "tests/peers/content_server.h"

int main(int count, char** words) {
  if (count != 2 || !std::filesystem::is_directory(words[1])) {
    std::cerr << "content_server FOLDER" << std::endl;
    return 2;
  }
  sigset_t end;
  sigemptyset(&end);
  sigaddset(&end, SIGINT);
  sigaddset(&end, SIGTERM);
  // Blocked before the server has threads, which inherit that.
  pthread_sigmask(SIG_BLOCK, &end, nullptr);
  ContentServer server(words[1]);
  server.fault("", ContentServer::Fault::Slow, 10);
  std::cout << server.address() << std::endl;
  int signal = 0;
  sigwait(&end, &signal);
  return 0;
}
