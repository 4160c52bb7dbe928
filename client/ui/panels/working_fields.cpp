// Private fields of panels that the rules know by name.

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

LUA_BARE_FIELDS(client::TweenLayoutChildIn, rootContent, bCancelPlay, rootContentGroup, tweens,
                newCreateChildAlphas);

// The first name is the one the field is known by, the second is the C++ member. Renaming the
// member must leave the first name as it is.
LUA_FIELD(client::UI::StaticBindComponent::UIPrefabManifest, awakeCanvasCount, awakeCanvasCount_);

// `Blur` and `AdjustColors` read these four while they make a picture. A new value therefore shows
// in the next picture, not in the finished one.
LUA_FIELD(client::Vorn::UI::UScreenBlur, _adjuistColor, _adjuistColor);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _Brightness, _Brightness);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _Saturation, _Saturation);
LUA_FIELD(client::Vorn::UI::UScreenBlur, _Contrast, _Contrast);
// The members are `image_`, `isCacheCapture_` and `isOpenSelf_`; the list leaves out the
// underscore at the end.
LUA_FIELDS(client::Vorn::UI::UScreenBlur, image, isCacheCapture, isOpenSelf);
LUA_BARE_FIELDS(client::Vorn::UI::UScreenBlur, screenFinishAction, uiCanvas, blitMat, format);
// Names the finished picture, the target that `Blur` fills at its end. The two names have nothing
// in common, so the pair is spelled out.
LUA_FIELD(client::Vorn::UI::UScreenBlur, _tex2D, picture_);
// Belongs to the running capture, unlike `picture_` above.
LUA_FIELD(client::Vorn::UI::UScreenBlur, cameraRT, grabbed_);

LUA_FIELD(client::DirectionalIndicator, _targetServerPos, targetServerPos_);
LUA_BARE_FIELDS(client::DirectionalIndicator, targetPosition, rayDirectLength);

LUA_BARE_FIELDS(client::HudManager, hudScale, scaleArrer, lastSafeRect);
LUA_FIELD(client::HudManager, _lastCameraHeight, lastCameraHeight_);

// These members have no underscore at the end, while their outside names begin with one.
LUA_FIELD(client::HudTweenAlpha, _graphic, graphic);
LUA_FIELD(client::HudTweenAlpha, _group, group);

LUA_BARE_FIELDS(client::RoleHeadAnim, animList, myId, isArm, isFight, isTweenStart, isMoveBack,
                avoidLevel, moveAngle, isFindOther, isTapArmy, tickCount, tickSpace);
LUA_FIELD(client::RoleHeadAnim, _animator, animator_);

// The outside name begins with a capital letter, so it can't be formed from the member by dropping
// the underscore.
LUA_FIELD(client::SafeArea, LastScreenSize, lastScreenSize_);
LUA_FIELD(client::SafeArea, bAlienScreen, bAlienScreen_);

LUA_BARE_FIELDS(client::UpdateHUDScreenPos, safeArenaRect, viewTrans, trackCityBuilding, trackMark,
                onlyRActor, trackWorldPos, offsetPos, bUpdate);

LUA_FIELD(client::UpdateHUDScreenPosGroup, _uid, uid_);
LUA_BARE_FIELDS(client::UpdateHUDScreenPosGroup, hudType, bUpdate, distenceText, startPos);
