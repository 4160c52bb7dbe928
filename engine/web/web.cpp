#include "engine/web/web.h"

#include <charconv>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <set>

#include "engine/base/file.h"
#include "engine/web/retries.h"

namespace engine {
namespace {

constexpr size_t longestInMemory = 32 << 20;

std::string percentDecoded(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t code = 0;
    const char* digits = text.data() + i + 1;
    bool coded = text[i] == '%' && i + 2 < text.size() &&
                 std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
    plain += coded ? static_cast<char>(code) : text[i];
    if (coded) i += 2;
  }
  return plain;
}

struct Close {
  void operator()(std::FILE* file) const { std::fclose(file); }
};

// The name of a file that isn't whole yet. Several requests may fetch the same one.
class PartName {
 public:
  explicit PartName(const std::string& file) {
    std::lock_guard held(lock_);
    for (int i = 1; !inUse_.insert(name = file + ".part" + std::to_string(i)).second;) ++i;
  }
  ~PartName() {
    std::lock_guard held(lock_);
    inUse_.erase(name);
  }
  std::string name;

 private:
  static inline std::mutex lock_;
  static inline auto& inUse_ = *new std::set<std::string>;  // never torn down, like the pool
};

}  // namespace

void WebRequest::setPost(Bytes body, const std::string& contentType) {
  transfer_.body = std::move(body);
  transfer_.contentType = contentType;
}

void WebRequest::setGet(Bytes body, const std::string& contentType) {
  setPost(std::move(body), contentType);
  transfer_.post = false;
}

void WebRequest::send() {
  markOnWorker();
  auto work = [self = Ref<WebRequest>(this)] {
    try {
      self->error_ = self->load();
    } catch (const std::exception& failure) {
      self->error_ = describe(failure);
    }
    self->finish(true);
  };
  isWebAddress(transfer_.url) ? runOnWebPool(work) : runOnPool(work);
}

void WebRequest::dispose() {
  disposed_ = true;
  cancel();
}

std::string WebRequest::load() {
  if (isWebAddress(transfer_.url)) return loadFromServer();
  const std::string& address = transfer_.url;
  constexpr std::string_view scheme = "file://";
  auto content = readFile(
      address.starts_with(scheme) ? percentDecoded(address.substr(scheme.size())) : address);
  if (!content) return "Can't read the file " + address;
  status_ = 200;
  downloaded_ = content->size();
  if (file_.empty()) {
    body_ = std::move(*content);
  } else {
    writeFile(file_, asText(*content));
  }
  return "";
}

std::string WebRequest::loadFromServer() {
  Retries retries;
  while (true) {
    bool isLost = false;
    std::string problem = attempt(isLost);
    if (!isLost || !persists_ || !retries.wait(transfer_.cancelled)) return problem;
    body_.clear();
    downloaded_ = 0;
    status_ = 0;
  }
}

std::string WebRequest::attempt(bool& isLost) {
  const PartName partName(file_);
  const std::string& part = partName.name;  // takes the file's place once it is whole
  std::unique_ptr<std::FILE, Close> file;
  int64_t length = 0;
  bool isPage = false, isOurs = false;  // the fault
  transfer_.cancelled = [this] { return disposed_.load(); };
  transfer_.began = [&](const HttpAnswer& answer) {
    status_ = answer.status;
    length = answer.length;
    if (file_.empty() || httpError()) return true;
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(file_).parent_path(), ignored);
    file.reset(std::fopen(part.c_str(), "wb"));
    isOurs = file == nullptr;
    return !isOurs;
  };
  transfer_.receive = [&](std::string_view piece) {
    isPage = persists_ && downloaded_ == 0 && isWebPage(piece);
    if (isPage) return false;
    downloaded_ += piece.size();
    if (length > 0) setProgress(static_cast<float>(downloaded_) / static_cast<float>(length));
    if (file) {
      isOurs = std::fwrite(piece.data(), piece.size(), 1, file.get()) != 1;
    } else if (file_.empty()) {
      body_.insert(body_.end(), piece.begin(), piece.end());
      isOurs = body_.size() > longestInMemory;
    }
    return !isOurs;
  };
  std::optional<std::string> failure = transfer_.run();
  isLost = isPage || status_ >= 500 || (failure && !isOurs);
  if (isPage) failure = "The network answers with a web page";
  if (body_.size() > longestInMemory) {
    failure = "The answer is too long to be kept in memory";
    body_ = {};
  }
  bool written = !file || std::fclose(file.release()) == 0;
  if (!failure && httpError()) failure = "HTTP status " + std::to_string(status_);
  if (!failure && !written) failure = "Can't write the file " + file_;
  if (!file_.empty()) {
    std::error_code problem;
    if (failure || disposed_) {
      std::filesystem::remove(part, problem);
    } else {
      std::filesystem::rename(part, file_, problem);
      if (problem) failure = problem.message();
    }
  }
  return failure.value_or("");
}

}  // namespace engine
