#pragma once
#include <map>

#include "client/assets/held_asset.h"
#include "client/battle/armies/formations.h"
#include "client/battle/armies/larm.h"
#include "client/battle/armies/rarm_group.h"
#include "client/core/collections/live_list.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/scene/ractor.h"
#include "engine/assets/template.h"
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
  void Update() override;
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

  // Soldiers, losses and the box that fingers hit (rarm_soldiers.cpp)
  virtual void InitSoldier();
  virtual void GetForamtion();
  virtual bool IsDynamicShowSoldier(const FormationGroupData& group) const;
  void InitArmFormationRoleIds();
  virtual std::vector<ArmySoldierData> GetDynamicConfigData(Format level) const;
  void SpwanArms();
  virtual void InitSoldierEnd();
  std::vector<int> GetEveryGroupLost() const;
  virtual void UpdateArmyBlood();
  void PlayAllSoldierDeath();
  virtual void DeleteGroup(float time);
  virtual void DeleteSoldiers(float time);
  void ChangeFormation();
  void RebuildOn(int message);  // its formations are made anew when it has other men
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

  // What goes with it: dust, the mark over a fight, sounds, the ground that it keeps free of castles
  // (rarm_effects.cpp)
  void ShowEffect(ArmEffectType type, const std::string& path);
  void HideEffect(const std::string& path);
  void ShowMoveEffect();
  void ReceiveMoveEffect();
  void ChangeMoveEffect(const std::string& path);
  void CheckShowFightEffect();
  void ShowCastleCollisionArena(bool visible);
  void ShowCollisionState(bool vaild);
  void CheckPlayBattleSound();
  void CheckPlayRunSound();
  void CloseAllBattleSound();
  void CloseAllRunSound();

  Stage _curRState = Stage::NONE;
  BOOST_DESCRIBE_CLASS(RArm, (RActor), (_curRState), (), ())

 protected:
  using Sounds = std::map<int, Ref<EffectAudioActor>>;  // by the soldiers' role

  void ReadFormations(bool keepsUnknown);
  std::vector<PositionNewParam> AllPoints();
  Ref<RArmGroup> AddGroup(const std::optional<FormationNewData>& formation, int men, int heroes);
  void AddWeapon();
  void PlayGroups(AnimType type);
  void PlayClickSound(int formatGroupId);
  void SizeArena(int size);
  void PlayLoop(Sounds& sounds, AudioGroup group, int role, const std::string& path);
  void CloseSound(Sounds& sounds, int role);
  int FindFightEffectType() const;

  const Ref<LiveList<Ref<RArmGroup>>> groupList_ = New<LiveList<Ref<RArmGroup>>>();
  std::vector<std::optional<FormationNewData>> formatData_;  // of each formation
  std::map<Format, std::vector<ArmySoldierData>> formationRoleIdDic_;
  Format currFormat_ = Format::None;
  bool isInitSoldier_ = false;     // there are soldiers
  bool isStealthCanShow_ = false;  // they come back with the next step
  bool isChangePos_ = false, isUpdateScale_ = false, isUpdateDir_ = false;  // since the last tick
  float soldierScale_ = 1;
  float tickStart_ = -0.1f, tickAdd_ = 0;  // the groups whose turn it is to look after their fight
  AnimType lastAnimType_ = AnimType::None;
  float armRadius_ = 0;
  engine::Box bounds_;  // of its soldiers
  Weak<engine::BoxCollider> boxCollider_;
  int orginLayer_ = 0, armLayer_ = 0;
  Ref<RArmJobsLight> armJobsLight_;

  std::string curMoveEffectPath_;
  bool bShowFightEffect_ = false;
  int bShowFightEffectTypeIndex_ = 0;  // the kind of soldier whose mark shows
  Sounds playingFightSound_, playingRunSound_;
  HeldAsset arenaAsset_;
  Weak<engine::Transform> castleArena_;
  bool bShowCollisionArena_ = false;
};

}  // namespace client
