#pragma once
#include <array>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "engine/base/types.h"

// Described records as JSON and as stored fields.
//
// Stored are: numbers, bool, text, enums (as numbers; names are read too), records, lists and
// arrays of these, references to objects and assets (as names, see UseReferences), and counted
// records, which carry their class name when it isn't the declared one: {"class": "Cube", ...}.
// Fields of other kinds, such as maps and callbacks, are left out.
//
// A renamed field lists its older stored names inside its class:
//   static constexpr OlderName olderNames[] = {{"hitpoints", "health"}};
// Described fields that only the running program uses are listed the same way:
//   static constexpr std::string_view notStored[] = {"target"};
// Numbers that a field can't mean are listed there, too (engine/base/describe.h). Any other slip that
// nobody can have meant, though it can be read, is what a public method answers; empty for none:
//   std::string slip() const;
// A record whose stored form differs from the one in use has two public methods, which may
// run on a worker:
//   void beforeWrite() const;  // fills the stored fields, which are mutable for this
//   void afterRead();          // and takes them apart again
namespace engine {

struct OlderName {
  std::string_view old, present;
};

// Writes a record as compact JSON, with its fields in their stated order.
template <class T>
std::string toJson(const T& record);

// Reads a record from JSON. Unknown members are ignored, missing ones keep their default. The
// answer is a Ref for counted classes and an optional for all else; an empty text gives none. What
// is malformed or doesn't fit throws BadJson, which names the place.
template <class T>
auto fromJson(std::string_view text);

// Makes a class known by name, with its bases and stored fields. Used in the class's source file,
// in its namespace.
#define REGISTER_TYPE(Class) \
  [[maybe_unused]] static const bool registered##Class = ::engine::detail::registerType<Class>()

namespace detail {

template <class T>
struct IsReference : std::false_type {};
template <class T>
struct IsReference<Ref<T>> : std::true_type {};
template <class T>
struct IsReference<Weak<T>> : std::true_type {};
template <class T>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::true_type {};
template <class T>
struct IsArray : std::false_type {};
template <class T, size_t N>
struct IsArray<std::array<T, N>> : std::true_type {};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};

template <class Pointer>
struct MemberOwner;
template <class Owner, class Field>
struct MemberOwner<Field Owner::*const> {
  using type = Owner;
};

template <class T>
constexpr bool isStored() {
  if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string>) {
    return true;
  } else if constexpr (IsReference<T>::value || std::is_same_v<T, const JsonValue*>) {
    return true;
  } else if constexpr (IsList<T>::value || IsArray<T>::value || IsOptional<T>::value) {
    return isStored<typename T::value_type>();
  } else {
    return Described<T> && !std::is_base_of_v<Object, T>;
  }
}

template <class Owner>
constexpr bool isLeftOut(std::string_view name) {
  if constexpr (requires { Owner::notStored; }) {
    for (std::string_view one : Owner::notStored) {
      if (one == name) return true;
    }
  }
  return false;
}

// True for a class whose objects are stored as names, because they have a place of their own.
// Counted records that are no entities are written out where they are used.
template <class T>
inline constexpr bool isOwnPlace = std::is_base_of_v<Entity, T> || !std::is_base_of_v<Object, T>;

// Calls visit(name, field) for the fields that are stored.
template <class T, class Visitor>
void forEachStored(Visitor&& visit) {
  boost::mp11::mp_for_each<Fields<T>>([&](auto field) {
    using Field = std::remove_reference_t<decltype(std::declval<T&>().*field.pointer)>;
    if constexpr (!std::is_const_v<Field> && isStored<Field>()) {
      using Owner = typename MemberOwner<decltype(field.pointer)>::type;
      if constexpr (!isLeftOut<Owner>(decltype(field)::name)) visit(field);
    }
  });
}

// Writing records

void writeFloat(JsonWriter& out, float value);
void writeReference(JsonWriter& out, const Ref<Entity>& target);

template <class T>
void writeFields(JsonWriter& out, const T& record);
template <class T>
void writeCounted(JsonWriter& out, const Ref<T>& record);

