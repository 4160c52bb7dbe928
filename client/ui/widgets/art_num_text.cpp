/*
 * Builds the mesh for numbers made of pictures and supplies a built-in material when the text has
 * none.
 */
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
  // Cuts toward zero: 2.7 becomes 2, and -2.7 becomes -2.
  addCharacters(mesh, std::trunc(lineSpacing()));
}

REGISTER_TYPE(ArtNumText);

}  // namespace client
