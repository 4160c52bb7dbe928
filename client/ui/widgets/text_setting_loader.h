#pragma once
#include "client/assets/asset_reference.h"

namespace client {

// Loads the settings with which all text is drawn.
class TextSettingLoader {
 public:
  static void LoadAsset();
  static void Destroy();
  BOOST_DESCRIBE_CLASS(TextSettingLoader, (), (), (), ())

 private:
  static inline Ref<Vorn::Res::AssetReference> reference_;
};

}  // namespace client
