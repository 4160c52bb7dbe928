/*
 * Measures the progress of a building site by the real clock and hands it to the shader.
 */
#include "client/city/buildings/site_progress.h"

#include "engine/frame/time.h"
#include "engine/scene/transform.h"

namespace client {

void SiteProgress::Begin(float secondsLeft, float secondsInAll, bool rises) {
  // Puts the start into the past: with 30 of 100 seconds left it lies 70 seconds back, so Share
  // begins at 0.7.
  began_ = engine::Time::realNow() - (secondsInAll - secondsLeft);
  inAll_ = secondsInAll;
  rises_ = rises;
}

void SiteProgress::Show(engine::Renderer& renderer, float height) const {
  static const engine::ShaderName modelHeight = "_ModelHeight", progress = "_Progress";
  renderer.setValue(modelHeight, height * renderer.place().lossyScale().y);
  renderer.setValue(progress, rises_ ? Share() : 1);
}

float SiteProgress::Share() const {
  auto passed = static_cast<float>(engine::Time::realNow() - began_);
  return engine::clamp01(engine::divide(passed, inAll_, 1.f));
}

}  // namespace client
