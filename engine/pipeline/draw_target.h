#pragma once
#include <string>

#include "engine/graphics/render_texture.h"

namespace engine {

// What steps draw into: a texture, a temporary target by its name (CommandBuffer::takeTarget), or
// else whatever the camera draws to.
class DrawTarget {
 public:
  DrawTarget() = default;
  DrawTarget(const Ref<RenderTexture>& texture) : texture_(texture), given_(true) {}
  DrawTarget(const std::string& name) : name_(name) {}
  DrawTarget(const char* name) : name_(name) {}

  bool isCamera() const { return !given_ && name_.empty(); }
  const Ref<RenderTexture>& texture() const { return texture_; }
  const std::string& name() const { return name_; }

 private:
  Ref<RenderTexture> texture_;
  std::string name_;
  bool given_ = false;  // the target was given as a texture, even if that is gone
};

}  // namespace engine
