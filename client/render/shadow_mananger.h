#pragma once
#include "client/core/module_manager.h"

namespace client {

// Decides when the shadow of the main light is drawn anew.
class ShadowMananger : public ModuleManager<ShadowMananger> {
 public:
  // Few updates: the dynamic shadow pass is off.
  void EnableShadowLowFrequency(bool enable);
  void ForceUpdateShadowProxy(bool refreshStaticShadowMap);

  bool immediately = false;  // the next frame draws it anew
  bool dynamicPass = true;
  BOOST_DESCRIBE_CLASS(ShadowMananger, (ModuleManager<ShadowMananger>), (immediately, dynamicPass),
                       (), ())
};

}  // namespace client
