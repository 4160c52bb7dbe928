#pragma once
#include <vector>

#include "client/core/collections/ordered_map.h"
#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/property_block.h"
#include "engine/scene/transform.h"

namespace client {

// Copies of one mesh that are drawn together. Each has a key, under which its shader values and its place
// stand; both tables have the same keys in the same order.
class DrawData : public Object {
 public:
  // One block with the values of all, a list for each property. Another copy's list has the same order as
  // the matrices.
  virtual Ref<engine::PropertyBlock> ConvertAllToMPB() = 0;
  virtual Ref<engine::PropertyBlock> ConvertToMPB(int key) = 0;  // after a change of this one
  // Where they stand now.
  virtual const std::vector<engine::Mat4>& ConvertAllMatrix() = 0;

  std::string Tag;
  Ref<engine::Material> RenderMat;
  Ref<engine::Mesh> RenderMesh;
  OrderedMap<int, Ref<engine::PropertyBlock>> RenderMPBlock;
  OrderedMap<int, Ref<engine::Transform>> TranDic;
  std::vector<engine::Mat4> TranMatrix;
  BOOST_DESCRIBE_CLASS(DrawData, (Object),
                       (Tag, RenderMat, RenderMesh, RenderMPBlock, TranDic, TranMatrix), (), ())
};

}  // namespace client
