#pragma once
#include "client/battle/armies/rarm.h"

namespace client {

// A player's army. From far away one model stands for it. Its soldiers follow an enemy onto whom it marches.
class RPlayerArm : public RArm {
 public:
  void Disable() override;
  void TransformLodChange() override;
  void RushBoxSize() override;
  void InitSoldierEnd() override;
  void GoToWalk() override;
  void GotoFightMove() override;
  void SetStealth() override;
  void OnReceiveMsg(int message, const Args& ps) override;

  void ShowLodObj();
  void HideLodObj();
  void SetMoveFollow();
  BOOST_DESCRIBE_CLASS(RPlayerArm, (RArm), (), (), ())

 private:
  bool isShowLodObj_ = false;
};

// An army that gathers, and stands for several players.
class RGatherArm : public RPlayerArm {
 public:
  BOOST_DESCRIBE_CLASS(RGatherArm, (RPlayerArm), (), (), ())
};

class RMonsterArm : public RArm {
 public:
  void TransformLodChange() override;
  void RushBoxSize() override;
  void GetForamtion() override;     // each keeps its place, also when no table knows it
  void UpdateArmyBlood() override;  // once healed it stands as on the first day
  void GotoFightMove() override;
  void SetMoveFollow();
  BOOST_DESCRIBE_CLASS(RMonsterArm, (RArm), (), (), ())
};

// An army of the tutorial's world, seen closely from every height.
class RNewPlayerArm : public RArm {
 public:
  void Start() override;
  void GoToWalk() override;
  BOOST_DESCRIBE_CLASS(RNewPlayerArm, (RArm), (), (), ())
};

}  // namespace client
