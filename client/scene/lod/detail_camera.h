#pragma once
#include "engine/graphics/camera.h"

namespace client {

// The camera by whose height things show in detail or coarsely.
engine::Ref<engine::Camera> DetailCamera();

}  // namespace client
