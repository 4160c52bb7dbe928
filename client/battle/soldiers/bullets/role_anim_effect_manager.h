#pragma once
#include <array>
#include <deque>
#include <unordered_map>

#include "client/battle/soldiers/bullets/role_effect_base.h"
#include "client/core/collections/fast_list.h"
#include "client/core/module_manager.h"

namespace client {

class CityAnimEffect;

// Owns the emitters of single roles and their bullets. It keeps the bullets few enough,
// and pools them by kind and model. Who uses this manager registers it as a module.
class RoleAnimEffectManager : public ModuleManager<RoleAnimEffectManager> {
 public:
  static constexpr int MAX_START_PREFRAME = 20;  // how many models may begin to play in one frame

  void Made() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // Emitters, which fire the bullets.
  Ref<RoleAnimEffect> SpwanEffectC();
  Ref<CityAnimEffect> SpwanCityEffectC();
  void ResignEffectC(const Ref<RoleAnimEffect>& effect);
  void DeleteEffectC(const Ref<RoleAnimEffect>& effect);

  // A bullet from its pool. None when there are too many, or when no class belongs to the kind.
  Ref<RoleEffectBase> GetSkillShowItem(BulletType type, const std::string& path, Out<bool> success);
  void ReceiveSkillShowItem(const Ref<RoleEffectBase>& bullet);
  Ref<RoleEffectBase> MakeClassicBullet(BulletType type) const;
  bool CheckIdle(BulletType type, const std::string& path) const;  // whether another bullet may fly

  // Bullets whose model has come begin to play, a few in each frame.
  void AppendShow(const Ref<RoleEffectBase>& bullet);
  void ProessShowQueue();
  void TryTightArray();
  Ref<engine::Transform> GetRoot() const;  // the parent of all models

  int effectMaxSize = 20;         // the most bullets of one kind with one model
  int totalEffectMaxSize = 1000;  // one less than the most bullets altogether
  BOOST_DESCRIBE_CLASS(RoleAnimEffectManager, (ModuleManager<RoleAnimEffectManager>),
                       (MAX_START_PREFRAME, effectMaxSize, totalEffectMaxSize), (), ())

 private:
  template <class T>
  using FastList = com::VORN::FastGeneric::FastList<T>;
  struct Bullets {
    int flying = 0;
    std::deque<Ref<RoleEffectBase>> idle;
  };

  void TickLocked(float deltaTime);
  // Count the bullets that fly.
  void IncreaseEffect(BulletType type, const std::string& path);
  void DecreaseEffect(BulletType type, const std::string& path);

  Weak<engine::Transform> skillRoot_;
  const Ref<FastList<RoleAnimEffect>> liveEffectC_ = New<FastList<RoleAnimEffect>>(200);
  const Ref<FastList<RoleEffectBase>> liveBulletC_ = New<FastList<RoleEffectBase>>(8192);
  std::array<std::unordered_map<std::string, Bullets>, static_cast<size_t>(BulletType::COUNT)>
      bullets_;  // Bullets by their kind and the path of their model.
  std::deque<Ref<RoleEffectBase>> showQueue_;
  double lastTight_ = 0;  // real time of the last TryTightArray
};

}  // namespace client
