#include "client/core/lua/classes.h"

#include "client/core/lua/directory.h"
#include "client/core/lua/guarded_listener.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"
#include "client/core/text/text_format.h"
#include "engine/base/log.h"

namespace client::lua {
namespace {

const char boxMark = 0, classKey = 0, valueKey = 0;  // their addresses are the marks

std::string textAt(lua_State* L, int index) {
  size_t length = 0;
  const char* text = lua_type(L, index) == LUA_TSTRING ? lua_tolstring(L, index, &length) : "";
  return std::string(text, length);
}

template <class T>
T& upvalue(lua_State* L) {
  return *static_cast<T*>(lua_touserdata(L, lua_upvalueindex(1)));
}

void pushFunction(lua_State* L, lua_CFunction function, const void* upvalue) {
  lua_pushlightuserdata(L, const_cast<void*>(upvalue));
  lua_pushcclosure(L, function, 1);
}

void setFunction(lua_State* L, const char* name, lua_CFunction function) {
  lua_pushcfunction(L, function);
  lua_setfield(L, -2, name);
}

// Objects

void pushMetatable(lua_State* L, Class& cls, const engine::Object& object);

// An object that Lua got while it was constructed may have turned out to be of a derived class.
void settle(lua_State* L, int index, Box& box) {
  engine::Object* object = box.object.object();
  if (!object || box.kind == &typeid(*object)) return;
  box.kind = &typeid(*object);
  Class& cls = classOfObject(*object);
  if (box.cls == &cls) return;
  box.cls = &cls;
  pushMetatable(L, cls, *object);
  lua_setmetatable(L, index);
}

engine::Object& selfAt(lua_State* L, int index, Class& cls) {
  Box* box = boxAt(L, index);
  if (!box) throw WrongKind(kindAt(L, index) + " where a " + cls.name() + " was expected");
  settle(L, index, *box);
  engine::Object* object = box->object.object();
  if (!object) throw engine::NoObject("The " + cls.name() + " was destroyed");
  if (box->cls != &cls && !castObject(*object, *box->cls, cls)) {
    throw WrongKind(kindAt(L, index) + " where a " + cls.name() + " was expected");
  }
  return *object;
}

int dropBox(lua_State* L) {
  Box* box = boxAt(L, lua_gettop(L));
  if (!box) return 0;
  Machine& machine = Machine::of(L);
  machine.collected.push_back(std::move(box->object));
  box->mark = nullptr;
  box->~Box();
  --machine.userdata;
  return 0;
}

// While a state closes, Lua collects nothing of what the last finalizers of the rules have made.
int dropAllBoxes(lua_State* L) {
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Objects);
  for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1)) dropBox(L);
  return 0;
}

// Lua runs the finalizer of what was made first last of all.
void finishLast(lua_State* L, lua_CFunction finalizer) {
  lua_newuserdata(L, 0);
  lua_newtable(L);
  lua_pushcfunction(L, finalizer);
  lua_setfield(L, -2, "__gc");
  lua_setmetatable(L, -2);
  luaL_ref(L, LUA_REGISTRYINDEX);
}

// Every state that knows the object forgets it; letGo(machine, reference) takes the state's hold off.
template <class LetGo>
void forget(engine::Object* object, LetGo letGo) {
  for (Machine* machine : Machine::all()) {
    lua_State* L = machine->current;
    if (!L || !lua_checkstack(L, 4)) continue;
    lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Objects);
    lua_rawgetp(L, -1, object);
    if (Box* box = boxAt(L, lua_gettop(L))) {
      letGo(*machine, box->object);
      lua_pushnil(L);
      lua_rawsetp(L, -3, object);
    }
    lua_pop(L, 2);
  }
}

// Lua never holds what is destroyed. So the object's memory goes, and with it the functions that it
// keeps, also those that mention the object.
void releaseGone(engine::Object* object) {
  if (!isLuaThread) return;
  forget(object, [](Machine& machine, engine::Ref<engine::Object>& held) {
    machine.collected.push_back(std::move(held));  // one of its methods may be running
  });
}

