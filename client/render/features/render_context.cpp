/*
 * Keeps a list of renders in order of priority and runs through it at the start of each camera, as
 * long as the listener that Begin adds is in place. The list and the listener are independent:
 * Begin and End leave the list alone, and Release leaves the listener.
 */
#include "client/render/features/render_context.h"

#include <algorithm>

#include "client/core/manager_bodies.h"
#include "engine/pipeline/rendering.h"

namespace client::Vorn::Rendering {

void RenderContext::Register(const Ref<ICommandBufferRender>& render) {
  LUA_METHOD(Register, render);
  if (std::ranges::count(renders_, render)) return;
  auto lower = [&](const Ref<ICommandBufferRender>& other) {
    return other->priority < render->priority;
  };
  // With priorities 1, 3, 3 in the list, a new 3 lands right after the 1. The priority is read
  // just here, so changing it later doesn't move a render.
  renders_.insert(std::ranges::find_if_not(renders_, lower), render);
}

void RenderContext::UnRegister(const Ref<ICommandBufferRender>& render) {
  LUA_METHOD(UnRegister, render);
  std::erase(renders_, render);
}

void RenderContext::Release() {
  LUA_METHOD(Release);
  renders_.clear();
}

void RenderContext::Begin() {
  LUA_METHOD(Begin);
  // Without this, a second Begin could leave two listeners, and everything would be drawn twice.
  End();
  engine::Rendering::onBeginCamera().add({this, &RenderContext::Render});
}

void RenderContext::End() {
  LUA_METHOD(End);
  engine::Rendering::onBeginCamera().remove({this, &RenderContext::Render});
}

void RenderContext::Render(const Ref<engine::DrawContext>& context,
                           const Ref<engine::Camera>& camera) {
  LUA_METHOD(Render, context, camera);
  // The list is copied, since an object may leave it while it draws.
  std::vector<Ref<ICommandBufferRender>> renders = renders_;
  for (const Ref<ICommandBufferRender>& render : renders) render->Render(context, camera);
}

}  // namespace client::Vorn::Rendering

template class client::Singleton<client::Vorn::Rendering::RenderContext>;
