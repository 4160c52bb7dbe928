#pragma once
#include "client/core/pools/life_of.h"
#include "client/scene/lactor.h"

namespace client {

class LArm;
class LCastle;

// The army or castle onto which the player is dragging troops. It is highlighted, and the rules hear where
// the drag points and where it ends.
class TroopTarget {
 public:
  // What the finger points at.
  struct Pointed {
    Ref<LArm> army;
    Ref<LCastle> castle;
    explicit operator bool() const { return army || castle; }
  };

  // Troops of this army or castle are dragged from now on, beginning at the finger.
  void Begin(int64_t troops);
  bool IsFarFromBeginning() const;  // the finger
  // Looks under the finger, in every third call only. True with none of them in between, when all stays as it is.
  bool Look(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle);
  // Another target than the present one takes its highlight. An army that can't be one leaves none.
  void Choose(const Pointed& pointed, bool canBeTarget);
  // Tells the rules where the drag points. Castles don't count during the tutorial's opening animation.
  void Tell(bool castlesCount = true) const;
  // Once for each drag: it goes on for long, away from where it began.
  void TellOfLongDrag(float deltaTime);
  // What the troops were dropped on.
  void TellDrop(WorldRayTarget rayType, const Ref<LActor>& rayActor, engine::Vec3 clickPoint) const;

  void Leave();  // and the target loses its highlight

 private:
  int64_t troops_ = 0;
  engine::Vec2 beganAt_;  // on the screen
  float seconds_ = 0;     // away from there
  bool toldOfLongDrag_ = false;
  int looks_ = 0;

  LifeOf<LArm> army_;
  LifeOf<LCastle> castle_;
};

}  // namespace client
