#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace engine {

// What a server says before the body.
struct HttpAnswer {
  int status = 0;
  int64_t length = -1;  // of the body; -1 when it isn't stated
  int64_t from = 0;     // where the body begins in the whole file
  int64_t total = -1;   // the whole file's length, as far as a range tells it
};

// One blocking HTTP or HTTPS transfer, for workers. The system's rules decide on certificates.
struct HttpTransfer {
  std::string url;
  std::optional<Bytes> body;  // sent with this content type; a plain get without
  std::string contentType;
  bool post = true;             // or a get, with a body all the same
  std::optional<int64_t> from;  // asks for the rest of the file from here on
  bool headOnly = false;        // asks for no body
  // Gives up after so long with hardly a byte: a server that sends one now and then would hold the
  // player for ever. 0 never does.
  int stallSeconds = 30;
  static constexpr int slowest = 1000;  // bytes a second

  // Called once before the body and for each piece of it. False ends the transfer.
  std::function<bool(const HttpAnswer& answer)> began;
  std::function<bool(std::string_view piece)> receive;
  // Asked all the time, also while nothing arrives.
  std::function<bool()> cancelled;

  // Nothing when the whole body arrived, else what went wrong. An error status is no failure here.
  std::optional<std::string> run();
};

// What a server says of an address, without its body. Blocks; throws when it has nothing there.
HttpAnswer askServer(const std::string& url, int stallSeconds = 30);

// Of a server, and not the path of a file.
bool isWebAddress(std::string_view address);

// Whether a file begins as a web page does. Wi-Fis answer everything with theirs until somebody has logged in.
bool isWebPage(std::string_view beginning);

}  // namespace engine
