/*
 * Derives the names under which types and classes appear to Lua, by a fixed word for basic kinds
 * and by trimming the C++ type name for the rest.
 */
#include "client/core/lua/type.h"

namespace client::lua {

// The name of a tagged class in Lua: "Vorn.Game" for Tag<client::Vorn::Game>.
static std::string withoutTag(const std::type_info& tag) {
  std::string name = engine::typeName(tag);
  // Cuts "Tag<client::Vorn::Game>" to "client::Vorn::Game>", then drops the bracket. A space may
  // remain where the type name was written with one before the closing bracket.
  name = name.substr(name.find('<') + 1);
  name.pop_back();
  if (name.ends_with(' ')) name.pop_back();
  return nameInLua(std::move(name));
}

std::string Type::name() const {
  switch (kind) {
    case Kind::Bool: return "boolean";
    case Kind::Integer:
    case Kind::Float:
    case Kind::Double: return "number";
    case Kind::Text:
    case Kind::Literal:
    case Kind::Bytes: return "string";
    case Kind::List:
    case Kind::Bools:
    case Kind::Args:
    case Kind::Rest: return "list";
    case Kind::Map:
    case Kind::Table: return "table";
    case Kind::Callback:
    case Kind::Routine:
    case Kind::Function: return "function";
    case Kind::Class: return "class";
    case Kind::Value: return "value";
    case Kind::Optional: return element->name();
    default: return cls ? cls->name() : withoutTag(*cpp);
  }
}

static std::string replaceAll(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  // Goes on behind each match, so inserted text is not searched again. `from` must not be empty,
  // or the loop would not end.
  for (size_t at; (at = text.find(from)) != std::string_view::npos;) {
    result.append(text.substr(0, at)).append(to);
    text.remove_prefix(at + from.size());
  }
  return result.append(text);
}

std::string Class::name() const { return withoutTag(*tag); }

std::string nameInLua(std::string name) {
  // 8 is the length of "client::".
  if (name.starts_with("client::")) name.erase(0, 8);
  // Classes in an unnamed namespace, for one source file alone, get the name of the namespace
  // around it.
  return replaceAll(replaceAll(name, "(anonymous namespace)::", ""), "::", ".");
}

}  // namespace client::lua
