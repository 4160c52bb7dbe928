#pragma once
#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace client {

// The bones that a mesh was made for, stored beside its model.
class SkinnedMeshRendererData : public engine::Asset {
 public:
  std::string rootBoneName;
  engine::Box localBounds;
  std::vector<std::string> boneNames;
  BOOST_DESCRIBE_CLASS(SkinnedMeshRendererData, (engine::Asset),
                       (rootBoneName, localBounds, boneNames), (), ())
};

}  // namespace client
