/*
 * Links behaviour objects and their enum values both ways: LCBEnum gives the value of an object,
 * and the factory makes an object for a value, so a new kind of behaviour needs an entry in both.
 */
#include "client/scene/lod/lod_change_behaviour.h"

#include "engine/base/record.h"

namespace client {

LodChangeBehaviourEnum LodChangeBehaviour::LCBEnum() const {
  LUA_GET(LCBEnum);
  return LodChangeBehaviourEnum::NONE;
}
LodChangeBehaviourEnum LodChangeScale::LCBEnum() const {
  LUA_GET(LCBEnum);
  return LodChangeBehaviourEnum::SCALE;
}
LodChangeBehaviourEnum LodChangeReplace::LCBEnum() const {
  LUA_GET(LCBEnum);
  return LodChangeBehaviourEnum::REPLACE;
}
LodChangeBehaviourEnum LodChangeVisible::LCBEnum() const {
  LUA_GET(LCBEnum);
  return LodChangeBehaviourEnum::VISIBLE;
}

Ref<LodChangeBehaviour> LodChangeFactory::CreateLodChange(LodChangeBehaviourEnum kind) {
  LUA_STATIC(LodChangeFactory, CreateLodChange, kind);
  switch (kind) {
    case LodChangeBehaviourEnum::SCALE: return New<LodChangeScale>();
    case LodChangeBehaviourEnum::REPLACE: return New<LodChangeReplace>();
    case LodChangeBehaviourEnum::VISIBLE: return New<LodChangeVisible>();
    // NONE and unknown values give the base, whose own LCBEnum is NONE, so the caller gets an
    // object in either case.
    default: return New<LodChangeBehaviour>();
  }
}

REGISTER_TYPE(LodChangeBehaviour);
REGISTER_TYPE(LodChangeScale);
REGISTER_TYPE(LodChangeReplace);
REGISTER_TYPE(LodChangeVisible);

}  // namespace client
