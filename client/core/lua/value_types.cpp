/*
 * Builds the metatables that let Lua calculate with, compare, print and index value tables.
 * pushValueMetatable makes one metatable for each class and keeps it in the registry; its
 * functions carry the class as an upvalue, through which they reach the type and its operators. An
 * operator reads its operands into C++ buffers, works on these copies and pushes the result as a
 * value of its own. The metatable also holds the type under a private key, by which valueTypeAt
 * tells values from other tables.
 */
#include "client/core/lua/classes.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/members.h"
#include "client/core/lua/stack.h"
#include "client/core/text/text_format.h"

// Value types such as Vec3, whose values are tables in Lua.
namespace client::lua {
namespace {

const char valueKey = 0;  // the address of this constant marks the metatables of value types

struct Operand {
  // The bytes live only as long as the Operand, so those of a temporary one last just until the
  // call that it is passed to returns.
  alignas(8) std::byte room[largestValue] = {};
  Operand(lua_State* L, int index, const Type& type) {
    if (lua_isnil(L, index)) throw WrongKind("nil where a " + type.cls->name() + " was expected");
    read(L, index, type, room);
  }
  Operand() = default;
};

enum class Operator { Add, Subtract, Multiply };

// Runs an operator. An error names the class that it belongs to.
template <class F>
int answerFor(lua_State* L, F&& run) {
  auto& cls = upvalue<Class>(L);
  return answerLua(
      L, [&] { return cls.name(); },
      [&] { return run(*cls.details->type, *cls.details->operators); });
}

template <Operator what>
int calculate(lua_State* L) {
  return answerFor(L, [&](const Type& type, const Operators& can) {
    Operand result;
    // Unlike lua_isnumber, lua_type doesn't count a text such as "2" as a number.
    const bool scales = lua_type(L, 1) == LUA_TNUMBER || lua_type(L, 2) == LUA_TNUMBER;
    if (what == Operator::Multiply && scales && can.scale) {
      // The value stands at the other index: for 2 * v the number is at 1, and v at 3 - 1 = 2.
      const int number = lua_type(L, 1) == LUA_TNUMBER ? 1 : 2;
      can.scale(Operand(L, 3 - number, type).room, static_cast<float>(lua_tonumber(L, number)),
                result.room);
    } else if (what == Operator::Multiply && can.turn &&
               valueTypeAt(L, 2) == &typeOf<engine::Vec3>) {
      // The product is a Vec3 and not of the operator's type, so this branch pushes its own result
      // and returns early.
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

// Divides a value by a number. Only types that consist of floats can be divided.
int divideValue(lua_State* L) {
  return answerFor(L, [&](const Type& type, const Operators& can) {
    const std::vector<Field>& fields = quickFieldsOf(type);
    // The loop below casts each field to a float, which would garble a field of another kind.
    bool isBroken = std::ranges::all_of(
        fields, [](const Field& field) { return field.type->kind == Kind::Float; });
    // The number must be the divisor: v / 2 passes, 2 / v is refused.
    if (!can.scale || !isBroken || lua_type(L, 2) != LUA_TNUMBER)
      throw WrongKind("it has no such operator");
    Operand value(L, 1, type);
    // Divides the copy in place: fields of 3 and 6 divided by 2 become 1.5 and 3.
    for (const Field& field : fields) {
      *static_cast<float*>(field.in(value.room)) /= static_cast<float>(lua_tonumber(L, 2));
    }
    push(L, type, value.room);
    return 1;
  });
}

int negateValue(lua_State* L) {
  return answerFor(L, [&](const Type& type, const Operators& can) {
    if (!can.scale) throw WrongKind("it has no such operator");
    Operand result;
    can.scale(Operand(L, 1, type).room, -1, result.room);
    push(L, type, result.room);
    return 1;
  });
}

int compareValues(lua_State* L) {
  return answerFor(L, [&](const Type& type, const Operators& can) {
    // Lua may call this for tables of different types, so both marks are checked before the
    // operands are read. A mismatch answers false instead of raising an error.
    lua_pushboolean(L, valueTypeAt(L, 1) == &type && valueTypeAt(L, 2) == &type &&
                           can.equal(Operand(L, 1, type).room, Operand(L, 2, type).room));
    return 1;
  });
}

int writeValue(lua_State* L) {
  return answerFor(L, [&](const Type&, const Operators&) {
    lua_pushstring(L, ToText(readValue(L, 1)).c_str());
    return 1;
  });
}

// Finds a member that isn't in the value's own table. Upvalues: the table of members, as for
// objects, and the class.
int indexValue(lua_State* L) {
  if (lua_gettop(L) != 2) return 0;
  // The lookup replaces the key at index 2 with what it finds. Anything but a light userdata, nil
  // included, is itself the answer; a light userdata points to a Member that is still to be read.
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

}  // namespace

const Type* valueTypeAt(lua_State* L, int index) {
  return static_cast<const Type*>(markAt(L, index, &valueKey));
}

// An empty text means no fault. Tables without a mark pass, and so does a value of another type
// with the same number of fields; a value of two fields where three are expected doesn't.
std::string faultOfRecord(lua_State* L, int index, const Type& type) {
  const Type* given = valueTypeAt(L, index);
  if (!given || given == &type || fieldsOf(*given).size() == fieldsOf(type).size()) return "";
  return "is a " + given->cls->name() + " where a " + type.cls->name() + " was expected";
}

void pushValueMetatable(lua_State* L, Class& cls) {
  // A metatable that was built before is already on the stack here, where the caller expects it.
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, &cls) != LUA_TNIL) return;
  lua_pop(L, 1);
  lua_newtable(L);
  lua_pushlightuserdata(L, const_cast<Type*>(cls.details->type));
  lua_rawsetp(L, -2, &valueKey);
  for (auto [name, function] : {
           std::pair("__tostring", &writeValue),
           {"__add", &calculate<Operator::Add>},
           {"__sub", &calculate<Operator::Subtract>},
           {"__mul", &calculate<Operator::Multiply>},
           {"__div", &divideValue},
           {"__unm", &negateValue},
       }) {
    pushFunction(L, function, &cls);
    lua_setfield(L, -2, name);
  }
  // Without __eq Lua compares the tables by identity. As it is set only here, compareValues can
  // call equal without a check.
  if (cls.details->operators->equal) {
    pushFunction(L, &compareValues, &cls);
    lua_setfield(L, -2, "__eq");
  }
  lua_newtable(L);
  for (const auto& [name, member] : detailsOf(cls).members) setMember(L, name, member);
  // This must follow the loop over the members, or they would bring the names back. A field that
  // is missing from a value's table thus reads as nil.
  for (const Field& own : detailsOf(cls).fields) {  // fields stand in the value's own table
    lua_pushnil(L);
    lua_setfield(L, -2, own.name);
  }
  // The order matters: indexValue expects the table of members as its first upvalue and the class
  // as its second.
  lua_pushlightuserdata(L, &cls);
  lua_pushcclosure(L, &indexValue, 2);
  lua_setfield(L, -2, "__index");
  // lua_rawsetp pops what it stores, so it gets a copy and the metatable stays on the stack for
  // the caller.
  lua_pushvalue(L, -1);
  lua_rawsetp(L, LUA_REGISTRYINDEX, &cls);
}

}  // namespace client::lua
