#pragma once
#include "client/battle/soldiers/actors/imodel_recovery.h"
#include "client/battle/soldiers/actors/play_interfaces.h"
#include "client/battle/soldiers/anim/action_node.h"
#include "engine/scene/transform.h"

namespace client {
class BakeRoleController;
}

namespace client::Vorn::Anim {

class LFadeOutCollect;

// The end of a model whose soldier has gone: it fades out and goes back to the others of its role. Until then
// the node keeps it.
class LFadeOutNode : public LActionNode {
 public:
  void Excute() override;
  void CallBack() override;  // it has faded out, or has to go at once
  void Release() override;
  bool CouldAsyncRelsase() const override;
  void UpdateReleseState(bool state) override;

  Ref<IPlayToSetToTransparent> action;
  float start = 1, end = 0;  // alpha
  float time = 0;            // seconds
  int id = 0;                // the role
  Ref<BakeRoleController> roleController;
  Weak<engine::Transform> target;
  Ref<LFadeOutCollect> collectUnit;
  BOOST_DESCRIBE_CLASS(LFadeOutNode, (LActionNode), (start, end, time, id, roleController, target),
                       (), ())

 protected:
  LFadeOutNode();
  virtual void Fade(const Delegate<void()>& callback) = 0;

 private:
  friend class LFadeOutCollect;
  void GiveBack();

  bool isOver_ = true;
  int modelUID_ = 0;
  int lives_ = 0;  // so far: fades of earlier ones don't count
};

// By it the model can be taken back early.
class LFadeOutCollect : public Object, public IModelRecovery {
 public:
  explicit LFadeOutCollect(LFadeOutNode* node);
  void AutoRecovery() override;
  int GetModelUID() const override;
  BOOST_DESCRIBE_CLASS(LFadeOutCollect, (Object), (), (), ())

 private:
  LFadeOutNode* node_;  // which owns it
};

// Dies first.
class LPlayDeathFadeOutNode : public LFadeOutNode {
 public:
  void Release() override;
  BOOST_DESCRIBE_CLASS(LPlayDeathFadeOutNode, (LFadeOutNode), (), (), ())

 protected:
  void Fade(const Delegate<void()>& callback) override;
};

class LPlayDeleteFadeOutNode : public LFadeOutNode {
 public:
  void Release() override;
  BOOST_DESCRIBE_CLASS(LPlayDeleteFadeOutNode, (LFadeOutNode), (), (), ())

 protected:
  void Fade(const Delegate<void()>& callback) override;
};

}  // namespace client::Vorn::Anim
