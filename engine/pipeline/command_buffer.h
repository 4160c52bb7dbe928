#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/pipeline/draw_target.h"

namespace engine {

class DrawContext;

// Steps of drawing, written down to be carried out by DrawContext::execute, once or often. Nothing
// is really drawn; Rendering::record() tells what would have been.
class CommandBuffer final : public Object {
 public:
  explicit CommandBuffer(std::string name) : name_(std::move(name)) {}

  const std::string& name() const { return name_; }
  void clear() { steps_.clear(); }

  // Choose what is drawn into. A target that is taken by name is there, also for shaders under that
  // name, until the camera has drawn.
  void setTarget(const DrawTarget& target);
  void setTarget(const DrawTarget& colors, const DrawTarget& depth);
  void takeTarget(const std::string& name, const RenderTexture::Description& description);
  void releaseTarget(const std::string& name);
  void clearTarget(bool depth, bool colors, const Color& color);
  void setViewport(const RectInt& area);

  // Settings for all following draws
  void setMatrices(const Mat4& view, const Mat4& projection);
  void setGlobal(ShaderName name, ShaderValue value);
  void setKeyword(const std::string& keyword, bool on);
  void invertCulling(bool inverted);  // draws the backs of surfaces
  // Whether shaders read the plain numbers of a depth texture, or compare with them.
  void setRawDepth(const DrawTarget& texture, bool raw);

  // Draw a renderer or a mesh with a material. A negative pass means all of the material's passes.
  // Whatever has become none by the time of drawing is left out.
  void draw(const Ref<Renderer>& renderer, const Ref<Material>& material, int part = 0,
            int pass = -1);
  void draw(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int part = 0,
            int pass = -1, const Ref<PropertyBlock>& block = none);
  // Draws as many copies of a mesh as there are places: more than 1023 become several draws.
  void drawInstanced(const Ref<Mesh>& mesh, const std::vector<Mat4>& places,
                     const Ref<Material>& material, int part = 0, int pass = -1,
                     const Ref<PropertyBlock>& block = none);
  // Draws a material over the whole target.
  void drawScreen(const Ref<Material>& material, int pass = -1);
  // Copies a picture through a material, which reads the source as "_MainTex". When the material
  // reads the target too, it reads what was there before.
  void copy(const DrawTarget& source, const DrawTarget& target,
            const Ref<Material>& material = none, int pass = -1);

  // Name a stretch of steps for whoever measures how long they take.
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
