/*
 * Keeps two manifests in memory and answers from them which bundle holds a resource and whether
 * its file can be read. Init starts a background routine that reads the package's manifest, makes
 * it the local one as well, starts the patch manager and waits until that has stopped installing.
 * OnInitialized then loads what needs the manifests. Lookups first turn a resource path into a
 * bundle path and then compare what both manifests say of it. They share the variant keys, which
 * must be set before the first lookup.
 */
#include "client/assets/asset_bundle_manager.h"

#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_reference.h"
#include "client/assets/asset_system.h"
#include "client/assets/download/web_request_base.h"
#include "client/assets/patch/patch_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/assets/res_manager.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/text/ustring.h"
#include "client/core/threads/task_manager.h"
#include "client/core/ufile.h"
#include "client/shell/sdk/bugly_custom_ins.h"
#include "client/ui/widgets/text_setting_loader.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"

namespace client::Vorn::Res {
namespace {

// A variant wins over the plain element, and the manifest's order decides between variants: if it
// lists "hd" before "sd" and both are preferred, "hd" is returned. Without a manifest the answer
// is none, so a lookup before the manifests are read finds nothing listed.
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

// Whether the bundle of a whole folder has this file. The bundle is opened for that, since whoever
// asks is about to load the file.
bool LiesInFolder(const std::string& path) {
  // The reference keeps the bundle open just for this question. The answer is taken before the
  // release, since the bundle may go afterwards.
  Ref<AssetOperationHandle> handle;
  Ref<AssetReference> folder = ResManager::Instance()->LoadSync(path, handle, false, true);
  auto bundle = refCast<engine::Bundle>(handle->AssetObject());
  bool found = bundle && bundle->has(path);
  folder->Release();
  return found;
}

bool IsListed(AssetBundleManager& bundles, const std::string& path) {
  return bundles.GetLocalPathElementInfo(path) || bundles.GetAPPPathElementInfo(path);
}

// A dot counts as the start of an ending only when no slash follows it: "ui/star.png" becomes
// "ui/star", while "v1.2/star" stays. A path that a manifest lists with its dot is kept whole.
std::string WithoutEnding(AssetBundleManager& bundles, const std::string& path) {
  size_t dot = path.rfind('.');
  bool hasEnding = dot != std::string::npos && path.find('/', dot) == std::string::npos;
  return hasEnding && !IsListed(bundles, path) ? path.substr(0, dot) : path;
}

}  // namespace

// The flag is cleared before the task starts, because OnInitialized tells by it whether the
// routine ran to its end or gave up early.
void AssetBundleManager::Init(const std::set<std::string>& keys) {
  LUA_METHOD(Init, keys);
  variantKeys = keys;
  bInit = false;
  TaskManager::CreateTask(InitializeAsync(), {this, &AssetBundleManager::OnInitialized});
}

engine::Routine AssetBundleManager::InitializeAsync() {
  LUA_ROUTINE(InitializeAsync);
  const std::string file = ResDefine::GetPatchManifestFileName(AssetSystem::ResQuality, false);
  const std::string address =
      AssetPathHelper::ConvertToWWWPath(AssetPathHelper::MakeStreamingLoadPath(file));
  auto request = New<Download::WebGetRequest>(address);
  request->DownLoad();
  auto done = [request] { return request->IsDone(); };
  co_await done;
  if (request->HasError()) {
    request->ReportError();
    request->Dispose();
    Logger::LogError("Fatal error : Failed download file : " + address);
    co_return;
  }
  // A manifest that can't be read ends the routine with bInit still false, so OnInitialized starts
  // nothing that would need it.
  bool readable = engine::guarded(address, [&] {
    appPatchManifest = Patch::PatchManifest::Deserialize(*request->GetData(), false);
  });
  request->Dispose();
  if (!readable) co_return;
  // From here on there is a local manifest, whether or not the patch manager finds a newer one.
  UsePatchManifest(appPatchManifest);
  // On a full disk, say, nothing can be recorded: the client starts all the same.
  engine::guarded("patch cache", [] { Patch::PatchManager::Instance()->Start(); });
  // Waiting here keeps OnInitialized from loading shaders and texts while files are still being
  // installed.
  auto settled = [] { return !Patch::PatchManager::Instance()->Installing(); };
  co_await settled;
  bInit = true;
}

void AssetBundleManager::OnInitialized(bool stopped) {
  LUA_METHOD(OnInitialized, stopped);
  if (stopped || !bInit) return;
  BuglyCustomIns::instance()->SetBuglyAppVersion(GetAppResourceVersion());
  Ref<ResManager> resources = ResManager::Instance();
  resources->WarmUpResourceShader("__res_svc");
  resources->loadAllShader();
  TextSettingLoader::LoadAsset();
  resources->LoadPipelineAsset(ResDefine::PipelineAssetPath);
}

// The content is parsed before anything is replaced, so if parsing throws, the former manifest
// stays in use and the exception reaches the caller.
void AssetBundleManager::UpdateLocaPatchManifest(const Bytes& content) {
  LUA_METHOD(UpdateLocaPatchManifest, content);
  UsePatchManifest(Patch::PatchManifest::Deserialize(content, true));
  BuglyCustomIns::instance()->SetBuglyAppVersion(GetAppResourceVersion());
}

// The package's manifest is put in place first. Should reading or parsing the stored one fail, the
// inner UsePatchManifest isn't reached and the package's manifest remains.
void AssetBundleManager::UseStoredPatchManifest() {
  LUA_METHOD(UseStoredPatchManifest);
  UsePatchManifest(appPatchManifest);
  if (Patch::PatchHelper::CheckSandboxPatchManifestFileExist()) {
    engine::guarded("stored patch manifest", [&] {
      auto content =
          UFile::ReadFile(Patch::PatchHelper::GetSandboxPatchManifestPath(), FileShare::Read);
      UsePatchManifest(Patch::PatchManifest::Deserialize(content.value(), false));
    });
  }
}

// Keeps ResourceVersion in step with the local manifest, so the manifest should be replaced
// through this method. It must not be null, as its version is read at once.
void AssetBundleManager::UsePatchManifest(const Ref<Patch::PatchManifest>& manifest) {
  LUA_METHOD(UsePatchManifest, manifest);
  localPatchManifest = manifest;
  ResourceVersion = manifest->ResourceVersion;
}

// Needs the package's manifest, so it may be called only after InitializeAsync has read that.
int AssetBundleManager::GetAppResourceVersion() {
  LUA_METHOD(GetAppResourceVersion);
  return appPatchManifest->ResourceVersion;
}

// With only "ui" listed, "UI/Icons/Star.png" becomes "ui/icons/star"; the loop then tries that,
// "ui/icons" and "ui" (ends 13, 8 and 2) and returns "ui". When nothing is listed, the path
// without its ending comes back, so a result is no proof that such a bundle exists. The test for
// end > 0 keeps end - 1 from wrapping around after a leading slash.
std::string AssetBundleManager::GetManifestPath(const std::string& resourcePath) {
  LUA_METHOD(GetManifestPath, resourcePath);
  const std::string path = AssetPathHelper::ConvertResourcePathToManifestPath(resourcePath);
  const std::string file = WithoutEnding(*this, AssetPathHelper::GetRegularPath(path));
  // The file may lie in the bundle of a whole folder, so its folders are tried from the inside out.
  for (size_t end = file.size(); end != std::string::npos && end > 0;
       end = file.rfind('/', end - 1)) {
    const std::string bundle = file.substr(0, end);
    if (IsListed(*this, bundle)) return bundle;
  }
  return file;
}

bool AssetBundleManager::CheckPatchInLocalPath(const std::string& manifestPath) {
  LUA_METHOD(CheckPatchInLocalPath, manifestPath);
  Ref<Patch::PatchElement> local = GetLocalPathElementInfo(manifestPath);
  if (!local) return false;
  Ref<Patch::PatchElement> app = GetAPPPathElementInfo(manifestPath);
  // An equal checksum means that the package already holds this very content, unless the element
  // is marked as DLC, which the package lists without containing it. While the local manifest is
  // the package's own, the checksums always agree and the DLC mark alone decides.
  bool shipped = app && app->md5 == local->md5 && !app->isDlc;
  if (shipped) return false;
  if (Patch::PatchManager::Instance()->CacheContainFile(local->addr, local->md5)) return true;
  Logger::LogError("没有找到资源 " + manifestPath + " (it wasn't downloaded yet)");
  return false;
}

// The manifests and the cache are asked first, since opening a bundle costs more. When the path is
// itself a bundle, that settles it; a file such as "ui/icons/star" in the bundle "ui/icons" must
// also be found inside.
bool AssetBundleManager::CheckAssetExist(const std::string& manifestPath) {
  LUA_METHOD(CheckAssetExist, manifestPath);
  const std::string path = WithoutEnding(*this, manifestPath);
  const std::string bundle = GetManifestPath(path);
  Ref<Patch::PatchElement> app = GetAPPPathElementInfo(bundle);
  Ref<Patch::PatchElement> local = GetLocalPathElementInfo(bundle);
  bool isThere =
      (app && !app->isDlc) ||
      (local && Patch::PatchManager::Instance()->CacheContainFile(local->addr, local->md5));
  return isThere && (bundle == path || LiesInFolder(path));
}

bool AssetBundleManager::IsToDownload(const std::string& resourcePath) {
  LUA_METHOD(IsToDownload, resourcePath);
  // CheckAssetExist compares this path with the lower-case one from GetManifestPath, so it has to
  // be lower-case too, or a bundle would be taken for a file inside a folder's bundle.
  const std::string path = UString::ToLowerFast(resourcePath);
  return IsListed(*this, GetManifestPath(path)) && !CheckAssetExist(path);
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

// Also false for a bundle that the local manifest doesn't list. The result of the guarded call is
// not looked at, so a damaged file is reported as such even when the cache can't record that it
// was forgotten.
bool AssetBundleManager::ForgetDamagedFile(const std::string& manifestPath) {
  LUA_METHOD(ForgetDamagedFile, manifestPath);
  Ref<Patch::PatchManager> patches = Patch::PatchManager::Instance();
  Ref<Patch::PatchElement> element = GetLocalPathElementInfo(manifestPath);
  if (!element || patches->CheckContentIntegrity(element)) return false;
  engine::guarded("patch cache", [&] { patches->ForgetDownloadPatchFiles({element}); });
  return true;
}

}  // namespace client::Vorn::Res

template class client::ManagerBase<client::Vorn::Res::AssetBundleManager>;
