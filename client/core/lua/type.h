#pragma once
#include <array>
#include <atomic>
#include <boost/describe.hpp>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <tuple>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/callback.h"
#include "engine/base/describe.h"
#include "engine/base/object.h"
#include "engine/math/math.h"

// How each C++ type crosses to Lua and back, told as data. One ordinary function reads and one
// pushes the values of every type by these tables, so that ten thousand methods need no code of
// their own.
namespace engine {
class Routine;
}

namespace client {

class Value;
class Args;
class LuaTable;
class ClassRef;
struct Rest;
template <class T>
class Out;
template <class K, class V>
class OrderedMap;

namespace lua {

enum class Kind : uint8_t {
  Nothing,
  Bool,
  Integer,
  Float,
  Double,
  Enum,
  Text,
  Literal,  // a const char*, which Lua only reads
  Bytes,
  Unknown,  // a type that has no form in Lua
  Record,
  Object,   // a Ref<T>, which keeps the object
  Watched,  // a Weak<T>, which only watches the object
  List,
  Bools,  // a std::vector<bool>, which has no elements to point at
  Map,
  Optional,
  Callback,
  Listeners,  // an event's CallbackList
  Table,
  Class,
  Value,
  Args,
  Rest,
  Tuple,
  Routine,
  Function,  // a Lua value that only a Value holds
};

struct Type;
struct Class;
using Fill = void (*)(void* context, void* fresh);

struct ListOperations {
  const void* (*read)(const void* list, size_t& count);
  // Makes room for `count` elements, as far as the list can, and answers the address of the first.
  void* (*write)(void* list, size_t& count);
};
struct MapOperations {
  using Each = void (*)(void* context, const void* key, const void* value);
  using Fill = void (*)(void* context, void* key, void* value);
  void (*walk)(const void* map, void* context, Each each);
  void (*clear)(void* map);
  void (*add)(void* map, void* context, Fill fill);
};
struct OptionalOperations {
  const void* (*read)(const void* optional);  // answers null for an empty optional
  void* (*write)(void* optional, bool filled);
};
struct ReferenceOperations {
  engine::Ref<engine::Object> (*read)(const void* reference);
  // `target` is the address of the object as the reference's own class.
  void (*write)(void* reference, void* target, engine::Object* object);
};
struct TupleOperations {
  size_t count;
  const Type* const* types;
  void* (*at)(void* tuple, size_t index);
};

struct Type {
  Kind kind = Kind::Unknown;
  bool isSigned = false;
  bool plain = false;  // values are copied byte by byte, and fit inside a Value
  uint32_t size = 0;
  const std::type_info* cpp = nullptr;
  Class* cls = nullptr;           // the class of a record, enum or reference
  const Type* element = nullptr;  // the type of the elements of a list, map or optional
  const Type* key = nullptr;
  const void* operations = nullptr;
  void (*describe)(Class&) = nullptr;  // describes a record or enum to Lua
  // Lets `fill` complete a default value, then moves it to `to`, if given: Lua code that runs on
  // the way never meets half a value.
  void (*withFresh)(void* to, void* context, Fill fill) = nullptr;

  std::string name() const;
  template <class Operations>
  const Operations& with() const {
    return *static_cast<const Operations*>(operations);
  }
};

template <class T>
struct Tag {};

struct Field {
  const char* name;
  const Type* type;
  ptrdiff_t offset;       // the field's place within the object
  void* fixed = nullptr;  // the address of a static field
  bool readOnly = false;
  int nameId = 0;  // the field name's place among those that each Lua state keeps at hand
  const engine::Limit* limit = nullptr;  // what its number can mean, if the class tells

  void* in(void* object) const { return fixed ? fixed : static_cast<char*>(object) + offset; }
  const void* in(const void* object) const { return in(const_cast<void*>(object)); }
};
struct Constant {
  const char* name;
  int64_t value;
};

struct Base {
  Class* cls;
  ptrdiff_t offset;
  void (*describe)(Class&);
};

// What Lua knows of a class, record or enum. It exists for a type that is only declared, too;
// whoever knows the definition fills it in.
struct Class {
  const std::type_info* tag;
  struct Details* details = nullptr;

  // The class's name without the leading "client::", with words joined by dots.
  std::string name() const;

