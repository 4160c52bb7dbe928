#pragma once
#include "engine/graphics/mesh.h"

namespace client {

// Fills a mesh with a part of a flat ring, from its end back to the x axis. `angle` is
// in radians. `uv` spreads a picture over the whole disc; `uv2` runs along the ring,
// and from its inner rim to the outer one.
void MakeRing(engine::Mesh& mesh, float radius, float innerRadius, float angle, float height,
              int segments);

}  // namespace client
