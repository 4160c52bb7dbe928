#pragma once
#include "client/battle/armies/lfight.h"
#include "client/scene/ractor.h"

namespace client {

namespace Parallal {
class PCityEffectHub;
}

// Shows a fight. The fight of an army has nothing of its own to show: it only tells the
// army of its new main enemy.
class RFight : public RActor {
 public:
  RFight();

  void Enable() override;
  void OnReceiveMsg(int message, const Args& ps) override;
  BOOST_DESCRIBE_CLASS(RFight, (RActor), (), (), ())

 protected:
  Ref<LFight> lFight_;
};

// Shows the fight of a castle, whose buildings fire back while the rules want it.
class RFightCity : public RFight {
 public:
  RFightCity();

  void Enable() override;
  void Disable() override;
  void Destroy() override;
  void Tick(float deltaTime) override;
  void OnReceiveMsg(int message, const Args& ps) override;

  void InitRoleAnim(int effectId);  // the buildings begin to fire, as this role does
  void DisableAllPlayEffect();
  Ref<engine::Transform> GetTrans(const std::string& name) const;  // a node of the castle's model
  BOOST_DESCRIBE_CLASS(RFightCity, (RFight), (), (), ())

 private:
  void ShowBuildings();
  void KeepHubs(int count);  // lets only the first `count` buildings go on firing

  std::vector<Ref<Parallal::PCityEffectHub>> hubs_;  // an emitter for each building that fires
  bool isPlay_ = false;
  int effectId_ = 0;        // the role as which the buildings fire
  int64_t castleUid_ = -1;  // the castle to which the buildings belong
};

}  // namespace client
