/*
 * Runs one visual effect around a model that may arrive later than the calls that shape it. Loop,
 * play mode, speed, alpha and pause are remembered in fields, and BindTransform applies them once
 * OnModel has copied the model. Emitters, trails and materials are looked up on first use and kept
 * until another model is bound. An effect ends by setting `unUse`, which IsOverAfter reports to
 * its caller; Reset then prepares the entity with its model for another use, while Destroy removes
 * the model.
 */
#include "client/shooter/show/effect_entity.h"

#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {

using engine::Emitter;
using engine::Material;
using engine::TrailRenderer;
using engine::Transform;

// The effect's model

void EffectEntity::Load(const std::string& path) {
  LUA_METHOD(Load, path);
  model_.Load(path, this, &EffectEntity::OnModel);
}
bool EffectEntity::OnModel(const Ref<engine::Template>& model) {
  LUA_METHOD(OnModel, model);
  // Without a model nothing is bound, and the remembered settings go on waiting.
  if (!model) return false;
  BindTransform(copy(model)->transform());
  return true;
}

void EffectEntity::BindTransform(const Ref<Transform>& trs) {
  LUA_METHOD(BindTransform, trs);
  effectTRS = trs;
  // Both caches describe the former model, so they must go before the calls below fill them again.
  parts_.reset();
  particleRenderMaterial_.reset();
  if (loops_) SetLoop(*loops_);
  if (playsDirect_) Play(*playsDirect_);
  // Playing has shown the model, which this hides again if the effect is hidden.
  effectLogicTRS->BindTransform(trs);
  // Calls ShowSpeed directly, because Speed would return early on an unchanged value.
  if (_speed != 1) ShowSpeed();
  if (_alpha != 1) Alpha(_alpha);
  // Comes after SetLoop and Play, since both can start emitters that a paused effect must hold.
  if (isPaused_) Pause();
  bindTransformCallBack_(trs);
}
void EffectEntity::GetBindTransform(const BindTransformCallBack& cb) {
  LUA_METHOD(GetBindTransform, cb);
  if (effectTRS) return cb(effectTRS);
  // Only the latest callback is kept; an earlier one that still waits is replaced.
  bindTransformCallBack_ = cb;
}
bool EffectEntity::IsBindTransform() const {
  LUA_GET(IsBindTransform);
  return static_cast<bool>(effectTRS);
}

const EffectEntity::Parts& EffectEntity::FoundParts() {
  static const Parts nothing;
  if (!effectTRS) return nothing;
  if (!parts_) {
    Ref<engine::SceneObject> model = effectTRS->object();
    parts_.emplace();
    parts_->player = model->get<TelmToolkit::TelmGFXPlayer>();
    // Notes loop and lifetime as the model has them. SetLoop reaches emitters only through this
    // lookup, so the values are read before it changes them, and Reset can restore them.
    for (const auto& one : model->allInChildren<Emitter>(true))
      parts_->emitters.push_back({one, one->loop, one->lifetime});
    for (const auto& one : model->allInChildren<TrailRenderer>(true)) parts_->trails.push_back(one);
  }
  return *parts_;
}

std::vector<Ref<Emitter>> EffectEntity::ParticleSystems() {
  LUA_GET(ParticleSystems);
  std::vector<Ref<Emitter>> alive;
  for (const auto& one : FoundParts().emitters) {
    if (one.emitter) alive.push_back(one.emitter);
  }
  return alive;
}

std::vector<Ref<Material>> EffectEntity::ParticleRenderMaterial() {
  LUA_GET(ParticleRenderMaterial);
  if (!effectTRS) return {};
  // Later calls must return the same list, or trail materials would be made anew each time.
  if (particleRenderMaterial_) return *particleRenderMaterial_;
  std::vector<Ref<Material>>& materials = particleRenderMaterial_.emplace();
  for (const auto& renderer : effectTRS->object()->allInChildren<engine::Renderer>(true)) {
    Ref<Material> shared = renderer->sharedMaterial();
    Ref<Material> own = shared ? renderer->material() : none;
    if (own) materials.push_back(own);
    auto particles = refCast<engine::ParticleRenderer>(renderer);
    if (!particles || !particles->trailMaterial) continue;
    // A trail that uses the renderer's material by name gets the same `own`, so one change reaches
    // both. Another trail material is replaced by a new one and listed separately.
    if (shared && shared->name() == particles->trailMaterial->name()) {
      particles->trailMaterial = own;
    } else {
      particles->trailMaterial = New<Material>(particles->trailMaterial);
      materials.push_back(particles->trailMaterial);
    }
  }
  return materials;
}

