#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/scene/lod/lod_change_behaviour.h"
#include "client/scene/lod/map_lod.h"

namespace client {

// How one kind of actor shows in the present band.
class ActionReslut : public Object {
 public:
  bool IsVisible = true;
  float Scale = 1;
  std::string ReplaceTargetName;  // the model that stands in the actor's place
  int ReplaceMapActorId = -1;
  BOOST_DESCRIBE_CLASS(ActionReslut, (Object),
                       (IsVisible, Scale, ReplaceTargetName, ReplaceMapActorId), (), ())
};

using LodSubscriber = Delegate<void(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result)>;

// Works out, for one band and one kind of actor, how the actor shows, when the camera
// enters the band, leaves it or moves inside it.
class LodChangeAction : public Object {
 public:
  virtual void Enter(const std::optional<LodData>& preLod);
  virtual void Leave(const std::optional<LodData>& nextLod);
  virtual void InLod();
  // Takes over the result that the same kind had in the band before.
  virtual void PassRet(const Ref<ActionReslut>& result);
  virtual void ProcessActionRet();
  virtual void ProcessRunTimeActionRet();  // tells the subscribers

  int TargetMapActorId = 0;  // the kind of map object; moving actors have none
  Ref<LodChangeBehaviour> LCBehaviours;
  OrderedMap<int, LodSubscriber> RuningOtherTargets;  // subscribed moving actors, by subscription
  Ref<ActionReslut> ActionRet = New<ActionReslut>();
  bool ofMovingActors = false;
  BOOST_DESCRIBE_CLASS(LodChangeAction, (Object),
                       (TargetMapActorId, LCBehaviours, RuningOtherTargets, ActionRet), (), ())

 protected:
  void Notify();
};

class LodChangeActionScale : public LodChangeAction {
 public:
  void Enter(const std::optional<LodData>& preLod) override;
  void Leave(const std::optional<LodData>& nextLod) override;
  void InLod() override;
  BOOST_DESCRIBE_CLASS(LodChangeActionScale, (LodChangeAction), (), (), ())
};

class LodChangeActionVisible : public LodChangeAction {
 public:
  void Enter(const std::optional<LodData>& preLod) override;
  BOOST_DESCRIBE_CLASS(LodChangeActionVisible, (LodChangeAction), (), (), ())
};

class LodChangeActionReplace : public LodChangeAction {
 public:
  void Enter(const std::optional<LodData>& preLod) override;
  void Leave(const std::optional<LodData>& nextLod) override;
  BOOST_DESCRIBE_CLASS(LodChangeActionReplace, (LodChangeAction), (), (), ())

 private:
  void Replace(const std::string& name, int mapActorId);
};

}  // namespace client
