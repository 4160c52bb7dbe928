/*
 * Turns a cell's place in the view into a pose of its animation and tells the selection callback
 * near the middle. The place is kept while the cell is disabled, and onEnable applies it again.
 */
#include "client/ui/widgets/carousel/cell.h"

#include "client/core/engine_object_extensions.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

int Cell::AnimatorHash::Scroll() {
  static const int hash = engine::Animator::hash("scroll");
  return hash;
}

void Cell::UpdatePosition(float position) {
  LUA_METHOD(UpdatePosition, position);
  currentPosition_ = position;
  Ref<engine::Animator> pose = animator;
  if (pose && pose->running()) {
    pose->play(AnimatorHash::Scroll(), position);
    // At speed 0 the pose stays where the position put it.
    pose->setSpeed(0);
  }
  // A narrow band stands for the middle, as float steps seldom hit 0.5 exactly.
  if (position > 0.499 && position < 0.511) Tell(select_, told_);
}

bool Cell::IsVisible() const { LUA_GET(IsVisible, object()->active()); }
void Cell::SetVisible(bool visible) {
  LUA_METHOD(SetVisible, visible);
  // A cell that keeps its position would come back with its last item in the middle.
  if (!visible) currentPosition_ = 0;
  EngineObjectExtensions::SetUIActiveByDefault(object(), visible);
}

void Cell::onEnable() {
  LUA_METHOD(onEnable);
  UpdatePosition(currentPosition_);
}

REGISTER_TYPE(Cell);

}  // namespace client::Vorn::UI
