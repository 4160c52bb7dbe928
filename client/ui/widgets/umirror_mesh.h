#pragma once
#include <vector>

#include "client/core/object.h"
#include "client/ui/widgets/inative_size.h"
#include "engine/base/describe.h"
#include "engine/ui/image.h"

namespace client::Vorn::UI::Effects {

// Draws a symmetric picture from its half or quarter: the picture shrinks into the left or lower
// part of the rectangle, and mirrored copies fill the rest. In a tiled image every other tile is
// mirrored.
class UMirrorMesh : public engine::MeshEffect, public INativeSize {
 public:
  DEFINE_NESTED_ENUM(MirrorType, Horizontal, Vertical, Quarter)

  // Sets the mirror effect of a graphic: 0 takes it away, 1 to 3 set its type.
  static void ApplyGraphicMirrorStyle(int m_Mirror, const Ref<engine::SceneObject>& target);

  MirrorType mirrorType() const;
  void mirrorType(MirrorType type);
  // Whether the mirrored copy is turned on the other axis, too. Doesn't count for quarters and
  // tiles.
  bool isReversed() const;
  void isReversed(bool reversed);
  Ref<engine::Transform> rectTransform() const;

  void modifyMesh(engine::VertexHelper& mesh) override;
  void SetNativeSize(float width, float height) override;
  BOOST_DESCRIBE_CLASS(UMirrorMesh, (engine::MeshEffect), (), (), (m_MirrorType, m_IsReversed))

 private:
  using Vertices = std::vector<engine::UiVertex>;

  void Squeeze(Vertices& vertices, const engine::Rect& rect, const engine::Vec4& border) const;
  void Mirror(Vertices& vertices, const engine::Rect& rect) const;
  void MirrorTiles(Vertices& vertices, const engine::Rect& rect, const engine::Image& image) const;

  MirrorType m_MirrorType = MirrorType::Horizontal;
  bool m_IsReversed = false;
};

}  // namespace client::Vorn::UI::Effects