Ref<TelmToolkit::TelmGFXPlayer> EffectEntity::Player() { LUA_GET(Player, FoundParts().player); }

// Life of an effect

void EffectEntity::SetEffectInfo(const Ref<EffectInfo>& info) {
  LUA_METHOD(SetEffectInfo, info);
  this->info = info;
  // An effect with a time to dissipate loops until Dissipation ends it.
  if (info && info->dissipationTime > 0) SetLoop(true);
}
std::string EffectEntity::Path() const { LUA_GET(Path, info ? info->prefabPath : ""); }
std::string EffectEntity::BindPointName() const {
  LUA_GET(BindPointName);
  return info ? info->bindPointName : "";
}
float EffectEntity::LifeTime() const {
  LUA_GET(LifeTime);
  // Zero means not set yet, and then the time comes from `info`. Without `info` it stays zero,
  // which IsOverAfter takes as no limit.
  if (_lifeTime == 0 && info) _lifeTime = info->lifeTime;
  return _lifeTime;
}
void EffectEntity::LifeTime(float seconds) {
  LUA_SET(LifeTime, seconds);
  _lifeTime = seconds;
}

bool EffectEntity::IsOverAfter(float deltaTime) {
  LUA_METHOD(IsOverAfter, deltaTime);
  float step = Speed() * deltaTime, life = LifeTime();
  timeElapsed += step;
  // Looks one step ahead: with a life of 1, speed 1 and steps of 0.25, the third call returns true
  // at an elapsed time of 0.75. Speed shortens the life, as it scales the step.
  return unUse || (life > 0 && timeElapsed + step >= life);
}

void EffectEntity::Dissipation() {
  LUA_METHOD(Dissipation);
  SetLoop(false);
  // Moves the effect to the manager, so that it can fade out apart from whatever it was attached
  // to.
  SetParentEffectManager();
  timeElapsed = 0;
  _lifeTime = info ? info->dissipationTime : 0;
  // With a dissipation time of zero, LifeTime falls back to `info->lifeTime`, so this applies only
  // if that isn't positive either.
  if (LifeTime() <= 0) unUse = true;  // nothing else would end the effect
}

// An unset `loops_` isn't equal to false, so an effect whose loop was never set doesn't count as
// dissipating.
bool EffectEntity::IsDissipating() const { LUA_GET(IsDissipating, loops_ == false); }

void EffectEntity::LetGo() {
  LUA_METHOD(LetGo);
  // Several wearers can share the effect; the last one to let go ends it.
  if (--wearers <= 0) unUse = true;
}

void EffectEntity::Destroy() {
  LUA_METHOD(Destroy);
  kill(std::exchange(fadeTween_, none));
  model_.Release();
  if (effectTRS) engine::destroy(effectTRS->object());
}

// Keeps `info`, the model and the found parts, so that the next use needs no loading. The tween
// goes first, as it would go on changing the alpha.
void EffectEntity::Reset() {
  LUA_METHOD(Reset);
  kill(std::exchange(fadeTween_, none));
  unUse = false;
  wearers = 1;
  isOfBuff = false;
  effectId = 0;
  timeElapsed = _lifeTime = 0;
  loops_.reset();
  for (const auto& one : FoundParts().emitters) {
    if (!one.emitter) continue;
    one.emitter->loop = one.loops;
    one.emitter->lifetime = one.lifetime;
  }
  playsDirect_.reset();
  bindTransformCallBack_ = {};
  Speed(1);
  if (_alpha != 1) Alpha(1);
  SetViewActive(true);
  if (isPaused_) Resume();
  effectLogicTRS->Reset();
}

// Moves the model to a new entity and leaves this one without any. Speed, alpha and pause go along
// because the model already shows them, and the found parts because they hold the original loops
// and lifetimes. Loop, play mode, elapsed time and callback start afresh.
Ref<EffectEntity> EffectEntity::HandOver() {
  LUA_METHOD(HandOver);
  kill(std::exchange(fadeTween_, none));
  auto next = New<EffectEntity>();
  next->info = info;
  next->effectTRS = std::exchange(effectTRS, none);
  next->model_ = std::move(model_);
  next->parts_ = std::exchange(parts_, {});
  next->particleRenderMaterial_ = std::exchange(particleRenderMaterial_, {});
  next->_speed = _speed;
  next->_alpha = _alpha;
  next->isPaused_ = isPaused_;
  effectLogicTRS->HandOver(next->effectLogicTRS);
  return next;
}

