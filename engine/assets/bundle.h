#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/frame/operation.h"

namespace engine {

// Many assets in one file, made by the packer. Behind a header that is skipped unread stand, with
// all numbers in four bytes, the lowest first:
//   "ASSETS1\n", the number of files,
//   for each file the length of its path, the length of its content, and the path,
//   then all contents in the same order, up to the last byte of the bundle.
//
// The name of an asset fits in any case, with or without folder and extension.
class Bundle final : public Entity {
 public:
  // Opens a bundle. The answer is none, with an error line, when the file is missing or
  // damaged, already open, or when its bytes from the offset on have another CRC-32. A sum of 0
  // is not tested.
  static Ref<Bundle> open(const std::string& file, uint64_t offset = 0, uint32_t crc = 0);
  static Ref<Bundle> open(Bytes bytes);
  static Ref<Operation<Ref<Bundle>>> openLater(const std::string& file, uint64_t offset = 0,
                                               uint32_t crc = 0);
  static Ref<Operation<Ref<Bundle>>> openLater(Bytes bytes);
  // Makes a bundle of the loose files in a folder. Their names need the folder inside it.
  static Ref<Bundle> openFolder(const std::string& folder);

  // An asset of the bundle. None when it is missing, damaged or of another kind.
  template <class T = Asset>
  Ref<T> load(const std::string& name) {
    return refCast<T>(find(name, &fits<T>));
  }
  // Loads an asset without holding up the frame: a large file is read on a worker.
  template <class T = Asset>
  Ref<Operation<Ref<T>>> loadLater(const std::string& name);
  // Loads without holding up the frame, for a caller who loads in his own way: when `load` is
  // called, the file is read already.
  template <class Load>
  auto readThen(const std::string& name, Load load);
  template <class T = Asset>
  std::vector<Ref<T>> loadAll();
  bool has(const std::string& name) const;
  // The paths of all assets in the bundle, in lower case.
  std::vector<std::string> names() const;
  size_t memorySize() const override;
  BOOST_DESCRIBE_CLASS(Bundle, (Entity), (), (), ())

  // Closes the bundle. With its contents, all its assets read as none from now on. Without, they
  // live on while somebody holds them.
  void unload(bool withContents);

  // The bundle that was opened from this file or folder, or none.
  static Ref<Bundle> findOpen(const std::string& file);
  // Finds what a reference means: the first asset of this name that fits, in the bundle `first`,
  // then in all open bundles.
  static Ref<Asset> findAnywhere(const std::string& name, Fits fits,
                                 const Ref<Bundle>& first = none);
  // Frees loaded assets that nobody else holds.
  static void unloadUnused();

  // One file to put into a new bundle. `pack` answers the bundle's bytes without a header.
  struct Source {
    std::string path;
    Bytes content;
  };
  static Bytes pack(const std::vector<Source>& files);

 private:
  struct File {
    std::string path;
    // Where the file stands in the bundle's bytes; not used for loose files.
    size_t start = 0, size = 0;
    Ref<Asset> loaded;
  };
  // What a worker has made of an asset's file: the whole asset, or only its JSON taken apart, when
  // the rest needs the main thread. Neither when the file is damaged.
  struct ReadAhead {
    std::string path;
    size_t size = 0;
    Ref<Asset> asset;
    JsonDocument json;
  };
  // What a worker prepares for a bundle that is being opened.
  struct Content {
    std::string key;      // the name by which an open bundle is known
    std::string problem;  // why the bundle can't be opened
    std::string folder;
    // A worker may still read the bytes when the bundle is gone.
    std::shared_ptr<const Bytes> bytes;
    std::vector<File> files;
  };

  static Content readFile(const std::string& file, uint64_t offset, uint32_t crc);
  static Content readBytes(Bytes bytes);
  static void readIndex(Content& content, size_t offset);
  static Ref<Bundle> opened(Content content);

  Ref<Asset> find(const std::string& name, Fits fits);
  Ref<Asset> load(File& file);
  void fill(File& file);
  // The work that reads an asset's file ahead on a worker, or nothing when the asset is loaded or
  // its file is small.
  std::function<ReadAhead()> workOf(const std::string& name) const;
  std::string placeOf(const File& file) const;
  size_t sizeOf(const File& file) const;
  std::function<Bytes()> contentOf(const File& file) const;
  void die() override;

  template <class U, class... Arguments>
  friend Ref<U> New(Arguments&&...);
  explicit Bundle(Content content);

  Content content_;
  std::unordered_map<std::string, std::vector<size_t>>
      byName_;           // for each name the files that have it, those with this whole path first
  ReadAhead readAhead_;  // what a worker has read for the load that comes next
};

template <class T>
Ref<Operation<Ref<T>>> Bundle::loadLater(const std::string& name) {
  return readThen(name, [bundle = Ref<Bundle>(this), name] {
    return bundle ? bundle->load<T>(name) : Ref<T>();
  });
}

template <class Load>
auto Bundle::readThen(const std::string& name, Load load) {
  using Result = std::invoke_result_t<Load&>;
  std::function<ReadAhead()> work = workOf(name);
  if (!work) {
    auto operation = New<Operation<Result>>();
    operation->finish(std::move(load));
    return operation;
  }
  return inBackground(std::move(work), [bundle = Ref<Bundle>(this), load](ReadAhead read) mutable {
    if (bundle) bundle->readAhead_ = std::move(read);
    Result result = load();
    if (bundle) bundle->readAhead_ = {};
    return result;
  });
}

template <class T>
std::vector<Ref<T>> Bundle::loadAll() {
  std::vector<Ref<T>> found;
  for (File& file : content_.files) {
    if (Ref<T> asset = refCast<T>(load(file))) found.push_back(asset);
  }
  return found;
}

}  // namespace engine
