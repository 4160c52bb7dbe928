#include "client/presentation/sound/asset_mixer.h"

#include "client/assets/awaited_assets.h"

namespace client {

AssetMixer::AssetMixer(const std::string& assetPath) {
  LUA_CONSTRUCTOR(AssetMixer, assetPath);
  if (assetPath.empty()) return;
  LoadNowOrLater<engine::Mixer>(asset_, assetPath, this,
                                [this](const auto& mixer) { mixer_ = mixer; });
}

void AssetMixer::Destory() {
  LUA_METHOD(Destory);
  mixer_ = none;
  asset_.Release();
}
bool AssetMixer::IsLost() const {
  LUA_METHOD(IsLost);
  return asset_ && !asset_.IsActive();
}

std::optional<engine::MixerGroup> AssetMixer::GetAudioGroup(const std::string& groupPath) {
  LUA_METHOD(GetAudioGroup, groupPath);
  if (!mixer_) return std::nullopt;
  std::vector<engine::MixerGroup> groups = mixer_->find(groupPath);
  return groups.empty() ? std::nullopt : std::optional(groups.front());
}

void AssetMixer::ChangeSnapShot(const std::string& name, float time) {
  LUA_METHOD(ChangeSnapShot, name, time);
  if (mixer_ && name != mixer_->snapshot()) mixer_->fadeTo(name, time);
}
std::string AssetMixer::CurSnapShot() const {
  LUA_METHOD(CurSnapShot);
  return mixer_ ? mixer_->snapshot() : "";
}

}  // namespace client