// An object whose constructor failed after Lua had got hold of it.
void forgetBroken(engine::Object* object) {
  forget(object, [](Machine&, engine::Ref<engine::Object>& held) {
    new (&held) engine::Ref<engine::Object>();  // its count is no longer there to lower
  });
}

// Methods

bool isOfObject(Sort sort) {
  return sort == Sort::Method || sort == Sort::Get || sort == Sort::Set || sort == Sort::Routine;
}

int callMethod(lua_State* L) {
  auto& method = upvalue<const Method>(L);
  return answerLua(
      L, [&] { return fullName(method); },
      [&] { return runMethod(L, method, firstArgument(method)); });
}

// How many arguments Lua gives; endless with a Rest.
int countOf(const Method& method) {
  int count = 0;
  for (size_t i = 0; i < method.signature->count; ++i) {
    const Parameter& parameter = method.signature->parameters[i];
    if (parameter.type->kind == Kind::Rest) return 255;
    if (parameter.way != Parameter::Out) ++count;
  }
  return count;
}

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

// Those with the given number of arguments come first, then those with the next more, then the next
// fewer.
const Method& choose(lua_State* L, const std::vector<Method*>& methods) {
  const int given = lua_gettop(L) - firstArgument(*methods.front()) + 1;
  int count = -1;
  for (const Method* method : methods) {
    int takes = countOf(*method);
    auto better = [&](int a, int b) {
      if (b < 0) return true;
      if ((a >= given) != (b >= given)) return a >= given;
      return a >= given ? a < b : a > b;
    };
    if (better(takes, count)) count = takes;
  }
  for (Fit wanted : {Fit::Exact, Fit::Whole, Fit::PartOfFields, Fit::Convertible}) {
    for (const Method* method : methods) {
      if (countOf(*method) == count && fitAll(L, *method) >= wanted) return *method;
    }
  }
  throw WrongKind("no form takes these arguments. There are:" + formsOf(methods));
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

void pushMember(lua_State* L, const Member& member) {
  if (member.methods.size() == 1) {
    pushFunction(L, &callMethod, member.methods.front());
  } else if (!member.methods.empty()) {
    pushFunction(L, &callOverloads, &member);
  } else {
    lua_pushlightuserdata(L, const_cast<Member*>(&member));
  }
}

// Overloads also stand under names of their own, such as "Name#2", for what the arguments can't choose.
void setMember(lua_State* L, const std::string& name, const Member& member) {
  pushMember(L, member);
  lua_setfield(L, -2, name.c_str());
  for (const Method* method : member.methods) {
    if (method->number == 1) continue;
    pushFunction(L, &callMethod, method);
    lua_setfield(L, -2, (name + "#" + std::to_string(method->number)).c_str());
  }
}

// Fields and properties

// An event field in Lua's hands: obj.OnFogChange:Add(f), or AddListener as controls call it. It only watches the
// object, as f may hold it.
struct Listeners {
  bool isStatic;
  engine::Weak<engine::Object> owner;
  const ListenerOperations* operations;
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

// Raises the event, if this is what its listeners take.
template <class... A>
bool raise(lua_State* L, const Listeners& event) {
  using List = engine::CallbackList<void(A...)>;
  if (event.operations != &TypeOf<List>::operations) return false;
  std::tuple<std::remove_cvref_t<A>...> values;
  std::apply(
      [&](auto&... value) {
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
  if (luaL_newmetatable(L, "client.Listeners")) {
    for (const char* name : {"Add", "AddListener"}) setFunction(L, name, &changeListeners<true>);
    for (const char* name : {"Remove", "RemoveListener"})
      setFunction(L, name, &changeListeners<false>);
    setFunction(L, "Invoke", &raiseEvent);
    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "__index");
    setFunction(L, "__gc", [](lua_State* L) {
      static_cast<Listeners*>(lua_touserdata(L, 1))->owner = engine::none;
      return 0;
    });
  }
  lua_setmetatable(L, -2);
}

int readMember(lua_State* L, const Member& member, engine::Object* self) {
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
  if (member.set) return runMethod(L, *member.set, 3);
  if (!member.field || member.field->readOnly) throw WrongKind("it can only be read");
  if (member.field->type->kind == Kind::Listeners)
    throw WrongKind("an event takes functions by Add");
  assign(L, 3, *member.field->type, member.field->in(static_cast<void*>(self)));
  return 0;
}

std::string placeName(lua_State* L, Class& cls) { return cls.name() + "." + textAt(L, 2); }

// Upvalue: the members by name, functions ready to call and all else as a Member.
int indexObject(lua_State* L) {
  if (lua_gettop(L) != 2) return 0;
  if (lua_rawget(L, lua_upvalueindex(1)) != LUA_TLIGHTUSERDATA) return 1;
  auto& member = *static_cast<const Member*>(lua_touserdata(L, 2));
  Box* box = boxAt(L, 1);
  if (!box) return 0;
  return answerLua(
      L, [&] { return box->cls->name() + "." + member.name; },
      [&] { return readMember(L, member, &selfAt(L, 1, *box->cls)); });
}

int writeObject(lua_State* L) {
  Box* box = boxAt(L, 1);
  if (!box) return 0;
  return answerLua(
      L, [&] { return placeName(L, *box->cls); },
      [&] {
        settle(L, 1, *box);
        const Members& members = detailsOf(*box->cls).members;
        auto member = members.find(textAt(L, 2));
        if (member == members.end()) throw WrongKind("there is no such field");
        return writeMember(L, member->second, &selfAt(L, 1, *box->cls));
      });
}

int describeObject(lua_State* L) {
  Box* box = boxAt(L, 1);
  engine::Object* object = box ? box->object.object() : nullptr;
  lua_pushfstring(L, object ? "%s: %p" : "%s (destroyed)", box ? box->cls->name().c_str() : "?",
                  object);
  return 1;
}

// The factor may stand first.
int multiplyObject(lua_State* L) {
  if (lua_type(L, 1) == LUA_TNUMBER) lua_insert(L, 1);
  lua_pushvalue(L, lua_upvalueindex(1));
  lua_insert(L, 1);
  lua_call(L, 2, 1);
  return 1;
}

// Records that are objects calculate as C++ does, where a method answers another one of them: a + b is a:Add(b).
void setOperators(lua_State* L, Class& cls) {
  const Members& members = detailsOf(cls).members;
  for (auto [sign, name] : {std::pair("__add", "Add"), {"__sub", "Minus"}, {"__mul", "Times"}}) {
    auto member = members.find(name);
    if (member == members.end() || member->second.methods.size() != 1) continue;
    if (member->second.methods.front()->signature->result->cls != &cls) continue;
    pushMember(L, member->second);
    if (std::string_view(sign) == "__mul") lua_pushcclosure(L, &multiplyObject, 1);
    lua_setfield(L, -2, sign);
  }
}

void pushMetatable(lua_State* L, Class& cls, const engine::Object& object) {
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Metatables);
  if (lua_rawgetp(L, -1, &cls) == LUA_TNIL) {
    lua_pop(L, 1);
    lua_newtable(L);
    lua_newtable(L);
    for (auto& [name, member] : detailsOf(cls).members) setMember(L, name, member);
    lua_pushcclosure(L, &indexObject, 1);
    lua_setfield(L, -2, "__index");
    setFunction(L, "__newindex", &writeObject);
    setFunction(L, "__gc", &dropBox);
    setFunction(L, "__tostring", &describeObject);
    lua_pushboolean(L, false);
    lua_setfield(L, -2, "__metatable");
    setOperators(L, cls);
    setLiveFunctions(L, object);
    lua_pushvalue(L, -1);
    lua_rawsetp(L, -3, &cls);
  }
  lua_remove(L, -2);
}

// Classes

int indexClass(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  const std::string key = textAt(L, 2);
  const Members& statics = detailsOf(cls).statics;
  if (auto member = statics.find(key); member != statics.end()) {
    return answerLua(
        L, [&] { return placeName(L, cls); },
        [&] { return readMember(L, member->second, nullptr); });
  }
  Class* inner = nullptr;
  for (const Ancestor& one : detailsOf(cls).ancestors) {  // what a base holds is in the class, too
    if (!inner && !key.empty()) inner = findClass(one.cls->name() + "." + key);
  }
  if (!inner) return 0;
  pushClass(L, *inner);
  lua_pushvalue(L, 2);
  lua_pushvalue(L, -2);
  lua_rawset(L, 1);
  return 1;
}

int writeClass(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return placeName(L, cls); },
      [&] {
        const Members& statics = detailsOf(cls).statics;
        auto member = statics.find(textAt(L, 2));
        if (member == statics.end()) throw WrongKind("there is no such static field");
        return writeMember(L, member->second, nullptr);
      });
}

