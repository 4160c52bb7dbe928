#pragma once
#include <boost/describe.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Fields and names are described once, beside the declaration:
//
//   struct Point { int x = 0, y = 0; };
//   BOOST_DESCRIBE_STRUCT(Point, (), (x, y))
//
// An enum whose members count from 0 is described by its very definition:
//
//   BOOST_DEFINE_ENUM_CLASS(Size, Small, Large)   outside of classes
//   DEFINE_NESTED_ENUM(Size, Small, Large)        inside
#define DEFINE_NESTED_ENUM(Enum, ...) \
  enum class Enum { __VA_ARGS__ };    \
  BOOST_DESCRIBE_NESTED_ENUM(Enum, __VA_ARGS__)

// One Boost description takes at most 52 names. These two take several groups of names and give the
// same kind of description. DESCRIBE_LONG stands inside the class, DESCRIBE_LONG_ENUM after the
// enum:
//
//   struct Many { int a = 0, b = 0; DESCRIBE_LONG(Many, (), (a), (b)) };
//   DESCRIBE_LONG_ENUM(Colour, (Red, Green), (Blue))
#define DESCRIBE_LONG(Type, Bases, ...)                                                         \
  BOOST_DESCRIBE_MAYBE_UNUSED friend BOOST_DESCRIBE_BASES_(Type BOOST_DESCRIBE_PP_UNPACK Bases) \
      BOOST_DESCRIBE_MAYBE_UNUSED friend auto                                                   \
      boost_public_member_descriptor_fn(Type**) {                                               \
    return boost::describe::detail::member_descriptor_fn_impl<boost::describe::mod_public>(     \
        0 DESCRIBE_GROUPS(BOOST_DESCRIBE_MEMBER_IMPL, Type, __VA_ARGS__));                      \
  }                                                                                             \
  BOOST_DESCRIBE_MAYBE_UNUSED friend BOOST_DESCRIBE_PROTECTED_MEMBERS_(Type)                    \
      BOOST_DESCRIBE_MAYBE_UNUSED friend BOOST_DESCRIBE_PRIVATE_MEMBERS_(Type)

#define DESCRIBE_LONG_ENUM(Enum, ...)                         \
  static_assert(std::is_enum_v<Enum>);                        \
  BOOST_DESCRIBE_MAYBE_UNUSED BOOST_DESCRIBE_ENUM_BEGIN(Enum) \
      DESCRIBE_GROUPS(BOOST_DESCRIBE_ENUM_ENTRY, Enum, __VA_ARGS__) BOOST_DESCRIBE_ENUM_END(Enum)

// One description may hold up to four groups of names, 208 names in all.
#define DESCRIBE_GROUPS(Entry, T, G, ...) \
  DESCRIBE_GROUP(Entry, T, G) __VA_OPT__(DESCRIBE_GROUPS2(Entry, T, __VA_ARGS__))
#define DESCRIBE_GROUPS2(Entry, T, G, ...) \
  DESCRIBE_GROUP(Entry, T, G) __VA_OPT__(DESCRIBE_GROUPS3(Entry, T, __VA_ARGS__))
#define DESCRIBE_GROUPS3(Entry, T, G, ...) \
  DESCRIBE_GROUP(Entry, T, G) __VA_OPT__(DESCRIBE_GROUP(Entry, T, __VA_ARGS__))
#define DESCRIBE_GROUP(Entry, T, G) DESCRIBE_NAMES(Entry, T BOOST_DESCRIBE_PP_UNPACK G)
#define DESCRIBE_NAMES(...) BOOST_DESCRIBE_PP_FOR_EACH(__VA_ARGS__)

namespace engine {

template <class T>
concept Described = boost::describe::has_describe_members<T>::value;
template <class T>
concept DescribedEnum = boost::describe::has_describe_enumerators<T>::value;

// All described data members of a type, base first, each group in its stated order: public ones,
// which Lua sees too, then protected and private ones, which are only stored.
template <class T>
using Fields = boost::describe::describe_members<T, boost::describe::mod_any_access |
                                                        boost::describe::mod_inherited>;

// Calls visit(name, field) for each described field of the record.
template <class T, class Visitor>
void forEachField(T& record, Visitor&& visit) {
  boost::mp11::mp_for_each<Fields<std::remove_const_t<T>>>(
      [&](auto field) { visit(field.name, record.*field.pointer); });
}

// The name of an enum's value, or the number as text when the enum has no member of this value.
template <DescribedEnum E>
std::string enumName(E value) {
  std::string name;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto member) {
    if (name.empty() && member.value == value) name = member.name;
  });
  return name.empty() ? std::to_string(static_cast<std::underlying_type_t<E>>(value)) : name;
}

template <DescribedEnum E>
std::optional<E> enumValue(std::string_view name) {
  std::optional<E> value;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto member) {
    if (!value && name == member.name) value = member.value;
  });
  return value;
}

// Whether a number is one of an enum's values, or several of them at once if they are flags.
bool meansOne(int64_t number, const std::vector<int64_t>& values);
template <DescribedEnum E>
bool hasValue(int64_t number) {
  std::vector<int64_t> values;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>(
      [&](auto member) { values.push_back(static_cast<int64_t>(member.value)); });
  return meansOne(number, values);
}

// What a number can mean. A class lists its fields that have such limits, and whoever writes another
// number into a file or a table of the rules is told:
//   static constexpr Limit limits[] = {{"volume", 0, 1}, {"rate", 0}, {"lifetime", aboveZero}};
struct Limit {
  std::string_view field;
  double lowest = 0, highest = std::numeric_limits<double>::infinity();

  // What is wrong with a number; empty when nothing is.
  std::string faultOf(double number) const;
};
inline constexpr double aboveZero = std::numeric_limits<double>::min();

// The limits of a field that the class itself declares; null when it has none.
template <class Owner>
constexpr const Limit* limitOf(std::string_view field) {
  if constexpr (requires { Owner::limits; }) {
    for (const Limit& limit : Owner::limits) {
      if (limit.field == field) return &limit;
    }
  }
  return nullptr;
}

}  // namespace engine
