#include "engine/web/http.h"

#include <curl/curl.h>
#include <openssl/crypto.h>

#include <algorithm>
#include <memory>

#include "engine/base/error.h"

namespace engine {
namespace {

// The web libraries start before `main`, since the program may end while a worker begins its first
// transfer. They aren't torn down at the end: workers may still use them.
[[maybe_unused]] const bool started = [] {
  OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
  return curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
}();

// Lengths that a server states are cut to this. No file is larger, and sums of such lengths
// don't overflow.
constexpr int64_t largest = int64_t{1} << 50;

// Curl refuses an address with blanks, so they are escaped.
std::string withoutBlanks(const std::string& url) {
  std::string escaped;
  for (char letter : url) letter == ' ' ? escaped += "%20" : escaped += letter;
  return escaped;
}

struct Running {
  const HttpTransfer& transfer;
  CURL* curl;
  HttpAnswer answer;
  bool begun = false;

  // Takes the answer's headers once its body begins. Redirections have headers, too, but only the
  // last answer has a body.
  bool begin() {
    if (begun) return true;
    begun = true;
    long status = 0;
    curl_off_t length = -1;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    answer.status = static_cast<int>(status);
    answer.length = std::min(length, largest);
    return !transfer.began || transfer.began(answer);
  }
};

size_t readHeader(char* data, size_t size, size_t count, void* user) {
  auto& running = *static_cast<Running*>(user);
  std::string_view line(data, size * count);
  if (line.starts_with("HTTP/")) running.answer = {};
  constexpr std::string_view range = "content-range:";
  bool isRange =
      line.size() > range.size() && curl_strnequal(line.data(), range.data(), range.size());
  if (isRange) {
    // The header reads "bytes 100-199/200", or "bytes */200" when the server refuses the range.
    std::string value(line.substr(range.size()));
    long long from = 0, to = 0, total = -1;
    if (std::sscanf(value.c_str(), " bytes %lld-%lld/%lld", &from, &to, &total) >= 2 ||
        std::sscanf(value.c_str(), " bytes */%lld", &total) == 1) {
      running.answer.from = std::min<int64_t>(from, largest);
      running.answer.total = std::min<int64_t>(total, largest);
    }
  }
  return size * count;
}

size_t readBody(char* data, size_t size, size_t count, void* user) {
  auto& running = *static_cast<Running*>(user);
  bool goOn = running.begin() && running.transfer.receive({data, size * count});
  return goOn ? size * count : CURL_WRITEFUNC_ERROR;
}

int checkCancelled(void* user, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  auto& cancelled = static_cast<Running*>(user)->transfer.cancelled;
  return cancelled && cancelled() ? 1 : 0;
}

}  // namespace

HttpAnswer askServer(const std::string& url, int stallSeconds) {
  HttpTransfer transfer;
  transfer.url = url;
  transfer.headOnly = true;
  transfer.stallSeconds = stallSeconds;
  HttpAnswer answer;
  transfer.began = [&](const HttpAnswer& stated) {
    answer = stated;
    return true;
  };
  if (auto failure = transfer.run()) throw Error(*failure);
  if (answer.status >= 400) throw Error("HTTP status " + std::to_string(answer.status));
  return answer;
}

bool isWebAddress(std::string_view address) {
  return address.starts_with("http://") || address.starts_with("https://");
}

bool isWebPage(std::string_view beginning) {
  constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
  if (beginning.starts_with(byteOrderMark)) beginning.remove_prefix(byteOrderMark.size());
  beginning.remove_prefix(std::min(beginning.find_first_not_of(" \t\r\n"), beginning.size()));
  return std::ranges::any_of(
      std::initializer_list<std::string_view>{"<!doctype", "<html", "<head", "<body", "<?xml"},
      [&](std::string_view tag) {
        return beginning.size() >= tag.size() &&
               curl_strnequal(beginning.data(), tag.data(), tag.size());
      });
}

std::optional<std::string> HttpTransfer::run() {
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle(curl_easy_init(), &curl_easy_cleanup);
  CURL* curl = handle.get();
  Running running{*this, curl, {}};
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(nullptr,
                                                                      &curl_slist_free_all);

  curl_easy_setopt(curl, CURLOPT_URL, withoutBlanks(url).c_str());
  curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 10L);
  curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, readHeader);
  curl_easy_setopt(curl, CURLOPT_HEADERDATA, &running);
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, readBody);
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, &running);
  curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
  curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, checkCancelled);
  curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &running);
  if (stallSeconds > 0) {
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, static_cast<long>(stallSeconds));
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, static_cast<long>(slowest));
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, static_cast<long>(stallSeconds));
  }
  if (body) {
    headers.reset(curl_slist_append(nullptr, ("Content-Type: " + contentType).c_str()));
    curl_slist_append(headers.get(), "Expect:");  // sends the body at once, without asking first
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(body->data()));
    if (!post) curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, "GET");
  }
  if (headOnly) curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
  if (from) curl_easy_setopt(curl, CURLOPT_RANGE, (std::to_string(*from) + "-").c_str());

  CURLcode result = curl_easy_perform(curl);
  // The caller hears of an answer without a body, too.
  if (result == CURLE_OK && !running.begin()) result = CURLE_WRITE_ERROR;
  if (result == CURLE_OK) return std::nullopt;
  return curl_easy_strerror(result);
}

}  // namespace engine