// Client.engine.Vec3(1, 2, 3): the arguments fill the fields in their order.
int makeRecord(lua_State* L, const Type& type) {
  struct Use {
    lua_State* L;
    const Type& type;
  } use{L, type};
  type.withFresh(nullptr, &use, [](void* context, void* record) {
    auto& [L, type] = *static_cast<Use*>(context);
    const int count = lua_gettop(L);
    int index = 1;
    for (const Field& field : quickFieldsOf(type)) {
      if (field.fixed || field.readOnly) continue;
      if (++index > count) break;
      read(L, index, *field.type, field.in(record));
    }
    // Who names red, green and blue means a colour that can be seen.
    if (count == 4 && &type == &typeOf<engine::Color>) static_cast<engine::Color*>(record)->a = 1;
    push(L, type, record);
  });
  return 1;
}

// For pairs(): what stands in the class's table, and its static fields.
int eachOfClass(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        lua_getglobal(L, "next");
        lua_newtable(L);
        for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1)) {
          lua_pushvalue(L, -2);
          lua_pushvalue(L, -2);
          lua_rawset(L, 3);
        }
        for (const auto& [name, member] : detailsOf(cls).statics) {
          if (!member.field) continue;
          try {
            push(L, *member.field->type, member.field->fixed);
            lua_setfield(L, 3, name.c_str());
          } catch (const WrongKind&) {  // it has no form in Lua
            lua_settop(L, 3);
          }
        }
        return 2;
      });
}

