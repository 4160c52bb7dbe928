#pragma once
#include "client/core/pools/life_of.h"
#include "client/scene/lactor.h"

namespace client {

class LArm;
class LCastle;

// The army or castle onto which the player is dragging troops. It is highlighted, and
// the rules hear where the drag points and where it ends.
class TroopTarget {
 public:
  // What the finger points at: an army, a castle, or neither.
  struct Pointed {
    Ref<LArm> army;
    Ref<LCastle> castle;
    explicit operator bool() const { return army || castle; }
  };

  // Troops of this army or castle are dragged from now on, beginning at the finger.
  void Begin(int64_t troops);
  bool IsFarFromBeginning() const;  // whether the finger is far from the drag's beginning
  // Looks for an army or castle under the finger, but only in every third call. In
  // between it answers true without either, and all stays as it is.
  bool Look(Out<Ref<LArm>> army, Out<Ref<LCastle>> castle);
  // Moves the highlight from the present target to another one. An army that can't be a
  // target gets none.
  void Choose(const Pointed& pointed, bool canBeTarget);
  // Tells the rules where the drag points. Castles don't count during the tutorial's
  // opening animation.
  void Tell(bool castlesCount = true) const;
  // Tells the rules once that a drag goes on for long, away from where it began.
  void TellOfLongDrag(float deltaTime);
  // Tells the rules onto what the troops were dropped.
  void TellDrop(WorldRayTarget rayType, const Ref<LActor>& rayActor, engine::Vec3 clickPoint) const;

  void Leave();  // forgets the target, which loses its highlight

 private:
  int64_t troops_ = 0;
  engine::Vec2 beganAt_;  // where the drag began on the screen
  float seconds_ = 0;     // how long the finger has been away from the drag's beginning
  bool toldOfLongDrag_ = false;
  int looks_ = 0;

  LifeOf<LArm> army_;
  LifeOf<LCastle> castle_;
};

}  // namespace client
