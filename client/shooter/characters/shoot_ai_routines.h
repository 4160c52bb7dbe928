#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class ChaState;
enum class EAIState;

// What each kind of character does in a frame. What a routine remembers stands in the character. The hero's own
// automatic battle has a file of its own (shoot_ai_auto_battle.cpp).
class ShootAITeammateCommon : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  static bool CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState);
  BOOST_DESCRIBE_CLASS(ShootAITeammateCommon, (Object), (), (), ())
};
// The rules know each by a name of its own.
#define AI_ROUTINE(Name, Base)                                          \
  class Name : public Base {                                            \
   public:                                                              \
    static void Excute(const Ref<ChaState>& chaState, float deltaTime); \
    BOOST_DESCRIBE_CLASS(Name, (Base), (), (), ())                      \
  }
AI_ROUTINE(ShootAITeammateUAV1, ShootAITeammateCommon);
AI_ROUTINE(ShootAITeammateUAV2, ShootAITeammateCommon);
AI_ROUTINE(ShootAITowerCommon, Object);
AI_ROUTINE(ShootAIMonsterCommon, Object);
AI_ROUTINE(ShootAIMonsterOnlySkill, Object);
AI_ROUTINE(ShootAIMainPLayerAutoBattle, Object);

// Who comes to a wall turns back only if so many steps are free there: in a narrow place he would tremble.
constexpr float roomToTurn = 3;

// For several of them.
bool Touches(const Ref<ChaState>& one, const Ref<ChaState>& other);
// Steps to one side for as long as that is free, then to the other. Zero when both are blocked.
engine::Vec3 SideStep(ChaState& character, engine::Vec3 away, engine::Vec3 offset);

}  // namespace client::Vorn::ShootingGame
