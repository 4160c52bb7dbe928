#pragma once
#include <set>
#include <string>

#include "client/assets/patch/patch_manifest.h"
#include "client/core/manager_base.h"
#include "engine/frame/routine.h"

namespace client::Vorn::Res {

// Knows from the two patch manifests where each bundle lies: in the application package, or in the
// download folder when a patch brought a newer one.
class AssetBundleManager : public ManagerBase<AssetBundleManager> {
 public:
  // Reads the manifests in the background, then starts what needs them.
  void Init(const std::set<std::string>& keys);
  engine::Routine InitializeAsync();
  void OnInitialized(bool stopped);

  // Makes plain manifest JSON the local manifest, after a new one was downloaded.
  void UpdateLocaPatchManifest(const Bytes& content);
  // Makes the stored manifest the local one, or the application's when there is none that can be read.
  void UseStoredPatchManifest();
  void UsePatchManifest(const Ref<Patch::PatchManifest>& manifest);
  int GetAppResourceVersion();

  // The path of the bundle. Manifests know it without the ending of a file, which loose files may be asked for
  // with.
  std::string GetManifestPath(const std::string& resourcePath);
  // True when the bundle must be read from the download folder.
  bool CheckPatchInLocalPath(const std::string& manifestPath);
  // True when the bundle can be loaded at all.
  bool CheckAssetExist(const std::string& manifestPath);
  // It is downloadable content that the player doesn't have yet.
  bool IsToDownload(const std::string& resourcePath);
  // The manifests' entries for a path, or none.
  Ref<Patch::PatchElement> GetLocalPathElementInfo(const std::string& manifestPath);
  Ref<Patch::PatchElement> GetAPPPathElementInfo(const std::string& manifestPath);
  // A downloaded bundle can't be opened: when its file is lost or damaged, the package's copy serves
  // until the next check fetches it again. False when the file is as it should be.
  bool ForgetDamagedFile(const std::string& manifestPath);

  int32_t ResourceVersion = 0;
  Ref<Patch::PatchManifest> appPatchManifest;    // shipped inside the application package
  Ref<Patch::PatchManifest> localPatchManifest;  // of the download folder, else the same
  std::set<std::string> variantKeys;             // preferred where a path has several bundles
  bool bInit = false;                            // the manifests have been read
  BOOST_DESCRIBE_CLASS(AssetBundleManager, (ManagerBase<AssetBundleManager>),
                       (ResourceVersion, appPatchManifest, localPatchManifest, bInit), (), ())
};

}  // namespace client::Vorn::Res
