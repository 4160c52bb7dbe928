#pragma once
#include <vector>

#include "client/core/singleton.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/draw_context.h"

namespace client::Vorn::Rendering {

// Draws something of its own when a camera begins.
class ICommandBufferRender {
 public:
  virtual ~ICommandBufferRender() = default;
  virtual void Render(const Ref<engine::DrawContext>& context,
                      const Ref<engine::Camera>& camera) = 0;

  int priority = 0;     // the lowest is first
  int excuteTimes = 0;  // for the class itself
  BOOST_DESCRIBE_CLASS(ICommandBufferRender, (), (priority, excuteTimes), (), ())
};

// Calls them for every camera, from `Begin` to `End`.
class RenderContext : public Singleton<RenderContext> {
 public:
  // Goes before those of the same priority. Once is enough.
  void Register(const Ref<ICommandBufferRender>& render);
  void UnRegister(const Ref<ICommandBufferRender>& render);
  void Release();  // of all

  void Begin();
  void End();
  BOOST_DESCRIBE_CLASS(RenderContext, (Singleton<RenderContext>), (), (), ())

 private:
  void Render(const Ref<engine::DrawContext>& context, const Ref<engine::Camera>& camera);

  std::vector<Ref<ICommandBufferRender>> renders_;
};

}  // namespace client::Vorn::Rendering
