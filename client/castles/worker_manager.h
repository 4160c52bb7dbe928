#pragma once
#include "client/castles/city_role.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "engine/frame/interval.h"

namespace client {

// Owns the people who walk about in cities, by uids that are theirs alone. They stay until the
// rules delete them, also when their city goes.
class WorkerManager : public ModuleManager<WorkerManager> {
 public:
  // Puts somebody below the city's root. With a path to a skinned model he gets that, else the
  // baked one of his role. Somebody who lives there already stays as he is.
  Ref<CityRole> SpawnCityRole(int64_t uid, int confId, const std::string& skinrole,
                              const Ref<engine::Transform>& cityRoot, int buildIndex, int model_id,
                              int speed, engine::Vec3 scale, float offsetY,
                              engine::Vec2 indexOffset, float angleY);
  void DeleteCityRole(int64_t uid, bool bDestory);  // does nothing if bDestory is true
  Ref<CityRole> GetCityRole(int64_t uid) const;

  void Tick(float deltaTime) override;
  void Update() override;
  void CheckDeadLineActors();
  void Destroy() override;

  // Seconds between two looks for unused people, and until one of them is given up.
  static constexpr float CHECK_DEADLINE_DELTIME = 10, MAX_TREEACTOR_LIFE_TIME = 60;
  BOOST_DESCRIBE_CLASS(WorkerManager, (ModuleManager<WorkerManager>),
                       (CHECK_DEADLINE_DELTIME, MAX_TREEACTOR_LIFE_TIME), (), ())

 private:
  using Pool = ActorPoolKeyManager<int>;  // unused people, by role

  static constexpr int idleOfRole = 50;
  OrderedMap<int64_t, Ref<CityRole>> aliveRoles_;
  const Ref<Pool> bakedPool_ = New<Pool>(idleOfRole), skinnedPool_ = New<Pool>(idleOfRole);
  engine::Interval deadlines_{CHECK_DEADLINE_DELTIME};
};

}  // namespace client
