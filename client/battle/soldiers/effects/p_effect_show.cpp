/*
 * Shows an effect in one of two modes, which followType selects. ResetData starts one that is
 * placed anew from its shooter with each result, while ResetSimpleData starts a hit effect that
 * stands at a given place. The model, the scale and the rule for ending all depend on that mode,
 * so it has to be set before the effect begins to show. OnRetrieve drops the hit record and
 * returns to the standing mode.
 */
#include "client/battle/soldiers/effects/p_effect_show.h"

#include "client/battle/armies/attach_obj.h"
#include "client/presentation/effects/effect_actor.h"
#include "client/presentation/effects/effect_mngr.h"

namespace client::Parallal {

using engine::Vec3;

PEffectShow::PEffectShow(const Ref<EffectDataPtr>& dataptr, BulletType type)
    : PEffect(dataptr, type) {
  LUA_CONSTRUCTOR(PEffectShow, dataptr, type);
}

void PEffectShow::ResetData(const Ref<BulletItem>& item, float speed, float curTime) {
  LUA_METHOD(ResetData, item, speed, curTime);
  followType = FollowType::FOLLOWSELF;
  PEffect::ResetData(item, speed, curTime);
}

void PEffectShow::ResetSimpleData(const Ref<AttachObj>& hit, Vec3 position, bool isLaster) {
  LUA_METHOD(ResetSimpleData, hit, position, isLaster);
  attachObj = hit;
  followType = FollowType::STATIC;
  AffectData& data = Data();
  data.type = bulletType();
  data.currTime = data.startTime = 0;
  // The clock starts at 0, so an end time of -1 has already passed and IsCanRetrieve agrees
  // whenever it is asked. A hit of 2 seconds has to run until its clock reads 2.
  data.endTime = isLaster ? -1 : hit->attachTime;
  data.position = position;
  data.rotation = engine::fromEuler(hit->attachQua);
  data.initScale = hit->attachScle;
  data.flags = 0;
  // Comes last, so that the effect is switched on with its data complete.
  Enable();
}

void PEffectShow::OnShowing() {
  LUA_METHOD(OnShowing);
  // PEffect::OnShowing would work out the place from the shooter and the bullet item, and
  // overwrite the position that ResetSimpleData was given.
  if (followType == FollowType::STATIC) {
    Data().startPos = Data().position;
    Data().endPos = GetEndPos();
    Data().flags = 1;
  } else {
    PEffect::OnShowing();
  }
  // Shown at the start, since this effect has no flight to wait for. ShowHitEffectAt does nothing
  // if there is no bullet item.
  ShowHitEffect();
}

// Shows the hit effect on the target. There may be none, since other animations than
// attacks show effects, too.
void PEffectShow::ShowHitEffect() {
  LUA_METHOD(ShowHitEffect);
  if (HasTarget(Hub())) ShowHitEffectAt(GetHitPos());
}
Vec3 PEffectShow::GetHitPos() const {
  LUA_METHOD(GetHitPos);
  return Data().endPos;
}

Ref<EffectActor> PEffectShow::MakeActor() {
  LUA_METHOD(MakeActor);
  switch (followType) {
    case FollowType::FOLLOWSELF: return PEffect::MakeActor();
    case FollowType::STATIC:
      return EffectMngr::Instance()->SpawnEffectActor(attachObj->attachEffect);
    // An effect with FOLLOWTARGET gets no model, which Tick and SetResultData allow for.
    default: return none;
  }
}

void PEffectShow::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  PEffect::Tick(deltaTime);
  if (!actor || followType != FollowType::STATIC) return;
  // Here initScale is the bare scale of the hit record, so 2 with an effect scale of 1.5 shows as
  // 3. For a following effect CaculateStartPos has already multiplied it in.
  actor->transAgent->localScale(Vec3::one * (Data().initScale * effectScale()));
}

void PEffectShow::SetResultData(const AffectRetData& ret) {
  LUA_METHOD(SetResultData, ret);
  AffectData& data = Data();
  if (followType == FollowType::FOLLOWSELF) {
    // Has to run before the turn to the target, since it also resets the rotation to the
    // shooter's.
    CaculateStartPos();
    if (FacesTarget()) data.rotation = engine::lookRotation(data.endPos - data.startPos);
  }
  if (!actor) return;
  actor->transAgent->position(data.position);
  if (followType != FollowType::FOLLOWSELF) return;
  actor->transAgent->rotation(data.rotation);
  actor->transAgent->localScale(Vec3::one * data.initScale);
}

// Whether the effect is turned to the target. Without a target it is turned as its shooter.
bool PEffectShow::FacesTarget() const {
  LUA_METHOD(FacesTarget);
  return HasTarget(Hub());
}

void PEffectShow::SetPosition(Vec3 position) {
  LUA_METHOD(SetPosition, position);
  // A laser moves its hit effect through here while the beam's end wanders. Without a data slot
  // there is no position to store.
  if (!dataptr) return;
  Data().position = position;
  if (actor) actor->transAgent->position(position);
}

bool PEffectShow::IsCanRetrieve() const {
  LUA_METHOD(IsCanRetrieve);
  if (followType != FollowType::STATIC) return PEffect::IsCanRetrieve();
  return curStage() != Stage::Showing || Data().currTime >= Data().endTime;
}

void PEffectShow::OnRetrieve() {
  LUA_METHOD(OnRetrieve);
  PEffect::OnRetrieve();
  attachObj = none;
  followType = FollowType::STATIC;
}

}  // namespace client::Parallal
