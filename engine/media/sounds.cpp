/*
 * Passes sound events on to all listeners, and writes them as text. The listeners share one list,
 * which Loop holds.
 */
#include "engine/media/sounds.h"

#include <cstdio>

#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

CallbackList<void(const SoundEvent&)>& listeners() {
  static auto& all = Loop::untilEnd<CallbackList<void(const SoundEvent&)>>();
  return all;
}

}  // namespace

void Sounds::listen(const Listener& listener) { listeners().add(listener); }

void Sounds::unlisten(const Listener& listener) { listeners().remove(listener); }

// AudioSource asks this first, and builds no event when nobody listens.
bool Sounds::anyoneListens() { return !listeners().empty(); }

void Sounds::tell(const SoundEvent& event) {
  guarded("sound listener", [&] { listeners()(event); });
}

std::string toText(const SoundEvent& event) {
  // %g writes at most 13 characters, so three numbers, two separators and the final zero need 44
  // of the 64.
  char place[64];
  std::snprintf(place, sizeof place, "%g, %g, %g", event.place.x, event.place.y, event.place.z);
  std::string text = event.starts ? "+ " : "- ";
  text += event.clip + " from " + event.source + " at " + place;
  return event.group.empty() ? text : text + " (" + event.group + ")";
}

}  // namespace engine
