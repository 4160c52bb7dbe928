#pragma once
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"

namespace client {

inline void Hide(const Ref<engine::SceneObject>& model, bool isHidden) {
  bool wasHidden = model->layer() == GameDefine::INT_INVISIBLE_LAYER();
  if (isHidden != wasHidden) GameUtility::SetVisible(model, !isHidden);
}

// Hides what goes with an army while fog or stealth hide the army; it plays on meanwhile.
// It isn't hidden beside the screen, since a line may reach into the picture from there.
inline void HideWithArmy(const Ref<engine::SceneObject>& model, int64_t uid) {
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(uid);
  Ref<LArm> unseen = army && !army->IsSeen() ? army->_lArm() : none;
  bool isHidden = unseen && (unseen->isShowSolider || unseen->isStealth() || unseen->IsArmInFog());
  Hide(model, isHidden);
}

}  // namespace client
