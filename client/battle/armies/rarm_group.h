#pragma once
#include <vector>

#include "client/battle/armies/formations.h"
#include "client/core/collections/live_list.h"
#include "client/core/event_manager.h"
#include "client/core/pools/pool_element.h"

namespace client {

class RArm;
class Soldier;

// The soldiers of one formation of an army, around the formation's place; or the army's
// weapon, which follows behind it. A group moves, turns and animates its soldiers, and
// takes losses off them. ArmManager pools the groups.
class RArmGroup : public IPoolElement {
 public:
  RArmGroup();

  // Setting a group up (rarm_group.cpp).
  void Init(const Ref<RArm>& rarm, const std::optional<FormationNewData>& formatData, int groupId,
            int allCount, int heroCount);
  void SetInitPos(engine::Vec3 armPos, float offsetX, float offsetY);
  void InitFollowPos(engine::Vec3 armPos);
  void Disable(float time);  // the soldiers fade out in that time, or go at once
  void Destroy() override;

  // What a group does in each frame (rarm_group.cpp).
  void SetMoveParentPos(engine::Vec3 armPos);
  void SetFollowPos(engine::Vec3 armPos, bool force);
  void SetDir(engine::Vec3 dir);
  engine::Vec3 GetCurrPos() const;
  engine::Vec3 GetMidDir() const;  // how far the group lags behind its place
  void SetFightTick();             // the soldiers look after their fight in the next tick
  void Tick(float deltaTime);
  void TickSoldier(float deltaTime);

  // Animations and fights of the group's soldiers (rarm_group.cpp).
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
  void SetToFollow(bool follow);  // whether the soldiers run after their enemy
  int64_t GetTargetEnemyUid() const;

  // Soldiers and losses (rarm_group_soldiers.cpp). A soldier stands for many men. ChangeSoldierShow
  // tells whether soldiers take their roles from the army's own men, not from the table.
  void ChangeSoldierShow(bool change);
  void SpwanSoldiers(int64_t uid, Format level, int layer, bool isMyself, Out<float> height);
  void SpwanSoldiersByData(int64_t uid, Format level, int layer, bool isMyself, Out<float> height);
  std::vector<int> GetSoldierLeftCount(int points) const;
  void SetAllLost(int lost);  // notes losses, but leaves the soldiers as they are
  void SetAddLost(int lost);  // takes the number of all losses so far
  bool HasLost() const;       // whether some losses show
  void DeleteSoldierTime(float time);
  void CalculateBound(Format level, engine::Box& bounds) const;
  Ref<LiveList<Ref<Soldier>>> GetSoldier() const;
  bool CheckHaveSoldierType(int type) const;
  float GetFormatRadius() const;
  void OnGameQualityChange(const Ref<IMessage>& msg);

  // These methods do nothing until the rules replace them.
  void Update();
  void OnChangeSoldierLod(int level, int roleId);
  void TestHot2(int value, Out<int> result);

  int allCount = 0;  // how many men the formation has
  engine::Vec3 offectPos, currPos, moveDir;
  bool isUpdatePos = false;
  bool isFollow = false;  // whether the group is the army's weapon
  int delay = -3;         // how far ahead of the army its weapon rolls; negative: behind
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
  int allLostCount_ = 0;  // how many men are shown as lost
  const Ref<LiveList<Ref<Soldier>>> soldier_ = New<LiveList<Ref<Soldier>>>();
  bool isChangeSoldier_ = false;
  int64_t fightTargetUId_ = -1;
  bool needTickFight_ = false;
  engine::Vec3 followed_;  // where the army stood when its weapon last followed it
  bool turns_ = false;     // some soldiers haven't finished their turn to the army's direction
};

}  // namespace client
