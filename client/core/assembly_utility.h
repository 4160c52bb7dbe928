#pragma once
#include "client/core/object.h"
#include "engine/base/types.h"

namespace client::Vorn::Utility {

// The registered classes of one module. Modules are told apart by their root namespace, such as
// "client" or "engine".
struct Assembly {
  std::string name;
  std::vector<const engine::Type*> types;
};

// Finds classes by the module that they belong to. An attribute is a class or interface that marks
// the classes which derive from it.
class AssemblyUtility {
 public:
  static std::optional<Assembly> GetAssembly(const std::string& assemblyName);
  static std::vector<const engine::Type*> GetTypes(const std::string& assemblyName);
  // The classes below a parent, except those that bear the parent's name.
  static std::vector<const engine::Type*> GetAssignableTypes(const std::string& assemblyName,
                                                             std::type_index parentType);
  static std::vector<const engine::Type*> GetAttributeTypes(const std::string& assemblyName,
                                                            std::type_index attributeType);
  // The classes that have the attribute and derive from the parent. With `checkError`, a class that
  // only has the attribute is an error.
  static std::vector<const engine::Type*> GetAssignableAttributeTypes(
      const std::string& assemblyName, std::type_index parentType, std::type_index attributeType,
      bool checkError);
};

}  // namespace client::Vorn::Utility
