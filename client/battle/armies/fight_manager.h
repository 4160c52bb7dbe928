#pragma once
#include <unordered_map>

#include "client/battle/armies/lfight.h"
#include "client/battle/armies/rfight.h"
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "engine/base/describe.h"
#include "engine/math/math.h"

namespace client {

// Who fights whom: the fights of armies and castles, by the uid of whose fight it is. The rules make and end
// them; armies, soldiers, effects and skills ask.
class FightManager : public ModuleManager<FightManager> {
 public:
  DEFINE_NESTED_ENUM(FightColor, Green, Red, White, Blue)

  void Start() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // A unit that fights already gets another main enemy.
  void SpawnFight(int64_t uid, bool isArm, int64_t enemyUid, bool isEnemyArm);
  // Only makes it; false when the unit has one, which it answers then.
  bool SpwanFight(int64_t uid, bool isCity, Out<Ref<LFight>> fight, Out<Ref<RFight>> view);
  void DeleteFight(int64_t uid);
  bool GetFight(int64_t uid, Out<Ref<LFight>> fight) const;
  bool IsInFight(int64_t uid) const;

  // The main enemy, or -1; and whether an enemy is an army, not a castle.
  int64_t GetEnemyUid(int64_t uid) const;
  bool GetEnemyIsArm(int64_t uid, int64_t enemyUid) const;
  bool IsFightMySelf(int64_t uid) const;  // the player's own unit fights
  bool IsFightEnmyMySelf(int64_t uid) const;
  Ref<RActor> GetFightObj(int64_t uid) const;  // what shows the unit
  Ref<RActor> GetEnmyObj(int64_t uid) const;

  // Places, and directions from a unit to its main enemy.
  engine::Vec3 GetUidPos(int64_t uid, bool isArm) const;
  engine::Vec3 GetFightPos(int64_t uid) const;
  engine::Vec3 GetEnmyPos(int64_t uid) const;
  engine::Vec3 GetFrightDir(int64_t uid) const;  // on the ground; forward without a fight
  // The same on the screen, from the enemy to the unit; up and false without a fight.
  bool GetFrightSceneDir(int64_t uid, Out<engine::Vec2> dir) const;
  float GetCityAttackDis(int64_t uid);  // how far from a castle attackers stand

  // Which group of the target an army's group aims at.
  int GetTargetGroupID(int64_t uid, int64_t targetUid, engine::Vec3 pos) const;
  int GetTargetGroupIDRandom(int64_t uid, int64_t targetUid) const;

  // A castle's buildings fire back.
  void PlayCityEffect(int64_t uid, bool isShow, int effectId, int64_t castleUid);
  void SetCityEffectData(int64_t uid, const std::vector<BuildFightData>& data);
  // Who attacks units that have no fight yet.
  OrderedMap<int64_t, Ref<LFight::Enemies>> waitFight() const;

  engine::Color GetColor(int color) const;  // of a FightColor; white for any other
  BOOST_DESCRIBE_CLASS(FightManager, (ModuleManager<FightManager>), (), (), ())

 private:
  enum class Kind { Army, City };
  using Enemies = LFight::Enemies;

  void Attack(int64_t uid, bool isArm, int64_t enemyUid);
  Ref<Enemies> AttackersOf(int64_t uid) const;
  void DeleteOther(int64_t uid, int64_t deletedUid);
  void DeleteOtherList(const Ref<Enemies>& others, int64_t deletedUid);
  template <class Act>
  void ForCities(Act act);

  SplitActors<int64_t, LFight, RFight, int> fights_{"UnUsed Fight"};
  Weak<engine::Transform> root_;
  int ticks_ = 0;
  std::unordered_map<int64_t, float> cityFightSize_;  // by unit, asked once
};

}  // namespace client
