#pragma once
#include <optional>
#include <string>

#include "client/assets/held_asset.h"
#include "engine/media/mixer.h"

namespace client {

// One mixer, loaded when it is made. One that can't be loaded has no groups and no snapshots.
class AssetMixer : public Object {
 public:
  explicit AssetMixer(const std::string& assetPath);
  void Destory();
  // An update of the content has taken the mixer away.
  bool IsLost() const;

  // The first one whose path fits.
  std::optional<engine::MixerGroup> GetAudioGroup(const std::string& groupPath);
  // Nothing when that is the present one, or there is none of this name.
  void ChangeSnapShot(const std::string& name, float time);
  std::string CurSnapShot() const;  // "" before the first
  BOOST_DESCRIBE_CLASS(AssetMixer, (Object), (), (), ())

 private:
  HeldAsset asset_;
  Ref<engine::Mixer> mixer_;
};

}  // namespace client
