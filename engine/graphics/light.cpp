/*
 * Lights join the running ones when enabled and leave when disabled; the list of all lights is
 * read from there.
 */
#include "engine/graphics/light.h"

#include "engine/base/record.h"
#include "engine/scene/running.h"

namespace engine {

REGISTER_TYPE(Light);

void Light::onEnable() { Running<Light>::join(*this); }
void Light::onDisable() { Running<Light>::leave(*this); }
std::vector<Ref<Light>> Light::all() { return Running<Light>::all(); }

}  // namespace engine
