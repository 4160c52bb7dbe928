#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/object.h"
#include "engine/base/record.h"

namespace client::Vorn::Utility {

// The JSON form of records, lists and text tables. Lists stand in an object as its one member
// "Items", and a table is a list of objects with "Key" and "Value".
class JsonHelper {
 public:
  template <class T>
  struct Wrapper {
    std::vector<T> Items;
    BOOST_DESCRIBE_CLASS(Wrapper, (), (Items), (), ())
  };
  struct DictionaryWrapper {
    std::string Key;
    std::string Value;
    BOOST_DESCRIBE_CLASS(DictionaryWrapper, (), (Key, Value), (), ())
  };

  template <class T>
  static std::string ObjectToJson(const T& obj) {
    return engine::toJson(obj);
  }
  // Reads an object from JSON. None for an empty text; damaged text throws.
  template <class T>
  static auto ObjectFromJson(std::string_view json) {
    return engine::fromJson<T>(json);
  }

  template <class T>
  static std::string ArrayToJson(const std::vector<T>& array) {
    return ObjectToJson(Wrapper<T>{array});
  }
  template <class T>
  static std::vector<T> ArrayFromJson(const std::string& json) {
    return ObjectFromJson<Wrapper<T>>(json).value_or(Wrapper<T>()).Items;
  }

  static std::string DictionaryToJson(const OrderedMap<std::string, std::string>& dictionary);
  static OrderedMap<std::string, std::string> DictionaryFromJson(const std::string& json);
};

}  // namespace client::Vorn::Utility
