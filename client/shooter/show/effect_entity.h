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

// An effect that shows, or will when its model has loaded. Whoever made the effect moves, fades and
// slows it from the first frame on, and gives it back by `unUse`. Then its model is used again, and
// the entity too unless somebody still holds it: what he does to it changes no other effect.
class EffectEntity : public IPoolElement {
 public:
  using BindTransformCallBack = Delegate<void(Ref<engine::Transform> trs)>;
  static constexpr const char* SHADER_COLOR_KEY = "_TinitColor";

  void Load(const std::string& path);  // loads the effect's model
  bool IsBindTransform() const;
  float LifeTime() const;
  void LifeTime(float seconds);
  std::string Path() const;
  std::string BindPointName() const;
  std::vector<Ref<engine::Emitter>> ParticleSystems();
  // The effect's own copies of its model's materials.
  std::vector<Ref<engine::Material>> ParticleRenderMaterial();
  Ref<TelmToolkit::TelmGFXPlayer> Player();
  float Speed() const;
  void Speed(float speed);
  float Alpha();
  void Alpha(float alpha);

  void SetEffectInfo(const Ref<EffectInfo>& info);
  void BindTransform(const Ref<engine::Transform>& trs);
  // Hands over the model's transform, at once or when the model has loaded.
  void GetBindTransform(const BindTransformCallBack& cb);
  void SetLoop(bool loop);
  void SetViewActive(bool active);
  void FadeTo(float duration, float toAlpha, bool finishClose);
  void SetParentEffectManager();
  void ClearTrailRenderPoint();
  bool IsOverAfter(float deltaTime);  // whether the effect's time is over after this frame
  void Dissipation();                 // leaves the effect where it is, to fade out by itself
  void LetGo();  // one of those who asked for the effect lets go; the last one gives it back
  void Play(bool playDirect);
  void Pause();
  void Resume();
  bool IsPaused() const;
  void Destroy() override;
  void Reset();
  bool IsDissipating() const;
  // Gives the model to the entity that is pooled in place of this one.
  Ref<EffectEntity> HandOver();

  // The fields that each frame reads of every effect stand together.
  Ref<LTransform> effectLogicTRS = New<LTransform>();
  bool unUse = false;
  float timeElapsed = 0;

 private:
  // Seconds that the effect lives; 0 for the life time in its EffectInfo.
  mutable float _lifeTime = 0;
  // The model shows this speed and opacity from its first moment on.
  float _speed = 1, _alpha = 1;

 public:
  Ref<EffectInfo> info;
  Weak<engine::Transform> effectTRS;
  int effectId = 0;
  Ref<EffectKind> kind;    // the effects with the same model
  bool isCounted = false;  // whether the effect counts among the shown models of its kind
  int wearers = 1;         // number of those who asked for the effect, which shows only once
  bool isOfBuff = false;   // whether the effect lasts as long as a buff, which a pause holds up
  BOOST_DESCRIBE_CLASS(EffectEntity, (IPoolElement),
                       (SHADER_COLOR_KEY, info, effectTRS, effectId, effectLogicTRS, timeElapsed,
                        unUse, _speed, _alpha, _lifeTime),
                       (), (bindTransformCallBack_))

 private:
  // The parts of the model that play, looked for once.
  struct Parts {
    struct Particles {
      Weak<engine::Emitter> emitter;
      bool loops;  // whether the emitter loops by design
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
