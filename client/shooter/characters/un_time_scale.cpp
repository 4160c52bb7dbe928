#include "client/shooter/characters/un_time_scale.h"

#include "engine/frame/time.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/animation.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {
namespace {

// Whether time runs at another speed than before, which `known` keeps. While time stands still, the
// speed counts as unchanged.
bool HasChanged(float& known) {
  float scale = engine::Time::scale();
  return scale > 0 && std::exchange(known, scale) != scale;
}

}  // namespace

AnimUnTimeScale::AnimUnTimeScale() {
  LUA_CONSTRUCTOR(AnimUnTimeScale);
  join(engine::Pass::LateUpdate);
}

void AnimUnTimeScale::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (!HasChanged(timeScale_)) return;
  if (auto player = object()->get<engine::ClipPlayer>()) player->setSpeedOfAll(1 / timeScale_);
}

ShaderUnTimeScale::ShaderUnTimeScale() {
  LUA_CONSTRUCTOR(ShaderUnTimeScale);
  join(engine::Pass::LateUpdate);
}

void ShaderUnTimeScale::lateUpdate() {
  LUA_METHOD(lateUpdate);
  bool hasChanged = HasChanged(timeScale_);
  if (!hasChanged && !material_) return;
  auto renderer = object()->get<engine::MeshRenderer>();
  // A model that fades wears another material for a while, which must be told, too.
  if (!renderer || (!hasChanged && renderer->sharedMaterial() == material_)) return;
  material_ = renderer->material();
  if (material_ && material_->has("_AniSpeed")) material_->set("_AniSpeed", 1 / timeScale_);
}

REGISTER_TYPE(AnimUnTimeScale);
REGISTER_TYPE(ShaderUnTimeScale);

}  // namespace client::Vorn::ShootingGame
