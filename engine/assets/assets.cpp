/*
 * Gives all callers the same list of atlas callbacks, kept through a static reference.
 */
#include "engine/assets/assets.h"

#include "engine/frame/loop.h"

namespace engine {

CallbackList<void(const std::string& tag, const AtlasAnswer& answer)>& atlasWanted() {
  static auto& listeners =
      Loop::untilEnd<CallbackList<void(const std::string&, const AtlasAnswer&)>>();
  return listeners;
}

}  // namespace engine
