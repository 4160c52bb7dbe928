/*
 * Turns configuration texts into values together with the templates of the header. ReadFraction
 * parses fractions for them and answers none on bad text, which StringToValue turns into an
 * exception. StringToStringList does the splitting for value lists and so for vectors.
 */
#include "client/core/text/ustring_convert.h"

#include <boost/algorithm/string/replace.hpp>

#include "client/core/text/pattern.h"

namespace client {

// The libraries of phones have no std::from_chars for fractions.
std::optional<double> ReadFraction(const std::string& text) {
  // strtod also takes blanks and signs before the number, and hexadecimal ones.
  bool isPlain = text.find_first_of("xX") == text.npos && text.find_first_of(" \t+") != 0;
  // From an empty text strtod reads nothing and stops at its end, which would pass the last test
  // as 0.
  if (text.empty() || !isPlain) return {};
  char* end = nullptr;
  errno = 0;
  double value = std::strtod(text.c_str(), &end);
  // ERANGE may also come with a tiny but usable value such as 1e-310, so only 0 and infinity are
  // refused: 1e-400 and 1e999 give none.
  bool isOutOfRange = errno == ERANGE && (value == 0 || std::isinf(value));
  if (isOutOfRange || end != text.c_str() + text.size()) return {};
  return value;
}

std::vector<std::string> UStringConvert::StringToStringList(const std::string& str,
                                                            char separator) {
  LUA_STATIC(UStringConvert, StringToStringList, str, separator);
  std::vector<std::string> parts;
  for (size_t at = 0; at < str.size();) {
    // "a,,b" gives "a" at 0, an empty part at 2 that is skipped, and "b" at 3, where the size
    // stands in for npos.
    size_t end = std::min(str.find(separator, at), str.size());
    if (end > at) parts.push_back(str.substr(at, end - at));
    at = end + 1;
  }
  return parts;
}

std::string UStringConvert::StringToString(const std::string& str) {
  LUA_STATIC(UStringConvert, StringToString, str);
  return str;
}

bool UStringConvert::StringToBool(const std::string& str) {
  LUA_STATIC(UStringConvert, StringToBool, str);
  // Only whole numbers are read, so "true" throws here.
  return StringToValue<int32_t>(str) > 0;
}

engine::Vec3 UStringConvert::StringToVector3(const std::string& str, char separator) {
  LUA_STATIC(UStringConvert, StringToVector3, str, separator);
  auto values = StringToValueList<float>(str, separator);
  // Fewer than three parts throw std::out_of_range; further ones are read but not used.
  return {values.at(0), values.at(1), values.at(2)};
}

std::vector<float> UStringConvert::StringToCodeParams(const std::string& str) {
  LUA_STATIC(UStringConvert, StringToCodeParams, str);
  static const Pattern number(R"(\{[-+]?[0-9]+\.?[0-9]*\})", Pattern::AnyCase);
  std::vector<float> numbers;
  for (const std::string& found : number.FindAll(str)) {
    // Cuts off the braces: "{12.5}" becomes "12.5".
    numbers.push_back(StringToValue<float>(found.substr(1, found.size() - 2)));
  }
  return numbers;
}

std::string UStringConvert::ReplaceSpecialChar(const std::string& str) {
  LUA_STATIC(UStringConvert, ReplaceSpecialChar, str);
  std::string result = str;
  boost::replace_all(result, "\\n", "\n");
  boost::replace_all(result, "\\r", "\r");
  boost::replace_all(result, "\\t", "\t");
  return result;
}

}  // namespace client
