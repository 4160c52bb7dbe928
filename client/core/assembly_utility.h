#pragma once
#include "client/core/object.h"
#include "engine/base/types.h"

namespace client::Vorn::Utility {

// The registered classes of one module. Modules are told apart by their root namespace: "client",
// "engine".
struct Assembly {
  std::string name;
  std::vector<const engine::Type*> types;
};

// Finds classes by the module that they belong to. An attribute is a class or interface that the
// marked classes derive from.
class AssemblyUtility {
 public:
  static std::optional<Assembly> GetAssembly(const std::string& assemblyName);
  static std::vector<const engine::Type*> GetTypes(const std::string& assemblyName);
  // The classes below a parent, except those that bear its name.
  static std::vector<const engine::Type*> GetAssignableTypes(const std::string& assemblyName,
                                                             std::type_index parentType);
  static std::vector<const engine::Type*> GetAttributeTypes(const std::string& assemblyName,
                                                            std::type_index attributeType);
  // Those with the attribute and below the parent. With checkError, one that has the attribute
  // alone is an error.
  static std::vector<const engine::Type*> GetAssignableAttributeTypes(
      const std::string& assemblyName, std::type_index parentType, std::type_index attributeType,
      bool checkError);
};

}  // namespace client::Vorn::Utility
