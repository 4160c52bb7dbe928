#pragma once
#include "client/core/collections/live_list.h"
#include "client/scene/ractor.h"

namespace client {

class Soldier;

// The soldiers of one formation of an army. So far it only knows them.
class RArmGroup : public Object {
 public:
  RArmGroup();

  Ref<LiveList<Ref<Soldier>>> GetSoldier() const;
  BOOST_DESCRIBE_CLASS(RArmGroup, (Object), (), (), ())

 private:
  const Ref<LiveList<Ref<Soldier>>> soldier_ = New<LiveList<Ref<Soldier>>>();
};

// Shows an army. So far only what others ask of it: whoever makes one fills its groups.
class RArm : public RActor {
 public:
  RArm();

  engine::Vec3 Position() const;
  Ref<LiveList<Ref<RArmGroup>>> GetArmGroup() const;
  int GetTargetRandomGroupId() const;           // any one but the last
  Ref<Soldier> IsCanMakeEnmy(int group) const;  // any one of the group, or none
  BOOST_DESCRIBE_CLASS(RArm, (RActor), (), (), ())

 private:
  const Ref<LiveList<Ref<RArmGroup>>> groupList_ = New<LiveList<Ref<RArmGroup>>>();
};

}  // namespace client
