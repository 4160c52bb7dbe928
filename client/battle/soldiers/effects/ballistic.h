#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client {

// How each kind of effect moves in a frame: its next place, worked out from its record
// and that of its emitter. Any thread may call this.
struct Ballistic {
  static AffectRetData CalcTrans(float deltaTime, const HubData& hub, const AffectData& effect);
};

}  // namespace client
