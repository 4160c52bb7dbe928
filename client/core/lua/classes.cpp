/*
 * Shows the client's classes to Lua as tables below the global Client, and fills these as names
 * are asked for. A name passes through indexNamespace until it meets a class, whose table
 * pushClass builds once and keeps in the registry. Names that a class table lacks go on to
 * indexClass, and calling the table makes a record or an object. Classes and namespaces that were
 * found are stored with a raw write, so the next lookup needs no metamethod. Static fields are
 * read anew each time, as their values may change.
 */
#include "client/core/lua/classes.h"

#include "client/core/lua/directory.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/members.h"
#include "client/core/lua/stack.h"
#include "engine/base/log.h"

namespace client::lua {
namespace {

const char classKey = 0;  // the address of this constant marks the tables of classes

// Logs a constant that a class lacks. A misspelt one is nil, which passes for 0 or nothing wherever
// it is handed on.
void tellMissing(lua_State* L, Class& cls, const std::string& name) {
  const std::string fault = callerOf(L) + cls.name() + " has no " + name;
  // The text without a suggestion is what is compared, so the names are searched only for a new
  // fault. The first alike name wins, statics before constants.
  if (engine::Log::isNew(fault)) {
    std::string meant;
    auto compare = [&](const std::string& known) {
      if (meant.empty() && areAlike(name, known)) meant = ": is " + known + " meant?";
    };
    for (const auto& [known, what] : detailsOf(cls).statics) compare(known);
    for (const Constant& known : detailsOf(cls).constants) compare(known.name);
    tell(L, fault + meant);
  }
  Machine::of(L).toldRoad = callersOfClient();
}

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
  // A class also has the inner classes of its bases.
  for (const Ancestor& one : detailsOf(cls).ancestors) {
    if (!inner && !key.empty()) inner = findClass(one.cls->name() + "." + key);
  }
  if (!inner) {
    if (!key.empty()) tellMissing(L, cls, key);
    return 0;
  }
  pushClass(L, *inner);
  // The stack holds table, key and inner class. Copies of the last two go into the table, and the
  // class stays as the answer. A write that isn't raw would end in writeClass, which throws.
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
        // Throws instead of adding an entry, so a misspelt name doesn't pass unnoticed.
        if (member == statics.end()) throw WrongKind("there is no such static field");
        return writeMember(L, member->second, nullptr);
      });
}

// Makes a record from its fields in order, as in Client.engine.Vec3(1, 2, 3).
int makeRecord(lua_State* L, const Type& type) {
  struct Use {
    lua_State* L;
    const Type& type;
  } use{L, type};
  type.withFresh(nullptr, &use, [](void* context, void* record) {
    auto& [L, type] = *static_cast<Use*>(context);
    const int count = lua_gettop(L);
    // Slot 1 is the class table, so the values start at 2. Fixed and read-only fields use up no
    // argument, and fields without one keep their fresh value.
    int index = 1;
    for (const Field& field : quickFieldsOf(type)) {
      if (field.fixed || field.readOnly) continue;
      if (++index > count) break;
      read(L, index, *field.type, field.in(record));
    }
    // The count includes the class table: three values make 4. So this runs for one to three
    // values, and not for four.
    if (count > 1 && count < 5) makeOpaque(type, record);
    push(L, type, record);
  });
  return 1;
}

// What `pairs` gives for a class: the content of its table, and its static fields.
int eachOfClass(lua_State* L) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] {
        lua_getglobal(L, "next");
        // The fields go into a copy at slot 3. In the class table itself they would hide later
        // changes from indexClass.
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
          } catch (const WrongKind&) {  // the field's value has no form in Lua
            lua_settop(L, 3);
          }
        }
        // Lua takes the missing third answer as nil, with which next starts at the first entry.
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
          // Without the class table the arguments start at slot 1, as runMethod is told below.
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
  // For Client.engine.Vec3, the first step finds no class "engine" but a namespace, and makes a
  // table with the prefix "engine."; the second step joins that with "Vec3" and finds the class.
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

// What `pairs` gives for a namespace: all that stands below its name, also what nobody has asked
// for yet.
int eachOfNamespace(lua_State* L) {
  const std::string prefix = textAt(L, lua_upvalueindex(1));
  for (const std::string& name : classNames()) {
    if (!name.starts_with(prefix)) continue;
    // Cuts out the part after the prefix: "client." and "client.com.VORN" give "com". Without a
    // further dot the length is huge, and substr stops at the end of the name. Reading the field
    // makes indexNamespace store it, before the walk with next begins, since a table mustn't get
    // new keys during one.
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
  // Each closure takes its upvalue off the stack, so the prefix is pushed again for the second.
  lua_pushstring(L, prefix.c_str());
  lua_pushcclosure(L, &indexNamespace, 1);
  lua_setfield(L, -2, "__index");
  lua_pushstring(L, prefix.c_str());
  lua_pushcclosure(L, &eachOfNamespace, 1);
  lua_setfield(L, -2, "__pairs");
}

// Functions that Lua finds in the global `Client`

Class& needClass(lua_State* L, int index) {
  Class* cls = classAt(L, index);
  if (!cls) throw WrongKind(kindAt(L, index) + " where a class was expected");
  return *cls;
}

int isNull(lua_State* L) {
  Box* box = boxAt(L, 1);
  // Also true for a box whose object is gone, which Lua itself doesn't take for nil.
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
        // A record matches only its very class. Nil and plain values give false rather than an
        // error.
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
  openObjects(L);
  lua_newtable(L);
  setFunction(L, "Replace", &replace);
  setFunction(L, "IsNull", &isNull);
  setFunction(L, "Is", &isOfClass);
  setFunction(L, "TypeOf", &typeOfObject);
  pushNamespaceMetatable(L, "");
  lua_setmetatable(L, -2);
  lua_setglobal(L, "Client");
  // Clears the whole stack, so the caller may keep nothing on it.
  lua_settop(L, 0);
}

void pushClass(lua_State* L, Class& cls) {
  luaL_checkstack(L, 10, "classes");
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::ClassTables);
  // The key is the address of the class, so each class has one table per Lua state, and two
  // mentions of it are equal.
  if (lua_rawgetp(L, -1, &cls) == LUA_TNIL) {
    lua_pop(L, 1);
    lua_newtable(L);
    const Details& details = detailsOf(cls);
    // These are written before the metatable is set; afterwards such a write would reach
    // writeClass and throw.
    for (const Constant& constant : details.constants) {
      lua_pushinteger(L, constant.value);
      lua_setfield(L, -2, constant.name);
    }
    for (auto& [name, member] : details.statics) {
      // Constructors are left out, as they run through construct when the class is called.
      if (!member.methods.empty() && name != "new") setMember(L, name, member);
    }
    lua_newtable(L);
    lua_pushlightuserdata(L, &cls);
    // By this mark classAt knows a class table and finds its Class again.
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
  // Removes the registry's table from below, so a found and a new class both leave one value on
  // the stack.
  lua_remove(L, -2);
}

Class* classAt(lua_State* L, int index) { return static_cast<Class*>(markAt(L, index, &classKey)); }

}  // namespace client::lua
