/*
 * On waking, gives its own transform to the manifest found among its parents, and does nothing if
 * there is none.
 */
#include "client/ui/panels/ui_panel_title.h"

#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/base/record.h"

namespace client {

void UIPanelTitle::wake() {
  LUA_METHOD(wake);
  using UI::StaticBindComponent::UIPrefabManifest;
  if (auto panel = object()->inParents<UIPrefabManifest>(true)) {
    panel->PanelTitleTransform(transform());
  }
}

REGISTER_TYPE(UIPanelTitle);

}  // namespace client
