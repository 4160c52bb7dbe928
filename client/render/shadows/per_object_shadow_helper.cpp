/*
 * Stands between code that wants a shadow for a single object and the atlas that draws it. Calls
 * are passed on to the present atlas and do nothing while there is none. Only the light's
 * direction and the colour are kept here as well, so that Impl can give them to an atlas that
 * arrives later.
 */
#include "client/render/shadows/per_object_shadow_helper.h"

#include "engine/base/record.h"
#include "engine/frame/debug.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

std::string Pair(int x, int y) { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }

}  // namespace

// Joining this pass is what gets lateUpdate called.
PerObjectShadowHelper::PerObjectShadowHelper() { join(engine::Pass::LateUpdate); }

Ref<PerObjectShadowHelper> PerObjectShadowHelper::Instance() {
  LUA_STATIC_GET(PerObjectShadowHelper, Instance);
  static auto& instance = engine::Loop::untilEnd<Weak<PerObjectShadowHelper>>();
  // A helper that is already in the scene is preferred to a new one, so that its settings count.
  // The reference is weak: if the helper is destroyed, the next call finds or makes another.
  if (!instance) instance = engine::findComponent<PerObjectShadowHelper>();
  if (!instance) {
    instance = engine::createObject("PerObjectShadowHelper")->add<PerObjectShadowHelper>();
  }
  return instance;
}

void PerObjectShadowHelper::wake() { engine::keep(object()); }

Ref<PerObjectShadowImpl> PerObjectShadowHelper::Impl() const { LUA_GET(Impl, impl_); }
// Setting none drops the last atlas, and its objects with it, as a later atlas then has no former
// one to take them from.
void PerObjectShadowHelper::Impl(const Ref<PerObjectShadowImpl>& impl) {
  LUA_SET(Impl, impl);
  Ref<PerObjectShadowImpl> former = std::exchange(impl_, impl);
  if (!impl) return;
  impl->mainlightDirection = mainLightDirection;
  // The same atlas already has its objects and its colour. Only the direction, which is a public
  // field and may have been changed directly, is given to it again.
  if (impl == former) return;
  if (former) impl->TakeOver(former);
  GiveColor();
}

void PerObjectShadowHelper::RegisterSliceData(const std::vector<Ref<engine::Renderer>>& renderers,
                                              int& id, int scale) {
  LUA_METHOD(RegisterSliceData, renderers, id, scale);
  // Without an atlas, `id` keeps the value it came with, just as when the atlas is full.
  if (impl_) impl_->RegisterSliceData(renderers, id, scale);
}

void PerObjectShadowHelper::UnRegisterSliceData(int id) {
  LUA_METHOD(UnRegisterSliceData, id);
  if (impl_) impl_->RemoveSliceData(id);
}

void PerObjectShadowHelper::Clear() {
  LUA_METHOD(Clear);
  if (impl_) impl_->Clear();
}

void PerObjectShadowHelper::SetMainLightDirection(engine::Vec3 angles) {
  LUA_METHOD(SetMainLightDirection, angles);
  mainLightDirection = angles;
  if (impl_) impl_->mainlightDirection = angles;
}

void PerObjectShadowHelper::SetShadowColor(engine::Color color) {
  LUA_METHOD(SetShadowColor, color);
  shadowColor_ = color;
  GiveColor();
}
void PerObjectShadowHelper::GiveColor() {
  LUA_METHOD(GiveColor);
  // This runs both when a colour is chosen and when an atlas arrives, so either of the two may
  // still be missing.
  if (!impl_ || !shadowColor_) return;
  impl_->ShadowColor = shadowColor_;
  impl_->ShadowColorChanged = true;
}

void PerObjectShadowHelper::lateUpdate() {
  if (!onscreenStatistics || !impl_) return;
  auto label = engine::DebugDisplay::label;
  label("-- Per Object Shadow ---");
  label("AtlasRes: " + Pair(impl_->AtlasResolution.x, impl_->AtlasResolution.y));
  label("ObjectCount: " + std::to_string(impl_->ValidSliceCount()));
  for (const Ref<SliceData>& slice : impl_->SliceDataList) {
    // The same test as in ValidSliceCount, so the lines listed match the count above them.
    if (!slice->ShouldRender()) continue;
    label(" - " + std::to_string(slice->ID) +
          ", res: " + Pair(slice->place.width, slice->place.height));
  }
  label("");
}

REGISTER_TYPE(PerObjectShadowHelper);

}  // namespace client
