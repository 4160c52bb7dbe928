/*
 * Wraps one mixer asset and answers for its groups and snapshots. The constructor requests the
 * asset and fills mixer_ once it is there; until then, and after Destory, lookups find nothing and
 * changes have no effect. A name that isn't found is compared with the known ones, to report a
 * likely slip of spelling.
 */
#include "client/presentation/sound/asset_mixer.h"

#include "client/assets/awaited_assets.h"
#include "client/core/lua/doubts.h"
#include "client/core/slips.h"

namespace client {

// Tells of a name that the mixer lacks, and that is spelled nearly like one that it has. Others may be
// missing on purpose.
static void TellMisspelled(const std::string& name, const std::string& known) {
  // Only the last part of a path is compared: "Master/Music" counts as "Music". Without a slash
  // rfind gives npos, and npos + 1 wraps to 0, so the whole name is taken.
  if (lua::areAlike(name, known.substr(known.rfind('/') + 1)))
    TellDoubt("The mixer has no " + name + ": is " + known + " meant?");
}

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
  if (!groups.empty()) return groups.front();
  for (const std::string& known : mixer_->groups) TellMisspelled(groupPath, known);
  return std::nullopt;
}

void AssetMixer::ChangeSnapShot(const std::string& name, float time) {
  LUA_METHOD(ChangeSnapShot, name, time);
  // Only a fade that fails gets past this line.
  if (!mixer_ || name == mixer_->snapshot() || mixer_->fadeTo(name, time)) return;
  for (const engine::MixerSnapshot& known : mixer_->snapshots) TellMisspelled(name, known.name);
}
std::string AssetMixer::CurSnapShot() const {
  LUA_METHOD(CurSnapShot);
  return mixer_ ? mixer_->snapshot() : "";
}

}  // namespace client
