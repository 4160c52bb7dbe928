#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/core/lua/lua.h"
#include "engine/math/math.h"

namespace client::lua {

struct Class;
struct Field;
struct Type;

// Doubts about what the rules hand over: it can be read, and is still hardly meant.

// Whether two names differ in capitals alone, or also in one letter or two swapped ones. Those that
// differ in a number are different on purpose.
bool areAlike(std::string_view a, std::string_view b);

// What is wrong with a number for an enum that has no such value; empty when nothing is.
std::string faultOfEnum(lua_State* L, int index, const Type& type);

// Tells what is wrong with what is being read: the arguments of a call, or an answer of the rules.
// What else seems wrong with these follows from it and needn't be told: LuaState::IsToldOf and
// NameRead::isDoubted answer whether it is so.
void tellFault(lua_State* L, const std::string& fault);

// Tells of a whole number that loses digits where it goes, as an id of 64 bits does in an int.
void tellLostDigits(lua_State* L, const Type& type);
inline void doubtInteger(lua_State* L, int64_t number, const Type& type) {
  // Flags and colours use all bits, and leave 1.
  const int64_t beyond = number >> (type.size * 8 - 1);
  if (type.kind == Kind::Integer && (beyond < -1 || beyond > 1)) tellLostDigits(L, type);
}

// Tells of a share that a record of the rules has where only whole numbers fit, so that nothing is
// left of it. What is worked out in a call may well be that small.
void doubtFraction(lua_State* L, double number);

// Whether a value that isn't given is 0 for the client.
bool countsAsZero(const Type& type);

// What is wrong with a number that lies well beyond the limit of its field, if that has one.
std::string faultOfNumber(lua_State* L, int index, const engine::Limit* limit);
// Tells it. A line of the rules hears it once, though it may write another number in each frame.
void tellNumber(lua_State* L, const std::string& member, const std::string& fault);

// Tells of a number that the field of a class can't mean.
void doubtField(lua_State* L, int index, const Class* cls, const Field& field);

// While a NameRead lives, doubts name what is read, such as "GetBuffNatvInfo 5101".
class NameRead {
 public:
  explicit NameRead(const std::string& function, int id = 0);
  ~NameRead();
  NameRead(const NameRead&) = delete;
  NameRead& operator=(const NameRead&) = delete;

  static std::string text();
  // Notes that a fault was found in what is read.
  static void doubt();
  // Logs why what is read can't be used.
  void refuse(const std::string& fault) const;
  // Whether a fault was told of what a function of the rules has answered.
  static bool isDoubted(const std::string& function, int id = 0);

 private:
  const std::string& function_;
  const int id_;
  const NameRead* const before_;
};

// Tells of a table that is read as a list of so many items, and has others: those with names, or one
// at 0, where a list doesn't begin.
void doubtList(lua_State* L, int index, size_t count);
// Tells of an item of a list that is nil, and counts as 0.
void doubtItem(lua_State* L, size_t number, const Type& type);
// Tells of a colour that nobody could see as it is meant.
void doubtColor(const engine::Color& color);
// Tells of a member that the class lacks, and that is spelled nearly like one that it has. False for
// any other name, for which the rules may well ask.
bool tellAbsent(lua_State* L, Class& cls, std::string_view name);

// Tells of the fields of a table that the class lacks, and that are spelled nearly like one that
// the table leaves out. Fields of the rules' own may have any other name.
void tellMisspelled(lua_State* L, int index, const Class& cls, const std::vector<Field>& fields);

}  // namespace client::lua
