#pragma once
#include <map>
#include <optional>
#include <set>

#include "client/battle/armies/formations.h"
#include "client/battle/armies/larm.h"
#include "client/battle/armies/rarm_group.h"
#include "client/core/collections/live_list.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/scene/ractor.h"
#include "client/world/scene/kept_ground.h"
#include "engine/scene/physics.h"

namespace client {

enum class ArmEffectType;
class RArmJobsLight;

// Shows an army: a group of soldiers for each of its formations, and one for its weapon. The army's states
// become stages of what they play. Each kind of army has a class of its own below this one.
class RArm : public RActor {
 public:
  using Stage = GameDefine::ArmRState;

  RArm();

  // Life and frames (rarm.cpp). InitData runs once for each army that it shows, Start some frames later.
  void InitData();
  void InitRootUI();
  void Start() override;
  void Disable() override;
  void Destroy() override;
  void Tick(float deltaTime) override;
  void SetVisible(bool isVisible) override;
  void ProcessStateChange(int curState) override;
  void OnReceiveMsg(int message, const Args& ps) override;
  void WorldTransformPositionChange(engine::Vec3 postion) override;
  void WorldTransformScaleChange(float scale) override;
  void TransformDirChange(engine::Vec3 dir) override;
  void SetTargetPos(engine::Vec3 pos);
  void SetObjLayer(int layer);  // of soldiers that come from now on

  Ref<LArm> _lArm() const;  // none while it is pooled
  int64_t ArmId() const;
  engine::Vec3 Position() const;
  engine::Vec3 SeverPos() const;  // of the army
  engine::Vec3 GetDir() const;
  float GetSpeed() const;
  ArmType GetArmType() const;
  bool GetArmIsFighting() const;
  bool IsChangeSoldierScale() const;
  float GetSoldierScale() const;
  bool IsShowSoldier() const;
  engine::Vec2 GetCurrBloodPresent() const;  // the share that is left, and how many that are

  // Stages (rarm.cpp)
  void ChangeStage(Stage stage);
  void GoToIdle();
  virtual void GoToWalk();
  void GotoFight();
  virtual void GotoFightMove();
  void GoToIdleAndTurn();

  // Fights (rarm_fight.cpp)
  void SetToAttack();
  void SetToEndAttack();
  void ChangeMainEnemy(int64_t oldUid, int64_t newUid);
  void AddOrDeleteEnemy(bool isAdd, int64_t uid, bool isArm);
  void RushTargetToOther();
  void ChangeTickFight();
  int GetTargetGroupId(engine::Vec3 pos) const;  // the nearest group
  int GetTargetRandomGroupId() const;
  Ref<Soldier> IsCanMakeEnmy(int group) const;  // any soldier of the group, or none

  // What shows of it (rarm_looks.cpp): soldiers, dust, the mark over a fight, sounds, and the ground that it keeps
  // free of castles. Show works all of it out from what the army is. Stages, losses, fights and fog only ask for
  // the next frame.
  virtual void Show();
  void ShowInNextFrame();
  bool IsToShow() const;
  bool HasOldSoldiers() const;  // which takes a turn of ArmManager
  bool HasMoved() const;        // or turned or grown, since the latest tick
  bool IsSeen() const;          // otherwise nothing shows
  void ShowSoldiers();
  void ShowMoveEffect();
  void ReceiveMoveEffect();
  void ChangeMoveEffect(const std::string& path);
  void CheckShowFightEffect();
  void CheckPlayBattleSound();
  void CheckPlayRunSound();
  void CloseAllBattleSound();
  void CloseAllRunSound();
  void ShowCastleCollisionArena(bool visible);
  void ShowCollisionState(bool vaild);

