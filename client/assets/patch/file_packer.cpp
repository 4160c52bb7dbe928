/*
 * Writes the files of a folder into one pack and reads them back. A pack is a four-byte length, a
 * JSON header of that length, and then the contents of the files, back to back in the header's
 * order. No offsets are stored, so a reader has to pass over each content to reach the next, which
 * `PackReader` does in one forward run. The reading methods work inside `Guarded`, which turns an
 * exception into a log entry and false, while `PackFiles` lets its exceptions through.
 */
#include "client/assets/patch/file_packer.h"

#include <filesystem>
#include <fstream>
#include <set>

#include "client/core/crypt.h"
#include "client/core/ufile.h"
#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/base/record.h"

namespace client {
namespace {

// 67,108,864 bytes. Without a limit, a wrong length in a big file could make the reader allocate
// up to 4 GiB.
constexpr int64_t longestHeader = 64 << 20;

// The lowest byte comes first: 0x2C 0x01 0 0 is 44 + 256 = 300. The top byte is widened before its
// shift, since 128 << 24 doesn't fit an int. Needs at least four bytes.
int64_t HeaderLength(const Bytes& bytes) {
  return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | int64_t{bytes[3]} << 24;
}

// Reads a pack from its beginning to its end.
class PackReader {
 public:
  explicit PackReader(const std::string& path) : file_(path, std::ios::binary) {
    if (!file_) throw FileError("Can't read the pack " + path);
    // Has to be set before the first `Next`, which reads no more than `left_`.
    left_ = static_cast<int64_t>(std::filesystem::file_size(path));
    Bytes length = Next(4);
    if (length.size() < 4) throw FileError("The pack has no header: " + path);
    const int64_t size = HeaderLength(length);
    // `left_` no longer counts the four length bytes: in a file of 100 bytes a header of 96 passes
    // and one of 97 doesn't.
    if (size > std::min(left_, longestHeader)) throw FileError("The pack is damaged: " + path);
    header_ = engine::fromJson<CacheFile>(engine::toText(Next(size)));
  }

  const std::optional<CacheFile>& header() const { return header_; }
  int64_t left() const { return left_; }

  // The next bytes of the pack; fewer than asked for at its end.
  Bytes Next(int64_t size) {
    // With 10 bytes left, a request for 25 gives 10, and a negative one gives none. A shortened
    // file therefore shows as a wrong md5 and not as an exception.
    Bytes bytes(static_cast<size_t>(std::clamp<int64_t>(size, 0, left_)));
    file_.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!file_) throw FileError("Can't read the pack");
    left_ -= static_cast<int64_t>(bytes.size());
    return bytes;
  }
  // Unlike `Next` this doesn't limit the size, so the caller has to make sure that it lies between
  // 0 and `left()`.
  void Skip(int64_t size) {
    file_.seekg(size, std::ios::cur);
    left_ -= size;
  }

