#pragma once
#include "client/shooter/characters/cha_records.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/content/buff_info.h"
#include "client/shooter/content/takings.h"
#include "client/shooter/show/shoot_audio_source_obj.h"

namespace client::Vorn::ShootingGame {

class DamageInfo;
class EffectEntity;
class PropertyInfo;

// Something that a character carries for a while: other attributes, a shield, or what the buff's
// class does.
class BaseBuffObj : public Object {
 public:
  virtual void DoStart();
  virtual void DoUpdate();
  virtual void DoDestroy();
  virtual void UpdateStack(int add);
  // Called for hits that the buff's bearer deals and takes. Before the damage is worked out, they
  // may change the record of the hit; after that, the amount.
  virtual void OnHitBefore(const Ref<DamageInfo>& damageInfo);
  virtual void OnBeHurtBefore(const Ref<DamageInfo>& damageInfo);
  virtual void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val);
  virtual void OnBeHurtAfter(const Ref<DamageInfo>& damageInfo, int& val);

  virtual void ReadArgs();  // reads the arguments of the buff's configuration

  void Init(const Ref<ChaState>& caster, const BuffInfo& buffInfo);
  Ref<BaseBuffObj> Clone() const;
  // An argument of the buff's configuration, as the nearest whole number.
  int Arg(size_t index) const;
  std::optional<ECamp> Foes() const;  // the side that the buff's bearer fights

  // The fields before `buffInfo` are read for every buff in each frame, so they stand together.
  float timeElapsed = 0;
  float duration = 0;  // seconds since the buff was given or refreshed
  int stack = 1;
  bool justStart = true;
  bool isFinish = false;  // the buff wants to end
  Ref<PropertyInfo> propInfo;
  Ref<ShootAudioSourceObj> shootAudioSourceObj1;
  BuffInfo buffInfo;

  ChaControlState controlState;
  ChaLife caster;    // the character who carries the buff
  ChaLife releaser;  // the character who gave the buff
  std::vector<Ref<EffectEntity>> effectList;
  Takings taken;
  BOOST_DESCRIBE_CLASS(BaseBuffObj, (Object),
                       (buffInfo, timeElapsed, duration, stack, justStart, isFinish, controlState,
                        caster, releaser, effectList, propInfo, shootAudioSourceObj1),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
