/*
 * Plays the server of an enciphered protocol on a loopback port, for one client at a time. Its
 * thread gathers bytes in stream_ until a sequence is whole; the first has to be a login, which
 * yields the key, and later ones are opened as messages and kept for the test. Sequences from the
 * client begin with a length of 2 bytes, frames to it with one of 4. The test's thread shares the
 * connection and the results under lock_. A breach of the protocol ends the connection and leaves
 * a complaint.
 */
#include "tests/peers/game_server.h"

#include <arpa/inet.h>
#include <mbedtls/chacha20.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sodium.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>

namespace {

const unsigned char* bytes(const std::string& text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// Writes a number with its most significant byte first, as the protocol has all numbers.
std::string written(uint64_t value, int size) {
  std::string text;
  while (size-- > 0) text += static_cast<char>(value >> (8 * size));
  return text;
}
uint64_t readNumber(const std::string& text, size_t at, int size) {
  uint64_t value = 0;
  // The bytes are read as unsigned, or those above 127 would spoil the higher bits. The caller has
  // to check that the text is long enough.
  for (int i = 0; i < size; ++i) value = value << 8 | bytes(text)[at + i];
  return value;
}

}  // namespace

// Thrown while a sequence is handled; read catches it, keeps its text as the complaint and hangs
// up.
struct GameServer::Broken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

GameServer::GameServer(const std::string& seed) : seed_(seed) {
  listener_ = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in place{};
  place.sin_family = AF_INET;
  place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof place;
  // The seed is laid over a public key of 32 bytes, byte by byte, so it needs the same length.
  if (seed.size() != 32 || sodium_init() < 0 ||
      bind(listener_, reinterpret_cast<sockaddr*>(&place), size) != 0 ||
      listen(listener_, 64) != 0 ||
      getsockname(listener_, reinterpret_cast<sockaddr*>(&place), &size) != 0) {
    throw std::runtime_error("The game server can't start");
  }
  port_ = ntohs(place.sin_port);
  server_ = std::thread([this] { serve(); });
}

GameServer::~GameServer() {
  over_ = true;
  server_.join();
  hangUp();
  close(listener_);
}

void GameServer::behave(const Manner& manner) {
  std::lock_guard held(lock_);
  // Takes effect with the next connection; the current one keeps the manner it was welcomed with.
  next_ = manner;
}

std::vector<GameServer::Message> GameServer::received() const {
  std::lock_guard held(lock_);
  return {received_.begin(), received_.end()};
}

std::string GameServer::complaint() const {
  std::lock_guard held(lock_);
  return complaint_;
}

void GameServer::serve() {
  while (!over_) {
    pollfd waiting[] = {{listener_, POLLIN, 0}, {-1, POLLIN, 0}};
    {
      std::lock_guard held(lock_);
      waiting[1].fd = client_;  // without a client this is -1, which poll passes over
    }
    if (poll(waiting, 2, 20) <= 0) continue;
    std::lock_guard held(lock_);
    // The lock was free during poll, so cut may have closed this client meanwhile; then the
    // numbers differ and nothing is read.
    if (waiting[1].revents && waiting[1].fd == client_) read();
    if (waiting[0].revents) welcome(accept(listener_, nullptr, nullptr));
  }
}

void GameServer::welcome(int client) {
  hangUp();
  int yes = 1;
  setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  client_ = client;
  manner_ = next_;
  sent_ = 0;
  stream_.clear();
  // An empty key marks a connection that has yet to log in. The counter needs no reset, as the
  // login sets it.
  key_.clear();
  enciphers_ = false;
  if (manner_.cutAfter == 0) hangUp();
}

void GameServer::hangUp() {
  if (client_ >= 0) close(client_);
  client_ = -1;
}

void GameServer::cut() {
  std::lock_guard held(lock_);
  hangUp();
}

void GameServer::read() {
  char piece[65536];
  ssize_t count = recv(client_, piece, sizeof piece, 0);
  if (count <= 0) return hangUp();
  if (manner_.silent) return;
  stream_.append(piece, static_cast<size_t>(count));
  size_t at = 0;
  while (client_ >= 0 && stream_.size() - at >= 2) {
    size_t length = readNumber(stream_, at, 2);
    // With a length of 5 and 3 bytes there, the rest is awaited: at stays before the length, and
    // the next read begins with it again.
    if (stream_.size() - at - 2 < length) break;
    try {
      handle(stream_.substr(at + 2, length));
    } catch (const Broken& broken) {
      complaint_ = broken.what();
      return hangUp();
    }
    at += 2 + length;
  }
  stream_.erase(0, at);
}

void GameServer::handle(const std::string& sequence) {
  if (key_.empty()) return logIn(sequence);
  received_.push_back(open(sequence));
  if (received_.size() > 1000) received_.pop_front();
  if (manner_.echo) send(received_.back().number, received_.back().body);
}

void GameServer::logIn(const std::string& sequence) {
  // A login is 4 zero bytes, the client's public key of 32, and the server's id of 4.
  if (sequence.size() != 40 || readNumber(sequence, 0, 4) != 0) throw Broken("This is no login");
  serverId_ = static_cast<int32_t>(readNumber(sequence, 36, 4));
  if (manner_.refusal >= 0) {
    // The reason's low byte comes first.
    return sendBytes(written(2, 4) + static_cast<char>(manner_.refusal) +
                     static_cast<char>(manner_.refusal >> 8));
  }
  std::string publicKey(crypto_kx_PUBLICKEYBYTES, 0), secretKey(crypto_kx_SECRETKEYBYTES, 0);
  crypto_kx_keypair(bytes(publicKey), bytes(secretKey));
  key_.resize(crypto_kx_SESSIONKEYBYTES);
  // Just the key for receiving is asked for; libsodium allows null for the other one.
  if (crypto_kx_server_session_keys(bytes(key_), nullptr, bytes(publicKey), bytes(secretKey),
                                    bytes(sequence) + 4) != 0) {
    throw Broken("The client's key is no key");
  }
  // Has to precede the next line, which changes the key in place. Bytes 4 and 5, low byte first,
  // give the first number: 0x10 and 0x02 make 528.
  counter_ = bytes(publicKey)[4] | bytes(publicKey)[5] << 8;
  for (size_t i = 0; i < publicKey.size(); ++i) publicKey[i] ^= seed_[i];
  sendBytes(frame(1, publicKey) + manner_.behind);
}

GameServer::Message GameServer::open(const std::string& sequence) {
  if (sequence.size() < 6) throw Broken("A message without a number");
  std::string plain = decipher(sequence);
  // A message is known as enciphered by its first 4 bytes, which decipher to the expected counter.
  // Otherwise it passes as plain if those bytes are zero as sent and no enciphered one has come
  // before. Plain messages leave the counter as it is.
  bool isEnciphered = readNumber(plain, 0, 4) == counter_;
  if (isEnciphered) {
    enciphers_ = true;
    counter_ = counter_ == 4294967294 ? 1 : counter_ + 1;
  } else if (enciphers_ || readNumber(sequence, 0, 4) != 0) {
    throw Broken("Expected message " + std::to_string(counter_));
  }
  const std::string& told = isEnciphered ? plain : sequence;
  return {static_cast<uint16_t>(readNumber(told, 4, 2)), told.substr(6), isEnciphered};
}

// The cipher of this library takes a nonce of 12 bytes. It gives the same stream when the first 4
// are zero.
std::string GameServer::decipher(const std::string& sequence) const {
  std::string nonce = written(counter_, 8) + std::string(4, 0);
  // Reversed, the four zeros come first and the counter follows with its low byte first: 528 gives
  // 00 00 00 00 10 02 and six more zeros.
  std::reverse(nonce.begin(), nonce.end());
  std::string plain(sequence.size(), 0);
  mbedtls_chacha20_crypt(bytes(key_), bytes(nonce), 0, sequence.size(), bytes(sequence),
                         bytes(plain));
  return plain;
}

std::string GameServer::frame(uint16_t number, const std::string& body) {
  // The length counts the 2 bytes of the number but not itself: a body of 3 bytes has the length 5
  // and makes a frame of 9.
  return written(body.size() + 2, 4) + written(number, 2) + body;
}

void GameServer::sendBytes(std::string out) {
  // serve already holds lock_ when a login gets here, so it has to be a mutex that the same thread
  // may take again.
  std::lock_guard held(lock_);
  bool isCut =
      manner_.cutAfter >= 0 && sent_ + static_cast<int64_t>(out.size()) >= manner_.cutAfter;
  // With cutAfter 10 and 8 bytes sent, 2 bytes of the next 5 still go out before the connection
  // ends.
  if (isCut) out.resize(static_cast<size_t>(manner_.cutAfter - sent_));
  for (size_t at = 0; at < out.size() && client_ >= 0;) {
    if (manner_.delay > 0) std::this_thread::sleep_for(std::chrono::milliseconds(manner_.delay));
    size_t size = out.size() - at;
    // Pieces of 1 to most bytes make the client put frames together from fragments.
    if (manner_.most > 0) size = std::min<size_t>(size, 1 + random_() % manner_.most);
    ssize_t count = ::send(client_, out.data() + at, size, MSG_NOSIGNAL);
    if (count <= 0) return hangUp();
    at += static_cast<size_t>(count);
  }
  sent_ += static_cast<int64_t>(out.size());
  if (isCut) hangUp();
}
