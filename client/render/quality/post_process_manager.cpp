/*
 * Changes the bloom and colour adjustments in the volume profile of the camera given to Init. Init
 * has to find them first; until then, or if the profile lacks one, its setters do nothing. The
 * colour setters all pass through Adjust, which also tells the colour grading table's feature
 * about the change.
 */
#include "client/render/quality/post_process_manager.h"

#include "client/core/manager_bodies.h"
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "engine/scene/scene_object.h"

namespace client {

void PostProcessManager::Init(const Ref<engine::Camera>& mainCamera) {
  LUA_METHOD(Init, mainCamera);
  // Cleared first, so that an early return below doesn't leave settings of the previous camera in
  // use.
  bloom_ = none;
  colorAdjustments_ = none;
  Ref<engine::Volume> volume = mainCamera ? mainCamera->object()->get<engine::Volume>() : none;
  if (!volume || !volume->profile) return;
  bloom_ = volume->profile->get<engine::Bloom>();
  colorAdjustments_ = volume->profile->get<engine::ColorAdjustments>();
}

void PostProcessManager::SetOptimizedEnable(bool enable) {
  LUA_METHOD(SetOptimizedEnable, enable);
  if (bloom_) bloom_->optimized.set(enable);
}

void PostProcessManager::SetColorAdjustmentsColorFilter(float r, float g, float b, float a) {
  LUA_METHOD(SetColorAdjustmentsColorFilter, r, g, b, a);
  Adjust(&engine::ColorAdjustments::filter, engine::Color{r, g, b, a});
}

void PostProcessManager::SetColorAdjustmentsConstrast(float contrast) {
  LUA_METHOD(SetColorAdjustmentsConstrast, contrast);
  Adjust(&engine::ColorAdjustments::contrast, contrast);
}

void PostProcessManager::SetColorAdjustmentsSaturation(float saturation) {
  LUA_METHOD(SetColorAdjustmentsSaturation, saturation);
  Adjust(&engine::ColorAdjustments::saturation, saturation);
}

// The member pointer picks the setting, so the null check and the flag for the grading table are
// written once for filter, contrast and saturation.
template <class T>
void PostProcessManager::Adjust(engine::Override<T> engine::ColorAdjustments::*setting,
                                const T& value) {
  if (!colorAdjustments_) return;
  (*colorAdjustments_.*setting).set(value);
  Vorn::Rendering::KColorGradingLutFeature::K_Params()->immediately = true;
}

void PostProcessManager::SetRain(bool rain) { LUA_METHOD(SetRain, rain); }
void PostProcessManager::SetRainIndensity(float intensity) {
  LUA_METHOD(SetRainIndensity, intensity);
}

}  // namespace client

// Creates the base class's code for this manager from the bodies in manager_bodies.h.
template class client::ManagerBase<client::PostProcessManager>;
