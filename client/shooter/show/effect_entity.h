#pragma once
#include "client/assets/held_asset.h"
#include "client/core/pools/pool_element.h"
#include "client/shooter/show/effect_info.h"
#include "client/shooter/show/ltransform.h"
#include "engine/motion/emitter.h"

namespace engine {
class Material;
class Template;
class TrailRenderer;
}  // namespace engine
namespace client::TelmToolkit {
class TelmGFXPlayer;
}

namespace client::Vorn::ShootingGame {

struct EffectKind;

// An effect that shows, or will once its model has come. Whoever made it moves, fades and slows it from the first
// frame on, and gives it back by `unUse`. Then its model is used again, and the entity too unless somebody still
// holds it: he changes nobody else's.
class EffectEntity : public IPoolElement {
 public:
  using BindTransformCallBack = Delegate<void(Ref<engine::Transform> trs)>;
  static constexpr const char* SHADER_COLOR_KEY = "_TinitColor";

  void Load(const std::string& path);  // its model
  bool IsBindTransform() const;
  float LifeTime() const;
  void LifeTime(float seconds);
  std::string Path() const;
  std::string BindPointName() const;
  std::vector<Ref<engine::Emitter>> ParticleSystems();
  std::vector<Ref<engine::Material>> ParticleRenderMaterial();  // its own copies
  Ref<TelmToolkit::TelmGFXPlayer> Player();
  float Speed() const;
  void Speed(float speed);
  float Alpha();
  void Alpha(float alpha);

  void SetEffectInfo(const Ref<EffectInfo>& info);
  void BindTransform(const Ref<engine::Transform>& trs);
  void GetBindTransform(const BindTransformCallBack& cb);  // at once, or when it has come
  void SetLoop(bool loop);
  void SetViewActive(bool active);
  void FadeTo(float duration, float toAlpha, bool finishClose);
  void SetParentEffectManager();
  void ClearTrailRenderPoint();
  bool IsOverAfter(float deltaTime);  // it grows older by a frame
  void Dissipation();                 // it stays where it is and fades out by itself
  void LetGo();  // by one of those who asked for it; the last one gives it back
  void Play(bool playDirect);
  void Pause();
  void Resume();
  void Destroy() override;
  void Reset();
  bool IsDissipating() const;
  Ref<EffectEntity> HandOver();  // its model, to the one that is pooled in its place

  // What each frame asks of every effect stands together.
  Ref<LTransform> effectLogicTRS = New<LTransform>();
  bool unUse = false;
  float timeElapsed = 0;

 private:
  mutable float _lifeTime = 0;  // 0: that of its kind
  // What its model shows from its first moment on.
  float _speed = 1, _alpha = 1;

 public:
  Ref<EffectInfo> info;
  Weak<engine::Transform> effectTRS;
  int effectId = 0;
  Ref<EffectKind> kind;    // of all with its model
  bool isCounted = false;  // among the models of its kind
  int wearers = 1;         // a character has a single effect once, whoever asks for it
  BOOST_DESCRIBE_CLASS(EffectEntity, (IPoolElement),
                       (SHADER_COLOR_KEY, info, effectTRS, effectId, effectLogicTRS, timeElapsed,
                        unUse, _speed, _alpha, _lifeTime),
                       (), (bindTransformCallBack_))

 private:
  // What its model plays with, looked for once.
  struct Parts {
    struct Particles {
      Weak<engine::Emitter> emitter;
      bool loops;  // as it was made
      float lifetime;
    };
    std::vector<Particles> emitters;
    std::vector<Weak<engine::TrailRenderer>> trails;
    Weak<TelmToolkit::TelmGFXPlayer> player;
  };

  void Hold(bool on);
  const Parts& FoundParts();
  bool OnModel(const Ref<engine::Template>& model);
  void ShowSpeed();

  std::optional<bool> loops_, playsDirect_;
  bool isPaused_ = false;
  HeldAsset model_;
  std::optional<Parts> parts_;
  std::optional<std::vector<Ref<engine::Material>>> particleRenderMaterial_;
  BindTransformCallBack bindTransformCallBack_;
  Ref<engine::Tween> fadeTween_;
};

}  // namespace client::Vorn::ShootingGame
