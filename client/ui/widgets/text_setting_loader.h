#pragma once
#include "client/core/object.h"

namespace client {

// Loads the settings with which all text is drawn.
class TextSettingLoader {
 public:
  static void LoadAsset();
  static void Destroy();
  BOOST_DESCRIBE_CLASS(TextSettingLoader, (), (), (), ())
};

}  // namespace client
