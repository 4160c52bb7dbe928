#pragma once
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// All effects with the same model.
struct EffectKind : engine::Object {
  Ref<ObjectPoolManager<EffectEntity>> pool = New<ObjectPoolManager<EffectEntity>>(20);
  HeldAsset model;  // stays loaded for the level, if somebody may need the model at any moment
  int shown = 0;    // number of models that show now
};

// Owns the effects of a level: makes them where they are wanted, ends them in time, and uses them
// again.
class ShootEffectManager : public SceneSingleton<ShootEffectManager> {
 public:
  ShootEffectManager();
  void DoAwake();
  void DoUpdate(float deltaTime);
  // Load effects beforehand, so that the first one is seen at once.
  void Prepare(const std::string& prefabPath);
  void PrepareByIds(const std::vector<int>& effectIds);
  void CloseAll(int key);  // closes a character's effects, except those that are fading out
  void MoveToModel(const Ref<ChaState>& chaState);
  void PauseAll();
  void ResumeAll();
  // The rules' record of an effect; none for an unknown id.
  Ref<EffectInfo> GetEffectInfoByConfigId(int effectId);

  // Make an effect in the world, or on a character, which it follows. Return none for an unknown
  // id. `key` is the chaId for effects on a character.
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

  static inline bool effectSwitch = true;  // whether effects show anything
  int eachEffectMaxCount = 20;             // most models of one kind that show at a time
  OrderedMap<int, std::vector<Ref<EffectEntity>>> effects;  // living effects by key
  BOOST_DESCRIBE_CLASS(ShootEffectManager, (SceneSingleton<ShootEffectManager>),
                       (effectSwitch, eachEffectMaxCount, effects, effectConfig, _id), (), ())

 protected:
  void follow() override;
  void onDestroy() override;

 private:
  Ref<EffectKind> KindOf(const std::string& path);

  std::unordered_map<int, Ref<EffectInfo>> effectConfig;
  // The kinds by their model's path, in each spelling that was asked for: capital letters make no
  // difference.
  std::unordered_map<std::string, Ref<EffectKind>> kinds_;
  int _id = 0;  // the id of the latest effect
};

}  // namespace client::Vorn::ShootingGame
