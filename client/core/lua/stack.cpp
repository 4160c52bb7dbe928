#include "client/core/lua/stack.h"

#include <algorithm>

#include "client/core/lua/classes.h"
#include "client/core/lua/convert.h"
#include "client/core/lua/directory.h"
#include "client/core/lua/live.h"
#include "client/core/lua/machine.h"
#include "engine/frame/routine.h"

namespace client::lua {
namespace {

using ClientValue = client::Value;

// A longer list than this can only be a mistake.
constexpr lua_Integer longestList = 1 << 26;
constexpr int deepestTable = 100;

// Reading tables that contain themselves must end, too.
struct Deeper {
  explicit Deeper(lua_State* L) : machine(Machine::of(L)) {
    if (machine.depth >= deepestTable) throw WrongKind("a table nested too deeply");
    luaL_checkstack(L, 16, "nested tables");
    ++machine.depth;
  }
  ~Deeper() { --machine.depth; }
  Machine& machine;
};

[[noreturn]] void mismatch(lua_State* L, int index, const char* wanted) {
  throw WrongKind(kindAt(L, index) + " where " + wanted + " was expected");
}

void needTable(lua_State* L, int index, const char* wanted) {
  if (!lua_istable(L, index) && !boxAt(L, index)) mismatch(L, index, wanted);
}

// Pushing

void pushName(lua_State* L, int names, int nameId) {
  if (lua_rawgeti(L, names, nameId) != LUA_TNIL) return;
  lua_pop(L, 1);
  lua_pushstring(L, fieldName(nameId));
  lua_pushvalue(L, -1);
  lua_rawseti(L, names, nameId);
}

void pushRecord(lua_State* L, const Type& type, const void* record) {
  luaL_checkstack(L, 8, "nested records");
  const std::vector<Field>& fields = quickFieldsOf(type);
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Names);
  int names = lua_gettop(L);
  lua_createtable(L, 0, static_cast<int>(fields.size()));
  for (const Field& field : fields) {
    if (field.fixed) continue;
    pushName(L, names, field.nameId);
    push(L, *field.type, field.in(record));
    lua_rawset(L, -3);
  }
  if (type.cls->details->operators) {
    pushValueMetatable(L, *type.cls);
    lua_setmetatable(L, -2);
  }
  lua_remove(L, names);
}

void pushList(lua_State* L, const Type& type, const void* list) {
  luaL_checkstack(L, 8, "nested lists");
  size_t count = 0;
  auto* element = static_cast<const char*>(type.with<ListOperations>().read(list, count));
  lua_createtable(L, static_cast<int>(count), 0);
  bool hasNone = false;
  for (size_t i = 1; i <= count; ++i, element += type.element->size) {
    push(L, *type.element, element);
    hasNone |= lua_isnil(L, -1);
    lua_rawseti(L, -2, static_cast<lua_Integer>(i));
  }
  if (!hasNone) return;
  lua_pushinteger(L, static_cast<lua_Integer>(count));
  lua_setfield(L, -2, "n");
}

void pushBools(lua_State* L, const std::vector<bool>& list) {
  lua_createtable(L, static_cast<int>(list.size()), 0);
  lua_Integer i = 0;
  for (bool value : list) {
    lua_pushboolean(L, value);
    lua_rawseti(L, -2, ++i);
  }
}

void pushMap(lua_State* L, const Type& type, const void* map) {
  luaL_checkstack(L, 8, "nested maps");
  lua_newtable(L);
  struct Walk {
    lua_State* L;
    const Type& type;
  } walk{L, type};
  type.with<MapOperations>().walk(map, &walk,
                                  [](void* context, const void* key, const void* value) {
                                    auto& [L, type] = *static_cast<Walk*>(context);
                                    push(L, *type.key, key);
                                    if (lua_isnil(L, -1)) {
                                      lua_pop(L, 1);
                                      return;
                                    }
                                    push(L, *type.element, value);
                                    lua_rawset(L, -3);
                                  });
}

void pushArgsTable(lua_State* L, const client::Args& args) {
  luaL_checkstack(L, 8, "nested lists");
  lua_createtable(L, static_cast<int>(args.size()), 1);
  lua_Integer i = 0;
  for (const ClientValue& value : args) {
    pushValue(L, value);
    lua_rawseti(L, -2, ++i);
  }
  lua_pushinteger(L, i);
  lua_setfield(L, -2, "n");
}

void pushHandle(lua_State* L, const Handle& handle) {
  if (handle && handle->machine() == &Machine::of(L)) {
    handle->push(L);
  } else {
    lua_pushnil(L);
  }
}

// A client callable as an ordinary Lua function.
struct Callable {
  const Type* type;
  CallbackOperations::Body body;
};

int dropCallable(lua_State* L) {
  auto* callable = static_cast<Callable*>(lua_touserdata(L, 1));
  Machine::of(L).collectedCalls.push_back(std::move(callable->body));
  callable->~Callable();
  return 0;
}

int callCallable(lua_State* L) {
  return answerLua(
      L, [] { return std::string("A client function"); },
      [&] {
        const Callable callable = *static_cast<Callable*>(lua_touserdata(L, lua_upvalueindex(1)));
        auto& operations = callable.type->with<CallbackOperations>();
        Call call{L, *operations.signature, &callable.body, nullptr, 1};
        return operations.call(call);
      });
}

void pushCallback(lua_State* L, const Type& type, const void* callback) {
  CallbackOperations::Body body = type.with<CallbackOperations>().body(callback);
  if (!body || !body->alive()) {
    lua_pushnil(L);
    return;
  }
  if (auto* function = dynamic_cast<const LuaTarget*>(body.get())) {
    pushHandle(L, function->function);
    return;
  }
  new (lua_newuserdata(L, sizeof(Callable))) Callable{&type, std::move(body)};
  static const char key = 0;
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, &key) == LUA_TNIL) {
    lua_pop(L, 1);
    lua_newtable(L);
    lua_pushcfunction(L, &dropCallable);
    lua_setfield(L, -2, "__gc");
    lua_pushvalue(L, -1);
    lua_rawsetp(L, LUA_REGISTRYINDEX, &key);
  }
  lua_setmetatable(L, -2);
  lua_pushcclosure(L, &callCallable, 1);
}

