#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client {

class LArm;
class RArm;

// The armies on the world map. Nobody makes any yet.
class ArmManager : public ModuleManager<ArmManager> {
 public:
  Ref<LArm> GetArmy(int64_t uid) const;
  Ref<RArm> GetRArmy(int64_t uid) const;      // what shows it
  engine::Vec3 GetArmPos(int64_t uid) const;  // zero without an army
  // Whether battles are heard.
  bool IsShowAudio() const;
  bool IsArmInCamera(engine::Rect rect) const;
  // Whether the player may drag this army, or troops out of this castle. The rules tell.
  bool GetIsCanDrag(int64_t uid, bool isArm);

  // While the player looks for a place for a castle, armies show the ground on which they stand.
  void EnterArmyCollisionModel(bool enter);
  // True when no army is in its way. Each shows whether it is.
  bool CheckIntersectWithCastle(engine::Vec3 castlePos, float castleSize);

  bool isWorldStage = true;  // otherwise the player builds
  int defautArmLayer = 0;    // on which armies are drawn
  // By uid: the player's own armies, those of others, and what shows them.
  OrderedMap<int64_t, Ref<LArm>> _aliveMyLArm, _aliveLArm;
  OrderedMap<int64_t, Ref<RArm>> _aliveRArm;
  bool bPlaceFortressModel = false;  // the player looks for a place
  BOOST_DESCRIBE_CLASS(ArmManager, (ModuleManager<ArmManager>),
                       (isWorldStage, defautArmLayer, _aliveMyLArm, _aliveLArm, _aliveRArm,
                        bPlaceFortressModel),
                       (), ())

 private:
  Delegate<bool(int64_t uid, bool isArm)> isCanDrag_;
};

}  // namespace client
