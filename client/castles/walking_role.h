#pragma once
#include "client/battle/soldiers/actors/role_actor.h"

namespace client {

// A role that walks by itself from point to point, such as the people of cities. Places are those
// below its parent. Pooled ones live again, with the model that they have.
class WalkingRole : public RoleActor {
 public:
  // Walks from the first point to the last. The callback comes at each end, and at once for a way
  // of fewer than two points.
  void BeginMoving(const std::vector<engine::Vec3>& paths, const Delegate<void()>& finishCb);
  // Goes one step, and answers where the role stands now.
  engine::Vec3 MovingToNextPos(float deltaTime);
  void Face(engine::Quat rotation);

  // Who waits for the end of a clip hears of it once: also when the model comes later, or has no
  // such clip. Another clip ends the wait.
  void PlayAttackFollow() override;
  void PlayAttackUp() override;
  void PlayFollowAttackUp() override;
  void ToSetToTransparent(float start, float end, float time,
                          const Delegate<void()>& callback) override;

  void Enable() override;
  void Disable() override;
  void __OnAfterInstance() override;
  void LoadEndPlayAnim() override;

  std::vector<engine::Vec3> movingPaths;  // points that the role still has before it
  bool bMoving = false;
  bool bTick = false;                                    // the role is seen, and may walk
  engine::Vec3 beginMovingPosition, nextMovingPosition;  // the ends of the present segment
  float movingEscapleTime = 0;  // share of the present segment that is done
  Delegate<void()> moveFinishCb;
  int animTimerCb = 0;  // the timer that tells of the end of a clip; 0 for none
  BOOST_DESCRIBE_CLASS(WalkingRole, (RoleActor),
                       (movingPaths, bMoving, bTick, beginMovingPosition, nextMovingPosition,
                        movingEscapleTime, moveFinishCb, animTimerCb),
                       (), (clipOver_, fadeOfLateModel_))

 protected:
  // The share of the present segment that the role walks in this time.
  virtual float Stride(float deltaTime) const = 0;
  virtual void HeadFor(engine::Vec3 from, engine::Vec3 to);  // begins the next segment

  void Place(const Ref<engine::Transform>& parent, const std::string& name, engine::Vec3 position,
             float angleY, engine::Vec3 scale);
  void StandAt(engine::Vec3 position);  // puts the role there, with no way before it
  void Show(bool isSeen);
  void Perform(AnimType clip, const Delegate<void()>& finishCb);
  // Plays a clip in a way of the model's own: play(controller).
  template <class Play>
  void PerformBy(AnimType clip, const Delegate<void()>& finishCb, Play play) {
    EndWait();
    lastPlayType_ = clip;
    if (roleController_) play(*roleController_);
    TellAtEnd(clip, finishCb);
  }
  void EndWait();
  void TellAtEnd(AnimType clip, const Delegate<void()>& finishCb);
  void TellWithoutClip();  // ends the wait once it is clear that no clip will play

  Delegate<void()> clipOver_;  // whoever waits for the end of the clip
  // The model's own performer, which rests while nobody can see it.
  Weak<engine::Component> performer_;

 private:
  void Put(engine::Vec3 position);

  Delegate<void()> fadeOfLateModel_;
};

}  // namespace client
