#pragma once
#include "client/battle/armies/rarm.h"

namespace client {

// An army of the open world. It shows less the higher the camera is.
class RWorldArm : public RArm {
 public:
  void Show() override;
  void InitSoldierEnd() override;
  void TransformLodChange() override;
  void GotoFightMove() override;
  void SetMoveFollow();  // soldiers chase the enemy, or stay in their places
  BOOST_DESCRIBE_CLASS(RWorldArm, (RArm), (), (), ())

 protected:
  virtual bool Chases() const = 0;

 private:
  std::optional<bool> follows_;  // whether the soldiers were told to chase the enemy
};

// A player's army. From far away one model stands for it: it comes before the soldiers go, and
// goes when the first of them is there. Its soldiers chase an enemy onto whom the army marches.
class RPlayerArm : public RWorldArm {
 public:
  void Show() override;

  void ShowLodObj();
  void HideLodObj();
  BOOST_DESCRIBE_CLASS(RPlayerArm, (RWorldArm), (), (), ())

 private:
  bool Chases() const override;
  bool IsFar() const;  // whether the far model is to stand for the army
  bool KeepsSoldiers() const override;
};

// An army that gathers, and stands for several players.
class RGatherArm : public RPlayerArm {
 public:
  BOOST_DESCRIBE_CLASS(RGatherArm, (RPlayerArm), (), (), ())
};

class RMonsterArm : public RWorldArm {
 public:
  // Reads the formations. Those that no table knows keep their place, too.
  void GetForamtion() override;
  // Whether men who fell show again, which they do as soon as all are healed.
  bool StandsUp() const override;
  BOOST_DESCRIBE_CLASS(RMonsterArm, (RWorldArm), (), (), ())

 private:
  bool Chases() const override;
};

// An army of the tutorial's world, seen closely from every height.
class RNewPlayerArm : public RArm {
 public:
  void Start() override;
  BOOST_DESCRIBE_CLASS(RNewPlayerArm, (RArm), (), (), ())
};

// An army that looks the same from every height, and that fingers don't hit.
class RSteadyArm : public RArm {
 public:
  explicit RSteadyArm(float soldierScale);
  void Start() override;
  void WorldTransformScaleChange(float scale) override;
  void RushBoxSize() override;
  BOOST_DESCRIBE_CLASS(RSteadyArm, (RArm), (), (), ())

 private:
  const float itsScale_;
};

// The troops that the tutorial leads round the new player's city.
class RCityNewPlayerArm : public RSteadyArm {
 public:
  RCityNewPlayerArm();
  BOOST_DESCRIBE_CLASS(RCityNewPlayerArm, (RSteadyArm), (), (), ())
};

// A legion of the endless land. Fingers hit the block of land on which it stands instead.
class REndlessArm : public RSteadyArm {
 public:
  REndlessArm();
  BOOST_DESCRIBE_CLASS(REndlessArm, (RSteadyArm), (), (), ())
};

}  // namespace client
