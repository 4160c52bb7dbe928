#include "client/ui/panels/ui_prefab_manifest.h"

#include "engine/base/record.h"

namespace client::UI::StaticBindComponent {

REGISTER_TYPE(UIPrefabManifest);
LUA_EXPOSE(UIPrefabManifest);

}  // namespace client::UI::StaticBindComponent
