#pragma once
#include <string>
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/object.h"

namespace client::Vorn::Res::Patch {

// The client's record of the downloaded files that are present and verified, kept as one small JSON
// file in the sandbox folder.
class PatchCache : public Object {
 public:
  static constexpr int32_t DEFAULT_VERSION = -1;

  // The stored record, or a new one. A file that can't be read counts as none, with a log line.
  static Ref<PatchCache> LoadCache();
  void SaveCache();
  // These save only when something is new.
  void CacheDownloadPatchFile(const std::string& fileName, const std::string& hash);
  void CacheDownloadPatchFiles(const std::unordered_map<std::string, std::string>& hashList);
  // Whether the file of that address is there with exactly that MD5.
  bool Contains(const std::string& addressPath, const std::string& md5);
  // Empties the record and deletes the whole sandbox folder. It doesn't save.
  void ClearCache();

  std::string CacheVersion;  // of the application that made the record
  int32_t ResourceVersion = DEFAULT_VERSION;
  OrderedMap<std::string, std::string> CachedFileHashList;  // address to MD5
  std::string dictionaryTempJson;  // the map, while the record is being stored
  BOOST_DESCRIBE_CLASS(PatchCache, (Object),
                       (DEFAULT_VERSION, CacheVersion, ResourceVersion, CachedFileHashList,
                        dictionaryTempJson),
                       (), ())

 private:
  bool unsaved_ = false;  // also after a save that failed
};

}  // namespace client::Vorn::Res::Patch