int describeClass(lua_State* L) {
  lua_pushstring(L, upvalue<Class>(L).name().c_str());
  return 1;
}

int construct(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        const Details& details = detailsOf(cls);
        auto made = details.statics.find("new");
        if (made == details.statics.end() && details.type && details.type->kind == Kind::Record)
          return makeRecord(L, *details.type);
        if (made != details.statics.end()) {
          lua_remove(L, 1);
          const std::vector<Method*>& forms = made->second.methods;
          return runMethod(L, forms.size() == 1 ? *forms.front() : choose(L, forms), 1);
        }
        if (!details.create) throw WrongKind("Lua can't make one");
        pushObject(L, details.create().get());
        return 1;
      });
}

void pushNamespaceMetatable(lua_State* L, const std::string& prefix);

int indexNamespace(lua_State* L) {
  const std::string name = textAt(L, lua_upvalueindex(1)) + textAt(L, 2);
  if (Class* cls = findClass(name)) {
    pushClass(L, *cls);
  } else if (lua_type(L, 2) == LUA_TSTRING && isNamespace(name + ".")) {
    lua_newtable(L);
    pushNamespaceMetatable(L, name + ".");
    lua_setmetatable(L, -2);
  } else {
    return 0;
  }
  lua_pushvalue(L, 2);
  lua_pushvalue(L, -2);
  lua_rawset(L, 1);
  return 1;
}

// For pairs(): all that stands below the name, also what nobody has asked for yet.
int eachOfNamespace(lua_State* L) {
  const std::string prefix = textAt(L, lua_upvalueindex(1));
  for (const std::string& name : classNames()) {
    if (!name.starts_with(prefix)) continue;
    lua_getfield(L, 1,
                 name.substr(prefix.size(), name.find('.', prefix.size()) - prefix.size()).c_str());
    lua_pop(L, 1);
  }
  lua_getglobal(L, "next");
  lua_pushvalue(L, 1);
  return 2;
}

