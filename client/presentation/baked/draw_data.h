#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/property_block.h"
#include "engine/scene/transform.h"

namespace client {

// Copies of one mesh that are drawn together. All lists have a place for each, in the order of their keys.
class DrawData : public Object {
 public:
  void Add(int key, const Ref<engine::PropertyBlock>& block,
           const Ref<engine::Transform>& transform);  // unless it is there
  void Remove(int key);

  // The shader values of all in one block, a list for each property.
  virtual Ref<engine::PropertyBlock> ConvertAllToMPB() = 0;
  virtual Ref<engine::PropertyBlock> ConvertToMPB(int key) = 0;  // after a change of this one
  // Where they stand now.
  virtual const std::vector<engine::Mat4>& ConvertAllMatrix() = 0;

  // The rules write the values of a copy: block:SetNumber("_Speed", 1)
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
