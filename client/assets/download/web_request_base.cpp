/*
 * Wraps one engine request behind queries that also answer when there is none. DownLoad creates,
 * sets up and sends the request, and Dispose drops it; before and after that cacheRequest_ is
 * none, and the queries give false, zero or nothing. The state of unpacking and the count of packs
 * serve the pack transfers, whose workers write them, so they are atomics.
 */
#include "client/assets/download/web_request_base.h"

#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/shell/sdk/bvsdk_api.h"
#include "client/shell/sdk/sdk_manager.h"

namespace client::Vorn::Download {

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

std::string WebRequestBase::Failure() {
  LUA_METHOD(Failure);
  // HasError is virtual, but the text comes from cacheRequest_. A subclass that reports errors
  // without such a request must override this too, as PackTransfer does.
  return HasError() ? cacheRequest_->error() : "";
}

float WebRequestBase::DownloadProgress() const {
  LUA_GET(DownloadProgress);
  // The engine's share becomes percent: 0.25 gives 25.
  return cacheRequest_ ? cacheRequest_->progress() * 100 : 0;
}

uint64_t WebRequestBase::DownloadedBytes() const {
  LUA_GET(DownloadedBytes);
  return cacheRequest_ ? cacheRequest_->downloadedBytes() : 0;
}

void WebRequestBase::Dispose() {
  LUA_METHOD(Dispose);
  // The member is emptied before the request is disposed, so a second Dispose finds nothing to do.
  if (Ref<engine::WebRequest> request = std::exchange(cacheRequest_, none)) request->dispose();
}

bool WebRequestBase::IsUnzipping() const { LUA_GET(IsUnzipping, unzipping_); }

void WebRequestBase::IsUnzipping(bool unzipping) {
  LUA_SET(IsUnzipping, unzipping);
  unzipping_ = unzipping;
  // The flag changes at once, but the publisher is told later on the main thread. The lambda
  // copies the value and not this, so it doesn't depend on the transfer still existing.
  Loom::QueueOnMainThread([unzipping] {
    if (SDKManager::Instance()->sdkType != ESDKType::BVSDK) return;
    Ref<Bvsdk::BvsdkAPI> publisher = Bvsdk::BvsdkAPI::Instance();
    unzipping ? publisher->logResourceUnzipStart() : publisher->logResourceUnzipEnd();
  });
}

float WebRequestBase::UnzipProgress() const { LUA_GET(UnzipProgress, unzipProgress_); }
int32_t WebRequestBase::CurDownloadedNum() const { LUA_GET(CurDownloadedNum, downloadedPacks_); }

// Sets the count instead of adding to it, so a caller that polls can pass the same number again.
void WebRequestBase::CurDownloadedNum(int32_t packs) {
  LUA_SET(CurDownloadedNum, packs);
  downloadedPacks_ = packs;
}

WebGetRequest::WebGetRequest(const std::string& url) : WebRequestBase(url) {
  LUA_CONSTRUCTOR(WebGetRequest, url);
}

void WebGetRequest::DownLoad() {
  LUA_METHOD(DownLoad);
  // A second call changes nothing while a request is held, even an ended one; after Dispose a new
  // one can start.
  if (cacheRequest_) return;
  cacheRequest_ = New<engine::WebRequest>(URL);
  cacheRequest_->setTimeout(Timeout);
  if (Persists) cacheRequest_->persist();
  cacheRequest_->send();
}

void WebGetRequest::ReportError() {
  LUA_METHOD(ReportError);
  if (!cacheRequest_) return;
  Logger::LogWarning("WebGetRequest : " + URL + " Error : " + cacheRequest_->error());
}

std::optional<Bytes> WebGetRequest::GetData() {
  LUA_METHOD(GetData);
  // IsDone is false without a request, so cacheRequest_ is there whenever the body is read. An
  // empty body still gives a value, unlike a failed or running request.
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
  cacheRequest_->saveTo(SavePath, Length);
  // Files persist in all cases, while WebGetRequest leaves that to its Persists field.
  cacheRequest_->persist();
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
