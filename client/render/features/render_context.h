#pragma once
#include <vector>

#include "client/core/singleton.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/draw_context.h"

namespace client::Vorn::Rendering {

// Something that draws on its own whenever a camera begins.
class ICommandBufferRender {
 public:
  virtual ~ICommandBufferRender() = default;
  virtual void Render(const Ref<engine::DrawContext>& context,
                      const Ref<engine::Camera>& camera) = 0;

  int priority = 0;     // the lowest priority draws first
  int excuteTimes = 0;  // a counter for the deriving class
  BOOST_DESCRIBE_CLASS(ICommandBufferRender, (), (priority, excuteTimes), (), ())
};

// Lets registered objects draw at the beginning of every camera, between `Begin` and `End`.
class RenderContext : public Singleton<RenderContext> {
 public:
  // Adds a render before those of the same priority. One that is registered already isn't added
  // again.
  void Register(const Ref<ICommandBufferRender>& render);
  void UnRegister(const Ref<ICommandBufferRender>& render);
  void Release();  // forgets all renders

  void Begin();
  void End();
  BOOST_DESCRIBE_CLASS(RenderContext, (Singleton<RenderContext>), (), (), ())

 private:
  void Render(const Ref<engine::DrawContext>& context, const Ref<engine::Camera>& camera);

  std::vector<Ref<ICommandBufferRender>> renders_;
};

}  // namespace client::Vorn::Rendering
