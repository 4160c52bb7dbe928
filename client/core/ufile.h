#pragma once
#include "client/core/object.h"
#include "engine/base/error.h"

namespace client {

struct FileError : engine::Error {
  using Error::Error;
};
struct FileNotFound : FileError {
  using FileError::FileError;
};

// What others may do with a file while the client has it open.
BOOST_DEFINE_ENUM_CLASS(FileShare, None, Read, Write, ReadWrite)

BOOST_DEFINE_ENUM_CLASS(SearchOption, TopDirectoryOnly, AllDirectories)

// Files and folders of the platform. Functions that write replace an existing target and make
// missing parent folders; functions that read answer a missing file with a neutral value. Other
// failures of the platform reach the caller.
class UFile {
 public:
  static std::string GetRegularPath(const std::string& path);  // the path with forward slashes
  static std::string AbsolutePathToAssetPath(const std::string& path);
  // The path under which the content-delivery network serves an asset file.
  static std::string AssetName2AddressPath(const std::string& path);

  static bool Exist(const std::string& path);
  static int64_t GetFileSize(const std::string& path);
  static std::string FileMD5(const std::string& path);

  static std::optional<Bytes> ReadFile(const std::string& path, FileShare share);
  static std::string ReadFileStr(const std::string& path);
  static std::optional<std::vector<std::string>> ReadAllFileLine(const std::string& path);
  // Reads a file that ships inside the application package.
  static std::optional<Bytes> GetTextForStreamingAssets(const std::string& path);

  static void CreateFile(const std::string& path, const std::string& text);
  static void CreateFile(const std::string& path, const Bytes& bytes);
  static void CreateFileDirectory(const std::string& filePath);
  static void WriteAllText(const std::string& path, const std::string& text);
  static void WriteAllBytes(const std::string& path, const Bytes& bytes);

  static void CopyFile(const std::string& source, const std::string& target, bool overwrite);
  static void CopyFile(const std::string& source, const std::string& target, bool overwrite,
                       FileShare share);
  static void CopyDirectory(const std::string& source, const std::string& target);
  static void MoveFile(const std::string& source, const std::string& target);
  static void ReFileName(const std::string& path, const std::string& newPath);
  static void reNameDirectory(const std::string& source, const std::string& target);

  static void DeleteFile(const std::string& path);
  static void DeleteDirectory(const std::string& path);
  // Deletes the files that match a pattern with * and ?, and leaves the folders.
  static void DeleteDirctory(const std::string& path, const std::string& pattern,
                             SearchOption option);
  static void ClearFolder(const std::string& path);

  // The given files and all files below the folder, each once and in order of name, except those in
  // folders named ".svn".
  static std::vector<std::string> GetAllSubFiles(const std::string& path,
                                                 std::vector<std::string> files);
  // Adds all files below the folder with their sizes, those in ".svn" included. A file that the
  // table has already is an error.
  static std::map<std::string, int64_t> GetAllSubFiles(const std::string& path,
                                                       std::map<std::string, int64_t> sizes);
};

}  // namespace client
