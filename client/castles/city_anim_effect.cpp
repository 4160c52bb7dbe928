/*
 * Aims a city's attack at one enemy soldier and keeps the effect's target position up to date with
 * him. The aim lives in parentAgent_, which InitObj sets up from the city's transform and which
 * then turns on its own, so InitObj has to come before the ticks. Tick looks for a soldier
 * whenever none is held, and registers the effect with him. His callbacks then either refresh the
 * position or drop him, and after a drop the next soldier found restarts an interrupted attack.
 */
#include "client/castles/city_anim_effect.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec3;

CityAnimEffect::CityAnimEffect() { LUA_CONSTRUCTOR(CityAnimEffect); }

void CityAnimEffect::InitObj(const Ref<Transform>& parent, Vec3 offect) {
  LUA_METHOD(InitObj, parent, offect);
  // A reused effect may still have its object below the former city, so that one goes before a new
  // one is made.
  if (roleAnimParent_) engine::destroy(roleAnimParent_->object());
  parent_ = parent;
  roleAnimParent_ = engine::createObject("cityEffect", parent->object())->transform();
  roleAnimParent_->setLocalPosition(offect);
  parentAgent_->position(parent->position());
  parentAgent_->rotation(parent->rotation());
  parentAgent_->localScale(parent->localScale());
  InitTrans(parentAgent_, 1);
}
void CityAnimEffect::InitEnmyUid(int64_t uid, int64_t enmyUid) {
  LUA_METHOD(InitEnmyUid, uid, enmyUid);
  uid_ = uid;
  enmyUid_ = enmyUid;
  InitArmId(uid);
}
void CityAnimEffect::PlayAnim() {
  LUA_METHOD(PlayAnim);
  constexpr float cycle = 3;  // seconds that one attack takes
  ChangeAnim(AnimType::Attack, cycle, engine::Random::range(0.0f, cycle), 1, 1);
}
void CityAnimEffect::ChangeMainEnemy(int64_t uid) {
  LUA_METHOD(ChangeMainEnemy, uid);
  // The old soldier has to go first, as FindEnmySolider returns early while one is held. The
  // running attack isn't marked as interrupted, so it goes on with the new army's soldier.
  LeaveSoldier();
  enmyUid_ = uid;
}

// What the firing city does in each frame

void CityAnimEffect::PreTick() {
  LUA_METHOD(PreTick);
  // Only the position follows the city. Copying the rotation too would undo the aim in each frame.
  if (parent_) parentAgent_->position(parent_->position());
}
void CityAnimEffect::Tick() {
  LUA_METHOD_N(2, Tick);
  constexpr float closeEnough = 3;  // degrees by which the aim may be off
  if (!RootIsValid()) return;
  if (!enmyObj_) FindEnmySolider();
  // Without a soldier the city turns to the direction of its fight, and the search is repeated in
  // the next Tick.
  if (!enmyObj_) return TurnTo(FightManager::Instance()->GetFrightDir(uid_));
  Vec3 way = enmyObj_->GetPosition() - parentAgent_->position();
  // The height is left out, so that the aim turns sideways but never tilts.
  Vec3 direction = engine::normalized(Vec3{way.x, 0, way.z});
  if (engine::angle(parentAgent_->forward(), direction) > closeEnough) TurnTo(direction);
}
void CityAnimEffect::AfterTick() { LUA_METHOD(AfterTick); }

void CityAnimEffect::TurnTo(Vec3 direction) {
  LUA_METHOD(TurnTo, direction);
  constexpr float turn = 0.08f;  // share of the remaining turn in a frame
  float share = engine::approach(turn, engine::Time::delta());
  // The share is taken of what remains, so the turn slows towards its end: at 0.08, 50 degrees
  // shrink to 46, then to about 42.3.
  parentAgent_->forward(engine::slerp(parentAgent_->forward(), direction, share));
}

// The soldier at whom the city aims

void CityAnimEffect::FindEnmySolider() {
  LUA_METHOD(FindEnmySolider);
  constexpr int firstGroup = 0;
  if (enmyObj_) return;
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(enmyUid_);
  Ref<Soldier> enemy = army ? army->IsCanMakeEnmy(firstGroup) : none;
  if (!enemy || !enemy->IsEnable()) return;  // a soldier who has gone never tells that he is lost
  enmyObj_ = enemy;
  Ref<CityAnimEffect> self(this);
  // The effect is passed twice because it listens in two roles, for the soldier's loss and for his
  // moves. LeaveSoldier has to undo both.
  enemy->ResignDisAbleAndChangeAction(self, self);
  SetEnumPos();
  // Restarts only an attack that a lost target broke off. The first soldier found doesn't start
  // one; that is left to PlayAnim.
  if (std::exchange(hasLostTarget_, false)) PlayAnim();
}

void CityAnimEffect::SetEnumPos() {
  LUA_METHOD(SetEnumPos);
  SetEnmyPos(enmyObj_ ? enmyObj_->GetPosition() : FightManager::Instance()->GetEnmyPos(uid_), 0, 0);
}
Vec3 CityAnimEffect::GetEnmyPos() const {
  LUA_METHOD(GetEnmyPos);
  // Without a soldier this is the zero vector, whereas SetEnumPos falls back to the fight's enemy
  // position.
  return enmyObj_ ? enmyObj_->GetPosition() : Vec3();
}

void CityAnimEffect::TargetDisAble() {
  LUA_METHOD(TargetDisAble);
  enmyObj_ = none;
  // A city that wasn't attacking must not begin to when its next target is found.
  hasLostTarget_ = anim == AnimType::Attack;
  SetRoleAnimEndLock();
}
void CityAnimEffect::TargetPosChange(Vec3 pos) {
  LUA_METHOD(TargetPosChange, pos);
  // The position passed in is not used; SetEnumPos reads it from the soldier held.
  SetEnumPos();
}
void CityAnimEffect::LeaveSoldier() {
  LUA_METHOD(LeaveSoldier);
  // Emptied before signing off, so a second call, as from Destroy after Recieve, does nothing.
  Ref<Soldier> soldier = std::exchange(enmyObj_, none);
  if (!soldier) return;
  Ref<CityAnimEffect> self(this);
  soldier->UnResignDisAbleAndChangeAction(self, self);
}

// End of the city's effect

void CityAnimEffect::Recieve() {
  LUA_METHOD(Recieve);
  RoleAnimEffect::Recieve();
  // The soldier must not go on calling an effect that has been handed back. roleAnimParent_ is
  // left alone here, for the next InitObj or Destroy to clear.
  LeaveSoldier();
  parent_ = none;
  hasLostTarget_ = false;
}
void CityAnimEffect::Destroy() {
  LUA_METHOD(Destroy);
  RoleAnimEffect::Destroy();
  // The reference is weak, so if the object is already gone there is nothing left to destroy.
  if (Ref<Transform> root = std::exchange(roleAnimParent_, none).lock()) {
    engine::destroy(root->object());
  }
  LeaveSoldier();
  parent_ = none;
}

Ref<Transform> CityAnimEffect::Root() const { LUA_GET(Root, roleAnimParent_); }
bool CityAnimEffect::RootIsValid() const {
  LUA_GET(RootIsValid);
  return static_cast<bool>(roleAnimParent_);
}

}  // namespace client
