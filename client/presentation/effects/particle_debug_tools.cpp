/*
 * Looks for particle systems, marks those on the screen with a picture, and switches them on or
 * off together. lateUpdate() gathers all systems at intervals and keeps the ones it marks in
 * onScreen_; update() uses that list when IsCloseAll changes. So the switch reaches only what the
 * last look found on the screen, and nothing before IsShowDebug has been on.
 */
#include "client/presentation/effects/particle_debug_tools.h"

#include "client/presentation/effects/batch_ps_data.h"
#include "client/shell/game_settings.h"
#include "engine/assets/builtin.h"
#include "engine/base/record.h"
#include "engine/frame/debug.h"
#include "engine/frame/time.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Emitter;
using engine::Time;

namespace {

constexpr float secondsBetweenLooks = 0.6f;
constexpr float markSize = 10;

}  // namespace

ParticleDebugTools::ParticleDebugTools() {
  LUA_CONSTRUCTOR(ParticleDebugTools);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
}

void ParticleDebugTools::wake() {
  LUA_METHOD(wake);
  mark_ = engine::Builtin::load<engine::Texture>("debugP");
  wasCloseAll_ = IsCloseAll;
}

std::vector<Ref<Emitter>> ParticleDebugTools::RenderParticleSystems() const {
  LUA_GET(RenderParticleSystems);
  return engine::allComponents<Emitter>();
}

void ParticleDebugTools::update() {
  LUA_METHOD(update);
  // The exchange stores the new state while comparing it with the old one, so the systems are
  // switched once per change and not in each frame.
  if (std::exchange(wasCloseAll_, IsCloseAll) == IsCloseAll) return;
  for (const Weak<Emitter>& particles : onScreen_) {
    if (particles) particles->object()->setActive(IsCloseAll);
  }
}

void ParticleDebugTools::lateUpdate() {
  LUA_METHOD(lateUpdate);
  if (!IsShowDebug) return;
  // The scene is searched at once the first time, as lastLook_ starts at -1, and then every 0.6
  // unscaled seconds, even if the game's time stands still. Between looks the marks still follow
  // the systems in all_.
  bool looks = lastLook_ < 0 || Time::unscaledNow() - lastLook_ >= secondsBetweenLooks;
  if (looks) {
    lastLook_ = Time::unscaledNow();
    std::vector<Ref<Emitter>> found = RenderParticleSystems();
    all_.assign(found.begin(), found.end());
    onScreen_.clear();
  }
  Ref<engine::Camera> camera = engine::Camera::main();
  if (!camera) return;
  float width = GameSettings::GetScreenWidth(), height = GameSettings::GetScreenHeight();
  for (const Weak<Emitter>& particles : all_) {
    if (!BatchPSData::IsShown({particles, none})) continue;
    engine::Vec3 place = camera->worldToScreen(particles->transform()->position());
    if (place.x < 0 || place.x > width || place.y < 0 || place.y > height) continue;
    // Screen places count from the bottom, pictures from the top: at height 1080 a system at y
    // 1000 gets a mark whose top is at 75.
    engine::DebugDisplay::picture(
        mark_, {place.x - markSize / 2, height - place.y - markSize / 2, markSize, markSize});
    if (looks) onScreen_.push_back(particles);
  }
}

REGISTER_TYPE(ParticleDebugTools);

}  // namespace client
