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

std::string DownloadFolder(const std::string& packFolder) {
  return std::filesystem::path(packFolder).parent_path();
}

std::string Aside(const std::string& packFolder) {
  return DownloadFolder(packFolder) + "/" + Res::Patch::PatchHelper::unpackedFolder;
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
  std::map<std::string, std::string> hashes;
  for (const FileElement& file : FilePacker::ListFiles(pack)) hashes[file.path] = file.md5;
  bool fits = std::ranges::all_of(elements, [&](const auto& element) {
    auto file = hashes.find(element->addr);
    return file != hashes.end() && file->second == element->md5;
  });
  std::vector<std::string> wanted;
  for (const auto& element : elements) wanted.push_back(element->addr);
  auto progress = [this](float share) { unzipProgress_ = share; };
  if (fits && FilePacker::UnPackFiles(pack, Aside(packFolder), progress, true, false, wanted)) {
    engine::flushFolder(packFolder);
    return true;
  }
  // An intact one found the disk full, say: the next try needn't download it again.
  if (fits && FilePacker::CheckFileIntegrality(pack)) return false;
  std::error_code ignored;
  std::filesystem::remove(pack, ignored);
  return false;
}

void WebRequestBase::Install(const std::string& packFolder,
                             std::function<void(bool well)> finished) {
  LUA_METHOD(Install, packFolder, finished);
  std::vector<Ref<PatchElement>> files;
  for (const auto& [version, some] : elements_) files.insert(files.end(), some.begin(), some.end());
  // From the stored manifest on, the next start finishes what is interrupted here.
  bool begun = engine::guarded("patch cache", [&] {
    Ref<Res::Patch::PatchManager> patches = Res::Patch::PatchManager::Instance();
    patches->StorePatchManifest();
    patches->ForgetDownloadPatchFiles(files);
  });
  if (!begun) return finished(false);
  engine::runOnPool([self = Ref<WebRequestBase>(this), files, packFolder, finished] {
    std::lock_guard held(packs_);
    finished(engine::guarded("patch files", [&] {
      const std::string target = DownloadFolder(packFolder);
      for (const auto& file : files) {
        UFile::MoveFile(Aside(packFolder) + "/" + file->addr, target + "/" + file->addr);
      }
      UFile::DeleteDirectory(Aside(packFolder));
    }));
  });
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