 private:
  std::ifstream file_;
  int64_t left_ = 0;
  std::optional<CacheFile> header_;
};

// With `groupFile` the files go into a subfolder that has the name of the packed folder: a pack
// made of `a/maps` is unpacked to `maps` inside `tarPath`.
std::string TargetFolder(const std::string& tarPath, const CacheFile& header, bool groupFile) {
  std::string folder = UFile::GetRegularPath(tarPath);
  return groupFile ? engine::pathInside(folder, header.parFolder) : folder;
}

template <class Work>
bool Guarded(Work&& work) {
  try {
    return work();
  } catch (const std::exception& failure) {
    engine::Log::error(engine::describe(failure));
    return false;
  }
}

// Stops at the first failure; files written up to then stay.
template <class Wanted>
bool Unpack(const std::string& souFile, const std::string& tarPath,
            const Delegate<void(float)>& progressCB, bool checkMd5, bool groupFile,
            Wanted&& wanted) {
  PackReader pack(souFile);
  if (!pack.header()) return false;
  const CacheFile& header = *pack.header();
  const std::string folder = TargetFolder(tarPath, header, groupFile);
  int done = 0;
  for (const FileElement& element : header.elements) {
    // Read even if the file isn't wanted, since the next content begins right behind it.
    Bytes content = pack.Next(element.size);
    if (wanted(element.path)) {
      std::string target = engine::pathInside(folder, element.path);
      // Checked before the old file is removed, so damaged content leaves that file in place.
      if (checkMd5 && Crypt::BytesMD5(content) != element.md5) {
        engine::Log::error("md5 对比失败 " + element.path);
        return false;
      }
      // The old file goes first: with thousands of files, writing new ones is much faster than
      // replacing old ones.
      std::error_code stays;
      // A file that isn't there is no error for `remove`; `stays` is set only if an existing one
      // couldn't be deleted.
      std::filesystem::remove(target, stays);
      if (stays) {
        engine::Log::error("change old file name fail " + target);
        return false;
      }
      UFile::CreateFileDirectory(target);
      if (!engine::hasRoom(target, element.size)) {
        engine::Log::error("There is no room for " + target);
        return false;
      }
      UFile::WriteAllBytes(target, content);
    }
    // Unwanted files count too, so the progress still reaches 1: the third of four files gives
    // 0.75.
    progressCB(static_cast<float>(++done) / static_cast<float>(header.fileCount));
  }
  return true;
}

}  // namespace

// Goes over the files twice, first for the header with sizes and md5 sums, then for the contents.
// The files mustn't change in between, or the header no longer fits what follows it.
void FilePacker::PackFiles(const std::string& souPath, const std::string& tarFile) {
  LUA_STATIC(FilePacker, PackFiles, souPath, tarFile);
  std::string folder = UFile::GetRegularPath(souPath);
  while (folder.ends_with('/')) folder.pop_back();  // as the client's own folders end
  CacheFile header;
  // Without a slash `rfind` gives `npos`, and adding 1 wraps to 0, so the whole name is taken.
  header.parFolder = folder.substr(folder.rfind('/') + 1);
  std::error_code ignored;  // there may be no former pack
  for (const auto& [file, size] : UFile::GetAllSubFiles(folder, std::map<std::string, int64_t>())) {
    // The former pack may lie in the folder. It would be read while it is written, and never end.
    if (std::filesystem::equivalent(file, tarFile, ignored)) continue;
    // The 1 drops the slash: in the folder `a/maps` the file `a/maps/x/y.bin` is listed as
    // `x/y.bin`.
    header.elements.push_back(
        {file.substr(folder.size() + 1), static_cast<int32_t>(size), UFile::FileMD5(file)});
  }
  header.fileCount = static_cast<int32_t>(header.elements.size());

  UFile::CreateFileDirectory(tarFile);
  std::ofstream out(tarFile, std::ios::binary);
  std::string text = engine::toJson(header);
  // Lowest byte first, as `HeaderLength` reads it.
  for (int i = 0; i < 4; ++i) out.put(static_cast<char>(text.size() >> (8 * i)));
  out << text;
  for (const FileElement& element : header.elements) {
    if (element.size == 0) continue;  // writing an empty stream would mark the output as failed
    out << std::ifstream(folder + "/" + element.path, std::ios::binary).rdbuf();
  }
  // A stream keeps its failed state, so this one check also finds a write that failed earlier.
  if (!out.flush()) throw FileError("Can't write the pack " + tarFile);
}

bool FilePacker::UnPackFiles(const std::string& souFile, const std::string& tarPath,
                             const Delegate<void(float)>& progressCB, bool checkMd5,
                             bool groupFile) {
  LUA_STATIC(FilePacker, UnPackFiles, souFile, tarPath, progressCB, checkMd5, groupFile);
  auto all = [](const std::string&) { return true; };
  return Guarded([&] { return Unpack(souFile, tarPath, progressCB, checkMd5, groupFile, all); });
}

