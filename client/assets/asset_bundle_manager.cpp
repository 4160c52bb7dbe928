#include "client/assets/asset_bundle_manager.h"

#include "client/assets/patch_manager.h"
#include "client/core/logger.h"
#include "client/shell/sdk/bugly_custom_ins.h"

namespace client::Vorn::Res {
namespace {

Ref<Patch::PatchElement> Find(const Ref<Patch::PatchManifest>& manifest,
                              const std::string& manifestPath,
                              const std::set<std::string>& preferredVariants) {
  if (!manifest) return none;
  if (auto variants = manifest->variantElements.find(manifestPath);
      variants != manifest->variantElements.end()) {
    for (const auto& element : variants->second) {
      if (preferredVariants.contains(element->vn)) return element;
    }
  }
  auto found = manifest->Elements.find(manifestPath);
  return found == manifest->Elements.end() ? none : found->second;
}

}  // namespace

void AssetBundleManager::UpdateLocaPatchManifest(const Bytes& content) {
  LUA_METHOD(UpdateLocaPatchManifest, content);
  localPatchManifest = Patch::PatchManifest::Deserialize(content, true);
  ResourceVersion = localPatchManifest->ResourceVersion;
  BuglyCustomIns::SetBuglyAppVersion(GetAppResourceVersion());
}

int AssetBundleManager::GetAppResourceVersion() {
  LUA_METHOD(GetAppResourceVersion);
  return appPatchManifest->ResourceVersion;
}

bool AssetBundleManager::CheckPatchInLocalPath(const std::string& manifestPath) {
  LUA_METHOD(CheckPatchInLocalPath, manifestPath);
  Ref<Patch::PatchElement> local = GetLocalPathElementInfo(manifestPath);
  if (!local) return false;
  Ref<Patch::PatchElement> app = GetAPPPathElementInfo(manifestPath);
  bool shipped = app && app->md5 == local->md5 && !app->isDlc;
  if (shipped) return false;
  if (Patch::PatchManager::Instance()->CacheContainFile(local->addr, local->md5)) return true;
  Logger::LogError("没有找到资源 " + manifestPath);
  return false;
}

bool AssetBundleManager::CheckAssetExist(const std::string& manifestPath) {
  LUA_METHOD(CheckAssetExist, manifestPath);
  Ref<Patch::PatchElement> app = GetAPPPathElementInfo(manifestPath);
  if (app && !app->isDlc) return true;
  Ref<Patch::PatchElement> local = GetLocalPathElementInfo(manifestPath);
  return local && Patch::PatchManager::Instance()->CacheContainFile(local->addr, local->md5);
}

Ref<Patch::PatchElement> AssetBundleManager::GetLocalPathElementInfo(
    const std::string& manifestPath) {
  LUA_METHOD(GetLocalPathElementInfo, manifestPath);
  return Find(localPatchManifest, manifestPath, variantKeys);
}

Ref<Patch::PatchElement> AssetBundleManager::GetAPPPathElementInfo(
    const std::string& manifestPath) {
  LUA_METHOD(GetAPPPathElementInfo, manifestPath);
  return Find(appPatchManifest, manifestPath, variantKeys);
}

}  // namespace client::Vorn::Res

template class client::ManagerBase<client::Vorn::Res::AssetBundleManager>;
