#pragma once
#include <string>
#include <vector>

#include "client/assets/asset_loader_base.h"
#include "client/assets/decrypt_services.h"

namespace client::Vorn::Res {

// Built-in resources, looked up by path, or bundles, which the patch manifests list.
BOOST_DEFINE_ENUM_CLASS(EAssetLoadMode, ResourceMode, BundleMode)

// The core through which every asset, scene and Lua chunk is loaded: the load mode, and the table of
// live loaders, one for each path.
class AssetSystem {
 public:
  static void Initialize(const std::string& resRoot, EAssetLoadMode resMode,
                         ResDefine::ResQuality resQuality,
                         const Ref<IDecryptServices>& decryptServices);
  // Assets can be loaded.
  static bool Initialized();
  // The next Initialize first clears the downloaded bundles.
  static void SetClearAbAndDirty();
  static bool CheckAssetExist(const std::string& assetPath);

  // The loader of a path with one more count: a live one, one taken back from the park, or a new one.
  static Ref<AssetLoaderBase> CreateLoader(const std::string& resourcePath, bool useResources);
  static Ref<AssetLoaderBase> CreateLoaderInternal(const std::string& ManifestPath,
                                                   bool useResources);
  static Ref<AssetLoaderBase> TryGetLoader(const std::string& manifestPath);

  // Advances all loaders that aren't done; once a frame.
  static void UpdatePoll();
  // Removes the loaders that nobody uses and whose time has passed; every 3 seconds.
  static void Release();
  // Removes unused scene loaders at once.
  static void ReleaseScene();
  static void ForceReleaseAll();
  // Before patched bundles are used: all but the few that the update's own screens show.
  static void ForceReleaseForHotUpdate();

  static bool IsAllLoaderDone();
  static std::vector<Ref<AssetLoaderBase>> GetAllLoaders();
  static int GetLoaderCount();
  static int GetLoaderFailedCount();

  // Back to the state before Initialize, for the end of the client's life.
  static void Reset();

  static inline bool bForceDestoryLoader = false;  // loaders were destroyed for a hot update
  static inline std::string LocationRoot;
  static inline EAssetLoadMode LoadMode = EAssetLoadMode::ResourceMode;
  static inline Ref<IDecryptServices> DecryptServices;
  static inline ResDefine::ResQuality ResQuality = ResDefine::Default_HD;
  BOOST_DESCRIBE_CLASS(AssetSystem, (),
                       (bForceDestoryLoader, LocationRoot, LoadMode, ResQuality, DecryptServices),
                       (), ())
};

}  // namespace client::Vorn::Res
