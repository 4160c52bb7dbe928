#pragma once
#include <atomic>
#include <string>

#include "engine/frame/operation.h"
#include "engine/web/http.h"

namespace engine {

// A web request: an address of a server, a "file:///" address (percent-decoded) or the plain path
// of a package file. It runs on a worker and completes between frames like every operation. An
// answer of more than 32 MB can't be kept in memory, only saved to a file.
class WebRequest : public Operation<bool> {
 public:
  explicit WebRequest(const std::string& address) { transfer_.url = address; }

  // Settings of the request, before it is sent
  void setPost(Bytes body, const std::string& contentType);
  void setGet(Bytes body, const std::string& contentType);  // sets a get that sends a body
  // Keeps the answer in a file, not in memory. Of a known length, no more than that is taken.
  void saveTo(const std::string& file, int64_t length = 0) {
    file_ = file;
    length_ = length;
  }
  void setTimeout(int seconds) { transfer_.stallSeconds = seconds; }
  // Lets the request try again when the line is lost (engine/web/retries.h), and take no web page
  // for an answer. A download to a file then goes on where it was.
  void persist() { persists_ = true; }

  void send();
  // Ends the request. A file that isn't whole yet is deleted with it. After a mere failure it
  // stays, and the next request goes on where it ends.
  void dispose();

  uint64_t downloadedBytes() const { return downloaded_; }

  // What came of the request, once it is done
  int status() const { return status_; }  // the HTTP status; 200 when a file was read
  bool networkError() const { return !error_.empty() && status_ < 400; }
  bool httpError() const { return status_ >= 400; }
  bool failed() const { return !error_.empty(); }
  const std::string& error() const { return error_; }
  const Bytes& body() const { return body_; }
  std::string text() const { return toText(body_); }

 private:
  // Does the request on the worker. The answer tells what went wrong, or nothing.
  std::string load();
  std::string loadFromServer();
  std::string loadIntoFile();
  std::string attempt(bool& isLost);

  HttpTransfer transfer_;
  std::string file_;
  int64_t length_ = 0;
  bool persists_ = false;
  std::atomic<uint64_t> downloaded_ = 0;
  std::atomic<bool> disposed_ = false;
  // The worker writes the following fields before it finishes.
  int status_ = 0;
  std::string error_;
  Bytes body_;
};

}  // namespace engine
