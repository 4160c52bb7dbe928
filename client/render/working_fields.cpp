// Private fields that the rules know by name.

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

LUA_FIELD(client::FurRenderFeature, m_ScriptablePass, pass_);

LUA_FIELD(client::GameQuality, _curQLevel, curQLevel_);
LUA_FIELD(client::GameQuality, _maxMonoUsedSize, maxMonoUsedSize_);
LUA_FIELD(client::GameQuality, _mainLightShadowMapResolution, shadowMapResolution_,
          &client::PinnedSetting<int>::wanted);
LUA_FIELD(client::GameQuality, _isLockShadowMapResolution, shadowMapResolution_,
          &client::PinnedSetting<int>::pinned);
LUA_FIELD(client::GameQuality, _isBloomEnable, bloom_, &client::PinnedSetting<bool>::wanted);
LUA_FIELD(client::GameQuality, _isLockBloom, bloom_, &client::PinnedSetting<bool>::pinned);
LUA_FIELD(client::GameQuality, _isTrackAvailable, tracks_, &client::PinnedSetting<bool>::wanted);
LUA_FIELD(client::GameQuality, _isLockTrackAvailable, tracks_,
          &client::PinnedSetting<bool>::current);
LUA_FIELD(client::GameQuality, _isLockTrack, tracks_, &client::PinnedSetting<bool>::pinned);
LUA_FIELD(client::GameQuality, _lastResolutionScale, resolution_,
          &client::PinnedSetting<float>::wanted);
LUA_FIELD(client::GameQuality, _isLockResolution, resolution_,
          &client::PinnedSetting<float>::pinned);
LUA_FIELD(client::GameQuality, _curShaderLod, shaderLod_, &client::PinnedSetting<int>::wanted);
LUA_FIELD(client::GameQuality, _isLockShaderLod, shaderLod_, &client::PinnedSetting<int>::pinned);
LUA_FIELD(client::GameQuality, _isSoftShadowMapEnable, hardShadows_,
          &client::PinnedSetting<bool>::wanted);
LUA_FIELD(client::GameQuality, _isLockSoftShadowMap, hardShadows_,
          &client::PinnedSetting<bool>::pinned);
LUA_FIELD(client::GameQuality, _isRainEffectEnable, rainEffect_);
LUA_FIELD(client::GameQuality, _isQualityAnimBakeShadow, bakedShadows_);
LUA_FIELD(client::GameQuality, _isLockPointShadow, pointShadowLocked_);
LUA_FIELD(client::GameQuality, _isAnimCrossFade, crossFade_);
LUA_FIELD(client::GameQuality, _isUIBlur, uiBlur_);
LUA_FIELD(client::GameQuality, cutEffectLvEnable, cutsEffects_);
LUA_FIELD(client::GameQuality, cutEffectLOD, cutEffects_);
LUA_FIELD(client::GameQuality, globalBaseMipmapLevel, baseMipmapLevel_);

LUA_FIELD(client::PerObjectShadowHelper, mainlightDirection, mainLightDirection);

LUA_FIELD(client::PerObjectShadowImpl, hadNewRegister, hadNewRegister_);

LUA_FIELD(client::PerObjectShadowSettings, AtlasResolution, atlasResolution);

LUA_FIELD(client::RenderCameraToTexture, _rt, texture_);
LUA_FIELD(client::RenderCameraToTexture, _imageComponent, image_);

LUA_FIELD(client::RenderEntity, _shareMat, shareMat_);
LUA_FIELD(client::RenderEntity, _addRenderNum, addRenderNum_);
LUA_FIELD(client::RenderEntity, _defaultShader, defaultShader_);
LUA_FIELD(client::RenderEntity, _transparentMat, transparentMat_);
LUA_FIELD(client::RenderEntity, _telmQualityFeature, telmQualityFeature_);
LUA_FIELD(client::RenderEntity, _bUpRenderQueue, upRenderQueue_);
LUA_FIELD(client::RenderEntity, _bChangeShader, changeShader_);
LUA_FIELD(client::RenderEntity, _bActiveKeyWord, activeKeyWord_);

LUA_FIELD(client::PostProcessManager, _bloom, bloom_);
LUA_FIELD(client::PostProcessManager, _colorAdjustments, colorAdjustments_);

LUA_FIELD(client::RenderPipeLineManager, _renderPipelineAsset, asset_);
LUA_FIELD(client::RenderPipeLineManager, _depthRef, depthUsers_);
LUA_FIELD(client::RenderPipeLineManager, _bDisableShadow, shadowsDisabled_);

