#include "client/core/lua/convert.h"

#include <algorithm>
#include <cmath>

namespace client::lua {
namespace {

bool isNumber(Kind kind) {
  return kind == Kind::Integer || kind == Kind::Enum || kind == Kind::Float || kind == Kind::Double;
}
bool isInteger(Kind kind) { return kind == Kind::Integer || kind == Kind::Enum; }

double readDouble(const Type& type, const void* value) {
  if (type.kind == Kind::Float) return *static_cast<const float*>(value);
  if (type.kind == Kind::Double) return *static_cast<const double*>(value);
  int64_t integer = readInteger(type, value);
  return type.isSigned ? static_cast<double>(integer)
                       : static_cast<double>(static_cast<uint64_t>(integer));
}

void convertNumber(const Type& from, const void* value, const Type& to, void* result) {
  if (to.kind == Kind::Float) {
    *static_cast<float*>(result) = static_cast<float>(readDouble(from, value));
  } else if (to.kind == Kind::Double) {
    *static_cast<double*>(result) = readDouble(from, value);
  } else {
    writeInteger(
        to,
        isInteger(from.kind) ? readInteger(from, value) : cutToInteger(to, readDouble(from, value)),
        result);
  }
}

void convertList(const Type& from, const void* value, const Type& to, void* result) {
  size_t count = 0;
  auto* source = static_cast<const char*>(from.with<ListOperations>().read(value, count));
  auto* target = static_cast<char*>(to.with<ListOperations>().write(result, count));
  for (size_t i = 0; i < count; ++i) {
    convert(*from.element, source + i * from.element->size, *to.element,
            target + i * to.element->size);
  }
}

template <class T>
void copyAs(const void* from, void* to) {
  *static_cast<T*>(to) = *static_cast<const T*>(from);
}

void copySame(const Type& type, const void* value, void* result) {
  if (type.plain) {
    std::memcpy(result, value, type.size);
    return;
  }
  switch (type.kind) {
    case Kind::Text: return copyAs<std::string>(value, result);
    case Kind::Bytes: return copyAs<engine::Bytes>(value, result);
    case Kind::Table: return copyAs<LuaTable>(value, result);
    case Kind::Record:
      for (const Field& field : fieldsOf(type)) {
        if (!field.readOnly && !field.fixed) {
          convert(*field.type, field.in(value), *field.type, field.in(result));
        }
      }
      return;
    default: throw WrongKind("A " + type.name() + " inside a list can't be converted");
  }
}

client::Value toValue(const Type& type, const void* value) {
  switch (type.kind) {
    case Kind::Text: return *static_cast<const std::string*>(value);
    case Kind::Bytes: return *static_cast<const engine::Bytes*>(value);
    case Kind::Table: return *static_cast<const LuaTable*>(value);
    case Kind::Object:
    case Kind::Watched: return type.with<ReferenceOperations>().read(value);
    default:
      if (type.plain) return client::Value::OfPlain(type, value);
      throw WrongKind("A " + type.name() + " inside a list can't be converted");
  }
}

template <class T>
bool equalAs(const void* a, const void* b) {
  return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}

bool equalLists(const Type& type, const void* a, const void* b) {
  size_t countA = 0, countB = 0;
  auto* elementsA = static_cast<const char*>(type.with<ListOperations>().read(a, countA));
  auto* elementsB = static_cast<const char*>(type.with<ListOperations>().read(b, countB));
  if (countA != countB) return false;
  for (size_t i = 0; i < countA; ++i) {
    size_t at = i * type.element->size;
    if (!equal(*type.element, elementsA + at, elementsB + at)) return false;
  }
  return true;
}

bool equalMaps(const Type& type, const void* a, const void* b) {
  using Pairs = std::vector<std::pair<const void*, const void*>>;
  auto pairsOf = [&](const void* map) {
    Pairs pairs;
    type.with<MapOperations>().walk(map, &pairs,
                                    [](void* list, const void* key, const void* value) {
                                      static_cast<Pairs*>(list)->emplace_back(key, value);
                                    });
    return pairs;
  };
  Pairs pairsA = pairsOf(a), pairsB = pairsOf(b);
  return std::is_permutation(pairsA.begin(), pairsA.end(), pairsB.begin(), pairsB.end(),
                             [&](const auto& x, const auto& y) {
                               return equal(*type.key, x.first, y.first) &&
                                      equal(*type.element, x.second, y.second);
                             });
}

bool equalRecords(const Type& type, const void* a, const void* b) {
  for (const Field& field : fieldsOf(type)) {
    if (!field.fixed && !equal(*field.type, field.in(a), field.in(b))) return false;
  }
  return true;
}

}  // namespace

template <class T>
static int64_t readAs(const void* value) {
  T integer;
  std::memcpy(&integer, value, sizeof integer);
  return static_cast<int64_t>(integer);
}
template <class T>
static void writeAs(int64_t integer, void* value) {
  auto narrow = static_cast<T>(integer);
  std::memcpy(value, &narrow, sizeof narrow);
}

int64_t readInteger(const Type& type, const void* value) {
  switch (type.size) {
    case 1: return type.isSigned ? readAs<int8_t>(value) : readAs<uint8_t>(value);
    case 2: return type.isSigned ? readAs<int16_t>(value) : readAs<uint16_t>(value);
    case 4: return type.isSigned ? readAs<int32_t>(value) : readAs<uint32_t>(value);
    default: return readAs<int64_t>(value);
  }
}

void writeInteger(const Type& type, int64_t integer, void* value) {
  switch (type.size) {
    case 1: return writeAs<uint8_t>(integer, value);
    case 2: return writeAs<uint16_t>(integer, value);
    case 4: return writeAs<uint32_t>(integer, value);
    default: return writeAs<uint64_t>(integer, value);
  }
}

int64_t cutToInteger(const Type& to, double number) {
  if (!(number == number)) return 0;
  int bits = static_cast<int>(to.size) * 8;
  double lowest = to.isSigned ? -std::ldexp(1.0, bits - 1) : 0;
  // The first number that is too large for the type.
  double limit = std::ldexp(1.0, to.isSigned ? bits - 1 : bits);
  if (number <= lowest) return static_cast<int64_t>(lowest);
  if (number >= limit) return static_cast<int64_t>(~0ull >> ((to.isSigned ? 65 : 64) - bits));
  return to.isSigned ? static_cast<int64_t>(number)
                     : static_cast<int64_t>(static_cast<uint64_t>(number));
}

void convert(const Type& from, const void* value, const Type& to, void* result) {
  if (isNumber(from.kind) && isNumber(to.kind)) return convertNumber(from, value, to, result);
  if (from.kind == Kind::Table && to.kind != Kind::Table && to.kind != Kind::Value) {
    return static_cast<const LuaTable*>(value)->ReadAll(to, result);
  }
  if (from.kind == Kind::List && to.kind == Kind::List) return convertList(from, value, to, result);
  if (from.kind == Kind::Text && to.kind == Kind::Bytes) {
    *static_cast<engine::Bytes*>(result) = engine::toBytes(*static_cast<const std::string*>(value));
  } else if (from.kind == Kind::Bytes && to.kind == Kind::Text) {
    *static_cast<std::string*>(result) = engine::toText(*static_cast<const engine::Bytes*>(value));
  } else if (from.kind == Kind::Function && to.kind == Kind::Callback) {
    to.with<CallbackOperations>().setFunction(result, *static_cast<const Handle*>(value));
  } else if (to.kind == Kind::Value) {
    *static_cast<client::Value*>(result) = toValue(from, value);
  } else if (&from == &to) {
    copySame(to, value, result);
  } else {
    throw WrongKind("a " + from.name() + " where a " + to.name() + " was expected");
  }
}

bool equal(const Type& type, const void* a, const void* b) {
  switch (type.kind) {
    case Kind::Bool:
    case Kind::Integer:
    case Kind::Enum: return std::memcmp(a, b, type.size) == 0;
    case Kind::Float: return equalAs<float>(a, b);
    case Kind::Double: return equalAs<double>(a, b);
    case Kind::Text: return equalAs<std::string>(a, b);
    case Kind::Bytes: return equalAs<engine::Bytes>(a, b);
    case Kind::Bools: return equalAs<std::vector<bool>>(a, b);
    case Kind::Table: return equalAs<LuaTable>(a, b);
    case Kind::Class: return equalAs<ClassRef>(a, b);
    case Kind::Value: return equalAs<client::Value>(a, b);
    case Kind::Args:
    case Kind::Rest: return equalAs<client::Args>(a, b);
    case Kind::Function: return equalAs<Handle>(a, b);
    case Kind::Record: return equalRecords(type, a, b);
    case Kind::List: return equalLists(type, a, b);
    case Kind::Map: return equalMaps(type, a, b);
    case Kind::Object:
    case Kind::Watched: {
      auto read = type.with<ReferenceOperations>().read;
      return read(a) == read(b);
    }
    case Kind::Callback: {
      auto body = type.with<CallbackOperations>().body;
      auto bodyA = body(a), bodyB = body(b);
      return bodyA == bodyB || (bodyA && bodyB && bodyA->same(*bodyB));
    }
    case Kind::Optional: {
      auto read = type.with<OptionalOperations>().read;
      const void *valueA = read(a), *valueB = read(b);
      return valueA && valueB ? equal(*type.element, valueA, valueB) : valueA == valueB;
    }
    default: return false;
  }
}

}  // namespace client::lua
