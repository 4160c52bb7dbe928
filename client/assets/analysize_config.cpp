/*
 * Keeps a list of resources and finds them by exact name, walking it from the front. Append looks
 * a name up before adding it, so it never lists one twice, and lookups return the listed object
 * itself, so changes to it show in the list.
 */
#include "client/assets/analysize_config.h"

namespace client {

void AnalysizeConfig::Append(const std::string& name, const std::string& tag) {
  LUA_METHOD(Append, name, tag);
  Ref<ResMaker> known = GetResMaker(name);
  if (known) {
    known->IsMaker = true;
  } else {
    known = New<ResMaker>();
    known->Name = name;
    ResMakerList.push_back(known);
  }
  known->Tag = tag;
}

void AnalysizeConfig::Remove(const std::string& name) {
  LUA_METHOD(Remove, name);
  std::erase_if(ResMakerList, [&](const auto& maker) { return maker->Name == name; });
}

bool AnalysizeConfig::IsExist(const std::string& name) {
  LUA_METHOD(IsExist, name);
  return GetResMaker(name) != none;
}

Ref<ResMaker> AnalysizeConfig::GetResMaker(const std::string& name) {
  LUA_METHOD(GetResMaker, name);
  for (const auto& maker : ResMakerList) {
    if (maker->Name == name) return maker;
  }
  return none;
}

std::vector<std::string> AnalysizeConfig::GetAllTags() {
  LUA_METHOD(GetAllTags);
  std::vector<std::string> tags;
  for (const auto& maker : ResMakerList) {
    // Tags come in list order, and one shared by two resources appears twice.
    if (!maker->Tag.empty()) tags.push_back(maker->Tag);
  }
  return tags;
}

REGISTER_TYPE(AnalysizeConfig);
LUA_EXPOSE(ResMaker);

}  // namespace client
