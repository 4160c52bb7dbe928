/*
 * Opens bundles from packed files, bytes or folders, and loads their assets on demand. Opening has
 * two halves: the content is gathered first, on a worker if need be, with trouble noted in its
 * problem; then opened, on the main thread, either reports that or lists the bundle and tells
 * those who wait for assets. Loading goes from find, by folded name, through load to fill, which
 * keeps the asset in its File, so that later loads answer the same object. For a large record
 * workOf parses the file on a worker, and fill picks up the result from readAhead_.
 */
#include "engine/assets/bundle.h"

#include <zlib.h>

#include <algorithm>
#include <filesystem>

#include "engine/assets/builtin.h"
#include "engine/assets/hand_written.h"
#include "engine/assets/late_references.h"
#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/base/unread_members.h"
#include "engine/frame/loop.h"

namespace engine {

REGISTER_TYPE(Bundle);

namespace {

constexpr std::string_view mark = "ASSETS1\n";

std::vector<Ref<Bundle>>& openBundles() {
  static auto* list = [] {
    auto* fresh = new std::vector<Ref<Bundle>>;
    // The loop relies on unload taking the bundle off this list, as die does.
    Loop::atEnd([fresh] {
      while (!fresh->empty()) fresh->back()->unload(true);
    });
    return fresh;
  }();
  return *list;
}

// Makes equal what means the same file: paths that differ only in case, or in the direction of
// their slashes.
std::string folded(std::string path) {
  // Only A to Z change case, so "UI\Icon.PNG" becomes "ui/icon.png", but accented letters must
  // match as they are.
  for (char& c : path) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    if (c == '\\') c = '/';
  }
  return path;
}

// Without a slash rfind answers npos, and npos + 1 is 0, so the whole path stays.
std::string withoutFolder(const std::string& path) { return path.substr(path.rfind('/') + 1); }
std::string withoutExtension(const std::string& path) {
  size_t dot = path.rfind('.');
  // A dot in a folder's name is no extension: "a.b/c" stays whole, while "a/b.c" becomes "a/b".
  bool inName = dot != path.npos && path.find('/', dot) == path.npos;
  return inName ? path.substr(0, dot) : path;
}

uint32_t checksum(const uint8_t* bytes, size_t size) {
  return static_cast<uint32_t>(crc32_z(0, bytes, size));
}

void putNumber(Bytes& out, size_t number) {
  if (number > UINT32_MAX) throw Error("Too large for a bundle");
  // The lowest byte goes first: 258 becomes 2, 1, 0, 0.
  for (int shift = 0; shift < 32; shift += 8) out.push_back(static_cast<uint8_t>(number >> shift));
}

// A file of this size takes the main thread a good part of a frame, so a worker reads it.
constexpr size_t worthAWorker = 64 << 10;

bool isRecord(const std::string& path) { return folded(path).ends_with(".asset"); }

// Makes the whole asset from its JSON when it is nothing but stored fields; else answers none.
// Works on any thread. Throws when the asset refers to others, which only the main thread finds.
Ref<Asset> recordOf(const JsonDocument& json, const std::string& byHand) {
  const Type* type = detail::namedClass(json, typeid(Asset), {});
  if (!type || !type->below(typeid(Record))) return none;
  // A lookup of any name throws out of the read below, so a half-read record never leaves the
  // worker.
  UseReferences use(
      [](const std::string& name, Fits) -> Ref<Object> { throw Error("it refers to " + name); });
  Ref<Object> record = type->make();
  namingUnread(json, byHand, [&] { type->read(json, *record, {}); });
  return refCast<Asset>(record);
}

// Takes texts and numbers off the front of a bundle's bytes, and throws when they end too early.
class Reader {
 public:
  // The start is clamped to the end of the bytes, so that left() can't wrap around below zero.
  Reader(const Bytes& bytes, size_t at) : bytes_(bytes), at_(std::min(at, bytes.size())) {}

  std::string_view text(size_t size) {
    // Comparing with what is left, not with at_ + size, can't overflow.
    if (size > left()) throw Error("the bundle is damaged");
    at_ += size;
    return {reinterpret_cast<const char*>(bytes_.data()) + at_ - size, size};
  }
  uint32_t number() {
    uint32_t value = 0;
    int shift = 0;
    for (char c : text(4)) {
      // Where char is signed, a byte above 127 would spread its sign over the higher bytes without
      // the inner cast.
      value |= static_cast<uint32_t>(static_cast<uint8_t>(c)) << shift;
      shift += 8;
    }
    return value;
  }
  size_t at() const { return at_; }
  size_t left() const { return bytes_.size() - at_; }

