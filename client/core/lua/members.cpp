/*
 * Carries out what Lua asks of C++ classes: method calls, overloads, field access and events.
 * pushMember wraps a method or a set of overloads in a closure with a bare pointer as its upvalue;
 * the closure ends in runMethod, for overloads after choose has picked a form. readMember and
 * writeMember prefer an accessor and otherwise go straight to the field. Events reach Lua as
 * userdata that hold their owner weakly. The functions that Lua calls for methods and events run
 * inside answerLua, so a C++ exception becomes a Lua error.
 */
#include "client/core/lua/members.h"

#include "client/core/lua/classes.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/guarded_listener.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"
#include "engine/base/turn.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selectable.h"

namespace client::lua {
namespace {

bool isOfObject(Sort sort) {
  return sort == Sort::Method || sort == Sort::Get || sort == Sort::Set || sort == Sort::Routine;
}

// Forgets at a call's end what was told of it: the next one may stand on the same line. Fields are
// read for the arguments of a call, which is still to come.
struct Telling {
  Telling(lua_State* L, const Method& method)
      : road(method.sort == Sort::Get ? nullptr : &Machine::of(L).toldRoad) {}
  ~Telling() {
    if (road) road->clear();
  }
  std::string* const road;
};

// Tells of a number or place that the rules leave out. A constructor may fill in the rest.
void doubtLeftOut(lua_State* L, const Method& method, int first) {
  // Walks over the parameters that Lua has to give and tells of the first one missing. With first
  // = 2 and one value given to a method with two numbers, the top is 2, the second parameter
  // stands at 3, and the text names argument 3 - 2 + 1 = 2.
  int index = first;
  for (size_t i = 0; i < method.signature->count && method.sort != Sort::Constructor; ++i) {
    const Parameter& parameter = method.signature->parameters[i];
    if (parameter.way == Parameter::Out) continue;
    if (index > lua_gettop(L) && countsAsZero(*parameter.type))
      return tellFault(
          L, "Argument " + std::to_string(index - first + 1) + " is left out, which counts as 0");
    ++index;
  }
}

int callMethod(lua_State* L) {
  auto& method = upvalue<const Method>(L);
  return answerLua(
      L, [&] { return fullName(method); },
      [&] { return runMethod(L, method, firstArgument(method)); });
}

// How many arguments Lua gives to a method; endless when it takes a `Rest`.
int countOf(const Method& method) {
  int count = 0;
  for (size_t i = 0; i < method.signature->count; ++i) {
    const Parameter& parameter = method.signature->parameters[i];
    if (parameter.type->kind == Kind::Rest) return 255;
    if (parameter.way != Parameter::Out) ++count;
  }
  return count;
}

// The poorest fit among the arguments decides. Better kinds of Fit compare greater, and a method
// without arguments counts as Exact.
Fit fitAll(lua_State* L, const Method& method) {
  Fit worst = Fit::Exact;
  int index = firstArgument(method);
  for (size_t i = 0; i < method.signature->count; ++i) {
    const Parameter& parameter = method.signature->parameters[i];
    if (parameter.type->kind == Kind::Rest) break;
    if (parameter.way != Parameter::Out) {
      worst = std::min(worst, fit(L, index++, *parameter.type));
    }
  }
  return worst;
}

std::string formsOf(const std::vector<Method*>& methods) {
  std::string forms;
  for (const Method* method : methods) {
    forms += "\n  " + fullName(*method) + "(";
    for (size_t i = 0; i < method->signature->count; ++i) {
      forms += (i ? ", " : "") + method->signature->parameters[i].type->name();
    }
    forms += ")";
  }
  return forms;
}

int callOverloads(lua_State* L) {
  auto& member = upvalue<const Member>(L);
  return answerLua(
      L, [&] { return fullName(*member.methods.front()); },
      [&] {
        const Method& method = choose(L, member.methods);
        return runMethod(L, method, firstArgument(method));
      });
}

// An event field in Lua's hands, for obj.OnFogChange:Add(f), or AddListener as controls call it. It
// doesn't keep the object alive, since f may hold the object.
struct Listeners {
  // An empty weak reference alone couldn't tell a static event from one whose owner is gone.
  bool isStatic;
  engine::Weak<engine::Object> owner;
  const ListenerOperations* operations;
  // Lies within the owner for an object's event, so it is valid only while the owner lives.
  void* list;
};

Listeners& listenersAt(lua_State* L) {
  auto* event = static_cast<Listeners*>(luaL_testudata(L, 1, "client.Listeners"));
  if (!event) throw WrongKind(kindAt(L, 1) + " where an event was expected");
  return *event;
}

template <bool add>
int changeListeners(lua_State* L) {
  return answerLua(
      L, [] { return std::string(add ? "Add" : "Remove"); },
      [&] {
        Listeners& event = listenersAt(L);
        // Holds the owner until the change is done. If it is already gone, the call quietly does
        // nothing.
        engine::Ref<engine::Object> owner = event.owner.lock();
        if (!owner && !event.isStatic) return 0;
        event.operations->withFresh(event.list, add, &L,
                                    [](void* context, const Type& type, void* to) {
                                      lua_State* L = *static_cast<lua_State**>(context);
                                      luaL_checkany(L, 2);
                                      read(L, 2, type, to);
                                      guard(type.with<CallbackOperations>().body(to).get());
                                    });
        return 0;
      });
}

// Raises the event, if its listeners take these arguments.
template <class... A>
bool raise(lua_State* L, const Listeners& event) {
  using List = engine::CallbackList<void(A...)>;
  // Each list type has an operations object of its own, so its address proves the type for the
  // cast below.
  if (event.operations != &TypeOf<List>::operations) return false;
  std::tuple<std::remove_cvref_t<A>...> values;
  std::apply(
      [&](auto&... value) {
        // The fold reads from left to right, and the first value stands at index 2, after the
        // event itself: Rect and bool come from 2 and 3.
        int index = 1;
        (read(L, ++index, typeOf<std::remove_cvref_t<decltype(value)>>, &value), ...);
        (*static_cast<List*>(event.list))(value...);
      },
      values);
  return true;
}
int raiseEvent(lua_State* L) {
  return answerLua(
      L, [] { return std::string("Invoke"); },
      [&] {
        Listeners& event = listenersAt(L);
        engine::Ref<engine::Object> owner = event.owner.lock();
        if (!owner && !event.isStatic) return 0;
        // The chain stops at the first signature that matches, so the event is raised once. A
        // parameter by value and one by const reference make different list types and need entries
        // of their own.
        bool isRaised = raise<>(L, event) || raise<bool>(L, event) || raise<int>(L, event) ||
                        raise<float>(L, event) || raise<const std::string&>(L, event) ||
                        raise<engine::Vec2>(L, event) || raise<const engine::Vec2&>(L, event) ||
                        raise<engine::Rect, bool>(L, event);
        if (!isRaised) throw WrongKind("only the client raises it");
        return 0;
      });
}

void pushListeners(lua_State* L, engine::Object* owner, const Type& type, void* list) {
  new (lua_newuserdata(L, sizeof(Listeners))) Listeners{!owner, engine::Weak<engine::Object>(owner),
                                                        &type.with<ListenerOperations>(), list};
  // True only for the first event in a Lua state; the metatable is on the stack in either case.
  if (luaL_newmetatable(L, "client.Listeners")) {
    for (const char* name : {"Add", "AddListener"}) setFunction(L, name, &changeListeners<true>);
    for (const char* name : {"Remove", "RemoveListener"})
      setFunction(L, name, &changeListeners<false>);
    setFunction(L, "Invoke", &raiseEvent);
    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "__index");
    setFunction(L, "__gc", [](lua_State* L) {
      // Lua frees the memory without running a destructor, so the weak reference is let go by hand
      // here.
      static_cast<Listeners*>(lua_touserdata(L, 1))->owner = engine::none;
      return 0;
    });
  }
  lua_setmetatable(L, -2);
}

}  // namespace

