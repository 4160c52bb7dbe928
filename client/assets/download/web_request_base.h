#pragma once
#include <atomic>
#include <map>
#include <string>
#include <vector>

#include "client/assets/patch/patch_element.h"
#include "client/core/object.h"
#include "engine/web/web.h"

namespace client::Vorn::Download {

// Patch files by the resource version in which they were published.
using ElementsByVersion = std::map<int32_t, std::vector<Ref<Res::Patch::PatchElement>>>;

// Base of all transfers, so that whoever runs them can treat them alike. A transfer is started by
// DownLoad; a routine may wait until it IsDone, and its owner disposes it.
class WebRequestBase : public Object {
 public:
  explicit WebRequestBase(const std::string& url);

  virtual void DownLoad() = 0;
  virtual void ReportError() = 0;

  // True once the transfer has ended; false before DownLoad and after Dispose.
  virtual bool IsDone();
  // True after a network error, or an error status of the server.
  virtual bool HasError();
  virtual std::string Failure();   // why the transfer failed, in a few words
  float DownloadProgress() const;  // progress in percent
  virtual uint64_t DownloadedBytes() const;
  virtual void Dispose();

  // True while downloaded packs are being unpacked. Any thread may set it; the publisher's
  // statistics are told.
  bool IsUnzipping() const;
  void IsUnzipping(bool unzipping);
  float UnzipProgress() const;       // how much of the present pack is unpacked, 0 to 1
  int32_t CurDownloadedNum() const;  // number of packs that have been downloaded
  void CurDownloadedNum(int32_t packs);

  std::string URL;
  int32_t Timeout = 30;  // seconds without a byte after which a transfer fails
  bool NeedUnzip = false;
  Value UserData;  // data of the caller; for a transfer of packs the ElementsByVersion to fetch
  BOOST_DESCRIBE_CLASS(WebRequestBase, (Object), (URL, Timeout, NeedUnzip, UserData), (), ())

 protected:
  Ref<engine::WebRequest> cacheRequest_;
  std::atomic<float> unzipProgress_ = 0;

 private:
  std::atomic<int32_t> downloadedPacks_ = 0;
  std::atomic<bool> unzipping_ = false;
};

// Downloads an address into memory.
class WebGetRequest : public WebRequestBase {
 public:
  explicit WebGetRequest(const std::string& url);
  void DownLoad() override;
  void ReportError() override;
  // The downloaded bytes; nothing until the request is done without error.
  std::optional<Bytes> GetData();
  std::optional<std::string> GetText();

  bool Persists = false;  // tries again when the connection is lost, as file downloads do
  BOOST_DESCRIBE_CLASS(WebGetRequest, (WebRequestBase), (Persists), (), ())
};

// Downloads an address straight into a file.
class WebFileRequest : public WebRequestBase {
 public:
  WebFileRequest(const std::string& url, const std::string& savePath);
  void DownLoad() override;
  void ReportError() override;

  std::string SavePath;
  int64_t Length = 0;  // the file's length, if known: further bytes are refused
  BOOST_DESCRIBE_CLASS(WebFileRequest, (WebRequestBase), (SavePath, Length), (), ())
};

// Decides on a server's certificate after the system's own rules have accepted it.
class WebRequestCert : public Object {
 public:
  bool ValidateCertificate(const Bytes& certificateData);
  BOOST_DESCRIBE_CLASS(WebRequestCert, (Object), (), (), ())
};

}  // namespace client::Vorn::Download
