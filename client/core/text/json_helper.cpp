/*
 * Writes a table of texts as JSON by hand, entry by entry, and reads it back through the record
 * reader and DictionaryWrapper. The member names written here must therefore stay equal to the
 * fields of Wrapper and DictionaryWrapper.
 */
#include "client/core/text/json_helper.h"

namespace client::Vorn::Utility {

std::string JsonHelper::DictionaryToJson(const OrderedMap<std::string, std::string>& dictionary) {
  LUA_STATIC(JsonHelper, DictionaryToJson, dictionary);
  rapidjson::StringBuffer text;
  engine::JsonWriter out(text);
  auto write = [&](const std::string& value) {
    out.String(value.data(), static_cast<rapidjson::SizeType>(value.size()));
  };
  out.StartObject();
  out.Key("Items");
  out.StartArray();
  for (const auto& [key, value] : dictionary) {
    out.StartObject();
    out.Key("Key");
    write(key);
    out.Key("Value");
    write(value);
    out.EndObject();
  }
  out.EndArray();
  out.EndObject();
  return {text.GetString(), text.GetSize()};
}

OrderedMap<std::string, std::string> JsonHelper::DictionaryFromJson(const std::string& json) {
  LUA_STATIC(JsonHelper, DictionaryFromJson, json);
  OrderedMap<std::string, std::string> dictionary;
  // An empty text gives an empty table, and a key that occurs twice takes its last value.
  for (const auto& item : ArrayFromJson<DictionaryWrapper>(json)) dictionary[item.Key] = item.Value;
  return dictionary;
}

}  // namespace client::Vorn::Utility
