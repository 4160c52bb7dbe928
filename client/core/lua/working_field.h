#pragma once
#include <algorithm>

#include "client/core/lua/lua.h"

// Shows private fields to the rules, which read and write them by names that they know. The lines
// stand in the working_fields.cpp of an area, outside of all namespaces:
//
//   LUA_FIELD(client::Car, _fuel, fuel_);
//   LUA_FIELD(client::Car, _oil, engine_, &client::Motor::oil_);   what stands within a field
//   LUA_FIELDS(client::Car, fuel, speed);        fuel_ and speed_, which the rules know as _fuel and _speed
//   LUA_BARE_FIELDS(client::Car, fuel, speed);   the same for rules that write no underscore
#define LUA_FIELD(Class, name, ...) \
  template struct ::client::lua::WorkingField<Class, #name, &Class::__VA_ARGS__>
#define LUA_FIELDS(Class, ...) BOOST_DESCRIBE_PP_FOR_EACH(LUA_ONE_FIELD, Class, __VA_ARGS__)
#define LUA_BARE_FIELDS(Class, ...) BOOST_DESCRIBE_PP_FOR_EACH(LUA_BARE_FIELD, Class, __VA_ARGS__)
#define LUA_ONE_FIELD(Class, field) LUA_FIELD(Class, _##field, field##_);
#define LUA_BARE_FIELD(Class, field) LUA_FIELD(Class, field, field##_);

namespace client::lua {

struct JoinedField {
  Class* cls;
  void (*describe)(Class&);
  Field field;
  JoinedField* next = nullptr;
};
void join(JoinedField& field);

template <size_t size>
struct FieldName {
  constexpr FieldName(const char (&name)[size]) { std::copy_n(name, size, text); }
  char text[size]{};
};

constexpr bool hasForm(const Type& type) {
  switch (type.kind) {
    case Kind::Unknown: return false;
    case Kind::Map: return hasForm(*type.key) && hasForm(*type.element);
    case Kind::List:
    case Kind::Optional: return hasForm(*type.element);
    default: return true;
  }
}
template <class C, class F>
constexpr bool hasForm(F C::*) {
  return hasForm(typeOf<std::remove_const_t<F>>);
}
// Whether Lua has a form for the field at the end of a path of fields.
template <class First, class... Within>
constexpr bool endHasForm(First first, Within... within) {
  if constexpr (sizeof...(within) == 0) {
    return hasForm(first);
  } else {
    return endHasForm(within...);
  }
}

// Shows one private field to Lua. Its explicit instantiation may name what is private.
template <class C, FieldName name, auto field, auto... within>
struct WorkingField {
  static_assert(endHasForm(field, within...), "Lua has no form for the field");

  template <class B, class F>
  static Field describe(F B::*base) {
    Field described = makeField(name.text, static_cast<F C::*>(base));
    (enter(described, makeField(name.text, within)), ...);
    return described;
  }
  static void enter(Field& outer, Field inner) {
    inner.offset += outer.offset;
    inner.readOnly |= outer.readOnly;
    outer = inner;
  }
  static inline const bool joined = [] {
    static JoinedField record{&classOf<C>, &describeFields<C>, describe(field)};
    join(record);
    return true;
  }();
};

}  // namespace client::lua
