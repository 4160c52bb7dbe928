#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class ChaState;
enum class EAIState;

// What each kind of character does in a frame. The routines keep nothing: what they must remember
// stands in the character. The hero's automatic battle has a file of its own
// (shoot_ai_auto_battle.cpp).
class ShootAITeammateCommon : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  static bool CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState);
  BOOST_DESCRIBE_CLASS(ShootAITeammateCommon, (Object), (), (), ())
};
// Each routine is a class of its own, by whose name the rules know it.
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

// A character that comes to a wall turns back only if so many steps are free there: in a narrow
// place it would tremble.
constexpr float roomToTurn = 3;

// Whether two characters touch.
bool Touches(const Ref<ChaState>& one, const Ref<ChaState>& other);
// A step to one side for as long as that side is free, then to the other. Zero when both are
// blocked.
engine::Vec3 SideStep(ChaState& character, engine::Vec3 away, engine::Vec3 offset);

}  // namespace client::Vorn::ShootingGame
