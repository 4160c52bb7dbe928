#pragma once
#include <deque>
#include <optional>
#include <unordered_map>
#include <utility>

#include "engine/math/math.h"

namespace client {

// Vectors are keys by their exact value, since their == means close.
template <class K>
inline constexpr bool isVector = engine::Linear<K> || std::is_same_v<K, engine::Vec2i>;
template <class K>
using KeyHash = std::conditional_t<isVector<K>, engine::ExactHash, std::hash<K>>;
template <class K>
using KeyEqual = std::conditional_t<isVector<K>, engine::ExactEqual, std::equal_to<K>>;

// A table that remembers the order in which its keys came. It may change while it is walked: entries
// removed on the way are passed over, entries added are met at the end. What is removed stays in
// memory until the walk is over.
template <class K, class V>
class OrderedMap {
 public:
  using value_type = std::pair<const K, V>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> items) {
    for (const auto& [key, value] : items) (*this)[key] = value;
  }
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other) (*this)[key] = value;
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }

  size_t size() const { return places_.size(); }
  bool empty() const { return places_.empty(); }
  bool contains(const K& key) const { return places_.contains(key); }
  // The value of a key, or null.
  V* find(const K& key) {
    auto place = places_.find(key);
    return place == places_.end() ? nullptr : &entries_[place->second].item->second;
  }
  const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }

  // A new key goes to the end.
  V& operator[](const K& key) {
    auto [place, isNew] = places_.try_emplace(key, entries_.size());
    if (isNew) entries_.push_back({value_type(key, V())});
    return entries_[place->second].item->second;
  }
  bool erase(const K& key) {
    auto place = places_.find(key);
    if (place == places_.end()) return false;
    Entry& entry = entries_[place->second];
    places_.erase(place);
    entry.gone = true;
    ++gone_;
    if (walks_ == 0) {
      entry.item.reset();
      if (gone_ > places_.size()) tidy();
    }
    return true;
  }
  void clear() {
    places_.clear();
    for (Entry& entry : entries_) entry.gone = true;
    gone_ = entries_.size();
    if (walks_ == 0) tidy();
  }

  template <bool Const>
  class Walk {
   public:
    using Map = std::conditional_t<Const, const OrderedMap, OrderedMap>;
    using Item = std::conditional_t<Const, const value_type, value_type>;
    struct End {};

    explicit Walk(Map& map) : map_(map) {
      ++map_.walks_;
      skip();
    }
    Walk(const Walk&) = delete;
    ~Walk() {
      if (--map_.walks_ == 0 && map_.gone_ > 0) const_cast<OrderedMap&>(map_).tidy();
    }
    Item& operator*() const { return *map_.entries_[place_].item; }
    Walk& operator++() {
      ++place_;
      skip();
      return *this;
    }
    bool operator==(End) const { return place_ >= map_.entries_.size(); }

   private:
    void skip() {
      while (place_ < map_.entries_.size() && map_.entries_[place_].gone) ++place_;
    }
    Map& map_;
    size_t place_ = 0;
  };
  Walk<false> begin() { return Walk<false>(*this); }
  Walk<true> begin() const { return Walk<true>(*this); }
  typename Walk<false>::End end() { return {}; }
  typename Walk<true>::End end() const { return {}; }

 private:
  struct Entry {
    std::optional<value_type> item;
    bool gone = false;
  };

  void swap(OrderedMap& other) {
    entries_.swap(other.entries_);
    places_.swap(other.places_);
    std::swap(gone_, other.gone_);
  }
  void tidy() {
    std::deque<Entry> kept;
    for (Entry& entry : entries_) {
      if (entry.gone) continue;
      places_[entry.item->first] = kept.size();
      kept.push_back({std::move(entry.item)});
    }
    gone_ = 0;
    entries_.swap(kept);
  }

  std::deque<Entry> entries_;
  std::unordered_map<K, size_t, KeyHash<K>, KeyEqual<K>> places_;
  size_t gone_ = 0;
  mutable int walks_ = 0;
};

}  // namespace client
