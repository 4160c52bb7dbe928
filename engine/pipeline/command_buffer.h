#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/pipeline/draw_target.h"

namespace engine {

class DrawContext;

// Steps of drawing, written down to be carried out by DrawContext::execute, once or often. Nothing is
// drawn; Rendering::record() tells what would have been.
class CommandBuffer final : public Object {
 public:
  explicit CommandBuffer(std::string name) : name_(std::move(name)) {}

  const std::string& name() const { return name_; }
  void clear() { steps_.clear(); }

  // Targets. Those that are taken by name are there, also for shaders under that name, until the camera
  // has drawn.
  void setTarget(const DrawTarget& target);
  void setTarget(const DrawTarget& colors, const DrawTarget& depth);
  void takeTarget(const std::string& name, const RenderTexture::Description& description);
  void releaseTarget(const std::string& name);
  void clearTarget(bool depth, bool colors, const Color& color);
  void setViewport(const RectInt& area);

  // What the following draws go by
  void setMatrices(const Mat4& view, const Mat4& projection);
  void setGlobal(ShaderName name, ShaderValue value);
  void setKeyword(const std::string& keyword, bool on);
  void invertCulling(bool inverted);  // draws the backs
  // Shaders read a depth texture's plain numbers, or compare with them.
  void setRawDepth(const DrawTarget& texture, bool raw);

  // Draws. A negative pass means all of the material's. What is none by then is left out.
  void draw(const Ref<Renderer>& renderer, const Ref<Material>& material, int part = 0,
            int pass = -1);
  void draw(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int part = 0,
            int pass = -1, const Ref<PropertyBlock>& block = none);
  // As many copies as there are places: more than 1023 become several draws.
  void drawInstanced(const Ref<Mesh>& mesh, const std::vector<Mat4>& places,
                     const Ref<Material>& material, int part = 0, int pass = -1,
                     const Ref<PropertyBlock>& block = none);
  // Over the whole target.
  void drawScreen(const Ref<Material>& material, int pass = -1);
  // Through a material, which reads the source as "_MainTex". When it reads the target too, it reads what
  // was there before.
  void copy(const DrawTarget& source, const DrawTarget& target,
            const Ref<Material>& material = none, int pass = -1);

  // Names a stretch of steps for whoever measures them.
  void beginScope(const std::string& name);
  void endScope(const std::string& name);
  BOOST_DESCRIBE_CLASS(CommandBuffer, (Object), (), (), ())

 private:
  friend class DrawContext;
  using Step = std::function<void(DrawContext&)>;

  std::string name_;
  std::vector<Step> steps_;
};

}  // namespace engine
