#pragma once
#include <stop_token>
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

// Fetches pictures from the network, PNG or JPEG, and keeps each as a file under the last part of its
// address, if that is free. Files are never asked for anew, but one that is broken is replaced.
class UImageDownloader : public Singleton<UImageDownloader> {
 public:
  using Callback = Delegate<void(Ref<engine::Texture> texture, std::string url)>;

  // Whoever asks for the same picture meanwhile shares its download, which never begins when all of them
  // have gone by then. Nobody hears of one that was given up (engine/web/retries.h), or that came and can't be
  // read.
  void DownloadImage(const std::string& url, const Callback& callBack);
  bool IsUnderWay(const std::string& url) const;
  BOOST_DESCRIBE_CLASS(UImageDownloader, (Singleton<UImageDownloader>), (), (), ())

 private:
  // One address.
  struct DownloadInfo {
    bool isKept = false;   // its file is there, so it waits for no place among the downloads
    bool runs = false;     // else it waits for its place, or its next try
    double startTime = 0;  // of the present attempt
    std::vector<Callback> callBacks;
    engine::Retries retries;
    // An attempt that took too long goes on beside the next one: either may bring the picture.
    std::vector<Ref<engine::WebRequest>> requests;
    bool isRead = false;  // it came, and a worker reads it
    bool isRefused = false;
    std::stop_source over;  // which this ends
  };

  static constexpr int atOnce = 3;     // downloads at once
  static constexpr int patience = 10;  // seconds without a byte

  engine::Routine CheckDownload();
  void StartNext();
  void EndLate();
  void DownloadBegin(const std::string& url);
  engine::Routine RealDownload(std::string url);
  void Refuse(const std::string& url);
  void DownloadEnd(const std::string& url, bool isFail, const Ref<engine::Texture>& texture);

  OrderedMap<std::string, DownloadInfo> downloads_;  // by address
  engine::Routine checking_;
};

}  // namespace client::Vorn::UI