template <class T>
void writeValue(JsonWriter& out, const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    out.Bool(value);
  } else if constexpr (std::is_enum_v<T>) {
    writeValue(out, static_cast<std::underlying_type_t<T>>(value));
  } else if constexpr (std::is_same_v<T, float>) {
    writeFloat(out, value);
  } else if constexpr (std::is_floating_point_v<T>) {
    if (!out.Double(value)) out.Null();  // not-a-number and infinity have no JSON
  } else if constexpr (std::is_unsigned_v<T>) {
    out.Uint64(value);
  } else if constexpr (std::is_arithmetic_v<T>) {
    out.Int64(value);
  } else if constexpr (std::is_same_v<T, std::string>) {
    out.String(value.data(), static_cast<rapidjson::SizeType>(value.size()));
  } else if constexpr (std::is_same_v<T, const JsonValue*>) {
    value ? void(value->Accept(out)) : void(out.Null());
  } else if constexpr (IsOptional<T>::value) {
    value ? writeValue(out, *value) : void(out.Null());
  } else if constexpr (IsList<T>::value || IsArray<T>::value) {
    out.StartArray();
    for (const typename T::value_type& item : value) writeValue(out, item);
    out.EndArray();
  } else if constexpr (!IsReference<T>::value) {
    out.StartObject();
    writeFields(out, value);
    out.EndObject();
  } else if constexpr (isOwnPlace<typename T::Target>) {
    writeReference(out, refCast<Entity>(Ref<typename T::Target>(value)));
  } else {
    writeCounted(out, Ref<typename T::Target>(value));
  }
}

template <class T>
void writeCounted(JsonWriter& out, const Ref<T>& record) {
  if (!record) {
    out.Null();
    return;
  }
  out.StartObject();
  if (typeid(*record) == typeid(T)) {
    if constexpr (Described<T>) writeFields(out, *record);
  } else {
    const Type& type = Type::mustFind(typeid(*record));
    out.Key("class");
    out.String(type.name.c_str());
    type.write(out, *record);
  }
  out.EndObject();
}

template <class T>
void writeFields(JsonWriter& out, const T& record) {
  if constexpr (requires { record.beforeWrite(); }) record.beforeWrite();
  forEachStored<T>([&](auto field) {
    out.Key(field.name);
    writeValue(out, record.*field.pointer);
  });
}

// Reading records

int64_t readInt(const JsonValue& in, int64_t lowest, int64_t highest, const JsonPlace& place);
uint64_t readUnsigned(const JsonValue& in, uint64_t highest, const JsonPlace& place);
double readDouble(const JsonValue& in, const JsonPlace& place);
std::string readText(const JsonValue& in, const JsonPlace& place);
Ref<Object> readReference(const JsonValue& in, Fits fits, const JsonPlace& place);
// The class that the JSON of a counted record names, if it does.
const Type* namedClass(const JsonValue& in, std::type_index base, const JsonPlace& place);
// Finds a field's member in the JSON of a record by its name, or by one of its older names. Mostly
// members come in the order in which they are asked for: `next` is where the next one should be.
const JsonValue* findMember(const JsonValue& in, JsonValue::ConstMemberIterator& next,
                            std::string_view name, const OlderName* older, size_t olderCount);
bool isByHand();  // whether an author hears what is noted here
int lostNames();  // how many references of his lead nowhere
// Whether a record is as he wrote it, if `lost` names were lost before. Else its slip only follows
// from what he has heard already.
bool isWhole(int lost);
// Tells the author of a hand-written file what is wrong at a place, when anything is.
void noteFault(const std::string& fault, const JsonPlace& place);
// Tells the author of a number beyond the limit of its field, if that has one.
void noteLimit(const JsonValue& in, const Limit* limit, const JsonPlace& place);
// Whether the JSON of a colour names red, green or blue, but no alpha.
bool lacksAlpha(const JsonValue& color);

template <class T>
void readItems(const JsonValue& in, T& list, const JsonPlace& place);
template <class T>
void readFields(const JsonValue& in, T& record, const JsonPlace& place);
template <class T>
Ref<T> readCounted(const JsonValue& in, const JsonPlace& place);

