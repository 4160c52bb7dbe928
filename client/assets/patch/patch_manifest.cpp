/*
 * Reads and writes the list of files of one resource version and finds elements in it by path and
 * variant. Deserialize turns stored bytes into the element list and then has BuildLookups fill the
 * two maps that TryGetValue and GetDirectDependencies search. The maps don't follow later changes
 * to ElementList, so whoever changes it must call BuildLookups again.
 */
#include "client/assets/patch/patch_manifest.h"

#include "client/core/crypt.h"
#include "client/core/deciphered.h"
#include "client/core/game_define.h"
#include "client/core/res_define.h"
#include "client/core/text/json_helper.h"
#include "client/core/ufile.h"

namespace client::Vorn::Res::Patch {

PatchManifest::PatchManifest() {
  LUA_CONSTRUCTOR(PatchManifest);
  ElementList.reserve(15000);
  Elements.reserve(15000);
}

Ref<PatchManifest> PatchManifest::Deserialize(const Bytes& content, bool plan) {
  LUA_STATIC(PatchManifest, Deserialize, content, plan);
  const Bytes text = plan ? content : Deciphered(content);
  auto manifest = Utility::JsonHelper::ObjectFromJson<PatchManifest>(engine::asText(text));
  if (!manifest) throw engine::BadJson("The patch manifest is empty");
  manifest->BuildLookups();
  return manifest;
}

void PatchManifest::Serialize(const std::string& savePath, const Ref<PatchManifest>& obj,
                              bool plan) {
  LUA_STATIC(PatchManifest, Serialize, savePath, obj, plan);
  Bytes text = engine::toBytes(Utility::JsonHelper::ObjectToJson(*obj));
  // The same `plan` value must be used for reading, since Deserialize goes by the flag alone.
  UFile::CreateFile(savePath, plan ? text : Crypt::AESEncrypt(text, GameDefine::luaKey()));
}

bool PatchManifest::TryGetValue(const std::string& manifestPath, const std::string& variantName,
                                Out<Ref<PatchElement>> element) {
  LUA_METHOD(TryGetValue, manifestPath, variantName, element);
  Ref<PatchElement> found;
  if (auto variants = variantElements.find(manifestPath); variants != variantElements.end()) {
    for (const auto& variant : variants->second) {
      // A path with several variants needs an exact match, and the first one wins. Without a match
      // the answer is null and false, not the default variant.
      if (!found && variant->vn == variantName) found = variant;
    }
  } else if (auto only = Elements.find(manifestPath); only != Elements.end()) {
    found = only->second;
  }
  *element = found;
  return found != none;
}

std::vector<std::string> PatchManifest::GetDirectDependencies(const std::string& name) {
  LUA_METHOD(GetDirectDependencies, name);
  auto found = Elements.find(name);
  return found == Elements.end() ? std::vector<std::string>() : found->second->dep;
}

std::vector<int32_t> PatchManifest::GetAllDependencies(const std::string& name) {
  LUA_METHOD(GetAllDependencies, name);
  throw std::logic_error("not implemented");
}

void PatchManifest::BuildLookups() {
  LUA_METHOD(BuildLookups);
  const std::string defaultVariant =
      ResDefine::GetAssetBundleVariant(ResDefine::Default_HD).substr(1);
  Elements.clear();
  variantElements.clear();
  for (const Ref<PatchElement>& element : ElementList) {
    auto [known, isNew] = Elements.try_emplace(element->path, element);
    if (isNew) continue;
    auto& variants = variantElements[element->path];
    // The second element of a path also brings the first along, which so far stood only in
    // Elements. A path with the variants a and then b gets [a, b], and Elements switches to b if
    // that is the default.
    if (variants.empty()) variants.push_back(known->second);
    variants.push_back(element);
    if (element->vn == defaultVariant) known->second = element;
  }
}

}  // namespace client::Vorn::Res::Patch
