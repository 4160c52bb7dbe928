#pragma once
#include <string>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// A kind of effect, as the rules or a skill describe it.
class EffectInfo : public Object {
 public:
  EffectInfo() = default;
  EffectInfo(const std::string& prefabPath, const std::string& bindPointName, float lifeTime,
             bool isSingle);

  bool IsNotNull() const;

  bool foldout = false;
  std::string prefabPath;
  std::string bindPointName;  // place on a character; empty for an effect that stands alone
  float lifeTime = 0;         // seconds; below 0: until the effect is closed
  bool isSingle = false;      // a character shows only one effect of this kind at a time
  float dissipationTime = 0;  // seconds that the effect still shows while it fades out
  static constexpr engine::Limit limits[] = {{"dissipationTime", 0, 100}};
  BOOST_DESCRIBE_CLASS(EffectInfo, (Object),
                       (foldout, prefabPath, bindPointName, lifeTime, isSingle, dissipationTime),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
