/*
 * Keeps track of the running volumes and sorts them for blending, lowest priority first, so that
 * the highest writes its values last and wins.
 */
#include "engine/pipeline/volume.h"

#include <algorithm>

#include "engine/scene/running.h"

namespace engine {

REGISTER_TYPE(VolumeProfile);
REGISTER_TYPE(Volume);

void Volume::onEnable() { Running<Volume>::join(*this); }
void Volume::onDisable() { Running<Volume>::leave(*this); }

std::vector<Ref<Volume>> Volume::byPriority() {
  std::vector<Ref<Volume>> volumes = Running<Volume>::all();
  // Volumes of equal priority keep their order, and the later one wins.
  std::ranges::stable_sort(volumes, {}, [](const Ref<Volume>& volume) { return volume->priority; });
  return volumes;
}

}  // namespace engine
