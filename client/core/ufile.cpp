/*
 * Reads, writes, copies, moves, lists and deletes files and folders, and derives asset paths from
 * file paths. The public functions share a few helpers: Exist decides what counts as a file,
 * FilesBelow lists a folder before anything in it is changed, and Move renames or, across file
 * systems, copies. CopyFile and MoveFile throw FileNotFound for a missing source, while ReFileName
 * and the deleting functions pass over a missing path in silence.
 */
#include "client/core/ufile.h"

#include <fnmatch.h>
#include <sys/file.h>

#include <cstdio>
#include <fstream>

#include "client/core/crypt.h"
#include "client/core/text/string_hash.h"
#include "engine/base/file.h"
#include "engine/base/log.h"

namespace client {
namespace {

namespace fs = std::filesystem;

// unique_ptr calls its deleter only for a pointer that isn't null, so fclose always gets an open
// file.
struct Close {
  void operator()(std::FILE* file) const { std::fclose(file); }
};
using OpenFile = std::unique_ptr<std::FILE, Close>;

// Call this directly after the failed C function: `errno` names the cause only until another call
// changes it.
[[noreturn]] void Fail(const char* what, const std::string& path) {
  throw fs::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

void Write(const std::string& path, std::string_view content) {
  OpenFile file(std::fopen(path.c_str(), "wb"));
  if (!file) Fail("Can't create the file", path);
  // Empty content skips fwrite, as its data pointer may be null.
  size_t written = content.empty() ? 0 : std::fwrite(content.data(), 1, content.size(), file.get());
  // The flush brings out errors that buffering would hide, such as a full disk. Later it would be
  // too late, because Close ignores the result of fclose.
  if (written != content.size() || std::fflush(file.get()) != 0) Fail("Can't write the file", path);
}

// Drops a leading UTF-8 byte order mark, three bytes long, which would otherwise become part of
// the first line.
std::string WithoutMark(const std::string& text) {
  return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
}

// A folder under this path counts as missing too, because Exist accepts no folders.
void MustExist(const std::string& path) {
  if (!UFile::Exist(path)) throw FileNotFound(path);
}

// Moves a file. The target is replaced in one step, so that a file moved onto itself stays whole.
void Move(const std::string& source, const std::string& target) {
  std::error_code failure;
  fs::rename(source, target, failure);
  if (!failure) return;
  // A rename can't cross file systems. Then the file is copied, and the source is removed only
  // after the copy succeeded.
  if (failure != std::errc::cross_device_link) {
    throw fs::filesystem_error("Can't move the file", source, target, failure);
  }
  fs::copy_file(source, target, fs::copy_options::overwrite_existing);
  fs::remove(source);
}

// Returns a finished list, so callers can delete or create files in the folder without disturbing
// the walk. Links to folders are neither listed nor entered.
std::vector<fs::path> FilesBelow(const std::string& directory) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(directory)) {
    if (!entry.is_directory()) files.push_back(entry.path());
  }
  return files;
}

// Whether a name fits a search pattern. Only * and ? are special there, and "*.*" means every file.
bool Matches(const std::string& name, const std::string& pattern) {
  if (pattern == "*.*") return true;
  std::string escaped;
  for (char c : pattern) {
    // fnmatch would read these two characters as syntax. Escaped, they stand for themselves:
    // "a[1]*" fits "a[1].txt".
    if (c == '[' || c == '\\') escaped += '\\';
    escaped += c;
  }
  return fnmatch(escaped.c_str(), name.c_str(), 0) == 0;
}

}  // namespace

std::string UFile::GetRegularPath(const std::string& path) {
  LUA_STATIC(UFile, GetRegularPath, path);
  std::string regular = path;
  std::replace(regular.begin(), regular.end(), '\\', '/');
  return regular;
}

std::string UFile::AbsolutePathToAssetPath(const std::string& path) {
  LUA_STATIC(UFile, AbsolutePathToAssetPath, path);
  std::string regular = GetRegularPath(path);
  size_t start = regular.find("Assets");
  return start == std::string::npos ? regular : regular.substr(start);
}

std::string UFile::AssetName2AddressPath(const std::string& path) {
  LUA_STATIC(UFile, AssetName2AddressPath, path);
  size_t slash = path.rfind('/');
  size_t dot = path.rfind('.');
  // The last dot of the path may stand in a folder's name.
  std::string_view stem = std::string_view(path).substr(0, dot);
  // The hash covers the folders as well as the name: for "ui/icon.png" it is taken of "ui/icon",
  // and the result is "ui/", the hash and ".png".
  std::string name = std::to_string(StringHash(stem));

  bool inName = dot != std::string::npos && (slash == std::string::npos || dot > slash);
  // A dot at the very end is no extension and is dropped.
  if (inName && dot + 1 < path.size()) name += path.substr(dot);
  // A slash at position 0 isn't kept: "/icon.png" gives just the hash and ".png".
  bool inFolder = slash != std::string::npos && slash > 0;
  return inFolder ? path.substr(0, slash + 1) + name : name;
}

