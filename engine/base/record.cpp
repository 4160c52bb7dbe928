/*
 * Does the parts of writing and reading records as JSON that need no template. The templates in
 * record.h choose by a field's type and call in here for single values, references and class
 * names. When a record is read, findMember first picks each field's JSON, then a reader checks it.
 * Misfits go to place.fail, and the readers count on that not returning.
 */
#include "engine/base/record.h"

#include "engine/base/unread_members.h"

namespace engine::detail {

// Infinity and not-a-number become null, which readValue skips, so such a field keeps its default
// when read back.
void writeFloat(JsonWriter& out, float value) {
  if (!std::isfinite(value)) {
    out.Null();
    return;
  }
  // Writes the shortest text that reads back as this very float.
  char text[32];
  auto end = std::to_chars(text, text + sizeof text, value).ptr;
  out.RawValue(text, end - text, rapidjson::kNumberType);
}

void writeReference(JsonWriter& out, const Ref<Entity>& target) {
  if (!target) {
    out.Null();
    return;
  }
  writeValue(out, target->name());
}

// Below 9e15 a double still holds whole numbers exactly, so the cast loses nothing and can't
// overflow. 3.0 gives 3, while 3.5 fails.
int64_t readInt(const JsonValue& in, int64_t lowest, int64_t highest, const JsonPlace& place) {
  int64_t value;
  if (in.IsInt64()) {
    value = in.GetInt64();
  } else if (in.IsDouble() && std::abs(in.GetDouble()) < 9e15 &&
             std::trunc(in.GetDouble()) == in.GetDouble()) {
    value = static_cast<int64_t>(in.GetDouble());  // a whole number may be written as "3.0"
  } else {
    place.fail(in.IsUint64() ? "out of range" : "not a whole number");
  }
  if (value < lowest || value > highest) place.fail("out of range");
  return value;
}

// Negative numbers and doubles take the way through readInt: -1 is out of range there, 3.0 gives
// 3.
uint64_t readUnsigned(const JsonValue& in, uint64_t highest, const JsonPlace& place) {
  uint64_t value =
      in.IsUint64() ? in.GetUint64() : static_cast<uint64_t>(readInt(in, 0, INT64_MAX, place));
  if (value > highest) place.fail("out of range");
  return value;
}

double readDouble(const JsonValue& in, const JsonPlace& place) {
  if (!in.IsNumber()) place.fail("not a number");
  noteNumber(in.GetDouble(), place);
  return in.GetDouble();
}

std::string readText(const JsonValue& in, const JsonPlace& place) {
  if (!in.IsString()) place.fail("not a text");
  return {in.GetString(), in.GetStringLength()};
}

// An empty text means no reference and isn't noted as lost. An unknown name is noted, but reading
// goes on with none.
Ref<Object> readReference(const JsonValue& in, Fits fits, const JsonPlace& place) {
  std::string name = readText(in, place);
  if (name.empty()) return none;
  Ref<Object> found = UseReferences::find(name, fits);
  if (!found) noteLost(name, place);
  return found;
}

const Type* namedClass(const JsonValue& in, std::type_index base, const JsonPlace& place) {
  if (!in.IsObject()) place.fail("not an object");
  auto member = in.FindMember("class");
  if (member == in.MemberEnd()) return nullptr;
  noteRead(in, &member->value);
  std::string name = readText(member->value, place.member("class"));
  const Type* type = Type::find(name);
  if (!type) place.fail("unknown class " + name);
  if (type->index != base && !type->below(base)) place.fail(name + " is no " + bareTypeName(base));
  return type;
}

namespace {

// `next` moves only on a match. With fields a, b, c and members a, c, the search for b fails and
// leaves `next` at c, which then matches at once.
const JsonValue* lookUp(const JsonValue& in, JsonValue::ConstMemberIterator& next,
                        std::string_view name, const OlderName* older, size_t olderCount) {
  bool isNext = next != in.MemberEnd() && next->name.GetStringLength() == name.size() &&
                name == next->name.GetString();
  if (isNext) return &(next++)->value;
  auto find = [&](std::string_view text) -> const JsonValue* {
    auto size = static_cast<rapidjson::SizeType>(text.size());
    auto member = in.FindMember(JsonValue(rapidjson::StringRef(text.data(), size)));
    return member == in.MemberEnd() ? nullptr : &member->value;
  };
  const JsonValue* member = find(name);
  if (!member && name.ends_with('_'))
    member = find(name.substr(0, name.size() - 1));  // a private field, stored without its "_"
  // `present` must be the field's name in the class, with its "_" if it has one.
  for (size_t i = 0; i < olderCount && !member; ++i) {
    if (older[i].present == name) member = find(older[i].old);
  }
  return member;
}

}  // namespace

const JsonValue* findMember(const JsonValue& in, JsonValue::ConstMemberIterator& next,
                            std::string_view name, const OlderName* older, size_t olderCount) {
  const JsonValue* member = lookUp(in, next, name, older, olderCount);
  noteRead(in, member);
  return member;
}

// A null member counts as missing, as it does in readValue. The caller must have checked that
// `color` is an object.
bool lacksAlpha(const JsonValue& color) {
  auto has = [&](const char* name) {
    auto member = color.FindMember(name);
    return member != color.MemberEnd() && !member->value.IsNull();
  };
  return !has("a") && (has("r") || has("g") || has("b"));
}

}  // namespace engine::detail
