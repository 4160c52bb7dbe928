#pragma once
#include "client/assets/held_asset.h"
#include "client/battle/soldiers/bullets/role_anim_effect.h"
#include "client/battle/soldiers/effects/role_action.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"
#include "engine/motion/emitter.h"

namespace client {

class AttachObj;

// One attack effect that is an object of its own: it loads its model, and moves by its own code. An emitter
// begins and ticks it, and gives it back when it has ended; pooled it keeps its model. One that has lost its
// emitter flies to the last end point that it knew, and hits nothing.
class RoleEffectBase : public DynamicActor, public com::VORN::FastGeneric::IIndexObj {
 public:
  DEFINE_NESTED_ENUM(ShowStage, Dealy, Showing, Reveive)  // it waits, shows, has ended

  BulletType showType() const;
  // `speed` stretches the times of the item; the clock starts at `time`.
  virtual void ResetData(const Ref<RoleAnimEffect>& effect, const Ref<BulletItem>& item,
                         float speed, float time);
  void Tick(float deltaTime) override;  // on the emitter's clock
  void Update() override;
  void SetLockEndPos();  // its emitter has lost the enemy, and lets it go
  bool IsLocked() const;
  bool IsIdleOrEndless() const;         // it doesn't show, or would never end
  virtual bool IsCanReveiveIm() const;  // it may be given back before it ends
  virtual void Receive();               // gives it back
  void ReceiveForce();                  // before it ends
  void Destroy() override;

  ShowStage showStage() const;
  std::string GetAseetName() const;  // the path of its model, by which it is pooled
  // Plays the model while the effect shows.
  void SmartShow();
  virtual void ShowToEnd();  // its time is over, or it has arrived

  Ref<engine::Transform> Root() const override;
  bool RootIsValid() const override;
  int16_t index() const override;
  void index(int16_t slot) override;

  std::string objPath;            // of its model
  engine::Vec3 startPos, endPos;  // of its flight
  BOOST_DESCRIBE_CLASS(RoleEffectBase, (DynamicActor, com::VORN::FastGeneric::IIndexObj),
                       (objPath, startPos, endPos), (), ())

 protected:
  explicit RoleEffectBase(BulletType type);

  void Begin(const std::string& path, float start, float end, float time);
  void RushStage();
  void End();

  // What the kinds do their own way
  virtual void DealyToShowing();
  virtual void TickUpdate();  // in each tick while it shows

  // Places it at the shooter.
  void InitStartPos();  // before it shows
  void CaculateTransData();
  void CaculateRotation();
  void CaculateCurrScale();
  void CaculateCurrPos();

  // The enemy; the locked end point without an emitter.
  engine::Vec3 GetEnmyPos() const;
  float GetEnmyRadius() const;
  virtual bool ChectToEnd();  // true when there is nothing to fly to: then it has ended
  void CacuEndPos();          // the enemy's near edge becomes the end point
  bool CheckShowAttach();     // whether it is near enough to hit, wherever the enemy is now
  void ShowAttach();          // the hit effect
  Ref<AttachObj> GetAttach() const;
  void SetTargetShow(bool show, bool clear);

  Weak<RoleAnimEffect> effectC_;
  Ref<BulletItem> bulletItem_;                         // none for a hit effect
  float currTime_ = -1, startTime_ = 0, endTime_ = 0;  // endTime_ < 0: it has no end

 private:
  void LoadBulletRes();
  bool OnLoaded(const Ref<engine::Template>& model);

  const BulletType type_;
  int16_t index_ = -1;
  int lastState_ = 0;  // before the latest tick
  bool isLockEndPos_ = false;
  HeldAsset model_;
  Weak<engine::Transform> showTrans_;  // above the model
  std::vector<Weak<engine::Emitter>> particleSystems_;
};

}  // namespace client