 private:
  const Bytes& bytes_;
  size_t at_;
};

}  // namespace

Ref<Bundle> Bundle::open(const std::string& file, uint64_t offset, uint32_t crc) {
  return opened(readFile(file, offset, crc));
}

Ref<Bundle> Bundle::open(Bytes bytes) { return opened(readBytes(std::move(bytes))); }

Ref<Operation<Ref<Bundle>>> Bundle::openLater(const std::string& file, uint64_t offset,
                                              uint32_t crc) {
  // Only the reading happens on the worker; opened touches the list of open bundles and so demands
  // the main thread.
  return inBackground([=] { return readFile(file, offset, crc); }, &Bundle::opened);
}

Ref<Operation<Ref<Bundle>>> Bundle::openLater(Bytes bytes) {
  // The work gives its bytes away, so it can run only once.
  return inBackground([bytes = std::move(bytes)]() mutable { return readBytes(std::move(bytes)); },
                      &Bundle::opened);
}

Ref<Bundle> Bundle::openFolder(const std::string& folder) {
  namespace fs = std::filesystem;
  Content content;
  // A folder that isn't empty marks a bundle of loose files; sizeOf and contentOf then go to the
  // disk instead of the bytes.
  content.key = content.folder = folder;
  std::error_code failure;
  for (auto entry = fs::recursive_directory_iterator(folder, failure);
       !failure && entry != fs::recursive_directory_iterator(); entry.increment(failure)) {
    if (!entry->is_regular_file()) continue;
    content.files.emplace_back().path = entry->path().lexically_relative(folder).generic_string();
  }
  if (failure) content.problem = failure.message();
  // A directory is listed in no certain order. Sorting decides which file comes first under a
  // shared name: of "a.asset" and "a.txt", "a" tries "a.asset" first.
  std::sort(content.files.begin(), content.files.end(),
            [](const File& a, const File& b) { return a.path < b.path; });
  return opened(std::move(content));
}

Bundle::Content Bundle::readFile(const std::string& file, uint64_t offset, uint32_t crc) {
  Content content;
  content.key = file;
  std::optional<Bytes> bytes;
  try {
    bytes = engine::readFile(file);
  } catch (const std::exception& failure) {
    content.problem = failure.what();
    return content;
  }
  // This also keeps the subtraction below from wrapping. An offset right at the end passes, and
  // readIndex then finds no mark.
  if (!bytes || offset > bytes->size()) {
    content.problem = bytes ? "it is too short" : "no such file";
    return content;
  }
  if (crc != 0 && crc != checksum(bytes->data() + offset, bytes->size() - offset)) {
    content.problem = "the checksum is another";
    return content;
  }
  content.bytes = std::make_shared<const Bytes>(std::move(*bytes));
  readIndex(content, offset);
  return content;
}

Bundle::Content Bundle::readBytes(Bytes bytes) {
  Content content;
  // Bytes have no file name, so their checksum serves as the key, and the same bytes can't be
  // opened twice at once.
  content.key = "with the checksum " + std::to_string(checksum(bytes.data(), bytes.size()));
  content.bytes = std::make_shared<const Bytes>(std::move(bytes));
  readIndex(content, 0);
  return content;
}

// Fills the list of files from the index. An error leaves the list incomplete, but it also sets
// the problem, for which opened discards the content.
void Bundle::readIndex(Content& content, size_t offset) try {
  Reader in(*content.bytes, offset);
  if (in.text(mark.size()) != mark) throw Error("not a bundle");
  uint32_t count = in.number();
  // Nothing is reserved for the count, so a damaged one just runs into the end of the bytes.
  for (uint32_t i = 0; i < count; ++i) {
    uint32_t pathSize = in.number();
    uint32_t size = in.number();
    File& file = content.files.emplace_back();
    file.path = in.text(pathSize);
    file.size = size;
  }
  // The starts aren't stored but added up from the sizes: if the index ends at 60, files of 3 and
  // 5 bytes start at 60 and 63, and the bundle must end at 68. Calling text here only tests the
  // size and moves on.
  for (File& file : content.files) {
    file.start = in.at();
    in.text(file.size);
  }
  if (in.left() > 0) throw Error("the bundle is damaged");
} catch (const Error& failure) {
  content.problem = failure.what();
}

Ref<Bundle> Bundle::opened(Content content) {
  requireMainThread();
  if (findOpen(content.key)) content.problem = "it is open already";
  if (!content.problem.empty()) {
    Log::error("Can't open the bundle " + content.key + ": " + content.problem);
    return none;
  }
  Ref<Bundle> bundle = New<Bundle>(std::move(content));
  openBundles().push_back(bundle);
  // The bundle must be in the list by now, because those who are told search the open bundles for
  // their assets.
  tellBrought([&](const std::string& name) { return bundle->has(name); });
  return bundle;
}

