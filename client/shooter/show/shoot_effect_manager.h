#pragma once
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// The effects of one model.
struct EffectKind : engine::Object {
  Ref<ObjectPoolManager<EffectEntity>> pool = New<ObjectPoolManager<EffectEntity>>(20);
  HeldAsset model;  // while the level lasts, if somebody may need it at any moment
  int shown = 0;    // models
};

// Owns the effects of a level: makes them where they are wanted, lets them grow old, and uses them again.
class ShootEffectManager : public SceneSingleton<ShootEffectManager> {
 public:
  ShootEffectManager();
  void DoAwake();
  void DoUpdate(float deltaTime);
  // The first one is seen at once. Whoever knows what will show calls these.
  void Prepare(const std::string& prefabPath);
  void PrepareByIds(const std::vector<int>& effectIds);
  void CloseAll(int key);  // but those that go by themselves
  void MoveToModel(const Ref<ChaState>& chaState);
  void PauseAll();
  void ResumeAll();
  Ref<EffectInfo> GetEffectInfoByConfigId(int effectId);  // none for an unknown one

  // In the world, or on a character, which it follows. None for an unknown id. The key is the chaId of those on a
  // character.
  Ref<EffectEntity> CreateEffect(const Ref<EffectInfo>& effectInfo, engine::Vec3 position,
                                 engine::Quat rotation, bool playDirect, int key);
  Ref<EffectEntity> CreateEffect(int effectId, engine::Vec3 position, engine::Quat rotation,
                                 bool playDirect);
  Ref<EffectEntity> CreateEffect(const Ref<EffectInfo>& effectInfo, const Ref<ChaState>& chaState,
                                 engine::Vec3 position, engine::Quat rotation, bool playDirect);
  Ref<EffectEntity> CreateEffect(const Ref<EffectInfo>& effectInfo, const Ref<ChaState>& chaState,
                                 engine::Quat rotation, bool playDirect);
  Ref<EffectEntity> CreateEffect(int effectId, const Ref<ChaState>& chaState, engine::Quat rotation,
                                 bool playDirect);
  Ref<EffectEntity> _CreateEffect(const Ref<EffectInfo>& effectInfo, engine::Vec3 position,
                                  engine::Quat rotation, bool playDirect);
  Ref<EffectEntity> ContainsEffect(const Ref<EffectInfo>& effectInfo, int key) const;
  Ref<EffectEntity> PoolSpwn(const Ref<EffectInfo>& info);
  void PoolClose(const Ref<EffectEntity>& effectEntity);

  static inline bool effectSwitch = true;                   // off: nothing shows
  int eachEffectMaxCount = 20;                              // models of one kind
  OrderedMap<int, std::vector<Ref<EffectEntity>>> effects;  // those alive, by key
  BOOST_DESCRIBE_CLASS(ShootEffectManager, (SceneSingleton<ShootEffectManager>),
                       (effectSwitch, eachEffectMaxCount, effects, effectConfig, _id), (), ())

 protected:
  void follow() override;
  void onDestroy() override;

 private:
  Ref<EffectKind> KindOf(const std::string& path);

  std::unordered_map<int, Ref<EffectInfo>> effectConfig;
  // By path, in each spelling that was asked for: capital letters make no difference.
  std::unordered_map<std::string, Ref<EffectKind>> kinds_;
  int _id = 0;  // the latest
};

}  // namespace client::Vorn::ShootingGame
