#pragma once
#include <vector>

#include "client/battle/armies/formations.h"
#include "client/core/collections/live_list.h"
#include "client/core/event_manager.h"
#include "client/core/pools/pool_element.h"

namespace client {

class RArm;
class Soldier;

// The soldiers of one formation of an army, around their place in it; or the army's weapon, which follows
// behind it. It moves, turns and animates them, and takes losses off them. ArmManager pools the groups.
class RArmGroup : public IPoolElement {
 public:
  RArmGroup();

  // Set-up (rarm_group.cpp)
  void Init(const Ref<RArm>& rarm, const std::optional<FormationNewData>& formatData, int groupId,
            int allCount, int heroCount);
  void SetInitPos(engine::Vec3 armPos, float offsetX, float offsetY);
  void InitFollowPos(engine::Vec3 armPos);
  void Disable(float time);  // its soldiers fade out in that time, or go at once
  void Destroy() override;

  // Frames (rarm_group.cpp)
  void SetMoveParentPos(engine::Vec3 armPos);
  void SetFollowPos(engine::Vec3 armPos, bool force);
  void SetDir(engine::Vec3 dir);
  engine::Vec3 GetCurrPos() const;
  engine::Vec3 GetMidDir() const;  // how far it lags behind its place
  void SetFightTick();             // its soldiers look after their fight in the next tick
  void Tick(float deltaTime);
  void TickSoldier(float deltaTime);

  // Animations and fights (rarm_group.cpp)
  void PlayAnimByStage();
  void PlayArmyAlert();
  void PlayArmyHit();
  void PlayArmyIdle();
  void PlayArmyIdleB();
  void PlayArmyIdleC();
  void PlayArmyAttack();
  void PlayArmyWalk();
  void SetFightEnemyUid(int64_t uid, bool changeSoldier);
  void SetToAttack(bool attack);
  void SetToFollow(bool follow);  // the enemy
  int64_t GetTargetEnemyUid() const;

  // Soldiers and losses (rarm_group_soldiers.cpp). A soldier stands for many men.
  void ChangeSoldierShow(bool change);  // they take their roles from the army's table
  void SpwanSoldiers(int64_t uid, Format level, int layer, bool isMyself, Out<float> height);
  void SpwanSoldiersByData(int64_t uid, Format level, int layer, bool isMyself, Out<float> height);
  std::vector<int> GetSoldierLeftCount(int points) const;
  void SetAllLost(int lost);  // without a change of the soldiers
  void SetAddLost(int lost);  // all losses so far
  bool HasLost() const;       // and they show
  void DeleteSoldierTime(float time);
  void CalculateBound(Format level, engine::Box& bounds) const;
  Ref<LiveList<Ref<Soldier>>> GetSoldier() const;
  bool CheckHaveSoldierType(int type) const;
  float GetFormatRadius() const;
  void OnGameQualityChange(const Ref<IMessage>& msg);

  // For the rules to fill
  void Update();
  void OnChangeSoldierLod(int level, int roleId);
  void TestHot2(int value, Out<int> result);

  int allCount = 0;  // men of the formation
  engine::Vec3 offectPos, currPos, moveDir;
  bool isUpdatePos = false;
  bool isFollow = false;  // it is the weapon
  int delay = -3;         // of the weapon, along the army's way
  BOOST_DESCRIBE_CLASS(RArmGroup, (IPoolElement),
                       (allCount, offectPos, currPos, moveDir, isUpdatePos, isFollow, delay), (),
                       ())

 private:
  template <class Act>
  void ForSoldiers(Act act);
  void PlaceSoldiers(const std::vector<ArmySoldierData>& roles, int64_t uid, Format level,
                     int layer, bool isMyself, float& height);
  void SpwanSoldier(int64_t uid, const ArmySoldierData& one, int men, int layer, bool isMyself,
                    float& height);

  Weak<RArm> rarm_;
  std::optional<FormationNewData> formatData_;
  int groupId_ = 0, heroCount_ = 0;
  int allLostCount_ = 0;  // men that are shown as lost
  const Ref<LiveList<Ref<Soldier>>> soldier_ = New<LiveList<Ref<Soldier>>>();
  bool isChangeSoldier_ = false;
  int64_t fightTargetUId_ = -1;
  bool needTickFight_ = false;
  bool turns_ = false;  // some of its soldiers look where the army no longer does
};

}  // namespace client
