/*
 * Registers the renderers below its object for a shadow, trying again in each update while the
 * number is still 0.
 */
#include "host/own_shadow.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace host {

void OwnShadow::update() {
  if (id_ != 0) return;
  auto renderers = object()->allInChildren<engine::Renderer>(true);
  shadows_ = client::PerObjectShadowHelper::Instance();
  shadows_->RegisterSliceData(renderers, id_, 1);
}

void OwnShadow::onDisable() {
  // The exchange sets the number back to 0, so a later update registers anew.
  if (shadows_ && id_ != 0) shadows_->UnRegisterSliceData(std::exchange(id_, 0));
}

REGISTER_TYPE(OwnShadow);

}  // namespace host
