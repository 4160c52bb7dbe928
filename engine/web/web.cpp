/*
 * Loads an address on a worker: send() hands load() to a pool, and load() chooses between reading
 * a local file, gathering a server's answer in memory and downloading into a part file that is
 * renamed at the end. The loading functions return a text that is empty on success, and it ends up
 * in error_. The owner and the worker share disposed_ and downloaded_ while the work runs, so both
 * are atomic; status_, error_ and body_ are to be read after finish().
 */
#include "engine/web/web.h"

#include <charconv>
#include <filesystem>
#include <map>
#include <mutex>
#include <set>

#include "engine/base/file.h"
#include "engine/web/resumed_download.h"
#include "engine/web/retries.h"

namespace engine {
namespace {

constexpr size_t longestInMemory = 32 << 20;

// A % without two hex digits behind it stays as it is, so "100%" passes unchanged. In "a%20b" the
// code at index 1 becomes one space, and i skips both digits.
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

// A file that is being downloaded and isn't whole yet. Several requests may fetch the same file,
// each with a part of its own. After a failure the next request for that address goes on where
// the part ends.
class PartFile {
 public:
  PartFile(const std::string& file, const std::string& address) {
    std::lock_guard held(lock_);
    // Takes the lowest number that no running download holds: while file.part1 is in use, the next
    // request gets file.part2.
    for (int i = 1; !inUse_.insert(name = file + ".part" + std::to_string(i)).second;) ++i;
    std::string& from = addresses_[name];
    if (from != address) remove();  // the part is of another version, or of a killed run
    from = address;
  }
  // Frees the name but leaves the file and its entry in addresses_, by which a later request sees
  // whether it may go on.
  ~PartFile() {
    std::lock_guard held(lock_);
    inUse_.erase(name);
  }
  void remove() const {
    std::error_code ignored;
    std::filesystem::remove(name, ignored);
  }
  std::string name;

 private:
  static inline std::mutex lock_;
  // The lists are never torn down, since workers may still download while the process ends.
  static inline auto& inUse_ = *new std::set<std::string>;
  static inline auto& addresses_ = *new std::map<std::string, std::string>;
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
  // The Ref keeps the request alive until the worker is done. finish(true) comes last, after a
  // failure too, so whether the request succeeded is told by error_ and not by that value.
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
  // Set before cancel(), and polled by the worker through the cancelled callbacks.
  disposed_ = true;
  cancel();
}

std::string WebRequest::load() {
  if (isWebAddress(transfer_.url)) return file_.empty() ? loadFromServer() : loadIntoFile();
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
    // What the lost attempt left has to go: the next one appends to body_, and looks for a web
    // page only while downloaded_ is 0.
    body_.clear();
    downloaded_ = 0;
    status_ = 0;
  }
}

std::string WebRequest::attempt(bool& isLost) {
  int64_t length = 0;
  bool isPage = false, isTooLong = false;
  // The callbacks below refer to locals of this call, so each attempt sets them anew before run().
  transfer_.cancelled = [this] { return disposed_.load(); };
  transfer_.began = [&](const HttpAnswer& answer) {
    status_ = answer.status;
    length = answer.length;
    return true;
  };
  transfer_.receive = [&](std::string_view piece) {
    isPage = persists_ && downloaded_ == 0 && isWebPage(piece);
    if (isPage) return false;
    downloaded_ += piece.size();
    if (length > 0) setProgress(static_cast<float>(downloaded_) / static_cast<float>(length));
    body_.insert(body_.end(), piece.begin(), piece.end());
    // Exactly 32 MB still passes; the piece that goes beyond it ends the attempt.
    isTooLong = body_.size() > longestInMemory;
    return !isTooLong;
  };
  std::optional<std::string> failure = transfer_.run();
  // A 503 or a broken line is worth another attempt. A 404 isn't, nor is a 200 whose answer is too
  // long, since it would be too long again.
  isLost = isPage || status_ >= 500 || (failure && !isTooLong);
  if (isPage) return "The network answers with a web page";
  if (isTooLong) {
    body_ = {};
    return "The answer is too long to be kept in memory";
  }
  if (!failure && httpError()) return "HTTP status " + std::to_string(status_);
  return failure.value_or("");
}

std::string WebRequest::loadIntoFile() {
  namespace fs = std::filesystem;
  const PartFile part(file_, transfer_.url);  // takes the file's place once it is whole
  std::error_code problem;
  fs::create_directories(fs::path(file_).parent_path(), problem);

  ResumedDownload download;
  download.url = transfer_.url;
  download.file = part.name;
  download.stallSeconds = transfer_.stallSeconds;
  download.persists = persists_;
  download.length = [this] { return length_; };
  // Serves as the check for cancelling and takes over the progress on the way. The extra call
  // after run() picks up the final count.
  auto look = [&] {
    downloaded_ = download.done;
    if (download.total > 0) {
      setProgress(static_cast<float>(download.done) / static_cast<float>(download.total));
    }
    return disposed_.load();
  };
  download.cancelled = look;
  std::string failure;
  try {
    // Renaming waits until run() reports success, so an incomplete download doesn't get the final
    // name.
    if (download.run()) fs::rename(part.name, file_);
  } catch (const std::exception& error) {
    failure = describe(error);
  }
  look();
  status_ = failure.empty() ? 200 : download.status;
  // When dispose() comes after the renaming, there is no part left to delete and the finished file
  // stays.
  if (disposed_) part.remove();
  return failure;
}

}  // namespace engine
