#pragma once
#include "client/assets/asset_system.h"
#include "client/core/lua/value.h"
#include "client/core/manager_base.h"
#include "client/core/res_define.h"
#include "client/render/quality/pinned_setting.h"
#include "engine/base/describe.h"

namespace client {

enum class QualityLevel { None = -1, Low = 0, Normal = 1, High = 2, Ultimate = 3, Max = 4 };
BOOST_DESCRIBE_ENUM(QualityLevel, None, Low, Normal, High, Ultimate, Max)

// How much the game shows: one quality level for all of it, and what the player chose. What a level
// means is up to the rules: their function for it calls the setters below.
//
// The rules may lock a value for a while. Its setter then only remembers what it is asked for,
// until the lock is cancelled. A lock has no owner and outlasts a change of the level.
//
// The rules find some methods of RenderPipeLineManager in this class, too
// (game_quality_settings.cpp).
class GameQuality : public ManagerBase<GameQuality> {
 public:
  DEFINE_NESTED_ENUM(GameCustomEnum, None, GameQuality, Bloom)
  DEFINE_NESTED_ENUM(SwitchEnum, None, On, Off)

  static constexpr const char* CUSTOM_GAME_QUALITY = "CUSTOM_GAME_QUALITY";
  static constexpr const char* CUSTOM_BLOOM = "CUSTOM_BLOOM";

  GameQuality();
  void Init();
  // Chooses the quality level and starts the asset system. The level is applied once the rules run.
  void DefaultParam();
  void CancelLocks();  // cancels all locks of the rules
  void SetAssetQuality(Vorn::Res::EAssetLoadMode resMode, ResDefine::ResQuality resQuality);

  // The quality level
  int GetDefaultQuality() const;  // the level that suits the device
  void SetDefaultQuality();       // forgets what the player chose
  void SwitchDefaultQuality();    // applies the current level
  // Applies a quality level. Another one than the current also clears the player's choices.
  void SwitchLevel(QualityLevel level);
  void SwitchLevelInt(int level);
  void SetLowLevel();
  void SetNormalLevel();
  void SetHighLevel();
  void SetUltimateLevel();
  QualityLevel CurQualityLv() const;

  // What the player chose, as a QualityLevel or a SwitchEnum. A new level is only remembered: the
  // caller switches to it.
  Value GetCustomSettings(GameCustomEnum kind);
  void SetCustomSettings(GameCustomEnum kind, const Value& value);
  void SetCustomSettingsInt(GameCustomEnum kind, int value);
  void ClearAllLocalQualitySettings();
  bool IsBloomCustom() const;

  // Shadows. A resolution is the width and height of the main light's shadow map in texels.
  void SetShadow(bool enable);
  void SetShadowMapResolution(int resolution);
  void SetShadowMapReolustionHigh();
  void SetShadowMapReolustionNormal();
  void DefualtShadowMapResolution();  // applies the resolution that was last asked for
  void LockShadowMapResolution(int resolution);
  void CancelLockShadowMapResolution();
  void SetSoftShadowMap(bool enable);
  void LockSoftShadowMap(bool enable);
  void CancelLockSoftShadowMap();
  bool IsSoftShadowEnable() const;
  void ConfigDynamicShadowPass(bool enable);  // moving things cast shadows, too
  // Animated crowds cast shadows of their shape, or a blob for each soldier while that is locked.
  void SetAnimBakeShadowAvailable(bool available);
  bool IsUseAnimBakeShadow() const;
  void LockPointShadow();
  void CancelLockPointShadow();
  bool IsLockPointShadow() const;

