#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/property_block.h"
#include "engine/scene/transform.h"

namespace client {

// Copies of one mesh that are drawn together. Each list has one entry for each copy, in
// the order of `Keys`.
class DrawData : public Object {
 public:
  // Adds a copy, unless it is there already.
  void Add(int key, const Ref<engine::PropertyBlock>& block,
           const Ref<engine::Transform>& transform);
  void Remove(int key);

  // Puts the shader values of all copies into one block, with a list for each property.
  virtual Ref<engine::PropertyBlock> ConvertAllToMPB() = 0;
  // Puts the shader values of all copies into their block again after one copy has changed.
  virtual Ref<engine::PropertyBlock> ConvertToMPB(int key) = 0;
  // Looks up where the copies stand now.
  virtual const std::vector<engine::Mat4>& ConvertAllMatrix() = 0;

  // Sets a shader value of a copy. The rules write them so: block:SetNumber("_Speed", 1)
  static void SetNumber(const Ref<engine::PropertyBlock>& block, const std::string& name,
                        float value);

  std::string Tag;
  Ref<engine::Material> RenderMat;
  Ref<engine::Mesh> RenderMesh;
  std::vector<int> Keys;
  std::vector<Ref<engine::PropertyBlock>> RenderMPBlock;
  std::vector<Ref<engine::Transform>> TranDic;
  std::vector<engine::Mat4> TranMatrix;
  BOOST_DESCRIBE_CLASS(DrawData, (Object),
                       (Tag, RenderMat, RenderMesh, Keys, RenderMPBlock, TranDic, TranMatrix), (),
                       ())
};

}  // namespace client
