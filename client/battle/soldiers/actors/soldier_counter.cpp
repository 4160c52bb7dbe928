/*
 * Keeps the accounts of one role's models: how many are in use, which lie unused, who holds the
 * others and who waits. A model counts from increase until Enqueue takes it back, so a fading one
 * still uses up the limit. Dequeue and the user lists leave that count alone, so callers must pair
 * the calls themselves. When models run short, other players' soldiers lose theirs before the
 * player's own do. Sweep and Recover also release the loaded asset once no model is in use or
 * unused.
 */
#include "client/battle/soldiers/actors/soldier_counter.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "client/assets/awaited_assets.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/core/logger.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

using engine::SceneObject;
using engine::toInt;

constexpr float crowded = 0.75f;  // share of the limit at which a role counts as crowded
constexpr int effectLevels = 6;   // levels of crowding below that share of the limit

// Rounds up, so a small share still takes something: 0.3 of 5 models is 1.5, which gives 2.
int ShareOf(size_t count, float factor) {
  return toInt(std::ceil(factor * static_cast<float>(count)));
}

// Takes the models of the first `count` users back. Even a user whose call fails leaves the list.
void TakeBack(std::map<int, Ref<IModelRecovery>>& users, int count) {
  // Copied first, because AutoRecovery may change the list while it is being walked. The copies
  // also keep the users alive until their turn. A count of zero or less takes nobody.
  std::vector<std::pair<int, Ref<IModelRecovery>>> taken;
  for (auto& [uid, user] : users) {
    if (static_cast<int>(taken.size()) >= count) break;
    taken.emplace_back(uid, user);
  }
  for (auto& [uid, user] : taken) {
    if (!users.erase(uid)) continue;  // the user gave his model back meanwhile
    engine::guarded("SoldierManager", [&] { user->AutoRecovery(); });
  }
}

}  // namespace

SoldierManager::SoldierCounter::SoldierCounter(int maxCount) : MAX_COUNT(maxCount) {
  LUA_CONSTRUCTOR(SoldierCounter, maxCount);
}

bool SoldierManager::SoldierCounter::Idle() const {
  LUA_METHOD(Idle);
  return useCount < MAX_COUNT;
}
void SoldierManager::SoldierCounter::increase() {
  LUA_METHOD(increase);
  ++useCount;
}
void SoldierManager::SoldierCounter::decrease() {
  LUA_METHOD(decrease);
  --useCount;
}

void SoldierManager::SoldierCounter::Enqueue(const Ref<SceneObject>& go) {
  LUA_METHOD(Enqueue, go);
  decrease();
  // The count has gone down even if the model was destroyed, which otherwise would take up a place
  // within the limit for good.
  if (go) queue_.emplace_back(go);
}
Ref<SceneObject> SoldierManager::SoldierCounter::Dequeue() {
  LUA_METHOD(Dequeue);
  // The queue holds weak references, so entries whose object is gone are thrown away until a
  // living one turns up. useCount stays as it is.
  while (!queue_.empty()) {
    Ref<SceneObject> body = queue_.front();
    queue_.pop_front();
    if (body) return body;
  }
  return none;
}

// Loads of the role's model.

Ref<SoldierManager::SoldierLoader> SoldierManager::SoldierCounter::DequeueLoader() {
  LUA_METHOD(DequeueLoader);
  Ref<SoldierLoader> loader = idleLoaders_.empty() ? New<SoldierLoader>() : idleLoaders_.back();
  if (!idleLoaders_.empty()) idleLoaders_.pop_back();
  // A reused loader gets a fresh ID too, so the ID stands for one load and not for the object.
  loader->ID = MakeLoadrID();
  busyLoaders_.push_back(loader);
  return loader;
}
void SoldierManager::SoldierCounter::EnqueueLoader(const Ref<SoldierLoader>& loader) {
  LUA_METHOD(EnqueueLoader, loader);
  // Only a busy loader becomes idle, so returning one twice can't put it into the idle list twice.
  if (std::erase(busyLoaders_, loader) > 0) idleLoaders_.push_back(loader);
}
int SoldierManager::SoldierCounter::GetLoadingCount() const {
  LUA_METHOD(GetLoadingCount);
  return static_cast<int>(busyLoaders_.size());
}
int SoldierManager::SoldierCounter::ShownCount() const {
  LUA_METHOD(ShownCount);
  return useCount - static_cast<int>(freeDict_.size() + selfFreeDict_.size());
}
int SoldierManager::SoldierCounter::MakeModelLoadrID() {
  LUA_METHOD(MakeModelLoadrID);
  return baseModelLoaderID_++;
}
int SoldierManager::SoldierCounter::MakeLoadrID() {
  LUA_METHOD(MakeLoadrID);
  return baseLoaderID_++;
}