std::string textAt(lua_State* L, int index) {
  size_t length = 0;
  // Takes real strings only, since lua_tolstring would turn a number on the stack into a string in
  // place.
  const char* text = lua_type(L, index) == LUA_TSTRING ? lua_tolstring(L, index, &length) : "";
  return std::string(text, length);
}

std::string placeName(lua_State* L, Class& cls) { return cls.name() + "." + textAt(L, 2); }

void setFunction(lua_State* L, const char* name, lua_CFunction function) {
  lua_pushcfunction(L, function);
  lua_setfield(L, -2, name);
}

void pushFunction(lua_State* L, lua_CFunction function, const void* upvalue) {
  // Lua doesn't own the pointer, so what it points to must outlive the closure.
  lua_pushlightuserdata(L, const_cast<void*>(upvalue));
  lua_pushcclosure(L, function, 1);
}

void* markAt(lua_State* L, int index, const void* key) {
  // Leaves the stack as it was: lua_getmetatable pushes nothing when it fails, and otherwise both
  // values are popped.
  if (lua_type(L, index) != LUA_TTABLE || !lua_getmetatable(L, index)) return nullptr;
  lua_rawgetp(L, -1, key);
  void* mark = lua_touserdata(L, -1);
  lua_pop(L, 2);
  return mark;
}

// Chooses an overload by its number of arguments: the given number first, then the next more, then
// the next fewer.
const Method& choose(lua_State* L, const std::vector<Method*>& methods) {
  const int given = lua_gettop(L) - firstArgument(*methods.front()) + 1;
  int count = -1;
  for (const Method* method : methods) {
    int takes = countOf(*method);
    // With 2 values given, forms that take 1, 3 and 4 lead to 3; forms that take 0 and 1 lead to
    // 1.
    auto better = [&](int a, int b) {
      if (b < 0) return true;
      if ((a >= given) != (b >= given)) return a >= given;
      return a >= given ? a < b : a > b;
    };
    if (better(takes, count)) count = takes;
  }
  // Tries the strictest fit for all forms before a looser one, so the order of the forms matters
  // only between equals. Forms with another count aren't tried, even if they would fit.
  for (Fit wanted : {Fit::Exact, Fit::Whole, Fit::PartOfFields, Fit::Convertible}) {
    for (const Method* method : methods) {
      if (countOf(*method) == count && fitAll(L, *method) >= wanted) return *method;
    }
  }
  throw WrongKind("no form takes these arguments. There are:" + formsOf(methods));
}

