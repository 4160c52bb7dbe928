#pragma once
#include "client/core/manager_base.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::Quality {

// How sharp the cameras draw, as a part of the full resolution. 1 and more is the full one.
class DynamicResolution : public ManagerBase<DynamicResolution> {
 public:
  // Does nothing until the rules replace it.
  void Init();

  void SetResolutionScale(float scale, const Ref<engine::Camera>& camera);
  // Sets the resolution of all cameras that have none of their own. The change waits while the user
  // interface's camera draws by itself, since texts would blur.
  void SetGlobalResolutionScale(float scale);
  void ApplyGlobalResolutionScale();  // applies a resolution that had to wait
  bool CheckUICameraResolutionChange() const;
  BOOST_DESCRIBE_CLASS(DynamicResolution, (ManagerBase<DynamicResolution>), (), (), ())

 private:
  float globalScale_ = 1;
};

}  // namespace client::Vorn::Quality
