#pragma once
#include <stdexcept>
#include <unordered_map>

#include "client/core/object.h"

namespace client::com::VORN::FastGeneric {

// A set whose items have positions without gaps, and are found at once by value, too. Removing an
// item moves the last one into its place, so the order changes.
template <class T, class Hash = std::hash<T>>
class IndexedSet : public Object {
 public:
  // Adds an item. Throws when it is in the set already.
  void Add(const T& item) {
    LUA_METHOD(Add, item);
    if (!AddUnique(item)) throw std::invalid_argument("The item is in the set already");
  }
  bool AddUnique(const T& item) {
    LUA_METHOD(AddUnique, item);
    if (!dictionary_.try_emplace(item, Count()).second) return false;
    list_.push_back(item);
    return true;
  }
  bool Remove(const T& item) {
    LUA_METHOD(Remove, item);
    int position = IndexOf(item);
    if (position < 0) return false;
    RemoveAt(position);
    return true;
  }
  void RemoveAt(int position) {
    LUA_METHOD(RemoveAt, position);
    T& removed = At(position);
    dictionary_.erase(removed);
    if (position != Count() - 1) {
      removed = std::move(list_.back());
      dictionary_[removed] = position;
    }
    list_.pop_back();
  }

  bool Contains(const T& item) const {
    LUA_METHOD(Contains, item);
    return dictionary_.contains(item);
  }
  int IndexOf(const T& item) const {  // answers -1 for an item that isn't in the set
    LUA_METHOD(IndexOf, item);
    auto found = dictionary_.find(item);
    return found == dictionary_.end() ? -1 : found->second;
  }
  int Count() const { LUA_GET(Count, static_cast<int>(list_.size())); }
  bool IsReadOnly() const { LUA_GET(IsReadOnly, false); }

  T Item(int position) const {
    LUA_METHOD(Item, position);
    return const_cast<IndexedSet*>(this)->At(position);
  }
  // Replaces the item at a position by a new one.
  void SetItem(int position, const T& item) {
    LUA_METHOD(SetItem, position, item);
    T& old = At(position);
    if (old == item) return;
    if (!dictionary_.try_emplace(item, position).second) {
      throw std::invalid_argument("The item is in the set already");
    }
    dictionary_.erase(old);
    old = item;
  }
  void CopyTo(std::vector<T>& array, int start) const {
    LUA_METHOD(CopyTo, array, start);
    if (start < 0 || static_cast<size_t>(start) + list_.size() > array.size()) {
      throw std::out_of_range("The array has no room for the set");
    }
    std::copy(list_.begin(), list_.end(), array.begin() + start);
  }
  void Clear() {
    LUA_METHOD(Clear);
    list_.clear();
    dictionary_.clear();
  }
  void Insert(int position, const T& item) {
    LUA_METHOD(Insert, position, item);
    throw std::logic_error(
        "Random Insertion is semantically invalid, since this structure does not guarantee "
        "ordering.");
  }
  BOOST_DESCRIBE_CLASS(IndexedSet, (Object), (), (), ())

 private:
  T& At(int position) {
    auto place = static_cast<size_t>(position);
    if (place >= list_.size()) throw std::out_of_range("No such position in the set");
    return list_[place];
  }

  std::vector<T> list_;
  std::unordered_map<T, int, Hash> dictionary_;  // each item's position in the set
};

}  // namespace client::com::VORN::FastGeneric
