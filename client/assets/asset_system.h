#pragma once
#include <string>
#include <vector>

#include "client/assets/asset_loader_base.h"
#include "client/assets/decrypt_services.h"

namespace client::Vorn::Res {

// Where assets come from: built-in resources, looked up by path, or bundles, which the patch
// manifests list.
BOOST_DEFINE_ENUM_CLASS(EAssetLoadMode, ResourceMode, BundleMode)

// The core through which every asset, scene and Lua chunk is loaded: the load mode, and the table of
// live loaders, one for each path.
class AssetSystem {
 public:
  static void Initialize(const std::string& resRoot, EAssetLoadMode resMode,
                         ResDefine::ResQuality resQuality,
                         const Ref<IDecryptServices>& decryptServices);
  // True when assets can be loaded.
  static bool Initialized();
  // Makes the next `Initialize` delete all downloaded bundles first.
  static void SetClearAbAndDirty();
  static bool CheckAssetExist(const std::string& assetPath);
  // Logs that an asset is missing. Its loader, its owner and whoever checks names may all find out:
  // the first of them tells. What is wrong in a loose file that is there, its reader has told.
  static void TellMissing(const std::string& assetPath, const std::string& text);

  // The loader of a path, with the caller as one more owner: the one in use, one that was released
  // while loading, or a new one.
  static Ref<AssetLoaderBase> CreateLoader(const std::string& resourcePath, bool useResources);
  static Ref<AssetLoaderBase> CreateLoaderInternal(const std::string& ManifestPath,
                                                   bool useResources);
  static Ref<AssetLoaderBase> TryGetLoader(const std::string& manifestPath);

  // Advances all loaders that aren't done; called once a frame.
  static void UpdatePoll();
  // Removes the loaders that nobody uses and whose time has passed; called every 3 seconds.
  static void Release();
  // Removes the loaders of scenes that nobody uses, at once.
  static void ReleaseScene();
  static void ForceReleaseAll();
  // Destroys all loaders before patched bundles are used, but for the few that the update's own
  // screens need.
  static void ForceReleaseForHotUpdate();

  static bool IsAllLoaderDone();
  static std::vector<Ref<AssetLoaderBase>> GetAllLoaders();
  static int GetLoaderCount();
  static int GetLoaderFailedCount();

  // Puts everything back to the state before `Initialize`, for the end of the client's life.
  static void Reset();

  static inline bool bForceDestoryLoader = false;  // a content update destroyed loaders
  static inline std::string LocationRoot;
  static inline EAssetLoadMode LoadMode = EAssetLoadMode::ResourceMode;
  static inline Ref<IDecryptServices> DecryptServices;
  static inline ResDefine::ResQuality ResQuality = ResDefine::Default_HD;
  BOOST_DESCRIBE_CLASS(AssetSystem, (),
                       (bForceDestoryLoader, LocationRoot, LoadMode, ResQuality, DecryptServices),
                       (), ())
};

}  // namespace client::Vorn::Res
