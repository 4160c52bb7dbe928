/*
 * Checks what the rules hand over and words a message for what can be read but is hardly meant.
 * The faultOf functions return text, empty when nothing is wrong, while the tell and doubt
 * functions report. A living NameRead is reachable through a thread-local pointer; from it
 * messages take the name of what is read, and tellFault marks that name as doubted in the
 * machines. isDoubted later looks for the same text, so both build it with nameOf.
 */
#include "client/core/lua/doubts.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <string_view>
#include <utility>
#include <vector>

#include "client/core/lua/directory.h"
#include "client/core/lua/machine.h"
#include "client/core/slips.h"
#include "client/core/text/text_format.h"
#include "engine/base/log.h"

namespace client::lua {
namespace {

char small(char letter) { return static_cast<char>(std::tolower(letter)); }

}  // namespace

// Cuts off the common beginning, then the common end, and judges what is left. "postion" and
// "position" share "pos" and "tion", which leaves nothing and "i", so they are alike.
bool areAlike(std::string_view a, std::string_view b) {
  // Taken before the names are cut, since the rule for short names needs their full length.
  const size_t length = std::min(a.size(), b.size());
  auto drop = [&](size_t fromFront, size_t fromBack) {
    for (std::string_view* name : {&a, &b}) {
      name->remove_prefix(fromFront);
      name->remove_suffix(fromBack);
    }
  };
  size_t same = 0;
  while (same < std::min(a.size(), b.size()) && small(a[same]) == small(b[same])) ++same;
  drop(same, 0);
  same = 0;
  while (same < std::min(a.size(), b.size()) &&
         small(a[a.size() - 1 - same]) == small(b[b.size() - 1 - same]))
    ++same;
  drop(0, same);
  if (a.empty() && b.empty()) return true;
  auto isNumber = [](char letter) { return std::isdigit(letter) != 0; };
  // Names under four letters differ in one letter too easily to suspect a slip. Digits count only
  // in what is left: "item1" and "item2" leave "1" and "2" and are not alike, while "item1" and
  // "itme1" are.
  if (length < 4 || std::ranges::any_of(a, isNumber) || std::ranges::any_of(b, isNumber))
    return false;
  const bool isSwapped =
      a.size() == 2 && b.size() == 2 && small(a[0]) == small(b[1]) && small(a[1]) == small(b[0]);
  return isSwapped || (a.size() <= 1 && b.size() <= 1);
}

std::string faultOfEnum(lua_State* L, int index, const Type& type) {
  if (lua_type(L, index) != LUA_TNUMBER || constantsOf(type).empty()) return "";
  int isWhole = 0;
  // A float such as 2.0 converts to 2 and passes, while 2.5 leaves isWhole at 0.
  const int64_t value = lua_tointegerx(L, index, &isWhole);
  if (!isWhole) return "is no whole number, so it is no " + type.cls->name();
  if (std::ranges::count(constantsOf(type), value, &Constant::value)) return "";
  std::vector<int64_t> values;
  for (const Constant& constant : constantsOf(type)) values.push_back(constant.value);
  if (engine::meansOne(value, values)) return "";
  return "is " + std::to_string(value) + ", but " + type.cls->name() + " has no such value";
}

void tellLostDigits(lua_State* L, const Type& type) {
  tellFault(L, "A whole number loses digits, since there is room for " +
                   std::to_string(type.size * 8) + " bits only");
}

// The comparison relies on the order of the enumerators in Kind: whatever stands from Integer to
// Enum counts as zero.
bool countsAsZero(const Type& type) {
  return (type.kind >= Kind::Integer && type.kind <= Kind::Enum) || type.kind == Kind::Record;
}

std::string faultOfNumber(lua_State* L, int index, const engine::Limit* limit) {
  if (!limit || lua_type(L, index) != LUA_TNUMBER) return "";
  const double number = lua_tonumber(L, index);
  // What the rules count by the frame, such as a bar that runs out, ends a little beyond its limit.
  const bool isNear = number > limit->lowest - 1 && number < limit->highest + 1;
  // With limits 0 and 100, -0.5 and 100.9 pass, while 101 goes to faultOf. A lowest of aboveZero
  // gets no such leeway, since 0 itself would slip through.
  return isNear && limit->lowest != engine::aboveZero ? "" : limit->faultOf(number);
}

void tellNumber(lua_State* L, const std::string& member, const std::string& fault) {
  const std::string record = NameRead::text();
  // The key is the calling line and the member without the fault, whose text changes with the
  // number. While a NameRead lives, this filter is skipped.
  if (!record.empty() || engine::Log::isNew(callerOf(L) + member))
    TellSlip(record + member + ": " + fault);
}

void doubtField(lua_State* L, int index, const Class* cls, const Field& field) {
  auto place = [&] { return (cls ? cls->name() + "." : "") + field.name; };
  if (field.type->kind == Kind::Enum) {
    const std::string fault = faultOfEnum(L, index, *field.type);
    if (!fault.empty()) tellFault(L, place() + " " + fault);
  } else if (const std::string fault = faultOfNumber(L, index, field.limit); !fault.empty()) {
    tellNumber(L, place(), fault);
  }
}

namespace {
thread_local const NameRead* reading = nullptr;
}

static std::string nameOf(const std::string& function, int id) {
  return function + (id == 0 ? "" : " " + std::to_string(id)) + ": ";
}
// Only a reference to the function's name is kept, so the string must outlive this object.
// Readings may nest: the outer one is remembered here and comes back in the destructor, so they
// must end in reverse order.
NameRead::NameRead(const std::string& function, int id)
    : function_(function), id_(id), before_(std::exchange(reading, this)) {}
NameRead::~NameRead() { reading = before_; }

std::string NameRead::text() { return reading ? nameOf(reading->function_, reading->id_) : ""; }
void NameRead::doubt() {
  for (Machine* rules : Machine::all()) rules->doubted.insert(text());
}
// Names the innermost reading, which is this one only while no other NameRead was begun inside it.
void NameRead::refuse(const std::string& fault) const {
  doubt();
  TellSlip(text() + fault);
}
bool NameRead::isDoubted(const std::string& function, int id) {
  return std::ranges::any_of(Machine::all(), [name = nameOf(function, id)](const Machine* rules) {
    return rules->doubted.contains(name);
  });
}

void tellFault(lua_State* L, const std::string& fault) {
  if (reading) NameRead::doubt();
  Machine::of(L).toldRoad = callersOfClient();
  tellRoadOnce(L, NameRead::text() + fault);
}

void doubtFraction(lua_State* L, double number) {
  if (number != 0 && std::abs(number) < 1 && !NameRead::text().empty())
    tellFault(L, ToText(number) + " counts as 0, since only whole numbers fit there");
}

void doubtItem(lua_State* L, size_t number, const Type& type) {
  if (countsAsZero(type))
    tellFault(L, "Item " + std::to_string(number) + " of a list is nil, which counts as 0");
}

// The index must be absolute, since keys and values are pushed while the table is walked.
void doubtList(lua_State* L, int index, size_t count) {
  if (lua_rawgeti(L, index, 0) != LUA_TNIL)
    tellFault(L, "Lists begin at 1: the item at 0 is left out");
  lua_pop(L, 1);
  if (count > 0) return;
  std::string name;  // the first one by the alphabet, since Lua's own order changes
  for (lua_pushnil(L); lua_next(L, index) != 0;) {
    lua_pop(L, 1);
    // The type is checked first because lua_tostring would turn a number key into a string in
    // place, which confuses lua_next.
    if (lua_type(L, -1) != LUA_TSTRING) continue;
    const std::string key = lua_tostring(L, -1);
    if (name.empty() || key < name) name = key;
  }
  // A table such as table.pack() makes has n = 0 when empty, and is a list all the same.
  const bool tellsItsLength = lua_getfield(L, index, "n") != LUA_TNIL;
  lua_pop(L, 1);
  if (name.empty() || tellsItsLength) return;
  tellFault(L, "A list is expected, but a table with the field " + name +
                   " was given: it counts as empty. Is {{" + name + " = ...}} meant?");
}

void doubtColor(const engine::Color& color) {
  constexpr float brightest = 16;  // what glows has more than 1
  if (std::max({color.r, color.g, color.b}) > brightest)
    TellSlip(NameRead::text() + "Colours go from 0 to 1, not to 255");
}

bool tellAbsent(lua_State* L, Class& cls, std::string_view name) {
  for (const auto& [member, what] : detailsOf(cls).members) {
    if (!areAlike(name, member)) continue;
    tellOnce(L, callerOf(L) + cls.name() + " has no " + std::string(name) + ": is " + member +
                    " meant?");
    return true;
  }
  return false;
}

// Pushes a table with the names that are spelled right in what is read as a class: those of its
// fields, and those of the rules' own that are like none of them.
static void pushRightNames(lua_State* L, const Class& cls) {
  lua_rawgeti(L, LUA_REGISTRYINDEX, Machine::Names);
  // The names are kept per class, under the address of the class as a light userdata key.
  if (lua_rawgetp(L, -1, &cls) == LUA_TNIL) {
    lua_pop(L, 1);
    lua_newtable(L);
    lua_pushvalue(L, -1);
    lua_rawsetp(L, -3, &cls);
  }
  lua_remove(L, -2);
}

void tellMisspelled(lua_State* L, int index, const Class& cls, const std::vector<Field>& fields) {
  luaL_checkstack(L, 8, "fields");
  auto isLeftOut = [&](const Field& field) {
    const bool isNil = lua_getfield(L, index, field.name) == LUA_TNIL;
    lua_pop(L, 1);
    return isNil;
  };
  pushRightNames(L, cls);
  const int rightNames = lua_gettop(L);
  for (lua_pushnil(L); lua_next(L, index) != 0;) {
    lua_pop(L, 1);
    // lua_rawget replaces the key on the stack, so it gets a copy; lua_next needs the original.
    lua_pushvalue(L, -1);
    const bool isRight = lua_rawget(L, rightNames) != LUA_TNIL;
    lua_pop(L, 1);
    if (isRight || lua_type(L, -1) != LUA_TSTRING) continue;
    const std::string_view key = lua_tostring(L, -1);
    auto isLike = [&](const Field& field) { return !field.fixed && areAlike(key, field.name); };
    // Such a key is right in every table of this class, so it is remembered and later costs one
    // lookup. This holds only while a class comes with the same fields each time.
    if (std::ranges::count(fields, key, &Field::name) || std::ranges::none_of(fields, isLike)) {
      lua_pushvalue(L, -1);
      lua_pushboolean(L, true);
      lua_rawset(L, rightNames);
      continue;
    }
    // A suspicious key isn't remembered, since the answer depends on the table: with both
    // "postion" and "position" set, nothing is told.
    for (const Field& field : fields) {
      if (!isLike(field) || !isLeftOut(field)) continue;
      tellFault(L, "A " + cls.name() + " has no field " + std::string(key) + ": is " + field.name +
                       " meant?");
    }
  }
  lua_pop(L, 1);
}

}  // namespace client::lua
