#pragma once
#include "engine/graphics/camera.h"

namespace client {

// Whether a camera other than the world's looks at the world. Battles, the city's editor,
// the endless land and the tutorial have cameras of their own, which look from near.
bool IsSeenFromNear();

// The camera by whose height things show in detail or coarsely.
engine::Ref<engine::Camera> DetailCamera();

// The height of a camera that looks from near. None while the world's own camera looks,
// which tells its height by EEventType::OnCameraLodChange, or while heights don't count.
struct NearHeight {
  float height;
  float share;  // share of the range of the world's camera, 0 at its lowest height
};
std::optional<NearHeight> HeightFromNear();

}  // namespace client
