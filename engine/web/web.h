#pragma once
#include <atomic>
#include <string>

#include "engine/frame/operation.h"
#include "engine/web/http.h"

namespace engine {

// A web request: an address of a server, a "file:///" address (percent-decoded) or the plain path of a
// package file. It runs on a worker and completes between frames like every operation. A server's
// answer of more than 32 MB needs a file to be saved to.
class WebRequest : public Operation<bool> {
 public:
  explicit WebRequest(const std::string& address) { transfer_.url = address; }

  // Before it is sent
  void setPost(Bytes body, const std::string& contentType);
  void setGet(Bytes body, const std::string& contentType);  // a get needs this only for a body
  // Instead of memory. A file whose length is known ends there, whatever the server still sends.
  void saveTo(const std::string& file, int64_t length = 0) {
    file_ = file;
    length_ = length;
  }
  void setTimeout(int seconds) { transfer_.stallSeconds = seconds; }
  // Tries again when the line is lost (engine/web/retries.h), and takes no web page for an answer. A file goes on where
  // it was.
  void persist() { persists_ = true; }

  void send();
  // Ends it. A file that isn't whole goes with it; after a failure the next request goes on with that.
  void dispose();

  uint64_t downloadedBytes() const { return downloaded_; }

  // Once it is done
  int status() const { return status_; }  // 200 for files
  bool networkError() const { return !error_.empty() && status_ < 400; }
  bool httpError() const { return status_ >= 400; }
  bool failed() const { return !error_.empty(); }
  const std::string& error() const { return error_; }
  const Bytes& body() const { return body_; }
  std::string text() const { return toText(body_); }

 private:
  // On the worker. The answer tells what went wrong, or nothing.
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
  // Written by the worker before it finishes
  int status_ = 0;
  std::string error_;
  Bytes body_;
};

}  // namespace engine