Bundle::Bundle(Content content) : content_(std::move(content)) {
  setName(content_.key);
  // Lists each file under a name with and without extension. One that has no extension stands
  // twice under the same name, which only makes find try it again.
  auto list = [this](auto nameOf) {
    for (size_t i = 0; i < content_.files.size(); ++i) {
      std::string name = nameOf(folded(content_.files[i].path));
      byName_[name].push_back(i);
      byName_[withoutExtension(name)].push_back(i);
    }
  };
  // Whole paths go in before bare names, so they win. A packed "UI/Icon.asset" answers to
  // "ui/icon.asset", "ui/icon", "icon.asset" and "icon"; a loose one only to the first two.
  list([](const std::string& path) { return path; });
  if (content_.folder.empty()) list(&withoutFolder);
}

size_t Bundle::memorySize() const {
  return Entity::memorySize() + (content_.bytes ? content_.bytes->size() : 0);
}

std::vector<std::string> Bundle::names() const {
  std::vector<std::string> names;
  for (const File& file : content_.files) names.push_back(folded(file.path));
  return names;
}

bool Bundle::has(const std::string& name) const { return byName_.contains(folded(name)); }

Ref<Asset> Bundle::find(const std::string& name, Fits fits) {
  auto found = byName_.find(folded(name));
  if (found == byName_.end()) return none;
  // The kind is known only after loading, so files of the same name that don't fit are loaded on
  // the way and stay loaded.
  for (size_t i : found->second) {
    Ref<Asset> asset = load(content_.files[i]);
    if (asset && fits(*asset)) return asset;
  }
  return none;
}

Ref<Asset> Bundle::load(File& file) {
  requireMainThread();
  if (file.loaded) return file.loaded;
  bool well = readingStored(placeOf(file), [&] { fill(file); });
  // A read that failed midway has already listed its asset, and others may have taken a reference
  // to it, so it is destroyed and not just dropped.
  if (!well) destroyNow(std::exchange(file.loaded, none));
  return file.loaded;
}

void Bundle::fill(File& file) {
  auto add = [&](Ref<Asset> asset, size_t size) {
    // "icons/Star.asset" gets the name "Star": the case of the stored path is kept.
    asset->setName(withoutFolder(withoutExtension(file.path)));
    asset->home_ = Ref<Bundle>(this);
    asset->source_ = placeOf(file);
    asset->fileSize_ = size;
    file.loaded = std::move(asset);
  };
  ReadAhead read;
  // What was read ahead is taken only by the file it belongs to; other assets loaded before it
  // leave it in place.
  if (readAhead_.path == file.path) read = std::exchange(readAhead_, {});
  // An asset that a worker could finish refers to no others, so nothing can be missing and nothing
  // has to be awaited.
  if (read.asset) {
    add(std::move(read.asset), read.size);
    return;
  }
  // Null means that no worker parsed this file, or that it failed there. Reading it here brings
  // the error up again, where load reports it.
  if (read.json.IsNull()) {
    Bytes bytes = contentOf(file)();
    read.size = bytes.size();
    if (!isRecord(file.path)) {
      add(New<TextAsset>(std::move(bytes)), read.size);
      return;
    }
    read.json = parseJson(asText(bytes));
  }
  const Type* type = detail::namedClass(read.json, typeid(Asset), {});
  if (!type) throw BadJson("the text names no class");
  // The asset is listed before it is read, since assets may refer to each other in a circle.
  add(refCast<Asset>(type->make()), read.size);
  // Reads the asset, and once a bundle brings a missing name reads all of it again from its file,
  // then waits for whatever is still missing. The function gets itself as an argument because a
  // lambda can't name itself. Weak references keep the waiting from holding the asset or its
  // bundle alive.
  auto readWhole = [home = Weak<Bundle>(this), asset = Weak<Asset>(file.loaded),
                    content = contentOf(file)](const auto& again, JsonDocument json) -> void {
    MissingNames missing(
        [&](const std::string& name, Fits fits) { return findAnywhere(name, fits, home); });
    asset->read(std::move(json));
    whenBrought(missing.take(), [=] {
      if (asset) again(again, parseJson(asText(content())));
    });
  };
  readWhole(readWhole, std::move(read.json));
}

