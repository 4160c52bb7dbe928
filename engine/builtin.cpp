/*
 * Keeps the list of opened folder bundles. setFolders replaces it whole, unloading the old bundles
 * before it opens the new ones.
 */
#include "engine/builtin.h"

#include "engine/loop.h"

namespace engine {
namespace {

std::vector<Ref<Bundle>>& opened() {
  static auto* list = new std::vector<Ref<Bundle>>;
  return *list;
}

void close() {
  for (const Ref<Bundle>& folder : opened()) {
    if (folder) folder->unload(true);
  }
  opened().clear();
}

}  // namespace

void Builtin::setFolders(const std::vector<std::string>& folders) {
  // The static makes this register close just once, however often the folders change.
  static const bool atEnd = (Loop::atEnd(&close), true);
  (void)atEnd;
  close();
  for (const std::string& folder : folders) {
    // A folder that doesn't open is skipped, so the list can be shorter than `folders`.
    if (Ref<Bundle> open = Bundle::openFolder(folder)) opened().push_back(open);
  }
}

const std::vector<Ref<Bundle>>& Builtin::folders() { return opened(); }

}  // namespace engine
