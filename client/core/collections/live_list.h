#pragma once
#include <deque>

#include "client/core/lua/live.h"

namespace client {

// A list that the client and Lua share: both see each other's changes, and it may change while it
// is walked. Its positions count from 0 here and from 1 in Lua.
template <class T>
class LiveList : public lua::LiveSequence {
 public:
  LiveList() = default;
  LiveList(std::initializer_list<T> items) : items_(items) {}

  size_t size() const override { return items_.size(); }
  bool empty() const { return items_.empty(); }
  // The item at a position. Throws past the end of the list.
  T& operator[](size_t index) { return items_.at(index); }
  const T& operator[](size_t index) const { return items_.at(index); }

  void push_back(T item) { items_.push_back(std::move(item)); }
  void insert(size_t index, T item) { items_.insert(items_.begin() + index, std::move(item)); }
  void erase(size_t index) {
    if (index < items_.size()) items_.erase(items_.begin() + index);
  }
  // Removes the first item that equals this one. False when there is none.
  bool remove(const T& item) {
    auto found = std::find(items_.begin(), items_.end(), item);
    if (found == items_.end()) return false;
    items_.erase(found);
    return true;
  }
  void clear() { items_.clear(); }

  struct End {};
  template <class List>
  struct Walk {
    List& list;
    size_t index = 0;
    auto& operator*() const { return list[index]; }
    Walk& operator++() {
      ++index;
      return *this;
    }
    bool operator==(End) const { return index >= list.size(); }
  };
  auto begin() { return Walk<LiveList>{*this}; }
  auto begin() const { return Walk<const LiveList>{*this}; }
  End end() const { return {}; }

  BOOST_DESCRIBE_CLASS(LiveList, (lua::LiveSequence), (), (), ())

 private:
  const lua::Type& elementType() const override { return lua::typeOf<T>; }
  const void* at(size_t index) const override { return &items_[index]; }
  void set(size_t index, void* context, lua::Fill fill) override {
    T item{};
    fill(context, &item);
    if (index == items_.size()) {
      items_.push_back(std::move(item));
    } else if (index < items_.size()) {  // filling the element may have shortened the list
      items_[index] = std::move(item);
    }
  }
  void shrink() override { items_.pop_back(); }

  std::deque<T> items_;
};

}  // namespace client