std::function<Bundle::ReadAhead()> Bundle::workOf(const std::string& name) const {
  auto found = byName_.find(folded(name));
  if (found == byName_.end()) return nullptr;
  // Only the first file of this name is considered. If find settles on another, fill sees a
  // different path and reads that one itself.
  const File& file = content_.files[found->second.front()];
  if (file.loaded || !isRecord(file.path) || sizeOf(file) < worthAWorker) return nullptr;
  const std::string byHand = content_.folder.empty() ? "" : placeOf(file);
  // The work holds copies and not the bundle, which may be gone before the worker is done.
  return [path = file.path, content = contentOf(file), byHand] {
    ReadAhead read;
    read.path = path;
    try {
      Bytes bytes = content();
      read.size = bytes.size();
      // The JSON is stored before recordOf may throw, so the main thread needn't parse the text
      // again.
      read.json = parseJson(asText(bytes));
      read.asset = recordOf(read.json, byHand);
    } catch (const std::exception&) {
      // The main thread will read a damaged file again, and report what is wrong.
    }
    return read;
  };
}

std::string Bundle::placeOf(const File& file) const { return content_.key + ": " + file.path; }

size_t Bundle::sizeOf(const File& file) const {
  if (content_.folder.empty()) return file.size;
  std::error_code missing;
  uintmax_t size = std::filesystem::file_size(content_.folder + "/" + file.path, missing);
  // A file that can't be measured counts as small, so the main thread tries it and reports the
  // failure.
  return missing ? 0 : static_cast<size_t>(size);
}

std::function<Bytes()> Bundle::contentOf(const File& file) const {
  if (!content_.folder.empty()) {
    // When there is no file any more, value() throws, so this must run where exceptions are
    // caught.
    return [path = content_.folder + "/" + file.path] { return engine::readFile(path).value(); };
  }
  return [bytes = content_.bytes, start = static_cast<ptrdiff_t>(file.start), size = file.size] {
    return Bytes(bytes->begin() + start, bytes->begin() + start + static_cast<ptrdiff_t>(size));
  };
}

void Bundle::unload(bool withContents) {
  for (File& file : content_.files) {
    Ref<Asset> asset = std::exchange(file.loaded, none);
    if (withContents) destroyNow(asset);
  }
  destroyNow(Ref<Bundle>(this));
}

void Bundle::die() {
  std::erase_if(openBundles(), [this](const Ref<Bundle>& one) { return one.get() == this; });
  byName_.clear();
  // Whoever still holds the bundle finds it empty. Work under way keeps its own share of the
  // bytes.
  content_ = {};
  Entity::die();
}

Ref<Bundle> Bundle::findOpen(const std::string& file) {
  for (const Ref<Bundle>& bundle : openBundles()) {
    if (bundle->content_.key == file) return bundle;
  }
  return none;
}

Ref<Asset> Bundle::findAnywhere(const std::string& name, Fits fits, const Ref<Bundle>& first) {
  Builtin::folders();  // opens the built-in folders, so that they are searched, too
  Ref<Asset> found = first ? first->find(name, fits) : none;
  // Finding may load an asset whose references open the built-in folders, and so lengthen this
  // list. An index survives that, an iterator wouldn't.
  for (size_t i = 0; i < openBundles().size() && !found; ++i) {
    if (openBundles()[i] != first) found = openBundles()[i]->find(name, fits);
  }
  return found;
}

void Bundle::unloadUnused() {
  // An asset that only another freed asset held can go in the next round.
  for (bool cleared = true; cleared;) {
    cleared = false;
    for (const Ref<Bundle>& bundle : openBundles()) {
      for (File& file : bundle->content_.files) {
        if (!file.loaded) continue;
        // The bundle lets go of its own reference; the weak one can be locked again only if
        // somebody else holds the asset.
        Weak<Asset> others = file.loaded;
        file.loaded = none;
        file.loaded = others.lock();
        // If B is visited before A, its only holder, the first round frees A, the second B, and
        // the third finds nothing and ends the loop.
        cleared |= !file.loaded;
      }
    }
  }
}

Bytes Bundle::pack(const std::vector<Source>& files) {
  // Writes what readIndex takes apart: the whole index, then the contents. One file "a" of 3 bytes
  // makes 8 + 4 + 4 + 4 + 1 + 3 = 24 bytes.
  Bytes out = toBytes(mark);
  putNumber(out, files.size());
  for (const Source& file : files) {
    putNumber(out, file.path.size());
    putNumber(out, file.content.size());
    out.insert(out.end(), file.path.begin(), file.path.end());
  }
  for (const Source& file : files) out.insert(out.end(), file.content.begin(), file.content.end());
  return out;
}

}  // namespace engine
