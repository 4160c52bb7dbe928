/*
 * Holds the state and the result of one asset's load, for derived classes that do the loading.
 * They pass what they got to Finish, which sets object and state together but calls nobody.
 * InvokeCompletion is the separate step that gives the shared handle to those who wait.
 */
#include "client/assets/asset_provider_base.h"

#include "client/assets/asset_loader_base.h"
#include "client/assets/asset_system.h"
#include "client/core/lua/lua_state.h"
#include "client/core/text/ustring.h"
#include "engine/base/log.h"

namespace client::Vorn::Res {

AssetProviderBase::AssetProviderBase(const Ref<AssetLoaderBase>& owner,
                                     const std::string& assetName)
    : _owner(owner),
      AssetName(assetName),
      rules_(AssetSystem::LoadMode == EAssetLoadMode::ResourceMode ? LuaState::Traceback() : "") {
  LUA_CONSTRUCTOR(AssetProviderBase, owner, assetName);
}

float AssetProviderBase::Progress() const { LUA_GET(Progress, 0); }

bool AssetProviderBase::IsDone() const {
  LUA_GET(IsDone);
  return States == EAssetStates::Success || States == EAssetStates::Fail;
}

bool AssetProviderBase::IsValid() const {
  LUA_GET(IsValid);
  Ref<AssetLoaderBase> owner = _owner;
  return owner && !owner->IsDestroy;
}

Ref<AssetOperationHandle> AssetProviderBase::Handle() {
  LUA_GET(Handle);
  // The provider keeps the handle weakly, because the handle holds the provider strongly and a
  // strong member would close a cycle. The local reference keeps a new handle alive until it is
  // returned.
  Ref<AssetOperationHandle> handle = handle_;
  if (!handle) {
    handle = New<AssetOperationHandle>(Ref<AssetProviderBase>(this));
    handle_ = handle;
  }
  return handle;
}

void AssetProviderBase::InvokeCompletion() {
  LUA_METHOD(InvokeCompletion);
  // Each callback runs guarded, since one that fails must not keep the others waiting for ever. The
  // list is walked by index, since a callback may take another one out of it.
  for (size_t i = 0; i < Callback.size(); ++i) {
    // The slot is emptied before the call, so a nested InvokeCompletion doesn't find this callback
    // again.
    auto callback = std::exchange(Callback[i], none);
    engine::guarded(AssetName, [&] { callback(Handle()); });
  }
  Callback.clear();
}

void AssetProviderBase::Cancel() {
  LUA_METHOD(Cancel);
  Callback.clear();
}

void AssetProviderBase::Release() {
  LUA_METHOD(Release);
  AssetObject = none;
}

void AssetProviderBase::ReleaseSingleAsset() {
  LUA_METHOD(ReleaseSingleAsset);
  AssetObject = none;
  States = EAssetStates::Fail;
}

void AssetProviderBase::Finish(const Ref<engine::Entity>& object) {
  LUA_METHOD(Finish, object);
  AssetObject = object;
  States = object ? EAssetStates::Success : EAssetStates::Fail;
}

void AssetProviderBase::TellMissing(const std::string& text) const {
  LUA_METHOD(TellMissing, text);
  const std::string &path = _owner->diskAssetInfo->ManifestPath,
                    name = UString::ToLowerFast(AssetName);
  // A loader's path may already end with the asset: "ui/icons/a.png" and "A.png" give the path as
  // it is, while "ui/icons" and "A.png" give "ui/icons/a.png".
  AssetSystem::TellMissing(path.ends_with(name) ? path : path + "/" + name,
                           rules_.empty() ? text : text + "\n" + rules_);
}

}  // namespace client::Vorn::Res