template <class T>
void readValue(const JsonValue& in, T& value, const JsonPlace& place) {
  if constexpr (std::is_same_v<T, const JsonValue*>) {
    value = &in;
    return;
  }
  if (in.IsNull()) {
    if constexpr (IsReference<T>::value || IsOptional<T>::value) value = T();
    return;
  }
  if constexpr (std::is_same_v<T, bool>) {
    if (!in.IsBool()) place.fail("not true or false");
    value = in.GetBool();
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (DescribedEnum<T>) {
      if (in.IsString()) {
        auto named = enumValue<T>({in.GetString(), in.GetStringLength()});
        if (!named) place.fail(std::string("unknown name ") + in.GetString());
        value = *named;
        return;
      }
    }
    std::underlying_type_t<T> number{};
    readValue(in, number, place);
    value = static_cast<T>(number);
    if constexpr (DescribedEnum<T>) {
      if (isByHand() && !hasValue<T>(static_cast<int64_t>(number)))
        noteFault(std::to_string(number) + " has no meaning", place);
    }
  } else if constexpr (std::is_floating_point_v<T>) {
    value = static_cast<T>(readDouble(in, place));
  } else if constexpr (std::is_unsigned_v<T>) {
    value = static_cast<T>(readUnsigned(in, std::numeric_limits<T>::max(), place));
  } else if constexpr (std::is_arithmetic_v<T>) {
    using Limits = std::numeric_limits<T>;
    value = static_cast<T>(readInt(in, Limits::min(), Limits::max(), place));
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = readText(in, place);
  } else if constexpr (IsOptional<T>::value) {
    readValue(in, value.emplace(), place);
  } else if constexpr (IsList<T>::value || IsArray<T>::value) {
    readItems(in, value, place);
  } else if constexpr (std::is_class_v<T> && !IsReference<T>::value) {
    readFields(in, value, place);
  } else if constexpr (!IsReference<T>::value) {
    // Fields that hold JSON as it is were read further up.
  } else if constexpr (isOwnPlace<typename T::Target>) {
    using Target = typename T::Target;
    value = refCast<Target>(readReference(in, &fits<Target>, place));
  } else {
    value = readCounted<typename T::Target>(in, place);
  }
}

template <class T>
void readItems(const JsonValue& in, T& list, const JsonPlace& place) {
  if (!in.IsArray()) place.fail("not a list");
  if constexpr (IsArray<T>::value) {
    if (in.Size() != list.size()) place.fail("needs " + std::to_string(list.size()) + " items");
  } else {
    list.assign(in.Size(), typename T::value_type());
  }
  for (rapidjson::SizeType i = 0; i < in.Size(); ++i) {
    typename T::value_type item{};
    readValue(in[i], item, place.item(static_cast<int>(i)));
    list[i] = std::move(item);
  }
}

template <class T>
void readFields(const JsonValue& in, T& record, const JsonPlace& place) {
  if (!in.IsObject()) place.fail("not an object");
  JsonValue::ConstMemberIterator next = in.MemberBegin();
  int lost = 0;
  if constexpr (requires { record.slip(); }) lost = lostNames();
  forEachStored<T>([&](auto field) {
    const OlderName* older = nullptr;
    size_t olderCount = 0;
    using Owner = typename MemberOwner<decltype(field.pointer)>::type;
    if constexpr (requires { Owner::olderNames; }) {
      older = std::data(Owner::olderNames);
      olderCount = std::size(Owner::olderNames);
    }
    const JsonValue* member = findMember(in, next, field.name, older, olderCount);
    if (!member) return;
    const JsonPlace at = place.member(field.name);
    readValue(*member, record.*field.pointer, at);
    if constexpr (requires { Owner::limits; }) noteLimit(*member, limitOf<Owner>(field.name), at);
  });
  if constexpr (requires { record.makeOpaque(); }) {
    if (lacksAlpha(in)) record.makeOpaque();
  }
  if constexpr (requires { record.slip(); }) {
    if (isWhole(lost)) noteFault(record.slip(), place);
  }
  if constexpr (requires { record.afterRead(); }) record.afterRead();
}

template <class T>
Ref<T> readCounted(const JsonValue& in, const JsonPlace& place) {
  if (const Type* type = namedClass(in, typeid(T), place)) {
    Ref<Object> made = type->make();
    type->read(in, *made, place);
    return refCast<T>(made);
  }
  if constexpr (std::is_default_constructible_v<T> && Described<T>) {
    Ref<T> made = New<T>();
    readFields(in, *made, place);
    return made;
  } else {
    place.fail("names no class");
  }
}

// Copying records

template <class T>
void copyFields(const T& from, T& to, const Remap& remap);
template <class T>
Ref<T> copyCounted(const Ref<T>& from, const Remap& remap);