bool SoldierManager::SoldierCounter::CountRef(const Ref<SoldierLoader>& loader,
                                              const Ref<engine::Entity>& obj) {
  LUA_METHOD(CountRef, loader, obj);
  // assetRefCount serves as a mark that the asset is held. A later loader gets false and keeps its
  // own asset.
  if (assetRefCount > 0) return false;
  assetRefCount = 1;
  asset_ = std::move(loader->asset);
  origin_ = obj;
  return true;
}
void SoldierManager::SoldierCounter::ClearAssetRef() {
  LUA_METHOD(ClearAssetRef);
  asset_.Release();
  origin_ = none;
  assetRefCount = 0;
}
Ref<engine::Entity> SoldierManager::SoldierCounter::Origin() const {
  LUA_METHOD(Origin);
  return origin_;
}

// Who has a model, and who waits for one.

void SoldierManager::SoldierCounter::AddSelf(int uid, const Ref<IModelRecovery>& hide) {
  LUA_METHOD(AddSelf, uid, hide);
  selfDict_[uid] = hide;
}
void SoldierManager::SoldierCounter::AddOther(int uid, const Ref<IModelRecovery>& hide) {
  LUA_METHOD(AddOther, uid, hide);
  hideDict_[uid] = hide;
}
void SoldierManager::SoldierCounter::MarkFree(int id, const Ref<IModelRecovery>& modelRecovery,
                                              bool isMyself) {
  LUA_METHOD(MarkFree, id, modelRecovery, isMyself);
  // The user only moves to a fading list. useCount doesn't change, since his model is still on
  // show.
  hideDict_.erase(id);
  selfDict_.erase(id);
  (isMyself ? selfFreeDict_ : freeDict_)[id] = modelRecovery;
}
void SoldierManager::SoldierCounter::Free(int id) {
  LUA_METHOD(Free, id);
  for (Users* users : {&hideDict_, &freeDict_, &selfDict_, &selfFreeDict_}) users->erase(id);
}

void SoldierManager::SoldierCounter::ForceFree() {
  LUA_METHOD(ForceFree);
  if (hideDict_.empty()) return TakeBack(freeDict_, 1);
  // A copy, not a reference: the entry is erased below, but the soldier is needed after that.
  auto [uid, user] = *hideDict_.begin();
  auto soldier = refCast<Soldier>(user);
  if (!soldier) return TakeBack(hideDict_, 1);
  hideDict_.erase(uid);
  soldier->UnBindModel(true);
  // A soldier who loses his model this way queues for another one at once.
  Wait(soldier);
}

void SoldierManager::SoldierCounter::Limit(int maxCount) {
  LUA_METHOD(Limit, maxCount);
  MAX_COUNT = maxCount;
  // Own and fading soldiers are spared, so the count may stay above the limit: with 12 in use, a
  // limit of 10 and one user in hideDict_, only one model is taken.
  for (int over = useCount - maxCount; over > 0 && !hideDict_.empty(); --over) ForceFree();
}

void SoldierManager::SoldierCounter::Wait(const Ref<Soldier>& soldier) {
  LUA_METHOD(Wait, soldier);
  // Leaving both queues first keeps him from standing in two of them, even if isMyself has changed
  // since.
  StopWaiting(soldier);
  (soldier->isMyself ? ownWithoutModel_ : withoutModel_).Add(soldier);
}
void SoldierManager::SoldierCounter::StopWaiting(const Ref<Soldier>& soldier) {
  LUA_METHOD(StopWaiting, soldier);
  ownWithoutModel_.Remove(*soldier);
  withoutModel_.Remove(*soldier);
}
Ref<Soldier> SoldierManager::SoldierCounter::TakeWaiting() {
  LUA_METHOD(TakeWaiting);
  if (awaited_) return none;
  // The player's own soldiers may take a model from others.
  bool maySome = Idle() || !hideDict_.empty();
  // At the limit an own soldier is still returned if others hold a model, which then has to be
  // freed for him. With 10 of 10 in use and 2 of them in hideDict_, he is returned, while other
  // players' soldiers must wait until Idle is true.
  if (maySome && !ownWithoutModel_.empty()) return ownWithoutModel_.Take();
  return Idle() ? withoutModel_.Take() : none;
}
void SoldierManager::SoldierCounter::AwaitModel(const std::string& path,
                                                const Ref<Soldier>& soldier) {
  LUA_METHOD(AwaitModel, path, soldier);
  if (!IsToDownload(path)) return;
  Wait(soldier);
  // One load serves all who wait, so a second soldier only joins the queue.
  if (!awaited_) awaited_.Load(path, this, [](const Ref<engine::Entity>&) { return false; });
}

// Dropping models.