  // The picture's glow, sharpness and brightness
  void SetBloomEnable(bool enable);
  void LockSetBloom(bool enable);
  void CancelLockSetBloom();
  bool IsBloomEnable() const;
  bool IsLockBloomDisable() const;
  // Scenes are drawn at this part of the full resolution. A global lock overrules cameras that have
  // a resolution of their own.
  void SetSceneCameraResolution(float scale);
  void LockSceneCameraResolution(float scale, bool isGlobal);
  void CancelLockSceneCameraResolution(bool isGlobal);
  float GetCurGlobalCameraResolution() const;
  void SetAA(bool enable);
  void SetAA(int level);                   // levels are those of RenderPipeLineManager
  void SetRenderTextureAA(int level);      // does nothing: 2 samples stay
  void LockScreenBrightness(float scale);  // `scale` is a factor for the present brightness
  void CancelLockScreenBrightness();       // back to the system's brightness

  // Shaders and textures. Shaders above the given level of detail use their simpler versions.
  void SetShaderLod(int value);
  void LockShaderLod(int value);
  void CancelLockShaderLod();
  int GetCurShaderLod() const;
  void SetShaderGlobalKey(const std::string& keyword, bool enable);
  void SetSoftMaskOptimize(bool enable);
  void SetQualityAnisoFilter(bool enable);
  // Leaves out the `level` largest sizes of each texture.
  void SetGlobalBaseMipmapLevel(int level);
  int GetGlobalBaseMipmapLevel() const;
  void SetTextureStreamingSetting();  // asks the rules for the settings

  // Details of the world that a quality level may leave out
  void SetTrackAvailable(bool available);  // footprints on the ground
  void LockTrackAvailable(bool available);
  void CancelLockTrackAvailable();
  bool IsTrackAvailable() const;
  void SetAnimCrossFade(bool enable);
  bool IsAnimCrossFade() const;
  void SetRainEffectEnable(bool enable);
  bool IsRainEffectEnable() const;
  void SetUIBlur(bool enable);
  bool ISUICanBlur() const;
  void EnableCameraShake(bool enable);
  // Ground that is drawn ahead of time, into a texture of `size`. 1 switches it on.
  void OpenBakeRoad(int ok, int size, int bakeShadow);
  void OpenBakeBigWorldLand(int ok, int size, int bakeShadow);

  // Quality of effects. Each band of camera heights adds its number to it: -1 lowers the quality by
  // one.
  void SetCutEffectLOD(int enable, const std::vector<int>& lod);
  int GetCutEffectLv() const;
  void LockWorldEffectLv(int count, float freq);
  void CancelLockWorldEffectLv();
  // The present quality of effects; -1 while no effects are shown at all.
  int GetCurEffectLvCount() const;
  float GetCurEffectLvFreq() const;
  int GetCurEffectLv() const;

  // Unloads unused assets when the process has more memory than the rules allow.
  void CheckMonoGCCollect();

  Delegate<void()> OnBakeAnimCrossFadeChange;
  static inline int RenderTextureAA = 2;  // samples for each pixel of the user interface's textures
  BOOST_DESCRIBE_CLASS(GameQuality, (ManagerBase<GameQuality>),
                       (CUSTOM_GAME_QUALITY, CUSTOM_BLOOM, OnBakeAnimCrossFadeChange,
                        RenderTextureAA),
                       (), ())

 private:
  void SetLevel(QualityLevel level, const std::string& luaFunction);

  QualityLevel curQLevel_ = QualityLevel::Normal;
  PinnedSetting<int> shadowMapResolution_;  // size of the shadow map; 0 until somebody asks for one
  PinnedSetting<bool> hardShadows_, bloom_;
  PinnedSetting<float> resolution_;
  PinnedSetting<int> shaderLod_;
  PinnedSetting<bool> tracks_;
  bool bakedShadows_ = false, pointShadowLocked_ = false;
  bool crossFade_ = false, rainEffect_ = true, uiBlur_ = true;
  int baseMipmapLevel_ = 0;
  bool cutsEffects_ = false;
  std::vector<int> cutEffects_;  // what each band of camera heights adds, by its id
  int maxMonoUsedSize_ = 0;      // limit of the memory in MB; 0 until the rules give one
};

}  // namespace client
