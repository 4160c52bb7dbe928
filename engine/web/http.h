#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace engine {

// What a server says before the body of its answer.
struct HttpAnswer {
  int status = 0;
  int64_t length = -1;  // bytes of the body; -1 when the server doesn't say
  int64_t from = 0;     // the byte of the whole file at which the body begins
  int64_t total = -1;   // bytes of the whole file; -1 when the server doesn't say
};

// One HTTP or HTTPS transfer, which blocks and so is for workers. The system's rules decide
// on certificates.
struct HttpTransfer {
  std::string url;
  std::optional<Bytes> body;  // the body to send; a plain get has none
  std::string contentType;
  bool post = true;             // whether the body is sent with a post; false sends it with a get
  std::optional<int64_t> from;  // asks for the rest of the file from here on
  bool headOnly = false;        // asks for the answer's headers alone
  // Gives up after so long with hardly a byte: a server that sends one now and then would hold the
  // player for ever. 0 never does.
  int stallSeconds = 30;
  static constexpr int slowest = 1000;  // bytes a second; a server that sends fewer has stalled

  // Called while the answer arrives: once before its body, and for each piece of that. False
  // ends the transfer.
  std::function<bool(const HttpAnswer& answer)> began;
  std::function<bool(std::string_view piece)> receive;
  // Asked all the time whether to give up, also while nothing arrives.
  std::function<bool()> cancelled;

  // Does the transfer. Answers nothing when the whole body arrived, else what went wrong. An error
  // status of the server is no failure here.
  std::optional<std::string> run();
};

// What a server says of an address, without sending the body. Blocks; throws when the server has
// nothing there.
HttpAnswer askServer(const std::string& url, int stallSeconds = 30);

// Whether an address is one of a server, and not the path of a file.
bool isWebAddress(std::string_view address);

// Whether a file begins as a web page does. Wi-Fis answer every request with their own page until
// somebody has logged in.
bool isWebPage(std::string_view beginning);

}  // namespace engine
