#include "client/core/lua/type.h"

namespace client::lua {

std::string Type::name() const { return engine::typeName(*cpp); }

std::string Class::name() const {
  std::string name = engine::typeName(*tag);  // client::lua::Tag<client::Vorn::Game>
  name = name.substr(name.find('<') + 1);
  name.pop_back();
  if (name.ends_with(' ')) name.pop_back();
  return nameInLua(std::move(name));
}

std::string nameInLua(std::string name) {
  // Helpers of one source file read as members of its namespace.
  const std::string unnamed = "(anonymous namespace)::";
  for (size_t at; (at = name.find(unnamed)) != std::string::npos;) name.erase(at, unnamed.size());
  if (name.starts_with("client::")) name.erase(0, 8);
  for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, 1, '.');
  return name;
}

}  // namespace client::lua
