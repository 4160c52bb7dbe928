/*
 * Reads and writes settings by key on top of engine::Prefs. The setters for ints, floats and texts
 * change the stored value and then call save. Bools, enums and lists are first turned into an int
 * or a text and pass through those setters, so they need no save of their own. The getters take
 * the same way back, and a default goes through the same conversion as a stored value.
 */
#include "client/core/uplayer_prefs.h"

#include <array>
#include <charconv>
#include <cmath>

namespace client {
namespace {

// The shortest text that reads as this very number again.
std::string ExactText(float number) {
  // Infinities and NaN have no digits to shorten, so they keep the spelling that ToText gives
  // them.
  if (!std::isfinite(number)) return ToText(number);
  std::array<char, 32> text{};
  // to_chars writes no closing zero, so the text is built from its begin and the end that to_chars
  // returns. 0.1f becomes "0.1".
  return {text.data(), std::to_chars(text.data(), text.data() + text.size(), number).ptr};
}

}  // namespace

bool UPlayerPrefs::HasKey(const std::string& key) {
  LUA_STATIC(UPlayerPrefs, HasKey, key);
  return has(key);
}

int UPlayerPrefs::GetInt(const std::string& key, std::optional<int> defaultValue) {
  LUA_STATIC(UPlayerPrefs, GetInt, key, defaultValue);
  // A caller may pass an empty optional; that counts as a default of 0.
  return getInt(key, defaultValue.value_or(0));
}

float UPlayerPrefs::GetFloat(const std::string& key, std::optional<float> defaultValue) {
  LUA_STATIC(UPlayerPrefs, GetFloat, key, defaultValue);
  return getFloat(key, defaultValue.value_or(0));
}

std::string UPlayerPrefs::GetString(const std::string& key, const std::string& defaultValue) {
  LUA_STATIC(UPlayerPrefs, GetString, key, defaultValue);
  return getText(key, defaultValue);
}

void UPlayerPrefs::SetInt(const std::string& key, int value) {
  LUA_STATIC(UPlayerPrefs, SetInt, key, value);
  setInt(key, value);
  save();
}

void UPlayerPrefs::SetFloat(const std::string& key, float value) {
  LUA_STATIC(UPlayerPrefs, SetFloat, key, value);
  setFloat(key, value);
  save();
}

void UPlayerPrefs::SetString(const std::string& key, const std::string& value) {
  LUA_STATIC(UPlayerPrefs, SetString, key, value);
  setText(key, value);
  save();
}

void UPlayerPrefs::SetBool(const std::string& key, bool value) {
  LUA_STATIC(UPlayerPrefs, SetBool, key, value);
  SetInt(key, value ? 1 : 0);
}

bool UPlayerPrefs::GetBool(const std::string& key, bool defaultValue) {
  LUA_STATIC(UPlayerPrefs, GetBool, key, defaultValue);
  // Any stored int but 0 reads as true, so a stored 2 does too.
  return GetInt(key, defaultValue ? 1 : 0) != 0;
}

void UPlayerPrefs::SetResQuality(const std::string& key, ResDefine::ResQuality value) {
  LUA_STATIC(UPlayerPrefs, SetResQuality, key, value);
  SetEnum(key, value);
}

ResDefine::ResQuality UPlayerPrefs::GetResQuality(const std::string& key,
                                                  ResDefine::ResQuality defaultValue) {
  LUA_STATIC(UPlayerPrefs, GetResQuality, key, defaultValue);
  return GetEnum(key, defaultValue);
}

void UPlayerPrefs::SetIntList(const std::string& key, const std::vector<int32_t>& list) {
  LUA_STATIC(UPlayerPrefs, SetIntList, key, list);
  setList(key, list);
}

void UPlayerPrefs::SetLongList(const std::string& key, const std::vector<int64_t>& list) {
  LUA_STATIC(UPlayerPrefs, SetLongList, key, list);
  setList(key, list);
}

void UPlayerPrefs::SetFloatList(const std::string& key, const std::vector<float>& list) {
  LUA_STATIC(UPlayerPrefs, SetFloatList, key, list);
  // The texts need their full size beforehand, because transform only assigns through the iterator
  // and adds no elements.
  std::vector<std::string> texts(list.size());
  std::ranges::transform(list, texts.begin(), &ExactText);
  setList(key, texts);
}

std::vector<int32_t> UPlayerPrefs::GetLuaIntTable(const std::string& key) {
  LUA_STATIC(UPlayerPrefs, GetLuaIntTable, key);
  // GetList cuts the stored text at its commas. A key without a value gives the empty default text
  // and so an empty list, while "5," gives two pieces, the second of them empty.
  return GetList<int32_t>(key);
}

std::vector<int64_t> UPlayerPrefs::GetLuaLongTable(const std::string& key) {
  LUA_STATIC(UPlayerPrefs, GetLuaLongTable, key);
  return GetList<int64_t>(key);
}

std::vector<float> UPlayerPrefs::GetLuaFloatTable(const std::string& key) {
  LUA_STATIC(UPlayerPrefs, GetLuaFloatTable, key);
  return GetList<float>(key);
}

void UPlayerPrefs::ClearAll() {
  LUA_STATIC(UPlayerPrefs, ClearAll);
  removeAll();
}

}  // namespace client
