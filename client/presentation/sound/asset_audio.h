#pragma once
#include <string>
#include <vector>

#include "client/assets/held_asset.h"
#include "client/presentation/sound/audio_layer.h"
#include "engine/media/audio.h"

namespace client {

// One clip, shared by all who play it. It is loaded for the first of them.
class AssetAudio : public Object {
 public:
  using Callback = Delegate<void(Ref<engine::AudioClip>)>;

  AssetAudio(const std::string& assetPath, EAudioLayer layer);

  // Counts one user, and calls back when the clip is there, or with none when it can't
  // be loaded: the next request then tries again. A user who awaits the clip hears once
  // more when it was downloaded (`IsAwaited`). Without a callback a loaded clip counts
  // nobody, and the answer is false.
  bool Load(const Callback& callback, bool awaits = false);
  bool IsAwaited() const;
  void Reference();
  int Release();  // answers how many users are left
  void UnLoad();

  int RefCount() const;
  EAudioLayer AudioLayer() const;
  std::string AssetPath() const;
  BOOST_DESCRIBE_CLASS(AssetAudio, (Object), (), (), (userCallback_, awaiting_))

 private:
  bool OnLoaded(const Ref<engine::AudioClip>& clip);

  const std::string assetPath_;
  const EAudioLayer layer_;
  HeldAsset asset_;
  Ref<engine::AudioClip> clip_;
  int32_t refCount_ = 0;
  std::vector<Callback> userCallback_;  // users who wait for the load
  std::vector<Callback> awaiting_;      // callbacks of users who also wait for a download
};

}  // namespace client
