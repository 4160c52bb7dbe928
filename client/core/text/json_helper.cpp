#include "client/core/text/json_helper.h"

namespace client::Vorn::Utility {

std::string JsonHelper::DictionaryToJson(const OrderedMap<std::string, std::string>& dictionary) {
  LUA_STATIC(JsonHelper, DictionaryToJson, dictionary);
  Wrapper<DictionaryWrapper> all;
  all.Items.reserve(dictionary.size());
  for (const auto& [key, value] : dictionary) all.Items.push_back({key, value});
  return ObjectToJson(all);
}

OrderedMap<std::string, std::string> JsonHelper::DictionaryFromJson(const std::string& json) {
  LUA_STATIC(JsonHelper, DictionaryFromJson, json);
  OrderedMap<std::string, std::string> dictionary;
  for (const auto& item : ArrayFromJson<DictionaryWrapper>(json)) dictionary[item.Key] = item.Value;
  return dictionary;
}

}  // namespace client::Vorn::Utility
