#pragma once
#include <string>
#include <vector>

#include "client/assets/asset_operation_handle.h"

namespace client::Vorn::Res {

class AssetLoaderBase;

// Loads one named asset for its loader and keeps the loaded object.
class AssetProviderBase : public Object {
 public:
  AssetProviderBase(const Ref<AssetLoaderBase>& owner, const std::string& assetName);

  // One step of an asynchronous load. Once it is done, its loader tells those who wait.
  virtual void Update() = 0;
  // The whole load at once; no completion callback runs.
  virtual Ref<AssetOperationHandle> LoadAssetSync(bool OnlyLoadAb) = 0;

  virtual float Progress() const;
  bool IsDone() const;
  bool IsValid() const;
  Ref<AssetOperationHandle> Handle();

  void InvokeCompletion();
  virtual void Cancel();
  // Drops the object; the state stays.
  virtual void Release();
  // Drops the object for everybody: the provider has failed from then on.
  virtual void ReleaseSingleAsset();

  const Weak<AssetLoaderBase> _owner;  // which owns this provider
  const std::string AssetName;
  Ref<engine::Entity> AssetObject;
  EAssetStates States = EAssetStates::None;
  std::vector<AssetOperationHandle::Callback> Callback;  // in the order they were added
  BOOST_DESCRIBE_CLASS(AssetProviderBase, (Object), (AssetName, AssetObject, States, Callback), (),
                       ())

 protected:
  void Finish(const Ref<engine::Entity>& object);
  // Logs it, and which rules have asked for the asset.
  void TellMissing(const std::string& text) const;

 private:
  const std::string rules_;            // the road of their calls, in resource mode
  Weak<AssetOperationHandle> handle_;  // whoever loads keeps it; it keeps this provider
};

}  // namespace client::Vorn::Res
