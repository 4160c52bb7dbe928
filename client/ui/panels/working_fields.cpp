// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/ui/panels/hud/directional_indicator.h"
#include "client/ui/panels/hud/hud_manager.h"
#include "client/ui/panels/hud/hud_tween_alpha.h"
#include "client/ui/panels/hud/role_head_anim.h"
#include "client/ui/panels/hud/update_hud_screen_pos.h"
#include "client/ui/panels/hud/update_hud_screen_pos_group.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "client/ui/panels/uscreen_blur.h"

LUA_FIELD(client::TweenLayoutChildIn, rootContent, rootContent_);
LUA_FIELD(client::TweenLayoutChildIn, bCancelPlay, bCancelPlay_);
LUA_FIELD(client::TweenLayoutChildIn, rootContentGroup, rootContentGroup_);
LUA_FIELD(client::TweenLayoutChildIn, tweens, tweens_);
LUA_FIELD(client::TweenLayoutChildIn, newCreateChildAlphas, newCreateChildAlphas_);

LUA_FIELD(client::UI::StaticBindComponent::UIPrefabManifest, awakeCanvasCount, awakeCanvasCount_);

LUA_FIELD(client::Vorn::UI::UScreenBlur, _adjuistColor, _adjuistColor);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _Brightness, _Brightness);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _Saturation, _Saturation);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _Contrast, _Contrast);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _image, image_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _isCacheCapture, isCacheCapture_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _isOpenSelf, isOpenSelf_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, screenFinishAction, screenFinishAction_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, uiCanvas, uiCanvas_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, blitMat, blitMat_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, format, format_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _tex2D, picture_);
LUA_FIELD(client::Vorn::UI::UScreenBlur, cameraRT, grabbed_);

LUA_FIELD(client::DirectionalIndicator, _targetServerPos, targetServerPos_);
LUA_FIELD(client::DirectionalIndicator, targetPosition, targetPosition_);
LUA_FIELD(client::DirectionalIndicator, rayDirectLength, rayDirectLength_);

LUA_FIELD(client::HudManager, hudScale, hudScale_);
LUA_FIELD(client::HudManager, scaleArrer, scaleArrer_);
LUA_FIELD(client::HudManager, lastSafeRect, lastSafeRect_);
LUA_FIELD(client::HudManager, _lastCameraHeight, lastCameraHeight_);

LUA_FIELD(client::HudTweenAlpha, _graphic, graphic);
LUA_FIELD(client::HudTweenAlpha, _group, group);

LUA_FIELD(client::RoleHeadAnim, animList, animList_);
LUA_FIELD(client::RoleHeadAnim, _animator, animator_);
LUA_FIELD(client::RoleHeadAnim, myId, myId_);
LUA_FIELD(client::RoleHeadAnim, isArm, isArm_);
LUA_FIELD(client::RoleHeadAnim, isFight, isFight_);
LUA_FIELD(client::RoleHeadAnim, isTweenStart, isTweenStart_);
LUA_FIELD(client::RoleHeadAnim, isMoveBack, isMoveBack_);
LUA_FIELD(client::RoleHeadAnim, avoidLevel, avoidLevel_);
LUA_FIELD(client::RoleHeadAnim, moveAngle, moveAngle_);
LUA_FIELD(client::RoleHeadAnim, isFindOther, isFindOther_);
LUA_FIELD(client::RoleHeadAnim, isTapArmy, isTapArmy_);
LUA_FIELD(client::RoleHeadAnim, tickCount, tickCount_);
LUA_FIELD(client::RoleHeadAnim, tickSpace, tickSpace_);

LUA_FIELD(client::SafeArea, LastScreenSize, lastScreenSize_);
LUA_FIELD(client::SafeArea, bAlienScreen, bAlienScreen_);

LUA_FIELD(client::UpdateHUDScreenPos, safeArenaRect, safeArenaRect_);
LUA_FIELD(client::UpdateHUDScreenPos, viewTrans, viewTrans_);
LUA_FIELD(client::UpdateHUDScreenPos, trackCityBuilding, trackCityBuilding_);
LUA_FIELD(client::UpdateHUDScreenPos, trackMark, trackMark_);
LUA_FIELD(client::UpdateHUDScreenPos, onlyRActor, onlyRActor_);
LUA_FIELD(client::UpdateHUDScreenPos, trackWorldPos, trackWorldPos_);
LUA_FIELD(client::UpdateHUDScreenPos, offsetPos, offsetPos_);
LUA_FIELD(client::UpdateHUDScreenPos, bUpdate, bUpdate_);

LUA_FIELD(client::UpdateHUDScreenPosGroup, _uid, uid_);
LUA_FIELD(client::UpdateHUDScreenPosGroup, hudType, hudType_);
LUA_FIELD(client::UpdateHUDScreenPosGroup, bUpdate, bUpdate_);
LUA_FIELD(client::UpdateHUDScreenPosGroup, distenceText, distenceText_);
LUA_FIELD(client::UpdateHUDScreenPosGroup, startPos, startPos_);