// Reading

template <class Number>
void readNumber(lua_State* L, int index, Number* to) {
  if (lua_type(L, index) == LUA_TNUMBER) {
    *to = static_cast<Number>(lua_tonumber(L, index));
  } else if (!lua_isnil(L, index)) {
    mismatch(L, index, "a number");
  }
}

void readInteger(lua_State* L, int index, const Type& type, void* to) {
  if (lua_isinteger(L, index)) {
    writeInteger(type, lua_tointeger(L, index), to);
  } else if (lua_type(L, index) == LUA_TNUMBER) {
    writeInteger(type, cutToInteger(type, lua_tonumber(L, index)), to);
  } else if (!lua_isnil(L, index)) {
    mismatch(L, index, "a number");
  }
}

// A number as its text; the stack keeps the number.
template <class T>
void readText(lua_State* L, int index, T* to) {
  int type = lua_type(L, index);
  if (type == LUA_TNIL) return;
  if (type != LUA_TSTRING && type != LUA_TNUMBER) mismatch(L, index, "a string");
  lua_pushvalue(L, index);
  size_t length = 0;
  const char* text = lua_tolstring(L, -1, &length);
  to->assign(text, text + length);
  lua_pop(L, 1);
}

// Answers whether the table has any of them.
bool readFields(lua_State* L, int index, const std::vector<Field>& fields, void* to) {
  bool hasAny = false;
  Deeper deeper(L);
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Names);
  int names = lua_gettop(L);
  for (const Field& field : fields) {
    if (field.readOnly || field.fixed || field.type->kind == Kind::Unknown) continue;
    pushName(L, names, field.nameId);
    if (lua_gettable(L, index) != LUA_TNIL) {
      hasAny = true;
      try {
        read(L, names + 1, *field.type, field.in(to));
      } catch (const WrongKind& failure) {
        throw WrongKind(std::string("field '") + field.name + "': " + failure.what());
      }
    }
    lua_settop(L, names);
  }
  lua_pop(L, 1);
  return hasAny;
}

