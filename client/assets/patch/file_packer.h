#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace client {

// One file of a pack. The field names are the keys of its header.
struct FileElement {
  std::string path;  // path below the packed folder
  int32_t size = 0;
  std::string md5;
};
BOOST_DESCRIBE_STRUCT(FileElement, (), (path, size, md5))

struct CacheFile {
  int32_t fileCount = 0;
  std::string parFolder;  // name of the packed folder
  std::vector<FileElement> elements;
};
BOOST_DESCRIBE_STRUCT(CacheFile, (), (fileCount, parFolder, elements))

// Packs many small files into one: the length of the header in four bytes, lowest first, the header
// (a CacheFile as JSON), then the files' contents in the header's order. Failures are logged and
// answer false. Safe on any thread.
class FilePacker {
 public:
  static void PackFiles(const std::string& souPath, const std::string& tarFile);
  // Unpacks all files. `progressCB` hears the share of files that are done. With `groupFile` they
  // go into a folder that is named like the packed one.
  static bool UnPackFiles(const std::string& souFile, const std::string& tarPath,
                          const Delegate<void(float)>& progressCB, bool checkMd5, bool groupFile);
  // Unpacks only the files whose paths are `wanted`.
  static bool UnPackFiles(const std::string& souFile, const std::string& tarPath,
                          const Delegate<void(float)>& progressCB, bool checkMd5, bool groupFile,
                          const std::vector<std::string>& wanted);
  // Unpacks only the first file whose path ends with `fileName`; true also when there is none.
  static bool UnpackSingleFile(const std::string& souFile, const std::string& tarPath,
                               const std::string& fileName, bool groupFile);
  // How long a pack is by its own header; 0 until that has arrived.
  static int64_t LengthOf(const std::string& filePath);
  static bool CheckFileIntegrality(const std::string& filePath);
  // The list of files in a pack; empty when the pack can't be read or a file would leave the target
  // folder.
  static std::vector<FileElement> ListFiles(const std::string& filePath);
  BOOST_DESCRIBE_CLASS(FilePacker, (), (), (), ())
};

}  // namespace client
