/*
 * Opens the package's and the data's resource folders as bundles when they exist; a missing folder
 * is skipped and looked for again at the next call.
 */
#include "engine/assets/builtin.h"

#include <filesystem>

#include "engine/device/device.h"

namespace engine {

std::vector<Ref<Bundle>> Builtin::folders() {
  std::vector<Ref<Bundle>> found;
  for (const std::string& folder :
       {device().packageFolder + "/resources", device().dataFolder + "/Works/Resources"}) {
    Ref<Bundle> open = Bundle::findOpen(folder);
    if (!open && std::filesystem::is_directory(folder)) open = Bundle::openFolder(folder);
    if (open) found.push_back(open);
  }
  return found;
}

}  // namespace engine
