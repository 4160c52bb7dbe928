#pragma once
#include <deque>

#include "client/core/lua/value.h"
#include "client/scene/actor.h"
#include "engine/math/math.h"

namespace client {

// What a touch in the world has met.
enum class WorldRayTarget {
  None = 1,
  Terrian = 2,
  Mark = 3,
  Fog = 4,
  WorldActor = 5,
  EndlessActor = 6
};
BOOST_DESCRIBE_ENUM(WorldRayTarget, None, Terrian, Mark, Fog, WorldActor, EndlessActor)

// What a logic actor reports, and to whom. One line clears all handlers: `actor.Handlers() = {}`.
struct LActorHandlers {
  Delegate<bool(int message, const Args& ps)> MessageHandler;
  Delegate<bool(int state)> StateChangeHandler;
  Delegate<void(engine::Vec3)> TransformPositionLogicChangeHandler;
  Delegate<void(engine::Vec3)> TransformPositionWorldChangeHandler;
  Delegate<void(engine::Quat)> TransformRotationLocalChangeHandler;
  Delegate<void(engine::Quat)> TransformRotationWorldChangeHandler;
  Delegate<void(float)> TransformRScaleLocalChangeHandler;
  Delegate<void(engine::Vec3)> TransformDirWorldChangeHandler;
  Delegate<void()> OnEnableHandler;
  Delegate<void()> OnDisableHandler;
  Delegate<void()> OnIDChangedHandler;
  Delegate<void()> TransformLodChangeHandler;
};
BOOST_DESCRIBE_STRUCT(LActorHandlers, (),
                      (MessageHandler, StateChangeHandler, TransformPositionLogicChangeHandler,
                       TransformPositionWorldChangeHandler, TransformRotationLocalChangeHandler,
                       TransformRotationWorldChangeHandler, TransformRScaleLocalChangeHandler,
                       TransformDirWorldChangeHandler, OnEnableHandler, OnDisableHandler,
                       OnIDChangedHandler, TransformLodChangeHandler))

// The half of a world object that the rules drive: it owns state, place, direction and
// scale, and reports every change through its handlers. A render actor (RActor) fills
// these; without one the logic actor just records.
class LActor : public Actor, public LActorHandlers {
 public:
  LActor();
  explicit LActor(int id);
  void Made() override;  // starts an actor that was made with an id

  // Sends a numbered message to the render actor. Each pair of classes has its own numbers.
  virtual void SendMessage(int message, const Args& ps);

  // Changes the state. A new state is delivered after those that still wait, the
  // present one is ignored.
  virtual void ChangeState(int state);
  virtual void OnStateChange();
  virtual int GetCurState() const;

  virtual void SetCurPosition(engine::Vec3 pos, bool isLogic);
  engine::Vec3 GetCurPosition() const {  // defined here, since many ask for it in each frame
    LUA_METHOD(GetCurPosition);
    return position_;
  }
  virtual void SetCurRotation(engine::Quat ro, bool isLocal);
  engine::Quat GetCurRotation() const;
  virtual void SetCurDir(engine::Vec3 dir, bool isLogic);  // reports logic directions only
  engine::Vec3 GetCurDir() const;
  virtual void SetCurScale(float scale);
  float GetCurScale() const;

  // Report what is stored, without any change.
  void TransformPostionChangeCallBack(bool isLogic);
  void TransformRotationChangeCallBack(bool isLocal);
  void TransformLocalScaleChangeCallBack();
  void TransformDirChangeCallBack();
  void TransformLodChangeCallBack();
  void NotifyStateChange(int state);

  void Start() override;
  void Enable() override;
  void Disable() override;
  void OnIdChanged() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  LActorHandlers& Handlers() { return *this; }

  // Touches on this actor. The end means nothing when the finger was taken away, or
  // another one came.
  virtual bool OnTouchBegin();
  // Called while a finger drags the actor; true keeps the drag from the camera.
  virtual bool OnTouchDrag(float deltaTime);
  virtual void OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                          engine::Vec3 clickPoint);
  virtual void ResetState();

  float AnimDelay = 0;
  std::string AnimName;
  Delegate<void()> NextFrameDelegate;  // runs once, at the end of the next Tick
  BOOST_DESCRIBE_CLASS(LActor, (Actor, LActorHandlers), (AnimDelay, AnimName, NextFrameDelegate),
                       (), ())

 private:
  bool startsWhenMade_ = false;
  engine::Vec3 position_, direction_ = engine::Vec3::forward;
  engine::Quat rotation_{0, 0, 0, 0};  // all zero until the rotation is first set
  float scale_ = 0;                    // scale of the actor; 0 until it is first set
  std::deque<int> waitingStates_;
};

LUA_DESCRIBED(LActorHandlers);
LUA_DESCRIBED(LActor);

}  // namespace client