  // The setters below are for the descriptions of classes. `hidden` are the callbacks among the
  // fields that Lua doesn't see.
  void setFields(std::initializer_list<Field> own, std::initializer_list<Base> bases,
                 std::initializer_list<Field> hidden = {});
  void setCpp(const std::type_info& cpp);
  // `objectOffset` tells where the counted object stands in an instance.
  void setObject(ptrdiff_t objectOffset, engine::Ref<engine::Object> (*create)());
  void setConstants(std::initializer_list<Constant> constants);
  void setLimits(std::span<const engine::Limit> limits);
};
template <class T>
inline constinit Class classOf{&typeid(Tag<T>)};
// The name of a class in Lua: "Vorn.Game" for "client::Vorn::Game".
std::string nameInLua(std::string cppName);

// The fields of a record, those of its bases first.
const std::vector<Field>& fieldsOf(const Type& record);
// The names of an enum's values; none when the enum has no description.
const std::vector<Constant>& constantsOf(const Type& enumeration);

template <class T>
struct TypeOf;
template <class T>
inline constexpr Type typeOf = TypeOf<T>::make();

// Describes a field. A pointer to a field is its offset in the object, in the C++ ABI of g++ and
// clang++.
template <class C, class F>
Field makeField(const char* name, F C::*field) {
  static_assert(sizeof field == sizeof(ptrdiff_t));
  ptrdiff_t offset;
  std::memcpy(&offset, &field, sizeof offset);
  return {name, &typeOf<std::remove_const_t<F>>, offset, nullptr, std::is_const_v<F>,
          0,    engine::limitOf<C>(name)};
}
template <class F>
Field makeField(const char* name, F* field) {
  return {name, &typeOf<std::remove_const_t<F>>, 0, const_cast<std::remove_const_t<F>*>(field),
          std::is_const_v<F>};
}

// Describes a function as a field without a type: functions may stand in a class's description, but
// Lua knows them by their own lines.
template <class F>
  requires(std::is_function_v<F>)
Field makeField(const char* name, F*) {
  return {name, nullptr, 0, nullptr, true};
}
template <class C, class F>
  requires(std::is_function_v<F>)
Field makeField(const char* name, F C::*) {
  return {name, nullptr, 0, nullptr, true};
}

template <class From, class To>
ptrdiff_t offsetOf() {
  auto* somewhere = reinterpret_cast<From*>(4096);
  return reinterpret_cast<char*>(static_cast<To*>(somewhere)) - reinterpret_cast<char*>(somewhere);
}

template <class Member>
struct IsCallback : std::false_type {};
template <class C, class S>
struct IsCallback<engine::Callback<S> C::*const> : std::true_type {};
template <class C, class S>
struct IsCallback<engine::CallbackList<S> C::*const> : std::true_type {};
template <class Description>
using DescribesCallback = IsCallback<decltype(Description::pointer)>;

template <class T>
void describeFields(Class& cls) {
  using namespace boost::describe;
  if constexpr (has_describe_members<T>::value) {
    using Hidden = boost::mp11::mp_copy_if<describe_members<T, mod_protected | mod_private>,
                                           DescribesCallback>;
    []<template <class...> class L, class... D, class... B, class... H>(Class& cls, L<D...>,
                                                                        L<B...>, L<H...>) {
      static_assert(!std::is_base_of_v<engine::Object, T> || std::is_same_v<engine::Object, T> ||
                        (std::is_base_of_v<engine::Object, typename B::type> || ...),
                    "The class's description lacks its base, so Lua would miss what it inherits");
      cls.setFields({makeField(D::name, D::pointer)...},
                    {{&classOf<typename B::type>, offsetOf<T, typename B::type>(),
                      &describeFields<typename B::type>}...},
                    {makeField(H::name, H::pointer)...});
    }(cls, describe_members<T, mod_public | mod_any_member>(), describe_bases<T, mod_any_access>(),
      Hidden());
  } else {
    static_assert(
        !std::is_base_of_v<engine::Object, T>,
        "The class lacks its BOOST_DESCRIBE_CLASS, by which Lua knows its bases and fields");
    cls.setFields({}, {});
  }
  if constexpr (std::is_base_of_v<engine::Object, T>) {
    engine::Ref<engine::Object> (*create)() = nullptr;
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
      create = []() -> engine::Ref<engine::Object> { return engine::New<T>(); };
    }
    cls.setObject(offsetOf<T, engine::Object>(), create);
  }
  if constexpr (requires { T::limits; }) cls.setLimits(T::limits);
  cls.setCpp(typeid(T));
}
template <class T>
void describeNames(Class& cls) {
  []<template <class...> class L, class... D>(Class& cls, L<D...>) {
    cls.setConstants({{D::name, static_cast<int64_t>(D::value)}...});
  }(cls, boost::describe::describe_enumerators<T>());
  cls.setCpp(typeid(T));
}

template <class T>
constexpr Type basic(Kind kind) {
  Type type;
  type.kind = kind;
  type.size = sizeof(T);
  type.plain = std::is_trivially_copyable_v<T> && sizeof(T) <= 32;
  type.cpp = &typeid(T);
  return type;
}

template <class T>
void withFresh(void* to, void* context, Fill fill) {
  T fresh{};
  fill(context, &fresh);
  if constexpr (std::is_move_assignable_v<T>) {
    if (to) *static_cast<T*>(to) = std::move(fresh);
  }
}

template <class T>
struct TypeOf {
  static constexpr Type make() {
    if constexpr (std::is_same_v<T, bool>) {
      return basic<T>(Kind::Bool);
    } else if constexpr (std::is_integral_v<T>) {
      Type type = basic<T>(Kind::Integer);
      type.isSigned = std::is_signed_v<T>;
      return type;
    } else if constexpr (std::is_enum_v<T>) {
      Type type = basic<T>(Kind::Enum);
      type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
      type.cls = &classOf<T>;
      if constexpr (boost::describe::has_describe_enumerators<T>::value) {
        type.describe = &describeNames<T>;
      }
      return type;
    } else if constexpr (boost::describe::has_describe_members<T>::value &&
                         !std::is_base_of_v<engine::Object, T> &&
                         std::is_default_constructible_v<T>) {
      Type type = basic<T>(Kind::Record);
      type.cls = &classOf<T>;
      type.withFresh = &withFresh<T>;
      type.describe = &describeFields<T>;
      return type;
    } else {
      Type type;
      type.cpp = &typeid(Tag<T>);
      return type;
    }
  }
};
template <class T, Kind kind>
struct BasicType {
  static constexpr Type make() { return basic<T>(kind); }
};
template <>
struct TypeOf<void> {
  static constexpr Type make() {
    Type type;
    type.kind = Kind::Nothing;
    type.cpp = &typeid(void);
    return type;
  }
};
template <>
struct TypeOf<float> : BasicType<float, Kind::Float> {};
template <>
struct TypeOf<double> : BasicType<double, Kind::Double> {};
// Describes a flag that other threads may set: Lua gets its value at the time of the call.
template <>
struct TypeOf<std::atomic<bool>> : BasicType<bool, Kind::Bool> {};
template <>
struct TypeOf<std::string> : BasicType<std::string, Kind::Text> {};
template <>
struct TypeOf<const char*> : BasicType<const char*, Kind::Literal> {};
template <>
struct TypeOf<engine::Bytes> : BasicType<engine::Bytes, Kind::Bytes> {};
template <>
struct TypeOf<std::vector<bool>> : BasicType<std::vector<bool>, Kind::Bools> {};

template <class R, class T>
struct ReferenceType {
  static engine::Ref<engine::Object> read(const void* reference) {
    const engine::Ref<T> held = *static_cast<const R*>(reference);
    engine::Object* object = held.object();
    return engine::Ref<engine::Object>::of(object, object);
  }
  static void write(void* reference, void* target, engine::Object* object) {
    *static_cast<R*>(reference) = engine::Ref<T>::of(static_cast<T*>(target), object);
  }
  static constexpr ReferenceOperations operations{&read, &write};
  static constexpr Type make() {
    Type type = basic<R>(std::is_same_v<R, engine::Ref<T>> ? Kind::Object : Kind::Watched);
    type.cls = &classOf<T>;
    type.operations = &operations;
    return type;
  }
};
template <class T>
struct TypeOf<engine::Ref<T>> : ReferenceType<engine::Ref<T>, T> {};
template <class T>
struct TypeOf<engine::Weak<T>> : ReferenceType<engine::Weak<T>, T> {};

template <class L, class T>
struct ListType {
  static const void* read(const void* list, size_t& count) {
    const L& elements = *static_cast<const L*>(list);
    count = elements.size();
    return elements.data();
  }
  static void* write(void* list, size_t& count) {
    L& elements = *static_cast<L*>(list);
    if constexpr (requires { elements.resize(count); }) {
      elements.clear();
      elements.resize(count);
    } else {
      elements = L{};
      count = std::min(count, elements.size());
    }
    return elements.data();
  }
  static constexpr ListOperations operations{&read, &write};
  static constexpr Type make() {
    Type type = basic<L>(Kind::List);
    type.withFresh = &withFresh<L>;
    type.plain = false;
    type.element = &typeOf<T>;
    type.operations = &operations;
    return type;
  }
};
template <class T>
struct TypeOf<std::vector<T>> : ListType<std::vector<T>, T> {};
template <class T, size_t N>
struct TypeOf<std::array<T, N>> : ListType<std::array<T, N>, T> {};

template <class M, class K, class V>
struct MapType {
  static void walk(const void* map, void* context, MapOperations::Each each) {
    for (const auto& [key, value] : *static_cast<const M*>(map)) each(context, &key, &value);
  }
  static void clear(void* map) { static_cast<M*>(map)->clear(); }
  static void add(void* map, void* context, MapOperations::Fill fill) {
    K key{};
    V value{};
    fill(context, &key, &value);
    (*static_cast<M*>(map))[std::move(key)] = std::move(value);
  }
  static constexpr MapOperations operations{&walk, &clear, &add};
  static constexpr Type make() {
    Type type = basic<M>(Kind::Map);
    type.withFresh = &withFresh<M>;
    type.element = &typeOf<V>;
    type.key = &typeOf<K>;
    type.operations = &operations;
    return type;
  }
};
template <class K, class V, class... More>
struct TypeOf<std::map<K, V, More...>> : MapType<std::map<K, V, More...>, K, V> {};
template <class K, class V, class... More>
struct TypeOf<std::unordered_map<K, V, More...>>
    : MapType<std::unordered_map<K, V, More...>, K, V> {};
template <class K, class V>
struct TypeOf<OrderedMap<K, V>> : MapType<OrderedMap<K, V>, K, V> {};

template <class T>
struct TypeOf<std::optional<T>> {
  using O = std::optional<T>;
  static const void* read(const void* optional) {
    const O& value = *static_cast<const O*>(optional);
    return value ? &*value : nullptr;
  }
  static void* write(void* optional, bool filled) {
    O& value = *static_cast<O*>(optional);
    value.reset();
    return filled ? &value.emplace() : nullptr;
  }
  static constexpr OptionalOperations operations{&read, &write};
  static constexpr Type make() {
    Type type = basic<O>(Kind::Optional);
    type.withFresh = &withFresh<O>;
    type.plain = false;
    type.element = &typeOf<T>;
    type.operations = &operations;
    return type;
  }
};

template <class... T>
struct TypeOf<std::tuple<T...>> {
  using Whole = std::tuple<T...>;
  static void* at(void* tuple, size_t index) {
    return std::apply(
        [&](T&... parts) { return std::array<void*, sizeof...(T)>{&parts...}[index]; },
        *static_cast<Whole*>(tuple));
  }
  static constexpr std::array<const Type*, sizeof...(T)> types{&typeOf<T>...};
  static constexpr TupleOperations operations{sizeof...(T), types.data(), &at};
  static constexpr Type make() {
    Type type = basic<Whole>(Kind::Tuple);
    type.plain = false;
    type.operations = &operations;
    return type;
  }
};

template <>
struct TypeOf<engine::Routine> : BasicType<engine::Routine, Kind::Routine> {};
template <>
struct TypeOf<Value> : BasicType<Value, Kind::Value> {};
template <>
struct TypeOf<Args> : BasicType<Args, Kind::Args> {};
template <>
struct TypeOf<Rest> : BasicType<Rest, Kind::Rest> {};
template <>
struct TypeOf<LuaTable> : BasicType<LuaTable, Kind::Table> {};
template <>
struct TypeOf<ClassRef> : BasicType<ClassRef, Kind::Class> {};

}  // namespace lua
}  // namespace client
