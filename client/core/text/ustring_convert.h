#pragma once
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/base/error.h"
#include "engine/math/math.h"

namespace client {

// Reads a whole text as a number with a fraction. None when it isn't one, or is too large or small.
std::optional<double> ReadFraction(const std::string& text);

// Turns the texts of configuration into values. A text that doesn't fit throws.
class UStringConvert {
 public:
  // Reads a number, a bool ("true" or "false") or a text.
  template <class T>
  static T StringToValue(const std::string& str);
  // Reads the parts of a list. Empty parts are skipped.
  template <class T>
  static std::vector<T> StringToValueList(const std::string& str, char separator);
  static std::vector<std::string> StringToStringList(const std::string& str, char separator);
  static std::string StringToString(const std::string& str);
  static bool StringToBool(const std::string& str);  // whether the number in the text is above 0
  static engine::Vec3 StringToVector3(const std::string& str, char separator);
  // The numbers that stand in braces, as in "deal {12.5} then {-3}".
  static std::vector<float> StringToCodeParams(const std::string& str);
  // Replaces written-out \n, \r and \t by the characters that they mean.
  static std::string ReplaceSpecialChar(const std::string& str);

  template <class T>
  static T IndexToEnum(int32_t index);
  template <class T>
  static T IndexToEnum(const std::string& index);
  template <class T>
  static T NameToEnum(const std::string& name);

 private:
  // Reads the one number in a text. None when it isn't of that type, or when there are more.
  template <class T>
  static std::optional<T> ReadNumber(std::string_view text);
};

template <class T>
std::optional<T> UStringConvert::ReadNumber(std::string_view text) {
  if constexpr (std::is_floating_point_v<T>) {
    std::optional<double> value = ReadFraction(std::string(text));
    if (!value || std::isinf(static_cast<T>(*value)) != std::isinf(*value)) return {};
    return static_cast<T>(*value);
  } else {
    T value{};
    auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (failure != std::errc() || end != text.data() + text.size()) return {};
    return value;
  }
}

template <class T>
T UStringConvert::StringToValue(const std::string& str) {
  if constexpr (std::is_same_v<T, std::string>) {
    return str;
  } else {
    constexpr auto blanks = " \t\r\n\v\f";
    size_t start = std::min(str.find_first_not_of(blanks), str.size());
    std::string_view text = std::string_view(str).substr(start);
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    if constexpr (std::is_same_v<T, bool>) {
      auto is = [&](std::string_view word) {
        return std::equal(text.begin(), text.end(), word.begin(), word.end(),
                          [](char a, char b) { return (a | 0x20) == b; });
      };
      if (is("true") || is("false")) return is("true");
    } else {
      if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
      if (std::optional<T> value = ReadNumber<T>(text)) return *value;
    }
    throw std::invalid_argument("Not a value of type " + engine::typeName(typeid(T)) + ": " + str);
  }
}

template <class T>
std::vector<T> UStringConvert::StringToValueList(const std::string& str, char separator) {
  std::vector<T> values;
  for (const std::string& part : StringToStringList(str, separator)) {
    values.push_back(StringToValue<T>(part));
  }
  return values;
}

template <class T>
T UStringConvert::IndexToEnum(int32_t index) {
  std::optional<T> member;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>([&](auto defined) {
    if (static_cast<int64_t>(defined.value) == index) member = defined.value;
  });
  if (member) return *member;
  throw std::invalid_argument("Enum " + engine::bareTypeName(typeid(T)) + " is not defined index " +
                              std::to_string(index));
}

template <class T>
T UStringConvert::IndexToEnum(const std::string& index) {
  return IndexToEnum<T>(StringToValue<int32_t>(index));
}

template <class T>
T UStringConvert::NameToEnum(const std::string& name) {
  if (auto value = engine::enumValue<T>(name)) return *value;
  throw std::invalid_argument("Enum " + engine::bareTypeName(typeid(T)) + " is not defined name " +
                              name);
}

}  // namespace client
