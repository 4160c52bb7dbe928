#include "client/assets/download/web_request_base.h"

#include <filesystem>

#include "client/assets/patch/file_packer.h"
#include "client/assets/patch/patch_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/core/ufile.h"
#include "client/shell/sdk/bvsdk_api.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/file.h"
#include "engine/base/log.h"

namespace client::Vorn::Download {

using Res::Patch::PatchElement;

namespace {

std::string Aside(const std::string& packFolder) {
  const std::string downloads = std::filesystem::path(packFolder).parent_path();
  return downloads + "/" + Res::Patch::PatchHelper::unpackedFolder;
}

}  // namespace

WebRequestBase::WebRequestBase(const std::string& url) : URL(url) {
  LUA_CONSTRUCTOR(WebRequestBase, url);
}

bool WebRequestBase::IsDone() {
  LUA_METHOD(IsDone);
  return cacheRequest_ && cacheRequest_->done();
}

bool WebRequestBase::HasError() {
  LUA_METHOD(HasError);
  return cacheRequest_ && cacheRequest_->failed();
}

float WebRequestBase::DownloadProgress() const {
  LUA_GET(DownloadProgress);
  return cacheRequest_ ? cacheRequest_->progress() * 100 : 0;
}

uint64_t WebRequestBase::DownloadedBytes() const {
  LUA_GET(DownloadedBytes);
  return cacheRequest_ ? cacheRequest_->downloadedBytes() : 0;
}

void WebRequestBase::Dispose() {
  LUA_METHOD(Dispose);
  if (Ref<engine::WebRequest> request = std::exchange(cacheRequest_, none)) request->dispose();
}

bool WebRequestBase::IsUnzipping() const {
  LUA_GET(IsUnzipping);
  return unzipping_;
}

void WebRequestBase::IsUnzipping(bool unzipping) {
  LUA_SET(IsUnzipping, unzipping);
  unzipping_ = unzipping;
  Loom::QueueOnMainThread([unzipping] {
    if (SDKManager::Instance()->sdkType != ESDKType::BVSDK) return;
    Ref<Bvsdk::BvsdkAPI> publisher = Bvsdk::BvsdkAPI::Instance();
    unzipping ? publisher->logResourceUnzipStart() : publisher->logResourceUnzipEnd();
  });
}

float WebRequestBase::UnzipProgress() const {
  LUA_GET(UnzipProgress);
  return unzipProgress_;
}

int32_t WebRequestBase::CurDownloadedNum() const {
  LUA_GET(CurDownloadedNum);
  return downloadedPacks_;
}

void WebRequestBase::CurDownloadedNum(int32_t packs) {
  LUA_SET(CurDownloadedNum, packs);
  downloadedPacks_ = packs;
}

bool WebRequestBase::Unpack(const std::string& pack, const std::string& packFolder,
                            const std::vector<Ref<PatchElement>>& elements) {
  LUA_METHOD(Unpack, pack, packFolder, elements);
  const std::string aside = Aside(packFolder);
  std::map<std::string, std::string> hashes;
  for (const FileElement& file : FilePacker::ListFiles(pack)) hashes[file.path] = file.md5;
  auto listed = [&](const auto& element) {
    auto file = hashes.find(element->addr);
    return file != hashes.end() && file->second == element->md5;
  };
  auto intact = [&](const auto& element) {
    return element->Fits(aside + "/" + element->addr, ResDefine::CheckMD5);
  };
  auto all = [&](auto&& fits) {
    auto other = std::ranges::find_if_not(elements, fits);
    if (other == elements.end()) return true;
    engine::Log::error("The pack " + pack + " doesn't fit the list of files: " + (*other)->path);
    return false;
  };
  std::vector<std::string> wanted;
  for (const auto& element : elements) wanted.push_back(element->addr);
  auto progress = [this](float share) { unzipProgress_ = share; };
  bool fits = all(listed);
  if (fits && FilePacker::UnPackFiles(pack, aside, progress, false, false, wanted) && all(intact)) {
    engine::flushFolder(packFolder);
    return true;
  }
  // An intact one found the disk full, say: the next try needn't download it again.
  if (fits && FilePacker::CheckFileIntegrality(pack)) return false;
  std::error_code ignored;
  std::filesystem::remove(pack, ignored);
  return false;
}

void WebRequestBase::Install(const std::function<void(bool well)>& finished) {
  LUA_METHOD(Install, finished);
  std::vector<Ref<PatchElement>> files;
  for (const auto& [version, some] : elements_) files.insert(files.end(), some.begin(), some.end());
  Res::Patch::PatchManager::Instance()->InstallFiles(files, finished);
}

WebGetRequest::WebGetRequest(const std::string& url) : WebRequestBase(url) {
  LUA_CONSTRUCTOR(WebGetRequest, url);
}

void WebGetRequest::DownLoad() {
  LUA_METHOD(DownLoad);
  if (cacheRequest_) return;
  cacheRequest_ = New<engine::WebRequest>(URL);
  cacheRequest_->setTimeout(Timeout);
  cacheRequest_->send();
}

void WebGetRequest::ReportError() {
  LUA_METHOD(ReportError);
  if (!cacheRequest_) return;
  Logger::LogWarning("WebGetRequest : " + URL + " Error : " + cacheRequest_->error());
}

std::optional<Bytes> WebGetRequest::GetData() {
  LUA_METHOD(GetData);
  return IsDone() && !HasError() ? std::optional(cacheRequest_->body()) : std::nullopt;
}

std::optional<std::string> WebGetRequest::GetText() {
  LUA_METHOD(GetText);
  return IsDone() && !HasError() ? std::optional(cacheRequest_->text()) : std::nullopt;
}

WebFileRequest::WebFileRequest(const std::string& url, const std::string& savePath)
    : WebRequestBase(url), SavePath(savePath) {
  LUA_CONSTRUCTOR(WebFileRequest, url, savePath);
}

void WebFileRequest::DownLoad() {
  LUA_METHOD(DownLoad);
  if (cacheRequest_) return;
  cacheRequest_ = New<engine::WebRequest>(URL);
  cacheRequest_->saveTo(SavePath);
  cacheRequest_->setTimeout(Timeout);
  cacheRequest_->send();
}

void WebFileRequest::ReportError() {
  LUA_METHOD(ReportError);
  if (!cacheRequest_) return;
  Logger::LogWarning("WebFileRequest : " + URL + " Error : " + cacheRequest_->error());
}

bool WebRequestCert::ValidateCertificate(const Bytes& certificateData) {
  LUA_METHOD(ValidateCertificate, certificateData);
  return true;
}

}  // namespace client::Vorn::Download
