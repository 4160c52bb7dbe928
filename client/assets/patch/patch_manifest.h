#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "client/assets/patch/patch_element.h"

namespace client::Vorn::Res::Patch {

// The files of one resource version.
class PatchManifest : public Object {
 public:
  PatchManifest();

  // Reads a stored manifest: JSON, enciphered with the content key unless `plan` is set.
  static Ref<PatchManifest> Deserialize(const Bytes& content, bool plan);

  static void Serialize(const std::string& savePath, const Ref<PatchManifest>& obj, bool plan);
  // Fills the two lookups below from ElementList.
  void BuildLookups();

  // Finds the element of a path and variant. A path with a single element has it for every variant.
  bool TryGetValue(const std::string& manifestPath, const std::string& variantName,
                   Out<Ref<PatchElement>> element);
  std::vector<std::string> GetDirectDependencies(const std::string& name);
  // Always throws, since a manifest only knows direct dependencies. The method is there for rules
  // that replace it.
  std::vector<int32_t> GetAllDependencies(const std::string& name);

  int32_t ResourceVersion = 0;
  std::vector<Ref<PatchElement>> ElementList;
  // One element for each path: the default variant where a path has several, else the first.
  std::unordered_map<std::string, Ref<PatchElement>> Elements;
  // All elements of those paths that have several variants.
  std::unordered_map<std::string, std::vector<Ref<PatchElement>>> variantElements;
  BOOST_DESCRIBE_CLASS(PatchManifest, (Object),
                       (ResourceVersion, ElementList, Elements, variantElements), (), ())
};

}  // namespace client::Vorn::Res::Patch
