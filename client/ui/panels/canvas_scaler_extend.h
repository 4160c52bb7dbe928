#pragma once
#include "client/core/object.h"
#include "engine/ui/canvas.h"

namespace client {

// Fits the root canvas to the part of the screen that its camera has: on wide screens by the height
// of the design, on all others by its width.
class CanvasScalerExtend : public engine::CanvasScaler {
 public:
  void CalcMatchWHFactor();
  void Refresh();
  void HandleScaleWithScreenSize();
  void fit() override;
  BOOST_DESCRIBE_CLASS(CanvasScalerExtend, (engine::CanvasScaler), (), (), ())

 protected:
  void onEnable() override;
  engine::Vec2 screenOf(const Ref<engine::Canvas>& canvas) const override;

 private:
  engine::Vec2 matched_;  // the screen that `match` was worked out for
};

}  // namespace client
