#pragma once
#include <atomic>
#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/web/resumed_download.h"

namespace engine {

// Downloads into the persistent folder that go on while the application sleeps, and after a restart
// from where they were.
class BackgroundTransfer : public Object {
 public:
  enum class Status { Downloading, Done, Failed };

  // Starts a download to a path below the persistent folder.
  static Ref<BackgroundTransfer> start(const std::string& address, const std::string& path);
  // All downloads that were started and not removed, those of earlier runs included.
  static std::vector<Ref<BackgroundTransfer>> all();

  const std::string& path() const { return path_; }
  Status status() const { return status_; }
  int64_t downloadedBytes() const { return download_.done; }
  int64_t totalBytes() const { return download_.total; }

  // Ends and forgets the download. A finished file stays.
  void remove();

 private:
  template <class T, class... Arguments>
  friend Ref<T> New(Arguments&&...);
  BackgroundTransfer(const std::string& address, const std::string& path);
  void Made() override;  // starts the download
  void run();

  const std::string path_;
  const std::string file_;  // the whole path of the file
  ResumedDownload download_;
  std::atomic<Status> status_ = Status::Downloading;
  std::atomic<bool> removed_ = false;
};

}  // namespace engine
