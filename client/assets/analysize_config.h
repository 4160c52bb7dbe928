#pragma once
#include <string>
#include <vector>

#include "client/core/res_define.h"
#include "engine/assets/asset.h"

namespace client {

// A resource that has level-of-detail variants.
class ResMaker : public Object {
 public:
  std::string Name;
  bool IsMaker = false;
  std::string Tag;
  std::vector<std::string> LodTex;   // names of the resource's texture variants
  std::vector<std::string> LodMesh;  // names of the resource's mesh variants
  BOOST_DESCRIBE_CLASS(ResMaker, (Object), (Name, IsMaker, Tag, LodTex, LodMesh), (), ())
};

// Which resources have level-of-detail variants.
class AnalysizeConfig : public engine::Record {
 public:
  // Marks the resource of this name as one with variants and sets its tag; an unknown one is added
  // to the list.
  void Append(const std::string& name, const std::string& tag);
  void Remove(const std::string& name);
  bool IsExist(const std::string& name);
  Ref<ResMaker> GetResMaker(const std::string& name);
  std::vector<std::string> GetAllTags();

  std::vector<Ref<ResMaker>> ResMakerList;
  ResDefine::ResQuality ResQuality = ResDefine::Default_HD;
  BOOST_DESCRIBE_CLASS(AnalysizeConfig, (engine::Record), (ResMakerList, ResQuality), (), ())
};

}  // namespace client
