#pragma once
#include "client/core/lua/lua.h"

// What Lua needs to reach the containers that it shares with the client.
namespace client {

template <class T>
class LiveList;
template <class K, class V>
class LiveMap;

namespace lua {

class LiveSequence : public engine::Object {
 public:
  virtual size_t size() const = 0;

  // The functions below serve the Lua binding.
  virtual const Type& elementType() const = 0;
  virtual const void* at(size_t index) const = 0;
  // Lets `fill` complete a neutral element and stores it. At the index after the last one it is
  // added.
  virtual void set(size_t index, void* context, Fill fill) = 0;
  virtual void shrink() = 0;
  BOOST_DESCRIBE_CLASS(LiveSequence, (engine::Object), (), (), ())
};

class LiveTable : public engine::Object {
 public:
  // The functions below serve the Lua binding.
  virtual const Type& mapType() const = 0;
  virtual void* map() = 0;
  virtual size_t count() const = 0;
  virtual void withKey(void* context, Fill use) = 0;
  // The value of a key; null when the key is missing.
  virtual const void* valueOf(const void* key) const = 0;
  virtual void set(const void* key, void* context, Fill fill) = 0;
  virtual void drop(const void* key) = 0;
  BOOST_DESCRIBE_CLASS(LiveTable, (engine::Object), (), (), ())
};

// Describes a shared container to Lua. As Lua makes containers from tables, their class must be
// known wherever it is mentioned.
template <class C>
struct LiveType : ReferenceType<engine::Ref<C>, C> {
  static constexpr Type make() {
    Type type = ReferenceType<engine::Ref<C>, C>::make();
    type.describe = &describeFields<C>;
    return type;
  }
};
template <class T>
struct TypeOf<engine::Ref<LiveList<T>>> : LiveType<LiveList<T>> {};
template <class K, class V>
struct TypeOf<engine::Ref<LiveMap<K, V>>> : LiveType<LiveMap<K, V>> {};

}  // namespace lua
}  // namespace client
