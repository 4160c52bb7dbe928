/*
 * Adds nothing to its mesh, so the graphic draws no picture.
 */
#include "client/ui/widgets/ubtn_area_graphic.h"

#include "engine/base/record.h"

namespace client {

void UBtnAreaGraphic::buildMesh(engine::VertexHelper& mesh) { LUA_METHOD(buildMesh, mesh); }

REGISTER_TYPE(UBtnAreaGraphic);

}  // namespace client
