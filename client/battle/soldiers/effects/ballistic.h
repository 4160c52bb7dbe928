#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client {

// How each kind of effect moves in a frame: where it is next, from its record and that of its emitter. For
// any thread.
struct Ballistic {
  static AffectRetData CalcTrans(float deltaTime, const HubData& hub, const AffectData& effect);
};

}  // namespace client
