#include "client/world/scene/kept_ground.h"

#include "client/core/game_define.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/graphics/renderer.h"

namespace client {

using engine::Vec3;

void KeptGround::Begin() {
  constexpr Vec3 aboveGround{0, 0.01f, 0};
  Ref<engine::Transform> place = Model()->transform();
  place->setLocalPosition(GameDefine::CITY_OFFSET_View + aboveGround);
  float size = shape_.isRound ? shape_.size : 1;  // a square model comes in its size
  // The scale of the castle or army that the ground surrounds.
  float scale = place->parent() ? place->parent()->lossyScale().x : 1;
  place->setLocalScale(Vec3::one * engine::divide(size, scale));
  if (auto player = Model()->inChildren<TelmToolkit::TelmGFXPlayer>()) {
    player->Init();
    player->Play();
  }
  isFree_ = true;
  Paint();
}

void KeptGround::ShowState(bool isFree) {
  if (std::exchange(isFree_, isFree) != isFree) Paint();
}

// Colours the ground. Its particles begin anew.
void KeptGround::Paint() const {
  constexpr engine::Color red{1, 0, 0, 1};
  Ref<engine::SceneObject> model = Model();
  if (!model) return;
  engine::Color color = isFree_ ? shape_.color : red;
  if (auto renderer = model->inChildren<engine::MeshRenderer>(true)) {
    renderer->setValue("_Color", color);
  }
  UIHelper::ChangeGfxStartColor(model->transform(), color);
}

}  // namespace client
