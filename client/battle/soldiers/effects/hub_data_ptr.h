#pragma once
#include "client/battle/soldiers/effects/data_ptr_array.h"
#include "engine/math/math.h"

namespace client {

// What the effects of one emitter read of it.
struct HubData {
  engine::Quat soldierRot;  // the rotation that effects take over
  engine::Mat4 soldierMat;  // the shooter's place in the world
  engine::Vec3 enmyPos{};   // the target's place; zero until there is one
  float enmyRadius = 0;
  float angle = 0;  // degrees by which the part that shoots is turned about the world's up
  float effectScale = 0;
  int isReDir = 0;  // whether the part that shoots faces another way than the shooter
  int64_t enemyUid = 0;
  bool enemyIsArm = false;  // whether the enemy is an army, not a castle
  engine::Vec3 tangePos{};  // the point about which the part that shoots turns
  float initScale = 0;
};

// Whether there is something to shoot at. A place near the world's origin counts as nothing.
inline bool HasTarget(const HubData& hub) { return dot(hub.enmyPos, hub.enmyPos) >= 0.5f; }

// The handle of an emitter's record. Tells when the record has moved to another slot.
class HubDataPtr : public com::VORN::FastGeneric::DataPtr {
 public:
  using OnIndexChange = Delegate<void(const Ref<HubDataPtr>& handle)>;

  HubData& dataptr() const {
    if (!rawPtr) throw engine::NoObject();
    return *static_cast<HubData*>(rawPtr);
  }

  void RegHandle(const OnIndexChange& callback);
  void UnregHandle(const OnIndexChange& callback);

  int16_t index() const override;
  void index(int16_t slot) override;

  DelegateList<void(const Ref<HubDataPtr>& handle)> onIndexChange;
  BOOST_DESCRIBE_CLASS(HubDataPtr, (com::VORN::FastGeneric::DataPtr), (onIndexChange), (), ())
};

class HubDataPtrArray : public com::VORN::FastGeneric::DataPtrArray<HubDataPtr> {
 public:
  explicit HubDataPtrArray(int capacity);
  BOOST_DESCRIBE_CLASS(HubDataPtrArray, (com::VORN::FastGeneric::DataPtrArray<HubDataPtr>), (), (),
                       ())
};

}  // namespace client