template <class T>
void copyValue(const T& from, T& to, const Remap& remap) {
  if constexpr (IsList<T>::value || IsArray<T>::value) {
    if constexpr (IsList<T>::value) to.assign(from.size(), typename T::value_type());
    for (size_t i = 0; i < from.size(); ++i) {
      typename T::value_type item{};
      copyValue<typename T::value_type>(from[i], item, remap);
      to[i] = std::move(item);
    }
  } else if constexpr (IsOptional<T>::value) {
    to.reset();
    if (from) copyValue(*from, to.emplace(), remap);
  } else if constexpr (!IsReference<T>::value) {
    if constexpr (std::is_class_v<T> && !std::is_same_v<T, std::string>) {
      copyFields(from, to, remap);
    } else {
      to = from;
    }
  } else if constexpr (isOwnPlace<typename T::Target>) {
    using Target = typename T::Target;
    Ref<Target> target = from;
    to = target ? refCast<Target>(remap(refCast<Object>(target))) : Ref<Target>();
  } else {
    to = copyCounted(Ref<typename T::Target>(from), remap);
  }
}

template <class T>
void copyFields(const T& from, T& to, const Remap& remap) {
  if constexpr (requires { from.beforeWrite(); }) from.beforeWrite();
  forEachStored<T>([&](auto field) { copyValue(from.*field.pointer, to.*field.pointer, remap); });
  if constexpr (requires { to.afterRead(); }) to.afterRead();
}

template <class T>
Ref<T> copyCounted(const Ref<T>& from, const Remap& remap) {
  if (!from) return none;
  if constexpr (std::is_default_constructible_v<T> && Described<T>) {
    if (typeid(*from) == typeid(T)) {
      Ref<T> made = New<T>();
      copyFields(*from, *made, remap);
      return made;
    }
  }
  const Type& type = Type::mustFind(typeid(*from));
  Ref<Object> made = type.make();
  type.copy(*from, *made, remap);
  return refCast<T>(made);
}

// Registering classes

template <class T>
void addBases(std::vector<std::type_index>& bases) {
  if constexpr (boost::describe::has_describe_bases<T>::value) {
    using Direct = boost::describe::describe_bases<T, boost::describe::mod_any_access>;
    boost::mp11::mp_for_each<Direct>([&](auto base) {
      using Base = typename decltype(base)::type;
      bases.push_back(typeid(Base));
      addBases<Base>(bases);
    });
  }
}

template <class T>
Ref<Object> makeObject() {
  if constexpr (std::is_default_constructible_v<T>) return New<T>();
  throw Error(typeName(typeid(T)) + " can't be made by name");
}

template <class T>
bool registerType() {
  static_assert(Described<T>, "Only described classes can be registered");
  std::vector<std::type_index> bases;
  addBases<T>(bases);
  Type::add({
      .name = {},
      .fullName = {},
      .index = typeid(T),
      .size = sizeof(T),
      .bases = std::move(bases),
      .make = &makeObject<T>,
      .write = [](JsonWriter& out,
                  const Object& from) { writeFields(out, dynamic_cast<const T&>(from)); },
      .read = [](const JsonValue& in, Object& to,
                 const JsonPlace& place) { readFields(in, dynamic_cast<T&>(to), place); },
      .copy =
          [](const Object& from, Object& to, const Remap& remap) {
            copyFields(dynamic_cast<const T&>(from), dynamic_cast<T&>(to), remap);
          },
  });
  return true;
}

}  // namespace detail

template <class T>
std::string toJson(const T& record) {
  rapidjson::StringBuffer text;
  JsonWriter out(text);
  if constexpr (std::is_base_of_v<Object, T>) {
    out.StartObject();
    detail::writeFields(out, record);
    out.EndObject();
  } else {
    detail::writeValue(out, record);
  }
  return {text.GetString(), text.GetSize()};
}

template <class T>
auto fromJson(std::string_view text) {
  if constexpr (std::is_base_of_v<Object, T>) {
    if (text.empty()) return Ref<T>();
    JsonDocument document = parseJson(text);
    return document.IsNull() ? Ref<T>() : detail::readCounted<T>(document, {});
  } else {
    if (text.empty()) return std::optional<T>();
    JsonDocument document = parseJson(text);
    if (document.IsNull()) return std::optional<T>();
    std::optional<T> record(std::in_place);
    detail::readValue(document, *record, {});
    return record;
  }
}

}  // namespace engine
