/*
 * Makes one hidden copy of the loaded effect and collects what plays in it, then shows, stops and
 * hides that copy with each play. The copy and its parts are held weakly, so playing and stopping
 * pass over whatever has ended. Preparation has to come before a play, which does nothing without
 * a copy.
 */
#include "client/presentation/timelines/actions/role_effect_action.h"

#include "client/core/game_define.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/presentation/sound/particle_audio_source.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::ClipPlayer;
using engine::Emitter;
using engine::SceneObject;
using engine::Transform;

namespace {

template <class T>
std::vector<Weak<T>> AllOf(const SceneObject& effect) {
  std::vector<Ref<T>> found = effect.allInChildren<T>(true);
  return {found.begin(), found.end()};
}

// Calls `call` for the parts of an effect that still exist. Parts may end on their own.
template <class T, class Call>
void ForEach(const std::vector<Weak<T>>& parts, Call call) {
  for (const Weak<T>& part : parts) {
    // The strong reference keeps the part alive during the call.
    if (Ref<T> present = part) call(*present);
  }
}

}  // namespace

void RoleEffectAction::OnResPrepare(const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnResPrepare, asset);
  Ref<SceneObject> effect = engine::copy(Usable<engine::Template>(asset));
  // An asset that is no template leaves the action without a copy, and later plays return early.
  if (!effect) return;
  particleObj_ = effect;
  effect->setActive(false);
  Ref<TelmToolkit::TelmGFXPlayer> player = effect->get<TelmToolkit::TelmGFXPlayer>();
  gfxPlayer_ = player;
  if (player) player->Init();
  // With a TelmGFXPlayer this list stays empty, so the emitters are not started a second time
  // beside it.
  if (!player) particleSystem_ = AllOf<Emitter>(*effect);
  animations_ = AllOf<ClipPlayer>(*effect);
  audioSources_ = AllOf<ParticleAudioSource>(*effect);
  // The speed may have been set before the copy existed, so the new parts receive it here.
  SetRunSpeed(runSpeed);
}

void RoleEffectAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  RoleBaseSkillAction::DestoryRes();
  engine::destroyNow(std::exchange(particleObj_, none).lock());
}

void RoleEffectAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  Ref<SceneObject> effect = particleObj_;
  if (!effect) return;
  // With `bindBone` but no bone name the effect hangs on the model's own transform.
  bool atNode = actionData->bindBone && !actionData->boneName.empty();
  Ref<Transform> place = effect->transform();
  place->setParent(atNode ? Node() : InstanceObj->transform());
  // Resetting the local values after the change of parent puts the effect exactly on its new
  // place, whatever its pose was before.
  place->setLocalPosition({});
  place->setLocalRotation(engine::Quat::identity);
  place->setLocalScale(engine::Vec3::one);
  // A stop moves the copy to the invisible layer, so each play has to bring it back to the model's
  // layer.
  UIHelper::SetLayer(InstanceObj->object()->layer(), effect);
  effect->setActive(true);
  if (gfxPlayer_) gfxPlayer_->Play();
  ForEach(particleSystem_, [](Emitter& particles) { particles.play(); });
  ForEach(animations_, [](ClipPlayer& clips) { clips.play(); });
  ForEach(audioSources_, [](ParticleAudioSource& sound) { sound.Play(); });
}

void RoleEffectAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  Ref<SceneObject> effect = particleObj_;
  // With `bSaveChange` the copy stays active and on its layer, until a later play or the release
  // of the resources.
  if (!effect || actionData->bSaveChange) return;
  if (gfxPlayer_) gfxPlayer_->Stop();
  ForEach(particleSystem_, [](Emitter& particles) { particles.stop(); });
  ForEach(animations_, [](ClipPlayer& clips) { clips.stop(); });
  ForEach(audioSources_, [](ParticleAudioSource& sound) { sound.Stop(); });
  effect->setActive(false);
  UIHelper::SetLayer(GameDefine::INT_INVISIBLE_LAYER(), effect);
}

void RoleEffectAction::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  RoleBaseSkillAction::SetRunSpeed(speed);
  if (gfxPlayer_) gfxPlayer_->SetRunSpeed(speed);
  ForEach(particleSystem_, [speed](Emitter& particles) { particles.speed = speed; });
  ForEach(animations_, [speed](ClipPlayer& clips) { clips.setSpeedOfAll(speed); });
  ForEach(audioSources_, [speed](ParticleAudioSource& sound) { sound.SetRunSpeed(speed); });
}

Ref<Transform> RoleEffectAction::FindHHBone(const std::string& name) const {
  LUA_METHOD(FindHHBone, name);
  if (Ref<Transform> node = UIHelper::FindChild(name, InstanceObj->transform())) return node;
  // The first ending that matches wins: for "hand" the order is "hand_pos", "hand_pos_scale",
  // "hand_scale".
  for (const char* ending : {"_pos", "_pos_scale", "_scale"}) {
    if (Ref<SceneObject> object = engine::findObject(name + ending)) return object->transform();
  }
  return none;
}

}  // namespace client