void pushNamespaceMetatable(lua_State* L, const std::string& prefix) {
  lua_newtable(L);
  lua_pushstring(L, prefix.c_str());
  lua_pushcclosure(L, &indexNamespace, 1);
  lua_setfield(L, -2, "__index");
  lua_pushstring(L, prefix.c_str());
  lua_pushcclosure(L, &eachOfNamespace, 1);
  lua_setfield(L, -2, "__pairs");
}

// Value types

struct Operand {
  alignas(8) std::byte room[largestValue] = {};
  Operand(lua_State* L, int index, const Type& type) {
    if (lua_isnil(L, index)) throw WrongKind("nil where a " + type.cls->name() + " was expected");
    read(L, index, type, room);
  }
  Operand() = default;
};

enum class Operator { Add, Subtract, Multiply };

template <Operator what>
int calculate(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        const Type& type = *cls.details->type;
        const Operators& can = *cls.details->operators;
        Operand result;
        const bool scales = lua_type(L, 1) == LUA_TNUMBER || lua_type(L, 2) == LUA_TNUMBER;
        if (what == Operator::Multiply && scales && can.scale) {
          const int number = lua_type(L, 1) == LUA_TNUMBER ? 1 : 2;
          can.scale(Operand(L, 3 - number, type).room, static_cast<float>(lua_tonumber(L, number)),
                    result.room);
        } else if (what == Operator::Multiply && can.turn &&
                   valueTypeAt(L, 2) == &typeOf<engine::Vec3>) {
          engine::Vec3 vector, turned;
          read(L, 2, typeOf<engine::Vec3>, &vector);
          can.turn(Operand(L, 1, type).room, vector, turned);
          push(L, typeOf<engine::Vec3>, &turned);
          return 1;
        } else {
          auto operation = what == Operator::Add        ? can.add
                           : what == Operator::Subtract ? can.subtract
                                                        : can.multiply;
          if (!operation) throw WrongKind("it has no such operator");
          operation(Operand(L, 1, type).room, Operand(L, 2, type).room, result.room);
        }
        push(L, type, result.room);
        return 1;
      });
}

// By a number, and only what consists of broken ones.
int divideValue(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        const Type& type = *cls.details->type;
        const std::vector<Field>& fields = detailsOf(cls).fields;
        bool isBroken = std::ranges::all_of(
            fields, [](const Field& field) { return field.type->kind == Kind::Float; });
        bool can = cls.details->operators->scale && isBroken;
        if (!can || lua_type(L, 2) != LUA_TNUMBER) throw WrongKind("it has no such operator");
        Operand value(L, 1, type);
        for (const Field& field : fields) {
          *static_cast<float*>(field.in(value.room)) /= static_cast<float>(lua_tonumber(L, 2));
        }
        push(L, type, value.room);
        return 1;
      });
}

int negateValue(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        const Type& type = *cls.details->type;
        if (!cls.details->operators->scale) throw WrongKind("it has no such operator");
        Operand result;
        cls.details->operators->scale(Operand(L, 1, type).room, -1, result.room);
        push(L, type, result.room);
        return 1;
      });
}

int compareValues(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        const Type& type = *cls.details->type;
        lua_pushboolean(L, valueTypeAt(L, 1) == &type && valueTypeAt(L, 2) == &type &&
                               cls.details->operators->equal(Operand(L, 1, type).room,
                                                             Operand(L, 2, type).room));
        return 1;
      });
}

int writeValue(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        lua_pushstring(L, ToText(readValue(L, 1)).c_str());
        return 1;
      });
}

