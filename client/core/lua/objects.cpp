#include "client/core/lua/classes.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/members.h"
#include "client/core/lua/stack.h"

// The client's objects in Lua's hands.
namespace client::lua {
namespace {

const char boxMark = 0;  // the address of this constant marks the userdata of client objects

void pushMetatable(lua_State* L, Class& cls, const engine::Object& object);

// Corrects the class of an object. When Lua gets an object during its construction, it may turn out
// to be of a derived class.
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

// Drops all client objects that a closing state holds: by then Lua collects nothing of what the
// last finalizers of the rules have made.
int dropAllBoxes(lua_State* L) {
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Objects);
  for (lua_pushnil(L); lua_next(L, -2); lua_pop(L, 1)) dropBox(L);
  return 0;
}

// Adds a finalizer that runs last. Lua runs the finalizers in reverse order, that of the first
// object at the end.
void finishLast(lua_State* L, lua_CFunction finalizer) {
  lua_newuserdata(L, 0);
  lua_newtable(L);
  lua_pushcfunction(L, finalizer);
  lua_setfield(L, -2, "__gc");
  lua_setmetatable(L, -2);
  luaL_ref(L, LUA_REGISTRYINDEX);
}

// Makes every Lua state that knows an object forget it; letGo(machine, reference) takes the state's
// reference off.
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

// Takes a destroyed object out of Lua's hands. So its memory goes, and with it the functions that
// the object keeps, also those that mention it.
void releaseGone(engine::Object* object) {
  if (!isLuaThread) return;
  forget(object, [](Machine& machine, engine::Ref<engine::Object>& held) {
    machine.collected.push_back(std::move(held));  // one of the object's methods may be running
  });
}

// Forgets an object whose constructor failed after Lua had got hold of it.
void forgetBroken(engine::Object* object) {
  forget(object, [](Machine&, engine::Ref<engine::Object>& held) {
    // The broken object has no count that could be lowered.
    new (&held) engine::Ref<engine::Object>();
  });
}

// Finds a member of an object by its name. Upvalue: the table of members, with functions ready to
// call and everything else as a Member. False stands for a name that the class lacks, and for which
// the rules have asked before.
int indexObject(lua_State* L) {
  if (lua_gettop(L) != 2) return 0;
  lua_pushvalue(L, 2);
  const int kind = lua_rawget(L, lua_upvalueindex(1));
  if (kind == LUA_TFUNCTION) return 1;
  Box* box = boxAt(L, 1);
  if (!box || kind == LUA_TBOOLEAN) return 0;
  if (kind == LUA_TNIL) {
    const std::string name = textAt(L, 2);
    if (name.empty() || tellAbsent(L, *box->cls, name)) return 0;
    lua_pushvalue(L, 2);
    lua_pushboolean(L, false);
    lua_rawset(L, lua_upvalueindex(1));
    return 0;
  }
  auto& member = *static_cast<const Member*>(lua_touserdata(L, 3));
  lua_settop(L, 2);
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

// Multiplies an object by a factor, which may stand first.
int multiplyObject(lua_State* L) {
  if (lua_type(L, 1) == LUA_TNUMBER) lua_insert(L, 1);
  lua_pushvalue(L, lua_upvalueindex(1));
  lua_insert(L, 1);
  lua_call(L, 2, 1);
  return 1;
}

// Gives operators to records that are objects, where a method answers another record of that class:
// a + b is a:Add(b).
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

}  // namespace

void openObjects(lua_State* L) {
  engine::Object::onGone = &releaseGone;
  engine::Object::onEnd = &forgetBroken;
  finishLast(L, &dropAllBoxes);
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Objects);
  lua_newtable(L);
  lua_pushstring(L, "v");
  lua_setfield(L, -2, "__mode");
  lua_setmetatable(L, -2);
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
      static_cast<Box*>(lua_touserdata(L, index));  // null for a table or text as long as a Box
  return box && box->mark == &boxMark ? box : nullptr;
}

}  // namespace client::lua
