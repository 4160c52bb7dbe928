#pragma once
#include "client/battle/soldiers/effects/effect_data_ptr.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "client/battle/soldiers/effects/role_action.h"
#include "engine/base/describe.h"

namespace client {

class EffectActor;
class EffectAudioActor;

// Where the job has moved an effect.
struct AffectRetData {
  engine::Vec3 position{};
  engine::Quat rotation{};
  engine::Vec3 localScale{};
  engine::Vec3 endPos{};
  float sqrDist = 0;                 // squared distance from the new place to the end point
  float rotationRat = 0, speed = 0;  // turn rate and speed of a missile
};
BOOST_DESCRIBE_STRUCT(AffectRetData, (),
                      (position, rotation, localScale, endPos, sqrDist, rotationRat, speed))

namespace Parallal {

// An effect's view on its record.
class PEffectBase : public PObject {
 public:
  void Made() override;     // begins the effect's record
  void Destroy() override;  // lets go of the record
  virtual void InitData();

  BulletType bulletType() const;
  bool isValid() const;  // whether the effect shows, so that the job moves it

  // The fields of the effect's record, for the rules.
  engine::Vec3 position() const;
  void position(engine::Vec3 value);
  engine::Quat rotation() const;
  void rotation(engine::Quat value);
  float currTime() const;
  void currTime(float value);
  float startTime() const;
  void startTime(float value);
  float endTime() const;
  void endTime(float value);
  engine::Vec3 startPos() const;
  void startPos(engine::Vec3 value);
  engine::Vec3 endPos() const;
  void endPos(engine::Vec3 value);
  float initScale() const;
  void initScale(float value);
  int16_t flagBits() const;
  void flagBits(int16_t value);
  float speedScale() const;
  void speedScale(float value);
  int16_t hubIdx() const;
  void hubIdx(int16_t value);

  Ref<EffectDataPtr> dataptr;
  BOOST_DESCRIBE_CLASS(PEffectBase, (PObject), (dataptr), (), ())

 protected:
  PEffectBase(const Ref<EffectDataPtr>& dataptr, BulletType type);

  // The effect's record. The reference is valid until the next effect is made.
  AffectData& Data() const { return dataptr->dataptr(); }

 private:
  const BulletType bulletType_;
};

// One attack effect: it waits for its time, shows, and gives everything back, once.
// While it is attached to an emitter it follows that one's clock. An emitter that lets
// it go leaves it its record, from which the effect reads shooter and target to its end.
class PEffect : public PEffectBase {
 public:
  DEFINE_NESTED_ENUM(Stage, INIT, Delay, Showing, Retrieve)

  void InitData() override;
  void Enable() override;  // the effect begins to wait
  void Disable() override;
  void Destroy() override;
  void Tick(float deltaTime) override;

  // Begins the effect. `speed` is a factor for the times of the item; the effect's
  // clock starts at `curTime`.
  virtual void ResetData(const Ref<BulletItem>& item, float speed, float curTime);
  virtual void SetResultData(const AffectRetData& ret);  // takes the job's result in each frame
  virtual void SetPosition(engine::Vec3 position);
  Stage curStage() const;
  Ref<BulletItem> GetConfig() const;  // the effect's stored record; none for a hit effect

  // Calls that come from the effect's emitter.
  void OnAttachHub(const Ref<PEffectHub>& hub);
  void UpdateHubIndex(const Ref<HubDataPtr>& newPtr);  // the emitter's record to read from now on
  void OnDetachHub();

  Ref<EffectActor> actor;             // the effect's model, if there is one
  Ref<EffectAudioActor> effectAudio;  // the effect's sound, if it is a lasting one
  Weak<engine::Transform> trans;      // the shooter's model
  BOOST_DESCRIBE_CLASS(PEffect, (PEffectBase), (actor, effectAudio, trans), (), ())

 protected:
  PEffect(const Ref<EffectDataPtr>& dataptr, BulletType type);

  void SwitchState(Stage stage);

  // What each kind of effect does in its own way.
  virtual void OnDelay();  // runs when the effect waits, also when it begins anew
  virtual bool IsArriveStartTime() const;
  virtual bool CheckEndIsZero() const;  // nothing to fly to, so the effect never shows
  virtual void OnShowing();
  virtual Ref<EffectActor> MakeActor();
  virtual void TickLogic();  // runs in each frame while the effect shows
  virtual bool IsArrive() const;
  virtual float GetEnmyHitDist() const;  // squared distance at which the effect hits
  virtual bool IsArriveEndTime() const;
  virtual void ShowToEnd();
  virtual void ShowHitEffect();
  virtual bool IsCanRetrieve() const;  // whether an effect may end once its emitter has let it go
  virtual void OnRetrieve();

  // Puts the effect where its shooter stands.
  void CaculateStartPos();
  engine::Vec3 GetEndPos() const;        // the target's place
  engine::Vec3 GetEndOffectPos() const;  // the target's near edge
  float GetEndPosSqrt() const;           // the target's squared distance from the world's origin
  void ShowHitEffectAt(engine::Vec3 place);
  void ShowCastleHit() const;
  bool IsShooterGone() const;  // the shooter has gone, and his model may be another's by now
  // The emitter's record. The reference is valid until the next emitter is made.
  const HubData& Hub() const;
  float effectScale() const;
  engine::Quat soliderRot() const;  // the rotation of the shooter

  Weak<PEffectHub> hub_;     // the emitter, until it lets the effect go
  bool waitToDead_ = false;  // whether the emitter has let the effect go
  Ref<BulletItem> bulletItem_;
  float sqrEndDist_ = 0;  // squared distance to the end point after the latest job

 private:
  void SetOwner(const Ref<PEffectHub>& hub);
  void RushStage();
  void ActorToShow();
  void StopShowing();
  void ShowingSound();
  void HangSound();
  void EndSound();

  Stage curStage_ = Stage::INIT;
  Weak<PEffectHub> shooter_;  // the emitter, also after it has let the effect go
  Ref<HubDataPtr> hubData_;   // the emitter's record, of which this counts as a reference
  bool soundHangs_ = false;   // whether the sound hangs on the model
};

}  // namespace Parallal
}  // namespace client
