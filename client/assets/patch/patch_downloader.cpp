/*
 * Runs a download as a state machine that Update drives, with at most one request in loader_ at a
 * time. Each look at the request goes through Poll, which clears loader_ once the request is done
 * and sorts its files into the succeeded or failed lists. StartNext then takes more work from
 * downloadList_, one file for downloadable content or all packs together otherwise. When it finds
 * nothing or a failure is listed, Finish records what succeeded and sets the final state. Pause
 * returns unfinished work to downloadList_, so that a later BeginDownload and Update can go on
 * from there.
 */
#include "client/assets/patch/patch_downloader.h"

#include <filesystem>

#include "client/assets/download/background_downloader.h"
#include "client/assets/download/resume_file_downloader.h"
#include "client/assets/patch/patch_helper.h"
#include "client/core/crypt.h"
#include "client/core/logger.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client::Vorn::Res::Patch {

using Download::BackgroundDownloader;
using Download::ResumeFileDownloader;
using Download::WebFileRequest;
using Download::WebRequestBase;

namespace {

// Seconds between two looks at a download, and at packs being unpacked.
constexpr double longStep = 0.5, shortStep = 0.01;

// Needs a map that isn't empty, since it reads the first entry unchecked; ReportFailure tests that
// before each call.
std::string FirstVersion(const Download::ElementsByVersion& elements) {
  return std::to_string(elements.begin()->first);
}

// The web address of a file of downloadable content. Its folders may have any names, so each is
// encoded.
std::string AddressOf(const std::string& file) {
  std::string address = "DLC";
  // Iterating the path gives its folders and file name one by one, so the slashes between them are
  // added here and stay unencoded: "ui/a.x" becomes "DLC/ui/a.x".
  for (const auto& part : std::filesystem::path(file)) address += "/" + Crypt::UrlEncode(part);
  return address;
}

template <class Packs>
Ref<Packs> Started(const std::string& url, const Download::ElementsByVersion& elements) {
  auto packs = New<Packs>(url, PatchHelper::MakeSandboxCacheFilePath("downloadCache"));
  // Pause reads this list back from the request to restore downloadList_, so it has to hold all
  // packs that were handed over.
  packs->UserData = elements;
  packs->NeedUnzip = true;
  packs->DownLoad();
  return packs;
}

}  // namespace

PatchDownloader::PatchDownloader() : dlc_(false) { LUA_CONSTRUCTOR(PatchDownloader); }

PatchDownloader::PatchDownloader(const std::string& cdnUrl,
                                 const PatchManager::ElementList& downloadList, bool bDlc)
    : cdnUrl_(cdnUrl), dlc_(bDlc) {
  LUA_CONSTRUCTOR_N(2, PatchDownloader, cdnUrl, downloadList, bDlc);
  // Grouping by version decides what is counted: five files from versions 7 and 8 make a count of
  // 5 for downloadable content, but of 2 packs otherwise. The bytes of packs aren't summed here,
  // because PollPacks takes their total from the request.
  for (const auto& element : downloadList) {
    downloadList_[element->ver].push_back(element);
    if (bDlc) TotalDownloadBytes += element->size;
  }
  TotalDownloadCount = static_cast<int32_t>(bDlc ? downloadList.size() : downloadList_.size());
}

// Only switches the state; the first request is started by the next Update. After a failure the
// lists stay as they are and nothing is fetched again.
void PatchDownloader::BeginDownload() {
  LUA_METHOD(BeginDownload);
  if (DownloadStates == EDownloaderStates::Failed) return ReportFailure();
  if (DownloadStates != EDownloaderStates::None) {
    Logger::LogError("PatchDownloader is already running.");
  }
  DownloadStates = EDownloaderStates::Loading;
}

