#pragma once
#include "client/scene/worn.h"
#include "engine/math/math.h"

namespace client {

// The square on the ground that shows where a block of land would come to stand.
struct TerritorySquare : Object {
  void Show(float scale);
  void Hide();
  void MoveTo(engine::Vec2 place);
  void Tint(engine::Color color);
  void Destroy();  // removes the square until it is to show again

 private:
  void Refresh();

  Worn square_;
  float scale_ = 1;
  engine::Color color_;
  engine::Vec3 place_;
};

}  // namespace client
