/*
 * Each update polls the associated buttons, shows or hides the images and texts by the result,
 * then tints the component's own image by state.
 */
#include "client/shooter/content/skill_canceller.h"

#include <algorithm>

#include "client/shooter/controls/universal_button.h"

namespace client::Vorn::ShootingGame {

SkillCanceller::SkillCanceller() {
  LUA_CONSTRUCTOR(SkillCanceller);
  join(engine::Pass::Update);
}

void SkillCanceller::Start() {
  LUA_METHOD(Start);
  state = 0;
  img = object()->get<engine::Image>();
  if (img) colorActive = img->color();
}
void SkillCanceller::Update() {
  LUA_METHOD(Update);
  // Expired buttons count as not held, and an empty list gives false, which hides everything.
  isAnyFingerDown = std::ranges::any_of(
      associateBtns, [](const auto& button) { return button && button->isFingerDown(); });
  for (const auto& image : imgs) {
    if (image) image->setEnabled(isAnyFingerDown);
  }
  for (const auto& text : texts) {
    if (text) text->setEnabled(isAnyFingerDown);
  }
  UpdateColor();
}
void SkillCanceller::UpdateColor() {
  LUA_METHOD(UpdateColor);
  if (!img) return;
  if (state == 0) img->setColor(colorActive);
  // Any other state, such as 1, keeps the colour that was set last.
  if (state == 2) img->setColor(ColorOr(colorPressed, colorActive));
}

REGISTER_TYPE(SkillCanceller);

}  // namespace client::Vorn::ShootingGame
