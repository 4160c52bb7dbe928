#pragma once
#include "client/core/object.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(LodChangeBehaviourEnum, NONE, SCALE, REPLACE, VISIBLE)

// What a band of camera heights does to one kind of actor: nothing, in this base.
class LodChangeBehaviour : public Object {
 public:
  virtual LodChangeBehaviourEnum LCBEnum() const;

  int LodId = 0;  // the id of the band
  BOOST_DESCRIBE_CLASS(LodChangeBehaviour, (Object), (LodId), (), ())
};

// Scales an actor, from Min at the band's lower end to Max at its upper end.
class LodChangeScale : public LodChangeBehaviour {
 public:
  LodChangeBehaviourEnum LCBEnum() const override;

  float Min = 1, Max = 1;
  BOOST_DESCRIBE_CLASS(LodChangeScale, (LodChangeBehaviour), (Min, Max), (), ())
};

// Shows another kind in the actor's place.
class LodChangeReplace : public LodChangeBehaviour {
 public:
  LodChangeBehaviourEnum LCBEnum() const override;

  std::string ActorName;
  BOOST_DESCRIBE_CLASS(LodChangeReplace, (LodChangeBehaviour), (ActorName), (), ())
};

class LodChangeVisible : public LodChangeBehaviour {
 public:
  LodChangeBehaviourEnum LCBEnum() const override;

  bool IsVisible = false;
  BOOST_DESCRIBE_CLASS(LodChangeVisible, (LodChangeBehaviour), (IsVisible), (), ())
};

class LodChangeFactory {
 public:
  static Ref<LodChangeBehaviour> CreateLodChange(LodChangeBehaviourEnum kind);
};

}  // namespace client
