#pragma once
#include <optional>
#include <string>

#include "client/assets/held_asset.h"
#include "engine/media/mixer.h"

namespace client {

// One mixer, loaded when this object is made. A mixer that can't be loaded has no
// groups and no snapshots.
class AssetMixer : public Object {
 public:
  explicit AssetMixer(const std::string& assetPath);
  void Destory();
  // Whether an update of the content has taken the mixer away.
  bool IsLost() const;

  // The mixer's first group whose path fits.
  std::optional<engine::MixerGroup> GetAudioGroup(const std::string& groupPath);
  // Changes to another snapshot in so many seconds. Does nothing when that is the
  // present one, or unknown.
  void ChangeSnapShot(const std::string& name, float time);
  std::string CurSnapShot() const;  // the present snapshot; "" before the first
  BOOST_DESCRIBE_CLASS(AssetMixer, (Object), (), (), ())

 private:
  HeldAsset asset_;
  Ref<engine::Mixer> mixer_;
};

}  // namespace client