void PatchDownloader::Update() {
  LUA_METHOD(Update);
  if (DownloadStates != EDownloaderStates::Loading) return;
  double now = engine::Time::realNow();
  // A small file is there long before the next look is due.
  bool hasCome = loader_ && loader_->IsDone();
  // With a step of 0.5, a look at 10.0 is followed by one at 10.5, or at 10.2 if the request is
  // done by then. The step starts at 0, so the first Update doesn't wait.
  if (!hasCome && now - tickTime_ < tickStep_) return;
  tickTime_ = now;

  if (loader_) {
    Progress progress = Poll();
    // Poll empties loader_ when the request has ended, hence the second test. This reports only
    // requests that are still running; PollFile and Finish report completed work.
    if (loader_ && TotalDownloadBytes > 0) {
      OnPatchFileDownloadSucceedCallback(progress.share, progress.done + TotalDownloadedSizeBytes,
                                         TotalDownloadBytes, loader_->IsUnzipping(), progress.packs,
                                         TotalDownloadCount);
    }
  }
  // The callback may have paused or disposed this downloader.
  if (DownloadStates != EDownloaderStates::Loading || loader_ || StartNext()) return;
  Finish();
}

bool PatchDownloader::IsDone() {
  // A paused downloader is in state None and so doesn't count as done.
  LUA_METHOD(IsDone);
  return DownloadStates == EDownloaderStates::Failed ||
         DownloadStates == EDownloaderStates::Succeed ||
         DownloadStates == EDownloaderStates::Forbid;
}

void PatchDownloader::Pause() {
  LUA_METHOD(Pause);
  if (DownloadStates == EDownloaderStates::None) return;
  DownloadStates = EDownloaderStates::None;
  // Emptying loader_ makes the next Update after a resume call StartNext instead of polling a
  // stopped request.
  Ref<WebRequestBase> running = std::exchange(loader_, none);
  if (auto file = refCast<WebFileRequest>(running)) {
    auto element = file->UserData.As<Ref<PatchElement>>();
    // The file goes to the end of its version's group, and TakeFile takes from the front, so other
    // waiting files of that version come first after a resume.
    downloadList_[element->ver].push_back(element);
    file->Dispose();
  } else if (running) {
    // All packs are put back on the list; those on disk aren't fetched again.
    downloadList_.merge(running->UserData.As<ElementsByVersion>());
    if (auto packs = refCast<ResumeFileDownloader>(running)) packs->Stop();
    if (auto background = refCast<BackgroundDownloader>(running)) background->OnAppPause();
  }
}

void PatchDownloader::Dispose() {
  LUA_METHOD(Dispose);
  if (DownloadStates == EDownloaderStates::Forbid) return;
  // Set before the request is disposed of, so that Update does nothing from here on and a second
  // Dispose returns early.
  DownloadStates = EDownloaderStates::Forbid;
  if (Ref<WebRequestBase> running = std::exchange(loader_, none)) running->Dispose();
}

Ref<WebRequestBase> PatchDownloader::CreateDownloader(int pkgIndex,
                                                      const Ref<PatchElement>& element) {
  LUA_METHOD(CreateDownloader, pkgIndex, element);
  tickStep_ = longStep;
  auto request =
      New<WebFileRequest>(PatchManager::Instance()->GetWebDownloadURL(
                              cdnUrl_, std::to_string(element->ver), AddressOf(element->addr)),
                          PatchHelper::MakeSandboxCacheFilePath(element->addr));
  // PollFile and Pause read the element back from here to know which file the request stands for.
  request->UserData = element;
  request->Length = element->size;
  request->DownLoad();
  return request;
}

Ref<WebRequestBase> PatchDownloader::CreateResumeDownloader(const ElementsByVersion& elements) {
  LUA_METHOD(CreateResumeDownloader, elements);
  // Sets the slow rhythm again, as unpacking an earlier request may have left the short step.
  tickStep_ = longStep;
  return Started<ResumeFileDownloader>(cdnUrl_, elements);
}

Ref<WebRequestBase> PatchDownloader::CreateBgDownloader(const ElementsByVersion& elements) {
  LUA_METHOD(CreateBgDownloader, elements);
  tickStep_ = longStep;
  return Started<BackgroundDownloader>(cdnUrl_, elements);
}

