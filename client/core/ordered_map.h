#pragma once
#include <initializer_list>
#include <iterator>
#include <list>
#include <stdexcept>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace client {

// A table in the order in which its keys were added. It may change while it is walked: what is
// erased is not visited any more, what is added comes at the end, and an erased entry that is still
// in use stays whole until the walk is over.
template <class K, class V>
class OrderedMap {
  struct Node {
    std::pair<const K, V> entry;
    bool erased = false;
  };
  using Nodes = std::list<Node>;

  template <class Map>
  class Walk {
   public:
    using value_type = std::pair<const K, V>;
    using reference = std::conditional_t<std::is_const_v<Map>, const value_type&, value_type&>;
    using difference_type = std::ptrdiff_t;

    explicit Walk(Map& map) : map_(&map), at_(map.nodes_.begin()) {
      ++map_->walks_;
      SkipErased();
    }
    Walk(const Walk& other) : map_(other.map_), at_(other.at_) { ++map_->walks_; }
    Walk& operator=(const Walk&) = delete;
    ~Walk() {
      if (--map_->walks_ == 0 && map_->leftovers_) map_->DropErased();
    }

    reference operator*() const { return at_->entry; }
    Walk& operator++() {
      ++at_;
      SkipErased();
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return at_ == map_->nodes_.end(); }

   private:
    void SkipErased() {
      while (at_ != map_->nodes_.end() && at_->erased) ++at_;
    }

    Map* map_;
    decltype(std::declval<Map&>().nodes_.begin()) at_;
  };

 public:
  OrderedMap() = default;
  OrderedMap(std::initializer_list<std::pair<const K, V>> entries) {
    for (const auto& [key, value] : entries) (*this)[key] = value;
  }
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other) (*this)[key] = value;
  }
  OrderedMap& operator=(const OrderedMap& other) {
    if (this == &other) return *this;
    clear();
    for (const auto& [key, value] : other) (*this)[key] = value;
    return *this;
  }

  // Adds the key with a neutral value when it is new.
  V& operator[](const K& key) {
    auto [place, isNew] = index_.try_emplace(key);
    if (isNew) place->second = nodes_.insert(nodes_.end(), Node{{key, V()}});
    return place->second->entry.second;
  }
  // The value of a key, or nothing.
  V* find(const K& key) {
    auto found = index_.find(key);
    return found == index_.end() ? nullptr : &found->second->entry.second;
  }
  const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  const V& at(const K& key) const {
    if (const V* value = find(key)) return *value;
    throw std::out_of_range("The key is not in the table");
  }
  bool contains(const K& key) const { return index_.contains(key); }

  bool erase(const K& key) {
    auto found = index_.find(key);
    if (found == index_.end()) return false;
    auto node = found->second;
    index_.erase(found);
    node->erased = true;
    if (walks_ == 0) {
      nodes_.erase(node);
    } else {
      leftovers_ = true;
    }
    return true;
  }
  void clear() {
    index_.clear();
    for (Node& node : nodes_) node.erased = true;
    leftovers_ = true;
    if (walks_ == 0) DropErased();
  }

  size_t size() const { return index_.size(); }
  bool empty() const { return index_.empty(); }

  auto begin() { return Walk<OrderedMap>(*this); }
  auto begin() const { return Walk<const OrderedMap>(*this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  void DropErased() const {
    leftovers_ = false;
    Nodes dropped;  // their values may touch the table when they end
    for (auto node = nodes_.begin(); node != nodes_.end();) {
      auto next = std::next(node);
      if (node->erased) dropped.splice(dropped.end(), nodes_, node);
      node = next;
    }
  }

  mutable Nodes nodes_;
  std::unordered_map<K, typename Nodes::iterator> index_;
  mutable int walks_ = 0;
  mutable bool leftovers_ = false;  // erased entries that a walk has kept
};

}  // namespace client
