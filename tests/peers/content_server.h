#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small content-delivery server on the loopback address, with the faults of real ones. It answers
// each request with one connection.
class ContentServer {
 public:
  explicit ContentServer(const std::string& folder);
  ~ContentServer();

  std::string address() const;  // "http://127.0.0.1:PORT"

  // Faults of the server. They befall requests for paths with a certain end, as often as told; -1
  // means always.
  enum class Fault {
    Cut,          // closes the connection after `amount` bytes of the body
    IgnoreRange,  // sends the whole file, though a part was asked for
    OtherRange,   // sends the file from `amount` on, and states so
    Status,       // answers with the status `amount`
    TooMuch,      // states and sends `amount` bytes more
    Endless,      // states no length, and sends `amount` bytes more
    TooLittle,    // leaves out the last `amount` bytes, and states so
    OtherBytes,   // turns every byte of the body over
    Silent,       // accepts and says nothing until it ends
    Page,         // answers with a web page, as a Wi-Fi before its login
    Slow,         // waits `amount` milliseconds before each 64 KiB
    Drip          // waits `amount` milliseconds before each byte
  };
  void fault(const std::string& path, Fault fault, int64_t amount = 0, int times = -1);
  void heal();

  // All requests so far, as "GET /path bytes=5-", each with its body.
  std::vector<std::string> requests() const;

 private:
  struct Trouble {
    std::string path;
    Fault fault;
    int64_t amount;
    int times;
  };
  struct Connections;

  void serve();
  void answer(int socket);
  Trouble* troubleFor(const std::string& path);

  const std::string folder_;
  int listener_ = -1;
  int port_ = 0;
  std::atomic<bool> over_ = false;
  mutable std::mutex lock_;
  std::vector<Trouble> troubles_;
  std::vector<std::string> requests_;
  std::vector<std::thread> workers_;
  std::thread server_;
};
