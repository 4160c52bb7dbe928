#pragma once
#include <array>
#include <deque>
#include <unordered_map>

#include "client/battle/soldiers/bullets/role_effect_base.h"
#include "client/core/collections/fast_list.h"
#include "client/core/module_manager.h"

namespace client {

class CityAnimEffect;

// Owns the emitters of single roles and their bullets, which it keeps few enough, and pools by kind and
// model. Who uses it registers it as a module.
class RoleAnimEffectManager : public ModuleManager<RoleAnimEffectManager> {
 public:
  static constexpr int MAX_START_PREFRAME = 20;  // models that begin to play in a frame

  void Made() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // Emitters
  Ref<RoleAnimEffect> SpwanEffectC();
  Ref<CityAnimEffect> SpwanCityEffectC();
  void ResignEffectC(const Ref<RoleAnimEffect>& effect);
  void DeleteEffectC(const Ref<RoleAnimEffect>& effect);

  // Bullets. None when there are too many, and for a kind without a class.
  Ref<RoleEffectBase> GetSkillShowItem(BulletType type, const std::string& path, Out<bool> success);
  void ReceiveSkillShowItem(const Ref<RoleEffectBase>& bullet);
  Ref<RoleEffectBase> MakeClassicBullet(BulletType type) const;
  bool CheckIdle(BulletType type, const std::string& path) const;  // there may be one more

  // Bullets whose model has come begin to play, a few in a frame.
  void AppendShow(const Ref<RoleEffectBase>& bullet);
  void ProessShowQueue();
  void TryTightArray();
  Ref<engine::Transform> GetRoot() const;  // above all models

  int effectMaxSize = 20;         // of one kind with one model
  int totalEffectMaxSize = 1000;  // one more than that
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
  // Of those that fly.
  void IncreaseEffect(BulletType type, const std::string& path);
  void DecreaseEffect(BulletType type, const std::string& path);

  Weak<engine::Transform> skillRoot_;
  const Ref<FastList<RoleAnimEffect>> liveEffectC_ = New<FastList<RoleAnimEffect>>(200);
  const Ref<FastList<RoleEffectBase>> liveBulletC_ = New<FastList<RoleEffectBase>>(8192);
  std::array<std::unordered_map<std::string, Bullets>, static_cast<size_t>(BulletType::COUNT)>
      bullets_;  // by kind and path of the model
  std::deque<Ref<RoleEffectBase>> showQueue_;
  double lastTight_ = 0;  // real time
};

}  // namespace client
