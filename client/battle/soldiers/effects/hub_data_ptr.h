#pragma once
#include <array>
#include <bit>
#include <cstddef>

#include "client/battle/soldiers/effects/data_ptr_array.h"
#include "engine/math/math.h"

namespace client {

// A value that stands anywhere in memory. It is read and written as a copy.
template <class T>
struct Unaligned {
  Unaligned(const T& value = T()) : bytes_(std::bit_cast<Bytes>(value)) {}
  operator T() const { return std::bit_cast<T>(bytes_); }

 private:
  using Bytes = std::array<std::byte, sizeof(T)>;

  Bytes bytes_;
};

// What the effects of one emitter read of it.
struct HubData {
  engine::Quat soldierRot;  // turns the effects
  engine::Mat4 soldierMat;  // the shooter's place in the world
  engine::Vec3 enmyPos{};   // zero until there is a target
  float enmyRadius = 0;
  float angle = 0;  // degrees by which the part that shoots is turned about the world's up
  float effectScale = 0;
  int32_t isReDir = 0;  // 1 while that part faces another way than the shooter
  Unaligned<int64_t> enemyUid{};
  bool enemyIsArm = false;             // otherwise it is a castle
  Unaligned<engine::Vec3> tangePos{};  // the shooter's place, about which that part turns
  Unaligned<float> initScale{};
};
static_assert(offsetof(HubData, soldierRot) == 0 && offsetof(HubData, soldierMat) == 16 &&
              offsetof(HubData, enmyPos) == 80 && offsetof(HubData, enmyRadius) == 92 &&
              offsetof(HubData, angle) == 96 && offsetof(HubData, effectScale) == 100 &&
              offsetof(HubData, isReDir) == 104 && offsetof(HubData, enemyUid) == 108 &&
              offsetof(HubData, enemyIsArm) == 116 && offsetof(HubData, tangePos) == 117 &&
              offsetof(HubData, initScale) == 129);

// Where there is something to shoot at. A place near the world's origin counts as nothing.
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

class HubDataPtrArray : public com::VORN::FastGeneric::DataPtrArray<HubData> {
 public:
  explicit HubDataPtrArray(int capacity);
  BOOST_DESCRIBE_CLASS(HubDataPtrArray, (com::VORN::FastGeneric::DataPtrArray<HubData>), (), (), ())

 protected:
  void ResetPtr(const Ref<com::VORN::FastGeneric::DataPtr>& handle) override;
  Ref<com::VORN::FastGeneric::DataPtr> MakePtrObj() override;
};

}  // namespace client
