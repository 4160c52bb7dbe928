// The single settings that make up a quality level.
#include <optional>

#include "client/city/ground/bake_city_road_render.h"
#include "client/core/event_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua/forward.h"
#include "client/core/lua_data_interface.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/player_leaves.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/render/quality/game_quality.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/shell/game.h"
#include "client/shell/game_settings.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/shader_values.h"
#include "engine/pipeline/picture_settings.h"

namespace client {
namespace {

// Switching this shader keyword on excludes soft shadows, so the setting behind it holds the
// opposite of what callers ask for: soft true is stored as hard false.
constexpr const char* hardShadows = "_SHADOWS_SOFT_EXCLUDE";

void ApplyShadowMapResolution(int resolution) {
  // As long as nobody has asked for a shadow map of some size, the pipeline's own size stays.
  if (resolution > 0) RenderPipeLineManager::Instance()->SetShadowMapResolution(resolution);
}
void ApplyHardShadows(bool enable) { engine::shaderGlobals().setKeyword(hardShadows, enable); }
void ApplyBloom(bool enable) { engine::pictureSettings().bloom = enable; }
void ApplyResolution(float scale) {
  Vorn::Quality::DynamicResolution::Instance()->SetGlobalResolutionScale(scale);
}

// Carries no value and is sent on locking and on cancelling alike, so a listener has to ask
// IsLockBloomDisable for the new state.
void TellBloomLock() { TellRules(LuaEventKey::OnLockBloom, {}); }

// The screen's own brightness, while it is locked at another one.
std::optional<float>& BrightnessBefore() {
  // The reference is bound on the first call, so locking, cancelling and CancelLocks all work on
  // one shared value.
  static auto& before = engine::Loop::untilEnd<std::optional<float>>();
  return before;
}

// The effects of the world, or none while no effects are shown at all.
Ref<EffectMngr> Effects() {
  // The module is looked up before Instance() is touched. Callers get none while it isn't
  // registered, and then do nothing or answer -1.
  bool shown = Game::Instance()->IsRegisterModule(ClassRef::Of<EffectMngr>());
  return shown ? Ref<EffectMngr>(EffectMngr::Instance()) : none;
}

}  // namespace

// Ends the locks held here, in the effects and in the game settings. A pinned setting goes back to
// the value last asked for, even if that was asked for during the lock.
void GameQuality::CancelLocks() {
  LUA_METHOD(CancelLocks);
  auto cancel = [](auto&... settings) {
    ((settings.pinned ? settings.CancelLock() : void()), ...);
  };
  // Settings that aren't pinned are passed over, because CancelLock applies the wanted value even
  // without a lock. resolution_, for example, would push its starting scale of 1 to
  // DynamicResolution although nobody had asked for it.
  cancel(shadowMapResolution_, hardShadows_, bloom_, resolution_, shaderLod_, tracks_);
  // Tested first, since cancelling writes a brightness of -1 even when none was locked.
  if (BrightnessBefore()) CancelLockScreenBrightness();
  engine::pictureSettings().forceCommonResolution = pointShadowLocked_ = false;
  if (Ref<EffectMngr> effects = EffectMngr::InstanceIfAlive()) effects->CancelLockEffectLv();
  GameSettings::CancelLock();
}

// Pairs each setting with its starting value and the function that applies it. Nothing is applied
// yet, so the engine keeps its own state until the first Set, Lock or CancelLock. A shadow map
// size of 0 means that nobody has chosen one, and the shader level starts at what the engine has
// at this moment. tracks_ keeps the default function, which does nothing, as its value is read
// through IsTrackAvailable.
GameQuality::GameQuality()
    : shadowMapResolution_{0, ApplyShadowMapResolution},
      hardShadows_{false, ApplyHardShadows},
      bloom_{true, ApplyBloom},
      resolution_{1, ApplyResolution},
      shaderLod_{engine::Shader::maxLevel(), engine::Shader::setMaxLevel},
      tracks_{true} {
  LUA_CONSTRUCTOR(GameQuality);
}

// Settings that only the render pipeline knows
LUA_FORWARD(GameQuality, SetHDR, RenderPipeLineManager, SetHDR);
// The two names differ in spelling, here and for SetSRPBatcher below, so renaming either side
// means changing the forward as well.
LUA_FORWARD(GameQuality, SetAddtionLight, RenderPipeLineManager, SetAddtionalLight);
// Leads to SetDepth and not to SetDepthRender, so it doesn't count as a user of the depth: true
// gives a texture only while SetDepthRender has counted somebody who needs one.
LUA_FORWARD(GameQuality, SetDepthTexture, RenderPipeLineManager, SetDepth);
LUA_FORWARD(GameQuality, SetSRPBatcher, RenderPipeLineManager, SetSRPBacther);
LUA_FORWARD(GameQuality, DisableReceiveShadows, RenderPipeLineManager,
            DisablePipelineReceiveShadows);
LUA_FORWARD(GameQuality, GetCurMainLightShadowmapResolution, RenderPipeLineManager,
            CurRenderPipelineMainLightShadowmapResolution);

// Shadows

void GameQuality::SetShadow(bool enable) {
  LUA_METHOD(SetShadow, enable);
  RenderPipeLineManager::Instance()->SetShadow(enable);
  // Comes second, so that the cameras refresh when the pipeline already has the new switch.
  CameraManager::Instance()->RefreshShadowPass();
}

void GameQuality::SetShadowMapResolution(int resolution) {
  LUA_METHOD(SetShadowMapResolution, resolution);
  // During a lock this only notes the size as wanted and applies the locked size again. The other
  // pinned settings below behave the same way.
  shadowMapResolution_.Set(resolution);
}
void GameQuality::SetShadowMapReolustionHigh() {
  LUA_METHOD(SetShadowMapReolustionHigh);
  SetShadowMapResolution(2048);
}
void GameQuality::SetShadowMapReolustionNormal() {
  LUA_METHOD(SetShadowMapReolustionNormal);
  SetShadowMapResolution(1024);
}
// Applies the size last asked for once more. If that is still 0, ApplyShadowMapResolution ignores
// it and the pipeline's size stays; during a lock the locked size is applied instead.
void GameQuality::DefualtShadowMapResolution() {
  LUA_METHOD(DefualtShadowMapResolution);
  SetShadowMapResolution(shadowMapResolution_.wanted);
}
// Locks the size, and first makes sure that there is one to come back to. With nothing chosen and
// a pipeline size of 2048, Lock(1024) notes 2048 as wanted, and cancelling applies 2048. Without
// that step cancelling would apply 0, which is ignored, and 1024 would stay. A size that was
// already chosen is kept as it is.
void GameQuality::LockShadowMapResolution(int resolution) {
  LUA_METHOD(LockShadowMapResolution, resolution);
  int& wanted = shadowMapResolution_.wanted;
  if (wanted <= 0)
    wanted = RenderPipeLineManager::Instance()->CurRenderPipelineMainLightShadowmapResolution();
  shadowMapResolution_.Lock(resolution);
}
void GameQuality::CancelLockShadowMapResolution() {
  LUA_METHOD(CancelLockShadowMapResolution);
  shadowMapResolution_.CancelLock();
}

void GameQuality::SetSoftShadowMap(bool enable) {
  LUA_METHOD(SetSoftShadowMap, enable);
  // Negated, as in LockSoftShadowMap, because the setting stores hard shadows.
  hardShadows_.Set(!enable);
}
void GameQuality::LockSoftShadowMap(bool enable) {
  LUA_METHOD(LockSoftShadowMap, enable);
  hardShadows_.Lock(!enable);
}
void GameQuality::CancelLockSoftShadowMap() {
  LUA_METHOD(CancelLockSoftShadowMap);
  hardShadows_.CancelLock();
}
bool GameQuality::IsSoftShadowEnable() const {
  LUA_GET(IsSoftShadowEnable);
  // Reads the keyword itself and not hardShadows_, so the answer also follows a lock and a keyword
  // switched through SetShaderGlobalKey.
  return !engine::shaderGlobals().keyword(hardShadows);
}

void GameQuality::ConfigDynamicShadowPass(bool enable) {
  LUA_METHOD(ConfigDynamicShadowPass, enable);
  auto& shadow = *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
  shadow.ConfigDynamicPass = enable;
  shadow.immediately = true;
}

void GameQuality::SetAnimBakeShadowAvailable(bool available) {
  LUA_METHOD(SetAnimBakeShadowAvailable, available);
  // The exchange stores the new value and gives back the old one, so asking twice for the same
  // value posts one message at most. The field is already new when the message goes out, and a
  // listener that asks IsUseAnimBakeShadow gets the new answer.
  if (std::exchange(bakedShadows_, available) == available) return;
  EventManager::Instance()->PostMessage(EEventType::ArmShadowStyleChange, none);
}
bool GameQuality::IsUseAnimBakeShadow() const { LUA_GET(IsUseAnimBakeShadow, bakedShadows_); }
void GameQuality::LockPointShadow() {
  LUA_METHOD(LockPointShadow);
  // Set before the message is posted, so that a listener asking IsLockPointShadow sees the lock.
  // CancelLockPointShadow keeps the same order. Unlike the baked shadows, a repeated call posts
  // again.
  pointShadowLocked_ = true;
  EventManager::Instance()->PostMessage(EEventType::LockPointShadowEvent, none);
}
void GameQuality::CancelLockPointShadow() {
  LUA_METHOD(CancelLockPointShadow);
  pointShadowLocked_ = false;
  EventManager::Instance()->PostMessage(EEventType::CancelLockPointShadowEvent, none);
}
bool GameQuality::IsLockPointShadow() const { LUA_GET(IsLockPointShadow, pointShadowLocked_); }

// The picture's glow, sharpness and brightness

void GameQuality::SetBloomEnable(bool enable) {
  LUA_METHOD(SetBloomEnable, enable);
  bloom_.Set(enable);
}
void GameQuality::LockSetBloom(bool enable) {
  LUA_METHOD(LockSetBloom, enable);
  bloom_.Lock(enable);
  // Sent after the lock is in place, since the rules may ask IsLockBloomDisable while they handle
  // it.
  TellBloomLock();
}
void GameQuality::CancelLockSetBloom() {
  LUA_METHOD(CancelLockSetBloom);
  bloom_.CancelLock();
  TellBloomLock();
}
bool GameQuality::IsBloomEnable() const { LUA_GET(IsBloomEnable, engine::pictureSettings().bloom); }
bool GameQuality::IsLockBloomDisable() const {
  LUA_GET(IsLockBloomDisable);
  // True only for a lock that holds the bloom off. LockSetBloom(false) gives true, while
  // LockSetBloom(true), or SetBloomEnable(false) without a lock, gives false.
  return bloom_.pinned && !IsBloomEnable();
}

void GameQuality::SetSceneCameraResolution(float scale) {
  LUA_METHOD(SetSceneCameraResolution, scale);
  resolution_.Set(scale);
}
void GameQuality::LockSceneCameraResolution(float scale, bool isGlobal) {
  LUA_METHOD(LockSceneCameraResolution, scale, isGlobal);
  // A lock that isn't global leaves this flag as it was, so it doesn't end the force of an earlier
  // global one.
  if (isGlobal) engine::pictureSettings().forceCommonResolution = true;
  resolution_.Lock(scale);
}
void GameQuality::CancelLockSceneCameraResolution(bool isGlobal) {
  LUA_METHOD(CancelLockSceneCameraResolution, isGlobal);
  // Pass the same isGlobal as for the lock: a global lock cancelled with false gives the scale
  // back but leaves the common resolution forced.
  if (isGlobal) engine::pictureSettings().forceCommonResolution = false;
  resolution_.CancelLock();
}
float GameQuality::GetCurGlobalCameraResolution() const {
  LUA_METHOD(GetCurGlobalCameraResolution);
  // Answers what the picture settings hold, which is not read from resolution_, the scale that was
  // asked for.
  return engine::pictureSettings().resolution;
}

void GameQuality::SetAA(bool enable) {
  LUA_METHOD(SetAA, enable);
  RenderPipeLineManager::Instance()->SetAA(enable);
}
void GameQuality::SetAA(int level) {
  LUA_METHOD_N(2, SetAA, level);
  RenderPipeLineManager::Instance()->SetAA(level);
}
void GameQuality::SetRenderTextureAA(int level) {
  LUA_METHOD(SetRenderTextureAA, level);
  RenderTextureAA = 2;
}

void GameQuality::LockScreenBrightness(float scale) {
  LUA_METHOD(LockScreenBrightness, scale);
  std::optional<float>& before = BrightnessBefore();
  if (!before) before = GameUtility::GetScreenBrightness();
  GameUtility::SetScreenBrightness(*before * scale);
}
void GameQuality::CancelLockScreenBrightness() {
  LUA_METHOD(CancelLockScreenBrightness);
  // Forgotten here, so that the next lock starts from the brightness of its own time. The old
  // value serves for scaling and isn't written back; -1 hands control to the phone.
  BrightnessBefore().reset();
  GameUtility::SetScreenBrightness(-1);
}

// Shaders and textures

void GameQuality::SetShaderLod(int value) {
  LUA_METHOD(SetShaderLod, value);
  shaderLod_.Set(value);
}
void GameQuality::LockShaderLod(int value) {
  LUA_METHOD(LockShaderLod, value);
  shaderLod_.Lock(value);
}
void GameQuality::CancelLockShaderLod() {
  LUA_METHOD(CancelLockShaderLod);
  shaderLod_.CancelLock();
}
int GameQuality::GetCurShaderLod() const {
  LUA_METHOD(GetCurShaderLod);
  // Asks the engine, so during a lock the answer is the locked level and not the wanted one.
  return engine::Shader::maxLevel();
}

// Switches a keyword directly, past any PinnedSetting. Using it for the soft shadow keyword would
// override a lock without hardShadows_ knowing, until that setting is next applied.
void GameQuality::SetShaderGlobalKey(const std::string& keyword, bool enable) {
  LUA_METHOD(SetShaderGlobalKey, keyword, enable);
  engine::shaderGlobals().setKeyword(keyword, enable);
}
void GameQuality::SetSoftMaskOptimize(bool enable) {
  LUA_METHOD(SetSoftMaskOptimize, enable);
  engine::pictureSettings().simpleSoftMasks = enable;
}

void GameQuality::SetQualityAnisoFilter(bool enable) {
  LUA_METHOD(SetQualityAnisoFilter, enable);
  engine::device().quality.anisotropicFilter = enable;
}
void GameQuality::SetGlobalBaseMipmapLevel(int level) {
  LUA_METHOD(SetGlobalBaseMipmapLevel, level);
  // Kept apart from the engine's textureLimit, which SetTextureStreamingSetting writes too.
  // GetGlobalBaseMipmapLevel therefore answers the level last given here.
  baseMipmapLevel_ = level;
  engine::device().quality.textureLimit = level;
}
int GameQuality::GetGlobalBaseMipmapLevel() const {
  LUA_METHOD(GetGlobalBaseMipmapLevel);
  return baseMipmapLevel_;
}

// Takes the texture streaming from the Lua table QualityConfig, which answers in a fixed order: on
// (1) or off, the most levels left out, the texture limit, the memory. Further numbers are
// ignored. The values are applied one by one, so an answer with two numbers sets the first two and
// then throws at the third.
void GameQuality::SetTextureStreamingSetting() {
  LUA_METHOD(SetTextureStreamingSetting);
  engine::Device::Quality& quality = engine::device().quality;
  quality.textureStreaming.allCameras = false;
  quality.textureStreaming.dropsUnused = false;
  auto values = LuaDataInterface::CallLuaFunction<std::vector<int>>(
      "Define/QualityConfig.lua", "QualityConfig", "GetTextureStreamingSetting");
  auto value = [&](size_t place) {
    if (place < values.size()) return values[place];
    throw engine::Error("QualityConfig.GetTextureStreamingSetting must answer 4 numbers, not " +
                        std::to_string(values.size()));
  };
  quality.textureStreaming.on = value(0) == 1;
  quality.textureStreaming.mostLeftOut = value(1);
  // Replaces the limit that SetGlobalBaseMipmapLevel has set; whichever of the two runs last
  // decides.
  quality.textureLimit = value(2);
  quality.textureStreaming.memory = value(3);
}

// Details of the world that a quality level may leave out

void GameQuality::SetTrackAvailable(bool available) {
  LUA_METHOD(SetTrackAvailable, available);
  // Has no function to apply it, so a change takes effect when somebody next asks
  // IsTrackAvailable.
  tracks_.Set(available);
}
void GameQuality::LockTrackAvailable(bool available) {
  LUA_METHOD(LockTrackAvailable, available);
  tracks_.Lock(available);
}
void GameQuality::CancelLockTrackAvailable() {
  LUA_METHOD(CancelLockTrackAvailable);
  tracks_.CancelLock();
}
bool GameQuality::IsTrackAvailable() const { LUA_GET(IsTrackAvailable, tracks_.current); }

void GameQuality::SetAnimCrossFade(bool enable) {
  LUA_METHOD(SetAnimCrossFade, enable);
  // Leaves early when nothing changes, which spares the listeners. Otherwise field and keyword are
  // both new before the listeners run.
  if (std::exchange(crossFade_, enable) == enable) return;
  engine::shaderGlobals().setKeyword("_Blend_CROSSFADE_ON", enable);
  // An error of a listener must not stop the rule that is setting the whole level.
  engine::guarded("OnBakeAnimCrossFadeChange", [&] { OnBakeAnimCrossFadeChange(); });
}
bool GameQuality::IsAnimCrossFade() const { LUA_GET(IsAnimCrossFade, crossFade_); }

void GameQuality::SetRainEffectEnable(bool enable) {
  LUA_METHOD(SetRainEffectEnable, enable);
  rainEffect_ = enable;
}
bool GameQuality::IsRainEffectEnable() const { LUA_GET(IsRainEffectEnable, rainEffect_); }
void GameQuality::SetUIBlur(bool enable) {
  LUA_METHOD(SetUIBlur, enable);
  uiBlur_ = enable;
}
bool GameQuality::ISUICanBlur() const { LUA_GET(ISUICanBlur, uiBlur_); }
void GameQuality::EnableCameraShake(bool enable) {
  LUA_METHOD(EnableCameraShake, enable);
  BigWorldManager::Instance()->BigWorldShakeCam = enable;
}

void GameQuality::OpenBakeRoad(int ok, int size, int bakeShadow) {
  LUA_METHOD(OpenBakeRoad, ok, size, bakeShadow);
  // The rules pass numbers for switches, where exactly 1 means yes. Mind the order: the shadow
  // switch goes before the size here.
  BakeCityRoadRender::ChangeConfig(ok == 1, bakeShadow == 1, size);
}
void GameQuality::OpenBakeBigWorldLand(int ok, int size, int bakeShadow) {
  LUA_METHOD(OpenBakeBigWorldLand, ok, size, bakeShadow);
  Vorn::Rendering::KBigWorldLandBakeRenderFeature::ConfigEnable(ok == 1);
}

// Quality of effects

void GameQuality::SetCutEffectLOD(int enable, const std::vector<int>& lod) {
  LUA_METHOD(SetCutEffectLOD, enable, lod);
  // The place in this list is the Id of a level of detail, as GetCutEffectLv looks it up.
  cutEffects_ = lod;
  cutsEffects_ = enable > 0;
}

// Finds how far effects are cut at the current level of detail. With the list 0, 1, 3, an Id of 2
// gives 3. An Id of 3 lies past the end and gives 0, as do a negative Id, no current level, and
// cutting switched off.
int GameQuality::GetCutEffectLv() const {
  LUA_METHOD(GetCutEffectLv);
  if (!cutsEffects_) return 0;
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  bool known = band && band->Id >= 0 && band->Id < std::ssize(cutEffects_);
  return known ? cutEffects_[band->Id] : 0;
}

void GameQuality::LockWorldEffectLv(int count, float freq) {
  LUA_METHOD(LockWorldEffectLv, count, freq);
  // Without shown effects the lock is dropped and not kept for later.
  if (Ref<EffectMngr> effects = Effects()) effects->LockEffectLv(count, freq);
}
void GameQuality::CancelLockWorldEffectLv() {
  LUA_METHOD(CancelLockWorldEffectLv);
  // The lock is cancelled even while no effects are shown: the next world would keep it otherwise.
  if (Ref<EffectMngr> effects = EffectMngr::InstanceIfAlive()) effects->CancelLockEffectLv();
}
int GameQuality::GetCurEffectLvCount() const {
  LUA_METHOD(GetCurEffectLvCount);
  Ref<EffectMngr> effects = Effects();
  // -1 tells the caller that no effects are shown, here and in the next two getters.
  return effects ? effects->GetEffectAnimCountByEffectLv() : -1;
}
float GameQuality::GetCurEffectLvFreq() const {
  LUA_METHOD(GetCurEffectLvFreq);
  Ref<EffectMngr> effects = Effects();
  return effects ? effects->CurWorldEffectFreq() : -1;
}
int GameQuality::GetCurEffectLv() const {
  LUA_METHOD(GetCurEffectLv);
  Ref<EffectMngr> effects = Effects();
  return effects ? effects->CurEffectLevel() : -1;
}

// When a player leaves, his locks end, and so do the settings that a quality level needn't mention.
const PlayerLeaves choices("choices of quality", [] {
  Ref<GameQuality> quality = GameQuality::Instance();
  // Runs first, so that the values set below meet no lock of the player who left.
  quality->CancelLocks();
  quality->SetRainEffectEnable(true);
  quality->SetGlobalBaseMipmapLevel(0);
  // CancelLocks resets the brightness only if it was locked through LockScreenBrightness; this
  // also covers one that was set directly.
  GameUtility::SetScreenBrightness(-1);  // back to the phone's own brightness
});

}  // namespace client
