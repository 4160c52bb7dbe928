/*
 * Shows marks on armies, castles and the ground, in two separate ways. Rings of type `Human` exist
 * once for each uid in `myArmSelect_` and return to a pool when closed; for other types one effect
 * each lies in `selectEffectDict_` and is moved from target to target. `bearers_` records who
 * currently bears such a shared effect, and hiding by uid, closing selections and ticking go by
 * that record. Effects that close themselves and ground marks aren't entered there. LateUpdate
 * lets effects hide with their army and then ticks those in use.
 */
#include "client/battle/armies/actor_select_effect_manager.h"

#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/rcastle.h"
#include "client/core/manager_bodies.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Ease;
using engine::Repeat;
using engine::Transform;
using engine::Vec3;

namespace {

constexpr int64_t nobody = -1;

}  // namespace

void ActorSelectEffectManager::Show(SelectType type, int64_t uid, const Ref<Transform>& parent,
                                    const std::string& path, float scale,
                                    const Delegate<void()>& callback) {
  LUA_METHOD(Show, type, uid, parent, path, scale, callback);
  if (type == SelectType::Human) return ShowRing(uid, parent, path, scale);
  // A new selection replaces the old one whatever its type, so the others are closed before this
  // one is shown.
  if (IsSelection(type)) CloseAll();
  Ref<SelectEffect> effect = GetEffect(type, path);
  effect->SetParent(parent);
  effect->SetTargetId(uid);
  effect->Show(scale);
  // An effect that closes itself gets no entry in `bearers_`, so LateUpdate doesn't tick it.
  if (ClosesItself(type)) return effect->ShowAutoClose();
  bearers_[type] = uid;
}

void ActorSelectEffectManager::ShowRing(int64_t uid, const Ref<Transform>& parent,
                                        const std::string& path, float scale) {
  LUA_METHOD(ShowRing, uid, parent, path, scale);
  // An army that has its ring keeps it as it is; a new path or scale is ignored until the ring is
  // closed.
  if (myArmSelect_.contains(uid)) return;
  Ref<SelectEffect> ring;
  if (myArmSelectPool_.empty()) {
    ring = CreatNewEffect(SelectType::Human, path);
  } else {
    ring = myArmSelectPool_.back();
    myArmSelectPool_.pop_back();
    // A ring from the pool may have served with another model, so it is told the path that is
    // wanted now.
    ring->TakeModel(path);
  }
  ring->SetParent(parent);
  ring->SetTargetId(uid);
  ring->Show(scale);
  myArmSelect_[uid] = ring;
}

void ActorSelectEffectManager::ShowTerrainEffect(SelectType type, const std::string& path,
                                                 Vec3 position, float start, float end,
                                                 float duration) {
  LUA_METHOD(ShowTerrainEffect, type, path, position, start, end, duration);
  Ref<SelectEffect> effect = GetEffect(type, path);
  bearers_.erase(type);  // the mark stays when its former bearer goes
  // A ground mark has no target to hang on. Root lies far aside, so the mark needs the position
  // that is set at the end.
  effect->SetParent(Root());
  effect->SetTargetId(nobody);
  effect->Show(start, end, duration, none, Ease::OutBack, Repeat::Restart, 0);
  effect->SetPos(position);
}

void ActorSelectEffectManager::PlayTweenByType(SelectType type, float start, float end,
                                               float duration, float breathScale,
                                               float breathDuration) {
  LUA_METHOD(PlayTweenByType, type, start, end, duration, breathScale, breathDuration);
  Ref<SelectEffect> effect = FindEffect(type);
  if (!effect) return;
  // Runs after the first tween, which goes from 1.2 to 0.4, and swings between 0.4 and 0.6 from
  // there, so the scale doesn't jump. The closure captures a plain pointer and so adds no
  // reference of its own to the effect.
  Delegate<void()> breathe{effect, [of = effect.get()] {
                             of->PlayTweenScale(0.4f, 0.6f, 1, none, Ease::Linear, Repeat::Yoyo,
                                                -1);
                           }};
  effect->PlayTweenScale(1.2f, 0.4f, 0.2f, breathe, Ease::Linear, Repeat::Restart, 0);
}

void ActorSelectEffectManager::ShowTimeBackEffect(int64_t uid, SelectType type,
                                                  const std::string& path, float scale) {
  LUA_METHOD(ShowTimeBackEffect, uid, type, path, scale);
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(uid);
  // The army is looked up only if no castle has that uid; if neither is found, nothing is shown.
  Ref<RArm> army = castle ? none : ArmManager::Instance()->GetRArmy(uid);
  if (!castle && !army) return;
  // Show gets `nobody`, so `bearers_` doesn't tie the mark to `uid`; the effect itself learns it
  // afterwards. An army's mark hangs on its target, while a castle's hangs on Root and must be
  // placed by hand.
  Show(type, nobody, castle ? Root() : army->Target(), path, scale, none);
  Ref<SelectEffect> effect = FindEffect(type);
  if (!effect) return;
  effect->SetTargetId(uid);
  if (castle) effect->SetPos(castle->transAgent->position());
}

