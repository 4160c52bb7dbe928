#pragma once
#include "client/assets/held_asset.h"
#include "client/battle/soldiers/bullets/role_anim_effect.h"
#include "client/battle/soldiers/effects/role_action.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"
#include "engine/motion/emitter.h"

namespace client {

class AttachObj;

// One attack effect that is an object of its own: it loads its model, and moves by its
// own code. An emitter begins and moves it, and gives it back to the pool when it has
// ended; there it keeps its model. An effect that has lost its emitter flies to the
// last end point that it knew, and hits nothing.
class RoleEffectBase : public DynamicActor, public com::VORN::FastGeneric::IIndexObj {
 public:
  DEFINE_NESTED_ENUM(ShowStage, Dealy, Showing, Reveive)  // an effect waits, shows, or has ended

  BulletType showType() const;
  // Begins the effect. `speed` is a factor for the times of the item; the effect's
  // clock starts at `time`.
  virtual void ResetData(const Ref<RoleAnimEffect>& effect, const Ref<BulletItem>& item,
                         float speed, float time);
  void Tick(float deltaTime) override;  // takes seconds of the emitter's clock
  void Update() override;
  void SetLockEndPos();  // the emitter has lost the enemy, and lets the effect go
  bool IsLocked() const;
  bool IsIdleOrEndless() const;         // whether the effect doesn't show, or would never end
  virtual bool IsCanReveiveIm() const;  // whether the effect may be given back before its end
  virtual void Receive();               // gives the effect back to its pool
  void ReceiveForce();                  // gives the effect back before its end
  void Destroy() override;

  ShowStage showStage() const;
  std::string GetAseetName() const;  // path of the model, by which effects are pooled
  // Plays the model while the effect shows.
  void SmartShow();
  virtual void ShowToEnd();  // the effect's time is over, or it has arrived

  Ref<engine::Transform> Root() const override;
  bool RootIsValid() const override;
  int16_t index() const override;
  void index(int16_t slot) override;

  std::string objPath;            // path of the model
  engine::Vec3 startPos, endPos;  // both ends of the flight
  BOOST_DESCRIBE_CLASS(RoleEffectBase, (DynamicActor, com::VORN::FastGeneric::IIndexObj),
                       (objPath, startPos, endPos), (), ())

 protected:
  explicit RoleEffectBase(BulletType type);

  void Begin(const std::string& path, float start, float end, float time);
  void RushStage();
  void End();

  // What each kind of effect does in its own way.
  virtual void DealyToShowing();
  virtual void TickUpdate();  // called in each tick while the effect shows

  // These methods put the effect where its shooter stands.
  void InitStartPos();  // sets the start before the effect shows
  void CaculateTransData();
  void CaculateRotation();
  void CaculateCurrScale();
  void CaculateCurrPos();

  // Where the enemy is. An effect without an emitter answers its last end point.
  engine::Vec3 GetEnmyPos() const;
  float GetEnmyRadius() const;
  // Ends the effect and answers true when there is no enemy to fly to.
  virtual bool ChectToEnd();
  void CacuEndPos();  // makes the enemy's near edge the end point
  // Whether the effect is near enough to hit, wherever the enemy is now.
  bool CheckShowAttach();
  void ShowAttach();  // shows the hit effect
  Ref<AttachObj> GetAttach() const;
  void SetTargetShow(bool show, bool clear);

  Weak<RoleAnimEffect> effectC_;
  Ref<BulletItem> bulletItem_;  // the effect's stored record; none for a hit effect
  float currTime_ = -1, startTime_ = 0, endTime_ = 0;  // its clock, begin and end; below 0: no end

 private:
  void LoadBulletRes();
  bool OnLoaded(const Ref<engine::Template>& model);

  const BulletType type_;
  int16_t index_ = -1;
  int lastState_ = 0;  // the stage before the latest tick
  bool isLockEndPos_ = false;
  HeldAsset model_;
  Weak<engine::Transform> showTrans_;  // the parent of the model
  std::vector<Weak<engine::Emitter>> particleSystems_;
};

}  // namespace client
