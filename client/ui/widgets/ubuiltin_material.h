#pragma once
#include "client/core/object.h"

namespace engine {
class Material;
}

namespace client::Vorn::UI {

// The materials that all images share. Each is loaded when somebody first needs it.
class UBuiltinMaterial {
 public:
  static Ref<engine::Material> defaultBuiltinGraphicMaterial();
  // The material for sprites whose alpha lies in a texture of its own.
  static Ref<engine::Material> defaultBuiltinETC1GraphicMaterial();
  // The material that plays a sheet of "_row" times "_column" pictures.
  static Ref<engine::Material> animBuiltinGraphicMaterial();
  static void UnLoadBuiltinMaterials();
  BOOST_DESCRIBE_CLASS(UBuiltinMaterial, (), (), (), ())
};

}  // namespace client::Vorn::UI
