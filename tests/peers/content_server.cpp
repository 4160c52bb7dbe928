/*
 * Serves the files of a folder over HTTP on a loopback port and spoils the answers as a test
 * orders. One thread accepts connections and starts a worker for each, which reads a single
 * request, logs it, takes the first trouble that fits and answers. The list of troubles and the
 * log are shared with the test's thread and guarded by lock_. Workers copy their trouble, so heal
 * may clear the list while an answer is under way. The flag over_ ends the waiting loops, and has
 * to be set before the threads are joined.
 */
#include "tests/peers/content_server.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
#include <stdexcept>

ContentServer::ContentServer(const std::string& folder) : folder_(folder) {
  listener_ = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in place{};
  place.sin_family = AF_INET;
  place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof place;
  // The port is still 0 here, which lets the system choose a free one; getsockname then writes the
  // chosen port into place.
  if (bind(listener_, reinterpret_cast<sockaddr*>(&place), size) != 0 ||
      listen(listener_, 64) != 0 ||
      getsockname(listener_, reinterpret_cast<sockaddr*>(&place), &size) != 0) {
    throw std::runtime_error("The content server can't listen");
  }
  port_ = ntohs(place.sin_port);
  server_ = std::thread([this] { serve(); });
}

ContentServer::~ContentServer() {
  over_ = true;
  // The accepting thread goes first, since it adds to workers_ and polls the listener. After this
  // join the list can't grow while it is walked.
  server_.join();
  for (std::thread& worker : workers_) worker.join();
  close(listener_);
}

std::string ContentServer::address() const { return "http://127.0.0.1:" + std::to_string(port_); }

void ContentServer::fault(const std::string& path, Fault fault, int64_t amount, int times) {
  std::lock_guard held(lock_);
  troubles_.push_back({path, fault, amount, times});
}

void ContentServer::heal() {
  std::lock_guard held(lock_);
  troubles_.clear();
}

std::vector<std::string> ContentServer::requests() const {
  std::lock_guard held(lock_);
  return requests_;
}

void ContentServer::serve() {
  while (!over_) {
    pollfd waiting{listener_, POLLIN, 0};
    // Waiting at most 50 ms at a time lets the loop notice over_ without a connection to wake it.
    if (poll(&waiting, 1, 50) <= 0) continue;
    int client = accept(listener_, nullptr, nullptr);
    if (client < 0) continue;
    workers_.emplace_back([this, client] {
      answer(client);
      close(client);
    });
  }
}

