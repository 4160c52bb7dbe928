#pragma once
#include "engine/graphics/camera.h"

namespace client {

// Battles, the city's editor, the endless land and the tutorial look at the world with cameras of their own, from
// near.
bool IsSeenFromNear();

// The camera by whose height things show in detail or coarsely.
engine::Ref<engine::Camera> DetailCamera();

// Where such a camera stands. Nothing while the world's own looks, which tells its height by
// EEventType::OnCameraLodChange, or while heights don't count.
struct NearHeight {
  float height;
  float share;  // of the way of the world's camera, 0 at its lowest height
};
std::optional<NearHeight> HeightFromNear();

}  // namespace client
