#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace client {

struct PositionData;

// A soldier's place in a formation that artists lay out. It tells the layout when it is
// moved, and when the order in which its soldier falls or its scale was changed.
class ArmActor : public engine::Component {
 public:
  ArmActor();

  void SetInit(int death, float initScale);
  void SetOtherData(const PositionData& data);  // the place with which this one is exchanged

  int Id = 0;      // the role of the soldier who stands here
  int TypeId = 0;  // the soldier's kind, a SoldierType
  int StandIdx = 0;
  Delegate<void()> OnTransformChanged, OnDeathIndexChanged;
  int formatID = 0;
  int DeathIndex = 0;
  float Scale = 1;
  int ExchangeId = 0, ExchangeTypeId = 0, ExchangeDeathIndex = 0;
  float ExchangeScale = 1;
  BOOST_DESCRIBE_CLASS(ArmActor, (engine::Component),
                       (Id, TypeId, StandIdx, OnTransformChanged, OnDeathIndexChanged, formatID,
                        DeathIndex, Scale, ExchangeId, ExchangeTypeId, ExchangeDeathIndex,
                        ExchangeScale),
                       (), ())

 protected:
  void update() override;

 private:
  // The place, order and scale that the layout was told last.
  engine::Vec3 lastPosition_;
  int deathIndex_ = 0;
  float scale_ = 1;
};

}  // namespace client
