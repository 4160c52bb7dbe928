#pragma once
#include <atomic>
#include <string>
#include <vector>

#include "client/core/collections/ordered_map.h"
#include "client/core/singleton.h"
#include "engine/frame/routine.h"
#include "engine/web/retries.h"

namespace engine {
class Texture;
class WebRequest;
}  // namespace engine

namespace client::Vorn::UI {

// Fetches pictures from the network, PNG or JPEG, and keeps each as a file under the last part of
// its address, if that name is free. A picture with a file isn't downloaded again, unless the file
// is broken.
class UImageDownloader : public Singleton<UImageDownloader> {
 public:
  using Callback = Delegate<void(Ref<engine::Texture> texture, std::string url)>;

  // Fetches a picture. Callers who ask for the same picture meanwhile share its download, which
  // never begins when all of them have gone by then. Nobody is called for a download that was given
  // up (engine/web/retries.h), or for a picture that can't be read.
  void DownloadImage(const std::string& url, const Callback& callBack);
  bool IsUnderWay(const std::string& url) const;
  BOOST_DESCRIBE_CLASS(UImageDownloader, (Singleton<UImageDownloader>), (), (), ())

 private:
  // The state of one picture, which is known by its address.
  struct DownloadInfo {
    bool isKept = false;  // the picture has a file, so it waits for no place among the downloads
    // A download or read is under way; else the picture waits for its place, or its next try.
    bool runs = false;
    double startTime = 0;  // the time when the present attempt began
    std::vector<Callback> callBacks;
    engine::Retries retries;
    // An attempt that took too long goes on beside the next one: either may bring the picture.
    std::vector<Ref<engine::WebRequest>> requests;
    bool isRead = false;  // the picture has come, and a worker reads it
    bool isRefused = false;
    // Tells the worker that nobody wants the picture any more.
    std::shared_ptr<std::atomic<bool>> over = std::make_shared<std::atomic<bool>>();
  };

  static constexpr int atOnce = 3;     // downloads that run at once
  static constexpr int patience = 10;  // seconds without a byte until a download fails

  engine::Routine CheckDownload();
  void StartNext();
  void EndLate();
  void DownloadBegin(const std::string& url);
  engine::Routine RealDownload(std::string url);
  void Refuse(const std::string& url);
  void DownloadEnd(const std::string& url, bool isFail, const Ref<engine::Texture>& texture);

  OrderedMap<std::string, DownloadInfo> downloads_;  // pictures under way, by address
  engine::Routine checking_;
};

}  // namespace client::Vorn::UI
