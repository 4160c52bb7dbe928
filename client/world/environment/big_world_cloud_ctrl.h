#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Names the picture of a scene's clouds. Nobody shows it.
class BigWorldCloudCtrl : public engine::Component {
 public:
  float Delay = 1;
  std::string Path = "Models/Textures/e_wenli_11";
  BOOST_DESCRIBE_CLASS(BigWorldCloudCtrl, (engine::Component), (Delay, Path), (), ())
};

}  // namespace client
