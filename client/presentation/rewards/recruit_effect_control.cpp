/*
 * Turns off motion blur in the recruit scene on low and normal quality, once, when the component
 * starts. It gives the volume a new profile whose blur has intensity 0, and changes nothing if the
 * camera, its volume, the profile or the blur is absent.
 */
#include "client/presentation/rewards/recruit_effect_control.h"

#include <algorithm>

#include "client/render/quality/game_quality.h"
#include "engine/pipeline/grading_settings.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

using engine::MotionBlur;
using engine::VolumeProfile;
using engine::VolumeSettings;

void RecruitEffectControl::start() {
  LUA_METHOD(start);
  QualityLevel level = GameQuality::Instance()->CurQualityLv();
  if (level != QualityLevel::Low && level != QualityLevel::Normal) return;
  Ref<engine::Transform> camera = transform()->find("Camera");
  Ref<engine::Volume> volume = camera ? camera->object()->get<engine::Volume>() : none;
  Ref<VolumeProfile> shared = volume ? volume->profile : none;
  Ref<MotionBlur> blur = shared ? shared->get<MotionBlur>() : none;
  if (!blur) return;
  // The change goes into a profile of its own: the stored one serves the next visit,
  // too, perhaps with another quality.
  auto still = New<MotionBlur>();
  // Takes over the other values of the blur, so that only its intensity differs.
  apply(*blur, *still);
  still->intensity.value = 0;
  auto profile = New<VolumeProfile>();
  profile->settings = shared->settings;
  // The list holds references, so both profiles share every setting except the blur that is
  // swapped here.
  std::ranges::replace(profile->settings, Ref<VolumeSettings>(blur), Ref<VolumeSettings>(still));
  volume->profile = profile;
}

REGISTER_TYPE(RecruitEffectControl);

}  // namespace client
