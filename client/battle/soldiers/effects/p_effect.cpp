/*
 * Takes an effect through its stages: a delay until its start time, the showing until its end, and
 * the return of its record and emitter. ResetData fills the record and enables the effect, Tick
 * advances its clock, RushStage compares that clock with the times, and SwitchState does the work
 * that belongs to entering a stage. The record is shared with the job that moves effects, which
 * goes by its flag and emitter slot. An effect can outlive its record, so calls that may come late
 * test `dataptr` first.
 */
#include "client/battle/soldiers/effects/p_effect.h"

#include "client/presentation/effects/effect_actor.h"
#include "client/presentation/effects/effect_mngr.h"

// How an effect lives. Where it stands, and what is seen and heard of it, is in
// p_effect_showing.cpp.

namespace client::Parallal {

PEffectBase::PEffectBase(const Ref<EffectDataPtr>& dataptr, BulletType type)
    : dataptr(dataptr), bulletType_(type) {
  LUA_CONSTRUCTOR(PEffectBase, dataptr, type);
}

// Resets the record after construction, as a constructor would not reach the InitData of a derived
// class.
void PEffectBase::Made() {
  LUA_METHOD(Made);
  InitData();
}

void PEffectBase::InitData() {
  LUA_METHOD(InitData);
  // A slot that is taken again still holds its last owner's values. Clearing the flag keeps the
  // job away from it, and -1 as the slot means no emitter.
  AffectData& data = Data();
  data.position = {};
  data.rotation = engine::Quat::identity;
  data.currTime = data.startTime = data.endTime = -1;
  data.flags = 0;
  data.hubIdx = -1;
}

void PEffectBase::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  dataptr = none;
}

BulletType PEffectBase::bulletType() const { LUA_GET(bulletType, bulletType_); }
// The handle is tested first, because Data() needs a record.
bool PEffectBase::isValid() const { LUA_GET(isValid, dataptr && (Data().flags & 1)); }

// Makes a getter and a setter that go through Data() on each call, so they keep working when the
// record moves in memory. Neither may be called once the record is gone.
#define RECORD_PROPERTY(Type, Name, member) \
  Type PEffectBase::Name() const {          \
    LUA_GET(Name);                          \
    return Data().member;                   \
  }                                         \
  void PEffectBase::Name(Type value) {      \
    LUA_SET(Name, value);                   \
    Data().member = value;                  \
  }
RECORD_PROPERTY(engine::Vec3, position, position);
RECORD_PROPERTY(engine::Quat, rotation, rotation);
RECORD_PROPERTY(float, currTime, currTime);
RECORD_PROPERTY(float, startTime, startTime);
RECORD_PROPERTY(float, endTime, endTime);
RECORD_PROPERTY(engine::Vec3, startPos, startPos);
RECORD_PROPERTY(engine::Vec3, endPos, endPos);
RECORD_PROPERTY(float, initScale, initScale);
RECORD_PROPERTY(int16_t, flagBits, flags);
RECORD_PROPERTY(float, speedScale, speedScale);
RECORD_PROPERTY(int16_t, hubIdx, hubIdx);

PEffect::PEffect(const Ref<EffectDataPtr>& dataptr, BulletType type) : PEffectBase(dataptr, type) {
  LUA_CONSTRUCTOR(PEffect, dataptr, type);
}

void PEffect::InitData() {
  LUA_METHOD(InitData);
  PEffectBase::InitData();
  waitToDead_ = false;
}

void PEffect::ResetData(const Ref<BulletItem>& item, float speed, float curTime) {
  LUA_METHOD(ResetData, item, speed, curTime);
  bulletItem_ = item;
  AffectData& data = Data();
  data.type = bulletType();
  data.speedScale = speed;
  data.currTime = curTime;
  data.startTime = item->delayShowTime * speed;
  // With a delay of 0.5, a maximum of 2 and a speed of 2, the effect starts at 1 and ends at (0.5
  // + 2) * 2 = 5. A negative maximum becomes -1, no end, whatever the speed.
  data.endTime = item->maxTime < 0 ? -1 : (item->delayShowTime + item->maxTime) * speed;
  data.initPos = item->initOffect;
  data.initDir = item->initQua;
  data.initScale = item->scale;
  // Comes last, because enabling enters the delay stage and the record should be complete by then.
  Enable();
}

