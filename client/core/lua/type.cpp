#include "client/core/lua/type.h"

#include <mutex>

namespace client::lua {

std::string Type::name() const { return engine::typeName(*cpp); }

std::string Class::name() const {
  std::string name = engine::typeName(*tag);  // client::lua::Tag<client::Vorn::Game>
  name = name.substr(name.find('<') + 1);
  name.pop_back();
  if (name.starts_with("client::")) name.erase(0, 8);
  for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
  return name;
}

const std::vector<Field>& fieldsOf(const Type& record) {
  static std::mutex filling;
  std::lock_guard lock(filling);
  if (!record.cls->fields) record.describe(*record.cls);
  return *record.cls->fields;
}

}  // namespace client::lua
