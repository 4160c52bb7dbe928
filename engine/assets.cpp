/*
 * Holds the one list of callbacks for wanted atlases, made on the first call.
 */
#include "engine/assets.h"

#include "engine/loop.h"

namespace engine {

CallbackList<void(const std::string& tag, const AtlasAnswer& answer)>& atlasWanted() {
  static auto& listeners =
      Loop::untilEnd<CallbackList<void(const std::string&, const AtlasAnswer&)>>();
  return listeners;
}

}  // namespace engine