// How an effect looks

float EffectEntity::Speed() const { LUA_GET(Speed, _speed); }
void EffectEntity::Speed(float speed) {
  LUA_SET(Speed, speed);
  if (speed == _speed) return;
  _speed = speed;
  ShowSpeed();
}
void EffectEntity::ShowSpeed() {
  LUA_METHOD(ShowSpeed);
  for (const auto& one : ParticleSystems()) one->speed = _speed;
}

float EffectEntity::Alpha() {
  LUA_GET(Alpha);
  for (const auto& material : ParticleRenderMaterial()) {
    // The first material with a colour speaks for all; without one the result is 0, whatever
    // `_alpha` says.
    if (material->isSet(SHADER_COLOR_KEY)) return material->get<engine::Color>(SHADER_COLOR_KEY).a;
  }
  return 0;
}
void EffectEntity::Alpha(float alpha) {
  LUA_SET(Alpha, alpha);
  for (const auto& material : ParticleRenderMaterial()) {
    // Replaces the whole colour, so a tint in the material turns white.
    material->set(SHADER_COLOR_KEY, engine::Color{1, 1, 1, alpha});
  }
  _alpha = alpha;
}

void EffectEntity::FadeTo(float duration, float toAlpha, bool finishClose) {
  LUA_METHOD(FadeTo, duration, toAlpha, finishClose);
  kill(fadeTween_);
  Weak<EffectEntity> self(this);
  // Starts from the remembered alpha, not from the materials, so a fade also works before the
  // model is there.
  fadeTween_ = engine::tweenTo<float>([self] { return self ? self->_alpha : 0; },
                                      [self](const float& alpha) {
                                        if (self) self->Alpha(alpha);
                                      },
                                      toAlpha, duration)
                   ->onComplete({this, [this, finishClose] { unUse |= finishClose; }});
}

void EffectEntity::SetLoop(bool loop) {
  LUA_METHOD(SetLoop, loop);
  loops_ = loop;
  for (const auto& one : ParticleSystems()) {
    one->loop = loop;
    // Looping restarts emitters that have stopped; without it those that play may run out.
    if (!loop || one->isPlaying()) continue;
    one->setTime(0);
    one->play(false);
  }
}
void EffectEntity::SetViewActive(bool active) {
  LUA_METHOD(SetViewActive, active);
  effectLogicTRS->SetActive(active);
}
void EffectEntity::SetParentEffectManager() {
  LUA_METHOD(SetParentEffectManager);
  effectLogicTRS->SetParent(ShootEffectManager::Instance()->transform(), true);
}
void EffectEntity::ClearTrailRenderPoint() {
  LUA_METHOD(ClearTrailRenderPoint);
  for (const auto& trail : FoundParts().trails) {
    if (trail) trail->clear();
  }
}

void EffectEntity::Play(bool playDirect) {
  LUA_METHOD(Play, playDirect);
  // Noted before the player is looked up, so that BindTransform can play once the model comes.
  playsDirect_ = playDirect;
  auto player = Player();
  if (!player) return;
  player->Init();
  player->Play(EffectMngr::Instance()->TelmEffectQuality(), playDirect);
}
void EffectEntity::Pause() {
  LUA_METHOD(Pause);
  Hold(true);
}
void EffectEntity::Resume() {
  LUA_METHOD(Resume);
  Hold(false);
}
bool EffectEntity::IsPaused() const { LUA_GET(IsPaused, isPaused_); }
void EffectEntity::Hold(bool on) {
  LUA_METHOD(Hold, on);
  isPaused_ = on;
  effectLogicTRS->Hold(on);
  if (fadeTween_) on ? fadeTween_->pause() : fadeTween_->play();
  auto systems = ParticleSystems();
  if (systems.empty()) return;
  for (const auto& one : systems) {
    if (on) {
      one->pause(false);
    } else if (one->isPaused()) {
      one->play(false);
    }
  }
  for (const auto& material : ParticleRenderMaterial())
    material->set("_AniSpeed", on ? 0.0f : 1.0f);
}

}  // namespace client::Vorn::ShootingGame
