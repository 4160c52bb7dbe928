/*
 * Converts values between C++ and Lua's stack, steered at run time by Type descriptions. Control
 * enters through push or read, which choose a helper by the type's kind; the helpers for records,
 * lists and maps call push or read again for their parts, so nested data is handled by recursion.
 * A Lua value that does not fit ends in a thrown WrongKind, to which readFields adds the field's
 * name as it passes. Both directions share a registry table of field names, and the nested readers
 * share a depth counter in the Machine. For variables already in use, assign wraps read, while
 * readValue picks the C++ type from the Lua value itself.
 */
#include "client/core/lua/stack.h"

#include <algorithm>

#include "client/core/lua/classes.h"
#include "client/core/lua/convert.h"
#include "client/core/lua/directory.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/functions.h"
#include "client/core/lua/live.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/table_keys.h"
#include "engine/frame/routine.h"

namespace client::lua {
namespace {

using ClientValue = client::Value;

// The longest list that is read from a table. A longer one can only be a mistake.
constexpr lua_Integer longestList = 1 << 26;
constexpr int deepestTable = 100;

// Counts how deep nested tables are read, so that tables which contain themselves end with an
// error.
struct Deeper {
  // Checks the limit and reserves stack before it counts, because the destructor does not run for
  // a constructor that fails; the depth thus stays balanced. With 100 levels open, the next one is
  // refused.
  explicit Deeper(lua_State* L) : machine(Machine::of(L)) {
    if (machine.depth >= deepestTable) throw WrongKind("a table nested too deeply");
    luaL_checkstack(L, 16, "nested tables");
    ++machine.depth;
  }
  ~Deeper() { --machine.depth; }
  Machine& machine;
};

// Lets boxed objects pass as well as tables, since the callers index with functions that honour
// metatables.
void needTable(lua_State* L, int index, const char* wanted) {
  if (!lua_istable(L, index) && !boxAt(L, index)) mismatch(L, index, wanted);
}

// Pushing of C++ values to Lua's stack

void pushName(lua_State* L, int names, int nameId) {
  // The table at `names` caches the Lua string of a field under its id. On a miss the string is
  // pushed twice, as lua_rawseti takes one copy and the caller needs the other.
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
  // An absolute index, because the pushes below would shift a relative one.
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
  // Takes out the names table from beneath the record, so that one new value is left on the stack.
  lua_remove(L, names);
}

void pushList(lua_State* L, const Type& type, const void* list) {
  luaL_checkstack(L, 8, "nested lists");
  size_t count = 0;
  // The elements must lie side by side in memory: the loop steps from one to the next by the
  // element type's size.
  auto* element = static_cast<const char*>(type.with<ListOperations>().read(list, count));
  lua_createtable(L, static_cast<int>(count), 0);
  bool hasNone = false;
  for (size_t i = 1; i <= count; ++i, element += type.element->size) {
    push(L, *type.element, element);
    hasNone |= lua_isnil(L, -1);
    lua_rawseti(L, -2, static_cast<lua_Integer>(i));
  }
  // Lua's own length is unreliable in a table with holes, so a list with a nil states its length
  // in `n`, which lengthAt looks at first. Three elements with an empty second one become {a, nil,
  // c, n = 3}.
  if (!hasNone) return;
  lua_pushinteger(L, static_cast<lua_Integer>(count));
  lua_setfield(L, -2, "n");
}

// A std::vector<bool> packs its values as bits, so there is no pointer to an element that push
// could take.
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
  // Carries the state through the context pointer, since a lambda that serves as a plain function
  // pointer cannot capture.
  struct Walk {
    lua_State* L;
    const Type& type;
  } walk{L, type};
  type.with<MapOperations>().walk(map, &walk,
                                  [](void* context, const void* key, const void* value) {
                                    auto& [L, type] = *static_cast<Walk*>(context);
                                    push(L, *type.key, key);
                                    // Lua raises an error when nil is used as a key in a table, so
                                    // such an entry is left out.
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
  // After the loop `i` is the number of arguments. It is stored even without holes, so that
  // trailing nils still count.
  lua_pushinteger(L, i);
  lua_setfield(L, -2, "n");
}

// Reading of C++ values from Lua's stack

template <class Number>
void readNumber(lua_State* L, int index, Number* to) {
  // Tests the type itself, because lua_isnumber would also accept a text such as "10". Nil leaves
  // the variable as it is.
  if (lua_type(L, index) == LUA_TNUMBER) {
    *to = static_cast<Number>(lua_tonumber(L, index));
  } else if (!lua_isnil(L, index)) {
    mismatch(L, index, "a number");
  }
}

void readInteger(lua_State* L, int index, const Type& type, void* to) {
  if (lua_isinteger(L, index)) {
    const lua_Integer number = lua_tointeger(L, index);
    // A type as wide as lua_Integer can hold the number's bits, so just the narrower ones need the
    // check.
    if (type.size < sizeof number) doubtInteger(L, number, type);
    writeInteger(type, number, to);
  } else if (lua_type(L, index) == LUA_TNUMBER) {
    // Whole numbers of Lua's float subtype come here too: 2.0 is no integer to lua_isinteger.
    doubtFraction(L, lua_tonumber(L, index));
    writeInteger(type, cutToInteger(type, lua_tonumber(L, index)), to);
  } else if (!lua_isnil(L, index)) {
    mismatch(L, index, "a number");
  }
}

// Reads a text. A number reads as its text, but stays a number on the stack.
template <class T>
void readText(lua_State* L, int index, T* to) {
  int type = lua_type(L, index);
  if (type == LUA_TNIL) return;
  const bool isNumber = type == LUA_TNUMBER;
  if (type != LUA_TSTRING && !isNumber) mismatch(L, index, "a string");
  // lua_tolstring turns a number into a string in its own stack slot, so it is given a copy.
  if (isNumber) lua_pushvalue(L, index);
  size_t length = 0;
  const char* text = lua_tolstring(L, isNumber ? -1 : index, &length);
  // Copies by length, which keeps zero bytes inside the text, and does so before the pop, after
  // which Lua may free a converted string.
  to->assign(text, text + length);
  if (isNumber) lua_pop(L, 1);
}

int countEntries(lua_State* L, int table) {
  int count = 0;
  // Pops the value but leaves the key, from which lua_next goes on. The last call removes the key,
  // so the stack ends as it began. `table` must be absolute.
  for (lua_pushnil(L); lua_next(L, table) != 0; ++count) lua_pop(L, 1);
  return count;
}

// Reads the fields of a record from a table by their names. Answers whether the table has any of
// them.
bool readFields(lua_State* L, int index, const Class& cls, const std::vector<Field>& fields,
                void* to) {
  int found = 0;
  bool isWhole = true;  // no field is left out, so none is misspelled
  Deeper deeper(L);
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Names);
  int names = lua_gettop(L);
  for (const Field& field : fields) {
    if (field.readOnly || field.fixed || field.type->kind == Kind::Unknown) continue;
    pushName(L, names, field.nameId);
    // Replaces the name on the stack by the field's value, which then stands at names + 1. The
    // lookup honours metatables, so a boxed object can supply the fields as well.
    if (lua_gettable(L, index) != LUA_TNIL) {
      ++found;
      const bool canBeWrong = field.limit || field.type->kind == Kind::Enum;
      if (canBeWrong) doubtField(L, names + 1, &cls, field);
      try {
        read(L, names + 1, *field.type, field.in(to));
      } catch (const WrongKind& failure) {
        // Nested records add their names from the inside out, which gives a path: "field 'a':
        // field 'b': a string where a number was expected".
        throw WrongKind(std::string("field '") + field.name + "': " + failure.what());
      }
    } else {
      isWhole = false;
    }
    // Drops the value and whatever the calls above left over it, so that the next value stands at
    // names + 1 again.
    lua_settop(L, names);
  }
  lua_pop(L, 1);
  // A plain table, and no value such as a place or colour.
  const bool isPlain = lua_istable(L, index) && !cls.details->operators;
  // Walks the table just when a field was absent. With the fields x and y, {x = 1, z = 2} has one
  // field found but two entries, so z is reported; {x = 1} has one of both and passes.
  if (isPlain && !isWhole && countEntries(L, index) > found) tellMisspelled(L, index, cls, fields);
  return found > 0;
}

// Reads a record's fields from a list, in their order: {480, 0, 480} does for a place.
void readInOrder(lua_State* L, int index, const std::vector<Field>& fields, void* to) {
  // Counts just the fields that take part, so a skipped field uses up no place in the list.
  lua_Integer place = 0;
  for (const Field& field : fields) {
    if (field.readOnly || field.fixed) continue;
    lua_geti(L, index, ++place);
    read(L, lua_gettop(L), *field.type, field.in(to));
    lua_pop(L, 1);
  }
}

// Compares addresses, which works because typeOf is one object per C++ type.
bool isColor(const Type& type) {
  return &type == &typeOf<engine::Color> || &type == &typeOf<engine::Color32>;
}
// Whether a table has red, green or blue, but no alpha.
bool lacksAlpha(lua_State* L, int index) {
  auto has = [&](const char* name) {
    bool isThere = lua_getfield(L, index, name) != LUA_TNIL;
    lua_pop(L, 1);
    return isThere;
  };
  return !has("a") && (has("r") || has("g") || has("b"));
}

// Tries the fields by name first and takes the table as a list when none is found. A boxed object
// without matching fields leaves the record unchanged.
void readRecord(lua_State* L, int index, const Type& type, void* to) {
  needTable(L, index, "a table");
  const std::vector<Field>& fields = quickFieldsOf(type);
  if (readFields(L, index, *type.cls, fields, to)) {
    if (isColor(type) && lacksAlpha(L, index)) makeOpaque(type, to);
    if (&type == &typeOf<engine::Color>) doubtColor(*static_cast<const engine::Color*>(to));
    return;
  }
  if (!lua_istable(L, index)) return;
  if (lua_rawlen(L, index) == 0) return tellMisspelled(L, index, *type.cls, fields);
  // The list form is reserved for classes with operators; for others the order of fields would be
  // a silent assumption.
  if (!type.cls->details->operators) {
    throw WrongKind("a list where the fields of a " + type.name() + " were expected");
  }
  readInOrder(L, index, fields, to);
  // {1, 0, 0} gives a colour no fourth number, so its alpha is completed here. Places also have
  // fewer than four numbers, but makeOpaque passes over records that are not colours.
  if (lua_rawlen(L, index) < 4) makeOpaque(type, to);
}

void readList(lua_State* L, int index, const Type& type, void* to) {
  needTable(L, index, "a list");
  Deeper deeper(L);
  // Comes before the storage is made, so that an absurd `n` ends in an error and not in a huge
  // allocation.
  auto count = static_cast<size_t>(lengthAt(L, index));
  if (lua_istable(L, index)) doubtList(L, index, count);
  auto* element = static_cast<char*>(type.with<ListOperations>().write(to, count));
  int top = lua_gettop(L);
  for (size_t i = 1; i <= count; ++i, element += type.element->size) {
    // A nil item is still passed to read below, after doubtItem has been told of it.
    if (lua_geti(L, index, static_cast<lua_Integer>(i)) == LUA_TNIL) doubtItem(L, i, *type.element);
    if (i == 1 && type.element->kind == Kind::Record) {  // the others are like it
      const std::string fault = faultOfRecord(L, top + 1, *type.element);
      if (!fault.empty()) tellFault(L, "Item 1 of a list " + fault);
    }
    read(L, top + 1, *type.element, element);
    lua_settop(L, top);
  }
}

void readBools(lua_State* L, int index, std::vector<bool>& to) {
  needTable(L, index, "a list");
  to.assign(static_cast<size_t>(lengthAt(L, index)), false);
  for (size_t i = 0; i < to.size(); ++i) {
    lua_geti(L, index, static_cast<lua_Integer>(i + 1));
    // Follows Lua's idea of truth: nil and false give false, and everything else gives true, even
    // 0 and the empty string.
    to[i] = lua_toboolean(L, -1);
    lua_pop(L, 1);
  }
}

void readMap(lua_State* L, int index, const Type& type, void* to) {
  // Boxed objects are refused here, because lua_next walks real tables alone.
  if (!lua_istable(L, index)) mismatch(L, index, "a table");
  Deeper deeper(L);
  auto& operations = type.with<MapOperations>();
  // The table replaces the old entries, so even an empty one leaves the map empty.
  operations.clear(to);
  lua_newtable(L);
  int keys = lua_gettop(L);
  // The keys in a fixed order, each with its place, so that runs repeat.
  std::vector<std::pair<TableKey, lua_Integer>> order;
  for (lua_pushnil(L); lua_next(L, index) != 0;) {
    lua_pop(L, 1);
    auto place = static_cast<lua_Integer>(order.size() + 1);
    // The value is popped already, so the key is on top. It is copied for `keys`, while the
    // original stays for the next lua_next.
    order.emplace_back(readKey(L, -1), place);
    lua_pushvalue(L, -1);
    lua_rawseti(L, keys, place);
  }
  // Integers come before other numbers, then texts: the keys "b", 2 and "a" are added as 2, "a",
  // "b". Where keys compare equal, as those of no basic type do, the place decides.
  std::sort(order.begin(), order.end());
  struct Fill {
    lua_State* L;
    const Type& type;
    int at;
  } fill{L, type, keys + 1};
  for (const auto& entry : order) {
    lua_rawgeti(L, keys, entry.second);
    // lua_rawget replaces the copy by the value. The key then stands at keys + 1 and the value at
    // keys + 2, where the callback expects them.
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
  // Filled aside and moved at the end, so that `to` keeps its old contents if an item cannot be
  // read. Nil items become empty values and keep their places.
  client::Args args(static_cast<size_t>(lengthAt(L, index)));
  lua_Integer i = 0;
  for (ClientValue& value : args) {
    lua_geti(L, index, ++i);
    value = readValue(L, lua_gettop(L));
    lua_pop(L, 1);
  }
  to = std::move(args);
}

void readObject(lua_State* L, int index, const Type& type, void* to) {
  auto write = type.with<ReferenceOperations>().write;
  if (lua_istable(L, index) && isFromTable(type)) {
    engine::Ref<engine::Object> made = type.cls->details->create();
    // Live containers get the first try at the table; where fillLive declines, the entries are
    // read as fields of the new object.
    if (!fillLive(L, index, *made))
      readFields(L, index, *type.cls, detailsOf(*type.cls).fields, &*made);
    write(to, castObject(*made, *type.cls, *type.cls), made.object());
    return;
  }
  Box* box = boxAt(L, index);
  if (!box) mismatch(L, index, ("a " + type.cls->name()).c_str());
  engine::Object* object = box->object.object();
  void* target = object ? castObject(*object, *box->cls, *type.cls) : nullptr;
  // A box that holds no object passes and writes a null reference. One with an object must cast to
  // the wanted class, else it is a mismatch.
  if (object && !target) mismatch(L, index, ("a " + type.cls->name()).c_str());
  write(to, target, object);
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
      // Zeroing the bytes is sound for plain types alone; in others it would overwrite the members
      // that manage their contents.
      if (type.plain) std::memset(to, 0, type.size);
  }
}

}  // namespace

void makeOpaque(const Type& type, void* record) {
  if (&type == &typeOf<engine::Color>) static_cast<engine::Color*>(record)->makeOpaque();
  if (&type == &typeOf<engine::Color32>) static_cast<engine::Color32*>(record)->makeOpaque();
}

[[noreturn]] void mismatch(lua_State* L, int index, const char* wanted) {
  throw WrongKind(kindAt(L, index) + " where " + wanted + " was expected");
}

bool isFromTable(const Type& type) {
  Class& cls = *type.cls;
  // The checks for null come first, since the lines below use the details and readObject calls
  // `create`.
  if (type.kind != Kind::Object || !cls.details || !cls.details->create) return false;
  for (const Base& base : cls.details->bases) {
    if (base.cls == &classOf<LiveSequence> || base.cls == &classOf<LiveTable>) return true;
  }
  return detailsOf(cls).fromTable;
}

lua_Integer lengthAt(lua_State* L, int index) {
  lua_getfield(L, index, "n");
  // A float such as 3.0 in `n` does not count as a length; Lua's own length is used then.
  lua_Integer length = lua_isinteger(L, -1) ? lua_tointeger(L, -1) : luaL_len(L, index);
  lua_pop(L, 1);
  if (length > longestList) throw WrongKind("a list of " + std::to_string(length) + " elements");
  // A negative length, which `n` or a metamethod may give, counts as an empty list.
  return std::max<lua_Integer>(length, 0);
}

void push(lua_State* L, const Type& type, const void* value) {
  switch (type.kind) {
    case Kind::Bool: lua_pushboolean(L, *static_cast<const bool*>(value)); return;
    case Kind::Integer:
    case Kind::Enum: lua_pushinteger(L, readInteger(type, value)); return;
    // Widening shows the float's rounding in Lua: 0.1f arrives as about 0.10000000149.
    case Kind::Float: lua_pushnumber(L, *static_cast<const float*>(value)); return;
    case Kind::Double: lua_pushnumber(L, *static_cast<const double*>(value)); return;
    case Kind::Text: {
      auto& text = *static_cast<const std::string*>(value);
      lua_pushlstring(L, text.data(), text.size());
      return;
    }
    // lua_pushstring pushes nil for a null pointer.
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
      // An optional has no form of its own in Lua: it is either the bare element or nil.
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
  // These kinds settle for themselves what nil means; a Bool, for one, reads it as false. The
  // kinds of the second switch are not reached with nil or a missing argument.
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
      // Makes the optional hold an element first, then reads into it. Nil has returned above, so
      // it creates no element.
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
    // Reads into the fresh variable that withFresh supplies, so that what `to` held before does
    // not show through where Lua gives nil.
    type.withFresh(to, &source, [](void* context, void* fresh) {
      auto& [L, index, type] = *static_cast<Source*>(context);
      read(L, index, type, fresh);
    });
  } else {
    // Clears first, because read leaves most variables alone on nil. Other values are read
    // straight over the old contents.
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
      // Keeps Lua's two number subtypes apart, so that large integers lose no digits in a double.
      if (lua_isinteger(L, index)) return static_cast<int64_t>(lua_tointeger(L, index));
      return lua_tonumber(L, index);
    case LUA_TSTRING: {
      size_t length = 0;
      const char* text = lua_tolstring(L, index, &length);
      return std::string(text, length);
    }
    case LUA_TTABLE: {
      if (const Type* type = valueTypeAt(L, index); type && type->plain) {
        // A plain type that valueTypeAt answers must fit into these 32 bytes at an alignment of 8;
        // a larger one needs a larger room. The zeros stand for fields that the table lacks.
        alignas(8) std::byte room[32] = {};
        read(L, index, *type, room);
        return ClientValue::OfPlain(*type, room);
      }
      // Must come before the general case, which would keep a class as an ordinary table.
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
  // Boxes are asked first, as Lua's type name would not tell their class. Integers precede the
  // type name too, since Lua calls both subtypes "number".
  if (Box* box = boxAt(L, index)) return "a " + box->cls->name();
  if (lua_isinteger(L, index)) return "an integer";
  if (lua_isnoneornil(L, index)) return "nil";
  return std::string("a ") + luaL_typename(L, index);
}

}  // namespace client::lua
