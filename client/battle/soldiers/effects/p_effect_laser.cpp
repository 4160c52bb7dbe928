#include "client/battle/soldiers/effects/p_effect_laser.h"

#include "client/battle/armies/attach_obj.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/presentation/effects/effect_actor.h"

namespace client::Parallal {

using engine::Vec3;

PEffectLaser::PEffectLaser(const Ref<EffectDataPtr>& dataptr)
    : PEffect(dataptr, BulletType::laserBullet) {
  LUA_CONSTRUCTOR(PEffectLaser, dataptr);
}

void PEffectLaser::ResetData(const Ref<BulletItem>& item, float speed, float curTime) {
  LUA_METHOD(ResetData, item, speed, curTime);
  PEffect::ResetData(item, speed, curTime);
  startAttachTime_ = Data().startTime + item->speed * speed;
  hidTime_ = 0;
}

void PEffectLaser::OnShowing() {
  LUA_METHOD(OnShowing);
  PEffect::OnShowing();
  Data().endPos = GetEndOffectPos();
  Data().rotation = engine::lookRotation(Data().position - Data().endPos);
}

// Lays the model along the beam. The model looks back to the shooter, and is as long as the beam.
void PEffectLaser::SetResultData(const AffectRetData& ret) {
  LUA_METHOD(SetResultData, ret);
  CaculateStartPos();
  AffectData& data = Data();
  data.endPos = GetEndOffectPos();
  if (actor) {
    actor->transAgent->position(data.position);
    actor->transAgent->rotation(engine::lookRotation(data.position - data.endPos));
    actor->transAgent->localScale({1, 1, distance(data.position, data.endPos)});
  }
  UpdateHitEffectPos();
}

void PEffectLaser::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  PEffect::Tick(deltaTime);
  hidTime_ += deltaTime;
}

bool PEffectLaser::IsArrive() const {
  LUA_METHOD(IsArrive);
  return Data().currTime > startAttachTime_;
}
void PEffectLaser::TickLogic() {
  LUA_METHOD(TickLogic);
  if (IsArrive()) ShowHitEffect();
}

// Shows a hit effect at the end of the beam, one at a time.
void PEffectLaser::ShowHitEffect() {
  LUA_METHOD(ShowHitEffect);
  Ref<PEffectHub> hub = hub_;
  if (!hub || (hitEffect_ && hitEffect_->curStage() != Stage::Retrieve)) return;
  Ref<AttachObj> hit =
      SkillConfigManager::Instance()->GetAttachTargetAnim(bulletItem_->attachId, hub->enmyType());
  if (!hit || hit->attachEffect.empty()) return;
  hitEffect_ = hub->AddEndEffect(hit, GetHitPos(), true);
  ShowCastleHit();
}

Vec3 PEffectLaser::GetHitPos() const {
  LUA_METHOD(GetHitPos);
  return Data().endPos;
}

void PEffectLaser::UpdateHitEffectPos() {
  LUA_METHOD(UpdateHitEffectPos);
  if (!IsArrive() || waitToDead_) return;
  if (hitEffect_) hitEffect_->SetPosition(Data().endPos);
  if (hidTime_ <= changeTime) return;
  hidTime_ = 0;
  ShowCastleHit();
}

// Whether the beam may end. It does when its shooter has gone, since nobody holds it any more.
bool PEffectLaser::IsCanRetrieve() const {
  LUA_METHOD(IsCanRetrieve);
  return IsShooterGone() || PEffect::IsCanRetrieve();
}
void PEffectLaser::OnRetrieve() {
  LUA_METHOD(OnRetrieve);
  PEffect::OnRetrieve();
  if (Ref<PEffect> hit = std::exchange(hitEffect_, none)) hit->Destroy();
}

}  // namespace client::Parallal
