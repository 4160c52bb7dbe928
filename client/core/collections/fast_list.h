#pragma once
#include <deque>
#include <limits>
#include <stdexcept>

#include "client/core/collections/index_obj.h"

namespace client::com::VORN::FastGeneric {

// A list of slots whose elements know their own slot, so that nothing is ever searched. An element
// that leaves empties its slot; the oldest empty one is filled first. Walk the slots from 0 to
// ArrayCount - 1 and skip the empty ones. T is an IIndexObj.
template <class T>
class FastList : public Object {
 public:
  explicit FastList(int capacity) {
    LUA_CONSTRUCTOR(FastList, capacity);
    if (capacity > 0) objList.reserve(static_cast<size_t>(capacity));
  }

  // Does nothing for an element that is in a list already. `forceAdd` puts it behind all others.
  void Add(const Ref<T>& element, bool forceAdd = false) {
    LUA_METHOD(Add, element, forceAdd);
    if (element->index() >= 0) return;
    int16_t slot = forceAdd || recycle.empty() ? NewSlot() : TakeEmptySlot();
    objList[static_cast<size_t>(slot)] = element;
    element->index(slot);
    ++mCount;
  }
  // Throws for an element that isn't in this list.
  void Remove(const Ref<T>& element) {
    LUA_METHOD(Remove, element);
    int16_t slot = element->index();
    if (Item(slot) != element) throw std::out_of_range("The element is not in this list");
    Ref<T> keep = element;  // which may be the slot's own reference
    objList[static_cast<size_t>(slot)] = none;
    keep->index(-1);
    recycle.push_back(slot);
    --mCount;
  }
  // Whether it is in any list.
  bool Contains(const Ref<T>& element) const {
    LUA_METHOD(Contains, element);
    return element->index() != -1;
  }

  // None for an empty slot and for numbers outside the list.
  Ref<T> Item(int slot) const {
    LUA_METHOD(Item, slot);
    return slot >= 0 && slot < ArrayCount() ? objList[static_cast<size_t>(slot)] : Ref<T>();
  }
  // The number of slots, empty ones included.
  int ArrayCount() const {
    LUA_GET(ArrayCount);
    return static_cast<int>(objList.size());
  }
  int16_t Capacity() const {
    LUA_GET(Capacity);
    return static_cast<int16_t>(objList.size());
  }
  int16_t Count() const {
    LUA_GET(Count);
    return mCount;
  }

  // Moves the elements together, in their order. The empty slots stay, behind them.
  void Tight() {
    LUA_METHOD(Tight);
    size_t filled = 0;
    bool moved = false;
    for (size_t i = 0; i < objList.size(); ++i) {
      if (!objList[i]) continue;
      if (i != filled) {
        objList[filled] = std::move(objList[i]);
        objList[filled]->index(static_cast<int16_t>(filled));
        moved = true;
      }
      ++filled;
    }
    if (!moved) return;
    recycle.clear();
    for (size_t i = filled; i < objList.size(); ++i) recycle.push_back(static_cast<int16_t>(i));
  }
  // The former elements keep their slot numbers: they can't be added again until these are -1.
  void Clear() {
    LUA_METHOD(Clear);
    objList.clear();
    recycle.clear();
    mCount = 0;
  }
  BOOST_DESCRIBE_CLASS(FastList, (Object), (), (), ())

 private:
  int16_t NewSlot() {
    LUA_METHOD(NewSlot);
    if (objList.size() >= std::numeric_limits<int16_t>::max()) {
      throw std::length_error("A slot list holds at most 32767 slots");
    }
    objList.emplace_back();
    return static_cast<int16_t>(objList.size() - 1);
  }
  int16_t TakeEmptySlot() {
    LUA_METHOD(TakeEmptySlot);
    int16_t slot = recycle.front();
    recycle.pop_front();
    return slot;
  }

  std::vector<Ref<T>> objList;
  std::deque<int16_t> recycle;  // the empty slots, oldest first
  int16_t mCount = 0;
};

}  // namespace client::com::VORN::FastGeneric