void PEffect::Enable() {
  LUA_METHOD(Enable);
  PEffectBase::Enable();
  SwitchState(Stage::Delay);
}
void PEffect::Disable() {
  LUA_METHOD(Disable);
  PEffectBase::Disable();
  SwitchState(Stage::Retrieve);
}
void PEffect::Destroy() {
  LUA_METHOD(Destroy);
  SwitchState(Stage::Retrieve);  // also ends an effect that never began
  // Gives the record back now, if this is called while the effect ends.
  if (index() >= 0) EffectMngr::Instance()->Retrieve(Ref<PEffect>(this));
  PEffectBase::Destroy();
}

// The emitter of an effect.

void PEffect::OnAttachHub(const Ref<PEffectHub>& hub) {
  LUA_METHOD(OnAttachHub, hub);
  Ref<PEffectHub> before = hub_;
  // The former emitter lets go first. SetOwner then clears `waitToDead_`, so a mark left by that
  // parting does not end the effect.
  if (before && before != hub) before->Detach(Ref<PEffect>(this));
  SetOwner(hub);
}

void PEffect::SetOwner(const Ref<PEffectHub>& hub) {
  LUA_METHOD(SetOwner, hub);
  // Both name the same emitter now, but a detachment empties `hub_` alone, so IsShooterGone can
  // still ask about the shooter.
  hub_ = shooter_ = hub;
  waitToDead_ = false;
  UpdateHubIndex(hub->dataptr);
}

void PEffect::UpdateHubIndex(const Ref<HubDataPtr>& newPtr) {
  LUA_METHOD(UpdateHubIndex, newPtr);
  if (!dataptr) return;  // the effect has ended
  Data().hubIdx = newPtr->index();
  // The new reference is taken before the old one is given back. If both are the same record, it
  // is thus never without references in between.
  newPtr->IncRef();
  Ref<HubDataPtr> old = std::exchange(hubData_, newPtr);
  if (old) EffectMngr::Instance()->Retrieve(old);
}

void PEffect::OnDetachHub() {
  LUA_METHOD(OnDetachHub);
  // `hubData_` is kept, so the effect can go on reading the emitter's record until it ends.
  hub_ = none;
  waitToDead_ = true;
}

bool PEffect::IsShooterGone() const {
  LUA_METHOD(IsShooterGone);
  Ref<PEffectHub> shooter = shooter_;
  return !shooter || !shooter->isEnable();
}

const HubData& PEffect::Hub() const {
  // Stands in when there is no emitter's record: no rotation, no offset and scales of 1, so
  // results stay as they are when multiplied by them. The raw pointer is tested too, since a store
  // that is cleared leaves its handles without records.
  static const HubData nobody{.soldierRot = engine::Quat::identity,
                              .soldierMat = engine::Mat4::identity,
                              .effectScale = 1,
                              .initScale = 1};
  return hubData_ && hubData_->rawPtr ? hubData_->dataptr() : nobody;
}

float PEffect::effectScale() const { LUA_GET(effectScale, Hub().effectScale); }
engine::Quat PEffect::soliderRot() const { LUA_GET(soliderRot, Hub().soldierRot); }

// What an effect does in each frame.

void PEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // An effect that has not begun stays idle, unless its emitter has left it. Then it goes on to
  // the test below, which ends it.
  if (!dataptr || (curStage_ == Stage::INIT && !waitToDead_)) return;
  if (curStage_ == Stage::Retrieve) return OnRetrieve();  // finishes an end that has failed halfway
  Ref<PEffectHub> hub = hub_;
  // The emitter sets the pace of the clock while there is one; afterwards the plain frame time
  // does.
  Data().currTime += hub ? hub->scaleTime() : deltaTime;
  if (!hub && waitToDead_ && IsCanRetrieve()) return SwitchState(Stage::Retrieve);
  bool stays = Data().endTime < 0 || bulletType() == BulletType::lastingEffect;
  // When the effect began, too many models may have shown for its own to come.
  if (stays && curStage_ == Stage::Showing && !actor) ActorToShow();
  bool lacksLoop =
      curStage_ == Stage::Showing && bulletItem_ && bulletItem_->isLoop && !effectAudio;
  lacksLoop ? ShowingSound() : HangSound();  // battles may be heard again
  RushStage();
}

