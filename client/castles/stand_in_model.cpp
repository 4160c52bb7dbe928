/*
 * Puts a model in place of a castle's city, and turns, sizes, tints and lights it. Show asks
 * model_ to wear the path; when the model has come, Take readies it and the castle shows anew,
 * which leads back into Show. Until then the former model may fill the place. The castle reads
 * from stands_ whether its city must give way.
 */
#include "client/castles/stand_in_model.h"

#include "client/castles/rcastle.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/renderers/render_entity.h"
#include "client/render/shadows/shadow_mananger.h"

namespace client {

using engine::Color;
using engine::SceneObject;
using engine::Vec3;

// A hidden model stays, for the next time.
void StandInModel::Show(bool shows, const Ref<engine::Transform>& below, RCastle& castle) {
  if (shows) {
    model_.Wear(path, below, &castle, [this, &castle] {
      Take();
      castle.Show();
    });
  } else if (!model_.Model() || !model_.IsWorn(path)) {
    TakeOff();
  }
  Ref<SceneObject> model = model_.Model(), shown = model ? model : model_.Former();
  // Leaves isSeen out: a model on the invisible layer still stands.
  stands_ = shows && shown;
  if (!shown) return;
  GameUtility::SetAllLayer(shown, stands_ && isSeen ? 0 : GameDefine::INT_INVISIBLE_LAYER());
  if (!model) return;
  model->transform()->setLocalEulerAngles({0, angle, 0});
  Scale(size);
  if (renderer_) renderer_->setValue("_BaseColor", color);
  ShowRim(stands_ && glows ? std::optional(rimColor) : std::nullopt);
}

// A former model has a size of its own, but grows with the camera's height like the next one.
void StandInModel::Scale(float next) {
  // From size 2 to 3 the growth is 1.5, so a former model scaled to 4 gets 6.
  float growth = engine::divide(next, std::exchange(size, next), 1.f);
  if (auto model = model_.Model()) {
    model->transform()->setLocalScale(Vec3::one * size);
  } else if (auto former = model_.Former()) {
    former->transform()->setLocalScale(former->transform()->localScale() * growth);
  }
  ShadowMananger::StillSceneChanged();
}

void StandInModel::Take() {
  model_.Model()->transform()->setLocalPosition(Vec3());
  renderer_ = model_.Model()->inChildren<engine::Renderer>(true);
  New<RenderEntity>(renderer_.lock(), 0)->ChangeRenderShadowPass(false);
  // Comes after renderer_ is set, to clear the new model's rim. It also empties rim_, or ShowRim
  // would take the wished glow for one already running.
  EndRim();
  stands_ = false;  // the new model has yet to be shown
}

void StandInModel::TakeOff() {
  // Needs renderer_, so it goes first.
  EndRim();
  renderer_ = none;
  model_.TakeOff();
  stands_ = false;
}

void StandInModel::EndRim() {
  engine::kill(std::exchange(glow_, none));
  rim_.reset();
  if (!renderer_) return;
  renderer_->setValue("_Fresnel", 0);
  renderer_->setValue("_FresnelColor", Color::white);
}

// The rim of light swells and fades.
void StandInModel::ShowRim(std::optional<Color> rim) {
  static constexpr float swelling = 1, power = 6;
  // Show runs often; an unchanged rim keeps its rhythm instead of starting again from white.
  if (rim == rim_) return;
  EndRim();
  rim_ = rim;
  if (!rim || !renderer_) return;
  renderer_->setValue("_Fresnel", 1);
  renderer_->setValue("_FresnelPower", power);
  auto shine = [this](const Color& color) {
    renderer_->setValue("_FresnelColor", engine::toGamma(color));
  };
  // Swells from white to the rim's colour and back without end, until EndRim kills it.
  glow_ = engine::tweenTo<Color>([] { return Color::white; }, shine, *rim, swelling)
              ->ease(engine::Ease::Linear)
              ->loops(-1, engine::Repeat::Yoyo)
              ->owner(renderer_.lock());
}

}  // namespace client