// {480, 0, 480} does for a place, as the fields stand in that order.
void readInOrder(lua_State* L, int index, const std::vector<Field>& fields, void* to) {
  lua_Integer place = 0;
  for (const Field& field : fields) {
    if (field.readOnly || field.fixed) continue;
    lua_geti(L, index, ++place);
    read(L, lua_gettop(L), *field.type, field.in(to));
    lua_pop(L, 1);
  }
}

void readRecord(lua_State* L, int index, const Type& type, void* to) {
  needTable(L, index, "a table");
  const std::vector<Field>& fields = quickFieldsOf(type);
  if (readFields(L, index, fields, to) || !lua_istable(L, index) || lua_rawlen(L, index) == 0)
    return;
  if (!type.cls->details->operators) {
    throw WrongKind("a list where the fields of a " + type.name() + " were expected");
  }
  readInOrder(L, index, fields, to);
}

void readList(lua_State* L, int index, const Type& type, void* to) {
  needTable(L, index, "a list");
  Deeper deeper(L);
  auto count = static_cast<size_t>(lengthAt(L, index));
  auto* element = static_cast<char*>(type.with<ListOperations>().write(to, count));
  int top = lua_gettop(L);
  for (size_t i = 1; i <= count; ++i, element += type.element->size) {
    lua_geti(L, index, static_cast<lua_Integer>(i));
    read(L, top + 1, *type.element, element);
    lua_settop(L, top);
  }
}

void readBools(lua_State* L, int index, std::vector<bool>& to) {
  needTable(L, index, "a list");
  to.assign(static_cast<size_t>(lengthAt(L, index)), false);
  for (size_t i = 0; i < to.size(); ++i) {
    lua_geti(L, index, static_cast<lua_Integer>(i + 1));
    to[i] = lua_toboolean(L, -1);
    lua_pop(L, 1);
  }
}

// Integers first, then other numbers, then texts, so that runs repeat.
void sortKeys(lua_State* L, int keys, lua_Integer count) {
  struct Key {
    int rank;
    lua_Integer integer;
    lua_Number number;
    std::string_view text;
    lua_Integer at;
  };
  std::vector<Key> sorted;
  for (lua_Integer i = 1; i <= count; ++i) {
    lua_rawgeti(L, keys, i);
    Key key{3, 0, 0, {}, i};
    if (lua_isinteger(L, -1)) {
      key.rank = 0;
      key.integer = lua_tointeger(L, -1);
    } else if (lua_type(L, -1) == LUA_TNUMBER) {
      key.rank = 1;
      key.number = lua_tonumber(L, -1);
    } else if (lua_type(L, -1) == LUA_TSTRING) {
      key.rank = 2;
      size_t length = 0;
      const char* text = lua_tolstring(L, -1, &length);
      key.text = {text, length};  // the table keeps it
    }
    sorted.push_back(key);
    lua_pop(L, 1);
  }
  std::stable_sort(sorted.begin(), sorted.end(), [](const Key& a, const Key& b) {
    return std::tie(a.rank, a.integer, a.number, a.text) <
           std::tie(b.rank, b.integer, b.number, b.text);
  });
  lua_createtable(L, static_cast<int>(count), 0);
  lua_Integer i = 0;
  for (const Key& key : sorted) {
    lua_rawgeti(L, keys, key.at);
    lua_rawseti(L, -2, ++i);
  }
  lua_replace(L, keys);
}

void readMap(lua_State* L, int index, const Type& type, void* to) {
  if (!lua_istable(L, index)) mismatch(L, index, "a table");
  Deeper deeper(L);
  auto& operations = type.with<MapOperations>();
  operations.clear(to);
  lua_newtable(L);
  int keys = lua_gettop(L);
  lua_Integer count = 0;
  for (lua_pushnil(L); lua_next(L, index) != 0;) {
    lua_pop(L, 1);
    lua_pushvalue(L, -1);
    lua_rawseti(L, keys, ++count);
  }
  sortKeys(L, keys, count);
  struct Fill {
    lua_State* L;
    const Type& type;
    int at;
  } fill{L, type, keys + 1};
  for (lua_Integer i = 1; i <= count; ++i) {
    lua_rawgeti(L, keys, i);
    lua_pushvalue(L, -1);
    lua_rawget(L, index);
    operations.add(to, &fill, [](void* context, void* key, void* value) {
      auto& [L, type, at] = *static_cast<Fill*>(context);
      read(L, at, *type.key, key);
      read(L, at + 1, *type.element, value);
    });
    lua_settop(L, keys);
  }
  lua_settop(L, keys - 1);
}

