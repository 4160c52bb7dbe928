#pragma once
#include "client/assets/asset_reference.h"
#include "client/scene/only_ractor.h"
#include "engine/motion/emitter.h"

namespace client {

// A model with particles that plays on a tile of the map, for a while or until it is hidden.
class FogAnimActor : public OnlyRActor {
 public:
  FogAnimActor();

  void Start() override;  // loads the model once
  void Play();            // plays from the beginning, as soon as the model is there
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  // Adds to the time played, which begins when the model is there. An animation that is hidden, or
  // has no model to come, is over.
  bool IsTimeOut(float deltaTime);

  std::string PrefabPath;
  Ref<Vorn::Res::AssetReference> AR;
  float Delay = 0;  // seconds that the animation plays
  BOOST_DESCRIBE_CLASS(FogAnimActor, (OnlyRActor), (PrefabPath, AR, Delay), (), ())

 private:
  void OnLoaded(Ref<engine::Entity> asset);
  void ReleaseAsset();

  float lastDeltaTime_ = 0;
  bool isRunning_ = false, isMissing_ = false;
  std::vector<Weak<engine::Emitter>> pss_;
};

}  // namespace client
