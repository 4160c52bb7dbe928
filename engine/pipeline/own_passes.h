#pragma once
#include "engine/pipeline/render_feature.h"

namespace engine {

// Adds what every camera draws by itself, beside the passes of features and attached buffers.
void addOwnPasses(PassList& passes, const Ref<FrameData>& frame);

}  // namespace engine
