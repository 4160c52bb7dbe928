#pragma once
#include "client/core/module_manager.h"
#include "client/presentation/baked/anim_type.h"

namespace client {

// Owns every soldier on the world map, and the models that wait to be used again. There are none
// yet.
class SoldierManager : public ModuleManager<SoldierManager> {
 public:
  // Drops waiting models, but keeps a few of each kind.
  void ClearAllUnused();
  // How crowded it is: the more models of a role there are, the higher, and the fewer effects each shows.
  int GetCurrEffectLOD(int roleID) const;

  bool IsDreathAnimType(AnimType animType) const;
  bool IsIdleAnimType(AnimType animType) const;
  bool IsAttackAnimType(AnimType animType) const;
  BOOST_DESCRIBE_CLASS(SoldierManager, (ModuleManager<SoldierManager>), (), (), ())
};

}  // namespace client
