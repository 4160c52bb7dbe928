#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The clips of baked models. A clip's number is its place in the model's table of frames.
enum class AnimType : int {
  Idle = 0,
  Run = 1,
  Attack = 2,
  Death = 3,
  FollowAttack = 4,
  RunEnd = 5,
  RunStart = 6,
  AttackUp = 7,
  FollowAttackUp = 8,
  DownAttack = 9,
  DownDeath = 10,
  BendAttack = 11,
  BendDeath = 12,
  IdleA = 13,
  IdleB = 14,
  Alert = 15,
  Win = 16,
  DeathPose = 17,
  Born = 18,
  Skill = 19,
  Walk = 20,
  DeathA = 21,
  DeathAPose = 22,
  training = 23,
  Hit = 24,
  TrainingA = 25,
  BornA = 26,
  IdleC = 27,
  AttackA = 28,
  Downldle = 29,
  AnimEnd = 30,
  None = 100,
};
BOOST_DESCRIBE_ENUM(AnimType, Idle, Run, Attack, Death, FollowAttack, RunEnd, RunStart, AttackUp,
                    FollowAttackUp, DownAttack, DownDeath, BendAttack, BendDeath, IdleA, IdleB,
                    Alert, Win, DeathPose, Born, Skill, Walk, DeathA, DeathAPose, training, Hit,
                    TrainingA, BornA, IdleC, AttackA, Downldle, AnimEnd, None)

// The part of a model that plays a clip. Split models have a body and a child part,
// such as the turning part of a siege engine.
enum class AnimLayer : int {
  Layer0 = 0,  // the whole model
  Layer1 = 1,  // the body of a split model
  Layer2 = 2,  // the child part of a split model
};
BOOST_DESCRIBE_ENUM(AnimLayer, Layer0, Layer1, Layer2)

}  // namespace client
