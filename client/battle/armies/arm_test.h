#pragma once
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "engine/frame/routine.h"
#include "engine/math/math.h"

namespace client::PressureTest {

struct Vector3Ext {
  static engine::Vec2 xz(engine::Vec3 vector) { return {vector.x, vector.z}; }
};

// For developers, who try how many armies the client bears, and which way of marching is the fastest. It
// makes armies of its own on the ground round `initPos`, leads them about and lets them fight.
class ArmTest {
 public:
  // The last ones go first, and the camera looks at the new ones.
  static void CreateArm(int n, ArmType type);  // a square of n x n
  static void Create2Arm(ArmType type);        // a row of ten
  // Ten on a diagonal that take turns in the groups of formations and in the kinds. Without kinds all are
  // of the first one.
  static void CreateSpecialArm(ArmType type, const std::vector<int>& groups,
                               const std::vector<ArmType>& types);
  static void DestroyArm();

  // Marches: into a narrow square, a short way, and the same with each way of working out a march.
  static void GotoInit();
  static void StartMove();
  static void ClassicMove();
  static void JobsMove();
  static void ThreadMove();
  static void JobEffect() {}  // effects have one way only

  // Here and there, until told to stop.
  static void AutoMove();
  static void StopMove();
  static engine::Routine RandomMove2();  // two armies
  static engine::Routine RandomMove();   // the square

  // The first half against the second.
  static void StartFight();
  static void StopFight();

  static inline std::vector<int64_t> arms;  // their uids
  static inline int64_t guid = 0;           // how many there have been
  static inline engine::Vec3 initPos{15, 0, 15};
  static inline int N = 0;  // the side of the square
  static inline bool isAutoMove = false;
};

}  // namespace client::PressureTest
