/*
 * Passes questions about a load on to its provider, after checking that the provider is still
 * valid. The handle stores no state or result of its own, so every holder sees the provider's
 * present state. Listeners, too, are kept in the provider's list, not in the event object.
 */
#include "client/assets/asset_operation_handle.h"

#include <algorithm>

#include "client/assets/asset_bundle_provider.h"
#include "client/core/logger.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client::Vorn::Res {

AssetOperationHandle::AssetOperationHandle(const Ref<AssetProviderBase>& provider)
    : provider_(provider) {
  LUA_CONSTRUCTOR(AssetOperationHandle, provider);
}

bool AssetOperationHandle::IsValid() const { LUA_GET(IsValid, provider_ && provider_->IsValid()); }

EAssetStates AssetOperationHandle::States() const {
  LUA_GET(States);
  return IsValid() ? provider_->States : EAssetStates::None;
}

float AssetOperationHandle::Progress() const {
  LUA_GET(Progress);
  return IsValid() ? provider_->Progress() : 0;
}

// An invalid handle is never done, so whoever polls this must also check IsValid, or may wait
// forever.
bool AssetOperationHandle::IsDone() const { LUA_GET(IsDone, IsValid() && provider_->IsDone()); }

bool AssetOperationHandle::IsAssetVaild() const {
  LUA_GET(IsAssetVaild);
  return IsDone() && provider_->AssetObject;
}

Ref<engine::Entity> AssetOperationHandle::AssetObject() const {
  LUA_GET(AssetObject);
  return IsValid() ? provider_->AssetObject : none;
}

Ref<engine::SceneObject> AssetOperationHandle::InstantiateObject() const {
  LUA_GET(InstantiateObject);
  auto source = refCast<engine::Template>(AssetObject());
  return source ? engine::copy(source) : none;
}

// Each call makes a new event object, but all of them work on the same provider: a listener added
// through one can be removed through another.
Ref<AssetOperationHandle::CompletedEvent> AssetOperationHandle::Completed() const {
  LUA_GET(Completed);
  return New<CompletedEvent>(provider_);
}

// Only a bundle's provider can list its content; for others both lists are empty.
AssetOperationHandle::BundleAssets AssetOperationHandle::GetAllBundleAssets(
    const ClassRef& kind) const {
  LUA_METHOD(GetAllBundleAssets, kind);
  auto provider = refCast<AssetBundleProvider>(provider_);
  return provider ? provider->GetAllBundleAssets(kind) : BundleAssets();
}

AssetOperationHandle::CompletedEvent::CompletedEvent(const Ref<AssetProviderBase>& provider)
    : provider_(provider) {
  LUA_CONSTRUCTOR(CompletedEvent, provider);
}

// An invalid handle is logged, but the callback is still called or queued as long as there is a
// provider. When the load is done, the callback runs before Add returns, so the caller must be
// ready for it by then.
void AssetOperationHandle::CompletedEvent::Add(const Callback& callback) {
  LUA_METHOD(Add, callback);
  if (!provider_ || !provider_->IsValid()) Logger::LogError("AssetOperationHandle is invalid");
  if (!provider_) return;
  if (provider_->IsDone()) {
    callback(provider_->Handle());
  } else {
    provider_->Callback.push_back(callback);
  }
}

void AssetOperationHandle::CompletedEvent::Remove(const Callback& callback) {
  LUA_METHOD(Remove, callback);
  if (!provider_ || !provider_->IsValid()) Logger::LogError("AssetOperationHandle is invalid");
  if (!provider_) return;
  auto& callbacks = provider_->Callback;
  // The search runs from the back, so of A, B, A the last A goes. A reverse iterator's base lies
  // one behind its element: for index 2 it is 3, and stepping on once gives 2, the element to
  // erase.
  auto found = std::find(callbacks.rbegin(), callbacks.rend(), callback);
  if (found != callbacks.rend()) callbacks.erase(std::next(found).base());
}

bool AssetOperationHandle::CompletedEvent::IsAwaited() const {
  LUA_METHOD(IsAwaited);
  // Empty callbacks in the list don't count as somebody waiting.
  return provider_ && std::ranges::any_of(provider_->Callback, &Callback::operator bool);
}

}  // namespace client::Vorn::Res
