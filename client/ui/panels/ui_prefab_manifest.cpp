#include "client/ui/panels/ui_prefab_manifest.h"

#include "engine/base/record.h"

namespace client {

REGISTER_TYPE(UIPrefabManifest);

}  // namespace client
