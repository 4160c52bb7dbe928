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
  // Reads the patch manifests in the background, then starts what needs them: shaders, texts, the
  // render pipeline.
  void Init(const std::set<std::string>& keys);
  engine::Routine InitializeAsync();
  void OnInitialized(bool stopped);

  // Makes plain manifest JSON the local manifest, after a new one was downloaded.
  void UpdateLocaPatchManifest(const Bytes& content);
  // Makes the stored manifest the local one, or the package's when none is stored that can be read.
  void UseStoredPatchManifest();
  void UsePatchManifest(const Ref<Patch::PatchManifest>& manifest);
  int GetAppResourceVersion();

  // The path of the bundle that holds a resource. Manifests know bundles without a file's ending,
  // which whoever asks for a loose file may add.
  std::string GetManifestPath(const std::string& resourcePath);
  // True when the bundle must be read from the download folder.
  bool CheckPatchInLocalPath(const std::string& manifestPath);
  // True when the bundle can be loaded at all.
  bool CheckAssetExist(const std::string& manifestPath);
  // True for downloadable content that the player doesn't have yet.
  bool IsToDownload(const std::string& resourcePath);
  // What the two manifests, the local one and the package's, say of a bundle, or none.
  Ref<Patch::PatchElement> GetLocalPathElementInfo(const std::string& manifestPath);
  Ref<Patch::PatchElement> GetAPPPathElementInfo(const std::string& manifestPath);
  // Called when a downloaded bundle can't be opened. When its file is lost or damaged, the
  // package's copy serves until the next check fetches the file again. False when the file is as it
  // should be.
  bool ForgetDamagedFile(const std::string& manifestPath);

  int32_t ResourceVersion = 0;
  Ref<Patch::PatchManifest> appPatchManifest;  // the manifest inside the application package
  // The manifest of the download folder, or the package's when nothing newer was downloaded.
  Ref<Patch::PatchManifest> localPatchManifest;
  std::set<std::string> variantKeys;  // bundle variants to prefer where a path has several
  bool bInit = false;                 // both manifests have been read
  BOOST_DESCRIBE_CLASS(AssetBundleManager, (ManagerBase<AssetBundleManager>),
                       (ResourceVersion, appPatchManifest, localPatchManifest, bInit), (), ())
};

}  // namespace client::Vorn::Res
