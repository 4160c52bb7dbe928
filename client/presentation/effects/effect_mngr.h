#pragma once
#include <deque>
#include <unordered_map>

#include "client/core/collections/fast_list.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/presentation/effects/bullet_type.h"
#include "engine/assets/template.h"
#include "engine/frame/interval.h"
#include "engine/scene/transform.h"

namespace client {

namespace Parallal {
class PCityEffectHub;
class PEffect;
class PEffectHub;
}  // namespace Parallal
class EffectActor;
class EffectDataPtr;
class EffectDataPtrArray;
class EffectJobsLight;
class HubDataPtr;
class HubDataPtrArray;
class ResActor;

// Owns the effects of attacks and of the world: the emitters, what they fire, and the models
// that show it. Models are pooled by their path, and only a few of them are made and started
// in a frame. The level tells how many effects there may be, the quality how good they look.
class EffectMngr : public ModuleManager<EffectMngr> {
 public:
  // Seconds between two looks for models that have been idle for long.
  static constexpr float CHECK_DEADLINE_DELTIME = 5;

  void Start() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;
  // Ends the manager. A new start finds level, quality and locks as they were.
  void OnDestroy() override;

  // Emitters and effects, with their records. None when there is no room for more.
  Ref<Parallal::PEffectHub> SpawnEffectHub();
  Ref<Parallal::PCityEffectHub> SpawnCityHub();
  Ref<HubDataPtr> SpawnHubDataPtr();
  // Makes an effect. Also none for a kind without a class.
  Ref<Parallal::PEffect> SpawnEffect(BulletType type);
  Ref<Parallal::PEffect> MakeEffect(BulletType type, const Ref<EffectDataPtr>& dataptr);
  void Retrieve(const Ref<Parallal::PEffectHub>& hub);
  void Retrieve(const Ref<Parallal::PEffect>& effect);
  void Retrieve(const Ref<HubDataPtr>& dataptr);

  // Models of effects. None when the same model was asked for too short a time ago. A model loads
  // by itself; its owner enables it, has it started in one of the next frames, and gives it back.
  Ref<EffectActor> SpawnEffectActor(const std::string& effectResPath);
  void PushStartQueue(const Ref<EffectActor>& actor);
  void Retrieve(const Ref<EffectActor>& actor);
  // Gives the actor a copy of the template in one of the next frames.
  void PushInstQueue(const Ref<ResActor>& actor, const Ref<engine::Template>& prefab);
  // Drops the unused models of all pools.
  void CloseAllUnusedEffects();
  Ref<engine::Transform> rootTrans() const;  // the parent of all models
  Ref<engine::Transform> GetRoot() const;

  // Plays a sound, unless too many begin at a time.
  void PlaySound(const std::string& path, bool isLoop, float delay, engine::Vec3 pos);

  // Level and quality of effects. 0 is the best of both.
  int CurEffectLevel() const;
  void CurEffectLevel(int value);
  int CurEffectQuality() const;
  void CurEffectQuality(int value);
  int TelmEffectQuality() const;  // the quality as a GFXQuality
  // How many effects an emitter may show at once. For a role it depends on the crowd around it.
  int GetEffectAnimCountByEffectLv() const;
  int GetEffectAnimCountByEffectLv(int roleID) const;
  // The least seconds between two models of one path; -1 is no limit.
  float CurWorldEffectFreq() const;
  // Fixes how many effects an emitter shows at once, and the least seconds between two models, or
  // frees both.
  void LockEffectLv(int count, float freq);
  void CancelLockEffectLv();

  int worldLOD = -1;  // the band of camera heights
  float soundTimeSpace = 0.1f;
  int soundMaxCount = 2;  // sounds that may begin in each `soundTimeSpace`, less one
  BOOST_DESCRIBE_CLASS(EffectMngr, (ModuleManager<EffectMngr>),
                       (CHECK_DEADLINE_DELTIME, worldLOD, soundTimeSpace, soundMaxCount), (), ())

 private:
  template <class T>
  using FastList = com::VORN::FastGeneric::FastList<T>;
  struct InstUnit {
    Ref<ResActor> actor;
    Ref<engine::Template> prefab;
  };

  template <class Hub>
  Ref<Hub> NewHub();
  void ReadRules();
  void OnLodChange(const Ref<IMessage>& message);
  void TickInstQueue();
  void TickStartQueue();
  void TickEffects(float deltaTime);
  void TightLists();
  void TickSound(float deltaTime);

  Weak<engine::Transform> rootTrans_;
  Ref<HubDataPtrArray> hubDataSet_;
  Ref<EffectDataPtrArray> eftDataSet_;
  Ref<FastList<Parallal::PEffectHub>> hubInstList_;
  Ref<FastList<Parallal::PEffect>> eftInstList_;
  Ref<FastList<EffectActor>> actorList_;
  Ref<EffectJobsLight> jobs_;
  Ref<ActorPoolKeyManager<std::string>> actorPool_;  // pooled models, by path
  std::deque<InstUnit> waitInstQueue_;
  std::deque<Ref<EffectActor>> waitStartQueue_;
  std::unordered_map<std::string, float> lastSpawns_;  // game time of the last one, by path
  double lastTight_ = 0;                               // real time of the last TightLists
  engine::Interval deadlines_{CHECK_DEADLINE_DELTIME};

  Delegate<int(int level)> getEffectCountByLevel_;
  Delegate<float(int level)> getWorldEffectSpawnFreq_;
  int curEffectLevel_ = 0, curEffectQuality_ = 0;
  int curEffectLvCount_ = 10, curEffectLvCountLock_ = -1;  // a lock of -1 is none
  float curWorldEffectFreq_ = -1, curWorldEffectFreqLock_ = -1;

  float currSoundTime_ = 0;
  int currSoundCount_ = 0;
};

}  // namespace client
