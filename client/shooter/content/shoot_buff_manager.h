#pragma once
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/content/base_buff_obj.h"

namespace client::Vorn::ShootingGame {

// Makes buffs by their id, and gives the passive ones to the characters that they are meant for.
class ShootBuffManager : public SceneSingleton<ShootBuffManager> {
 public:
  Ref<BaseBuffObj> CreateBuffObj(const Ref<ChaState>& caster, int buffId);
  Ref<BaseBuffObj> CreateBuffObj(int buffId);  // a buff that nobody carries yet
  BuffInfo GetBuffConfigById(int buffInfoId);
  void CachePassiveSkillBuff(const Ref<BaseBuffObj>& buffObj);
  void JudgeAddPassiveBuff(const Ref<ChaState>& caster);
  void JudgeAddPassiveBuff(const Ref<ChaState>& caster, const Ref<BaseBuffObj>& buffObj);
  void AddCloneBuff(const Ref<ChaState>& chaState, const Ref<BaseBuffObj>& buffObj);

  OrderedMap<int, Ref<BaseBuffObj>> PassiveSkillBuffDict;
  std::unordered_map<int, BuffInfo> BuffInfoCache;  // configurations by id
  BOOST_DESCRIBE_CLASS(ShootBuffManager, (SceneSingleton<ShootBuffManager>),
                       (PassiveSkillBuffDict, BuffInfoCache), (), ())
};

}  // namespace client::Vorn::ShootingGame
