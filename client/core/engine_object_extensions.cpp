#include "client/core/engine_object_extensions.h"

#include "engine/ui.h"

namespace client {
namespace {

constexpr float hiddenLocalZ = 2000;
constexpr float hiddenWorldZ = 1;

}  // namespace

void EngineObjectExtensions::InitUICustomSet() {
  LUA_STATIC(EngineObjectExtensions, InitUICustomSet);
  engine::CheckUiLayoutActive = &IsElementLayout;
  engine::CheckCanvasGaycastActive = &IsUIAcitive;
}

bool EngineObjectExtensions::IsUIAcitive(const Ref<engine::Transform>& transform) {
  LUA_EXTENSION(EngineObjectExtensions, IsUIAcitive, transform);
  return IsUILocalAcitive(transform->object()) && transform->position().z < hiddenWorldZ;
}

bool EngineObjectExtensions::IsUILocalAcitive(const Ref<engine::SceneObject>& object) {
  LUA_EXTENSION(EngineObjectExtensions, IsUILocalAcitive, object);
  return object->activeInHierarchy() && object->transform()->localPosition().z < hiddenLocalZ;
}

bool EngineObjectExtensions::IsElementLayout(const Ref<engine::Transform>& rt) {
  LUA_EXTENSION(EngineObjectExtensions, IsElementLayout, rt);
  return IsUILocalAcitive(rt->object());
}

}  // namespace client
