#pragma once
#include "client/presentation/timelines/model_skill_player.h"
#include "engine/scene/component.h"

namespace client {

// Stands on a model and lets it perform what artists have authored: each of its players
// takes a part, and all play the same together. What the numbers of the performances
// mean, and what the model does when it has nothing to do, is up to the kind of model.
class BaseSkillActionMgr : public engine::Component {
 public:
  // Lets the model perform. `allPlayFinshCb` is called once, when all parts have ended,
  // `preparePlayCb` for each part that begins. Then the model may go back to its
  // idling. Does nothing while its object is inactive.
  void PlayModelSkill(int skillType, const Delegate<void()>& allPlayFinshCb,
                      const Delegate<void()>& preparePlayCb, bool finishPlayIdle,
                      const Delegate<void(float)>& updatePlayCb);
  virtual void PlayIdle(const Delegate<void()>& preparePlayCb);
  bool IsHaveSkill(int skillType);
  void SetRunSpeed(float speed);
  void DestoryAllRes(bool DestroyAll);

  std::vector<Ref<ModelSkillPlayer>> skillPlayers;
  float runSpeed = 1;
  BOOST_DESCRIBE_CLASS(BaseSkillActionMgr, (engine::Component), (skillPlayers, runSpeed), (), ())

 protected:
  void wake() override;  // wakes the timelines; the first play calls this if it comes earlier
  void onEnable() override;
  void onDestroy() override;

 private:
  bool bInit_ = false;
};

}  // namespace client
