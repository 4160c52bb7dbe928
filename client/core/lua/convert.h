#pragma once
#include "client/core/lua/value.h"

// Conversion of values that pass from one part of the client to another without Lua.
namespace client::lua {

// Reads a value of one type as another type. Throws WrongKind when the kinds don't fit.
void convert(const Type& from, const void* value, const Type& to, void* result);
bool equal(const Type& type, const void* a, const void* b);

// Read and write the integer that a type stores in its number of bytes.
int64_t readInteger(const Type& type, const void* value);
void writeInteger(const Type& type, int64_t integer, void* value);
// A number as an integer: cut toward zero, the nearest limit when out of range, 0 for not-a-number.
int64_t cutToInteger(const Type& to, double number);

}  // namespace client::lua
