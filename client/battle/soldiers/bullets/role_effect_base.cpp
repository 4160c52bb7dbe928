/*
 * Leads a bullet through its stages: it waits for its start time, shows until its end time, and
 * then rests until it is given back. ResetData and Begin set the times, Tick moves the clock, and
 * RushStage alone decides when to go from one stage to the next. The model is loaded at the first
 * showing and may arrive later, so SetTargetShow runs at changes of stage and again from the
 * manager's queue. Receive ends a use at any stage, and the model stays for the next use.
 */
#include "client/battle/soldiers/bullets/role_effect_base.h"

#include "client/battle/soldiers/bullets/role_anim_effect_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

// How a bullet lives, and its model. What the kinds of bullets build their flights of
// is in role_effect_flight.cpp.

namespace client {

RoleEffectBase::RoleEffectBase(BulletType type) : type_(type) {
  LUA_CONSTRUCTOR(RoleEffectBase, type);
}
BulletType RoleEffectBase::showType() const { LUA_GET(showType, type_); }

void RoleEffectBase::ResetData(const Ref<RoleAnimEffect>& effect, const Ref<BulletItem>& item,
                               float speed, float time) {
  LUA_METHOD(ResetData, effect, item, speed, time);
  effectC_ = effect;
  bulletItem_ = item;
  isLockEndPos_ = false;
  // Has to come before Begin, which may show the bullet at once if its start time has passed.
  InitStartPos();
  // A negative end means none. A delay of 0.5, a maxTime of 2 and a speed of 2 give a start at 1
  // and an end at 5.
  float end = item->maxTime < 0 ? -1 : (item->delayShowTime + item->maxTime) * speed;
  Begin(item->objPath, item->delayShowTime * speed, end, time);
}

void RoleEffectBase::Begin(const std::string& path, float start, float end, float time) {
  LUA_METHOD(Begin, path, start, end, time);
  objPath = path;
  startTime_ = start;
  endTime_ = end;
  currTime_ = time;
  curState = static_cast<int>(ShowStage::Dealy);
  RushStage();
}

void RoleEffectBase::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Receive leaves the clock at -1, and a limit of -0.5 avoids comparing floats for equality.
  if (currTime_ < -0.5f) return;  // the effect was given back
  // Taken before the stage can change, so that Update can tell a bullet that has just ended.
  lastState_ = curState;
  DynamicActor::Tick(deltaTime);
  currTime_ += deltaTime;
  RushStage();
}

void RoleEffectBase::RushStage() {
  LUA_METHOD(RushStage);
  // With a start of 1 and an end of 5, the bullet waits at 0.9, appears at the first step from 1
  // on, and ends past 5. The end is checked before the showing, so a jump from 0.9 to 5.1 ends it
  // without showing it.
  if (showStage() == ShowStage::Reveive || currTime_ < startTime_) return;
  if (endTime_ >= 0 && currTime_ > endTime_) return ShowToEnd();
  if (showStage() == ShowStage::Showing) return TickUpdate();
  curState = static_cast<int>(ShowStage::Showing);
  LoadBulletRes();
  DealyToShowing();
}

void RoleEffectBase::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  CaculateTransData();
  SetTargetShow(true, false);
}
void RoleEffectBase::TickUpdate() { LUA_METHOD(TickUpdate); }

void RoleEffectBase::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  End();
}
void RoleEffectBase::End() {
  LUA_METHOD(End);
  curState = static_cast<int>(ShowStage::Reveive);
  SetTargetShow(false, true);
}

void RoleEffectBase::SetLockEndPos() {
  LUA_METHOD(SetLockEndPos);
  isLockEndPos_ = true;
  effectC_ = none;
}
bool RoleEffectBase::IsLocked() const {
  LUA_METHOD(IsLocked);
  return isLockEndPos_;
}

bool RoleEffectBase::IsIdleOrEndless() const {
  LUA_METHOD(IsIdleOrEndless);
  // A bullet that still waits for its start counts as idle, so an emitter that changes its clip
  // cancels shots not yet fired.
  return showStage() != ShowStage::Showing || endTime_ < 0;
}
bool RoleEffectBase::IsCanReveiveIm() const {
  LUA_METHOD(IsCanReveiveIm);
  return IsIdleOrEndless();
}

