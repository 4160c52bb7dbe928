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
  // None, with an error line, when the file is missing or damaged, already open, or when its bytes from
  // the offset on have another CRC-32. A sum of 0 is not tested.
  static Ref<Bundle> open(const std::string& file, uint64_t offset = 0, uint32_t crc = 0);
  static Ref<Bundle> open(Bytes bytes);
  static Ref<Operation<Ref<Bundle>>> openLater(const std::string& file, uint64_t offset = 0,
                                               uint32_t crc = 0);
  static Ref<Operation<Ref<Bundle>>> openLater(Bytes bytes);
  // The loose files of a folder. Here names need their folder.
  static Ref<Bundle> openFolder(const std::string& folder);

  // None when it is missing, damaged or of another kind.
  template <class T = Asset>
  Ref<T> load(const std::string& name) {
    return refCast<T>(find(name, &fits<T>));
  }
  // A large file is read on a worker.
  template <class T = Asset>
  Ref<Operation<Ref<T>>> loadLater(const std::string& name);
  // The same for a caller who loads in his own way: `load` finds the file read already.
  template <class Load>
  auto readThen(const std::string& name, Load load);
  template <class T = Asset>
  std::vector<Ref<T>> loadAll();
  bool has(const std::string& name) const;
  // The paths of all assets, in lower case.
  std::vector<std::string> names() const;
  size_t memorySize() const override;
  BOOST_DESCRIBE_CLASS(Bundle, (Entity), (), (), ())

  // With its contents, all its assets read as none from now on. Without, they live on while
  // somebody holds them.
  void unload(bool withContents);

  // The open one of this file or folder, or none.
  static Ref<Bundle> findOpen(const std::string& file);
  // For references: the first asset of this name that fits, in `first`, then in all open bundles.
  static Ref<Asset> findAnywhere(const std::string& name, Fits fits,
                                 const Ref<Bundle>& first = none);
  // Lets go of loaded assets that nobody else holds.
  static void unloadUnused();

  // The bytes of a bundle without its header.
  struct Source {
    std::string path;
    Bytes content;
  };
  static Bytes pack(const std::vector<Source>& files);

 private:
  struct File {
    std::string path;
    size_t start = 0, size = 0;  // in the bytes; a loose file is read from its folder
    Ref<Asset> loaded;
  };
  // What a worker has made of a file: the whole asset, or its text taken apart, when the rest needs the
  // main thread. Neither when the file is damaged.
  struct ReadAhead {
    std::string path;
    size_t size = 0;
    Ref<Asset> asset;
    JsonDocument json;
  };
  // What a worker prepares.
  struct Content {
    std::string key;      // tells whether it is open already
    std::string problem;  // why it can't be opened
    std::string folder;
    std::shared_ptr<const Bytes> bytes;  // a worker may still read them when the bundle is gone
    std::vector<File> files;
  };

  static Content readFile(const std::string& file, uint64_t offset, uint32_t crc);
  static Content readBytes(Bytes bytes);
  static void readIndex(Content& content, size_t offset);
  static Ref<Bundle> opened(Content content);

  Ref<Asset> find(const std::string& name, Fits fits);
  Ref<Asset> load(File& file);
  void fill(File& file);
  // The work that reads the file of this name, or nothing for one that is small or loaded.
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
      byName_;           // places of files, whole paths first
  ReadAhead readAhead_;  // for the load that comes next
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
