#pragma once
#include <optional>

#include "client/core/crypt.h"
#include "client/core/object.h"
#include "client/core/res_define.h"
#include "client/core/text/ustring_convert.h"
#include "engine/device/prefs.h"

namespace client {

// The engine's stored settings with more kinds of values: bools as 1 or 0, enums by name, lists as
// one text with commas. A value that is set is saved at once, unless its method says otherwise.
class UPlayerPrefs : public engine::Prefs {
 public:
  static bool HasKey(const std::string& key);
  static int GetInt(const std::string& key, std::optional<int> defaultValue = 0);
  static float GetFloat(const std::string& key, std::optional<float> defaultValue = 0);
  static std::string GetString(const std::string& key, const std::string& defaultValue = "");
  static void SetInt(const std::string& key, int value);
  static void SetFloat(const std::string& key, float value);
  static void SetString(const std::string& key, const std::string& value);

  static void SetBool(const std::string& key, bool value);
  static bool GetBool(const std::string& key, bool defaultValue);

  // Stores an enum by its name. Reading a name that the enum doesn't know throws.
  template <class E>
  static void SetEnum(const std::string& key, E value) {
    SetString(key, engine::enumName(value));
  }
  template <class E>
  static E GetEnum(const std::string& key, E defaultValue) {
    return UStringConvert::NameToEnum<E>(GetString(key, engine::enumName(defaultValue)));
  }
  // The enum is set, but not saved yet.
  template <class E>
  static void PlayerSetEnum(const std::string& key, E value) {
    setText(key, engine::enumName(value));
  }
  template <class E>
  static E PlayerGetEnum(const std::string& key, E defaultValue) {
    return GetEnum(key, defaultValue);
  }
  // Reads an enum that was stored as an int. Answers false, and leaves `value` as it is, when there
  // is none.
  template <class E>
  static bool TryGetInt2Enum(const std::string& key, E& value) {
    if (!has(key)) return false;
    value = static_cast<E>(GetInt(key, static_cast<int>(value)));
    return true;
  }
  static void SetResQuality(const std::string& key, ResDefine::ResQuality value);
  static ResDefine::ResQuality GetResQuality(const std::string& key,
                                             ResDefine::ResQuality defaultValue);

  template <class T>
  static void setList(const std::string& key, const std::vector<T>& list) {
    SetString(key, Crypt::ConcatString(list, ","));
  }
  template <class T>
  static std::vector<T> GetList(const std::string& key);
  static void SetIntList(const std::string& key, const std::vector<int32_t>& list);
  static void SetLongList(const std::string& key, const std::vector<int64_t>& list);
  static void SetFloatList(const std::string& key, const std::vector<float>& list);
  // Stored lists, which reach Lua as tables.
  static std::vector<int32_t> GetLuaIntTable(const std::string& key);
  static std::vector<int64_t> GetLuaLongTable(const std::string& key);
  static std::vector<float> GetLuaFloatTable(const std::string& key);

  static void ClearAll();  // all settings are cleared, but that isn't saved yet
  BOOST_DESCRIBE_CLASS(UPlayerPrefs, (engine::Prefs), (), (), ())
};

template <class T>
std::vector<T> UPlayerPrefs::GetList(const std::string& key) {
  std::vector<T> list;
  std::string text = GetString(key);
  for (size_t at = 0; !text.empty() && at <= text.size();) {
    size_t end = std::min(text.find(',', at), text.size());
    list.push_back(UStringConvert::StringToValue<T>(text.substr(at, end - at)));
    at = end + 1;
  }
  return list;
}

}  // namespace client
