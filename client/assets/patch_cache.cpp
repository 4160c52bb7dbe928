/*
 * Keeps the record of downloaded files: it is saved as JSON for the present quality level, asked
 * about single files, and emptied together with the sandbox.
 */
#include "client/assets/patch_cache.h"

#include "client/assets/patch_helper.h"
#include "client/core/json_helper.h"
#include "client/core/ufile.h"

namespace client::Vorn::Res::Patch {

void PatchCache::SaveCache() {
  LUA_METHOD(SaveCache);
  // The map travels as a JSON string in a field of its own, which is filled just for the writing
  // and emptied again.
  dictionaryTempJson = Utility::JsonHelper::DictionaryToJson(CachedFileHashList);
  std::string text = Utility::JsonHelper::ObjectToJson(*this);
  dictionaryTempJson.clear();
  UFile::CreateFile(PatchHelper::GetSandboxCacheFilePath(), text);
}

bool PatchCache::Contains(const std::string& addressPath, const std::string& md5) {
  LUA_METHOD(Contains, addressPath, md5);
  const std::string* known = CachedFileHashList.find(addressPath);
  return known && *known == md5;
}

void PatchCache::ClearCache() {
  LUA_METHOD(ClearCache);
  ResourceVersion = DEFAULT_VERSION;
  CacheVersion.clear();
  CachedFileHashList.clear();
  PatchHelper::ClearSandbox();
}

}  // namespace client::Vorn::Res::Patch
