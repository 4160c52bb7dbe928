#pragma once
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/entity.h"
#include "engine/base/json.h"

namespace engine {

// What is known of a class at run time. A class is registered with REGISTER_TYPE(Class) in
// its source file.
struct Type {
  std::string name;  // name of the class without namespaces: "Button"
  // The class's full name: "Shop.Button", without the game's own root namespace.
  std::string fullName;
  std::type_index index;
  size_t size;                         // size of an object in bytes, without what it holds
  std::vector<std::type_index> bases;  // all described bases and interfaces, nearest first

  // Makes a new object of the class with its defaults. Throws when the constructor needs arguments.
  Ref<Object> (*make)();
  // Functions that write, read and copy the stored fields of an object of exactly this class.
  void (*write)(JsonWriter& out, const Object& from);  // writes into the JSON object that is open
  void (*read)(const JsonValue& in, Object& to, const JsonPlace& place);
  void (*copy)(const Object& from, Object& to, const Remap& remap);

  bool below(std::type_index base) const;

  // Finds a registered class by bare or full name, or nothing.
  static const Type* find(std::string_view name);
  static const Type* find(std::type_index index);
  // Finds a registered class, and throws when there is none.
  static const Type& mustFind(std::type_index index);
  // The registered class of an object, or nothing.
  static const Type* of(const Object& object) { return find(typeid(object)); }
  // All registered classes below a base, by full name.
  static std::vector<const Type*> allBelow(std::type_index base);
  static void add(Type type);
};

// All live objects of this class and of those below it, by id.
std::vector<Ref<Entity>> liveObjects(const Type& type);

}  // namespace engine
