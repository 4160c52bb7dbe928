#pragma once
#include "client/core/lua/working_field.h"

// Shows a manager's method at a facade, too, where the rules may find and replace it. These lines
// stand in a source file of the facade, inside the namespace client:
//
//   LUA_FORWARD(BigWorldManager, ChangeArmSpecialLayer, ArmManager, SetArmLayer);
#define LUA_FORWARD(Facade, name, Manager, method) \
  template struct lua::Forward<Facade, #name, Manager, &Manager::method>

namespace client::lua {

template <class Facade, FieldName name, class Manager, auto method>
struct Forward {
  template <class R, class... A>
  struct Body {
    static constexpr const char* luaName() { return name.text; }
    static constexpr auto luaPointer() { return &Body::run; }
    enum { luaNumber = 1, luaSort = static_cast<int>(Sort::Method) };
    enum { luaAsks = true };

    static R run(A... values) {
      using Record = Line<Body, Facade>;
      if (Record::isReplaced()) [[unlikely]] {
        Ref<Facade> self = Facade::Instance();
        if (mayEnter(Record::record, self.get()))
          return Record::replaced(self.get(), {word<A>(values)...});
      }
      return ((*Manager::Instance()).*method)(static_cast<A&&>(values)...);
    }
  };
  template <class R, class... A>
  static Body<R, A...> bodyOf(R (Manager::*)(A...));
  template <class R, class... A>
  static Body<R, A...> bodyOf(R (Manager::*)(A...) const);

  static inline const bool joined = (Line<decltype(bodyOf(method)), Facade>::show(), true);
};

}  // namespace client::lua