LUA_FIELD(client::ShadowMananger, _proxyCamera, proxyCamera_);
LUA_FIELD(client::ShadowMananger, _mainLight, mainLight_);
LUA_FIELD(client::ShadowMananger, _isRenderShadow, isRenderShadow_);
LUA_FIELD(client::ShadowMananger, _originMask, originMask_);
LUA_FIELD(client::ShadowMananger, _bigWorldDistance, rulesDistance_);
LUA_FIELD(client::ShadowMananger, _isDelayUpdate, updateWaits_);
LUA_FIELD(client::ShadowMananger, _lastDelayFrameCount, framesWaited_);
LUA_FIELD(client::ShadowMananger, _fov, lastFov_);
LUA_FIELD(client::ShadowMananger, m_CloseShadow, closed_);
LUA_FIELD(client::ShadowMananger, _lastViewChange, moved_);
LUA_FIELD(client::ShadowMananger, _UseBigWorldPreviewShadow, previewing_);
LUA_FIELD(client::ShadowMananger, focusMode, focus_, &decltype(client::ShadowMananger::focus_)::on);
LUA_FIELD(client::ShadowMananger, focusCenter, focus_,
          &decltype(client::ShadowMananger::focus_)::center);
LUA_FIELD(client::ShadowMananger, focusUpdateSqrRadius, focus_,
          &decltype(client::ShadowMananger::focus_)::sqrRadius);
LUA_FIELD(client::ShadowMananger, __LastCamPosPerFrame, lastPosition_);
LUA_FIELD(client::ShadowMananger, __LastCamFovPerFrame, lastProxyFov_);

LUA_FIELD(client::TelmMirrorReflection, _enableMirrorTask, enableMirrorTask_);

LUA_FIELD(client::TelmQualityFeature, MRs, renderers_);
LUA_FIELD(client::TelmQualityFeature, CurQualityLevel, curQualityLevel_);

LUA_FIELD(client::Vorn::RenderFeature::PerObjectShadowPass, impl, impl_);

LUA_FIELD(client::Vorn::RenderFeature::PerObjectShadowRendererFeature, perObjectShadowPass,
          perObjectShadowPass_);

LUA_FIELD(client::Vorn::RenderFeature::PerObjectShadowResolvePass, resolveSettings,
          resolveSettings_);
LUA_FIELD(client::Vorn::RenderFeature::PerObjectShadowResolvePass, block, block_);

LUA_FIELD(client::Vorn::RenderFeature::PerObjectShadowResolveRendererFeature,
          perObjectShadowResolvePass, perObjectShadowResolvePass_);

LUA_FIELD(client::Vorn::Rendering::KColorGradingLutFeature, m_ScriptablePass, pass_);

LUA_FIELD(client::Vorn::Rendering::KColorGradingLutPass, m_LutBuilderLdr, lutBuilderLdr_);
LUA_FIELD(client::Vorn::Rendering::KColorGradingLutPass, m_LutBuilderHdr, lutBuilderHdr_);
LUA_FIELD(client::Vorn::Rendering::KColorGradingLutPass, m_HdrLutFormat, hdrLutFormat_);
LUA_FIELD(client::Vorn::Rendering::KColorGradingLutPass, m_ColorLutTarget, colorLutTarget_);

LUA_FIELD(client::Vorn::Rendering::KDirectionShadowCasterPass, m_MainLightShadowmapTexture, map_);
LUA_FIELD(client::Vorn::Rendering::KDirectionShadowCasterPass, m_Keep, keep_);

LUA_FIELD(client::Vorn::Rendering::KDirectionShadowFeatureRender, m_ScriptablePass, casterPass_);

LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowCasterPass, K_Params, params_);
LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowCasterPass, m_BaseShadowmapTexture, baseMap_);
LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowCasterPass, m_MainLightShadowmapTexture,
          map_);
LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowCasterPass, m_CopyDepthMaterial, copyDepth_);

LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowFeatureRender, m_StaticPass, casterPass_);
LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowFeatureRender, m_ShadowParamsSettingPass,
          settingPass_);
LUA_FIELD(client::Vorn::Rendering::KMixDirectionShadowFeatureRender, m_LastShadowType, lastType_);

LUA_FIELD(client::Vorn::Rendering::KRenderFeatrueManager, rts, textures_);

LUA_FIELD(client::Vorn::Rendering::KShadowCasterPass, m_ShadowmapWidth, mapSize_,
          &engine::Vec2i::x);
LUA_FIELD(client::Vorn::Rendering::KShadowCasterPass, m_ShadowmapHeight, mapSize_,
          &engine::Vec2i::y);

LUA_FIELD(client::Vorn::Rendering::KWriteDepthRenderFeature, m_ScriptablePass, pass_);

LUA_FIELD(client::Vorn::Rendering::RenderContext, cmdRenders, renders_);

// What a pass gets.
LUA_FIELD(engine::FrameData, camera, camera);
LUA_FIELD(engine::FrameData, settings, settings);
