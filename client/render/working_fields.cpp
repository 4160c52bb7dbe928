// Private fields of the drawing classes that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/render/features/fur_render_feature.h"
#include "client/render/features/kcolor_grading_lut_pass.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/features/kwrite_depth_render_feature.h"
#include "client/render/features/render_camera_to_texture.h"
#include "client/render/features/render_context.h"
#include "client/render/features/telm_mirror_reflection.h"
#include "client/render/quality/game_quality.h"
#include "client/render/quality/post_process_manager.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/render/renderers/render_entity.h"
#include "client/render/renderers/telm_quality_feature.h"
#include "client/render/shadows/kdirection_shadow_caster_pass.h"
#include "client/render/shadows/kdirection_shadow_feature_render.h"
#include "client/render/shadows/kmix_direction_shadow_caster_pass.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/render/shadows/per_object_shadow_renderer_feature.h"
#include "client/render/shadows/per_object_shadow_resolve_renderer_feature.h"
#include "client/render/shadows/per_object_shadow_settings.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/render/shadows/shadow_params_setting_pass.h"

using namespace client;
using namespace client::Vorn::RenderFeature;
using namespace client::Vorn::Rendering;

// The second argument is the name that the rules use, the third the member behind it. The rules'
// name must stay as it is when the member is renamed.
LUA_FIELD(FurRenderFeature, m_ScriptablePass, pass_);

// These members have the same name on both sides, so renaming one here also changes what the rules
// must ask for.
LUA_FIELDS(GameQuality, curQLevel, maxMonoUsedSize);
// A fourth argument leads one step deeper, into a part of the member. The two flat fields of the
// rules, for the value and for its lock, thus share one PinnedSetting.
LUA_FIELD(GameQuality, _mainLightShadowMapResolution, shadowMapResolution_,
          &PinnedSetting<int>::wanted);
LUA_FIELD(GameQuality, _isLockShadowMapResolution, shadowMapResolution_,
          &PinnedSetting<int>::pinned);
LUA_FIELD(GameQuality, _isBloomEnable, bloom_, &PinnedSetting<bool>::wanted);
LUA_FIELD(GameQuality, _isLockBloom, bloom_, &PinnedSetting<bool>::pinned);
LUA_FIELD(GameQuality, _isTrackAvailable, tracks_, &PinnedSetting<bool>::wanted);
// Leads to the current value, not to the pinned mark as the other names with a lock do. The pinned
// mark of tracks_ is _isLockTrack, so this setting shows three of its parts.
LUA_FIELD(GameQuality, _isLockTrackAvailable, tracks_, &PinnedSetting<bool>::current);
LUA_FIELD(GameQuality, _isLockTrack, tracks_, &PinnedSetting<bool>::pinned);
// The type in the brackets has to match that of the member, here float, or the pointer doesn't fit
// and the line won't compile.
LUA_FIELD(GameQuality, _lastResolutionScale, resolution_, &PinnedSetting<float>::wanted);
LUA_FIELD(GameQuality, _isLockResolution, resolution_, &PinnedSetting<float>::pinned);
LUA_FIELD(GameQuality, _curShaderLod, shaderLod_, &PinnedSetting<int>::wanted);
LUA_FIELD(GameQuality, _isLockShaderLod, shaderLod_, &PinnedSetting<int>::pinned);
// The rules get the wanted value of hardShadows_ as it is stored; nothing is negated on the way.
LUA_FIELD(GameQuality, _isSoftShadowMapEnable, hardShadows_, &PinnedSetting<bool>::wanted);
LUA_FIELD(GameQuality, _isLockSoftShadowMap, hardShadows_, &PinnedSetting<bool>::pinned);
// From here to the end of the class, the names lead straight to plain members, with no wanted or
// pinned part.
LUA_FIELD(GameQuality, _isRainEffectEnable, rainEffect_);
LUA_FIELD(GameQuality, _isQualityAnimBakeShadow, bakedShadows_);
LUA_FIELD(GameQuality, _isLockPointShadow, pointShadowLocked_);
LUA_FIELD(GameQuality, _isAnimCrossFade, crossFade_);
LUA_FIELD(GameQuality, _isUIBlur, uiBlur_);
// The members of this line and the next differ by a single letter: cutsEffects_ belongs to
// cutEffectLvEnable and cutEffects_ to cutEffectLOD.
LUA_FIELD(GameQuality, cutEffectLvEnable, cutsEffects_);
LUA_FIELD(GameQuality, cutEffectLOD, cutEffects_);
LUA_FIELD(GameQuality, globalBaseMipmapLevel, baseMipmapLevel_);

// The names differ only in one capital letter, which is enough in Lua to make them two different
// names.
LUA_FIELD(PerObjectShadowHelper, mainlightDirection, mainLightDirection);

LUA_FIELD(PerObjectShadowImpl, hadNewRegister, hadNewRegister_);

LUA_FIELD(PerObjectShadowSettings, AtlasResolution, atlasResolution);

LUA_FIELD(RenderCameraToTexture, _rt, texture_);
LUA_FIELD(RenderCameraToTexture, _imageComponent, image_);

LUA_FIELDS(RenderEntity, shareMat, addRenderNum, defaultShader, transparentMat, telmQualityFeature);
LUA_FIELD(RenderEntity, _bUpRenderQueue, upRenderQueue_);
LUA_FIELD(RenderEntity, _bChangeShader, changeShader_);
LUA_FIELD(RenderEntity, _bActiveKeyWord, activeKeyWord_);

