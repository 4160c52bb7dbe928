#pragma once
#include "client/assets/asset_system.h"
#include "client/assets/res_define.h"
#include "client/core/lua/value.h"
#include "client/core/manager_base.h"

namespace client {

enum class QualityLevel { None = -1, Low = 0, Normal = 1, High = 2, Ultimate = 3, Max = 4 };
BOOST_DESCRIBE_ENUM(QualityLevel, None, Low, Normal, High, Ultimate, Max)

// How much the game shows: one level for all of it, and what the player chose. What a level means
// is up to the rules.
class GameQuality : public ManagerBase<GameQuality> {
 public:
  enum class GameCustomEnum { None = 0, GameQuality = 1, Bloom = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(GameCustomEnum, None, GameQuality, Bloom)
  enum class SwitchEnum { None = 0, On = 1, Off = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(SwitchEnum, None, On, Off)

  static constexpr const char* CUSTOM_GAME_QUALITY = "CUSTOM_GAME_QUALITY";
  static constexpr const char* CUSTOM_BLOOM = "CUSTOM_BLOOM";

  void Init();
  // Chooses the level and starts the asset system. The level is applied once the rules run.
  void DefaultParam();
  void SetAssetQuality(Vorn::Res::EAssetLoadMode resMode, ResDefine::ResQuality resQuality);

  void SwitchDefaultQuality();
  // Another level than the current one also clears the player's choices.
  void SwitchLevel(QualityLevel level);
  void SetLowLevel();
  void SetNormalLevel();
  void SetHighLevel();
  void SetUltimateLevel();
  QualityLevel CurQualityLv() const;

  // Shaders above this level of detail use their simpler versions.
  void SetShaderLod(int value);

  // What the player chose, as a QualityLevel or a SwitchEnum.
  Value GetCustomSettings(GameCustomEnum kind);
  void ClearAllLocalQualitySettings();

  // Makes room when the process heap is larger than the rules allow.
  void CheckMonoGCCollect();
  BOOST_DESCRIBE_CLASS(GameQuality, (ManagerBase<GameQuality>), (CUSTOM_GAME_QUALITY, CUSTOM_BLOOM),
                       (), ())

 private:
  void SetLevel(QualityLevel level, const std::string& luaFunction);

  QualityLevel curQLevel_ = QualityLevel::Normal;
  int maxMonoUsedSize_ = 0;  // MB; 0 until the rules give a limit
};

}  // namespace client
