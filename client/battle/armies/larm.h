#pragma once
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "client/battle/armies/troop_target.h"
#include "client/core/game_define.h"
#include "client/scene/lactor.h"

namespace client {

// So many soldiers of one role.
struct DynamicSoldierData {
  int roleId = 0, roleType = 0, roleCount = 0;
  bool operator==(const DynamicSoldierData&) const = default;
};
BOOST_DESCRIBE_STRUCT(DynamicSoldierData, (), (roleId, roleType, roleCount))

// An army on the world map, as the rules lead it. It keeps what the server says of it, turns the server's
// paths into timed movement, and tells its view by `GameDefine::ArmMsg` what has changed. Its states are
// those of `GameDefine::ArmState`.
class LArm : public LActor {
 public:
  LArm();
  explicit LArm(int id);
  void Made() override;

  // What it consists of (larm.cpp). ArmManager calls these in this order.
  void InitData();
  void SetInitData(int64_t uid, bool isMySelf, ArmType armType, int luaArmType);
  void SetArmData(const std::vector<int>& formatID, const std::vector<int>& allCount, int lostCount,
                  int formatGroupId);
  void SetSoldierTypeData(const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                          const std::vector<int>& roleCounts, const std::vector<int>& heroID);
  void SetWeaponID(int weaponID);
  void InitArmPos(engine::Vec3 pos);  // nobody is told what shows there
  void SetArmRange(float width, float height, engine::Vec3 offset);
  void SetStealth(bool isStealth);
  bool isStealth() const;
  void SetDeath();
  void SetSpeed(float speed);
  int armGroupNum() const;  // formations

  // Marches (larm_march.cpp). Paths lie on the ground, times are the server's milliseconds. An army near the
  // first point walks from where it stands; any other joins the march where it is by now.
  void Move(const std::vector<engine::Vec2>& points, float speed, double beginTime,
            double totalTime);
  void ArmyJumpToPos(engine::Vec2 pos);
  engine::Vec3 GetEndPos() const;  // zero without a path
  std::vector<engine::Vec3> CurClientPath() const;
  double GetArmyServerTime() const;
  void SetCurPosition(engine::Vec3 pos, bool isLogic) override;  // which ends its march
  void SetCurDir(engine::Vec3 dir, bool isLogic) override;  // of any length; without one it stays
  void Tick(float deltaTime) override;
  void Disable() override;

  // Fights and losses (larm.cpp).
  void StartFight();
  void EndFight();
  void ChangeMainFight(int64_t oldUid, int64_t newUid);
  void AddOrDeleteFight(bool isAdd, int64_t uid, bool isArm);
  void UpdateBlood(int lostCount);  // all losses so far

  // What the camera and the fog let through of it (larm.cpp). It looks whenever it has moved.
  bool IsArmInCameraIn() const;
  bool IsArmInFog() const;
  bool IsArmHudInFog() const;
  void CheckShowArmAndHud();  // tells what has changed
  void LookAgain();           // before the next picture
  void Look();                // if it is to

  // Fingers drag the player's own armies onto ground, armies and castles (larm_touch.cpp).
  bool OnTouchBegin() override;
  virtual void JumpTouchBegin();  // a drag that began on the user interface goes on here
  bool OnTouchDrag(float deltaTime) override;
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;
  // Under the finger. The last one stays highlighted until the next, or until this clears it.
  bool CheckSelectTarget(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle);
  void ClearLastClick();
  void ResetState() override;

  int64_t ArmId = 0;
  int luaArmType = 0;                     // the kind of object that the server's uid names
  float Speed = 0;                        // 0 while it stands
  float collisionSize = 0;                // across the ground that it keeps free of castles
  std::vector<int> formatID, allIDCount;  // of each formation: its id, its men
  int allSoldierCount = 0, lostSoldierCount = 0;
  int formatGroupId = 0;
  std::vector<int> heroID;  // their roles
  bool isFightEndTurn = false;
  int weaponID = -1;  // the formation of what rolls behind it; -1 for nothing
  bool isInFighting = false, isDeath = false;
  bool BSoldierDataChange = false;                     // its view has old roles
  std::vector<DynamicSoldierData> dynamicSoldierData;  // most men first
  int castIndex = 0;                                   // of the latest ray that has hit it

  // Beside what else is read of each army whenever the camera moves.
  ArmType AType = ArmType::NONE;
  bool IsMyself = false;  // the player's own
  bool isShowSolider = false, isShowArmHUD = false;
  BOOST_DESCRIBE_CLASS(LArm, (LActor),
                       (ArmId, IsMyself, AType, luaArmType, Speed, isShowSolider, isShowArmHUD,
                        collisionSize, formatID, allIDCount, allSoldierCount, lostSoldierCount,
                        formatGroupId, heroID, isFightEndTurn, weaponID, isInFighting, isDeath,
                        BSoldierDataChange, dynamicSoldierData, castIndex),
                       (), ())

 private:
  void Tell(GameDefine::ArmMsg message, const Args& values = {});
  bool isWalking() const;
  double ServerAhead() const;
  void MakeUpForSleep();
  bool ConvertToClientPath(const std::vector<engine::Vec2>& points, float& speed);
  engine::Vec3 CheckPathPoint(float deltaTime, double passed);
  int CheckPathIndex(double& passed) const;
  engine::Vec3 StepTo(engine::Vec3 goal, float deltaTime);
  void FaceTo(engine::Vec3 way);
  void WalkTo(engine::Vec3 place);
  void CheckToIdle();
  void BeginDrag();

  engine::Vec2 range_;          // on the ground, around its men
  engine::Vec3 middleOfRange_;  // from its place
  bool looksAgain_ = false;     // whether it may be seen
  bool isStealth_ = false;

  struct Order {
    std::vector<engine::Vec2> points;
    float speed = 0;
    double beginTime = 0;
    bool operator==(const Order&) const = default;
  };
  Order order_;                     // the latest one
  std::vector<engine::Vec3> path_;  // none while it stands
  std::vector<float> pathTimes_;    // seconds for each leg
  int pathIndex_ = 0;               // the leg that it walks on
  double marchBegan_ = 0;           // in real time
  double beginPassTime_ = 0;        // seconds that it had walked by then
  double serverAhead_ = 0;          // of the real time by then, in seconds

  bool isPressed_ = false;
  TroopTarget target_;
  int lastTold_ = 0;  // the frame in which the rules heard of the drag
};

}  // namespace client
