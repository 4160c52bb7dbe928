/*
 * Holds the course that pack transfers share. Begin takes the files to fetch from UserData, a
 * subclass brings the packs to where PackFile points, and UnpackAll unpacks and checks them on a
 * worker before the main thread installs the files. Success and failure both end in
 * FinishUnpacking, which publishes the result. The lists and the failure text are guarded by
 * lock_, while the flags are atomics that can be read without it.
 */
#include "client/assets/download/pack_transfer.h"

#include <filesystem>

#include "client/assets/asset_system.h"
#include "client/assets/patch/file_packer.h"
#include "client/assets/patch/patch_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/threads/loom.h"
#include "engine/base/describe.h"
#include "engine/base/file.h"
#include "engine/base/log.h"

namespace client::Vorn::Download {

namespace fs = std::filesystem;
using Res::Patch::PatchElement;
using Res::Patch::PatchManager;

// The map iterates by ascending version, which gives the order: {3: a, b; 5: c} becomes a, b, c.
std::vector<Ref<PatchElement>> AllOf(const ElementsByVersion& elements) {
  std::vector<Ref<PatchElement>> all;
  for (const auto& [version, some] : elements) all.insert(all.end(), some.begin(), some.end());
  return all;
}

PackTransfer::PackTransfer(const std::string& url, const std::string& savePath)
    : WebRequestBase(url), SavePath(savePath) {
  LUA_CONSTRUCTOR(PackTransfer, url, savePath);
}

// Packs don't go through cacheRequest_, so IsDone, HasError and Failure answer from this class's
// own fields instead of the base's.
bool PackTransfer::IsDone() {
  LUA_METHOD(IsDone);
  return isDone_;
}

bool PackTransfer::HasError() {
  LUA_METHOD(HasError);
  return hasError_;
}

// Does nothing, since the subclasses log their failures as they arise.
void PackTransfer::ReportError() { LUA_METHOD(ReportError); }

std::string PackTransfer::Failure() {
  LUA_METHOD(Failure);
  std::lock_guard held(lock_);
  return failure_;
}

// Like the two getters below, returns a copy made under the lock, so the caller can walk through
// it while a worker changes the original.
ElementsByVersion PackTransfer::GetSucceedElements() {
  LUA_METHOD(GetSucceedElements);
  std::lock_guard held(lock_);
  return succeedElements_;
}

ElementsByVersion PackTransfer::GetFailedElements() {
  LUA_METHOD(GetFailedElements);
  std::lock_guard held(lock_);
  return failedElements_;
}

ElementsByVersion PackTransfer::GetAllElements() {
  LUA_METHOD(GetAllElements);
  std::lock_guard held(lock_);
  return downloadingElements_;
}

// Must run before a worker starts: elements_ is read without the lock afterwards, and
// downloadingElements_ is the copy that may shrink.
void PackTransfer::Begin() {
  LUA_METHOD(Begin);
  elements_ = UserData.As<ElementsByVersion>();
  std::lock_guard held(lock_);
  downloadingElements_ = elements_;
  succeedElements_.clear();
  failedElements_.clear();
}

std::string PackTransfer::AddressOf(int32_t version) const {
  LUA_METHOD(AddressOf, version);
  return PatchManager::Instance()->GetWebDownloadURL(
      URL, std::to_string(version), engine::enumName(Res::AssetSystem::ResQuality) + ".zip");
}

void PackTransfer::UnpackAll() {
  LUA_METHOD(UnpackAll);
  IsUnzipping(true);
  for (const auto& [version, elements] : elements_) {
    // The first failure ends the course. If 5 of the versions 3, 5 and 7 is damaged, 7 isn't
    // tried, nothing is installed, and 5 alone is reported as failed.
    if (IsOver() || !Unpack(version, elements)) return FinishUnpacking({{version, elements}});
  }
  Loom::QueueOnMainThread([self = Ref<PackTransfer>(this)] {
    auto finish = [self](bool well) {
      // A failed installation can't be pinned on one pack, so all versions count as failed.
      self->FinishUnpacking(well ? ElementsByVersion() : self->elements_);
    };
    // The transfer may have been stopped while this waited for the main thread.
    if (self->IsOver()) return finish(false);
    PatchManager::Instance()->InstallFiles(AllOf(self->elements_), finish);
  });
}

// Unpacks a pack into a folder of its own, where its files wait. A pack whose files aren't the
// listed ones is deleted, to be fetched afresh.
bool PackTransfer::Unpack(int32_t version, const std::vector<Ref<PatchElement>>& elements) {
  LUA_METHOD(Unpack, version, elements);
  const std::string pack = PackFile(version);
  // The folder for unpacked files lies beside SavePath, provided that SavePath has no slash at its
  // end: the parent of a/b is a, but that of a/b/ is a/b.
  const std::string downloads = fs::path(SavePath).parent_path();
  const std::string aside = downloads + "/" + Res::Patch::PatchHelper::unpackedFolder;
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
  // The order matters: the pack's own list is compared first, so a wrong pack is never unpacked,
  // and the files on disk are checked once they have been written.
  if (fits && FilePacker::UnPackFiles(pack, aside, progress, false, false, wanted) && all(intact)) {
    engine::flushFolder(SavePath);
    return true;
  }
  // When the pack itself is intact, something else went wrong, such as a full disk: the next try
  // needn't download it again.
  const bool isWhole = fits && FilePacker::CheckFileIntegrality(pack);
  std::error_code ignored;
  if (!isWhole) fs::remove(pack, ignored);
  std::lock_guard held(lock_);
  failure_ = isWhole ? "There is no room for the files" : "The files arrived damaged";
  return false;
}

// An override must call this one, or the transfer never becomes done. Packs are deleted on success
// alone, so a failed installation can be tried again without fetching them.
void PackTransfer::FinishUnpacking(const ElementsByVersion& failed) {
  LUA_METHOD(FinishUnpacking, failed);
  std::error_code ignored;
  if (failed.empty()) {
    for (const auto& [version, elements] : elements_) fs::remove(PackFile(version), ignored);
  }
  {
    std::lock_guard held(lock_);
    failedElements_ = failed;
  }
  hasError_ = !failed.empty();
  Unpacked = failed.empty();
  IsUnzipping(false);
  // Comes last, because whoever waits for IsDone reads the error, Unpacked and the lists right
  // afterwards.
  isDone_ = true;
}

}  // namespace client::Vorn::Download
