/*
 * Empties the record of downloads and answers whether it names a file with a given MD5; both cope
 * with a record that isn't loaded yet.
 */
#include "client/assets/patch_manager.h"

#include "client/assets/asset_bundle_manager.h"
#include "engine/device.h"

namespace client::Vorn::Res::Patch {

void PatchManager::ClearCache() {
  LUA_METHOD(ClearCache);
  if (!_cache) return;
  _cache->ClearCache();
  _cache->CacheVersion = engine::device().version;
  _cache->ResourceVersion = AssetBundleManager::Instance()->GetAppResourceVersion();
  // PatchCache::ClearCache has deleted the record's file, so a new one is written here at once.
  _cache->SaveCache();
}

bool PatchManager::CacheContainFile(const std::string& addressPath, const std::string& md5) {
  LUA_METHOD(CacheContainFile, addressPath, md5);
  return _cache && _cache->Contains(addressPath, md5);
}

}  // namespace client::Vorn::Res::Patch

template class client::ManagerBase<client::Vorn::Res::Patch::PatchManager>;