// Upvalues: what isn't in the value's own table, as for objects, and the class.
int indexValue(lua_State* L) {
  if (lua_gettop(L) != 2) return 0;
  if (lua_rawget(L, lua_upvalueindex(1)) != LUA_TLIGHTUSERDATA) return 1;
  auto& member = *static_cast<const Member*>(lua_touserdata(L, 2));
  auto& cls = *static_cast<Class*>(lua_touserdata(L, lua_upvalueindex(2)));
  return answerLua(
      L, [&] { return cls.name() + "." + member.name; },
      [&] {
        if (member.get) {
          Call call{L, *member.get->signature, member.get->target, nullptr, 1};
          return member.get->call(call);
        }
        push(L, *member.field->type, member.field->in(Operand(L, 1, *cls.details->type).room));
        return 1;
      });
}

// The functions of `Client`

Class& needClass(lua_State* L, int index) {
  Class* cls = classAt(L, index);
  if (!cls) throw WrongKind(kindAt(L, index) + " where a class was expected");
  return *cls;
}

int isNull(lua_State* L) {
  Box* box = boxAt(L, 1);
  lua_pushboolean(L, lua_isnoneornil(L, 1) || (box && !box->object));
  return 1;
}

int isOfClass(lua_State* L) {
  return answerLua(
      L, [] { return std::string("Client.Is"); },
      [&] {
        Class& cls = needClass(L, 2);
        Box* box = boxAt(L, 1);
        engine::Object* object = box ? box->object.object() : nullptr;
        const Type* value = valueTypeAt(L, 1);
        lua_pushboolean(L, object ? ClassRef(&cls).Fits(*object) : value && value->cls == &cls);
        return 1;
      });
}

int typeOfObject(lua_State* L) {
  Box* box = boxAt(L, 1);
  engine::Object* object = box ? box->object.object() : nullptr;
  const Type* value = valueTypeAt(L, 1);
  if (object) {
    pushClass(L, classOfObject(*object));
  } else if (value) {
    pushClass(L, *value->cls);
  } else {
    lua_pushnil(L);
  }
  return 1;
}

}  // namespace

void openClasses(lua_State* L) {
  engine::Object::onGone = &releaseGone;
  engine::Object::onEnd = &forgetBroken;
  finishLast(L, &dropAllBoxes);
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Objects);
  lua_newtable(L);
  lua_pushstring(L, "v");
  lua_setfield(L, -2, "__mode");
  lua_setmetatable(L, -2);

  lua_newtable(L);
  setFunction(L, "Replace", &replace);
  setFunction(L, "IsNull", &isNull);
  setFunction(L, "Is", &isOfClass);
  setFunction(L, "TypeOf", &typeOfObject);
  pushNamespaceMetatable(L, "");
  lua_setmetatable(L, -2);
  lua_setglobal(L, "Client");
  lua_settop(L, 0);
}

int firstArgument(const Method& method) { return isOfObject(method.sort) ? 2 : 1; }

int runMethod(lua_State* L, const Method& method, int first, bool ownBody) {
  engine::Object* self = isOfObject(method.sort) ? &selfAt(L, 1, *method.cls) : nullptr;
  Call call{L, *method.signature, method.target, self, first, method.sort == Sort::Routine};
  if (method.sort != Sort::Routine) {
    if (ownBody) call.replaced = &method;
    return method.call(call);
  }
  // It comes to its body when it starts, if its host lets it.
  ownBodyWanted = ownBody ? &method : nullptr;
  int count = method.call(call);
  ownBodyWanted = nullptr;
  return count;
}

void pushClass(lua_State* L, Class& cls) {
  luaL_checkstack(L, 10, "classes");
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::ClassTables);
  if (lua_rawgetp(L, -1, &cls) == LUA_TNIL) {
    lua_pop(L, 1);
    lua_newtable(L);
    const Details& details = detailsOf(cls);
    for (const Constant& constant : details.constants) {
      lua_pushinteger(L, constant.value);
      lua_setfield(L, -2, constant.name);
    }
    for (auto& [name, member] : details.statics) {
      if (!member.methods.empty() && name != "new") setMember(L, name, member);
    }
    lua_newtable(L);
    lua_pushlightuserdata(L, &cls);
    lua_rawsetp(L, -2, &classKey);
    pushFunction(L, &indexClass, &cls);
    lua_setfield(L, -2, "__index");
    pushFunction(L, &writeClass, &cls);
    lua_setfield(L, -2, "__newindex");
    pushFunction(L, &eachOfClass, &cls);
    lua_setfield(L, -2, "__pairs");
    pushFunction(L, &describeClass, &cls);
    lua_setfield(L, -2, "__tostring");
    pushFunction(L, &construct, &cls);
    lua_setfield(L, -2, "__call");
    lua_setmetatable(L, -2);
    lua_pushvalue(L, -1);
    lua_rawsetp(L, -3, &cls);
  }
  lua_remove(L, -2);
}

