#include "client/world/territory/territory_square.h"

#include "client/core/game_define.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

namespace client {

void TerritorySquare::Show(float scale) {
  isShown_ = true;
  scale_ = scale;
  if (!square_ && !isLoading_) {
    isLoading_ = true;
    model_.Load(GameDefine::UnionTerritoryTempBlock, this, &TerritorySquare::OnLoaded);
  }
  Refresh();
}

void TerritorySquare::Hide() {
  isShown_ = false;
  Refresh();
}

void TerritorySquare::MoveTo(engine::Vec2 place) {
  constexpr float height = 0.21f;
  place_ = {place.x, height, place.y};
  if (square_) square_->setPosition(place_);
}

void TerritorySquare::Tint(engine::Color color) {
  color_ = color;
  Refresh();
}

void TerritorySquare::Destroy() {
  isLoading_ = false;
  model_.Release();
  if (square_) engine::destroy(square_->object());
  square_ = none;
}

bool TerritorySquare::OnLoaded(const Ref<engine::Template>& loaded) {
  isLoading_ = false;
  Ref<engine::SceneObject> made = engine::copy(loaded);
  if (!made) return false;
  made->setName("UnionTempTerritory");
  square_ = made->transform();
  Refresh();
  return true;
}

void TerritorySquare::Refresh() {
  Ref<engine::Transform> square = square_;
  if (!square) return;
  square->object()->setActive(isShown_);
  square->setLocalScale({scale_, 1, scale_});
  square->setPosition(place_);
  engine::ShaderValues tint;
  tint.set("_Color", color_);
  for (const auto& renderer : square->object()->allInChildren<engine::MeshRenderer>(true)) {
    renderer->setBlock(tint);
  }
}

}  // namespace client