// The paths have to be equal to those in the header. One that the pack doesn't have is passed over
// without an error.
bool FilePacker::UnPackFiles(const std::string& souFile, const std::string& tarPath,
                             const Delegate<void(float)>& progressCB, bool checkMd5, bool groupFile,
                             const std::vector<std::string>& wanted) {
  LUA_STATIC_N(2, FilePacker, UnPackFiles, souFile, tarPath, progressCB, checkMd5, groupFile,
               wanted);
  const std::set<std::string> chosen(wanted.begin(), wanted.end());
  auto isChosen = [&](const std::string& path) { return chosen.contains(path); };
  return Guarded(
      [&] { return Unpack(souFile, tarPath, progressCB, checkMd5, groupFile, isChosen); });
}

bool FilePacker::UnpackSingleFile(const std::string& souFile, const std::string& tarPath,
                                  const std::string& fileName, bool groupFile) {
  LUA_STATIC(FilePacker, UnpackSingleFile, souFile, tarPath, fileName, groupFile);
  if (!UFile::Exist(souFile)) return false;
  return Guarded([&] {
    PackReader pack(souFile);
    if (!pack.header()) return false;
    const std::string folder = TargetFolder(tarPath, *pack.header(), groupFile);
    for (const FileElement& element : pack.header()->elements) {
      // The first path with this ending is taken, so a longer `fileName` is needed to choose
      // between files of the same name in different folders.
      if (element.path.ends_with(fileName)) {
        UFile::CreateFile(engine::pathInside(folder, element.path), pack.Next(element.size));
        return true;
      }
      // `Skip` relies on this check. A size beyond the rest means that the pack is cut short.
      if (element.size < 0 || element.size > pack.left()) return false;
      pack.Skip(element.size);
    }
    return true;
  });
}

// Works out how long the complete pack has to be, even if its contents aren't all there yet. A
// header of 300 bytes and files of 1000 and 500 give 4 + 300 + 1500 = 1804. The answer is 0 while
// the length or the header is still incomplete.
int64_t FilePacker::LengthOf(const std::string& filePath) {
  LUA_STATIC(FilePacker, LengthOf, filePath);
  std::ifstream file(filePath, std::ios::binary);
  Bytes bytes(4);
  if (!file.read(reinterpret_cast<char*>(bytes.data()), 4)) return 0;
  int64_t length = 4 + HeaderLength(bytes);
  if (length > longestHeader) return 4;  // the file is no pack, as whoever reads it will find
  if (static_cast<int64_t>(std::filesystem::file_size(filePath)) < length) return 0;
  // The result isn't needed: if the header can't be read, `length` stays at the end of the header.
  Guarded([&] {
    PackReader pack(filePath);
    if (!pack.header()) return false;
    for (const FileElement& element : pack.header()->elements) length += std::max(element.size, 0);
    return true;
  });
  return length;
}

// The contents are read in the header's order up to the first wrong md5. Bytes behind the last
// file aren't looked at, and a pack without files passes.
bool FilePacker::CheckFileIntegrality(const std::string& filePath) {
  LUA_STATIC(FilePacker, CheckFileIntegrality, filePath);
  return Guarded([&] {
    PackReader pack(filePath);
    return pack.header() &&
           std::ranges::all_of(pack.header()->elements, [&](const FileElement& element) {
             return Crypt::BytesMD5(pack.Next(element.size)) == element.md5;
           });
  });
}

std::vector<FileElement> FilePacker::ListFiles(const std::string& filePath) {
  LUA_STATIC(FilePacker, ListFiles, filePath);
  std::vector<FileElement> files;
  Guarded([&] {
    PackReader pack(filePath);
    if (!pack.header()) return false;
    // Called only for its check. If it throws for one path, `files` isn't set and the whole list
    // stays empty, as it does for a pack that can't be read.
    for (const FileElement& file : pack.header()->elements) engine::pathInside("", file.path);
    files = pack.header()->elements;
    return true;
  });
  return files;
}

LUA_EXPOSE(CacheFile);

}  // namespace client
