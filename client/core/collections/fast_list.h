#pragma once
#include <deque>
#include <limits>
#include <stdexcept>

#include "client/core/collections/index_obj.h"
#include "client/core/guarded_call.h"

namespace client::com::VORN::FastGeneric {

// A list of slots whose elements know their own slot, so that nothing is ever searched. An element
// that leaves empties its slot; the oldest empty one is filled first. T is an IIndexObj.
template <class T>
class FastList : public Object {
 public:
  explicit FastList(int capacity) {
    LUA_CONSTRUCTOR(FastList, capacity);
    if (capacity > 0) objList_.reserve(static_cast<size_t>(capacity));
  }

  // Adds an element, unless it is in a list already. `forceAdd` puts it behind all others.
  void Add(const Ref<T>& element, bool forceAdd = false) {
    LUA_METHOD(Add, element, forceAdd);
    if (element->index() >= 0) return;
    int16_t slot = forceAdd || recycle_.empty() ? NewSlot() : TakeEmptySlot();
    objList_[static_cast<size_t>(slot)] = element;
    element->index(slot);
    ++count_;
  }
  // Removes an element. Throws when it isn't in this list.
  void Remove(const Ref<T>& element) {
    LUA_METHOD(Remove, element);
    int16_t slot = element->index();
    if (Item(slot) != element) throw std::out_of_range("The element is not in this list");
    Ref<T> keep = element;  // the argument may be the slot's own reference
    objList_[static_cast<size_t>(slot)] = none;
    keep->index(-1);
    recycle_.push_back(slot);
    --count_;
  }
  // Whether the element is in any list, not only in this one.
  bool Contains(const Ref<T>& element) const {
    LUA_METHOD(Contains, element);
    return element->index() != -1;
  }

  // Calls each element, in the order of the slots. Elements may come and go meanwhile: one that
  // joins behind the present slot is still called. One that fails stops no other.
  template <class Call>
  void ForEach(Call call) {
    Ref<FastList> keep(this);  // the list's owner may drop it meanwhile
    for (size_t slot = 0; slot < objList_.size(); ++slot) {
      if (Ref<T> element = objList_[slot]) GuardedCall(*element, call);
    }
  }
  // The element in a slot. None for an empty slot and for numbers outside the list.
  Ref<T> Item(int slot) const {
    LUA_METHOD(Item, slot);
    auto place = static_cast<size_t>(slot);
    return place < objList_.size() ? objList_[place] : Ref<T>();
  }
  // The number of slots, empty ones included.
  int ArrayCount() const { LUA_GET(ArrayCount, static_cast<int>(objList_.size())); }
  int16_t Capacity() const { LUA_GET(Capacity, static_cast<int16_t>(objList_.size())); }
  int16_t Count() const { LUA_GET(Count, count_); }

  // Moves the elements together, in their order. The empty slots stay, behind them.
  void Tight() {
    LUA_METHOD(Tight);
    size_t filled = 0;
    bool moved = false;
    for (size_t i = 0; i < objList_.size(); ++i) {
      if (!objList_[i]) continue;
      if (i != filled) {
        objList_[filled] = std::move(objList_[i]);
        objList_[filled]->index(static_cast<int16_t>(filled));
        moved = true;
      }
      ++filled;
    }
    if (!moved) return;
    recycle_.clear();
    for (size_t i = filled; i < objList_.size(); ++i) recycle_.push_back(static_cast<int16_t>(i));
  }
  // Empties the list. Its former elements keep their slot numbers: they can't be added again until
  // these are -1.
  void Clear() {
    LUA_METHOD(Clear);
    objList_.clear();
    recycle_.clear();
    count_ = 0;
  }
  BOOST_DESCRIBE_CLASS(FastList, (Object), (), (), ())

 private:
  int16_t NewSlot() {
    LUA_METHOD(NewSlot);
    if (objList_.size() >= std::numeric_limits<int16_t>::max()) {
      throw std::length_error("A slot list holds at most 32767 slots");
    }
    objList_.emplace_back();
    return static_cast<int16_t>(objList_.size() - 1);
  }
  int16_t TakeEmptySlot() {
    LUA_METHOD(TakeEmptySlot);
    int16_t slot = recycle_.front();
    recycle_.pop_front();
    return slot;
  }

  std::vector<Ref<T>> objList_;
  std::deque<int16_t> recycle_;  // the list's empty slots, oldest first
  int16_t count_ = 0;
};

}  // namespace client::com::VORN::FastGeneric
