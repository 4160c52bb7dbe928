/*
 * Drives the rim colour of a hit building from the real time since Begin. Show switches the rim
 * on, Tick recolours it in each frame, and End either marks the flash as ending or clears it. A
 * flash whose time is up runs on until Tick sees the next fading.
 */
#include "client/city/buildings/hit_flash.h"

#include <cmath>
#include <numbers>

#include "client/core/game_define.h"
#include "engine/frame/time.h"

namespace client {

using engine::Renderer;
using engine::Vec4;

namespace {

const engine::ShaderName rimColor = "_FresnelColor", emission = "_EmissionColor";

}  // namespace

void HitFlash::Begin(float seconds, bool darkens) {
  isOn_ = true;
  isEnding_ = false;
  darkens_ |= darkens;
  since_ = engine::Time::realNow();
  seconds_ = seconds;
  shownAt_ = 0;
}

void HitFlash::Show(const ModelParts& parts) {
  if (!isOn_) return;
  parts.ShowRim(GameDefine::CITY_HIT_COLOR);
  if (darkens_) parts.Set(emission, Vec4());
}

void HitFlash::Tick(const ModelParts& parts) {
  constexpr float speed = 4, pulse = 2 * std::numbers::pi_v<float> / speed;
  if (!isOn_) return;
  auto passed = static_cast<float>(engine::Time::realNow() - since_);
  if (seconds_ > 0 && passed > seconds_) End(parts, false);
  // The flash can't be seen about the middle of each pulse, so it ends there.
  auto fadings = [](float time) { return std::floor(time / pulse + 0.51f); };
  // A pulse lasts 2π / 4, about 1.57 s, and is weakest at 0.785 s. The count rises just before
  // that, at 0.77 s: a frame that goes from 0.75 to 0.80 s takes it from 0 to 1.
  bool hasFaded = fadings(passed) > fadings(std::exchange(shownAt_, passed));
  if (isEnding_ && hasFaded) return End(parts, true);
  engine::Color color = GameDefine::CITY_HIT_COLOR;
  color.a = 0.5f + 0.5f * std::cos(passed * speed);
  parts.Set(rimColor, color);
}

void HitFlash::End(const ModelParts& parts, bool immediately) {
  if (!immediately) {
    isEnding_ = isOn_;
    return;
  }
  HitFlash last = std::exchange(*this, {});
  if (!last.isOn_) return;
  parts.HideRim();
  parts.Set("_FresnelPower", 1);
  if (!last.darkens_) return;
  // Show overrode the emission with zero, so the material's own value is written back.
  parts.ForEach([](Renderer& renderer) {
    Ref<engine::Material> material = renderer.sharedMaterial();
    if (material) renderer.setValue(emission, material->get<Vec4>(emission));
  });
}

}  // namespace client
