#pragma once
#include <memory>
#include <utility>

#include "engine/pipeline/draw_target.h"
#include "engine/pipeline/frame_data.h"

namespace engine {

class ModelPainter;

// Paints what the steps of the pipeline draw, when somebody looks. Each camera has a brush of its
// own, and so do steps outside all cameras.
class Brush {
 public:
  Brush() : outer_(std::exchange(current_, this)) {}
  ~Brush() { current_ = outer_; }
  Brush(const Brush&) = delete;

  void beginCamera(const FrameData& frame);
  void endCamera(const FrameData& frame);  // also paints the camera's texts and shapes

  // What paints the next draws; none when they aren't painted. Passes of a camera are effects of
  // shaders, which can't be painted, unless they draw surfaces or draw into a texture.
  static ModelPainter* now() { return current_ ? current_->painter_.get() : nullptr; }
  static void beginPass() { take(nullptr); }
  static void beginSurfaces();
  static void setTarget(const DrawTarget& target);
  static void copy(const DrawTarget& source);  // copies a picture to the present target

 private:
  static void take(std::shared_ptr<ModelPainter> painter) {
    if (current_) current_->painter_ = std::move(painter);
  }

  static inline Brush* current_ = nullptr;
  Brush* const outer_;
  std::shared_ptr<ModelPainter> camera_, painter_;
};

}  // namespace engine
