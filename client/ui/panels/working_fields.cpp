// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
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
