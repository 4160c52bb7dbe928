#pragma once
#include "client/battle/soldiers/actors/soldier_queue.h"
#include "client/core/collections/live_list.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/presentation/baked/anim_type.h"
#include "client/presentation/baked/imodel_recovery.h"
#include "engine/scene/transform.h"

namespace client {

class Soldier;

// The path of a role's model, as the rules tell it.
struct SoliderPath {
  std::string path;
};
BOOST_DESCRIBE_STRUCT(SoliderPath, (), (path))

// Owns every soldier on the world map, and lends them their models. There is a limit to
// the models of a role; those that come back wait for the next soldier. Only a few
// models are loaded in a frame.
class SoldierManager : public ModuleManager<SoldierManager> {
 public:
  class SoldierCounter;   // the models of one role
  class SoldierLoader;    // loads one model
  class SoldierLodBlock;  // soldiers that the rules can hide together
  using GetSordierMaxCount = Delegate<std::optional<int>(int roleId)>;
  using GetSoldierRecoverMaxCount = Delegate<std::vector<int>()>;

  static constexpr int SpwanCountEveryFrame = 12;  // soldiers who may ask for a model in one frame

  SoldierManager();
  ~SoldierManager() override;
  void Start() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Makes and ends soldiers. The type is a SoldierType. SpwanSoldier answers true when
  // the soldier is new, not reused; `loadAsy` lets him wait for his model.
  bool SpwanSoldier(int roleId, int soldierType, int64_t armID, bool ismyself,
                    Out<Ref<Soldier>> soldier, bool loadAsy);
  void AddSpwanSoldier(const Ref<Soldier>& soldier);
  void CancelSpwanSoldier(const Ref<Soldier>& soldier);
  void DeleteSoldier(const Ref<Soldier>& soldier);
  void DeleteAllSoldier();
  // Has the models of a group of formations ready before they are needed.
  void PreLodSoldier(int formatID);

  // What is known of a role and of animations.
  std::string GetSoldierPath(int id);
  int GetCurrSoldierRenderQueue(int roleID);
  bool IsDreathAnimType(AnimType animType) const;
  bool IsIdleAnimType(AnimType animType) const;
  bool IsAttackAnimType(AnimType animType) const;
  // How crowded the map is with this role: the more models there are, the higher, and
  // the fewer effects each shows.
  int GetCurrEffectLOD(int roleID) const;

  // Models of soldiers (soldier_bodies.cpp). A soldier gets one now, later, or never,
  // when there are too many.
  Ref<SoldierCounter> CounterOf(int roleId) const;  // the role's models; none before the first
  void LoadModel(const Ref<Soldier>& soldier);
  void CancelLoadModel(const Ref<Soldier>& soldier, bool decrease);
  // Fades a soldier's model out, and frees it for others.
  void MarkFree(int id, const Ref<IModelRecovery>& unit, bool isMyself);
  void DeleteSoldierBody(int modelID, int modelloaderiD, const Ref<engine::SceneObject>& go);
  // Takes back a model that no soldier has had.
  void DeleteSoldierBodyOnly(int id, const Ref<engine::SceneObject>& go);
  // Drops unused models, but keeps a few of each role.
  void ClearAllUnused();
  void CheckRecover(float deltaTime);
  // Takes back a share of all models, even of those in use.
  void ImmediateRecover();
  // These methods do nothing until the rules replace them.
  void AddSoldierRefrence(const Ref<Soldier>& soldier);
  void RemoveSoldierRefrence(int BodyUID);
  void AddLodItem(int lod, int uid, const Ref<IModelRecovery>& hide);
  void RemoveLodItem(int lod, int uid, const Ref<IModelRecovery>& hide);

  Ref<engine::Transform> _root() const;  // the parent of all soldiers
  int _totalShow() const;                // models of soldiers, without those that fade out
  Weak<engine::Transform> _cachedSoldierBody;
  Ref<LiveList<Ref<SoldierLodBlock>>> _lodBlocks;
  BOOST_DESCRIBE_CLASS(SoldierManager, (ModuleManager<SoldierManager>),
                       (SpwanCountEveryFrame, _cachedSoldierBody, _lodBlocks), (), ())

 private:
  friend class SoldierLoader;

  void ReadRules();
  void OnGameQualityChange(const Ref<IMessage>& msg);
  void TickLoads();
  void TickEffectLevel();
  const SoliderPath* GetRolePath(int id);
  void __Load(const Ref<Soldier>& soldier, const Ref<SoldierCounter>& soldierCounter);
  int LimitOf(int roleId) const;  // the most models that a role may have

  Ref<ActorPoolKeyManager<int64_t>> soldierPool_;  // pooled soldiers, by role and class
  SoldierQueue waiting_;                           // soldiers who wait to ask for a model
  Weak<engine::Transform> root_;
  std::unordered_map<int, SoliderPath> paths_;  // paths of models, by role
  std::unordered_map<int, int> renderQueues_;
  int baseRenderQueue_ = 1;
  OrderedMap<int, Ref<SoldierCounter>> bodies_;  // models, by role

  GetSordierMaxCount getSordierMaxCount_;
  bool isOpenReceive_ = false;           // whether unused models may be dropped
  float immediateRecoverFactor_ = 0.5f;  // share of models that ImmediateRecover takes back
  int checkRecoverMinCount_ = 5;         // unused models that a role keeps
  float checkRecoverFactorCount_ = 0.5f;
  float checkRecoverTime_ = 0;
};

}  // namespace client
