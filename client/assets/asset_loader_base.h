#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "client/assets/asset_operation_handle.h"
#include "client/assets/disk_asset_info.h"

namespace client::Vorn::Res {

class AssetProviderBase;

BOOST_DEFINE_ENUM_CLASS(ELoaderStates, None, CheckDepends, LoadFile, CheckFile, Success, Fail)

// Stands for one manifest path: opens what lies there and hands out one provider for each asset name.
// Owners share it through a count; AssetSystem advances it and destroys it when nobody is left.
class AssetLoaderBase : public Object {
 public:
  explicit AssetLoaderBase(const std::string& manifestPath);
  void Made() override;

  // One more and one less owner.
  virtual void Reference();
  virtual void Release();

  Ref<AssetOperationHandle> LoadAssetAsync(const std::string& assetName);
  Ref<AssetOperationHandle> LoadAssetSceneAsync(const std::string& sceneName, bool bAdditive,
                                                bool bActive);
  Ref<AssetOperationHandle> LoadAssetSync(const std::string& assetName, bool OnlyLoadAb);
  Ref<AssetProviderBase> TryGetProvider(const std::string& assetName);

  // One step, while the loader isn't done.
  virtual void Update() = 0;
  bool HasEnded();  // its file is open, or can't be
  bool IsDone();    // and nobody waits for an asset of it
  // Its file was missing, and has been downloaded since: whoever wants it now needs another loader.
  bool HasArrived();
  // Opens the file at once.
  virtual void LoadAssetFromDiskAsync() = 0;
  // Looks the dependencies up, again after the loader was parked.
  virtual void CreateDepends(const std::string& manifestPath);
  virtual Ref<DiskAssetInfo> GetAssetBundleInfo(const std::string& manifestPath) = 0;

  int aliveCount() const;  // asynchronous loads under way
  void UpdateAllProvider();
  bool CheckAllProviderIsDone();  // and everybody knows
  int GetFailedProviderCount();
  // Drops the callbacks of unfinished loads.
  void CancelProviders();
  // Lets go of all finished assets; the loader stays.
  void ClearStableProvider();
  virtual void Destroy(bool force, bool ingoreRefCount);

  Ref<DiskAssetInfo> diskAssetInfo;
  int32_t RefCount = 1;
  ELoaderStates States = ELoaderStates::None;
  bool NeedReload = false;  // taken back from the park: the bundle is opened again
  float UnloadTime = 0;     // real time from which an unused loader may go; 0 = not scheduled
  bool IsSceneLoader = false;
  bool IsDestroy = false;  // handles of this loader are invalid from then on
  BOOST_DESCRIBE_CLASS(AssetLoaderBase, (Object),
                       (diskAssetInfo, RefCount, States, NeedReload, UnloadTime, IsSceneLoader,
                        IsDestroy),
                       (), ())

 protected:
  virtual Ref<AssetProviderBase> MakeProvider(const std::string& assetName) = 0;

 private:
  const std::string manifestPath_;  // for Made
  std::unordered_map<std::string, Ref<AssetProviderBase>> allDict_, scenes_;
  std::vector<Ref<AssetProviderBase>> alives_;   // asynchronous, not yet done
  std::vector<Ref<AssetProviderBase>> stables_;  // done, and every synchronous one
};

}  // namespace client::Vorn::Res
