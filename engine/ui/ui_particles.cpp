/*
 * Starts and stops all emitters found from the object down, passing false to each; no playing
 * state is kept here.
 */
#include "engine/ui/ui_particles.h"

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(UiParticles);

void UiParticles::play() {
  for (const Ref<Emitter>& emitter : object()->allInChildren<Emitter>()) emitter->play(false);
}

void UiParticles::stop() {
  for (const Ref<Emitter>& emitter : object()->allInChildren<Emitter>()) emitter->stop(false);
}

}  // namespace engine