void PEffect::RushStage() {
  LUA_METHOD(RushStage);
  // The tests follow one another, so one tick can do both. With a start of 1 and an end of 5, a
  // clock that jumps from 0.9 to 5.2 shows the effect and ends it at once.
  if (curStage_ == Stage::Delay && IsArriveStartTime()) {
    SwitchState(CheckEndIsZero() ? Stage::Retrieve : Stage::Showing);
  }
  if (curStage_ != Stage::Showing) return;
  IsArriveEndTime() ? ShowToEnd() : TickLogic();
}

void PEffect::SwitchState(Stage stage) {
  LUA_METHOD(SwitchState, stage);
  if (stage == curStage_ || !dataptr) return;
  // Set before the work of the stage, so that a nested call for the same stage returns above and
  // does not repeat it.
  curStage_ = stage;
  if (stage == Stage::Retrieve) return OnRetrieve();
  if (stage != Stage::Showing) return OnDelay();
  OnShowing();
  if (curStage_ != stage) return;  // the hit has let a rule end the effect
  ActorToShow();
  ShowingSound();
}

void PEffect::OnRetrieve() {
  LUA_METHOD(OnRetrieve);
  // Keeps the effect alive to the last line, even if the emitter drops its reference in Detach.
  // Tick may call this again after a failure, so each step copes with having been done: the
  // emitter's record, for one, is taken out of its field before it goes back.
  Ref<PEffect> self(this);
  Ref<EffectMngr> effects = EffectMngr::Instance();
  StopShowing();
  if (Ref<PEffectHub> hub = hub_) hub->Detach(self);
  if (Ref<HubDataPtr> record = std::exchange(hubData_, none)) effects->Retrieve(record);
  bulletItem_ = none;
  if (dataptr) InitData();  // a rule may have just given the record back
  effects->Retrieve(self);
}

// What most kinds of effects do.

void PEffect::OnDelay() {
  LUA_METHOD(OnDelay);
  StopShowing();
}
bool PEffect::IsArriveStartTime() const {
  LUA_METHOD(IsArriveStartTime);
  return Data().currTime >= Data().startTime;
}
bool PEffect::CheckEndIsZero() const {
  LUA_METHOD(CheckEndIsZero);
  return false;
}
void PEffect::TickLogic() { LUA_METHOD(TickLogic); }

bool PEffect::IsArrive() const {
  LUA_METHOD(IsArrive);
  engine::Vec3 way = Data().endPos - Data().position;
  // Both sides are squared, which saves a root.
  return dot(way, way) < GetEnmyHitDist();
}

float PEffect::GetEnmyHitDist() const {
  LUA_METHOD(GetEnmyHitDist);
  // The reach grows with the speed, so that a fast missile does not leap over its target between
  // two frames. A radius of 1, a speed of 20 and a scale of 1 give 1.6, squared 2.56, and 2.86
  // with the margin: a hit within about 1.69. Needs `bulletItem_`, which is gone after the end.
  float reach = Hub().enmyRadius + bulletItem_->speed * Data().speedScale * 0.03f;
  return reach * reach + 0.3f;
}

bool PEffect::IsArriveEndTime() const {
  LUA_METHOD(IsArriveEndTime);
  // The sign is tested first, as any clock from 0 on would be past an end of -1.
  return Data().endTime >= 0 && Data().currTime >= Data().endTime;
}

void PEffect::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  SwitchState(Stage::Retrieve);
}

// Whether an effect without an emitter may end now. One that shows for a limited time
// ends by itself.
bool PEffect::IsCanRetrieve() const {
  LUA_METHOD(IsCanRetrieve);
  // An effect that is showing with a maximum of 2 seconds yields false and runs on to its end
  // time. One still in its delay, or with a negative maximum, yields true and ends in this tick.
  return curStage_ != Stage::Showing || !bulletItem_ || bulletItem_->maxTime < 0 ||
         bulletItem_->bulletType == BulletType::lastingEffect;
}

PEffect::Stage PEffect::curStage() const { LUA_GET(curStage, curStage_); }
Ref<BulletItem> PEffect::GetConfig() const {
  LUA_METHOD(GetConfig);
  return bulletItem_;
}

}  // namespace client::Parallal
