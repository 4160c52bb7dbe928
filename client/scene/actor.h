#pragma once
#include "client/core/actions/action_base.h"
#include "client/core/pools/pool_element.h"
#include "client/core/tick_able.h"

namespace client {

// What every object that lives in a scene has: an id, marks for enabled and destroyed,
// a state and at most one running action.
class Actor : public IPoolElement, public ITickAble {
 public:
  static constexpr int Unset = -1;

  void Made() override;  // takes the id that the constructor was given
  // The class's full name and the id, run together: "Castle17".
  virtual std::string ToString() const;

  int ID() const;
  // Changes the id. Ignores -1 and the present id.
  void ID(int id);
  virtual void OnIdChanged();

  virtual void Start();
  virtual void Enable();
  virtual void Disable();
  virtual void Pause();
  virtual void Resume();
  void Tick(float deltaTime) override;
  virtual void Update();
  // Ends the actor for its owner, though a later Start brings it back to life.
  void Destroy() override;

  // Ends the present action, with its callback if it was still running, and plays this
  // one. If it plays already, only its wait starts anew.
  virtual void PlayAction(Ref<GameAction::ActionBase> action, float delayStart);
  virtual void StopCurAction();
  Ref<GameAction::ActionBase> CurAction() const;

  bool IsEnable() const;
  bool IsDestroyed() const;

  bool IsPause = false;
  int curState = 0;
  BOOST_DESCRIBE_CLASS(Actor, (IPoolElement, ITickAble), (IsPause, curState), (), ())

 protected:
  Actor();
  explicit Actor(int id);

 private:
  void TickAction(float deltaTime);

  int id_ = Unset;
  int firstId_ = Unset;
  Ref<GameAction::ActionBase> curAction_;
  bool isEnable_ = false;
  bool isDestroyed_ = false;
};

LUA_DESCRIBED(Actor);

}  // namespace client
