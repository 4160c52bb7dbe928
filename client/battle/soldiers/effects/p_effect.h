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
  float sqrDist = 0;                 // from the new place to the end point
  float rotationRat = 0, speed = 0;  // of a missile
};
BOOST_DESCRIBE_STRUCT(AffectRetData, (),
                      (position, rotation, localScale, endPos, sqrDist, rotationRat, speed))

namespace Parallal {

// An effect's view on its record.
class PEffectBase : public PObject {
 public:
  void Made() override;     // begins the record
  void Destroy() override;  // lets go of it
  virtual void InitData();

  BulletType bulletType() const;
  bool isValid() const;  // it is shown, and the job moves it

  // What its record holds, for the rules.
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

  // Valid until the next effect is made.
  AffectData& Data() const { return dataptr->dataptr(); }

 private:
  const BulletType bulletType_;
};

// One attack effect: it waits for its time, shows, and gives everything back, once. While it is attached
// it follows the clock of its emitter. An emitter that lets it go leaves it its record, from which the
// effect reads shooter and target to its end.
class PEffect : public PEffectBase {
 public:
  DEFINE_NESTED_ENUM(Stage, INIT, Delay, Showing, Retrieve)

  void InitData() override;
  void Enable() override;  // it waits
  void Disable() override;
  void Destroy() override;
  void Tick(float deltaTime) override;

  // Begins it. `speed` stretches the times of the item; the clock starts at `curTime`.
  virtual void ResetData(const Ref<BulletItem>& item, float speed, float curTime);
  virtual void SetResultData(const AffectRetData& ret);  // of the job, in each frame
  virtual void SetPosition(engine::Vec3 position);
  Stage curStage() const;
  Ref<BulletItem> GetConfig() const;  // none for a hit effect

  // Its emitter calls these.
  void OnAttachHub(const Ref<PEffectHub>& hub);
  void UpdateHubIndex(const Ref<HubDataPtr>& newPtr);  // reads this record from now on
  void OnDetachHub();

  Ref<EffectActor> actor;             // its model, if there is one
  Ref<EffectAudioActor> effectAudio;  // its sound, if that goes on
  Weak<engine::Transform> trans;      // the shooter's model
  BOOST_DESCRIBE_CLASS(PEffect, (PEffectBase), (actor, effectAudio, trans), (), ())

 protected:
  PEffect(const Ref<EffectDataPtr>& dataptr, BulletType type);

  void SwitchState(Stage stage);

  // What the kinds do their own way
  virtual void OnDelay();  // it waits, also when it begins anew
  virtual bool IsArriveStartTime() const;
  virtual bool CheckEndIsZero() const;  // there is nothing to fly to, so it never shows
  virtual void OnShowing();
  virtual Ref<EffectActor> MakeActor();
  virtual void TickLogic();  // each frame while it shows
  virtual bool IsArrive() const;
  virtual float GetEnmyHitDist() const;  // squared
  virtual bool IsArriveEndTime() const;
  virtual void ShowToEnd();
  virtual void ShowHitEffect();
  virtual bool IsCanRetrieve() const;  // once its emitter has let it go
  virtual void OnRetrieve();

  // Places it at the shooter.
  void CaculateStartPos();
  engine::Vec3 GetEndPos() const;        // the target
  engine::Vec3 GetEndOffectPos() const;  // its near edge
  float GetEndPosSqrt() const;           // squared, from the world's origin
  void ShowHitEffectAt(engine::Vec3 place);
  void ShowCastleHit() const;
  bool IsShooterGone() const;  // his model may be another's by now
  // The emitter's record. Valid until the next emitter is made.
  const HubData& Hub() const;
  float effectScale() const;
  engine::Quat soliderRot() const;  // of the shooter

  Weak<PEffectHub> hub_;     // until it lets go
  bool waitToDead_ = false;  // it has
  Ref<BulletItem> bulletItem_;
  float sqrEndDist_ = 0;  // from the end point, after the latest job

 private:
  void SetOwner(const Ref<PEffectHub>& hub);
  void RushStage();
  void ActorToShow();
  void StopShowing();
  void ShowingSound();
  void HangSound();
  void EndSound();

  Stage curStage_ = Stage::INIT;
  Weak<PEffectHub> shooter_;  // its emitter, also afterwards
  Ref<HubDataPtr> hubData_;   // counted
  bool soundHangs_ = false;   // on the model
};

}  // namespace Parallal
}  // namespace client
