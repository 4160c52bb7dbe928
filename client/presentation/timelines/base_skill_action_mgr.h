#pragma once
#include "client/presentation/timelines/model_skill_player.h"
#include "engine/scene/component.h"

namespace client {

// Stands on a model and lets it perform what artists have authored: each of its players takes a part, and all
// play the same together. What the numbers mean, and what the model does when it has nothing to do, is up to
// the kind of model.
class BaseSkillActionMgr : public engine::Component {
 public:
  // The rules hear once when all parts have ended, and when each has begun. Then the model may go back to
  // its idling. Nothing while its object is inactive.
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
  void wake() override;  // or its first play, if that comes earlier
  void onEnable() override;
  void onDestroy() override;

 private:
  bool bInit_ = false;
};

}  // namespace client