void pushMember(lua_State* L, const Member& member) {
  if (member.methods.size() == 1) {
    pushFunction(L, &callMethod, member.methods.front());
  } else if (!member.methods.empty()) {
    pushFunction(L, &callOverloads, &member);
  } else {
    lua_pushlightuserdata(L, const_cast<Member*>(&member));
  }
}

// Adds a member to the table on the stack. Overloads also get names of their own, such as "Name#2",
// for cases in which the arguments can't choose.
void setMember(lua_State* L, const std::string& name, const Member& member) {
  pushMember(L, member);
  lua_setfield(L, -2, name.c_str());
  for (const Method* method : member.methods) {
    if (method->number == 1) continue;
    pushFunction(L, &callMethod, method);
    lua_setfield(L, -2, (name + "#" + std::to_string(method->number)).c_str());
  }
}

int readMember(lua_State* L, const Member& member, engine::Object* self) {
  // Index 3 follows the object and the key, so a getter's arguments would begin there.
  if (member.get) return runMethod(L, *member.get, 3);
  if (!member.field) throw WrongKind("it can only be written");
  void* place = member.field->in(static_cast<void*>(self));
  if (member.field->type->kind == Kind::Listeners) {
    pushListeners(L, self, *member.field->type, place);
  } else {
    push(L, *member.field->type, place);
  }
  return 1;
}

int writeMember(lua_State* L, const Member& member, engine::Object* self) {
  if (member.set) {
    const std::string fault = faultOfNumber(L, 3, member.limit);
    if (!fault.empty()) tellNumber(L, fullName(*member.set), fault);
    return runMethod(L, *member.set, 3);
  }
  if (!member.field || member.field->readOnly) {
    std::string setter = "set" + textAt(L, 2);
    // "color" becomes "setColor", which is offered if the class has such a member. A key that
    // isn't a string leaves just "set", which has no fourth letter to change.
    if (setter.size() > 3) setter[3] = static_cast<char>(std::toupper(setter[3]));
    const bool isThere = self && detailsOf(classOfObject(*self)).members.contains(setter);
    throw WrongKind("it can only be read" + (isThere ? ": " + setter + " changes it" : ""));
  }
  if (member.field->type->kind == Kind::Listeners)
    throw WrongKind("an event takes functions by Add");
  // A static field has no object, so nothing is refreshed after the write.
  Class* cls = self ? &classOfObject(*self) : nullptr;
  doubtField(L, 3, cls, *member.field);
  assign(L, 3, *member.field->type, member.field->in(static_cast<void*>(self)));
  // What stands on a screen shows at once what its fields say: a control other colours or a
  // password, a chart other points.
  void* control = cls ? castObject(*self, *cls, classOf<engine::Selectable>) : nullptr;
  if (control) static_cast<engine::Selectable*>(control)->afterRead();
  void* graphic = cls ? castObject(*self, *cls, classOf<engine::Graphic>) : nullptr;
  if (graphic) static_cast<engine::Graphic*>(graphic)->markVertices();
  return 0;
}

// Index 1 holds the object for these sorts; constructors and other sorts have their own first
// argument there.
int firstArgument(const Method& method) { return isOfObject(method.sort) ? 2 : 1; }

int runMethod(lua_State* L, const Method& method, int first, bool ownBody) {
  // Declared before `turn` and so destroyed after it: the road is forgotten only when the turn has
  // ended.
  const Telling telling(L, method);
  engine::Object* self = isOfObject(method.sort) ? &selfAt(L, 1, *method.cls) : nullptr;
  // A quick test that counts Out parameters too. One value for a plain parameter and an Out one
  // gives 1 >= 2, which is false, and doubtLeftOut then skips the Out one and finds nothing
  // missing.
  const bool isWhole = lua_gettop(L) - first + 1 >= static_cast<int>(method.signature->count);
  if (!isWhole) doubtLeftOut(L, method, first);
  engine::Turn turn;  // the rules hear what this call causes when it has done its work
  Call call{L, *method.signature, method.target, self, first, method.sort == Sort::Routine};
  if (method.sort != Sort::Routine) {
    if (ownBody) call.replaced = &method;
    return method.call(call);
  }
  // A replaced routine reaches its own body when it starts, if its host lets it.
  ownBodyWanted = ownBody ? &method : nullptr;
  int count = method.call(call);
  ownBodyWanted = nullptr;
  return count;
}

}  // namespace client::lua
