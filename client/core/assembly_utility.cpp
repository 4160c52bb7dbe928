/*
 * Looks up registered classes by namespace and narrows them down by parent or attribute.
 * GetAssembly scans the registry, GetTypes remembers its results, and the other queries filter the
 * list that GetTypes returns.
 */
#include "client/core/assembly_utility.h"

#include "engine/base/log.h"

namespace client::Vorn::Utility {
namespace {

using Types = std::vector<const engine::Type*>;

// The names are compared without their namespace, so a class below the parent that shares its bare
// name elsewhere is left out too.
bool IsBelow(const engine::Type& type, std::type_index parent) {
  return type.below(parent) && type.name != engine::bareTypeName(parent);
}

}  // namespace

std::optional<Assembly> AssemblyUtility::GetAssembly(const std::string& assemblyName) {
  LUA_STATIC(AssemblyUtility, GetAssembly, assemblyName);
  Assembly assembly{assemblyName, {}};
  for (const engine::Type* type : engine::Type::allBelow(typeid(Object))) {
    // The added "::" keeps "client" from matching a namespace such as "client2", while nested ones
    // such as "client::GameAction" still count.
    if (engine::typeName(type->index).starts_with(assemblyName + "::")) {
      assembly.types.push_back(type);
    }
  }
  if (assembly.types.empty()) return {};
  return assembly;
}

Types AssemblyUtility::GetTypes(const std::string& assemblyName) {
  LUA_STATIC(AssemblyUtility, GetTypes, assemblyName);
  static std::map<std::string, Types> cache;
  if (auto known = cache.find(assemblyName); known != cache.end()) return known->second;
  // Only a list that was found is kept: an unknown name is searched for and warned about at each
  // call. Classes registered after the first success don't appear in later answers.
  if (auto assembly = GetAssembly(assemblyName)) return cache[assemblyName] = assembly->types;
  engine::Log::warning("Not found assembly : " + assemblyName);
  return {};
}

Types AssemblyUtility::GetAssignableTypes(const std::string& assemblyName,
                                          std::type_index parentType) {
  LUA_STATIC(AssemblyUtility, GetAssignableTypes, assemblyName, parentType);
  Types types = GetTypes(assemblyName);
  // GetTypes returns a copy, so erasing here leaves its cache whole.
  std::erase_if(types, [&](const engine::Type* type) { return !IsBelow(*type, parentType); });
  return types;
}

Types AssemblyUtility::GetAttributeTypes(const std::string& assemblyName,
                                         std::type_index attributeType) {
  LUA_STATIC(AssemblyUtility, GetAttributeTypes, assemblyName, attributeType);
  Types types = GetTypes(assemblyName);
  // Unlike IsBelow, this keeps a class that derives from the attribute and shares its name.
  std::erase_if(types, [&](const engine::Type* type) { return !type->below(attributeType); });
  return types;
}

Types AssemblyUtility::GetAssignableAttributeTypes(const std::string& assemblyName,
                                                   std::type_index parentType,
                                                   std::type_index attributeType, bool checkError) {
  LUA_STATIC(AssemblyUtility, GetAssignableAttributeTypes, assemblyName, parentType, attributeType,
             checkError);
  Types types;
  for (const engine::Type* type : GetAttributeTypes(assemblyName, attributeType)) {
    // A class fails this test either because it isn't below the parent or because it bears the
    // parent's name. The branch below tells the two apart: the parent itself and its namesakes are
    // passed over quietly, and the first class that really lacks the parent throws, so no partial
    // list is returned.
    if (IsBelow(*type, parentType)) {
      types.push_back(type);
    } else if (checkError && type->index != parentType && !type->below(parentType)) {
      throw engine::Error("class " + type->fullName + " must inherit from " +
                          engine::bareTypeName(parentType) + ".");
    }
  }
  return types;
}

}  // namespace client::Vorn::Utility
