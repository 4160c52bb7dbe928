/*
 * Keeps a list of the features' temporary textures and releases them singly or all together. One
 * manager is found or made on demand, and wake records it for both ways of asking. Features add
 * what they make and give it back through LetGo, which works without a manager as well.
 */
#include "client/render/features/krender_featrue_manager.h"

#include "client/render/features/kcolor_grading_lut_feature.h"
#include "engine/frame/loop.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene.h"

namespace client::Vorn::Rendering {
namespace {

// The reference is weak, so it doesn't keep a destroyed manager alive and Instance can make
// another.
Weak<KRenderFeatrueManager>& Found() {
  static auto& kept = engine::Loop::untilEnd<Weak<KRenderFeatrueManager>>();
  return kept;
}

engine::Routine InitRenderSettings() {
  co_await engine::nextFrame();
  KColorGradingLutFeature::K_Params()->immediately = true;
}

}  // namespace

Ref<KRenderFeatrueManager> KRenderFeatrueManager::Instance() {
  LUA_STATIC_GET(KRenderFeatrueManager, Instance);
  if (!Found()) Found() = engine::findComponent<KRenderFeatrueManager>();
  // Nothing is assigned here: wake of the new component fills Found(), which the return relies on.
  if (!Found()) engine::createObject("KRenderTextrueManager")->add<KRenderFeatrueManager>();
  return Found();
}

Ref<KRenderFeatrueManager> KRenderFeatrueManager::InstanceIfAlive() { return Found(); }

void KRenderFeatrueManager::wake() {
  LUA_METHOD(wake);
  // The first manager stays in charge; a further one neither replaces it nor is kept.
  if (Found()) return;
  Found() = Weak<KRenderFeatrueManager>(this);
  engine::keep(object());
}

void KRenderFeatrueManager::Add(const Ref<engine::RenderTexture>& texture) {
  LUA_METHOD(Add, texture);
  textures_.push_back(texture);
}

void KRenderFeatrueManager::Release(const Ref<engine::RenderTexture>& texture) {
  LUA_METHOD(Release, texture);
  // Taking it off the list first keeps CleanUP from releasing it a second time.
  std::erase(textures_, texture);
  engine::release(texture);
}

void KRenderFeatrueManager::CleanUP() {
  LUA_METHOD(CleanUP);
  for (const Ref<engine::RenderTexture>& texture : textures_) engine::release(texture);
  textures_.clear();
}

void KRenderFeatrueManager::LetGo(const Ref<engine::RenderTexture>& texture) {
  if (auto owner = InstanceIfAlive()) {
    owner->Release(texture);
  } else {
    engine::release(texture);
  }
}

void KRenderFeatrueManager::ResetRenderSettings() {
  LUA_METHOD(ResetRenderSettings);
  engine::start(*this, InitRenderSettings());
}

void KRenderFeatrueManager::onDestroy() {
  LUA_METHOD(onDestroy);
  CleanUP();
}

}  // namespace client::Vorn::Rendering
