#pragma once
#include "client/assets/held_asset.h"
#include "engine/assets/template.h"
#include "engine/math/math.h"
#include "engine/scene/transform.h"

namespace client {

// The square on the ground that shows where a block of land would come to stand.
struct TerritorySquare : Object {
  // Loads it, the first time.
  void Show(float scale);
  void Hide();
  void MoveTo(engine::Vec2 place);
  void Tint(engine::Color color);
  void Destroy();  // until it is to show again

 private:
  bool OnLoaded(const Ref<engine::Template>& loaded);
  void Refresh();

  HeldAsset model_;
  bool isLoading_ = false;
  Weak<engine::Transform> square_;
  bool isShown_ = false;
  float scale_ = 1;
  engine::Color color_;
  engine::Vec3 place_;
};

}  // namespace client