void readArgs(lua_State* L, int index, client::Args& to) {
  needTable(L, index, "a list");
  client::Args args(static_cast<size_t>(lengthAt(L, index)));
  lua_Integer i = 0;
  for (ClientValue& value : args) {
    lua_geti(L, index, ++i);
    value = readValue(L, lua_gettop(L));
    lua_pop(L, 1);
  }
  to = std::move(args);
}

// Whether a table can become the object. Nobody would keep one that is only watched.
bool isFromTable(const Type& type) {
  Class& cls = *type.cls;
  if (type.kind != Kind::Object || !cls.details || !cls.details->create) return false;
  for (const Base& base : cls.details->bases) {
    if (base.cls == &classOf<LiveSequence> || base.cls == &classOf<LiveTable>) return true;
  }
  return detailsOf(cls).fromTable;
}

void readObject(lua_State* L, int index, const Type& type, void* to) {
  auto write = type.with<ReferenceOperations>().write;
  if (lua_istable(L, index) && isFromTable(type)) {
    engine::Ref<engine::Object> made = type.cls->details->create();
    if (!fillLive(L, index, *made)) readFields(L, index, detailsOf(*type.cls).fields, &*made);
    write(to, castObject(*made, *type.cls, *type.cls), made.object());
    return;
  }
  Box* box = boxAt(L, index);
  if (!box) mismatch(L, index, ("a " + type.cls->name()).c_str());
  engine::Object* object = box->object.object();
  void* target = object ? castObject(*object, *box->cls, *type.cls) : nullptr;
  if (object && !target) mismatch(L, index, ("a " + type.cls->name()).c_str());
  write(to, target, object);
}

void readCallback(lua_State* L, int index, const Type& type, void* to) {
  if (!lua_isfunction(L, index)) mismatch(L, index, "a function");
  auto& operations = type.with<CallbackOperations>();
  if (lua_tocfunction(L, index) == &callCallable) {  // one of ours comes back
    lua_getupvalue(L, index, 1);
    const Callable callable = *static_cast<Callable*>(lua_touserdata(L, -1));
    lua_pop(L, 1);
    if (callable.type == &type) return operations.set(to, callable.body);
  }
  lua_pushvalue(L, index);
  operations.setFunction(to, Machine::of(L).keep(L));
}

// A function of the rules runs as a coroutine of theirs, and yields what it waits for: one of
// TaskManager's waits, another task, something that can be asked whether it IsDone, or nothing for the next frame.
constexpr const char* stepsOfFunction = R"(
  local run, awaited = coroutine.create(...), nil
  local function IsPending(what)
    local canTell, isDone = pcall(function()
      local answer = what.IsDone   -- a method of some, a property of others
      if answer == nil and what.Running ~= nil then return not what.Running end   -- a task
      if type(answer) ~= "boolean" then answer = answer(what) end
      return answer
    end)
    return canTell and not isDone, canTell
  end
  return function()
    if awaited and IsPending(awaited) then return true end
    awaited = nil
    local fine, wait = coroutine.resume(run)
    if fine and coroutine.status(run) == "dead" then return false end
    if fine and type(wait) == "userdata" and select(2, IsPending(wait)) then
      awaited = wait
      return true
    end
    if fine and wait and type(wait) ~= "table" then
      fine, wait = false, "a task can't wait for " .. tostring(wait)
    end
    if not fine then return false, nil, debug.traceback(run, tostring(wait)) end
    return true, wait
  end)";

using Step = engine::Callback<std::tuple<bool, engine::Wait, std::string>()>;

engine::Routine runSteps(Step step) {
  while (true) {
    auto [goesOn, wait, failure] = step();
    if (!failure.empty()) throw LuaError(failure, "");
    if (!goesOn) co_return;
    co_await wait;
    while (Machine::tasksRest) co_await engine::nextFrame();
  }
}

