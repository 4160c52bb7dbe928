#include "client/ui/widgets/art_num_text.h"

#include <cmath>

#include "client/ui/widgets/ubuiltin_material.h"

namespace client {

Ref<engine::Material> ArtNumText::material() const {
  LUA_GET(material);
  Ref<engine::Material> own = PictureText::material();
  return own ? own : Vorn::UI::UBuiltinMaterial::defaultBuiltinGraphicMaterial();
}

void ArtNumText::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  if (!font()) return;
  engine::Vec2 offset = roundingOffset();
  bool spreads = offset == engine::Vec2();
  float room = std::trunc(lineSpacing());
  std::vector<engine::UiVertex> corners = characterQuads();
  for (size_t i = 0; i + 3 < corners.size(); i += 4) {
    engine::Vec3 move{offset.x, offset.y, 0};
    if (spreads) move.x = (i / 4 + 1) * room;
    for (size_t k = i; k < i + 4; ++k) corners[k].position += move;
    mesh.addQuad({corners[i], corners[i + 1], corners[i + 2], corners[i + 3]});
  }
}

REGISTER_TYPE(ArtNumText);

}  // namespace client
