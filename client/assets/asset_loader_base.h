#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "client/assets/asset_operation_handle.h"
#include "client/assets/disk_asset_info.h"

namespace client::Vorn::Res {

class AssetProviderBase;

BOOST_DEFINE_ENUM_CLASS(ELoaderStates, None, CheckDepends, LoadFile, CheckFile, Success, Fail)

// Stands for one manifest path: opens what lies there and hands out one provider for each asset
// name. Owners share the loader through a count; AssetSystem advances it and destroys it when
// nobody owns it any more.
class AssetLoaderBase : public Object {
 public:
  explicit AssetLoaderBase(const std::string& manifestPath);
  void Made() override;

  // Add an owner of this loader, and take one away.
  virtual void Reference();
  virtual void Release();

  Ref<AssetOperationHandle> LoadAssetAsync(const std::string& assetName);
  Ref<AssetOperationHandle> LoadAssetSceneAsync(const std::string& sceneName, bool bAdditive,
                                                bool bActive);
  Ref<AssetOperationHandle> LoadAssetSync(const std::string& assetName, bool OnlyLoadAb);
  Ref<AssetProviderBase> TryGetProvider(const std::string& assetName);

  // Takes the next step of the load; called each frame until the loader is done.
  virtual void Update() = 0;
  bool HasEnded();  // the loader's file is open, or can't be opened
  bool IsDone();    // the load has ended, and nobody waits for an asset
  // True when the loader's file was missing and has been downloaded since: whoever wants it now
  // needs another loader.
  bool HasArrived();
  // Opens the file before it returns, despite the name.
  virtual void LoadAssetFromDiskAsync() = 0;
  // Finds the loaders of the bundles that this one depends on, and does so again when a released
  // loader is wanted once more.
  virtual void CreateDepends(const std::string& manifestPath);
  virtual Ref<DiskAssetInfo> GetAssetBundleInfo(const std::string& manifestPath) = 0;

  int aliveCount() const;  // number of asynchronous loads under way
  void UpdateAllProvider();
  // Whether all assets are loaded and everybody who waited for one was told.
  bool CheckAllProviderIsDone();
  int GetFailedProviderCount();
  // Drops the callbacks of unfinished loads.
  void CancelProviders();
  // Lets go of all finished assets, while the loader itself stays.
  void ClearStableProvider();
  virtual void Destroy(bool force, bool ingoreRefCount);

  Ref<DiskAssetInfo> diskAssetInfo;
  int32_t RefCount = 1;
  ELoaderStates States = ELoaderStates::None;
  bool NeedReload = false;  // wanted again after its release: the bundle must be reopened
  float UnloadTime = 0;     // real time from which an unused loader may go; 0 = not scheduled
  bool IsSceneLoader = false;
  bool IsDestroy = false;  // the loader's handles are invalid from then on
  BOOST_DESCRIBE_CLASS(AssetLoaderBase, (Object),
                       (diskAssetInfo, RefCount, States, NeedReload, UnloadTime, IsSceneLoader,
                        IsDestroy),
                       (), ())

 protected:
  virtual Ref<AssetProviderBase> MakeProvider(const std::string& assetName) = 0;

 private:
  const std::string manifestPath_;  // kept for `Made`, which looks the file up
  std::unordered_map<std::string, Ref<AssetProviderBase>> allDict_, scenes_;
  std::vector<Ref<AssetProviderBase>> alives_;   // assets that load asynchronously, not yet done
  std::vector<Ref<AssetProviderBase>> stables_;  // loaded assets, and all that were loaded at once
};

}  // namespace client::Vorn::Res
