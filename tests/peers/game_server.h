#pragma once
#include <atomic>
#include <cstdint>
#include <deque>
#include <mutex>
#include <random>
#include <string>
#include <thread>
#include <vector>

// A small game server on the loopback address, with the faults of real ones. It is written from the
// protocol and shares no code with the client, so that each proves the other. It serves one client
// at a time: a new one takes the place of the old.
class GameServer {
 public:
  // The seed is a secret of 32 bytes that the clients know, too.
  explicit GameServer(const std::string& seed);
  ~GameServer();

  int port() const { return port_; }

  // How the server treats clients that connect from now on.
  struct Manner {
    bool silent = false;      // accepts clients, and says nothing
    int refusal = -1;         // turns the login down with this number
    int64_t cutAfter = -1;    // closes the connection after so many bytes
    int most = 0;             // sends in random pieces of up to so many bytes
    int delay = 0;            // milliseconds before each piece is sent
    bool echo = true;         // sends every message back
    std::string behind = {};  // goes out in one piece with the answer to the login
  };
  void behave(const Manner& manner);

  struct Message {
    uint16_t number;
    std::string body;
    bool enciphered;
  };
  std::vector<Message> received() const;          // the latest thousand messages
  int32_t serverId() const { return serverId_; }  // the server's id that the last client asked for
  // What a client did against the protocol, or nothing.
  std::string complaint() const;

  void send(uint16_t number, const std::string& body) { sendBytes(frame(number, body)); }
  void sendBytes(std::string bytes);  // sends the bytes as they are
  void cut();
  static std::string frame(uint16_t number, const std::string& body);

 private:
  struct Broken;

  void serve();
  void welcome(int client);
  void read();
  void handle(const std::string& sequence);
  void logIn(const std::string& sequence);
  Message open(const std::string& sequence);
  std::string decipher(const std::string& sequence) const;
  void hangUp();

  const std::string seed_;
  int listener_ = -1;
  int port_ = 0;
  std::atomic<bool> over_ = false;
  std::atomic<int32_t> serverId_ = 0;

  mutable std::recursive_mutex lock_;  // guards all fields below
  Manner next_, manner_;
  int client_ = -1;
  int64_t sent_ = 0;
  std::string stream_;  // what has arrived and isn't read yet
  std::string key_;     // the key of the connection; none before the login
  uint64_t counter_ = 0;
  bool enciphers_ = false;
  std::deque<Message> received_;
  std::string complaint_;
  std::minstd_rand random_;

  std::thread server_;
};
