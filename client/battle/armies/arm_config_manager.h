#pragma once
#include <unordered_map>

#include "client/core/manager_base.h"
#include "client/presentation/baked/anim_type.h"

namespace client {

// The clips of a role that may stand for the first of them, itself included, each with its weight.
struct AnimRat {
  int roleId = 0;
  std::vector<AnimType> animType;
  std::vector<int> animRat;
};
BOOST_DESCRIBE_STRUCT(AnimRat, (), (roleId, animType, animRat))

// How armies stand and move, from stored tables. Nobody loads them yet.
class ArmConfigManager : public ManagerBase<ArmConfigManager> {
 public:
  // Calls back once the tables are there.
  void Init(const Delegate<void()>& callBack);
  // One of its variants by their weights, or the clip itself.
  AnimType GetAnimByRole(int roleID, AnimType animType) const;
  bool IsHaveRatAnim(int roleID, AnimType animType) const;

  std::unordered_map<int, std::unordered_map<AnimType, AnimRat>> roleAnimRat;  // by role and clip
  BOOST_DESCRIBE_CLASS(ArmConfigManager, (ManagerBase<ArmConfigManager>), (roleAnimRat), (), ())

 private:
  const AnimRat* Variants(int roleID, AnimType animType) const;
};

}  // namespace client
