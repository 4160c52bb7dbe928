/*
 * Leaves the mesh empty and ignores both marks, so that changes of look ask for no new drawing.
 */
#include "client/ui/widgets/uempty_graph.h"

#include "engine/base/record.h"

namespace client {

void UEmptyGraph::markVertices() { LUA_METHOD(markVertices); }
void UEmptyGraph::markMaterial() { LUA_METHOD(markMaterial); }
void UEmptyGraph::buildMesh(engine::VertexHelper& mesh) { LUA_METHOD(buildMesh, mesh); }

REGISTER_TYPE(UEmptyGraph);

}  // namespace client
