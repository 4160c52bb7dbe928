#pragma once
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "client/battle/armies/troop_target.h"
#include "client/core/game_define.h"
#include "client/scene/lactor.h"

namespace client {

// How many soldiers of one role an army has.
struct DynamicSoldierData {
  int roleId = 0, roleType = 0, roleCount = 0;
  bool operator==(const DynamicSoldierData&) const = default;
};
BOOST_DESCRIBE_STRUCT(DynamicSoldierData, (), (roleId, roleType, roleCount))

// An army on the world map, as the rules lead it. It keeps what the server says of it,
// turns the server's paths into timed movement, and tells its view by
// `GameDefine::ArmMsg` what has changed. Its states are those of `GameDefine::ArmState`.
class LArm : public LActor {
 public:
  LArm();
  explicit LArm(int id);
  void Made() override;

  // The army's formations, soldiers and place (larm.cpp). ArmManager calls these in this order.
  void InitData();
  void SetInitData(int64_t uid, bool isMySelf, ArmType armType, int luaArmType);
  void SetArmData(const std::vector<int>& formatID, const std::vector<int>& allCount, int lostCount,
                  int formatGroupId);
  void SetSoldierTypeData(const std::vector<int>& roleIds, const std::vector<int>& roleTypes,
                          const std::vector<int>& roleCounts, const std::vector<int>& heroID);
  void SetWeaponID(int weaponID);
  void InitArmPos(engine::Vec3 pos);  // decides what shows, without telling anybody
  void SetArmRange(float width, float height, engine::Vec3 offset);
  void SetStealth(bool isStealth);
  bool isStealth() const;
  void SetDeath();
  void SetSpeed(float speed);
  int armGroupNum() const;  // the number of formations

  // The army's marches (larm_march.cpp). Paths lie on the ground, times are the
  // server's milliseconds. An army near the first point of a path walks from where it
  // stands; any other joins the march where the server's army is by now.
  void Move(const std::vector<engine::Vec2>& points, float speed, double beginTime,
            double totalTime);
  void ArmyJumpToPos(engine::Vec2 pos);
  engine::Vec3 GetEndPos() const;  // the end of the present path, zero without one
  std::vector<engine::Vec3> CurClientPath() const;
  double GetArmyServerTime() const;
  // Puts the army elsewhere, which ends its march.
  void SetCurPosition(engine::Vec3 pos, bool isLogic) override;
  // Takes a direction of any length. A zero one is ignored.
  void SetCurDir(engine::Vec3 dir, bool isLogic) override;
  void Tick(float deltaTime) override;
  void Disable() override;

  // Fights and losses of the army (larm.cpp).
  void StartFight();
  void EndFight();
  void ChangeMainFight(int64_t oldUid, int64_t newUid);
  void AddOrDeleteFight(bool isAdd, int64_t uid, bool isArm);
  void UpdateBlood(int lostCount);  // takes the number of all losses so far

  // Whether camera and fog let the army and its plate be seen (larm.cpp). The army
  // looks anew whenever it has moved.
  bool IsArmInCameraIn() const;
  bool IsArmInFog() const;
  bool IsArmHudInFog() const;
  void CheckShowArmAndHud();  // tells the view what can be seen now and what no longer
  void LookAgain();           // asks for a new look before the next picture
  void Look();                // looks anew, if that was asked for

  // Fingers drag the player's own armies onto ground, armies and castles (larm_touch.cpp).
  bool OnTouchBegin() override;
  virtual void JumpTouchBegin();  // a drag that began on the user interface goes on here
  bool OnTouchDrag(float deltaTime) override;
  void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                  engine::Vec3 clickPoint) override;
  // Looks for an army or castle under the finger. The last one stays highlighted until
  // there is another, or until `ClearLastClick`.
  bool CheckSelectTarget(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle);
  void ClearLastClick();
  void ResetState() override;

  int64_t ArmId = 0;
  int luaArmType = 0;       // the kind of object that the server's uid names
  float Speed = 0;          // the speed of the march, 0 while the army stands
  float collisionSize = 0;  // diameter of the ground that the army keeps free of castles
  std::vector<int> formatID, allIDCount;  // ids and men of the formations
  int allSoldierCount = 0, lostSoldierCount = 0;
  int formatGroupId = 0;
  std::vector<int> heroID;  // the roles of the army's heroes
  bool isFightEndTurn = false;
  int weaponID = -1;  // the formation of the weapon that rolls behind the army, or -1
  bool isInFighting = false, isDeath = false;
  bool BSoldierDataChange = false;                     // the view still shows the former roles
  std::vector<DynamicSoldierData> dynamicSoldierData;  // the army's roles, most men first
  int castIndex = 0;  // index of this army among the hits of the latest ray

  // These fields stand together, since all of them are read of each army whenever the camera moves.
  ArmType AType = ArmType::NONE;
  bool IsMyself = false;  // whether the army is the player's own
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

  engine::Vec2 range_;          // width and depth of the ground round the army's men
  engine::Vec3 middleOfRange_;  // way from the army's place to the middle of its men
  bool looksAgain_ = false;     // whether the army is to look anew what can be seen of it
  bool isStealth_ = false;

  struct Order {
    std::vector<engine::Vec2> points;
    float speed = 0;
    double beginTime = 0;
    bool operator==(const Order&) const = default;
  };
  Order order_;                     // the server's latest order to march
  std::vector<engine::Vec3> path_;  // the present path, empty while the army stands
  std::vector<float> pathTimes_;    // seconds for each leg of the path
  int pathIndex_ = 0;               // the leg of the path on which the army walks
  double marchBegan_ = 0;           // real time at which the march began
  double beginPassTime_ = 0;        // how many seconds of the way the army had behind it then
  double serverAhead_ = 0;  // how far the server's clock was ahead of real time then, in seconds

  bool isPressed_ = false;
  TroopTarget target_;
  int lastTold_ = 0;  // the frame in which the rules heard of the drag last
};

}  // namespace client
