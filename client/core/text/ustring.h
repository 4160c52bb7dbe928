#pragma once
#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace client {

// Text helpers for hot paths such as asset names. They compare bytes and change the case of ASCII
// letters only.
class UString {
 public:
  // Fills placeholders such as "{0}" and "{1}", as `FormatText` does. An empty format is an error.
  static std::string Format(const std::string& format, const Rest& args);

  static bool StartWithStr(const std::string& str, const std::string& compareStr);
  // Whether a text ends with another one. False for equal texts, unlike `StartWithStr`.
  static bool EndWithStr(const std::string& str, const std::string& compareStr);

  static std::string ToLowerFast(const std::string& str);
  static std::string ToUpperFast(const std::string& str);
  // The lower or upper case of a character up to 127, found by table.
  static char16_t CharToLower(char16_t c);
  static char16_t CharToUpper(char16_t c);
  static char16_t ToLowerFastIf(char16_t c);
  static char16_t ToUpperFastIf(char16_t c);
  // Builds the tables of letters, which otherwise happens at their first use.
  static void InitLetters();

  // The text from the first or last place of the key on; the whole text when the key isn't there.
  static std::string Substring(const std::string& content, const std::string& key, bool includeKey,
                               bool firstMatch);
  // The text up to the first or last place of the key.
  static std::string TrimString(const std::string& content, const std::string& key, bool includeKey,
                                bool firstMatch);
  static std::string RemoveFirstChar(const std::string& str);
  // Whether the text has nothing but digits, of any script.
  static bool IsNumber(const std::string& content);
};

}  // namespace client