void RoleEffectBase::Receive() {
  LUA_METHOD(Receive);
  effectC_ = none;
  engine::guarded("RoleEffectBase", [&] { End(); });  // the effect goes back even if its end fails
  currTime_ = -1;
  isLockEndPos_ = false;
  // Empties the handles that emitters hold, so an old owner can't touch the bullet once the pool
  // has handed it to another.
  ++Life;
  transAgent->Init();
  auto effects = RoleAnimEffectManager::InstanceIfAlive();
  // Comes last, because from here on the pool may give the bullet out again and its state must be
  // reset by then.
  if (effects) effects->ReceiveSkillShowItem(Ref<RoleEffectBase>(this));
}

void RoleEffectBase::ReceiveForce() {
  LUA_METHOD(ReceiveForce);
  Receive();
}

void RoleEffectBase::Destroy() {
  LUA_METHOD(Destroy);
  // Comes before Receive, since ReceiveSkillShowItem asks IsDestroyed() to keep the bullet out of
  // its pool.
  DynamicActor::Destroy();
  Receive();  // ends the effect; a destroyed one isn't reused
  if (showTrans_) engine::destroy(showTrans_->object());
  particleSystems_.clear();
  model_.Release();
}

RoleEffectBase::ShowStage RoleEffectBase::showStage() const {
  LUA_GET(showStage);
  return static_cast<ShowStage>(curState);
}
std::string RoleEffectBase::GetAseetName() const {
  LUA_METHOD(GetAseetName);
  return objPath;
}

// The model of a bullet.

void RoleEffectBase::LoadBulletRes() {
  LUA_METHOD(LoadBulletRes);
  // The loaded model outlives a single use, so a pooled bullet doesn't load it again.
  if (!model_ && !objPath.empty()) model_.Load(objPath, this, &RoleEffectBase::OnLoaded);
}

bool RoleEffectBase::OnLoaded(const Ref<engine::Template>& model) {
  LUA_METHOD(OnLoaded, model);
  auto effects = RoleAnimEffectManager::InstanceIfAlive();
  if (!model || !effects) return true;  // a missing model isn't asked for again
  auto root = engine::createObject("skillEffect", effects->GetRoot()->object());
  showTrans_ = root->transform();
  GameUtility::InstanceNodeObject(model, showTrans_, "");
  for (const auto& system : root->allInChildren<engine::Emitter>(true)) {
    particleSystems_.push_back(system);
  }
  transAgent->SyncTRS(showTrans_, true);
  effects->AppendShow(Ref<RoleEffectBase>(this));
  return true;
}

void RoleEffectBase::SmartShow() {
  LUA_METHOD(SmartShow);
  // The bullet may have ended while its model waited in the queue. The model is then hidden and
  // cleared.
  bool shows = showStage() == ShowStage::Showing;
  SetTargetShow(shows, !shows);
}

void RoleEffectBase::SetTargetShow(bool show, bool clear) {
  LUA_METHOD(SetTargetShow, show, clear);
  // A stop without clear keeps the object active, so particles already in the air can fade out.
  if (showTrans_) showTrans_->object()->setActive(show || !clear);  // also hides its meshes
  for (const Weak<engine::Emitter>& watched : particleSystems_) {
    Ref<engine::Emitter> system = watched;
    if (!system) continue;
    show ? system->play(false) : system->stop(false, clear);
  }
  Ref<RoleAnimEffect> effect = effectC_;
  if (show && effect && showTrans_) {
    // Set at each showing, since a pooled model may last have served an emitter with another
    // layer.
    GameUtility::SetAllLayer(showTrans_->object(), effect->currLayer);
  }
}

void RoleEffectBase::Update() {
  LUA_METHOD(Update);
  // In the frame in which a bullet ends, lastState_ still holds the earlier stage, so it gets one
  // last Update. After a further Tick in the ended stage it gets none.
  bool hasEnded = showStage() == ShowStage::Reveive && lastState_ == curState;
  if (!hasEnded) DynamicActor::Update();
}

Ref<engine::Transform> RoleEffectBase::Root() const { LUA_GET(Root, showTrans_); }
bool RoleEffectBase::RootIsValid() const { LUA_GET(RootIsValid, static_cast<bool>(showTrans_)); }
int16_t RoleEffectBase::index() const { LUA_GET(index, index_); }
void RoleEffectBase::index(int16_t slot) {
  LUA_SET(index, slot);
  index_ = slot;
}

}  // namespace client
