#pragma once
#include "client/castles/guide_role.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"

namespace client {

// Owns the characters of the tutorial.
class GuideRoleManager : public ModuleManager<GuideRoleManager> {
 public:
  void Made() override;

  // Makes a character. If one with this uid lives already, that is answered, unchanged.
  Ref<GuideRole> SpawnGuideRole(int64_t uid, int modelid, engine::Vec3 position, float angleY,
                                float scale);
  void DeleteGuideRole(int64_t uid);
  // Both methods log an error for a uid that isn't there.
  Ref<GuideRole> GetGuideRole(int64_t uid) const;
  engine::Vec3 GetGuideRolePosById(int64_t uid) const;

  void Tick(float deltaTime) override;
  void Destroy() override;

  Weak<engine::Transform> root;  // parent of all characters
  BOOST_DESCRIBE_CLASS(GuideRoleManager, (ModuleManager<GuideRoleManager>), (root), (), ())

 private:
  static constexpr int idleOfRole = 50;
  OrderedMap<int64_t, Ref<GuideRole>> aliveRoles_;
  const Ref<ActorPoolKeyManager<int>> rolePool_ = New<ActorPoolKeyManager<int>>(idleOfRole);
};

}  // namespace client
