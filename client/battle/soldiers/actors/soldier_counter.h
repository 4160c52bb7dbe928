#pragma once
#include <deque>
#include <map>

#include "client/assets/held_asset.h"
#include "client/battle/soldiers/soldier_manager.h"

namespace client {

// The models of one role: the unused ones, and who has the others. Only the first model is
// loaded, all others are copies of it. Each model in use has a number among those of its role.
class SoldierManager::SoldierCounter : public Object {
 public:
  explicit SoldierCounter(int maxCount);

  bool Idle() const;  // whether one more model may be in use
  void increase();
  void decrease();
  // Takes back a model; none if it was destroyed meanwhile.
  void Enqueue(const Ref<engine::SceneObject>& go);
  Ref<engine::SceneObject> Dequeue();  // an unused model, or none

  Ref<SoldierLoader> DequeueLoader();
  void EnqueueLoader(const Ref<SoldierLoader>& loader);
  int GetLoadingCount() const;
  int ShownCount() const;  // models in use or on their way
  int MakeModelLoadrID();
  int MakeLoadrID();
  // Takes over the asset that the first load has brought. Later loads aren't needed.
  bool CountRef(const Ref<SoldierLoader>& loader, const Ref<engine::Entity>& obj);
  void ClearAssetRef();
  Ref<engine::Entity> Origin() const;

  // Who has a model: the player's own soldiers, those of others, and soldiers that fade out.
  void AddSelf(int uid, const Ref<IModelRecovery>& hide);
  void AddOther(int uid, const Ref<IModelRecovery>& hide);
  void MarkFree(int id, const Ref<IModelRecovery>& modelRecovery, bool isMyself);
  void Free(int id);
  void ForceFree();          // takes back a model of other players' soldiers
  void Limit(int maxCount);  // takes back what others have beyond the limit
  // A soldier who finds no model free, or has lost his to one of the player's own,
  // waits here until there is one.
  void Wait(const Ref<Soldier>& soldier);
  void StopWaiting(const Ref<Soldier>& soldier);
  // The first waiting soldier, if there is a model for him. The player's own come before others.
  Ref<Soldier> TakeWaiting();
  // Lets a soldier wait for a missing model, if it may still be downloaded.
  void AwaitModel(const std::string& path, const Ref<Soldier>& soldier);

  void Sweep(int least, float factor);  // drops unused models
  void Recover(float factor);           // takes back and drops a share of all models
  void RemoveAll();
  void Clear();

  void CalcEffectLod(int effectMaxCount);
  int Calc_Lod(int createCount) const;

  int MAX_COUNT = 0;  // the most models that may be in use at once
  int useCount = 0;   // models in use, on their way or fading out
  int assetRefCount = 0;
  int EffectLOD = 0;
  BOOST_DESCRIBE_CLASS(SoldierCounter, (Object), (MAX_COUNT, useCount, assetRefCount, EffectLOD),
                       (), ())

 private:
  using Users = std::map<int, Ref<IModelRecovery>>;  // users by their model's number, oldest first

  void DropIdle(int count);
  void ClearIfUnused();

  std::deque<Weak<engine::SceneObject>> queue_;  // unused models
  Users hideDict_, freeDict_, selfDict_, selfFreeDict_;
  SoldierQueue ownWithoutModel_, withoutModel_;
  std::vector<Ref<SoldierLoader>> idleLoaders_, busyLoaders_;
  HeldAsset asset_, awaited_;
  Ref<engine::Entity> origin_;
  int baseModelLoaderID_ = 0;
  int baseLoaderID_ = 0;
};

// Loads one model for one soldier. If he doesn't want it any more, it waits for another.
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
  int modelID = 0;  // the role's id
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
  std::map<int, Ref<IModelRecovery>> hides_;
};

}  // namespace client
