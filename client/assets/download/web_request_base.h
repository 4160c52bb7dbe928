#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "client/assets/patch/patch_element.h"
#include "client/core/object.h"
#include "engine/web/web.h"

namespace client::Vorn::Download {

// Patch files by the resource version in which they were published.
using ElementsByVersion = std::map<int32_t, std::vector<Ref<Res::Patch::PatchElement>>>;

// Base of all transfers, so that whoever runs them can treat them alike. Made, then started by
// DownLoad; a routine may wait until it IsDone; disposed by its owner.
class WebRequestBase : public Object {
 public:
  explicit WebRequestBase(const std::string& url);

  virtual void DownLoad() = 0;
  virtual void ReportError() = 0;

  // False before DownLoad and after Dispose.
  virtual bool IsDone();
  // A network error, or an error status of the server.
  virtual bool HasError();
  float DownloadProgress() const;  // in percent
  virtual uint64_t DownloadedBytes() const;
  virtual void Dispose();

  // Packs are unpacked after they are there. Any thread may set it; the publisher's statistics hear.
  bool IsUnzipping() const;
  void IsUnzipping(bool unzipping);
  float UnzipProgress() const;       // of the present pack, 0 to 1
  int32_t CurDownloadedNum() const;  // packs that are there
  void CurDownloadedNum(int32_t packs);

  std::string URL;
  int32_t Timeout = 30;  // seconds without a byte
  bool NeedUnzip = false;
  Value UserData;  // the caller's; a transfer of packs has its ElementsByVersion here
  std::atomic<bool> Unpacked = false;  // all packs lie in the download folder, and are intact
  BOOST_DESCRIBE_CLASS(WebRequestBase, (Object), (URL, Timeout, NeedUnzip, UserData), (), ())

 protected:
  // On a worker: lays these files of a pack aside in the folder of packs. A pack that has others is deleted,
  // to be fetched afresh.
  bool Unpack(const std::string& pack, const std::string& packFolder,
              const std::vector<Ref<Res::Patch::PatchElement>>& elements);
  // On the main thread, once all packs are unpacked: their files take the places of the old ones.
  void Install(const std::function<void(bool well)>& finished);

  // Held while packs are written or unpacked: a transfer that was stopped may still be at its last piece.
  static inline std::mutex packs_;

  Ref<engine::WebRequest> cacheRequest_;
  ElementsByVersion elements_;  // what a transfer of packs fetches, from its start

 private:
  std::atomic<int32_t> downloadedPacks_ = 0;
  std::atomic<bool> unzipping_ = false;
  std::atomic<float> unzipProgress_ = 0;
};

// Gets an address into memory.
class WebGetRequest : public WebRequestBase {
 public:
  explicit WebGetRequest(const std::string& url);
  void DownLoad() override;
  void ReportError() override;
  // Nothing until it is done without error.
  std::optional<Bytes> GetData();
  std::optional<std::string> GetText();
  BOOST_DESCRIBE_CLASS(WebGetRequest, (WebRequestBase), (), (), ())
};

// Gets an address straight into a file.
class WebFileRequest : public WebRequestBase {
 public:
  WebFileRequest(const std::string& url, const std::string& savePath);
  void DownLoad() override;
  void ReportError() override;

  std::string SavePath;
  BOOST_DESCRIBE_CLASS(WebFileRequest, (WebRequestBase), (SavePath), (), ())
};

// Decides on a server's certificate after the system's own rules have accepted it.
class WebRequestCert : public Object {
 public:
  bool ValidateCertificate(const Bytes& certificateData);
  BOOST_DESCRIBE_CLASS(WebRequestCert, (Object), (), (), ())
};

}  // namespace client::Vorn::Download
