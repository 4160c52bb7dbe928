/*
 * Keeps a clip animation, or a material's _AniSpeed, at its usual pace while game time runs slower
 * or faster. Both components look at the engine's time scale in the late pass and, only when it
 * has changed, set the inverse as speed.
 */
#include "client/shooter/core/un_time_scale.h"

#include "engine/frame/time.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {
namespace {

// How much faster something must run to look as ever; while time stands still it keeps its speed.
float Remedy(float timeScale) { return engine::divide(1.0f, timeScale, 1.0f); }

}  // namespace

AnimUnTimeScale::AnimUnTimeScale() {
  LUA_CONSTRUCTOR(AnimUnTimeScale);
  join(engine::Pass::LateUpdate);
}

void AnimUnTimeScale::lateUpdate() {
  LUA_METHOD(lateUpdate);
  float scale = engine::Time::scale();
  if (scale == timeScale_) return;
  // Stored before the player is looked up, so an object without one is searched again only at the
  // next change, not every frame.
  timeScale_ = scale;
  if (!player_) player_ = object()->get<engine::ClipPlayer>();
  if (!player_) return;
  player_->setSpeed("", Remedy(scale));
  // At a scale of 0.5 each clip gets 1 / 0.5 = 2; at 0 it gets the fallback 1.
  for (const std::string& name : player_->names()) player_->setSpeed(name, Remedy(scale));
}

ShaderUnTimeScale::ShaderUnTimeScale() {
  LUA_CONSTRUCTOR(ShaderUnTimeScale);
  join(engine::Pass::LateUpdate);
}

void ShaderUnTimeScale::lateUpdate() {
  LUA_METHOD(lateUpdate);
  float scale = engine::Time::scale();
  if (scale == timeScale_) return;
  timeScale_ = scale;
  if (!material_) {
    auto renderer = object()->get<engine::MeshRenderer>();
    material_ = renderer ? renderer->material() : none;
  }
  // Materials that do not have the property set are left untouched.
  if (material_ && material_->isSet("_AniSpeed")) material_->set("_AniSpeed", Remedy(scale));
}

REGISTER_TYPE(AnimUnTimeScale);
REGISTER_TYPE(ShaderUnTimeScale);

}  // namespace client::Vorn::ShootingGame
