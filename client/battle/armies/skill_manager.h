#pragma once
#include "client/battle/armies/rskill.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "engine/motion/tween.h"

namespace client {

// The skills that armies and castles use in their fights, as long as the camera is near
// enough to see them. What buffs mean is for the rules, which hear of each unit's
// latest buff once in a frame.
class SkillManager : public ModuleManager<SkillManager> {
 public:
  void Start() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Shows a skill of a unit that fights. Kinds of areas and their values are those of LSkill.
  void UpdateSkill(int64_t uid, int skillId, int areaType, const std::vector<float>& area);
  void UpdateBuff(int64_t uid, int buffId);

  void SpwanSkill(int64_t id, Out<Ref<LSkill>> skill, Out<Ref<RSkill>> view);
  void DeleteSkill(const Ref<RSkill>& view);
  // Something that a skill shows, pooled by the path of its model.
  Ref<SkillShowItem> GetSkillShowItem(const std::string& path);
  void ReceiveSkillShowItem(const Ref<SkillShowItem>& item);
  Ref<engine::Transform> GetRoot() const;

  // The colour of a skill's area, which the rules choose: a FightManager::FightColor.
  int GetRelation(int64_t uid, int64_t targetUid);
  // Shakes the camera, if the player likes that. While it shakes the land isn't baked.
  void ShakeCamera(float seconds, float strength);
  BOOST_DESCRIBE_CLASS(SkillManager, (ModuleManager<SkillManager>), (), (), ())

 private:
  std::vector<Ref<RSkill>> alive_;
  const Ref<ObjectPoolManager<LSkill>> skillPool_ = New<ObjectPoolManager<LSkill>>(20);
  const Ref<ObjectPoolManager<RSkill>> viewPool_ = New<ObjectPoolManager<RSkill>>(20);
  const Ref<ActorPoolKeyManager<std::string>> showPool_ = New<ActorPoolKeyManager<std::string>>(50);
  // The latest buff of each unit since the last frame.
  OrderedMap<int64_t, int> buffs_;
  Weak<engine::Transform> root_;
  Delegate<int(int64_t uid, int64_t targetUid)> relation_;
  Ref<engine::Tween> bakePause_;
};

}  // namespace client
