#include "client/core/lua/type.h"

namespace client::lua {

std::string Type::name() const { return engine::typeName(*cpp); }

static std::string replaceAll(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  for (size_t at; (at = text.find(from)) != std::string_view::npos;) {
    result.append(text.substr(0, at)).append(to);
    text.remove_prefix(at + from.size());
  }
  return result.append(text);
}

std::string Class::name() const {
  std::string name = engine::typeName(*tag);  // client::lua::Tag<client::Vorn::Game>
  name = name.substr(name.find('<') + 1);
  name.pop_back();
  if (name.ends_with(' ')) name.pop_back();
  return nameInLua(std::move(name));
}

std::string nameInLua(std::string name) {
  if (name.starts_with("client::")) name.erase(0, 8);
  // Helpers of one source file read as members of its namespace.
  return replaceAll(replaceAll(name, "(anonymous namespace)::", ""), "::", ".");
}

}  // namespace client::lua
