/*
 * Keeps an effect's state in the record behind dataptr and offers its fields as properties. Made
 * fills the record with starting values through InitData, and Destroy drops the reference. The
 * properties need a record, since they do not check for one; isValid does.
 */
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

PEffectBase::PEffectBase(const Ref<EffectDataPtr>& dataptr) : dataptr(dataptr) {
  LUA_CONSTRUCTOR(PEffectBase, dataptr);
}

void PEffectBase::Made() {
  LUA_METHOD(Made);
  InitData();
}

void PEffectBase::InitData() {
  LUA_METHOD(InitData);
  AffectData& data = Data();
  data.position = {};
  data.rotation = engine::Quat::identity;
  // With -1 neither a time nor the index can be mistaken for a real 0.
  data.currTime = data.startTime = data.endTime = -1;
  data.flags = 0;
  data.hubIdx = -1;
}

void PEffectBase::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  dataptr = none;
}

// Only the lowest flag bit counts: flags of 3 are valid, flags of 2 are not.
bool PEffectBase::isValid() const {
  LUA_GET(isValid);
  return dataptr && (Data().flags & 1);
}

// Getters return copies, so changing one coordinate means writing the whole vector back.
#define RECORD_PROPERTY(Type, Name, member) \
  Type PEffectBase::Name() const {          \
    LUA_GET(Name);                          \
    return Data().member;                   \
  }                                         \
  void PEffectBase::Name(Type value) {      \
    LUA_SET(Name, value);                   \
    Data().member = value;                  \
  }
RECORD_PROPERTY(engine::Vec3, position, position)
RECORD_PROPERTY(engine::Quat, rotation, rotation)
RECORD_PROPERTY(float, currTime, currTime)
RECORD_PROPERTY(float, startTime, startTime)
RECORD_PROPERTY(float, endTime, endTime)
RECORD_PROPERTY(engine::Vec3, startPos, startPos)
RECORD_PROPERTY(engine::Vec3, endPos, endPos)
RECORD_PROPERTY(float, initScale, initScale)
RECORD_PROPERTY(int16_t, flagBits, flags)
RECORD_PROPERTY(float, speedScale, speedScale)
RECORD_PROPERTY(int16_t, hubIdx, hubIdx)

}  // namespace client::Parallal
