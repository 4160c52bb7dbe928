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

  // Takes the next step of an asynchronous load. Once it is done, the loader tells those who wait.
  virtual void Update() = 0;
  // Loads the asset within the call, without telling those who wait for it.
  virtual Ref<AssetOperationHandle> LoadAssetSync(bool OnlyLoadAb) = 0;

  virtual float Progress() const;
  bool IsDone() const;
  bool IsValid() const;
  Ref<AssetOperationHandle> Handle();

  virtual void InvokeCompletion();
  virtual void Cancel();
  // Drops the loaded asset, but the load still counts as done.
  virtual void Release();
  // Drops the loaded asset for everybody who uses it; the load counts as failed from then on.
  virtual void ReleaseSingleAsset();

  const Weak<AssetLoaderBase> _owner;  // the loader that owns this provider
  const std::string AssetName;
  Ref<engine::Entity> AssetObject;
  EAssetStates States = EAssetStates::None;
  std::vector<AssetOperationHandle::Callback> Callback;  // called when the load is done, in order
  BOOST_DESCRIBE_CLASS(AssetProviderBase, (Object), (AssetName, AssetObject, States, Callback), (),
                       ())

 protected:
  void Finish(const Ref<engine::Entity>& object);
  // Logs that the asset is missing, and which rules have asked for it.
  void TellMissing(const std::string& text) const;

 private:
  const std::string rules_;  // the Lua calls that asked for the asset; only in resource mode
  // The load's handle, kept alive by its users; it keeps this provider alive.
  Weak<AssetOperationHandle> handle_;
};

}  // namespace client::Vorn::Res
