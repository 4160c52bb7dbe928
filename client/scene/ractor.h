#pragma once
#include <deque>

#include "client/scene/dynamic_actor.h"
#include "client/scene/lactor.h"

namespace client {

// The half of a world object that shows it. Until its model has come, moves of the
// logic actor are dropped (read the present ones in OnResLoaded), its state is caught
// up later, and its messages wait.
class RActor : public DynamicActor {
 public:
  RActor();
  RActor(int id, const Ref<LActor>& logicActor);
  void Made() override;  // binds and starts an actor that was made with a logic actor

  // Takes over the logic actor's id and fills its handlers. With none the present one
  // is only forgotten.
  void LogicActor(const Ref<LActor>& actor);
  Ref<LActor> LogicActor() const;
  void SetHandlers();
  void ClearHandlers();

  // The model's root. A new one runs OnResLoaded and catches up the state.
  void Target(const Ref<engine::Transform>& target);
  Ref<engine::Transform> Target() const;
  Ref<engine::Transform> Root() const override;
  bool RootIsValid() const override;
  virtual bool IsResReady() const;
  virtual void SetVisible(bool isVisible);

  // Subclasses fill these methods. All but the first are called only while there is a model.
  virtual void OnResLoaded();
  virtual void LogicTransformPositionChange(engine::Vec3 postion);
  virtual void WorldTransformPositionChange(engine::Vec3 postion);
  virtual void LocalTransformRotationChange(engine::Quat rotation);
  virtual void WorldTransformScaleChange(float scale);
  virtual void TransformDirChange(engine::Vec3 dir);
  virtual void WorldTransformRotationChange(engine::Quat rotation);
  virtual void TransformLodChange();
  virtual void ProcessStateChange(int curState);
  virtual void OnReceiveMsg(int message, const Args& ps);

  // These are called by the logic actor's handlers.
  void OnLogicTransformPositionChange(engine::Vec3 postion);
  void OnWorldTransformPositionChange(engine::Vec3 postion);
  void OnLocalTransformRotationChange(engine::Quat rotation);
  void OnWorldTransformRotationChange(engine::Quat rotation);
  void OnWorldTransformScaleChange(float scale);
  void OnTransformDirChange(engine::Vec3 dir);
  bool OnMessage(int message, const Args& ps);
  bool OnStateChange(int curState);

  bool IsNeedSync() const;
  virtual void CheckSyncLogic();

  void Start() override;
  void Enable() override;
  // Lets go of the logic actor, whose handlers stay.
  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  Weak<engine::Transform> Parent;  // the parent that subclasses give the model
  BOOST_DESCRIBE_CLASS(RActor, (DynamicActor), (Parent), (), ())

 protected:
  bool isVisible_ = false;  // what SetVisible was told last

 private:
  struct MsgData {
    int MsgType;
    Args Params;
  };

  Ref<LActor> firstLogicActor_;  // the constructor's actor, until Made
  bool startsWhenMade_ = false;
  Ref<LActor> logicActor_;
  Weak<engine::Transform> target_;
  std::deque<MsgData> waitingMessages_;
  Weak<LActor> sender_;  // the actor whose messages wait
};

LUA_DESCRIBED(RActor);

}  // namespace client
