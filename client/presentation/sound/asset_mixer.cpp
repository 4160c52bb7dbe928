#include "client/presentation/sound/asset_mixer.h"

#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"

namespace client {

AssetMixer::AssetMixer(const std::string& assetPath) {
  LUA_CONSTRUCTOR(AssetMixer, assetPath);
  Ref<Vorn::Res::AssetOperationHandle> handle;
  assetRef_ = ResManager::Instance()->LoadSync(assetPath, handle, false, false);
  if (handle) mixer_ = refCast<engine::Mixer>(handle->AssetObject());
}

void AssetMixer::Destory() {
  LUA_METHOD(Destory);
  mixer_ = none;
  if (Ref<Vorn::Res::AssetReference> reference = std::exchange(assetRef_, none)) {
    reference->Release();
  }
}

std::optional<engine::MixerGroup> AssetMixer::GetAudioGroup(const std::string& groupPath) {
  LUA_METHOD(GetAudioGroup, groupPath);
  if (!mixer_) return std::nullopt;
  std::vector<engine::MixerGroup> groups = mixer_->find(groupPath);
  return groups.empty() ? std::nullopt : std::optional(groups.front());
}

void AssetMixer::ChangeSnapShot(const std::string& name, float time) {
  LUA_METHOD(ChangeSnapShot, name, time);
  if (!mixer_ || name == curSnapShotName_) return;
  if (mixer_->fadeTo(name, time)) curSnapShotName_ = name;
}

}  // namespace client
