/*
 * Lets Lua reach an ordered map through untyped pointers, which the overrides cast back to K and
 * V.
 */
#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/lua/live.h"

namespace client {

// An ordered map that the client and Lua share: both see each other's changes.
template <class K, class V>
class LiveMap : public lua::LiveTable, public OrderedMap<K, V> {
 public:
  using Map = OrderedMap<K, V>;
  using Map::begin;
  using Map::end;
  using Map::Map;

  BOOST_DESCRIBE_CLASS(LiveMap, (lua::LiveTable), (), (), ())

 private:
  const lua::Type& mapType() const override { return lua::typeOf<Map>; }
  // `LiveMap` has two bases, so the cast picks the `Map` part that `mapType` describes before the
  // type is lost.
  void* map() override { return static_cast<Map*>(this); }
  size_t count() const override { return Map::size(); }
  void withKey(void* context, lua::Fill use) override {
    K key{};
    use(context, &key);
  }
  const void* valueOf(const void* key) const override {
    return Map::find(*static_cast<const K*>(key));
  }
  // The value is filled before the key is looked up, so a `fill` that throws adds no entry.
  void set(const void* key, void* context, lua::Fill fill) override {
    V value{};
    fill(context, &value);
    (*this)[*static_cast<const K*>(key)] = std::move(value);
  }
  void drop(const void* key) override { Map::erase(*static_cast<const K*>(key)); }
};

}  // namespace client
