/*
 * Lets Lua use the client's own lists and maps in place, through metamethods that work on the
 * container itself and not on a Lua copy. setLiveFunctions picks the list or the map set by the
 * object's dynamic type, and liveAt repeats that check on each access. New values are read from
 * the Lua stack straight into storage that the container provides, by way of fillFrom. Lists are
 * walked by index, maps by a list of keys taken at the start, so both loops look at the container
 * afresh at each step.
 */
#include "client/core/lua/live.h"

#include "client/core/lua/classes.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"

namespace client::lua {
namespace {

// Throws a C++ exception for any other value, so it is called inside answerLua. The reference
// points into the object that the userdata holds.
template <class Live>
Live& liveAt(lua_State* L, int index) {
  Box* box = boxAt(L, index);
  auto* live = box ? dynamic_cast<Live*>(box->object.get()) : nullptr;
  if (!live) throw WrongKind(kindAt(L, index) + " where a shared container was expected");
  return *live;
}

std::string name() { return "A shared container"; }

// Lists that the client and Lua share

int indexSequence(lua_State* L) {
  return answerLua(L, &name, [&] {
    auto& list = liveAt<LiveSequence>(L, 1);
    // Lua counts from 1, the list from 0: in a list of three, key 3 reads at(2). Key 0 and keys
    // that aren't integers wrap round to the largest size_t, fail the range check and give nil.
    const auto index = static_cast<size_t>(lua_isinteger(L, 2) ? lua_tointeger(L, 2) : 0) - 1;
    if (index >= list.size()) return 0;
    push(L, list.elementType(), list.at(index));
    return 1;
  });
}

// Reads a new element or value from an index of the stack.
struct Source {
  lua_State* L;
  int index;
  const Type& type;
};
// Called back by the container with the place for the new value. The Source is a local variable of
// the caller, so the pointer to it mustn't be kept after `set` returns.
void fillFrom(void* source, void* fresh) {
  auto& [L, index, type] = *static_cast<Source*>(source);
  read(L, index, type, fresh);
}

// With three elements, `t[3] = nil` (index 2) shrinks the list to two, `t[4] = nil` does nothing,
// `t[4] = x` appends and `t[5] = x` throws. Key 0 has wrapped round to a huge index and throws
// too. A nil before the last element isn't a removal: it is read as a value of the element type.
void writeElement(lua_State* L, LiveSequence& list, size_t index, int value) {
  if (index > list.size()) throw WrongKind("a list grows only at its end");
  if (index == list.size() && lua_isnil(L, value)) return;
  if (index + 1 == list.size() && lua_isnil(L, value)) return list.shrink();
  Source source{L, value, list.elementType()};
  list.set(index, &source, &fillFrom);
}

int writeSequence(lua_State* L) {
  return answerLua(L, &name, [&] {
    // Stricter than reading, where such a key just gives nil. A float such as 2.0 is no integer
    // here either.
    if (!lua_isinteger(L, 2)) throw WrongKind(kindAt(L, 2) + " where an integer was expected");
    writeElement(L, liveAt<LiveSequence>(L, 1), static_cast<size_t>(lua_tointeger(L, 2)) - 1, 3);
    return 0;
  });
}

int measureSequence(lua_State* L) {
  return answerLua(L, &name, [&] {
    lua_pushinteger(L, static_cast<lua_Integer>(liveAt<LiveSequence>(L, 1).size()));
    return 1;
  });
}

int nextElement(lua_State* L) {
  return answerLua(L, &name, [&] {
    auto& list = liveAt<LiveSequence>(L, 1);
    // The number of the element given last is also the zero-based index of the next one. For two
    // elements, 0 gives (1, at(0)), 1 gives (2, at(1)) and 2 ends the loop. The size is asked each
    // time, so the list may shrink or grow meanwhile.
    const lua_Integer index = lua_tointeger(L, 2);
    if (index < 0 || static_cast<size_t>(index) >= list.size()) return 0;
    lua_pushinteger(L, index + 1);
    push(L, list.elementType(), list.at(static_cast<size_t>(index)));
    return 2;
  });
}

int walkSequence(lua_State* L) {
  lua_pushcfunction(L, &nextElement);
  lua_pushvalue(L, 1);
  lua_pushinteger(L, 0);
  return 3;
}

// Maps that the client and Lua share

// Calls use(key) with the key at an index of the stack.
template <class Use>
void withKeyAt(lua_State* L, int index, LiveTable& table, Use use) {
  struct Context {
    lua_State* L;
    int index;
    LiveTable& table;
    Use& use;
  } context{L, index, table, use};
  // The lambda captures nothing and gets all it needs through the context. The key belongs to
  // withKey, so `use` mustn't keep its address.
  table.withKey(&context, [](void* raw, void* key) {
    auto& context = *static_cast<Context*>(raw);
    read(context.L, context.index, *context.table.mapType().key, key);
    context.use(key);
  });
}

int indexTable(lua_State* L) {
  return answerLua(L, &name, [&] {
    auto& table = liveAt<LiveTable>(L, 1);
    // A key of the wrong kind can't be in the map, so it gives nil, as in an ordinary table,
    // before `read` has to convert it.
    if (fit(L, 2, *table.mapType().key) == Fit::No) return 0;
    int count = 0;
    withKeyAt(L, 2, table, [&](const void* key) {
      if (const void* value = table.valueOf(key)) {
        push(L, *table.mapType().element, value);
        count = 1;
      }
    });
    return count;
  });
}

int writeTable(lua_State* L) {
  return answerLua(L, &name, [&] {
    auto& table = liveAt<LiveTable>(L, 1);
    withKeyAt(L, 2, table, [&](const void* key) {
      // As in a Lua table, assigning nil removes the entry.
      if (lua_isnil(L, 3)) return table.drop(key);
      Source source{L, 3, *table.mapType().element};
      table.set(key, &source, &fillFrom);
    });
    return 0;
  });
}

int measureTable(lua_State* L) {
  return answerLua(L, &name, [&] {
    lua_pushinteger(L, static_cast<lua_Integer>(liveAt<LiveTable>(L, 1).count()));
    return 1;
  });
}

// Gives the next entry of a map to Lua's `pairs`. Upvalues: the keys that were there at the start,
// and how many of them are done.
int nextEntry(lua_State* L) {
  return answerLua(L, &name, [&] {
    auto& table = liveAt<LiveTable>(L, 1);
    for (lua_Integer next = lua_tointeger(L, lua_upvalueindex(2)) + 1;; ++next) {
      // Clears the key of an entry that was skipped, so that the next key lands at index 3, where
      // withKeyAt reads it.
      lua_settop(L, 2);
      if (lua_rawgeti(L, lua_upvalueindex(1), next) == LUA_TNIL) return 0;
      lua_pushinteger(L, next);
      // The position lives in the closure, not in the loop variable, so each closure serves one
      // walk. If b is removed from the keys a, b, c during the loop, position 2 finds no value and
      // the same call goes on to c. Keys added meanwhile aren't visited.
      lua_replace(L, lua_upvalueindex(2));
      bool isThere = false;
      withKeyAt(L, 3, table, [&](const void* key) {
        if (const void* value = table.valueOf(key)) {
          push(L, *table.mapType().element, value);
          isThere = true;
        }
      });
      if (isThere) return 2;
    }
  });
}

int walkTable(lua_State* L) {
  return answerLua(L, &name, [&] {
    auto& table = liveAt<LiveTable>(L, 1);
    struct Keys {
      lua_State* L;
      const Type& type;
      lua_Integer count;
    } keys{L, *table.mapType().key, 0};
    // The keys are copied before the loop starts, so its body can add and drop entries without
    // disturbing a walk inside the map.
    lua_newtable(L);
    table.mapType().with<MapOperations>().walk(table.map(), &keys,
                                               [](void* context, const void* key, const void*) {
                                                 auto& keys = *static_cast<Keys*>(context);
                                                 push(keys.L, keys.type, key);
                                                 lua_rawseti(keys.L, -2, ++keys.count);
                                               });
    lua_pushinteger(L, 0);
    lua_pushcclosure(L, &nextEntry, 2);
    lua_pushvalue(L, 1);
    return 2;
  });
}

// Expects the metatable on top of the stack and leaves it there.
void setAll(lua_State* L, lua_CFunction index, lua_CFunction write, lua_CFunction measure,
            lua_CFunction walk) {
  const std::pair<const char*, lua_CFunction> functions[] = {
      {"__index", index}, {"__newindex", write}, {"__len", measure}, {"__pairs", walk}};
  for (const auto& [event, function] : functions) {
    lua_pushcfunction(L, function);
    lua_setfield(L, -2, event);
  }
}

}  // namespace

void setLiveFunctions(lua_State* L, const engine::Object& object) {
  if (dynamic_cast<const LiveSequence*>(&object)) {
    setAll(L, &indexSequence, &writeSequence, &measureSequence, &walkSequence);
  } else if (dynamic_cast<const LiveTable*>(&object)) {
    setAll(L, &indexTable, &writeTable, &measureTable, &walkTable);
  }
}

// Returns false if the object is no shared container, and has then changed nothing. List elements
// are set in ascending order, so that an empty list grows one by one at its end. Elements beyond
// the length of the Lua value stay as they are.
bool fillLive(lua_State* L, int index, engine::Object& object) {
  if (auto* table = dynamic_cast<LiveTable*>(&object)) {
    read(L, index, table->mapType(), table->map());
    return true;
  }
  auto* list = dynamic_cast<LiveSequence*>(&object);
  if (!list) return false;
  const lua_Integer count = lengthAt(L, index);
  for (lua_Integer i = 0; i < count; ++i) {
    lua_geti(L, index, i + 1);
    Source source{L, lua_gettop(L), list->elementType()};
    list->set(static_cast<size_t>(i), &source, &fillFrom);
    lua_pop(L, 1);
  }
  return true;
}

}  // namespace client::lua
