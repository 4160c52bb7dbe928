#pragma once

#include "client/core/scene_singleton.h"

namespace client::Vorn::ShootingGame {

class ChaState;

enum class EAIType {
  TeammateCommon = 1,
  TowerCommon,
  MonsterCommon,
  MonsterOnlySkill,
  TeammateUAV1,
  TeammateUAV2,
  MainPLayerAutoBattle = 999
};
BOOST_DESCRIBE_ENUM(EAIType, TeammateCommon, TowerCommon, MonsterCommon, MonsterOnlySkill,
                    TeammateUAV1, TeammateUAV2, MainPLayerAutoBattle)

// Who moves the hero: the player, the game, or the player until he has rested for half a second.
BOOST_DEFINE_ENUM_CLASS(GameAutoBattleType, Manual, Automatic, TemporaryManual)

enum class EAIState { Attacking = 2, Following = 8, AttackFollowing = 16 };
BOOST_DESCRIBE_ENUM(EAIState, Attacking, Following, AttackFollowing)

// Moves all characters that the player doesn't, each by the routine of its kind
// (shoot_ai_routines.cpp), and knows whether the hero fights by itself.
class ShootAIManager : public SceneSingleton<ShootAIManager> {
 public:
  static void ExcuteAI(const Ref<ChaState>& chaState, float deltaTime);
  // True if all bits of `aiState` are set.
  static bool CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState);

  GameAutoBattleType gameAutoBattleType() const;
  void gameAutoBattleType(GameAutoBattleType type);
  void ChangeAutoBattle(bool autoBattle);
  void ChangeAutoBattle();
  void ChangeTemporaryManual();
  void DoUpdate(float deltaTime);
  BOOST_DESCRIBE_CLASS(ShootAIManager, (SceneSingleton<ShootAIManager>),
                       (_temporaryManualDuration, dialogTime), (), ())

 private:
  GameAutoBattleType gameAutoBattleType_ = GameAutoBattleType::Manual;
  float _temporaryManualDuration = 0;  // seconds until the game moves the hero again
  float dialogTime = 0;                // seconds for which a dialog has been shown
};

}  // namespace client::Vorn::ShootingGame
