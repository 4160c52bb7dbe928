#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client {

// The layers into which the map's tools sort what stands there.
class LayerDefine : public engine::Record {
 public:
  BOOST_DESCRIBE_CLASS(LayerDefine, (engine::Record), (), (), (_layerNames, _layerOrder))

 private:
  std::vector<std::string> _layerNames;
  std::vector<int> _layerOrder;
};

}  // namespace client
