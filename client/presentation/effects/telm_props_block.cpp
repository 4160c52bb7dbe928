/*
 * Writes each renderer's number into one shared property block and hands it over, by itself on
 * enabling unless isBake is set.
 */
#include "client/presentation/effects/telm_props_block.h"

#include "engine/base/record.h"

namespace client::TelmToolkit {

void TelmPropsBlock::onEnable() {
  LUA_METHOD(onEnable);
  if (!isBake) SetMaterailProperty(New<engine::PropertyBlock>());
}

void TelmPropsBlock::SetMaterailProperty(const Ref<engine::PropertyBlock>& block) {
  LUA_METHOD(SetMaterailProperty, block);
  if (PropName.empty() || PropInts.size() != MeshRenderers.size()) return;
  for (size_t i = 0; i < PropInts.size(); ++i) {
    // With numbers 3 and 7, the block must reach the first renderer before 7 replaces 3.
    block->set(PropName, PropInts[i]);
    if (Ref<engine::MeshRenderer> renderer = MeshRenderers[i]) renderer->setBlock(*block);
  }
}

REGISTER_TYPE(TelmPropsBlock);

}  // namespace client::TelmToolkit