bool UFile::Exist(const std::string& path) {
  LUA_STATIC(UFile, Exist, path);
  // With an error code, a path whose status can't be read answers false and doesn't throw. Links
  // are followed, so one that leads nowhere doesn't exist.
  std::error_code failure;
  fs::file_status status = fs::status(path, failure);
  return fs::exists(status) && !fs::is_directory(status);
}

int64_t UFile::GetFileSize(const std::string& path) {
  LUA_STATIC(UFile, GetFileSize, path);
  // fs::file_size throws for a missing file, hence the question first.
  return Exist(path) ? static_cast<int64_t>(fs::file_size(path)) : 0;
}

std::string UFile::FileMD5(const std::string& path) {
  LUA_STATIC(UFile, FileMD5, path);
  std::ifstream file(path, std::ios::binary);
  if (!file || !Exist(path)) return "";  // phones read a folder as an empty file
  try {
    // A failure while reading gives the same empty string as a missing file.
    return Crypt::StreamMD5(file);
  } catch (const std::exception&) {
    return "";
  }
}

std::optional<Bytes> UFile::ReadFile(const std::string& path, FileShare share) {
  LUA_STATIC(UFile, ReadFile, path, share);
  // None asks for an exclusive lock; the other three values all ask for a shared one.
  return engine::readFile(path, share == FileShare::None ? LOCK_EX : LOCK_SH);
}

std::string UFile::ReadFileStr(const std::string& path) {
  LUA_STATIC(UFile, ReadFileStr, path);
  // A missing file and an empty one both give an empty string. ReadFile tells them apart.
  return WithoutMark(engine::toText(ReadFile(path, FileShare::Read).value_or(Bytes())));
}

std::optional<std::vector<std::string>> UFile::ReadAllFileLine(const std::string& path) {
  LUA_STATIC(UFile, ReadAllFileLine, path);
  std::optional<Bytes> content = ReadFile(path, FileShare::Read);
  if (!content) return {};
  const std::string text = WithoutMark(engine::toText(*content));
  std::vector<std::string> lines;
  for (size_t at = 0; at < text.size();) {
    // Without a further break the line reaches to the end of the text.
    size_t end = std::min(text.find_first_of("\r\n", at), text.size());
    lines.push_back(text.substr(at, end - at));
    // A "\r\n" counts as one break, so "a\r\n\nb" gives "a", "" and "b". A break at the very end
    // adds no empty line.
    at = end + (text.compare(end, 2, "\r\n") == 0 ? 2 : 1);
  }
  return lines;
}

std::optional<Bytes> UFile::GetTextForStreamingAssets(const std::string& path) {
  LUA_STATIC(UFile, GetTextForStreamingAssets, path);
  std::optional<Bytes> content;
  // A read that fails leaves `content` empty and so ends like a missing file, with an error in the
  // log and none as the answer.
  engine::guarded(path, [&] { content = engine::readFile(path); });
  if (content) {
    engine::Log::info("File content :  " + engine::toText(*content));
  } else {
    engine::Log::error("error while reading files : " + path);
  }
  return content;
}

void UFile::CreateFile(const std::string& path, const std::string& text) {
  LUA_STATIC(UFile, CreateFile, path, text);
  engine::writeFile(path, text);
}

void UFile::CreateFile(const std::string& path, const Bytes& bytes) {
  LUA_STATIC_N(2, UFile, CreateFile, path, bytes);
  engine::writeFile(path, engine::asText(bytes));
}

// Takes the path of a file, not of a folder: "a/b/c.txt" creates "a/b".
void UFile::CreateFileDirectory(const std::string& filePath) {
  LUA_STATIC(UFile, CreateFileDirectory, filePath);
  fs::create_directories(fs::path(filePath).parent_path());
}

void UFile::WriteAllText(const std::string& path, const std::string& text) {
  LUA_STATIC(UFile, WriteAllText, path, text);
  engine::writeFile(path, text);
}

void UFile::WriteAllBytes(const std::string& path, const Bytes& bytes) {
  LUA_STATIC(UFile, WriteAllBytes, path, bytes);
  Write(path, engine::asText(bytes));
}

void UFile::CopyFile(const std::string& source, const std::string& target, bool overwrite) {
  LUA_STATIC(UFile, CopyFile, source, target, overwrite);
  MustExist(source);
  CreateFileDirectory(target);
  // Without `overwrite`, copy_file itself throws when the target exists; the overload with a share
  // mode throws a FileError instead.
  auto existing = overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none;
  fs::copy_file(source, target, existing);
}

void UFile::CopyFile(const std::string& source, const std::string& target, bool overwrite,
                     FileShare share) {
  LUA_STATIC_N(2, UFile, CopyFile, source, target, overwrite, share);
  // Gives a missing source its own error before `value()` below would throw a less telling one.
  MustExist(source);
  if (Exist(target) && !overwrite) throw FileError("file exist at " + target);
  // The source is read before the target is opened, since both may be one file.
  Bytes content = ReadFile(source, share).value();
  CreateFile(target, content);
}

