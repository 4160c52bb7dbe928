#pragma once
#include "engine/graphics/camera.h"

namespace client {

// Battles, the city's editor and the endless land look at the world with cameras of their own, from near.
bool IsSeenFromNear();

// The camera by whose height things show in detail or coarsely.
engine::Ref<engine::Camera> DetailCamera();

}  // namespace client
