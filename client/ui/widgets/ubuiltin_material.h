#pragma once
#include "client/core/object.h"

namespace client::Vorn::UI {

// The materials that all images share. Nothing loads one yet.
class UBuiltinMaterial {
 public:
  static void UnLoadBuiltinMaterials();
  BOOST_DESCRIBE_CLASS(UBuiltinMaterial, (), (), (), ())
};

}  // namespace client::Vorn::UI