void UFile::CopyDirectory(const std::string& source, const std::string& target) {
  LUA_STATIC(UFile, CopyDirectory, source, target);
  // Creates the target even when the source holds no files. Empty subfolders aren't copied, since
  // only files are listed.
  fs::create_directories(target);
  for (const fs::path& file : FilesBelow(source)) {
    // The path relative to the source is kept: from "a" to "b", "a/x/y.txt" becomes "b/x/y.txt".
    CopyFile(file, fs::path(target) / file.lexically_relative(source), true);
  }
}

void UFile::MoveFile(const std::string& source, const std::string& target) {
  LUA_STATIC(UFile, MoveFile, source, target);
  MustExist(source);
  CreateFileDirectory(target);
  Move(source, target);
}

void UFile::ReFileName(const std::string& path, const std::string& newPath) {
  LUA_STATIC(UFile, ReFileName, path, newPath);
  // Unlike MoveFile, this ignores a missing source and creates no folders for the new path.
  if (Exist(path)) Move(path, newPath);
}

void UFile::reNameDirectory(const std::string& source, const std::string& target) {
  LUA_STATIC(UFile, reNameDirectory, source, target);
  std::string from = GetRegularPath(source);
  if (!fs::is_directory(from)) return;
  // Resolves links, "." and ".." so that two spellings of one folder compare as equal. The target
  // needn't exist for that.
  auto place = [](const std::string& path) { return fs::weakly_canonical(fs::absolute(path)); };
  // The way from the target to the source. For target "/a/b", source "/a/b" gives ".", "/a/b/c"
  // gives "c" and "/a/x" gives "../x".
  fs::path way = place(from).lexically_relative(place(target));
  if (way == ".") return;
  // A way that doesn't start by going up means that the source lies inside the target and would be
  // deleted with it.
  if (*way.begin() != "..") throw engine::Error("Can't replace " + target + " by a part of it");
  // A rename can replace only an empty folder, so the old target has to go first.
  DeleteDirectory(target);
  try {
    fs::rename(from, target);
  } catch (const std::exception& failure) {
    throw engine::Error(engine::describe(failure));
  }
}

void UFile::DeleteFile(const std::string& path) {
  LUA_STATIC(UFile, DeleteFile, path);
  // fs::remove would also take an empty folder; Exist limits this to files.
  if (Exist(path)) fs::remove(path);
}

void UFile::DeleteDirectory(const std::string& path) {
  LUA_STATIC(UFile, DeleteDirectory, path);
  std::string regular = GetRegularPath(path);
  if (fs::is_directory(regular)) fs::remove_all(regular);
}

void UFile::DeleteDirctory(const std::string& path, const std::string& pattern,
                           SearchOption option) {
  LUA_STATIC(UFile, DeleteDirctory, path, pattern, option);
  fs::path directory = GetRegularPath(path);
  if (!fs::is_directory(directory)) return;
  for (const fs::path& file : FilesBelow(directory)) {
    // The relative path of a file directly in the folder is a bare name; "sub/x.txt" has a parent
    // and so lies deeper.
    bool deeper = file.lexically_relative(directory).has_parent_path();
    if (deeper && option == SearchOption::TopDirectoryOnly) continue;
    // The pattern is held against the file's name alone, without its folders.
    if (Matches(file.filename(), pattern)) fs::remove(file);
  }
}

void UFile::ClearFolder(const std::string& path) {
  LUA_STATIC(UFile, ClearFolder, path);
  if (!fs::is_directory(path)) return;
  // Removes subfolders with all they hold, but leaves the folder itself.
  for (const auto& entry : fs::directory_iterator(path)) fs::remove_all(entry.path());
}

std::vector<std::string> UFile::GetAllSubFiles(const std::string& path,
                                               std::vector<std::string> files) {
  LUA_STATIC(UFile, GetAllSubFiles, path, files);
  for (const fs::path& file : FilesBelow(path)) {
    // Only folders below `path` are looked at, so a ".svn" in `path` itself excludes nothing, and
    // neither does a file of that name.
    fs::path folders = file.lexically_relative(path).parent_path();
    bool versions = std::find(folders.begin(), folders.end(), ".svn") != folders.end();
    if (!versions) files.push_back(GetRegularPath(file));
  }
  // unique drops only neighbours that are equal, so the sorting must come first. It covers the
  // files passed in as well.
  std::sort(files.begin(), files.end());
  files.erase(std::unique(files.begin(), files.end()), files.end());
  return files;
}

std::map<std::string, int64_t> UFile::GetAllSubFiles(const std::string& path,
                                                     std::map<std::string, int64_t> sizes) {
  LUA_STATIC_N(2, UFile, GetAllSubFiles, path, sizes);
  for (const fs::path& file : FilesBelow(path)) {
    // emplace leaves an existing entry as it is and reports it. The table is this function's own
    // copy, so an error doesn't leave the caller with a half-filled one.
    auto [entry, isNew] = sizes.emplace(GetRegularPath(file), GetFileSize(file));
    if (!isNew) throw std::invalid_argument("The file is listed already: " + entry->first);
  }
  return sizes;
}

}  // namespace client