  // Soldiers, losses and the box that fingers hit (rarm_soldiers.cpp)
  void Measure();  // the ground that its men need, also while none of them shows
  virtual void InitSoldier();
  virtual void GetForamtion();
  virtual bool IsDynamicShowSoldier(const FormationGroupData& group) const;
  void InitArmFormationRoleIds();
  virtual std::vector<ArmySoldierData> GetDynamicConfigData(Format level) const;
  void SpwanArms();
  virtual void InitSoldierEnd();
  std::vector<int> GetEveryGroupLost() const;
  void UpdateArmyBlood();
  void PlayAllSoldierDeath();
  bool HaveAllFallen() const;     // until some are healed, or others come
  virtual bool StandsUp() const;  // those who fell show again; else shown losses never come back
  static constexpr float atOnce = -1;  // instead of a time in which soldiers go
  virtual void DeleteGroup(float time);
  virtual void DeleteSoldiers(float time);
  void ChangeFormation();
  void TakeNewMen();
  virtual void RushBoxSize();
  virtual int GetHeroId(int heroId, int heroIndex) const;
  Ref<LiveList<Ref<RArmGroup>>> GetArmGroup() const;
  bool IsContainSoldierType(int type, bool isOnly);
  float IsContainSoldierMaxHeight();
  bool OnCastByPos(engine::Vec3 worldPos) const;  // on its weapon
  void DebugArmyLog() const;

  // Stealth (rarm.cpp)
  virtual void SetStealth();
  void SetUnStealth();
  void StealthToShow();
  bool CheckBoxShow() const;

  // All soldiers together (rarm_animations.cpp). Without soldiers it is remembered for them.
  void PlayGroupAlert();
  void PlayGroupHit();
  void PlayGroupIdle();
  void PlayGroupIdleB();
  void PlayGroupIdleC();
  void PlayGroupAttack();
  void PlayGroupWalk();
  void SetGroupAnimType();

  Stage _curRState = Stage::NONE;
  BOOST_DESCRIBE_CLASS(RArm, (RActor), (_curRState), (), ())

 protected:
  using Sounds = std::map<int, Ref<EffectAudioActor>>;  // by the soldiers' role
  // What shows of it now.
  struct Look {
    std::optional<Format> soldiers = Format::None;  // their level; none: others take their places
    std::string dust, farModel;
    int mark = 0;  // over its fight: the kind of soldier
  };

  void ReadFormations(bool keepsUnknown);
  void NoteFallen();
  template <class Visit>
  void ForPoints(Visit visit);
  Ref<RArmGroup> AddGroup(const std::optional<FormationNewData>& formation, int men, int heroes);
  void AddWeapon();
  void PlayGroups(AnimType type);
  void PlayClickSound(int formatGroupId);
  bool IsNear() const;                 // its soldiers show
  virtual bool KeepsSoldiers() const;  // of a former level, until something else is there
  bool AwaitsSoldiers() const;         // some are to come, and none is there
  bool IsWalking() const;
  bool RaisesDust();
  void Wear(std::string& worn, ArmEffectType type, const std::string& path);
  void ShowArena();
  std::set<int> RolesThatFight() const;
  void PlayLoops(Sounds& sounds, AudioGroup group, const std::set<int>& roles);
  void PlayLoop(Sounds& sounds, AudioGroup group, int role);
  int FindFightEffectType() const;

  const Ref<LiveList<Ref<RArmGroup>>> groupList_ = New<LiveList<Ref<RArmGroup>>>();
  std::vector<std::optional<FormationNewData>> formatData_;  // of each formation
  std::map<Format, std::vector<ArmySoldierData>> formationRoleIdDic_;
  Format currFormat_ = Format::None;
  bool isInitSoldier_ = false;     // there are soldiers
  std::optional<int> fallenAt_;    // all of them fell when the army had lost so many men
  bool isStealthCanShow_ = false;  // it was hidden, and comes back with its next step
  bool isChangePos_ = false, isUpdateScale_ = false, isUpdateDir_ = false;  // since the last tick
  float soldierScale_ = 1;
  float tickStart_ = -0.1f, tickAdd_ = 0;  // the groups whose turn it is to look after their fight
  AnimType lastAnimType_ = AnimType::None;
  engine::Box bounds_;  // of its soldiers, from its place
  Weak<engine::BoxCollider> boxCollider_;
  int orginLayer_ = 0, armLayer_ = 0;
  Ref<RArmJobsLight> armJobsLight_;

  Look look_;
  bool isToShow_ = false;
  std::string curMoveEffectPath_;
  int bShowFightEffectTypeIndex_ = 0;  // the kind of soldier whose mark shows
  Sounds playingFightSound_, playingRunSound_;
  KeptGround arena_;
  bool bShowCollisionArena_ = false;
  bool isArenaFree_ = true;  // no castle is to stand there
};

}  // namespace client
