#pragma once
#include "client/core/object.h"

namespace client {

// The settings with which all text is drawn. Nothing loads them yet.
class TextSettingLoader {
 public:
  static void Destroy();
  BOOST_DESCRIBE_CLASS(TextSettingLoader, (), (), (), ())
};

}  // namespace client
