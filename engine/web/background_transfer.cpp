/*
 * Keeps a list of downloads in memory and as JSON in the persistent folder, so that those of an
 * earlier run start again. The list is read once, when it is first needed, and written after each
 * start or removal. Each download runs on the web pool and fills a ".part" file, which gets its
 * final name at the end. The list has no lock; the worker and the other threads share only atomic
 * state.
 */
#include "engine/web/background_transfer.h"

#include <filesystem>

#include "engine/base/file.h"
#include "engine/base/pool.h"
#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

struct StoredTransfer {
  std::string address, path;
};
BOOST_DESCRIBE_STRUCT(StoredTransfer, (), (address, path))
struct StoredTransfers {
  std::vector<StoredTransfer> transfers;
};
BOOST_DESCRIBE_STRUCT(StoredTransfers, (), (transfers))

std::string listFile() { return device().persistentFolder + "/transfers.json"; }

struct Known {
  bool read = false;  // the stored list isn't written before it was read
  std::vector<std::pair<StoredTransfer, Ref<BackgroundTransfer>>> transfers;

  void save() const {
    if (!read) return;
    StoredTransfers stored;
    for (const auto& [transfer, running] : transfers) stored.transfers.push_back(transfer);
    guarded("transfers", [&] { writeFile(listFile(), toJson(stored)); });
  }
};

Known& known() {
  static auto* one = [] {
    auto* made = new Known;
    // The exchange empties the list before remove runs, so remove finds no entry to erase and
    // doesn't save a shorter list.
    Loop::atEnd([made] {
      // The downloads end with the engine, but stay listed, so that they go on in the next run.
      for (auto& [transfer, running] : std::exchange(made->transfers, {})) running->remove();
      made->read = false;
    });
    return made;
  }();
  return *one;
}

}  // namespace

BackgroundTransfer::BackgroundTransfer(const std::string& address, const std::string& path)
    : path_(path), file_(pathInside(device().persistentFolder, path)) {
  download_.url = address;
  download_.file = file_ + ".part";
  download_.cancelled = [this] { return removed_.load(); };
}

Ref<BackgroundTransfer> BackgroundTransfer::start(const std::string& address,
                                                  const std::string& path) {
  // Reads the stored list first: until that has happened save writes nothing, and the new entry
  // would be missing from the file.
  all();
  auto transfer = New<BackgroundTransfer>(address, path);
  known().transfers.push_back({{address, path}, transfer});
  known().save();
  return transfer;
}

std::vector<Ref<BackgroundTransfer>> BackgroundTransfer::all() {
  if (!known().read) {
    guarded("transfers", [] {
      auto file = readFile(listFile());
      // Set only after readFile returned. If that throws, the flag stays false, so the stored list
      // isn't overwritten and the next call tries again. A missing file counts as read.
      known().read = true;
      if (!file) return;
      const auto stored = fromJson<StoredTransfers>(toText(*file)).value_or(StoredTransfers());
      for (const auto& [address, path] : stored.transfers) {
        known().transfers.push_back({{address, path}, New<BackgroundTransfer>(address, path)});
      }
    });
  }
  std::vector<Ref<BackgroundTransfer>> found;
  for (const auto& [transfer, running] : known().transfers) found.push_back(running);
  return found;
}

void BackgroundTransfer::remove() {
  removed_ = true;
  auto isThis = [this](const auto& one) { return one.second.get() == this; };
  if (std::erase_if(known().transfers, isThis)) known().save();
}

void BackgroundTransfer::Made() {
  // The reference keeps the object alive while the worker runs, even when remove has dropped it
  // from the list. The cancelled callback needs this, as it holds a bare pointer.
  runOnWebPool([self = Ref<BackgroundTransfer>(this)] { self->run(); });
}

void BackgroundTransfer::run() {
  bool well = guarded("background transfer", [&] {
    // A finished transfer stays listed until it is removed, so a later run may find its file here
    // and takes both counters from its size.
    if (fs::exists(file_)) {
      download_.done = download_.total = static_cast<int64_t>(fs::file_size(file_));
      return;
    }
    fs::create_directories(fs::path(file_).parent_path());
    // A cancelled download returns false and isn't renamed, so a partial file never gets the final
    // name, on which the check above relies.
    if (download_.run()) fs::rename(download_.file, file_);
  });
  status_ = well ? Status::Done : Status::Failed;
}

}  // namespace engine
