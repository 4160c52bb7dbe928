#pragma once
#include "client/core/game_define.h"
#include "engine/ui/vertex_helper.h"

namespace client::Vorn::UI {

// Whether an image is gray. The materials of the user interface leave the colour out where vertices
// have this second texture coordinate. An image that never was gray costs nothing.
struct GrayMark {
  void Set(bool gray) { state_ = gray ? 1 : 2; }
  void Write(engine::VertexHelper& mesh) {
    if (state_ == 0) return;
    engine::Vec2 mark = state_ == 1 ? GameDefine::UIGrayUV1 : engine::Vec2();
    for (engine::UiVertex& vertex : mesh.vertices()) vertex.uv[1] = mark;
    state_ &= 1;
  }
  BOOST_DESCRIBE_CLASS(GrayMark, (), (), (), (state_))

 private:
  // Whether the graphic is gray: 0 never, 1 now, 2 normal again from the next mesh on.
  uint8_t state_ = 0;
};

}  // namespace client::Vorn::UI
