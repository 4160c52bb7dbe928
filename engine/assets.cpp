#include "engine/assets.h"

#include <malloc.h>

#include "engine/loop.h"

namespace engine {

CallbackList<void(const std::string& tag, const AtlasAnswer& answer)>& atlasWanted() {
  static auto* list = [] {
    auto* fresh = new CallbackList<void(const std::string&, const AtlasAnswer&)>;
    Loop::atEnd([fresh] { fresh->clear(); });
    return fresh;
  }();
  return *list;
}

size_t heapBytes() { return mallinfo2().uordblks; }

}  // namespace engine
