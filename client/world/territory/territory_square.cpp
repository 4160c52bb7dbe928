/*
 * Shows one tinted square on the ground. Show, MoveTo and Tint store their values and call
 * Refresh, which puts all of them on the model together, so they may come in any order, even
 * before there is a model.
 */
#include "client/world/territory/territory_square.h"

#include "client/core/game_define.h"
#include "engine/graphics/renderer.h"

namespace client {

void TerritorySquare::Show(float scale) {
  scale_ = scale;
  square_.Wear(GameDefine::UnionTerritoryTempBlock, none, this, &TerritorySquare::Refresh);
  Refresh();
}

void TerritorySquare::Hide() { square_.Hide(); }

void TerritorySquare::MoveTo(engine::Vec2 place) {
  constexpr float height = 0.21f;
  // The plane's second coordinate is the world's z; y is the fixed height.
  place_ = {place.x, height, place.y};
  Refresh();
}

void TerritorySquare::Tint(engine::Color color) {
  color_ = color;
  Refresh();
}

void TerritorySquare::Destroy() { square_.TakeOff(); }

void TerritorySquare::Refresh() {
  Ref<engine::SceneObject> square = square_.Model();
  if (!square) return;
  square->setName("UnionTempTerritory");
  square->transform()->setLocalScale({scale_, 1, scale_});
  square->transform()->setPosition(place_);
  engine::ShaderValues tint;
  tint.set("_Color", color_);
  for (const auto& renderer : square->allInChildren<engine::MeshRenderer>(true)) {
    renderer->setBlock(tint);
  }
}

}  // namespace client