static void* markAt(lua_State* L, int index, const void* key) {
  if (lua_type(L, index) != LUA_TTABLE || !lua_getmetatable(L, index)) return nullptr;
  lua_rawgetp(L, -1, key);
  void* mark = lua_touserdata(L, -1);
  lua_pop(L, 2);
  return mark;
}

Class* classAt(lua_State* L, int index) { return static_cast<Class*>(markAt(L, index, &classKey)); }

const Type* valueTypeAt(lua_State* L, int index) {
  return static_cast<const Type*>(markAt(L, index, &valueKey));
}

void pushObject(lua_State* L, engine::Object* object) {
  if (!object || object->gone()) {
    lua_pushnil(L);
    return;
  }
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Objects);
  if (lua_rawgetp(L, -1, object) != LUA_TNIL) {
    lua_remove(L, -2);
    auto* known = static_cast<Box*>(lua_touserdata(L, -1));
    settle(L, lua_gettop(L), *known);
    return;
  }
  lua_pop(L, 1);
  luaL_checkstack(L, 10, "objects");
  Class& cls = classOfObject(*object);
  new (lua_newuserdata(L, sizeof(Box)))
      Box{&boxMark, &cls, engine::Ref<engine::Object>(object), &typeid(*object)};
  ++Machine::of(L).userdata;
  object->markHeldOutside();
  pushMetatable(L, cls, *object);
  lua_setmetatable(L, -2);
  lua_pushvalue(L, -1);
  lua_rawsetp(L, -3, object);
  lua_remove(L, -2);
}

Box* boxAt(lua_State* L, int index) {
  if (lua_rawlen(L, index) != sizeof(Box)) return nullptr;
  auto* box =
      static_cast<Box*>(lua_touserdata(L, index));  // null for a table or text of that length
  return box && box->mark == &boxMark ? box : nullptr;
}

void pushValueMetatable(lua_State* L, Class& cls) {
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, &cls) != LUA_TNIL) return;
  lua_pop(L, 1);
  lua_newtable(L);
  lua_pushlightuserdata(L, const_cast<Type*>(cls.details->type));
  lua_rawsetp(L, -2, &valueKey);
  pushFunction(L, &writeValue, &cls);
  lua_setfield(L, -2, "__tostring");
  pushFunction(L, &calculate<Operator::Add>, &cls);
  lua_setfield(L, -2, "__add");
  pushFunction(L, &calculate<Operator::Subtract>, &cls);
  lua_setfield(L, -2, "__sub");
  pushFunction(L, &calculate<Operator::Multiply>, &cls);
  lua_setfield(L, -2, "__mul");
  pushFunction(L, &divideValue, &cls);
  lua_setfield(L, -2, "__div");
  pushFunction(L, &negateValue, &cls);
  lua_setfield(L, -2, "__unm");
  if (cls.details->operators->equal) {
    pushFunction(L, &compareValues, &cls);
    lua_setfield(L, -2, "__eq");
  }
  lua_newtable(L);
  for (const auto& [name, member] : detailsOf(cls).members) setMember(L, name, member);
  for (const Field& own : detailsOf(cls).fields) {  // these stand in the value's own table
    lua_pushnil(L);
    lua_setfield(L, -2, own.name);
  }
  lua_pushlightuserdata(L, &cls);
  lua_pushcclosure(L, &indexValue, 2);
  lua_setfield(L, -2, "__index");
  lua_pushvalue(L, -1);
  lua_rawsetp(L, LUA_REGISTRYINDEX, &cls);
}

}  // namespace client::lua