// Chooses by the request's real type, since the two kinds of pack transfer name their byte totals
// differently. The result stays all zeros if none of the types fits.
PatchDownloader::Progress PatchDownloader::Poll() {
  LUA_METHOD(Poll);
  Progress progress;
  if (auto file = refCast<WebFileRequest>(loader_)) {
    PollFile(file, progress);
  } else if (auto packs = refCast<ResumeFileDownloader>(loader_)) {
    PollPacks(packs, packs->CurDownloadedBytes(), packs->TotalByte(), progress);
  } else if (auto background = refCast<BackgroundDownloader>(loader_)) {
    PollPacks(background, background->CurDownloadedBytes(), background->TotalBytes(), progress);
  }
  return progress;
}

void PatchDownloader::PollFile(const Ref<WebFileRequest>& request, Progress& progress) {
  LUA_METHOD(PollFile, request, progress);
  const auto element = request->UserData.As<Ref<PatchElement>>();
  progress.done = static_cast<int64_t>(request->DownloadedBytes());
  // An empty file would divide by zero, so the divisor is at least 1. With 512 of 2048 bytes the
  // share is 0.25.
  progress.share =
      static_cast<float>(progress.done) / static_cast<float>(std::max<int64_t>(element->size, 1));
  if (!request->IsDone()) return;
  // Cleared before the callback below runs, so that a Pause from there doesn't put this finished
  // file back on the list.
  loader_ = none;
  bool arrived = !request->HasError();
  if (!arrived) request->ReportError();
  // Has to be read before the request is disposed of. It replaces the reason of the previous file.
  failure_ = request->Failure();
  request->Dispose();
  if (!arrived) {
    // Failed transfers and failed checks are kept apart because ReportFailure has a different
    // callback for each. Either one keeps StartNext from taking another file.
    loadFailedList_[element->ver].push_back(element);
  } else if (!PatchManager::Instance()->CheckContentIntegrity(element)) {
    checkFailedList_[element->ver].push_back(element);
  } else {
    succeedList_[element->ver].push_back(element);
    // Added before the report, so that the reported bytes already include this file.
    TotalDownloadedSizeBytes += element->size;
    OnPatchFileDownloadSucceedCallback(1, TotalDownloadedSizeBytes, TotalDownloadBytes, false,
                                       static_cast<int>(Download::AllOf(succeedList_).size()),
                                       TotalDownloadCount);
  }
}

void PatchDownloader::PollPacks(const Ref<Download::PackTransfer>& request, int64_t done,
                                int64_t total, Progress& progress) {
  LUA_METHOD(PollPacks, request, done, total, progress);
  TotalDownloadBytes = total;
  progress.done = done;
  progress.packs = request->CurDownloadedNum();
  progress.share = static_cast<float>(progress.done) /
                   static_cast<float>(std::max<int64_t>(TotalDownloadBytes, 1));
  // While packs are being unpacked, the share tells of the unpacking, whereas the bytes and the
  // pack count still tell of the download. The shorter step makes the looks more frequent.
  if (request->IsUnzipping()) {
    tickStep_ = shortStep;
    progress.share = request->UnzipProgress();
  }
  if (!request->IsDone()) return;
  loader_ = none;
  bool error = request->HasError();
  failure_ = request->Failure();
  // The lists are fetched before Dispose. After an error only the failed elements are passed on.
  FinishPacks(error ? request->GetFailedElements() : request->GetSucceedElements(), error,
              request->Unpacked);
  if (!error) TotalDownloadedSizeBytes = TotalDownloadBytes;
  request->Dispose();
}

void PatchDownloader::FinishPacks(const ElementsByVersion& packs, bool error, bool unpacked) {
  LUA_METHOD(FinishPacks, packs, error, unpacked);
  for (const auto& [version, elements] : packs) {
    // A version succeeds or fails as a whole. Without an error, packs that the request reports as
    // unpacked skip the integrity check; others must pass it, and a version that doesn't is listed
    // as a failed load.
    bool well = !error && (unpacked || PatchManager::Instance()->CheckContentIntegrity(elements));
    (well ? succeedList_ : loadFailedList_)[version] = elements;
  }
}

