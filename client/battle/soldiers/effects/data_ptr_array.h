#pragma once
#include <algorithm>
#include <deque>
#include <limits>
#include <stdexcept>
#include <vector>

#include "client/core/collections/index_obj.h"

namespace client::com::VORN::FastGeneric {

// Plain records in one block of memory, which a job can take as a whole. Emitters and
// effects keep handles of their records: the block moves when it grows, and the handles
// follow. A handle that has lost its slot has no record. A slot that is taken again
// still holds what its last owner wrote.
template <class Handle>
class DataPtrArray : public Object {
 public:
  using T = std::remove_reference_t<decltype(std::declval<Handle>().dataptr())>;
  static constexpr int MostSlots = std::numeric_limits<int16_t>::max() + 1;

  ~DataPtrArray() override { LetGoOfHandles(); }

  // A new handle with one reference, on the slot that has been free for longest. None
  // when all possible slots are taken.
  Ref<DataPtr> SpawnDataPtr() {
    LUA_METHOD(SpawnDataPtr);
    if (count_ == MostSlots) return none;
    Ref<DataPtr> handle = MakePtrObj();
    handle->IncRef();
    if (recycle_.empty()) MemReAllocation(std::clamp(count_ * 2, 1, MostSlots));
    int16_t slot = recycle_.front();
    recycle_.pop_front();
    ptrList_[slot] = handle;
    ++count_;
    handle->index(slot);
    ResetPtr(handle);
    return handle;
  }

  // Gives one reference to a record back. The last one frees the slot.
  void RestorDataPtr(const Ref<DataPtr>& handle) {
    LUA_METHOD(RestorDataPtr, handle);
    handle->DecRef();
    TryRetrieve(handle);
  }
  // Frees the slot of a handle without references. Does nothing when that slot is free
  // already, as somebody else may have it by now.
  void TryRetrieve(const Ref<DataPtr>& handle) {
    LUA_METHOD(TryRetrieve, handle);
    if (handle->nRef >= 1 || !Holds(handle)) return;
    recycle_.push_back(handle->index());
    ptrList_[handle->index()] = none;
    handle->rawPtr = nullptr;
    --count_;
  }

  // Frees all slots.
  void Clear() {
    LUA_METHOD(Clear);
    LetGoOfHandles();
    std::ranges::fill(ptrList_, none);
    count_ = 0;
    FreeFrom(0);
  }

  // Takes a new block with room for `capacity` records. They move together at its
  // front, in their order.
  void MemReAllocation(int capacity) {
    LUA_METHOD(MemReAllocation, capacity);
    if (capacity < count_ || capacity > MostSlots) {
      throw std::length_error("A store has room for its records in use, and for 32768 at most");
    }
    std::vector<T> block(capacity);
    std::vector<Ref<DataPtr>> handles;
    for (size_t slot = 0; slot < ptrList_.size(); ++slot) {
      if (!ptrList_[slot]) continue;
      T& record = block[handles.size()] = dataArray_[slot];
      // The record is set first, since whoever hears of it may fail.
      ptrList_[slot]->rawPtr = &record;
      handles.push_back(ptrList_[slot]);
    }
    dataArray_.swap(block);
    ptrList_ = handles;
    ptrList_.resize(capacity);
    FreeFrom(count_);
    for (size_t i = 0; i < handles.size(); ++i) {
      handles[i]->index(static_cast<int16_t>(i));
      ResetPtr(handles[i]);
    }
  }

  // All records, those of free slots included.
  const std::vector<T>& GetDataArray() const { return dataArray_; }
  int Count() const {  // the number of slots in use
    LUA_GET(Count);
    return count_;
  }
  BOOST_DESCRIBE_CLASS(DataPtrArray, (Object), (MostSlots), (), ())

 protected:
  explicit DataPtrArray(int capacity) {
    LUA_CONSTRUCTOR(DataPtrArray, capacity);
    MemReAllocation(capacity);
  }

  // Points the handle at the record of its slot.
  void ResetPtr(const Ref<DataPtr>& handle) {
    LUA_METHOD(ResetPtr, handle);
    handle->SetDataPtr(&dataArray_.at(handle->index()));
  }
  // Makes a handle that has no slot yet.
  Ref<DataPtr> MakePtrObj() {
    LUA_METHOD(MakePtrObj);
    return New<Handle>();
  }

 private:
  bool Holds(const Ref<DataPtr>& handle) const {
    LUA_METHOD(Holds, handle);
    int16_t slot = handle->index();
    return slot >= 0 && static_cast<size_t>(slot) < ptrList_.size() && ptrList_[slot] == handle;
  }
  void LetGoOfHandles() noexcept {
    for (const Ref<DataPtr>& handle : ptrList_) {
      if (handle) handle->rawPtr = nullptr;
    }
  }
  void FreeFrom(int first) {
    LUA_METHOD(FreeFrom, first);
    recycle_.clear();
    for (int i = first; i < static_cast<int>(dataArray_.size()); ++i) {
      recycle_.push_back(static_cast<int16_t>(i));
    }
  }

  std::vector<T> dataArray_;
  std::vector<Ref<DataPtr>> ptrList_;  // handles by slot; none for a free slot
  std::deque<int16_t> recycle_;        // the free slots, oldest first
  int count_ = 0;
};

}  // namespace client::com::VORN::FastGeneric
