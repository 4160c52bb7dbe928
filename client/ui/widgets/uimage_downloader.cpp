#include "client/ui/widgets/uimage_downloader.h"

#include <algorithm>
#include <filesystem>
#include <mutex>

#include "client/core/crypt.h"
#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/task_manager.h"
#include "engine/base/error.h"
#include "engine/base/file.h"
#include "engine/frame/time.h"
#include "engine/graphics/picture.h"
#include "engine/web/web.h"

namespace client::Vorn::UI {

using engine::Picture;
using engine::Texture;
using engine::Time;

namespace {

// The ending of a file beside a picture, which holds the digest of the picture's whole address.
constexpr const char* ownerEnding = ".owner";

// The file in which a picture is kept, named after the last part of its address. Other addresses
// may end alike, as the portraits of players do: a picture that finds its name taken is kept under
// the digest of its address. Nothing when the name isn't one of a file in that folder: such a
// picture isn't kept.
std::string CacheFile(const std::string& url) {
  const std::string folder = GameDefine::CacheImgPath(), digest = Crypt::StringMD5(url);
  try {
    const std::string file = engine::pathInside(folder, url.substr(url.rfind('/') + 1));
    std::optional<Bytes> owner = engine::readFile(file + ownerEnding);
    return !owner || engine::asText(*owner) == digest ? file : engine::pathInside(folder, digest);
  } catch (const std::exception&) {
    return "";
  }
}

bool IsKept(const std::string& url) {
  const std::string file = CacheFile(url);
  std::error_code unreadable;
  return !file.empty() && std::filesystem::exists(file + ownerEnding, unreadable);
}

bool IsAwaited(const UImageDownloader::Callback& caller) { return static_cast<bool>(caller); }

// The following functions run on workers. They answer nothing for pictures that can't be read.

std::optional<Picture> ReadKept(const std::string& file) {
  try {
    std::optional<Bytes> bytes = engine::readFile(file);
    if (bytes) return engine::readPicture(*bytes);
  } catch (const std::exception&) {
    // A kept picture that can't be read is fetched again, as its server still has it.
  }
  return {};
}

void Keep(const Picture& picture, const std::string& url) {
  static std::mutex writing;
  std::lock_guard held(writing);
  const std::string file = CacheFile(url);
  if (file.empty()) return;
  try {
    const Bytes png = engine::writePng(picture);
    // Pictures can be fetched again: the last room is for what the player stores.
    if (!engine::hasRoom(file, static_cast<int64_t>(png.size()))) return;
    engine::writeFile(file + ownerEnding, Crypt::StringMD5(url));
    engine::writeFile(file, engine::asText(png));
  } catch (const std::exception& failure) {
    Logger::LogError("UImageDownloader RealDownload write file error {0}", {failure.what()});
  }
}

std::optional<Picture> Open(const Bytes& body, const std::string& url,
                            const std::shared_ptr<std::atomic<bool>>& givenUp) {
  std::optional<Picture> picture;
  try {
    picture = engine::readPicture(body, givenUp.get());
  } catch (const std::exception& failure) {
    Logger::LogError("UImageDownloader RealDownload http error {0}", {failure.what()});
  }
  if (picture) Keep(*picture, url);
  return picture;
}

Ref<Texture> MakeTexture(std::optional<Picture> picture) {
  if (!picture) return none;
  return New<engine::PixelTexture>(std::move(*picture));
}

}  // namespace

void UImageDownloader::DownloadImage(const std::string& url, const Callback& callBack) {
  LUA_METHOD(DownloadImage, url, callBack);
  if (url.empty() || !callBack) return;
  const bool isNew = !downloads_.contains(url);
  DownloadInfo& info = downloads_[url];
  if (isNew) info.isKept = IsKept(url);
  info.callBacks.push_back(callBack);
  if (!info.runs) info.retries = {};  // a new request doesn't wait for the next try
  // The routine has also ended when the game went back to its start, which ends all routines.
  // Pictures that were under way are late then.
  if (checking_.ended()) {
    TaskManager::CreateTask(checking_ = CheckDownload(), none);
  } else {
    StartNext();
  }
}

bool UImageDownloader::IsUnderWay(const std::string& url) const {
  LUA_METHOD(IsUnderWay, url);
  return downloads_.contains(url);
}

engine::Routine UImageDownloader::CheckDownload() {
  LUA_ROUTINE(CheckDownload);
  // Pictures that were being read when the game went back to its start are fetched anew.
  for (auto& [url, info] : downloads_) info.isRead = false;
  while (!downloads_.empty()) {
    StartNext();
    EndLate();
    // The wait goes by the clock that a menu can't stop.
    auto isNext = [next = Time::realNow() + 0.1] { return Time::realNow() >= next; };
    co_await isNext;
  }
}

// Begins as many downloads as have room, in the order in which they were asked for.
void UImageDownloader::StartNext() {
  LUA_METHOD(StartNext);
  int running = 0;
  for (const auto& [url, info] : downloads_) running += info.runs && !info.isKept;
  for (auto& [url, info] : downloads_) {
    if (info.runs || !info.retries.due(Time::realNow())) continue;
    // A picture that nobody wants any more, as when a list has scrolled on, is dropped. Its end
    // goes on with the others.
    if (std::ranges::none_of(info.callBacks, IsAwaited)) return DownloadEnd(url, false, none);
    if (info.isKept || running < atOnce) {
      running += !info.isKept;
      info.startTime = Time::realNow();
      info.runs = true;
      info.isRead = false;
      DownloadBegin(url);
    }
  }
}

// Ends downloads that take too long: a server that sends a byte now and then never makes its
// request fail.
void UImageDownloader::EndLate() {
  LUA_METHOD(EndLate);
  for (const auto& [url, info] : downloads_) {
    if (!info.runs || Time::realNow() - info.startTime < patience + 2) continue;
    const std::string late = url;
    return info.isRead ? Refuse(late) : DownloadEnd(late, true, none);
  }
}

void UImageDownloader::DownloadBegin(const std::string& url) {
  LUA_METHOD(DownloadBegin, url);
  TaskManager::CreateTask(RealDownload(url), none);
}

engine::Routine UImageDownloader::RealDownload(std::string url) {
  LUA_ROUTINE(RealDownload, url);
  size_t slash = url.rfind('/');
  if (slash == std::string::npos || slash < 1) {
    Logger::LogError("UImageDownloader RealDownload do not support url " + url);
    DownloadEnd(url, true, none);
    co_return;
  }
  if (IsKept(url)) {
    auto kept = engine::inBackground([url] { return ReadKept(CacheFile(url)); }, &MakeTexture);
    co_await kept;
    if (kept->result()) {
      DownloadEnd(url, false, kept->result());
      co_return;
    }
    if (DownloadInfo* info = downloads_.find(url)) info->isKept = false;
  }

  auto request = New<engine::WebRequest>(url);
  request->setTimeout(patience);
  request->send();
  if (DownloadInfo* info = downloads_.find(url)) info->requests.push_back(request);
  auto over = [request] { return request->done() || request->cancelled(); };
  co_await over;
  if (request->cancelled()) co_return;
  if (request->failed() || engine::isWebPage(engine::asText(request->body()))) {
    DownloadEnd(url, true, none);
    co_return;
  }
  std::shared_ptr<std::atomic<bool>> givenUp;
  if (DownloadInfo* info = downloads_.find(url)) {
    info->startTime = Time::realNow();  // from here on the time limit counts for reading
    info->isRead = true;
    givenUp = info->over;
  }
  auto opened =
      engine::inBackground([=] { return Open(request->body(), url, givenUp); }, &MakeTexture);
  co_await opened;
  if (request->cancelled()) co_return;
  if (!opened->result()) {
    Refuse(url);
    co_return;
  }
  DownloadEnd(url, false, opened->result());
}

// Gives a picture up for good, since the server would send the same file again.
void UImageDownloader::Refuse(const std::string& url) {
  LUA_METHOD(Refuse, url);
  if (DownloadInfo* info = downloads_.find(url)) info->isRefused = true;
  DownloadEnd(url, true, none);
}

void UImageDownloader::DownloadEnd(const std::string& url, bool isFail,
                                   const Ref<Texture>& texture) {
  LUA_METHOD(DownloadEnd, url, isFail, texture);
  if (url.empty()) return Logger::LogError("UImageDownloader DownloadEnd url is null");
  DownloadInfo* known = downloads_.find(url);
  if (!known) return Logger::LogError("UImageDownloader DownloadEnd dic not contain " + url);
  // An earlier attempt has failed while the picture waits for its next one.
  if (isFail && !known->runs) return;
  DownloadInfo info = std::move(*known);
  downloads_.erase(url);
  if (isFail && !info.isRefused && info.retries.next(Time::realNow())) {
    Logger::LogWarning("UImageDownloader DownloadEnd retry " + url);
    info.runs = false;
    downloads_[url] = std::move(info);  // the picture goes behind the others
    return;
  }
  *info.over = true;
  for (const Ref<engine::WebRequest>& request : info.requests) request->dispose();
  if (isFail) return Logger::LogWarning("UImageDownloader DownloadEnd fail " + url);
  for (const Callback& callBack : info.callBacks) {
    try {
      callBack(texture, url);
    } catch (const std::exception& failure) {
      Logger::LogError("UImageDownloader DownloadEnd callBack error {0}", {failure.what()});
    }
  }
  StartNext();
}

}  // namespace client::Vorn::UI

template class client::Singleton<client::Vorn::UI::UImageDownloader>;