namespace {

bool sendAll(int socket, const std::string& text) {
  size_t sent = 0;
  while (sent < text.size()) {
    // send may take just a part of the text, hence the loop. MSG_NOSIGNAL turns a client that has
    // hung up into an error here, where SIGPIPE would end the whole test program.
    ssize_t count = send(socket, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
    if (count <= 0) return false;
    sent += static_cast<size_t>(count);
  }
  return true;
}

std::string valueOf(const std::string& head, const std::string& name) {
  size_t at = head.find(name + ": ");
  if (at == std::string::npos) return "";
  at += name.size() + 2;
  return head.substr(at, head.find('\r', at) - at);
}

std::string decoded(const std::string& address) {
  std::string path;
  for (size_t i = 0; i < address.size(); ++i) {
    // "%20" becomes the byte 32, a space. A % without two characters after it stays as it is.
    bool coded = address[i] == '%' && i + 2 < address.size();
    path +=
        coded ? static_cast<char>(std::stoi(address.substr(i + 1, 2), nullptr, 16)) : address[i];
    if (coded) i += 2;
  }
  return path;
}

// Reads a request: its head and body, or nothing when they don't come.
std::pair<std::string, std::string> readRequest(int socket, const std::atomic<bool>& over) {
  std::string text;
  char piece[4096];
  while (!over) {
    if (size_t end = text.find("\r\n\r\n"); end != std::string::npos) {
      std::string head = text.substr(0, end + 4), body = text.substr(end + 4);
      // Without a Content-Length the text is empty and counts as 0, so the request is complete
      // with its head.
      if (body.size() >= std::strtoull(valueOf(head, "Content-Length").c_str(), nullptr, 10)) {
        return {head, body};
      }
    }
    pollfd waiting{socket, POLLIN, 0};
    if (poll(&waiting, 1, 50) == 0) continue;
    ssize_t count = recv(socket, piece, sizeof piece, 0);
    if (count <= 0) break;
    text.append(piece, static_cast<size_t>(count));
  }
  return {};
}

}  // namespace

void ContentServer::answer(int socket) {
  auto [head, sent] = readRequest(socket, over_);
  if (head.empty()) return;
  std::string path = head.substr(head.find(' ') + 1);
  // The address is cut at the space before it is decoded, since a decoded path may itself hold
  // spaces: "GET /a%20b HTTP/1.1" gives "/a b".
  path = decoded(path.substr(0, path.find(' ')));
  std::optional<int64_t> from;
  std::string range = valueOf(head, "Range");
  // Reading stops at the dash, so "bytes=5-9" gives 5; the end of a range is ignored and the
  // answer goes on to the end of the file.
  if (!range.empty()) from = std::strtoll(range.c_str() + std::strlen("bytes="), nullptr, 10);

  std::optional<Trouble> trouble;
  {
    std::lock_guard held(lock_);
    std::string request = head.substr(0, head.find(' ')) + " " + path;
    for (const std::string& more : {range, sent}) request += more.empty() ? "" : " " + more;
    requests_.push_back(request);
    if (Trouble* found = troubleFor(path)) {
      trouble = *found;
      // Counted down under the same lock as the search, so two workers can't both use up the last
      // time. -1 stays -1 and thus lasts.
      if (found->times > 0) --found->times;
    }
  }
  auto has = [&](Fault fault) { return trouble && trouble->fault == fault; };
  while (has(Fault::Silent) && !over_) std::this_thread::sleep_for(std::chrono::milliseconds(20));
  if (has(Fault::Status)) {
    sendAll(socket, "HTTP/1.1 " + std::to_string(trouble->amount) +
                        " Trouble\r\nConnection: close\r\nContent-Length: 7\r\n\r\ntrouble");
    return;
  }
  if (has(Fault::Page)) {
    sendAll(
        socket,
        "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 20\r\n\r\n<html>Log in!</html>");
    return;
  }

  const std::string name = path.substr(0, path.find('?'));  // the path without its query
  const std::string source = folder_ + name;
  if (!std::filesystem::is_regular_file(source) || name.find("..") != std::string::npos) {
    sendAll(socket, "HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
    return;
  }
  std::string body(std::filesystem::file_size(source), '\0');
  std::ifstream file(source, std::ios::binary);
  file.read(body.data(), static_cast<std::streamsize>(body.size()));
  // Shortened before total is taken, so that all stated lengths agree with the shorter body.
  if (has(Fault::TooLittle)) body.resize(body.size() - static_cast<size_t>(trouble->amount));
  const std::string total = std::to_string(body.size());
  std::string state = "200 OK", extra;
  if (has(Fault::IgnoreRange) || has(Fault::Endless)) from.reset();
  // Applies also where no range was asked for.
  if (has(Fault::OtherRange)) from = trouble->amount;
  if (from && *from >= static_cast<int64_t>(body.size())) {
    sendAll(socket,
            "HTTP/1.1 416 Range Not Satisfiable\r\nConnection: close\r\nContent-Range: bytes */" +
                total + "\r\nContent-Length: 0\r\n\r\n");
    return;
  }
  if (from) {
    state = "206 Partial Content";
    // From 40 on, a file of 100 bytes gives "bytes 40-99/100" and a body of 60.
    extra = "Content-Range: bytes " + std::to_string(*from) + "-" +
            std::to_string(body.size() - 1) + "/" + total + "\r\n";
    body.erase(0, static_cast<size_t>(*from));
  }
  if (has(Fault::TooMuch) || has(Fault::Endless)) {
    body.append(static_cast<size_t>(trouble->amount), '?');
  }
  if (has(Fault::OtherBytes)) {
    for (char& byte : body) byte = static_cast<char>(~byte);
  }
  // Without a length, the client learns of the end by the closing of the connection.
  if (!has(Fault::Endless)) extra += "Content-Length: " + std::to_string(body.size()) + "\r\n";
  sendAll(socket, "HTTP/1.1 " + state + "\r\nConnection: close\r\n" + extra + "\r\n");
  // Comes after the head is sent, so the head still promises the full length. The amount counts
  // from the start of the part that is sent, not of the file.
  if (has(Fault::Cut)) body.resize(std::min(body.size(), static_cast<size_t>(trouble->amount)));
  const size_t piece = has(Fault::Drip) ? 1 : 64 * 1024;
  for (size_t at = 0; at < body.size() && !over_; at += piece) {
    if (has(Fault::Slow) || has(Fault::Drip)) {
      std::this_thread::sleep_for(std::chrono::milliseconds(trouble->amount));
    }
    if (!sendAll(socket, body.substr(at, piece))) return;
  }
}

// The caller must hold lock_ as long as it uses the pointer, which leads into troubles_. Earlier
// troubles win over later ones, used up ones are passed over, and an empty path fits each request.
// The path still has its query here.
ContentServer::Trouble* ContentServer::troubleFor(const std::string& path) {
  for (Trouble& trouble : troubles_) {
    if (path.ends_with(trouble.path) && trouble.times != 0) return &trouble;
  }
  return nullptr;
}
