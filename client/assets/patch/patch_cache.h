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

  // Reads the stored record, or makes a new one. A file that can't be read counts as none, with a
  // log line.
  static Ref<PatchCache> LoadCache();
  void SaveCache();
  // Record downloaded files, and save the record only when something is new.
  void CacheDownloadPatchFile(const std::string& fileName, const std::string& hash);
  void CacheDownloadPatchFiles(const std::unordered_map<std::string, std::string>& hashList);
  // Whether the file of that address was downloaded with exactly that MD5.
  bool Contains(const std::string& addressPath, const std::string& md5);
  // Empties the record and deletes the whole sandbox folder. The empty record isn't saved.
  void ClearCache();

  std::string CacheVersion;  // version of the application that made the record
  int32_t ResourceVersion = DEFAULT_VERSION;
  OrderedMap<std::string, std::string> CachedFileHashList;  // MD5 of each file by its address
  std::string dictionaryTempJson;  // the list of hashes as JSON, only while the record is saved
  BOOST_DESCRIBE_CLASS(PatchCache, (Object),
                       (DEFAULT_VERSION, CacheVersion, ResourceVersion, CachedFileHashList,
                        dictionaryTempJson),
                       (), ())

 private:
  bool unsaved_ = false;  // the record has news that no save has brought to disk yet
};

}  // namespace client::Vorn::Res::Patch
