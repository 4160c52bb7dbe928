#pragma once
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/math/math.h"

namespace client {

// Vectors are keys by their exact value, since == takes close vectors for equal.
template <class K>
inline constexpr bool isVector = engine::Linear<K> || std::is_same_v<K, engine::Vec2i>;
template <class K>
using KeyHash = std::conditional_t<isVector<K>, engine::ExactHash, std::hash<K>>;
template <class K>
using KeyEqual = std::conditional_t<isVector<K>, engine::ExactEqual, std::equal_to<K>>;

// A table that remembers the order in which its keys came. It may change while it is walked:
// entries removed on the way are passed over, entries added are met at the end. An assignment
// removes, changes and adds. What is removed stays in memory until the walk is over.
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
  OrderedMap(OrderedMap&& other) noexcept { take(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    take(other);
    return *this;
  }

  size_t size() const { return places_.size(); }
  bool empty() const { return places_.empty(); }
  bool contains(const K& key) const { return places_.contains(key); }
  // The value of a key, or null without such a key.
  V* find(const K& key) {
    auto place = places_.find(key);
    return place == places_.end() ? nullptr : &entries_[place->second].item->second;
  }
  const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }

  // The value of a key. A new key goes to the end of the table.
  V& operator[](const K& key) {
    auto [place, isNew] = places_.try_emplace(key, entries_.size());
    if (isNew) entries_.add().item.emplace(key, V());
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
    for (size_t i = 0; i < entries_.size(); ++i) entries_[i].gone = true;
    gone_ = entries_.size();
    if (walks_ == 0) tidy();
  }

  struct Entry {
    std::optional<value_type> item;
    bool gone = false;
  };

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
    Item& operator*() const { return *entry_->item; }
    Walk& operator++() {
      ++place_;
      skip();
      return *this;
    }
    bool operator==(End) const { return place_ >= map_.entries_.size(); }

   private:
    void skip() {
      for (; place_ < map_.entries_.size(); ++place_) {
        entry_ = &map_.entries_[place_];
        if (!entry_->gone) return;
      }
    }
    Map& map_;
    std::conditional_t<Const, const Entry, Entry>* entry_ = nullptr;
    size_t place_ = 0;
  };
  Walk<false> begin() { return Walk<false>(*this); }
  Walk<true> begin() const { return Walk<true>(*this); }
  typename Walk<false>::End end() { return {}; }
  typename Walk<true>::End end() const { return {}; }

 private:
  // A list whose entries stay where they are while others are added. It finds the block of an entry
  // by shifting bits, which a deque does by dividing.
  class Entries {
   public:
    size_t size() const { return size_; }
    Entry& operator[](size_t place) { return blocks_[place / blockSize][place % blockSize]; }
    const Entry& operator[](size_t place) const {
      return blocks_[place / blockSize][place % blockSize];
    }
    Entry& add() {
      if (size_ == blocks_.size() * blockSize) {
        blocks_.push_back(std::make_unique<Entry[]>(blockSize));
      }
      return (*this)[size_++];
    }
    void swap(Entries& other) {
      blocks_.swap(other.blocks_);
      std::swap(size_, other.size_);
    }

   private:
    static constexpr size_t blockSize = 16;
    std::vector<std::unique_ptr<Entry[]>> blocks_;
    size_t size_ = 0;
  };

  // Takes over what another table has. Whoever walks this one goes on where he is: keys that both have keep
  // their places, so he doesn't meet them twice. Former values stay behind until he is through.
  void take(OrderedMap& other) {
    if (walks_ > 0 || other.walks_ > 0) {
      for (const auto& [key, value] : *this) {
        if (!other.contains(key)) erase(key);
      }
      for (const auto& [key, value] : other) {
        Entry& former = entries_.add();
        former.item.emplace(key, std::exchange((*this)[key], value));
        former.gone = true;
        ++gone_;
      }
      return other.clear();
    }
    entries_.swap(other.entries_);
    places_.swap(other.places_);
    std::swap(gone_, other.gone_);
  }
  void tidy() {
    Entries kept;
    for (size_t i = 0; i < entries_.size(); ++i) {
      if (entries_[i].gone) continue;
      places_[entries_[i].item->first] = kept.size();
      kept.add().item.emplace(std::move(*entries_[i].item));
    }
    gone_ = 0;
    entries_.swap(kept);
  }

  Entries entries_;
  std::unordered_map<K, size_t, KeyHash<K>, KeyEqual<K>> places_;
  size_t gone_ = 0;
  mutable int walks_ = 0;
};

}  // namespace client