// A routine in the hands of the rules, who can only hand it on.
struct HeldRoutine : engine::Object {
  explicit HeldRoutine(engine::Routine routine) : routine(std::move(routine)) {}
  engine::Routine routine;
};

void pushRoutine(lua_State* L, const engine::Routine& routine) {
  pushObject(L, routine ? engine::New<HeldRoutine>(routine).get() : nullptr);
}

void readRoutine(lua_State* L, int index, engine::Routine& to) {
  Box* box = boxAt(L, index);
  if (auto* held = box ? dynamic_cast<HeldRoutine*>(box->object.object()) : nullptr) {
    to = held->routine;
    return;
  }
  if (!lua_isfunction(L, index)) mismatch(L, index, "a function");
  luaL_loadstring(L, stepsOfFunction);
  lua_pushvalue(L, index);
  lua_call(L, 1, 1);
  Step step;
  read(L, lua_gettop(L), typeOf<Step>, &step);
  lua_pop(L, 1);
  to = runSteps(step);
}

Handle keepAt(lua_State* L, int index) {
  lua_pushvalue(L, index);
  return Machine::of(L).keep(L);
}

void makeNeutral(const Type& type, void* to) {
  switch (type.kind) {
    case Kind::Text: static_cast<std::string*>(to)->clear(); return;
    case Kind::Bytes: static_cast<engine::Bytes*>(to)->clear(); return;
    case Kind::Bools: static_cast<std::vector<bool>*>(to)->clear(); return;
    case Kind::Object:
    case Kind::Watched: type.with<ReferenceOperations>().write(to, nullptr, nullptr); return;
    case Kind::Callback: type.with<CallbackOperations>().set(to, nullptr); return;
    case Kind::Table: *static_cast<LuaTable*>(to) = LuaTable(); return;
    case Kind::Class: *static_cast<ClassRef*>(to) = ClassRef(); return;
    case Kind::Value: *static_cast<ClientValue*>(to) = ClientValue(); return;
    case Kind::Args:
    case Kind::Rest: *static_cast<client::Args*>(to) = client::Args(); return;
    default:
      if (type.plain) std::memset(to, 0, type.size);
  }
}

}  // namespace

lua_Integer lengthAt(lua_State* L, int index) {
  lua_getfield(L, index, "n");
  lua_Integer length = lua_isinteger(L, -1) ? lua_tointeger(L, -1) : luaL_len(L, index);
  lua_pop(L, 1);
  if (length > longestList) throw WrongKind("a list of " + std::to_string(length) + " elements");
  return std::max<lua_Integer>(length, 0);
}

void push(lua_State* L, const Type& type, const void* value) {
  switch (type.kind) {
    case Kind::Bool: lua_pushboolean(L, *static_cast<const bool*>(value)); return;
    case Kind::Integer:
    case Kind::Enum: lua_pushinteger(L, readInteger(type, value)); return;
    case Kind::Float: lua_pushnumber(L, *static_cast<const float*>(value)); return;
    case Kind::Double: lua_pushnumber(L, *static_cast<const double*>(value)); return;
    case Kind::Text: {
      auto& text = *static_cast<const std::string*>(value);
      lua_pushlstring(L, text.data(), text.size());
      return;
    }
    case Kind::Literal: lua_pushstring(L, *static_cast<const char* const*>(value)); return;
    case Kind::Bytes: {
      auto& bytes = *static_cast<const engine::Bytes*>(value);
      lua_pushlstring(L, reinterpret_cast<const char*>(bytes.data()), bytes.size());
      return;
    }
    case Kind::Record: return pushRecord(L, type, value);
    case Kind::Object:
    case Kind::Watched: return pushObject(L, type.with<ReferenceOperations>().read(value).get());
    case Kind::List: return pushList(L, type, value);
    case Kind::Bools: return pushBools(L, *static_cast<const std::vector<bool>*>(value));
    case Kind::Map: return pushMap(L, type, value);
    case Kind::Optional: {
      const void* held = type.with<OptionalOperations>().read(value);
      if (held) return push(L, *type.element, held);
      lua_pushnil(L);
      return;
    }
    case Kind::Callback: return pushCallback(L, type, value);
    case Kind::Routine: return pushRoutine(L, *static_cast<const engine::Routine*>(value));
    case Kind::Table: return pushHandle(L, static_cast<const LuaTable*>(value)->Handle());
    case Kind::Class: {
      Class* cls = static_cast<const ClassRef*>(value)->Class();
      if (cls) return pushClass(L, *cls);
      lua_pushnil(L);
      return;
    }
    case Kind::Value: return pushValue(L, *static_cast<const ClientValue*>(value));
    case Kind::Args:
    case Kind::Rest: return pushArgsTable(L, *static_cast<const client::Args*>(value));
    case Kind::Function: return pushHandle(L, *static_cast<const Handle*>(value));
    default: throw WrongKind("A " + type.name() + " has no form in Lua");
  }
}

