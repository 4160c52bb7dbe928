// Shows methods of a value type to Lua, as view.Min or view:Contain(place). The lines stand at file
// scope of the type's source file, and the type needs its LUA_VALUE, too. The number tells several
// methods of a name apart.
//
//   LUA_VALUE_GET(ViewPort, Min);
//   LUA_VALUE_METHOD(1, ViewPort, Contain, engine::Vec3);
#pragma once
#include "client/core/lua/lua.h"

#define LUA_VALUE_GET(Type, Name) LUA_VALUE_MEMBER(Get, 1, Type, Name)
#define LUA_VALUE_METHOD(Number, Type, Name, ...) \
  LUA_VALUE_MEMBER(Extension, Number, Type, Name __VA_OPT__(, ) __VA_ARGS__)
#define LUA_VALUE_MEMBER(theSort, Number, Type, Name, ...)                         \
  [[maybe_unused]] static const bool luaValue##Type##Name##Number = [] {           \
    struct LuaLine {                                                               \
      static constexpr const char* luaName() { return #Name; }                     \
      static constexpr auto luaPointer() {                                         \
        using Form = ::client::lua::ValueMethod<Type __VA_OPT__(, ) __VA_ARGS__>;  \
        return &Form::Body<Form::of(&Type::Name)>::call;                           \
      }                                                                            \
      enum { luaNumber = Number, luaSort = static_cast<int>(lua::Sort::theSort) }; \
      enum { luaAsks = false };                                                    \
    };                                                                             \
    ::client::lua::Line<LuaLine, Type>::show();                                    \
    return true;                                                                   \
  }()

namespace client::lua {

// Turns a method of a value type into a function that takes the value first.
template <class T, class... A>
struct ValueMethod {
  template <class R>
  static constexpr auto of(R (T::*method)(A...) const) {
    return method;
  }
  template <auto method>
  struct Body {
    static auto call(const T& value, A... arguments) { return (value.*method)(arguments...); }
  };
};

}  // namespace client::lua
