/*
 * Lets a finger drag a mark while `bPlacing` is set, and passes colours on as messages. A touch
 * notes the ground below the finger, and each drag moves the mark by the difference to the point
 * before, so it doesn't jump to the finger.
 */
#include "client/world/scene/marks/lmark.h"

#include "client/core/game_define.h"
#include "client/core/slips.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/touched_ground.h"
#include "engine/math/color_text.h"

namespace client {

using engine::Vec3;

void LMark::Disable() {
  LUA_METHOD(Disable);
  LActor::Disable();
  bPlacing = false;
}

bool LMark::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  if (bPlacing) lastDragingPos_ = TouchedGround();
  return false;
}

bool LMark::OnTouchDrag(float deltaTime) {
  LUA_METHOD(OnTouchDrag, deltaTime);
  if (!bPlacing) return false;
  Ref<UInput> fingers = UInput::Instance();
  bool isOnlyFinger = fingers->curTouchCount == 1 && fingers->TapPosition() != engine::Vec2();
  if (isOnlyFinger && fingers->CheckDragScreenEdge()) {
    BigWorldInputManager::Instance()->MoveCamraToDir(deltaTime);
  }
  // While the finger points beside the ground, the mark stays where it is.
  Vec3 before = std::exchange(lastDragingPos_, TouchedGround());
  // Once the finger is back over ground, the first drag only notes the point.
  if (before == Vec3() || lastDragingPos_ == Vec3()) return true;
  // A finger going from x 4 to 6 takes a mark from 10 to 12.
  SetCurPosition(GetCurPosition() + (lastDragingPos_ - before), false);
  return true;
}

void LMark::ChangeColor(const std::string& colorStr) {
  LUA_METHOD(ChangeColor, colorStr);
  std::optional<engine::Color> color = engine::readColor(colorStr);
  if (!color) TellSlip("Not a colour: " + colorStr);
  // A disabled mark ignores the colour, though a malformed one is still reported.
  if (!IsEnable() || !color) return;
  SendMessage(static_cast<int>(GameDefine::MapMsg::MARK_COLOR), {*color});
}

}  // namespace client
