/*
 * Loads, updates and saves the record of downloaded files, which lives in memory as an ordered map
 * and on disk as one JSON file. Because the map is stored as a JSON string inside the JSON of the
 * object, loading and saving both pass through dictionaryTempJson. New hashes go into the map
 * first and then reach the disk through SaveCache, with unsaved_ telling whether that is still
 * due.
 */
#include "client/assets/patch/patch_cache.h"

#include "client/assets/patch/patch_helper.h"
#include "client/core/logger.h"
#include "client/core/text/json_helper.h"
#include "client/core/ufile.h"

namespace client::Vorn::Res::Patch {

Ref<PatchCache> PatchCache::LoadCache() {
  LUA_STATIC(PatchCache, LoadCache);
  try {
    std::string text = UFile::ReadFileStr(PatchHelper::GetSandboxCacheFilePath());
    if (auto cache = Utility::JsonHelper::ObjectFromJson<PatchCache>(text)) {
      cache->CachedFileHashList =
          Utility::JsonHelper::DictionaryFromJson(cache->dictionaryTempJson);
      cache->dictionaryTempJson.clear();
      return cache;
    }
  } catch (const std::exception& failure) {
    Logger::LogError(engine::describe(failure));
  }
  return New<PatchCache>();
}

void PatchCache::CacheDownloadPatchFile(const std::string& fileName, const std::string& hash) {
  LUA_METHOD(CacheDownloadPatchFile, fileName, hash);
  CacheDownloadPatchFiles({{fileName, hash}});
}

void PatchCache::CacheDownloadPatchFiles(
    const std::unordered_map<std::string, std::string>& hashList) {
  LUA_METHOD(CacheDownloadPatchFiles, hashList);
  for (const auto& [fileName, hash] : hashList) {
    std::string& known = CachedFileHashList[fileName];
    // Must compare before the assignment, as `known` refers to the stored entry itself. The |=
    // keeps news from earlier entries, or from a save that threw.
    unsaved_ |= known != hash;
    known = hash;
  }
  if (unsaved_) SaveCache();
}

void PatchCache::SaveCache() {
  LUA_METHOD(SaveCache);
  dictionaryTempJson = Utility::JsonHelper::DictionaryToJson(CachedFileHashList);
  std::string text = Utility::JsonHelper::ObjectToJson(*this);
  dictionaryTempJson.clear();
  UFile::CreateFile(PatchHelper::GetSandboxCacheFilePath(), text);
  // Reached only when writing didn't throw; otherwise the next call that records files tries the
  // save again.
  unsaved_ = false;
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
