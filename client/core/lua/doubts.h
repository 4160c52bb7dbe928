#pragma once
#include <string>
#include <vector>

#include "client/core/lua/lua.h"

namespace client::lua {

struct Class;
struct Field;
struct Type;

// What the rules hand over can often be read, and is still hardly meant.

// What is wrong with a number for an enum that has no such value; empty when nothing is.
std::string faultOfEnum(lua_State* L, int index, const Type& type);

// Tells of the fields of a table that the class lacks, and that are spelled nearly like one that
// the table leaves out. Fields of the rules' own may have any other name.
void tellMisspelled(lua_State* L, int index, const Class& cls, const std::vector<Field>& fields);

}  // namespace client::lua
