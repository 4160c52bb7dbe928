// Lets Lua make objects that LUA_CONSTRUCTOR can't show: plain records that have constructors, and
// objects whose constructor takes more than 20 arguments. The line stands at file scope of a source
// file. Its number tells several constructors of a class apart.
//
//   LUA_MAKER(1, Shape, float);
#pragma once
#include "client/core/lua/lua.h"

#define LUA_MAKER(Number, Class, ...)                                       \
  [[maybe_unused]] static const bool LUA_MAKER_NAME(Class, Number) = [] {   \
    ::client::lua::Maker<Class, Number __VA_OPT__(, ) __VA_ARGS__>::show(); \
    return true;                                                            \
  }()
#define LUA_MAKER_NAME(Class, Number) luaMakerOf##Class##Number

namespace client::lua {

template <class C, int number, class... A>
struct Maker {
  static C makeRecord(A... arguments) { return C(arguments...); }
  struct LuaLine {
    static constexpr const char* luaName() { return "new"; }
    static constexpr auto luaPointer() {
      if constexpr (std::is_base_of_v<engine::Object, C>) {
        return &construct<C, A...>;
      } else {
        return &makeRecord;
      }
    }
    enum { luaNumber = number, luaSort = static_cast<int>(Sort::Constructor), luaAsks = false };
  };
  static void show() { Line<LuaLine, C>::show(); }
};

}  // namespace client::lua
