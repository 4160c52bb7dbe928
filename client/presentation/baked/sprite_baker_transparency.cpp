// How models with baked animation fade.
#include <unordered_map>

#include "client/core/logger.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

constexpr int transparentQueue = 3000;
constexpr int srcAlpha = 5, oneMinusSrcAlpha = 10;  // blend factors of usual transparency

const engine::ShaderName alphaScaleName = "_AlphaScale";

// The transparent copy of a material, which all models with that material share. It
// lives as long as one of them keeps it.
Ref<engine::Material> TransparentCopy(const Ref<engine::Material>& material) {
  // Copies by the ids of the materials of which they were made.
  using Copies = std::unordered_map<int, Weak<engine::Material>>;
  static auto& copies = engine::Loop::untilEnd<Copies>();
  if (Ref<engine::Material> copy = copies[material->id()]) return copy;
  std::erase_if(copies, [](const auto& known) { return !known.second; });
  auto copy = New<engine::Material>(material);
  copy->setQueue(transparentQueue);
  copy->set("_SrcBlend", srcAlpha);
  copy->set("_DstBlend", oneMinusSrcAlpha);
  copies[material->id()] = copy;
  return copy;
}

}  // namespace

void SpriteBakerAnimController::RepareAlpha() {
  LUA_METHOD(RepareAlpha);
  if (!meshRenderer_) {
    Logger::LogError("动画 _meshRenderer 丢失 (the soldier has lost its renderer)");
    return;
  }
  if (!shareMaterial_) {
    LogMissingMaterial();
    return;
  }
  if (!transparentMat_) transparentMat_ = TransparentCopy(shareMaterial_);
  meshRenderer_->setSharedMaterial(transparentMat_);
}

void SpriteBakerAnimController::LogMissingMaterial() const {
  LUA_METHOD(LogMissingMaterial);
  std::string text = "动画材质丢失本物体不为空";
  if (Ref<engine::SceneObject> parent = object()->parent()) {
    text += "本物体父物体不为空" + parent->name();
    Ref<engine::SceneObject> above = parent->parent();
    if (above) text += "本物体父物体 的父物体不为空" + above->name();
  }
  Logger::LogError(text);
}

void SpriteBakerAnimController::SetAlpha(float alpha) {
  LUA_METHOD(SetAlpha, alpha);
  if (!meshRenderer_) return;
  meshRenderer_->getBlock(*block_);
  curAlpha_ = alpha;
  WriteAlpha();
  Show();
  ShowShadow();
}
void SpriteBakerAnimController::WriteAlpha() {
  LUA_METHOD(WriteAlpha);
  block_->set(alphaScaleName, curAlpha_);
}

void SpriteBakerAnimController::ResetAlpha() {
  LUA_METHOD(ResetAlpha);
  if (meshRenderer_) meshRenderer_->setSharedMaterial(shareMaterial_);
  curAlpha_ = 1;
  ShowShadow();
}

// Hands the shadow's values to its renderer. The simple shadow also fades with the model's height.
void SpriteBakerAnimController::ShowShadow() {
  LUA_METHOD(ShowShadow);
  if (!shadowRenderer_) return;
  shadowBlock_->set(alphaScaleName, isBakeShadow_ ? curAlpha_ : curAlpha_ * curPointShadowAlpha_);
  shadowRenderer_->setBlock(*shadowBlock_);
}

}  // namespace client
