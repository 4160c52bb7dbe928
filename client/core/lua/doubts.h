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

// Tells of a whole number that loses digits where it goes, as an id of 64 bits does in an int.
void doubtInteger(lua_State* L, int64_t number, const Type& type);

// Whether a value that isn't given is 0 for the client.
bool countsAsZero(const Type& type);

// What is wrong with a number that lies beyond the limit of its field, if that has one.
std::string faultOfNumber(lua_State* L, int index, const engine::Limit* limit);

// Tells of a number that the field of a class can't mean.
void doubtField(lua_State* L, int index, const Class* cls, const Field& field);

// While a NameRead lives, doubts about tables name what is read, such as "GetBuffNatvInfo 5101".
class NameRead {
 public:
  NameRead(const std::string& function, int id);
  ~NameRead();
  NameRead(const NameRead&) = delete;
  NameRead& operator=(const NameRead&) = delete;

  static std::string text();

 private:
  const std::string& function_;
  const int id_;
  const NameRead* const before_;
};

// Tells of a table that is read as a list, and has no items but names.
void doubtList(lua_State* L, int index);
// Tells of a colour that nobody could see as it is meant.
void doubtColor(const engine::Color& color);
// Tells of a member that the class lacks, and that is spelled nearly like one that it has.
void tellAbsent(lua_State* L, Class& cls, std::string_view name);

// Tells of the fields of a table that the class lacks, and that are spelled nearly like one that
// the table leaves out. Fields of the rules' own may have any other name.
void tellMisspelled(lua_State* L, int index, const Class& cls, const std::vector<Field>& fields);

}  // namespace client::lua
