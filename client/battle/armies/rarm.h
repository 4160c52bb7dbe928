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

// Shows an army: a group of soldiers for each of its formations, and one for its
// weapon. The army's states become stages, which tell what the soldiers play. Each kind
// of army has a class of its own below this one.
class RArm : public RActor {
 public:
  using Stage = GameDefine::ArmRState;

  RArm();

  // The view's life and frames (rarm.cpp). InitData runs once for each army that the
  // view shows, Start some frames later.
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
  void SetObjLayer(int layer);  // the layer of soldiers that come from now on

  Ref<LArm> _lArm() const;  // the army that the view shows; none while the view is pooled
  int64_t ArmId() const;
  engine::Vec3 Position() const;
  engine::Vec3 SeverPos() const;  // the place of the army itself
  engine::Vec3 GetDir() const;
  float GetSpeed() const;
  ArmType GetArmType() const;
  bool GetArmIsFighting() const;
  bool IsChangeSoldierScale() const;
  float GetSoldierScale() const;
  bool IsShowSoldier() const;
  engine::Vec2 GetCurrBloodPresent() const;  // the share of men that are left, and their number

  // Stages: what the soldiers do, as the army's state wants it (rarm.cpp).
  void ChangeStage(Stage stage);
  void GoToIdle();
  virtual void GoToWalk();
  void GotoFight();
  virtual void GotoFightMove();
  void GoToIdleAndTurn();

  // Whom the army's groups fight (rarm_fight.cpp).
  void SetToAttack();
  void SetToEndAttack();
  void ChangeMainEnemy(int64_t oldUid, int64_t newUid);
  void AddOrDeleteEnemy(bool isAdd, int64_t uid, bool isArm);
  void RushTargetToOther();
  void ChangeTickFight();
  int GetTargetGroupId(engine::Vec3 pos) const;  // the group nearest to a place
  int GetTargetRandomGroupId() const;
  Ref<Soldier> IsCanMakeEnmy(int group) const;  // any soldier of the group, or none

  // What shows of the army (rarm_looks.cpp): soldiers, dust, the mark over a fight, sounds,
  // and the ground that it keeps free of castles. Show works all of it out from the army's
  // present state. Stages, losses, fights and fog only ask for it in the next frame.
  virtual void Show();
  void ShowInNextFrame();
  bool IsToShow() const;
  // Whether the army shows other soldiers than it should. Only a few armies may change
  // theirs in a frame.
  bool HasOldSoldiers() const;
  // Whether the army has moved, turned or grown since the latest tick.
  bool HasMoved() const;
  // Whether anything of the army shows.
  bool IsSeen() const;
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

  // Soldiers, losses and the box that fingers hit (rarm_soldiers.cpp). Measure works
  // out how much ground the army's men need, also while none of them shows.
  void Measure();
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
  // Whether all men have fallen. It ends when some are healed, or others come.
  bool HaveAllFallen() const;
  // Whether men who fell show again. Otherwise shown losses never come back.
  virtual bool StandsUp() const;
  static constexpr float atOnce = -1;  // time of a fade for soldiers who go without fading out
  virtual void DeleteGroup(float time);
  virtual void DeleteSoldiers(float time);
  void ChangeFormation();
  void TakeNewMen();
  virtual void RushBoxSize();
  virtual int GetHeroId(int heroId, int heroIndex) const;
  Ref<LiveList<Ref<RArmGroup>>> GetArmGroup() const;
  bool IsContainSoldierType(int type, bool isOnly);
  float IsContainSoldierMaxHeight();
  bool OnCastByPos(engine::Vec3 worldPos) const;  // whether a finger hits the army's weapon
  void DebugArmyLog() const;

  // Stealth, which hides the army (rarm.cpp).
  virtual void SetStealth();
  void SetUnStealth();
  void StealthToShow();
  bool CheckBoxShow() const;

  // Animations of all soldiers together (rarm_animations.cpp). An army without soldiers
  // remembers the animation for those who come.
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
  using Sounds = std::map<int, Ref<EffectAudioActor>>;  // sounds by the role of the soldiers
  // What shows of the army now.
  struct Look {
    // The soldiers' level of detail; none when others are to replace them.
    std::optional<Format> soldiers = Format::None;
    std::string dust, farModel;
    int mark = 0;  // the kind of soldier whose mark hangs over the fight; 0 for no mark
  };

  void ReadFormations(bool keepsUnknown);
  void NoteFallen();
  template <class Visit>
  void ForPoints(Visit visit);
  Ref<RArmGroup> AddGroup(const std::optional<FormationNewData>& formation, int men, int heroes);
  void AddWeapon();
  void PlayGroups(AnimType type);
  void PlayClickSound(int formatGroupId);
  bool IsNear() const;  // whether the camera is near enough for soldiers
  // Whether the soldiers of a former level of detail stay until what replaces them is there.
  virtual bool KeepsSoldiers() const;
  bool AwaitsSoldiers() const;  // whether soldiers are to come, and none is there yet
  bool IsWalking() const;
  bool RaisesDust();
  void Wear(std::string& worn, ArmEffectType type, const std::string& path);
  void ShowArena();
  std::set<int> RolesThatFight() const;
  void PlayLoops(Sounds& sounds, AudioGroup group, const std::set<int>& roles);
  void PlayLoop(Sounds& sounds, AudioGroup group, int role);
  int FindFightEffectType() const;

  const Ref<LiveList<Ref<RArmGroup>>> groupList_ = New<LiveList<Ref<RArmGroup>>>();
  std::vector<std::optional<FormationNewData>> formatData_;  // how each formation stands
  std::map<Format, std::vector<ArmySoldierData>> formationRoleIdDic_;
  Format currFormat_ = Format::None;
  bool isInitSoldier_ = false;     // whether the army has soldiers
  std::optional<int> fallenAt_;    // the losses at which all men had fallen
  bool isStealthCanShow_ = false;  // the army was hidden, and shows again with its next step
  // Whether the army's place, scale or direction has changed since the last tick.
  bool isChangePos_ = false, isUpdateScale_ = false, isUpdateDir_ = false;
  float soldierScale_ = 1;
  // The groups that look after their fight in the next tick.
  float tickStart_ = -0.1f, tickAdd_ = 0;
  AnimType lastAnimType_ = AnimType::None;
  engine::Box bounds_;  // the box round the soldiers, relative to the army's place
  Weak<engine::BoxCollider> boxCollider_;
  int orginLayer_ = 0, armLayer_ = 0;
  Ref<RArmJobsLight> armJobsLight_;

  Look look_;
  bool isToShow_ = false;
  std::string curMoveEffectPath_;
  int bShowFightEffectTypeIndex_ = 0;  // the kind of soldier that the mark over a fight shows
  Sounds playingFightSound_, playingRunSound_;
  KeptGround arena_;
  bool bShowCollisionArena_ = false;
  bool isArenaFree_ = true;  // whether a new castle leaves the army's ground free
};

}  // namespace client
