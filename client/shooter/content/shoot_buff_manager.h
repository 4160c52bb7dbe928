#pragma once
#include <unordered_map>

#include "client/core/collections/ordered_map.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/content/base_buff_obj.h"

namespace client::Vorn::ShootingGame {

// Makes buffs by their id, and hands the passive ones to whom they are meant for.
class ShootBuffManager : public SceneSingleton<ShootBuffManager> {
 public:
  Ref<BaseBuffObj> CreateBuffObj(const Ref<ChaState>& caster, int buffId);
  Ref<BaseBuffObj> CreateBuffObj(int buffId);  // for nobody yet
  BuffInfo GetBuffConfigById(int buffInfoId);
  void CachePassiveSkillBuff(const Ref<BaseBuffObj>& buffObj);
  void JudgeAddPassiveBuff(const Ref<ChaState>& caster);
  void JudgeAddPassiveBuff(const Ref<ChaState>& caster, const Ref<BaseBuffObj>& buffObj);
  void AddCloneBuff(const Ref<ChaState>& chaState, const Ref<BaseBuffObj>& buffObj);

  OrderedMap<int, Ref<BaseBuffObj>> PassiveSkillBuffDict;
  std::unordered_map<int, BuffInfo> BuffInfoCache;  // by id
  BOOST_DESCRIBE_CLASS(ShootBuffManager, (SceneSingleton<ShootBuffManager>),
                       (PassiveSkillBuffDict, BuffInfoCache), (), ())
};

}  // namespace client::Vorn::ShootingGame
