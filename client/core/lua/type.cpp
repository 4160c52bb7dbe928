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

static std::mutex filling;

const std::vector<Field>& fieldsOf(const Type& record) {
  std::lock_guard lock(filling);
  if (!record.cls->fields) record.describe(*record.cls);
  return *record.cls->fields;
}

const std::vector<Constant>& constantsOf(const Type& enumeration) {
  static const std::vector<Constant> noNames;
  std::lock_guard lock(filling);
  if (!enumeration.cls->constants && enumeration.describe) enumeration.describe(*enumeration.cls);
  return enumeration.cls->constants ? *enumeration.cls->constants : noNames;
}

}  // namespace client::lua
