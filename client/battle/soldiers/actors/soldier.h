#pragma once
#include "client/battle/soldiers/actors/role_actor.h"
#include "client/battle/soldiers/actors/soldier_type.h"
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/battle/soldiers/tracks/track_type.h"
#include "client/core/collections/listeners.h"
#include "client/core/game_define.h"
#include "client/presentation/baked/imodel_recovery.h"

namespace client {

// One shown soldier of an army, who stands for many men. He comes from the pools of SoldierManager,
// which also lends him his model. What he plays waits for its turn in AnimQueueManager.
class Soldier : public RoleActor,
                public ITargetDisAble,
                public ITargetPosChange,
                public IModelRecovery {
 public:
  using SoldierCounter = SoldierManager::SoldierCounter;
  using SoldierLoader = SoldierManager::SoldierLoader;

  Soldier();
  void _Init() override;
  static int NewUID();

  // The soldier's model (soldier_model.cpp).
  bool IsResReady() const override;
  bool CheckReady() const;
  bool NeedLoadRes() const;
  void LoadRes(bool force) override;
  // Sets a callback that runs once: when a model has come, or when none will.
  void __SetResLoadedHandler(const Delegate<void()>& callBack);
  // Gives the soldier a model, or tells him with `ok` false that there is none.
  // `immediate` means that the model was waiting unused.
  bool BindModel(const Ref<engine::Transform>& model, bool ok, const Ref<SoldierCounter>& counter,
                 bool immediate);
  Ref<BakeRoleController> SetBody(const Ref<engine::Transform>& role, bool resetParent,
                                  bool resetRenderQueue) override;
  void UnBindModel(bool all);
  void __OnAfterInstance() override;
  void ClearRef() override;
  void AutoRecovery() override;
  int GetModelUID() const override;

  // The soldier's life (soldier.cpp).
  void Renew();  // forgets the looks and speed of the last army
  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void Update() override;
  void SetPosition(engine::Vec3 pos, bool isLocal) override;
  void SetLocalScale(engine::Vec3 scale) override;
  void SetNormalScaleNoInit(engine::Vec3 scale);
  void SetSoldierStage(GameDefine::ArmRState state);
  void SetMoveSpeed(float speed);
  float ReCaculateSpeed() const;
  void UpdateTrack(float deltaTime);  // leaves footprints

  // What the soldier plays (soldier_play.cpp).
  void LoadEndPlayAnim() override;
  void PlayIdle() override;
  void PlayIdleB() override;
  void PlayIdleC() override;
  void PlayAlert() override;
  void PlayHit() override;
  void PlayWalk() override;
  void PlaySlowWalk() override;
  void PlayAttack() override;
  void PlayGuideAttack();
  void PlayAttackFollow() override;
  void PlayAttackUp() override;
  void PlayFollowAttackUp() override;
  void PlayWalkStart() override;
  void PlayWalkEnd() override;
  virtual void PlayMoveAttack();
  void PlayDeath(const Delegate<void()>& callback) override;
  void FadeIn(float start, float end, float time, const Delegate<void()>& callback);
  void ToSetToTransparent(float start, float end, float time,
                          const Delegate<void()>& callback) override;
  // Both methods put the soldier back into his pool at once, while his former model fades by
  // itself.
  void PlayDeathFadeOut(float time);
  void DeleteSoldierFadeOut(float time);
  void OnlyDeleteSoldier();

  // Whom the soldier fights (soldier_fight.cpp).
  virtual void SetToAttack(int64_t targetUid, int targetGroup);
  void ChangeAttackTarget(int64_t uid, int groupId);
  virtual void SetToEndAttack();
  void SetFollow(bool follow);  // whether the soldier's army follows the enemy
  virtual void FightLogicTick();
  void FindEnmySolider();
  virtual bool SetFrightDir();  // makes a step of the turn; true when it is done
  void SetEnumPos();
  void UnResignAction();
  void ChangeEnemy();
  void ChangeEnemyLose();
  bool IsPlayUP() const;
  bool IsHaveAnim(AnimType anim) const;

  // Enemies who aim at this soldier.
  void ResignDisAbleAndChangeAction(const Ref<ITargetDisAble>& lost,
                                    const Ref<ITargetPosChange>& moved);
  void UnResignDisAbleAndChangeAction(const Ref<ITargetDisAble>& lost,
                                      const Ref<ITargetPosChange>& moved);
  void ExcuteTargetChangePos(engine::Vec3 pos);
  void ExcuteTargetDisable();
  void TargetDisAble() override;  // the soldier's own target calls this method and the next one
  void TargetPosChange(engine::Vec3 pos) override;

  BOOST_DESCRIBE_CLASS(Soldier, (RoleActor, ITargetDisAble, ITargetPosChange, IModelRecovery),
                       (baseBodyUID, BodyUID, Type, CurLeftCount, LOD, lod, CurTrackType,
                        TrackSpwanDelay, initScale, isMyself, loader, loaderID, modelUID),
                       (), (onLoaded_))

 protected:
  // The soldier's fight. Each step of the enemy reads the first fields, which therefore
  // stand together.
  struct Fight {
    engine::Vec3 enemyPlace;
    bool hasEnemyPlace = false;  // whether there is a soldier, army or castle to aim at
    bool isWithArmy = false;
    int enemyType = 0;  // a SoldierType, or -1 for the whole army
    float enemySize = 0;
    int64_t enemyUid = 0;
    bool isOn = false;
    bool turnsToAttack = false;  // the soldier attacks as soon as he faces the enemy
    bool follows = false;        // the soldier follows the enemy, as his army does
    engine::Vec3 way;            // direction to the enemy on the ground
    Weak<Actor> enemy;
    int enemyGroup = 0;
    int area = 0;  // 0 if the soldier strikes single soldiers, not an area
  };
  Fight fight_;
  GameDefine::ArmRState rStage_ = GameDefine::ArmRState::NONE;

 private:
  friend class SoldierManager;

  void RunLoadedHandler();
  void FadeOut(float time, bool isDeath);
  void TakeOn(const Ref<engine::Transform>& model, const Ref<SoldierCounter>& counter);
  void DropFight();
  void AimAtArmy();
  void AimAtCastle();
  void AimAtNobody();

  Listeners<ITargetPosChange> targetPosChanges_;  // the last field that each frame reads
  Listeners<ITargetDisAble> targetDisAble_;
  Delegate<void()> onLoaded_;
  int64_t poolKey_ = -1;

  static constexpr float longAgo = 10;  // so long that the first step leaves a footprint
  float lastTrackTime_ = longAgo;
  float moveSpeed_ = 1;
  float animPlaySpeed_ = 1;

 public:
  static inline int baseBodyUID = 0;
  int BodyUID = 0;
  int Type = 0;          // the soldier's kind, a SoldierType
  int CurLeftCount = 0;  // how many men the soldier stands for
  int LOD = 0;
  int lod = 0;
  TrackType CurTrackType = TrackType::Human;
  float TrackSpwanDelay = 1;  // seconds between footprints at normal speed
  float initScale = 0;
  bool isMyself = false;  // whether the soldier's army is the player's own
  Ref<SoldierLoader> loader;
  int loaderID = 0;
  int modelUID = 0;  // the model's number among those of the role
};

LUA_DESCRIBED(Soldier);

}  // namespace client
