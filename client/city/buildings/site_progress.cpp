#include "client/city/buildings/site_progress.h"

#include "engine/scene/transform.h"

namespace client {

void SiteProgress::Begin(float secondsLeft, float secondsInAll, bool rises) {
  passed_ = secondsInAll - secondsLeft;
  inAll_ = secondsInAll;
  rises_ = rises;
}

void SiteProgress::Show(engine::Renderer& renderer, float height) const {
  static const engine::ShaderName modelHeight = "_ModelHeight", progress = "_Progress";
  renderer.setValue(modelHeight, height * renderer.place().lossyScale().y);
  renderer.setValue(progress, rises_ ? engine::clamp01(engine::divide(passed_, inAll_, 1.f)) : 1.f);
}

}  // namespace client
