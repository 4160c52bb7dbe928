#include "engine/painting/brush.h"

#include "engine/painting/cairo_sheet.h"
#include "engine/painting/interface_painter.h"
#include "engine/painting/model_painter.h"
#include "engine/painting/painting.h"

namespace engine {

void Brush::beginCamera(const FrameData& frame) {
  const Camera& camera = *frame.camera;
  auto sheet = Painting::sheetOf(camera.target);
  if (!sheet || frame.settings->shadowProxy) return;
  camera_ = std::make_shared<ModelPainter>(sheet, camera.pixelRect());
  camera_->setView(frame.view, frame.projection);
  if (frame.mainLight >= 0) camera_->setSun(*frame.lights[frame.mainLight]);
  const bool showsSky = camera.clear == Camera::Clear::Sky;
  bool clearsColors = frame.settings->kind == CameraSettings::Kind::Base &&
                      (showsSky || camera.clear == Camera::Clear::Color);
  camera_->clear(camera.clear != Camera::Clear::Nothing, clearsColors,
                 showsSky ? ModelPainter::sky : camera.background);
}

void Brush::endCamera(const FrameData& frame) {
  if (!camera_ || !frame.camera) return;
  camera_->sheet().darken();
  if (frame.settings->kind == CameraSettings::Kind::Base) camera_->sheet().smoothEdges();
  InterfacePainter(camera_->sheet(), frame.camera).drawAll();
}

// Opaque surfaces are painted first, and shadows fall on them alone. So all shadows so far are
// painted before the next surfaces.
void Brush::beginSurfaces() {
  take(current_ ? current_->camera_ : nullptr);
  if (ModelPainter* painter = now()) painter->sheet().darken();
}

// Only a texture of the game's own is painted. What was taken by name is read by shaders alone.
void Brush::setTarget(const DrawTarget& target) {
  auto sheet = target.texture() ? Painting::sheetOf(target.texture()) : nullptr;
  take(sheet ? std::make_shared<ModelPainter>(sheet) : nullptr);
}

void Brush::copy(const DrawTarget& source) {
  ModelPainter* painter = now();
  if (!painter) return;
  if (source.isCamera()) {
    if (current_->camera_) engine::copy(current_->camera_->sheet(), painter->sheet());
  } else if (source.texture()) {
    if (auto from = Painting::sheetOf(source.texture())) engine::copy(*from, painter->sheet());
  }
}

}  // namespace engine
