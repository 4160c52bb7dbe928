/*
 * Builds the description of an effect and tells whether it describes one that can be shown.
 */
#include "client/shooter/show/effect_info.h"

namespace client::Vorn::ShootingGame {

EffectInfo::EffectInfo(const std::string& prefabPath, const std::string& bindPointName,
                       float lifeTime, bool isSingle)
    : prefabPath(prefabPath), bindPointName(bindPointName), lifeTime(lifeTime), isSingle(isSingle) {
  LUA_CONSTRUCTOR(EffectInfo, prefabPath, bindPointName, lifeTime, isSingle);
}

// A negative life time passes, as it means until closed; only exactly 0 or an empty path fails.
bool EffectInfo::IsNotNull() const {
  LUA_METHOD(IsNotNull);
  return !prefabPath.empty() && lifeTime != 0;
}

}  // namespace client::Vorn::ShootingGame
