#pragma once
#include "client/assets/patch_cache.h"
#include "client/core/manager_base.h"

namespace client::Vorn::Res::Patch {

// Keeps the books of downloaded files.
class PatchManager : public ManagerBase<PatchManager> {
 public:
  // Forgets and deletes all downloads; the record then tells the application's own version.
  void ClearCache();
  // Whether a downloaded file may be read. False while there is no cache.
  bool CacheContainFile(const std::string& addressPath, const std::string& md5);

  Ref<PatchCache> _cache;
  BOOST_DESCRIBE_CLASS(PatchManager, (ManagerBase<PatchManager>), (_cache), (), ())
};

}  // namespace client::Vorn::Res::Patch