void SoldierManager::SoldierCounter::DropIdle(int count) {
  LUA_METHOD(DropIdle, count);
  for (; count > 0 && !queue_.empty(); --count) {
    if (Ref<SceneObject> body = queue_.front()) engine::destroy(body);
    queue_.pop_front();
  }
}
void SoldierManager::SoldierCounter::ClearIfUnused() {
  LUA_METHOD(ClearIfUnused);
  // The models are copies of this asset, so it must stay while one is in use or kept for later.
  if (useCount == 0 && queue_.empty()) ClearAssetRef();
}

void SoldierManager::SoldierCounter::Sweep(int least, float factor) {
  LUA_METHOD(Sweep, least, factor);
  int idle = static_cast<int>(queue_.size());
  // The second bound keeps at least `least` models. With 10 idle, least 4 and factor 0.75, the
  // share is 8, but only 6 are dropped. A negative `least` counts as 0.
  if (idle > least) DropIdle(std::min(ShareOf(queue_.size(), factor), idle - std::max(least, 0)));
  ClearIfUnused();
}

void SoldierManager::SoldierCounter::Recover(float factor) {
  LUA_METHOD(Recover, factor);
  size_t all = queue_.size() + freeDict_.size() + hideDict_.size() + selfDict_.size();
  int share = ShareOf(all, factor);
  // The share is filled from unused models first, then fading ones, then those of others. With 4
  // unused, 2 fading, 5 in hideDict_ and 3 in selfDict_, a factor of 0.5 gives a share of 7: 4
  // unused, 2 fading and 1 used.
  int idle = std::min(share, static_cast<int>(queue_.size()));
  int fading = std::clamp(share - idle, 0, static_cast<int>(freeDict_.size()));
  int used = std::clamp(share - idle - fading, 0, static_cast<int>(hideDict_.size()));
  TakeBack(hideDict_, used);
  TakeBack(freeDict_, fading);
  // The queue is measured again, because models just taken back may have joined it. Own soldiers
  // pay only for what is still lacking.
  int dropped = std::min(share, static_cast<int>(queue_.size()));
  DropIdle(dropped);
  TakeBack(selfDict_, share - dropped);
  ClearIfUnused();
}

void SoldierManager::SoldierCounter::RemoveAll() {
  LUA_METHOD(RemoveAll);
  // Fades that end later would count in the next manager.
  for (Users* fading : {&freeDict_, &selfFreeDict_}) TakeBack(*fading, INT_MAX);
  // The list is emptied before the loop, so a loader that returns itself during Destroy can't
  // change what is being walked.
  for (const auto& loader : std::exchange(busyLoaders_, {})) loader->Destroy();
  idleLoaders_.clear();
  // Comes after the fades are ended, so that models they hand back are destroyed too.
  DropIdle(static_cast<int>(queue_.size()));
  origin_ = none;
}
void SoldierManager::SoldierCounter::Clear() {
  LUA_METHOD(Clear);
  ClearAssetRef();
  // Users are only forgotten, not told, and the queued models aren't destroyed. Where unused
  // models should leave the scene, RemoveAll has to come first.
  for (Users* users : {&hideDict_, &freeDict_, &selfDict_, &selfFreeDict_}) users->clear();
  queue_.clear();
  ownWithoutModel_.Clear();
  withoutModel_.Clear();
}

void SoldierManager::SoldierCounter::CalcEffectLod(int effectMaxCount) {
  LUA_METHOD(CalcEffectLod, effectMaxCount);
  // A limit of 80 gives 60 crowded models and steps of 10, so 35 in use are level 3. The level
  // isn't capped: 80 in use give 8. A tiny limit can make the step 0, which must not be divided
  // by.
  int step = toInt(static_cast<float>(MAX_COUNT) * crowded / effectLevels);
  EffectLOD = step > 0 ? useCount / step : 0;
}
int SoldierManager::SoldierCounter::Calc_Lod(int createCount) const {
  LUA_METHOD(Calc_Lod, createCount);
  return 0;
}

// Soldiers that the rules hide together.

SoldierManager::SoldierLodBlock::SoldierLodBlock(int maxCount) {
  LUA_CONSTRUCTOR(SoldierLodBlock, maxCount);
}
void SoldierManager::SoldierLodBlock::Add(int id, const Ref<IModelRecovery>& hide) {
  LUA_METHOD(Add, id, hide);
  hides_[id] = hide;
}
void SoldierManager::SoldierLodBlock::Remove(int id) {
  LUA_METHOD(Remove, id);
  hides_.erase(id);
}
void SoldierManager::SoldierLodBlock::HideAll() {
  LUA_METHOD(HideAll);
  // Users leave the block as they are hidden, so they must be added again before a later HideAll
  // reaches them.
  TakeBack(hides_, INT_MAX);
}

}  // namespace client
