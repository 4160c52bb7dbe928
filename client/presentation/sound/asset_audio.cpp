#include "client/presentation/sound/asset_audio.h"

#include "client/assets/asset_reference.h"
#include "engine/base/log.h"

namespace client {

using Vorn::Res::AssetOperationHandle;
using Vorn::Res::AssetReference;

AssetAudio::AssetAudio(const std::string& assetPath, EAudioLayer layer)
    : assetPath_(assetPath), layer_(layer) {
  LUA_CONSTRUCTOR(AssetAudio, assetPath, layer);
}

bool AssetAudio::Load(const Callback& callback) {
  LUA_METHOD(Load, callback);
  if (clip_ && !callback) return false;
  ++refCount_;
  if (clip_) {
    callback(clip_);
    return true;
  }
  if (callback) userCallback_.push_back(callback);
  // Its loader may have been ended while it loaded.
  if (!assetRef_ || !assetRef_->IsAcitive()) StartLoad();
  return true;
}

void AssetAudio::StartLoad() {
  LUA_METHOD(StartLoad);
  UnLoad();
  auto reference =
      New<AssetReference>(assetPath_, AssetReference::Callback(this, &AssetAudio::OnLoaded));
  assetRef_ = reference;
  reference->LoadAssetAsync();  // may call back at once
}

void AssetAudio::OnLoaded(Ref<AssetOperationHandle> handle) {
  LUA_METHOD(OnLoaded, handle);
  clip_ = refCast<engine::AudioClip>(handle->AssetObject());
  if (!clip_) UnLoad();
  Ref<engine::AudioClip> clip = clip_;
  for (const Callback& callback : std::exchange(userCallback_, {})) {
    engine::guarded(assetPath_, [&] { callback(clip); });
  }
}

void AssetAudio::Reference() {
  LUA_METHOD(Reference);
  ++refCount_;
}

int AssetAudio::Release() {
  LUA_METHOD(Release);
  return --refCount_;
}

void AssetAudio::UnLoad() {
  LUA_METHOD(UnLoad);
  if (Ref<AssetReference> reference = std::exchange(assetRef_, none)) reference->Release();
}

int AssetAudio::RefCount() const {
  LUA_GET(RefCount);
  return refCount_;
}

EAudioLayer AssetAudio::AudioLayer() const {
  LUA_GET(AudioLayer);
  return layer_;
}

std::string AssetAudio::AssetPath() const {
  LUA_GET(AssetPath);
  return assetPath_;
}

}  // namespace client
