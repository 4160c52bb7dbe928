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

// Something that a character carries for a while: other attributes, a shield, or what its class does.
class BaseBuffObj : public Object {
 public:
  virtual void DoStart();
  virtual void DoUpdate();
  virtual void DoDestroy();
  virtual void UpdateStack(int add);
  // Hits that its bearer deals and takes. Before: the record may change. After: the amount.
  virtual void OnHitBefore(const Ref<DamageInfo>& damageInfo);
  virtual void OnBeHurtBefore(const Ref<DamageInfo>& damageInfo);
  virtual void OnHitAfter(const Ref<DamageInfo>& damageInfo, int& val);
  virtual void OnBeHurtAfter(const Ref<DamageInfo>& damageInfo, int& val);

  virtual void ReadArgs();  // of its configuration

  void Init(const Ref<ChaState>& caster, const BuffInfo& buffInfo);
  Ref<BaseBuffObj> Clone() const;
  int Arg(size_t index) const;        // of its configuration: the nearest whole number
  std::optional<ECamp> Foes() const;  // whom its bearer fights

  // What each frame asks of every buff stands together, up to the numbers of its configuration.
  float timeElapsed = 0;
  float duration = 0;  // seconds since it was added or refreshed
  int stack = 1;
  bool justStart = true;
  bool isFinish = false;  // it wants to go
  Ref<PropertyInfo> propInfo;
  Ref<ShootAudioSourceObj> shootAudioSourceObj1;
  BuffInfo buffInfo;

  ChaControlState controlState;
  ChaLife caster;    // who carries it
  ChaLife releaser;  // who gave it
  std::vector<Ref<EffectEntity>> effectList;
  Takings taken;
  BOOST_DESCRIBE_CLASS(BaseBuffObj, (Object),
                       (buffInfo, timeElapsed, duration, stack, justStart, isFinish, controlState,
                        caster, releaser, effectList, propInfo, shootAudioSourceObj1),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
