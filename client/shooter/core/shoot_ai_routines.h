/*
 * Declares stateless per-frame routines, one class for each kind of character. A caller passes the
 * character and the frame's time to the static Excute of the class that suits it; the three
 * teammate classes also answer whether a character has a given AI state. None of the classes
 * declares a data member, so one routine can serve many characters in turn without mixing them up.
 */
#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

class ChaState;
// Opaque declaration: with no type written its base is int, and the full definition has to agree
// or the build fails.
enum class EAIState;

// What each kind of character does in a frame. What a routine remembers stands in the character.
class ShootAITeammateCommon : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  static bool CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState);
  // The member lists are empty because static functions are not described; reflection sees only
  // the base class.
  BOOST_DESCRIBE_CLASS(ShootAITeammateCommon, (Object), (), (), ())
};
class ShootAITeammateUAV1 : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  static bool CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState);
  BOOST_DESCRIBE_CLASS(ShootAITeammateUAV1, (Object), (), (), ())
};
class ShootAITeammateUAV2 : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  static bool CheckHasSomeAIState(const Ref<ChaState>& chaState, EAIState aiState);
  BOOST_DESCRIBE_CLASS(ShootAITeammateUAV2, (Object), (), (), ())
};
class ShootAITowerCommon : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  BOOST_DESCRIBE_CLASS(ShootAITowerCommon, (Object), (), (), ())
};
class ShootAIMonsterCommon : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  BOOST_DESCRIBE_CLASS(ShootAIMonsterCommon, (Object), (), (), ())
};
class ShootAIMonsterOnlySkill : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  BOOST_DESCRIBE_CLASS(ShootAIMonsterOnlySkill, (Object), (), (), ())
};
class ShootAIMainPLayerAutoBattle : public Object {
 public:
  static void Excute(const Ref<ChaState>& chaState, float deltaTime);
  BOOST_DESCRIBE_CLASS(ShootAIMainPLayerAutoBattle, (Object), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
