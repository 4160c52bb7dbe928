/*
 * Cuts and compares texts by bytes and changes their case, leaving placeholders to FormatText and
 * the digit test to a Pattern. The case methods for whole texts and for CharToLower and
 * CharToUpper share one pair of tables, filled from ToLowerFastIf and ToUpperFastIf at first use,
 * so those two must not read the tables themselves. Substring and TrimString share one search and
 * give back the whole text when it finds nothing.
 */
#include "client/core/text/ustring.h"

#include <array>

#include "client/core/text/pattern.h"
#include "client/core/text/text_format.h"

namespace client {
namespace {

struct Letters {
  std::array<char, 128> lower;
  std::array<char, 128> upper;

  Letters() {
    for (char16_t c = 0; c < 128; ++c) {
      lower[c] = static_cast<char>(UString::ToLowerFastIf(c));
      upper[c] = static_cast<char>(UString::ToUpperFastIf(c));
    }
  }
};

const Letters& Tables() {
  // A function's static is built once, even when several threads get here first together.
  // InitLetters only moves that cost to an earlier moment.
  static const Letters tables;
  return tables;
}

std::string Mapped(std::string text, const std::array<char, 128>& table) {
  for (char& c : text) {
    // Bytes from 128 up belong to longer UTF-8 characters and stay as they are, which also keeps
    // the index inside the table.
    if (static_cast<uint8_t>(c) < 128) c = table[c];
  }
  return text;
}

size_t Find(const std::string& content, const std::string& key, bool firstMatch) {
  // Otherwise an empty key would be found at the start, or at the end for the last match, and a
  // cut there could leave nothing.
  if (key.empty()) return std::string::npos;
  return firstMatch ? content.find(key) : content.rfind(key);
}

}  // namespace

std::string UString::Format(const std::string& format, const Rest& args) {
  LUA_STATIC(UString, Format, format, args);
  if (format.empty()) throw std::invalid_argument("The format is empty");
  return FormatText(format, args);
}

bool UString::StartWithStr(const std::string& str, const std::string& compareStr) {
  LUA_STATIC(UString, StartWithStr, str, compareStr);
  return str.starts_with(compareStr);
}

bool UString::EndWithStr(const std::string& str, const std::string& compareStr) {
  LUA_STATIC(UString, EndWithStr, str, compareStr);
  // An empty ending fits even an empty text, which the size test below would refuse.
  if (compareStr.empty()) return true;
  return str.size() > compareStr.size() && str.ends_with(compareStr);
}

std::string UString::ToLowerFast(const std::string& str) {
  LUA_STATIC(UString, ToLowerFast, str);
  return Mapped(str, Tables().lower);
}

std::string UString::ToUpperFast(const std::string& str) {
  LUA_STATIC(UString, ToUpperFast, str);
  return Mapped(str, Tables().upper);
}

char16_t UString::CharToLower(char16_t c) {
  LUA_STATIC(UString, CharToLower, c);
  // Throws std::out_of_range for a character above 127, which ToLowerFastIf would return
  // unchanged.
  return Tables().lower.at(c);
}

char16_t UString::CharToUpper(char16_t c) {
  LUA_STATIC(UString, CharToUpper, c);
  return Tables().upper.at(c);
}

char16_t UString::ToLowerFastIf(char16_t c) {
  LUA_STATIC(UString, ToLowerFastIf, c);
  return c >= 'A' && c <= 'Z' ? c + 32 : c;
}

char16_t UString::ToUpperFastIf(char16_t c) {
  LUA_STATIC(UString, ToUpperFastIf, c);
  return c >= 'a' && c <= 'z' ? c - 32 : c;
}

void UString::InitLetters() {
  LUA_STATIC(UString, InitLetters);
  Tables();
}

std::string UString::Substring(const std::string& content, const std::string& key, bool includeKey,
                               bool firstMatch) {
  LUA_STATIC(UString, Substring, content, key, includeKey, firstMatch);
  size_t at = Find(content, key, firstMatch);
  if (at == std::string::npos) return content;
  // For "a/b/c" and the key "/", the first match without the key gives "b/c", the last one with it
  // "/c".
  return content.substr(includeKey ? at : at + key.size());
}

std::string UString::TrimString(const std::string& content, const std::string& key, bool includeKey,
                                bool firstMatch) {
  LUA_STATIC(UString, TrimString, content, key, includeKey, firstMatch);
  size_t at = Find(content, key, firstMatch);
  if (at == std::string::npos) return content;
  return content.substr(0, includeKey ? at + key.size() : at);
}

std::string UString::RemoveFirstChar(const std::string& str) {
  LUA_STATIC(UString, RemoveFirstChar, str);
  size_t next = 1;
  // Skips the other bytes of the first character.
  while (next < str.size() && (str[next] & 0xC0) == 0x80) ++next;
  // On an empty text substr(1) would throw.
  return str.empty() ? str : str.substr(next);
}

bool UString::IsNumber(const std::string& content) {
  LUA_STATIC(UString, IsNumber, content);
  // Needs at least one digit, so an empty text is no number, and neither is "-1" or "1.5".
  static const Pattern digits(R"(\d+)");
  return digits.MatchesWhole(content);
}

}  // namespace client
