#pragma once
#include "engine/graphics/camera.h"

namespace client {

// Battles, the city's editor and the endless land look at the world with cameras of their own, from near.
bool IsSeenFromNear();

// The camera by whose height things show in detail or coarsely.
engine::Ref<engine::Camera> DetailCamera();

// Where a battle's, the city editor's or the endless land's camera stands. Nothing while another looks, or while
// heights don't count. The world's camera tells its own by EEventType::OnCameraLodChange.
struct NearHeight {
  float height;
  float share;  // of the way of the world's camera, 0 at its lowest height
};
std::optional<NearHeight> HeightFromNear();

}  // namespace client
