#pragma once
#include <vector>

#include "client/battle/armies/arm_type.h"
#include "engine/frame/routine.h"
#include "engine/math/math.h"

namespace client::PressureTest {

struct Vector3Ext {
  static engine::Vec2 xz(engine::Vec3 vector) { return {vector.x, vector.z}; }
};

// For developers, who try how many armies the client bears, and which way of marching
// is the fastest. It makes armies of its own on the ground round `initPos`, leads them
// about and lets them fight.
class ArmTest {
 public:
  // New test armies replace those of the last test, and the camera looks at them.
  static void CreateArm(int n, ArmType type);  // a square of n x n armies
  static void Create2Arm(ArmType type);        // a row of ten armies
  // Ten armies on a diagonal. They take turns in the groups of formations and in the
  // kinds of armies; without `types` all are of kind `type`.
  static void CreateSpecialArm(ArmType type, const std::vector<int>& groups,
                               const std::vector<ArmType>& types);
  static void DestroyArm();

  // Test marches: back into a narrow square, a short way, and the short way with each
  // method of working out a march.
  static void GotoInit();
  static void StartMove();
  static void ClassicMove();
  static void JobsMove();
  static void ThreadMove();
  static void JobEffect() {}  // nothing to compare: effects have one method only

  // Sends test armies here and there, until told to stop.
  static void AutoMove();
  static void StopMove();
  static engine::Routine RandomMove2();  // leads the first two armies
  static engine::Routine RandomMove();   // leads the whole square of armies

  // Lets the first half of the test armies fight the second half.
  static void StartFight();
  static void StopFight();

  static inline std::vector<int64_t> arms;  // the uids of the test armies
  static inline int64_t guid = 0;           // how many test armies have been made so far
  static inline engine::Vec3 initPos{15, 0, 15};
  static inline int N = 0;  // how many armies a side of the square has
  static inline bool isAutoMove = false;
};

}  // namespace client::PressureTest
