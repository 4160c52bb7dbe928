/*
 * Shares one loaded clip among many users and counts them. Load queues callbacks until OnLoaded
 * hands them the clip or none; OnLoaded puts those who await a download back into the queue for a
 * second call. Counting is separate from loading: Release only lowers the count, and whoever
 * brings it to zero calls UnLoad himself.
 */
#include "client/presentation/sound/asset_audio.h"

#include "client/assets/awaited_assets.h"
#include "engine/base/log.h"

namespace client {

AssetAudio::AssetAudio(const std::string& assetPath, EAudioLayer layer)
    : assetPath_(assetPath), layer_(layer) {
  LUA_CONSTRUCTOR(AssetAudio, assetPath, layer);
}

bool AssetAudio::Load(const Callback& callback, bool awaits) {
  LUA_METHOD(Load, callback, awaits);
  if (clip_ && !callback) return false;
  // Counted before the outcome is known, so a user whose clip fails still has to give it back.
  ++refCount_;
  if (clip_) {
    callback(clip_);
    return true;
  }
  if (callback && !awaits && IsAwaited()) {
    callback(none);
    return true;
  }
  if (callback) userCallback_.push_back(callback);
  if (awaits) awaiting_.push_back(callback);
  // Loads anew if the clip's loader was ended while it loaded.
  if (!asset_.IsActive()) asset_.LoadUnpaced(assetPath_, this, &AssetAudio::OnLoaded);
  return true;
}

bool AssetAudio::OnLoaded(const Ref<engine::AudioClip>& clip) {
  LUA_METHOD(OnLoaded, clip);
  clip_ = clip;
  // The queue is emptied before anyone is called, so a callback that calls Load again can queue
  // itself without disturbing the loop below.
  std::vector<Callback> told = std::exchange(userCallback_, {});
  if (IsAwaited()) {
    userCallback_ = awaiting_;
  } else {
    awaiting_.clear();
    if (!clip) UnLoad();  // a clip that failed is dropped, so the next request loads it anew
  }
  for (const Callback& callback : told) {
    engine::guarded(assetPath_, [&] { callback(clip); });
  }
  return static_cast<bool>(clip);
}

bool AssetAudio::IsAwaited() const {
  LUA_METHOD(IsAwaited);
  return !clip_ && !awaiting_.empty() && IsToDownload(assetPath_);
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
  asset_.Release();
}

int AssetAudio::RefCount() const { LUA_GET(RefCount, refCount_); }
EAudioLayer AssetAudio::AudioLayer() const { LUA_GET(AudioLayer, layer_); }
std::string AssetAudio::AssetPath() const { LUA_GET(AssetPath, assetPath_); }

}  // namespace client