void pushValue(lua_State* L, const ClientValue& value) {
  if (value.IsNone()) {
    lua_pushnil(L);
  } else {
    push(L, *value.type(), value.data());
  }
}

void read(lua_State* L, int index, const Type& type, void* to) {
  switch (type.kind) {
    case Kind::Bool: *static_cast<bool*>(to) = lua_toboolean(L, index); return;
    case Kind::Integer:
    case Kind::Enum: return readInteger(L, index, type, to);
    case Kind::Float: return readNumber(L, index, static_cast<float*>(to));
    case Kind::Double: return readNumber(L, index, static_cast<double*>(to));
    case Kind::Text: return readText(L, index, static_cast<std::string*>(to));
    case Kind::Bytes: return readText(L, index, static_cast<engine::Bytes*>(to));
    case Kind::Value: *static_cast<ClientValue*>(to) = readValue(L, index); return;
    default: break;
  }
  if (lua_isnoneornil(L, index)) return;
  switch (type.kind) {
    case Kind::Record: return readRecord(L, index, type, to);
    case Kind::Object:
    case Kind::Watched: return readObject(L, index, type, to);
    case Kind::List: return readList(L, index, type, to);
    case Kind::Bools: return readBools(L, index, *static_cast<std::vector<bool>*>(to));
    case Kind::Map: return readMap(L, index, type, to);
    case Kind::Optional:
      return read(L, index, *type.element, type.with<OptionalOperations>().write(to, true));
    case Kind::Callback: return readCallback(L, index, type, to);
    case Kind::Routine: return readRoutine(L, index, *static_cast<engine::Routine*>(to));
    case Kind::Table:
      if (!lua_istable(L, index)) mismatch(L, index, "a table");
      *static_cast<LuaTable*>(to) = LuaTable(keepAt(L, index));
      return;
    case Kind::Class: {
      Class* cls = classAt(L, index);
      if (!cls) mismatch(L, index, "a class");
      *static_cast<ClassRef*>(to) = ClassRef(cls);
      return;
    }
    case Kind::Args:
    case Kind::Rest: return readArgs(L, index, *static_cast<client::Args*>(to));
    default: throw WrongKind("A " + type.name() + " has no form in Lua");
  }
}

void assign(lua_State* L, int index, const Type& type, void* to) {
  if (type.withFresh) {
    struct Source {
      lua_State* L;
      int index;
      const Type& type;
    } source{L, index, type};
    type.withFresh(to, &source, [](void* context, void* fresh) {
      auto& [L, index, type] = *static_cast<Source*>(context);
      read(L, index, type, fresh);
    });
  } else {
    if (lua_isnoneornil(L, index)) makeNeutral(type, to);
    read(L, index, type, to);
  }
}

ClientValue readValue(lua_State* L, int index) {
  switch (lua_type(L, index)) {
    case LUA_TNONE:
    case LUA_TNIL: return {};
    case LUA_TBOOLEAN: return static_cast<bool>(lua_toboolean(L, index));
    case LUA_TNUMBER:
      if (lua_isinteger(L, index)) return static_cast<int64_t>(lua_tointeger(L, index));
      return lua_tonumber(L, index);
    case LUA_TSTRING: {
      size_t length = 0;
      const char* text = lua_tolstring(L, index, &length);
      return std::string(text, length);
    }
    case LUA_TTABLE: {
      if (const Type* type = valueTypeAt(L, index); type && type->plain) {
        alignas(8) std::byte room[32] = {};
        read(L, index, *type, room);
        return ClientValue::OfPlain(*type, room);
      }
      if (Class* cls = classAt(L, index)) return ClassRef(cls);
      return LuaTable(keepAt(L, index));
    }
    default:
      if (Box* box = boxAt(L, index)) return box->object;
      Handle handle = keepAt(L, index);
      return handle ? ClientValue::OfLua(std::move(handle)) : ClientValue();
  }
}

