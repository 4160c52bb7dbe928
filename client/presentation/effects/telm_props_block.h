#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/property_block.h"
#include "engine/graphics/renderer.h"

namespace client::TelmToolkit {

// Gives each renderer of an object a number of its own for one shader property.
class TelmPropsBlock : public engine::Component {
 public:
  // Hands these values to all renderers, each with its own number added.
  void SetMaterailProperty(const Ref<engine::PropertyBlock>& block);

  std::vector<int> PropInts;  // the number that is added for each renderer
  std::vector<Weak<engine::MeshRenderer>> MeshRenderers;
  std::string PropName;
  bool isBake = true;  // set by whoever plays the baked animation
  BOOST_DESCRIBE_CLASS(TelmPropsBlock, (engine::Component),
                       (PropInts, MeshRenderers, PropName, isBake), (), ())

 protected:
  void onEnable() override;
};

}  // namespace client::TelmToolkit