Ref<SelectEffect> ActorSelectEffectManager::CreatNewEffect(SelectType type,
                                                           const std::string& path) {
  LUA_METHOD(CreatNewEffect, type, path);
  auto effect = New<SelectEffect>();
  // Load takes no arguments, so type and path have to be set before it. The new effect isn't
  // recorded here; that is left to the caller.
  effect->type = type;
  effect->path = path;
  effect->Load();
  return effect;
}

Ref<SelectEffect> ActorSelectEffectManager::FindEffect(SelectType type) const {
  LUA_METHOD(FindEffect, type);
  const Ref<SelectEffect>* found = selectEffectDict_.find(type);
  return found ? *found : none;
}
Ref<SelectEffect> ActorSelectEffectManager::GetEffect(SelectType type, const std::string& path) {
  LUA_METHOD(GetEffect, type, path);
  Ref<SelectEffect> effect = FindEffect(type);
  // The first use of a type creates its effect; later uses keep the object and only change its
  // model.
  if (!effect) return selectEffectDict_[type] = CreatNewEffect(type, path);
  effect->TakeModel(path);
  return effect;
}

// One uid may bear marks of several types, so the search doesn't end at the first. Rings aren't
// among them; CloseArmSlelectEffect closes those.
void ActorSelectEffectManager::HideByUID(int64_t uid) {
  LUA_METHOD(HideByUID, uid);
  for (const auto& [type, bearer] : bearers_) {
    if (bearer == uid) HideByType(type);
  }
}

// The effect stays in the dictionary, hidden, and GetEffect hands it out again for the next
// target.
void ActorSelectEffectManager::HideByType(SelectType type) {
  LUA_METHOD(HideByType, type);
  bearers_.erase(type);
  if (Ref<SelectEffect> effect = FindEffect(type)) effect->Hide();
}

void ActorSelectEffectManager::CloseAll() {
  LUA_METHOD(CloseAll);
  for (const auto& [type, bearer] : bearers_) {
    if (IsSelection(type)) HideByType(type);
  }
}

OrderedMap<int64_t, SelectType> ActorSelectEffectManager::showItem() const {
  LUA_GET(showItem);
  OrderedMap<int64_t, SelectType> shown;
  // Turns the record round, so a bearer with several marks keeps only the last type: if two types
  // are borne by 7, the map has one entry for 7. Rings aren't included.
  for (const auto& [type, bearer] : bearers_) shown[bearer] = type;
  return shown;
}

void ActorSelectEffectManager::CloseArmSlelectEffect(int64_t armId) {
  LUA_METHOD(CloseArmSlelectEffect, armId);
  const Ref<SelectEffect>* found = myArmSelect_.find(armId);
  if (!found) return;
  // A reference of its own is needed, because erasing the entry destroys the one that `found`
  // points to.
  Ref<SelectEffect> ring = *found;
  myArmSelect_.erase(armId);
  ring->Hide();
  myArmSelectPool_.push_back(ring);
}

// Takes the marks off an object that gives them up. The first two calls deal with its ring and its
// recorded marks; the loop also finds effects that `bearers_` doesn't know, by the object or by
// the uid. Without an object only the uid counts.
void ActorSelectEffectManager::ReceiveFrom(int64_t uid, const Ref<Transform>& object) {
  LUA_METHOD(ReceiveFrom, uid, object);
  CloseArmSlelectEffect(uid);
  HideByUID(uid);
  for (const auto& [type, effect] : selectEffectDict_) {
    bool isHere = object && effect->IsShowing(object);
    if (isHere || effect->Marks(uid)) effect->SetUIHide();
  }
}

Ref<Transform> ActorSelectEffectManager::Root() {
  LUA_GET(Root);
  constexpr Vec3 aside{-1000, -1000, 0};
  // The root is made when it is first needed, and the same one is returned from then on.
  if (root_) return root_;
  root_ = engine::createKept("SelectEffect")->transform();
  root_->setPosition(aside);
  return root_;
}

void ActorSelectEffectManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  // This goes through all shared effects, also those without a bearer, whereas only rings and
  // borne effects are ticked. An effect thus gets the chance to hide before its tick.
  for (const auto& [type, effect] : selectEffectDict_) effect->HideWithArmy();
  for (const auto& [uid, ring] : myArmSelect_) {
    ring->HideWithArmy();
    ring->Tick();
  }
  for (const auto& [type, bearer] : bearers_) {
    if (Ref<SelectEffect> effect = FindEffect(type)) effect->Tick();
  }
}

void ActorSelectEffectManager::Destroy() {
  LUA_METHOD(Destroy);
  bearers_.clear();
  for (const auto& [uid, ring] : myArmSelect_) ring->Destroy();
  for (const auto& [type, effect] : selectEffectDict_) effect->Destroy();
  // Rings in the pool are in neither map, so they have to be destroyed separately.
  for (const Ref<SelectEffect>& ring : myArmSelectPool_) ring->Destroy();
  myArmSelect_.clear();
  selectEffectDict_.clear();
  myArmSelectPool_.clear();
  // The root goes last, since effects may still hang on it until they are destroyed.
  if (root_) engine::destroy(root_->object());
}

}  // namespace client

template class client::ManagerBase<client::ActorSelectEffectManager>;
template class client::ModuleManager<client::ActorSelectEffectManager>;