std::string kindAt(lua_State* L, int index) {
  if (Box* box = boxAt(L, index)) return "a " + box->cls->name();
  if (lua_isinteger(L, index)) return "an integer";
  if (lua_isnoneornil(L, index)) return "nil";
  return std::string("a ") + luaL_typename(L, index);
}

// How well a plain table does for a record: best when it has the same fields.
static Fit fitFields(lua_State* L, int index, const Type& record) {
  const std::vector<Field>& fields = fieldsOf(record);
  auto isOfEach = [](const Field& field) { return !field.fixed; };
  long found = 0;
  for (lua_pushnil(L); lua_next(L, index); ++found) {
    lua_pop(L, 1);
    std::string_view key = lua_type(L, -1) == LUA_TSTRING ? lua_tostring(L, -1) : "";
    if (!std::ranges::any_of(
            fields, [&](const Field& field) { return isOfEach(field) && field.name == key; })) {
      lua_pop(L, 1);
      return Fit::Convertible;
    }
  }
  return found == std::ranges::count_if(fields, isOfEach) ? Fit::Exact : Fit::PartOfFields;
}

Fit fit(lua_State* L, int index, const Type& type) {
  auto exactIf = [](bool exact, bool convertible) {
    return exact ? Fit::Exact : convertible ? Fit::Convertible : Fit::No;
  };
  const int kind = lua_type(L, index);
  const bool isNil = kind == LUA_TNIL || kind == LUA_TNONE;
  const bool isTable = kind == LUA_TTABLE;
  switch (type.kind) {
    case Kind::Bool: return exactIf(kind == LUA_TBOOLEAN, true);
    case Kind::Integer:
    case Kind::Enum: return exactIf(lua_isinteger(L, index), kind == LUA_TNUMBER || isNil);
    case Kind::Float:
    case Kind::Double:
      if (lua_isinteger(L, index)) return Fit::Whole;
      return exactIf(kind == LUA_TNUMBER, isNil);
    case Kind::Text: return exactIf(kind == LUA_TSTRING, kind == LUA_TNUMBER || isNil);
    case Kind::Bytes: return exactIf(false, kind == LUA_TSTRING || kind == LUA_TNUMBER || isNil);
    case Kind::Value: return Fit::Exact;
    case Kind::Callback:
    case Kind::Routine: return exactIf(isNil || kind == LUA_TFUNCTION, false);
    case Kind::Class: return exactIf(isNil || classAt(L, index), false);
    case Kind::Optional: return isNil ? Fit::Exact : fit(L, index, *type.element);
    case Kind::Object:
    case Kind::Watched: {
      Box* box = boxAt(L, index);
      engine::Object* object = box ? box->object.object() : nullptr;
      if (isNil || (box && !object)) return Fit::Exact;
      if (object) return exactIf(castObject(*object, *box->cls, *type.cls), false);
      return exactIf(false, isTable && isFromTable(type));
    }
    case Kind::Table: return exactIf(isNil || (isTable && !valueTypeAt(L, index)), isTable);
    case Kind::Record: {
      const Type* valueType = isTable ? valueTypeAt(L, index) : nullptr;
      if (isTable && !valueType) return fitFields(L, index, type);
      return exactIf(valueType == &type, isTable || isNil);
    }
    default: return exactIf(isTable && !valueTypeAt(L, index), isTable || isNil);
  }
}

