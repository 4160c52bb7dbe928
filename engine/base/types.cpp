/*
 * Keeps one record for each registered class and finds it by type index, full name or bare name.
 * Type::add derives both names from the C++ name, refuses clashes and stores the record, and the
 * lookups hand out pointers into that registry. liveObjects filters the live entities through the
 * same records.
 */
#include "engine/base/types.h"

#include <algorithm>
#include <map>
#include <unordered_map>

namespace engine {
namespace {

struct Registry {
  // Owns the records. Map nodes never move, so byIndex and callers can keep pointers while more
  // classes are added.
  std::map<std::string, Type, std::less<>> byFullName;
  std::unordered_map<std::type_index, const Type*> byIndex;
  std::unordered_map<std::string, std::type_index> byName;
};

Registry& registry() {
  // Made on first use and never destroyed, so registering works in any order of static
  // initialisation.
  static auto* one = new Registry;
  return *one;
}

std::string rootOf(const std::string& name) { return name.substr(0, name.find("::")); }

// Throws when a second class takes a name that content knows. A program may name some of its
// classes alike, in namespaces of its own, but none like those of the client.
void refuseSecond(const std::string& name, std::type_index type) {
  // The first holder of a name stays. "game::shop::Button" and "game::ui::Button" share the root
  // "game" and pass, while "engine::Button" and "game::Button" throw.
  auto [first, isNew] = registry().byName.emplace(name, type);
  if (isNew || rootOf(typeName(first->second)) == rootOf(typeName(type))) return;
  throw Error("Two classes are called " + name + ": " + typeName(first->second) + " and " +
              typeName(type) + ". Give yours another name");
}

}  // namespace

bool Type::below(std::type_index base) const {
  return std::find(bases.begin(), bases.end(), base) != bases.end();
}

const Type* Type::find(std::string_view name) {
  const auto& types = registry().byFullName;
  if (auto exact = types.find(name); exact != types.end()) return &exact->second;
  // A bare name that several classes share goes to the first full name in order: "shop.Button"
  // before "ui.Button".
  for (const auto& [fullName, type] : types) {
    if (type.name == name) return &type;
  }
  return nullptr;
}

const Type* Type::find(std::type_index index) {
  auto found = registry().byIndex.find(index);
  return found == registry().byIndex.end() ? nullptr : found->second;
}

const Type& Type::mustFind(std::type_index index) {
  if (const Type* type = find(index)) return *type;
  throw Error("The class " + typeName(index) + " isn't registered");
}

std::vector<const Type*> Type::allBelow(std::type_index base) {
  std::vector<const Type*> result;
  for (const auto& [fullName, type] : registry().byFullName) {
    if (type.below(base)) result.push_back(&type);
  }
  return result;
}

void Type::add(Type type) {
  // A class "game::shop::Button" is known as "shop.Button"; the engine's own names keep their root.
  std::string full = typeName(type.index);
  if (size_t root = full.find("::"); root != full.npos && !full.starts_with("engine::")) {
    full.erase(0, root + 2);
  }
  for (size_t at; (at = full.find("::")) != full.npos;) full.replace(at, 2, ".");
  type.name = full.substr(full.rfind('.') + 1);
  type.fullName = full;
  // Comes before the insertion, so a refused class leaves the other two maps untouched.
  refuseSecond(type.name, type.index);
  auto [place, fresh] = registry().byFullName.insert_or_assign(full, std::move(type));
  registry().byIndex[place->second.index] = &place->second;
}

std::vector<Ref<Entity>> liveObjects(const Type& type) {
  std::vector<Ref<Entity>> found = liveEntities();
  std::erase_if(found, [&](const Ref<Entity>& entity) {
    const Type* own = Type::of(*entity);
    // The class itself is matched by address, so `type` must be the registry's own record, not a
    // copy. Entities of unregistered classes drop out.
    return !own || (own != &type && !own->below(type.index));
  });
  return found;
}

}  // namespace engine
