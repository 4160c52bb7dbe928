#pragma once
#include <deque>
#include <map>

#include "client/assets/held_asset.h"
#include "client/battle/soldiers/soldier_manager.h"

namespace client {

// The models of one role: those that wait, and who has the others. The first ones are loaded; from then on
// they are copies. Each has a number among those of its role.
class SoldierManager::SoldierCounter : public Object {
 public:
  explicit SoldierCounter(int maxCount);

  bool Idle() const;  // one more may be in use
  void increase();
  void decrease();
  // A model comes back; none if it was destroyed meanwhile.
  void Enqueue(const Ref<engine::SceneObject>& go);
  Ref<engine::SceneObject> Dequeue();  // or none

  Ref<SoldierLoader> DequeueLoader();
  void EnqueueLoader(const Ref<SoldierLoader>& loader);
  int GetLoadingCount() const;
  int ShownCount() const;  // in use or on their way
  int MakeModelLoadrID();
  int MakeLoadrID();
  // Takes over what the first load has brought. Later ones aren't needed.
  bool CountRef(const Ref<SoldierLoader>& loader, const Ref<engine::Entity>& obj);
  void ClearAssetRef();
  Ref<engine::Entity> Origin() const;

  // Who has a model: the player's own soldiers, others, and what fades out.
  void AddSelf(int uid, const Ref<IModelRecovery>& hide);
  void AddOther(int uid, const Ref<IModelRecovery>& hide);
  void MarkFree(int id, const Ref<IModelRecovery>& modelRecovery, bool isMyself);
  void Free(int id);
  void ForceFree();          // takes one of the others' back
  void Limit(int maxCount);  // those of others beyond it go
  // Who finds no model free, or has lost his to the player's own, asks again once there is one.
  void Wait(const Ref<Soldier>& soldier);
  void StopWaiting(const Ref<Soldier>& soldier);
  // The first one, if there is a model for him; the player's own before others.
  Ref<Soldier> TakeWaiting();
  // It is missing, but may still be downloaded: he waits for that.
  void AwaitModel(const std::string& path, const Ref<Soldier>& soldier);

  void Sweep(int least, float factor);  // drops waiting models
  void Recover(float factor);           // takes back and drops a share of all
  void RemoveAll();
  void Clear();

  void CalcEffectLod(int effectMaxCount);
  int Calc_Lod(int createCount) const;

  // Says once that this role's model can't be used.
  void Complain(const std::string& what);

  int MAX_COUNT = 0;  // in use at once
  int useCount = 0;   // in use, on its way or fading out
  int assetRefCount = 0;
  int EffectLOD = 0;
  BOOST_DESCRIBE_CLASS(SoldierCounter, (Object), (MAX_COUNT, useCount, assetRefCount, EffectLOD),
                       (), ())

 private:
  using Users = std::map<int, Ref<IModelRecovery>>;  // by model, the oldest first

  void DropIdle(int count);
  void ClearIfUnused();

  std::deque<Weak<engine::SceneObject>> queue_;  // waiting models
  Users hideDict_, freeDict_, selfDict_, selfFreeDict_;
  SoldierQueue ownWithoutModel_, withoutModel_;
  std::vector<Ref<SoldierLoader>> idleLoaders_, busyLoaders_;
  HeldAsset asset_, awaited_;
  Ref<engine::Entity> origin_;
  int baseModelLoaderID_ = 0;
  int baseLoaderID_ = 0;
  bool hasComplained_ = false;
};

// Brings one model for one soldier. If that doesn't want it any more, the model waits for another.
class SoldierManager::SoldierLoader : public Object {
 public:
  SoldierLoader();

  void SetCounter(const Ref<SoldierCounter>& soldierCounter);
  void SetHolder(const Ref<Soldier>& soldier);
  void LoadRes();
  bool __LoadRes(Ref<engine::Entity> obj);
  void OnBindHolder(const Ref<engine::Transform>& target, bool ok, bool isLoading);
  void Destroy();

  int ID = 0;
  int modelID = 0;  // the role
  HeldAsset asset;
  BOOST_DESCRIBE_CLASS(SoldierLoader, (Object), (ID, modelID), (), ())

 private:
  Ref<engine::Transform> MakeBody(const Ref<engine::Entity>& origin);

  Weak<Soldier> holder_;
  Weak<SoldierCounter> counter_;
};

// Soldiers that the rules hide together, by their uid.
class SoldierManager::SoldierLodBlock : public Object {
 public:
  explicit SoldierLodBlock(int maxCount);

  void Add(int id, const Ref<IModelRecovery>& hide);
  void Remove(int id);
  void HideAll();
  BOOST_DESCRIBE_CLASS(SoldierLodBlock, (Object), (), (), ())

 private:
  OrderedMap<int, Ref<IModelRecovery>> hides_;
};

}  // namespace client