LUA_FIELDS(PostProcessManager, bloom, colorAdjustments);

LUA_FIELD(RenderPipeLineManager, _renderPipelineAsset, asset_);
LUA_FIELD(RenderPipeLineManager, _depthRef, depthUsers_);
LUA_FIELD(RenderPipeLineManager, _bDisableShadow, shadowsDisabled_);

LUA_FIELDS(ShadowMananger, proxyCamera, mainLight, isRenderShadow, originMask);
LUA_FIELD(ShadowMananger, _bigWorldDistance, rulesDistance_);
// This field and the next belong together: whether an update waits, and the count of frames that
// it has waited.
LUA_FIELD(ShadowMananger, _isDelayUpdate, updateWaits_);
LUA_FIELD(ShadowMananger, _lastDelayFrameCount, framesWaited_);
// ShadowMananger keeps two earlier fields of view. This one is lastFov_, while
// __LastCamFovPerFrame below leads to lastProxyFov_.
LUA_FIELD(ShadowMananger, _fov, lastFov_);
LUA_FIELD(ShadowMananger, m_CloseShadow, closed_);
LUA_FIELD(ShadowMananger, _lastViewChange, moved_);
LUA_FIELD(ShadowMananger, _UseBigWorldPreviewShadow, previewing_);
// The type is taken from the member itself, so it needs no name here. Three separate fields of the
// rules lead into the one member focus_.
LUA_FIELD(ShadowMananger, focusMode, focus_, &decltype(ShadowMananger::focus_)::on);
LUA_FIELD(ShadowMananger, focusCenter, focus_, &decltype(ShadowMananger::focus_)::center);
LUA_FIELD(ShadowMananger, focusUpdateSqrRadius, focus_,
          &decltype(ShadowMananger::focus_)::sqrRadius);
LUA_FIELD(ShadowMananger, __LastCamPosPerFrame, lastPosition_);
LUA_FIELD(ShadowMananger, __LastCamFovPerFrame, lastProxyFov_);

LUA_FIELD(TelmMirrorReflection, _enableMirrorTask, enableMirrorTask_);

LUA_FIELD(TelmQualityFeature, MRs, renderers_);
LUA_FIELD(TelmQualityFeature, CurQualityLevel, curQualityLevel_);

LUA_FIELD(PerObjectShadowPass, impl, impl_);

LUA_FIELD(PerObjectShadowRendererFeature, perObjectShadowPass, perObjectShadowPass_);

LUA_BARE_FIELDS(PerObjectShadowResolvePass, resolveSettings, block);

LUA_FIELD(PerObjectShadowResolveRendererFeature, perObjectShadowResolvePass,
          perObjectShadowResolvePass_);

LUA_FIELD(KColorGradingLutFeature, m_ScriptablePass, pass_);

LUA_FIELD(KColorGradingLutPass, m_LutBuilderLdr, lutBuilderLdr_);
LUA_FIELD(KColorGradingLutPass, m_LutBuilderHdr, lutBuilderHdr_);
LUA_FIELD(KColorGradingLutPass, m_HdrLutFormat, hdrLutFormat_);
LUA_FIELD(KColorGradingLutPass, m_ColorLutTarget, colorLutTarget_);

LUA_FIELD(KDirectionShadowCasterPass, m_MainLightShadowmapTexture, map_);
LUA_FIELD(KDirectionShadowCasterPass, m_Keep, keep_);

// The rules say m_ScriptablePass for the pass of four feature classes. Here the member is
// casterPass_, in the other three it is pass_.
LUA_FIELD(KDirectionShadowFeatureRender, m_ScriptablePass, casterPass_);

LUA_FIELD(KMixDirectionShadowCasterPass, K_Params, params_);
// This pass has two textures: the base map here, and on the next line map_, which has the same
// name for the rules as the map of KDirectionShadowCasterPass.
LUA_FIELD(KMixDirectionShadowCasterPass, m_BaseShadowmapTexture, baseMap_);
LUA_FIELD(KMixDirectionShadowCasterPass, m_MainLightShadowmapTexture, map_);
LUA_FIELD(KMixDirectionShadowCasterPass, m_CopyDepthMaterial, copyDepth_);

// The member is called casterPass_ as in KDirectionShadowFeatureRender, but the rules know it by
// another name, since this feature has a second pass for the settings.
LUA_FIELD(KMixDirectionShadowFeatureRender, m_StaticPass, casterPass_);
LUA_FIELD(KMixDirectionShadowFeatureRender, m_ShadowParamsSettingPass, settingPass_);
LUA_FIELD(KMixDirectionShadowFeatureRender, m_LastShadowType, lastType_);

LUA_FIELD(KRenderFeatrueManager, rts, textures_);

// Width and height are the two halves of one vector: a map of 2048 by 1024 reads as 2048 here and
// as 1024 on the next line.
LUA_FIELD(KShadowCasterPass, m_ShadowmapWidth, mapSize_, &engine::Vec2i::x);
LUA_FIELD(KShadowCasterPass, m_ShadowmapHeight, mapSize_, &engine::Vec2i::y);

LUA_FIELD(KWriteDepthRenderFeature, m_ScriptablePass, pass_);

LUA_FIELD(RenderContext, cmdRenders, renders_);

// Fields of the data that a render pass gets for a frame.
LUA_FIELD(engine::FrameData, camera, camera);
LUA_FIELD(engine::FrameData, settings, settings);
