#pragma once
#include "client/core/manager_base.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::Quality {

// How sharp the cameras draw, as parts of the full resolution. 1 and more is the full one.
class DynamicResolution : public ManagerBase<DynamicResolution> {
 public:
  // For the rules to fill.
  void Init();

  void SetResolutionScale(float scale, const Ref<engine::Camera>& camera);
  // Of all cameras that have none of their own. It waits while the user interface's camera draws by
  // itself: texts would blur.
  void SetGlobalResolutionScale(float scale);
  void ApplyGlobalResolutionScale();  // what has waited
  bool CheckUICameraResolutionChange() const;
  BOOST_DESCRIBE_CLASS(DynamicResolution, (ManagerBase<DynamicResolution>), (), (), ())

 private:
  float globalScale_ = 1;
};

}  // namespace client::Vorn::Quality
