#include "client/assets/asset_operation_handle.h"

#include "client/assets/asset_bundle_provider.h"
#include "client/core/logger.h"

namespace client::Vorn::Res {

AssetOperationHandle::AssetOperationHandle(const Ref<AssetProviderBase>& provider)
    : _provider(provider) {
  LUA_CONSTRUCTOR(AssetOperationHandle, provider);
}

bool AssetOperationHandle::IsValid() const {
  LUA_GET(IsValid);
  return _provider && _provider->IsValid();
}

EAssetStates AssetOperationHandle::States() const {
  LUA_GET(States);
  return IsValid() ? _provider->States : EAssetStates::None;
}

float AssetOperationHandle::Progress() const {
  LUA_GET(Progress);
  return IsValid() ? _provider->Progress() : 0;
}

bool AssetOperationHandle::IsDone() const {
  LUA_GET(IsDone);
  return IsValid() && _provider->IsDone();
}

bool AssetOperationHandle::IsAssetVaild() const {
  LUA_GET(IsAssetVaild);
  return IsDone() && _provider->AssetObject;
}

Ref<engine::Entity> AssetOperationHandle::AssetObject() const {
  LUA_GET(AssetObject);
  return IsValid() ? _provider->AssetObject : none;
}

Ref<engine::SceneObject> AssetOperationHandle::InstantiateObject() const {
  LUA_GET(InstantiateObject);
  auto source = refCast<engine::Template>(AssetObject());
  return source ? engine::copy(source) : none;
}

void AssetOperationHandle::AddCompleted(const Callback& callback) {
  LUA_METHOD(AddCompleted, callback);
  if (!IsValid()) Logger::LogError("AssetOperationHandle is invalid");
  if (!_provider) return;
  if (_provider->IsDone()) {
    callback(Ref<AssetOperationHandle>(this));
  } else {
    _provider->Callbacks.push_back(callback);
  }
}

void AssetOperationHandle::RemoveCompleted(const Callback& callback) {
  LUA_METHOD(RemoveCompleted, callback);
  if (!IsValid()) Logger::LogError("AssetOperationHandle is invalid");
  if (!_provider) return;
  auto& callbacks = _provider->Callbacks;
  auto found = std::find(callbacks.rbegin(), callbacks.rend(), callback);
  if (found != callbacks.rend()) callbacks.erase(std::next(found).base());
}

Ref<engine::Bundle> AssetOperationHandle::LoadedBundle() const {
  LUA_METHOD(LoadedBundle);
  auto provider = refCast<AssetBundleProvider>(_provider);
  return provider ? provider->Bundle() : none;
}

}  // namespace client::Vorn::Res
