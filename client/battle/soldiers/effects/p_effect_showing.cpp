#include <limits>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/attach_obj.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/effects/p_effect.h"
#include "client/castles/castle_manager.h"
#include "client/presentation/effects/effect_actor.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/sound/effect_audio_manager.h"

// Where an effect stands, and what is seen and heard of it.

namespace client::Parallal {

using engine::Vec3;

namespace {

constexpr float shortestHit = 0.01f;  // hit effects need more seconds than this to show

// A target's place. Targets on the ground are hit at this height above it.
Vec3 Raised(const Vec3& target, float height) {
  bool isOnGround = target.y >= -0.1f && target.y < 0.5f;
  return {target.x, isOnGround ? height : target.y, target.z};
}

}  // namespace

// Places of an effect.

void PEffect::CaculateStartPos() {
  LUA_METHOD(CaculateStartPos);
  if (waitToDead_ && IsShooterGone()) return;  // the effect stays where it is
  const HubData& hub = Hub();
  AffectData& data = Data();
  data.rotation = soliderRot() * engine::fromEuler(bulletItem_->initQua);
  float scale = hub.initScale * bulletItem_->scale;
  data.initScale = scale * effectScale();
  Ref<engine::Transform> model = trans;
  if (!model) {
    data.position = engine::transformPoint(hub.soldierMat, bulletItem_->initOffect);
    return;
  }
  data.position = model->toWorld(bulletItem_->initOffect * scale);
  if (hub.isReDir != 1) return;
  Vec3 pivot = hub.tangePos;
  data.position = pivot + engine::angleAxis(hub.angle, Vec3::up) * (data.position - pivot);
}

Vec3 PEffect::GetEndPos() const {
  LUA_METHOD(GetEndPos);
  return Raised(Hub().enmyPos, Data().initScale * 0.5f);
}

Vec3 PEffect::GetEndOffectPos() const {
  LUA_METHOD(GetEndOffectPos);
  const HubData& hub = Hub();
  return Raised(hub.enmyPos - normalized(hub.enmyPos - Data().startPos) * hub.enmyRadius, 0.5f);
}

float PEffect::GetEndPosSqrt() const {
  LUA_METHOD(GetEndPosSqrt);
  Vec3 end = GetEndPos();
  return dot(end, end);
}

void PEffect::OnShowing() {
  LUA_METHOD(OnShowing);
  CaculateStartPos();
  AffectData& data = Data();
  data.startPos = data.position;
  data.startTime = data.currTime;  // an effect that begins late in a clip still flies its whole way
  data.endPos = GetEndPos();
  data.flags = 1;
  sqrEndDist_ = std::numeric_limits<float>::infinity();
}

void PEffect::SetResultData(const AffectRetData& ret) {
  LUA_METHOD(SetResultData, ret);
  Data().position = ret.position;
  Data().rotation = ret.rotation;
  if (!actor) return;
  actor->transAgent->position(ret.position);
  actor->transAgent->rotation(ret.rotation);
  actor->transAgent->localScale(ret.localScale);
}

void PEffect::SetPosition(Vec3 position) { LUA_METHOD(SetPosition, position); }

// The model of an effect.

Ref<EffectActor> PEffect::MakeActor() {
  LUA_METHOD(MakeActor);
  return EffectMngr::Instance()->SpawnEffectActor(bulletItem_->objPath);
}

// Shows the model, which gets its place from the next job.
void PEffect::ActorToShow() {
  LUA_METHOD(ActorToShow);
  actor = MakeActor();
  if (!actor) return;
  EffectMngr::Instance()->PushStartQueue(actor);
  actor->transAgent->rotation(Data().rotation);
  actor->transAgent->localScale(Vec3::one * Data().initScale);
  if (Ref<PEffectHub> hub = hub_) actor->SetCurrLayer(hub->currLayer());
  actor->Enable();
}

void PEffect::StopShowing() {
  LUA_METHOD(StopShowing);
  Data().flags = 0;
  EndSound();
  if (Ref<EffectActor> model = std::exchange(actor, none)) EffectMngr::Instance()->Retrieve(model);
}

// The sound of an effect.

void PEffect::ShowingSound() {
  LUA_METHOD(ShowingSound);
  if (!ArmManager::Instance()->IsShowAudio()) return;
  if (!bulletItem_ || bulletItem_->soundPath.empty()) return;
  if (!bulletItem_->isLoop) {
    EffectMngr::Instance()->PlaySound(bulletItem_->soundPath, false, bulletItem_->soundDelay,
                                      Data().startPos);
    return;
  }
  if (!actor) return;
  effectAudio = EffectAudioManager::Instance()->SpwanPersistentEffectAudio(
      AudioGroup::War, bulletItem_->soundPath, bulletItem_->soundDelay, none, true);
  if (effectAudio && effectAudio->ArmyAudioSource) {
    // The sound's place until the model is there.
    effectAudio->ArmyAudioSource->SetWorldPosition(Data().startPos);
  }
  soundHangs_ = false;
  HangSound();
}

// Hangs the sound on the model as soon as that is there, and ends it when battles are
// no longer heard.
void PEffect::HangSound() {
  LUA_METHOD(HangSound);
  if (effectAudio && !ArmManager::Instance()->IsShowAudio()) return EndSound();
  if (soundHangs_ || !effectAudio || !actor || !actor->isValid()) return;
  soundHangs_ = true;
  if (effectAudio->ArmyAudioSource) effectAudio->ArmyAudioSource->SetRoot(actor->Root(), {});
}

void PEffect::EndSound() {
  LUA_METHOD(EndSound);
  Ref<EffectAudioActor> sound = std::exchange(effectAudio, none);
  Ref<EffectAudioManager> sounds = EffectAudioManager::InstanceIfAlive();
  if (sound && sounds) sounds->ReleasePersistentEffectAudio(sound, true);
}

// Hits of an effect.

void PEffect::ShowHitEffect() {
  LUA_METHOD(ShowHitEffect);
  ShowHitEffectAt(Data().position);
}

void PEffect::ShowHitEffectAt(Vec3 place) {
  LUA_METHOD(ShowHitEffectAt, place);
  Ref<PEffectHub> hub = hub_;
  if (!hub || !bulletItem_) return;
  engine::guarded("PEffect", [&] {  // the effect goes on, or ends, even if a rule fails
    Ref<AttachObj> hit =
        SkillConfigManager::Instance()->GetAttachTargetAnim(bulletItem_->attachId, hub->enmyType());
    if (!hit || hit->attachTime <= shortestHit) return;
    hub->AddEndEffect(hit, place, false);
    ShowCastleHit();
  });
}

void PEffect::ShowCastleHit() const {
  LUA_METHOD(ShowCastleHit);
  if (!Hub().enemyIsArm) CastleManager::Instance()->SetBuildingHit(Hub().enemyUid);
}

}  // namespace client::Parallal