int pushArguments(lua_State* L, const Signature& signature, Words arguments) {
  if (signature.count > 12) luaL_checkstack(L, static_cast<int>(signature.count) + 8, "arguments");
  int count = 0;
  const Word* word = arguments.begin();
  for (size_t i = 0; i < signature.count; ++i, ++word) {
    const Parameter& parameter = signature.parameters[i];
    if (parameter.way == Parameter::Out) continue;
    if (parameter.type->kind == Kind::Rest) {
      auto& rest = *static_cast<const client::Args*>(word->bits);
      luaL_checkstack(L, static_cast<int>(rest.size()) + 8, "arguments");
      for (const ClientValue& value : rest) pushValue(L, value);
      count += static_cast<int>(rest.size());
      continue;
    }
    push(L, *parameter.type, parameter.inWord ? &word->bits : word->bits);
    ++count;
  }
  return count;
}

void takeResults(lua_State* L, int base, const Signature& signature, Words arguments,
                 void* result) {
  const int top = lua_gettop(L);
  int next = base;
  auto take = [&](const Type& type, void* to) {
    if (next <= top) read(L, next, type, to);
    ++next;
  };
  if (signature.result->kind == Kind::Tuple) {
    auto& parts = signature.result->with<TupleOperations>();
    for (size_t i = 0; i < parts.count; ++i) take(*parts.types[i], parts.at(result, i));
  } else if (signature.result->kind != Kind::Nothing) {
    take(*signature.result, result);
  }
  if (signature.onlyIn) return;
  const Word* word = arguments.begin();
  for (size_t i = 0; i < signature.count; ++i, ++word) {
    const Parameter& parameter = signature.parameters[i];
    if (parameter.way == Parameter::In) continue;
    // An Out holds nothing but the address of its variable.
    void* target = parameter.way == Parameter::Out ? *static_cast<void* const*>(word->bits)
                                                   : const_cast<void*>(word->bits);
    take(*parameter.type, target);
  }
}

static void startOn(engine::Object* self, const engine::Routine& routine) {
  auto* host = dynamic_cast<engine::Entity*>(self);
  if (!host) throw engine::Error("only scene objects and components run routines");
  engine::start(*host, routine);
}

// The rules may also give all further arguments as one list.
static bool isListAt(lua_State* L, int index) {
  return lua_istable(L, index) && !valueTypeAt(L, index) && lengthAt(L, index) > 0;
}

void Call::refuse() { throw WrongKind("only the client can call this"); }

void Call::read(void* const* places) {
  const int top = lua_gettop(lua);
  int index = first;
  try {
    for (size_t i = 0; i < signature.count; ++i) {
      const Parameter& parameter = signature.parameters[i];
      if (parameter.way == Parameter::Out) continue;
      if (parameter.type->kind == Kind::Rest) {
        auto& rest = *static_cast<client::Args*>(places[i]);
        if (index == top && isListAt(lua, index)) lua::readArgs(lua, index++, rest);
        for (; index <= top; ++index) rest.push_back(readValue(lua, index));
      } else if (index <= top) {
        lua::read(lua, index, *parameter.type, places[i]);
      }
      ++index;
    }
  } catch (const WrongKind& failure) {
    throw WrongKind("argument " + std::to_string(index - first + 1) + ": " + failure.what());
  }
}

int Call::finish(const void* result, void* const* places) {
  if (signature.onlyIn) {
    switch (signature.result->kind) {
      case Kind::Nothing: return 0;
      case Kind::Tuple:
      case Kind::Routine: break;
      default: push(lua, *signature.result, result); return 1;
    }
  }
  const int top = lua_gettop(lua);
  luaL_checkstack(lua, 24, "results");
  if (signature.result->kind == Kind::Tuple) {
    auto& parts = signature.result->with<TupleOperations>();
    for (size_t i = 0; i < parts.count; ++i) {
      push(lua, *parts.types[i], parts.at(const_cast<void*>(result), i));
    }
  } else if (signature.result->kind == Kind::Routine) {
    if (startsRoutine) startOn(self, *static_cast<const engine::Routine*>(result));
  } else if (signature.result->kind != Kind::Nothing) {
    push(lua, *signature.result, result);
  }
  for (size_t i = 0; i < signature.count; ++i) {
    const Parameter& parameter = signature.parameters[i];
    if (parameter.way != Parameter::In) push(lua, *parameter.type, places[i]);
  }
  return lua_gettop(lua) - top;
}

}  // namespace client::lua
