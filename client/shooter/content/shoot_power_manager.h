#pragma once
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/content/shoot_power.h"
#include "client/shooter/level/game_define.h"

namespace client::Vorn::ShootingGame {

// The power points that skills cost, and the drops that bring them back.
class ShootPowerManager : public SceneSingleton<ShootPowerManager> {
 public:
  void DoAwake();
  void DoUpdate(float deltaTime);
  void Dispose() override;

  int PowerPoint() const;
  int MaxPowerPoint() const;
  void SetPowerPoint(int point);
  void ChangePowerPoint(int point);

  void SpawnMuchObjs(int itemId, engine::Vec3 originPos);
  Ref<ShootPower> SpawnDropObj(const Ref<ShootItem>& item, engine::Vec3 originPos);
  engine::Vec3 GetDropRandomPos(engine::Vec3 center, float range);
  void ReceiveDrop(const Ref<ShootPower>& power);
  void PickupAll();

  static inline std::string PowerModelPath = "Models/Prefabs/gfx_common_nengliang01";
  int _curPoint = 0;  // rules that count the points themselves keep them here
  int _MaxNum = GameDefine::SHOOT_MAXPOINT;
  int _createNum = 0;  // number of drops so far
  std::vector<Ref<ShootPower>> _powerList;
  BOOST_DESCRIBE_CLASS(ShootPowerManager, (SceneSingleton<ShootPowerManager>),
                       (PowerModelPath, _curPoint, _MaxNum, _createNum, _powerList), (), ())

 private:
  Ref<ActorPoolKeyManager<std::string>> dropPool_ =
      New<ActorPoolKeyManager<std::string>>(50);  // pools by model
};

}  // namespace client::Vorn::ShootingGame
