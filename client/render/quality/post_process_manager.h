#pragma once
#include "client/core/manager_base.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/grading_settings.h"

namespace client {

// How the world's picture is graded: lower quality makes the glow simpler, rain takes the colours
// away. Settings that the volume on the world's camera lacks stay as they are.
class PostProcessManager : public ManagerBase<PostProcessManager> {
 public:
  void Init(const Ref<engine::Camera>& mainCamera);

  void SetOptimizedEnable(bool enable);
  void SetColorAdjustmentsColorFilter(float r, float g, float b, float a);
  void SetColorAdjustmentsConstrast(float contrast);
  void SetColorAdjustmentsSaturation(float saturation);

  // Rain does nothing here; it is there for rules that replace it.
  void SetRain(bool rain);
  void SetRainIndensity(float intensity);
  BOOST_DESCRIBE_CLASS(PostProcessManager, (ManagerBase<PostProcessManager>), (), (), ())

 private:
  template <class T>
  void Adjust(engine::Override<T> engine::ColorAdjustments::*setting, const T& value);

  Ref<engine::Bloom> bloom_;
  Ref<engine::ColorAdjustments> colorAdjustments_;
};

}  // namespace client
