#pragma once
#include "client/scene/actor.h"
#include "client/scene/trans_agent.h"

namespace client {

// An actor that moves. It writes its place into a proxy; once an update the changes
// reach the root transform, which subclasses give.
class DynamicActor : public Actor {
 public:
  DynamicActor();
  explicit DynamicActor(int id);

  virtual Ref<engine::Transform> Root() const;
  virtual bool RootIsValid() const;

  void Update() override;
  // Writes the place a last time, so that a value set just before still reaches the model.
  void Disable() override;

  const Ref<TransAgent> transAgent = New<TransAgent>();
  BOOST_DESCRIBE_CLASS(DynamicActor, (Actor), (transAgent), (), ())

 private:
  void SyncRoot();
};

LUA_DESCRIBED(DynamicActor);

}  // namespace client
