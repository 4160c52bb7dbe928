#pragma once
#include <unordered_map>

#include "client/battle/armies/lfight.h"
#include "client/battle/armies/rfight.h"
#include "client/core/module_manager.h"
#include "client/scene/pools/split_actors.h"
#include "engine/base/describe.h"
#include "engine/math/math.h"

namespace client {

// Who fights whom. Each army or castle that fights has a fight of its own, found by its
// uid. The rules make and end fights; armies, soldiers, effects and skills ask for them.
class FightManager : public ModuleManager<FightManager> {
 public:
  DEFINE_NESTED_ENUM(FightColor, Green, Red, White, Blue)

  void Start() override;
  void Tick(float deltaTime) override;
  void Update() override;
  void Destroy() override;

  // Lets a unit fight. One that fights already gets another main enemy.
  void SpawnFight(int64_t uid, bool isArm, int64_t enemyUid, bool isEnemyArm);
  // Only makes the unit's fight. False when it has one already, which is answered then.
  bool SpwanFight(int64_t uid, bool isCity, Out<Ref<LFight>> fight, Out<Ref<RFight>> view);
  void DeleteFight(int64_t uid);
  bool GetFight(int64_t uid, Out<Ref<LFight>> fight) const;
  bool IsInFight(int64_t uid) const;

  // The uid of the unit's main enemy, or -1; and whether an enemy is an army, not a castle.
  int64_t GetEnemyUid(int64_t uid) const;
  bool GetEnemyIsArm(int64_t uid, int64_t enemyUid) const;
  bool IsFightMySelf(int64_t uid) const;  // the fighting unit is the player's own
  bool IsFightEnmyMySelf(int64_t uid) const;
  Ref<RActor> GetFightObj(int64_t uid) const;  // the view that shows the fighting unit
  Ref<RActor> GetEnmyObj(int64_t uid) const;

  // Places of units, and directions from a unit to its main enemy.
  engine::Vec3 GetUidPos(int64_t uid, bool isArm) const;
  engine::Vec3 GetFightPos(int64_t uid) const;
  engine::Vec3 GetEnmyPos(int64_t uid) const;
  // The direction on the ground from a unit to its main enemy; forward without a fight.
  engine::Vec3 GetFrightDir(int64_t uid) const;
  // The direction on the screen, from the enemy to the unit. Without a fight it is up,
  // and the answer false.
  bool GetFrightSceneDir(int64_t uid, Out<engine::Vec2> dir) const;
  float GetCityAttackDis(int64_t uid);  // how far from the castle's centre its attackers stand

  // Which group of the target's soldiers a group of the attacking army aims at.
  int GetTargetGroupID(int64_t uid, int64_t targetUid, engine::Vec3 pos) const;
  int GetTargetGroupIDRandom(int64_t uid, int64_t targetUid) const;

  // Lets the buildings of an attacked castle fire back.
  void PlayCityEffect(int64_t uid, bool isShow, int effectId, int64_t castleUid);
  void SetCityEffectData(int64_t uid, const std::vector<BuildFightData>& data);
  // The attackers of each unit that has no fight of its own yet.
  OrderedMap<int64_t, Ref<LFight::Enemies>> waitFight() const;

  engine::Color GetColor(int color) const;  // the colour for a FightColor, else white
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
  // How far from castles attackers stand, asked once for each unit.
  std::unordered_map<int64_t, float> cityFightSize_;
};

}  // namespace client
