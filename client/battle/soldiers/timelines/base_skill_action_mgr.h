#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Plays the actions of a model, each on all of its players together. No model has players yet, so nothing
// plays, and nobody hears of an end.
class BaseSkillActionMgr : public engine::Component {
 public:
  virtual void PlayIdle(const Delegate<void()>& preparePlayCb);
  void PlayModelSkill(int skillType, const Delegate<void()>& allPlayFinshCb,
                      const Delegate<void()>& preparePlayCb, bool finishPlayIdle,
                      const Delegate<void(float)>& updatePlayCb);
  BOOST_DESCRIBE_CLASS(BaseSkillActionMgr, (engine::Component), (), (), ())
};

}  // namespace client
