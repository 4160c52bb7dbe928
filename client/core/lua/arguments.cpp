/*
 * Moves values between C++ variables and Lua's stack, both ways. When Lua calls the client,
 * Call::read fills the parameters from the stack and Call::finish pushes the answers; when the
 * client calls Lua, pushArguments and takeResults do the reverse. Both directions keep one order
 * of answers: the result or its tuple parts, then each parameter that isn't In. So a function of
 * Lua can hand on what a method's own body has answered. Beside that, fit rates how well a value
 * suits a type.
 */
#include "client/core/lua/classes.h"
#include "client/core/lua/convert.h"
#include "client/core/lua/directory.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/functions.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"
#include "engine/frame/inner_routine.h"
#include "engine/frame/routine.h"

// The arguments and results of calls between C++ and Lua.
namespace client::lua {
namespace {

using ClientValue = client::Value;

// How well a plain table does for a record: best when it has the same fields.
Fit fitFields(lua_State* L, int index, const Type& record) {
  // The index must count from the bottom, since the loop pushes keys above it. For the fields x, y
  // and z, {x=1, y=2, z=3} is Exact, {x=1, y=2} or an empty table PartOfFields, and {x=1, w=2}
  // Convertible.
  const std::vector<Field>& fields = fieldsOf(record);
  auto isOfEach = [](const Field& field) { return !field.fixed; };
  long found = 0;
  for (lua_pushnil(L); lua_next(L, index); ++found) {
    lua_pop(L, 1);
    // Only real texts are converted, as lua_tostring would change a number key in place and lead
    // lua_next astray.
    std::string_view key = lua_type(L, -1) == LUA_TSTRING ? lua_tostring(L, -1) : "";
    if (!std::ranges::any_of(
            fields, [&](const Field& field) { return isOfEach(field) && field.name == key; })) {
      lua_pop(L, 1);
      return Fit::Convertible;
    }
  }
  return found == std::ranges::count_if(fields, isOfEach) ? Fit::Exact : Fit::PartOfFields;
}

void startOn(engine::Object* self, const engine::Routine& routine) {
  // When Lua has replaced a routine and starts the routine's own body, that runs within the routine
  // in whose place Lua stands.
  if (ownBodyWanted && engine::startWithin(routine)) return;
  // A null self fails the cast too, so a routine without an object throws here.
  auto* host = dynamic_cast<engine::Entity*>(self);
  if (!host) throw engine::Error("only scene objects and components run routines");
  engine::start(*host, routine);
}

// Whether the rules give all further arguments as one list, which they may.
bool isListAt(lua_State* L, int index) {
  // A record such as a Vec3 and an empty table are no lists; each stays a single argument.
  return lua_istable(L, index) && !valueTypeAt(L, index) && lengthAt(L, index) > 0;
}

// Tells of an argument that can be read, and is still hardly meant: nil for a number or a place, as
// a misspelled variable gives, a Vec3 for a Vec2, a number that the enum doesn't have, and "false"
// or 0, which Lua takes for true.
void doubt(lua_State* L, int index, int number, const Type& type) {
  std::string fault;
  if (lua_isnil(L, index)) {
    if (countsAsZero(type)) fault = "is nil, which counts as 0";
  } else if (type.kind == Kind::Record) {
    fault = faultOfRecord(L, index, type);
  } else if (type.kind == Kind::Bool) {
    if (lua_type(L, index) == LUA_TSTRING) fault = "is a text, which counts as true";
    if (lua_isinteger(L, index) && lua_tointeger(L, index) == 0)
      fault = "is 0, which counts as true";
  } else if (type.kind == Kind::Enum) {
    fault = faultOfEnum(L, index, type);
  }
  // The nil that a misspelled name gives was told with the name.
  if (fault.empty() || (lua_isnil(L, index) && LuaState::IsToldOf())) return;
  tellFault(L, "Argument " + std::to_string(number) + " " + fault);
}

}  // namespace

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
      // An integer has a rate of its own here, so forms can be told apart: 3 is Whole for a Float
      // and Exact for an Integer, while 2.5 is Exact here and only Convertible there.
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
      // A box whose object is gone counts as nil, which suits every class.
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
  // Eight slots stay spare for what a push needs on the way: 13 parameters ask for 21.
  if (signature.count > 12) luaL_checkstack(L, static_cast<int>(signature.count) + 8, "arguments");
  int count = 0;
  const Word* word = arguments.begin();
  for (size_t i = 0; i < signature.count; ++i, ++word) {
    const Parameter& parameter = signature.parameters[i];
    // Lua isn't given an Out, it only answers one. The loop still moves word on, which keeps it in
    // step with the parameters.
    if (parameter.way == Parameter::Out) continue;
    if (parameter.type->kind == Kind::Rest) {
      // Each value of the rest becomes an argument of its own, so the count may exceed the number
      // of parameters.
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

// Takes the answers from slot base upwards. For a number result, an In a, an Out b and a parameter
// c that goes both ways, Lua has been given a and c, and answers the result at base, b at base + 1
// and c at base + 2.
void takeResults(lua_State* L, int base, const Signature& signature, Words arguments,
                 void* result) {
  const int top = lua_gettop(L);
  int next = base;
  auto take = [&](const Type& type, void* to) {
    // A missing answer leaves its target as it was. One that is there is read even if it is nil.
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
    // An `Out` holds nothing but the address of its variable.
    void* target = parameter.way == Parameter::Out ? *static_cast<void* const*>(word->bits)
                                                   : const_cast<void*>(word->bits);
    take(*parameter.type, target);
  }
}

void Call::refuse() { throw WrongKind("only the client can call this"); }

// Each place is a variable that is ready for use. Where Lua gives no argument, it keeps the value
// it came with.
void Call::read(void* const* places) {
  const int top = lua_gettop(lua);
  int index = first;
  try {
    for (size_t i = 0; i < signature.count; ++i) {
      const Parameter& parameter = signature.parameters[i];
      if (parameter.way == Parameter::Out) continue;
      if (parameter.type->kind == Kind::Rest) {
        auto& rest = *static_cast<client::Args*>(places[i]);
        // A list is spread only as the last argument: {1, 2} alone gives two values, but {1, 2}, 3
        // gives the table and 3.
        if (index == top && isListAt(lua, index)) lua::read(lua, index++, *parameter.type, &rest);
        for (; index <= top; ++index) rest.push_back(readValue(lua, index));
      } else if (index <= top) {
        // Numbers count from the first argument: with first at 2, slot 3 is argument 2. A written
        // nil is doubted, an argument left out at the end isn't.
        doubt(lua, index, index - first + 1, *parameter.type);
        lua::read(lua, index, *parameter.type, places[i]);
      }
      ++index;
    }
  } catch (const WrongKind& failure) {
    throw WrongKind("argument " + std::to_string(index - first + 1) + ": " + failure.what());
  }
}

int Call::finish(const void* result, void* const* places) {
  // A single plain answer, or none, takes this short way; tuples and routines go on below.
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
    // The routine itself isn't pushed, so Lua gets no result for it.
    if (startsRoutine) startOn(self, *static_cast<const engine::Routine*>(result));
  } else if (signature.result->kind != Kind::Nothing) {
    push(lua, *signature.result, result);
  }
  for (size_t i = 0; i < signature.count; ++i) {
    const Parameter& parameter = signature.parameters[i];
    if (parameter.way != Parameter::In) push(lua, *parameter.type, places[i]);
  }
  // Counts what lies above the old top: a tuple of two and one Out make 3.
  return lua_gettop(lua) - top;
}

}  // namespace client::lua