// Starts the next request. False when nothing is left, or a download has failed.
bool PatchDownloader::StartNext() {
  LUA_METHOD(StartNext);
  // One failure ends the whole run: files still waiting stay in downloadList_ and Update goes on
  // to Finish.
  if (!loadFailedList_.empty() || !checkFailedList_.empty()) return false;
  // Packs are all taken at once, so the call after they have finished finds an empty list and
  // returns false.
  ElementsByVersion next = dlc_ ? TakeFile() : std::exchange(downloadList_, {});
  if (next.empty()) return false;
  // A download can't start on a full disk, or for an address that leaves the download folder.
  bool started = engine::guarded("patch download", [&] {
    // Inside the guard as well, so if this throws, no request is created and the file counts as
    // failed.
    if (dlc_) PatchManager::Instance()->ForgetDownloadPatchFiles(next.begin()->second);
    loader_ = dlc_ ? CreateDownloader(0, next.begin()->second.at(0)) : CreateResumeDownloader(next);
  });
  // Nothing is lost by assigning, as the list was found empty above. True is still returned; a
  // later Update sees the failure and finishes.
  if (!started) loadFailedList_ = next;
  return true;
}

// The next file to download. Files that came with another group meanwhile count as done.
PatchDownloader::ElementsByVersion PatchDownloader::TakeFile() {
  LUA_METHOD(TakeFile);
  while (!downloadList_.empty()) {
    std::vector<Ref<PatchElement>>& files = downloadList_.begin()->second;
    // Copies the reference, because the entry it comes from is erased on the next line.
    const Ref<PatchElement> file = files.front();
    files.erase(files.begin());
    // Empty groups must go, since front() above relies on every group having a file.
    if (files.empty()) downloadList_.erase(downloadList_.begin());
    bool present = PatchManager::Instance()->CacheContainFile(file->addr, file->md5);
    if (!present) return {{file->ver, {file}}};
    // Files already present add their size without a callback of their own; the next report
    // includes them.
    succeedList_[file->ver].push_back(file);
    TotalDownloadedSizeBytes += file->size;
  }
  return {};
}

void PatchDownloader::Finish() {
  LUA_METHOD(Finish);
  bool recorded = engine::guarded("patch cache", [&] {
    // Runs even when other files failed, so those that succeeded are recorded.
    PatchManager::Instance()->CacheDownloadPatchFiles(Download::AllOf(succeedList_));
  });
  // Files that couldn't be recorded count as failed loads, which turns an otherwise good run into
  // a failed one.
  if (!recorded) loadFailedList_.merge(succeedList_);
  if (loadFailedList_.empty() && checkFailedList_.empty()) {
    // The download counts as done even if its report fails.
    DownloadStates = EDownloaderStates::Succeed;
    // This last report says that it is unzipping and gives 0 for both pack numbers, whatever was
    // downloaded.
    OnPatchFileDownloadSucceedCallback(1, TotalDownloadBytes, TotalDownloadBytes, true, 0, 0);
  } else {
    DownloadStates = EDownloaderStates::Failed;
    ReportFailure();
  }
}

std::string PatchDownloader::Failure() const { LUA_GET(Failure, failure_); }

// Makes at most one call, with load failures going before check failures. The argument is a
// version number as text, such as "12", not a file name.
void PatchDownloader::ReportFailure() {
  LUA_METHOD(ReportFailure);
  if (!loadFailedList_.empty()) {
    OnPatchFileDownloadFailedCallback(FirstVersion(loadFailedList_));
  } else if (!checkFailedList_.empty()) {
    OnPatchFileCheckFailedCallback(FirstVersion(checkFailedList_));
  }
}

}  // namespace client::Vorn::Res::Patch
