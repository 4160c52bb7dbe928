#pragma once
#include "client/battle/soldiers/anim/action_node.h"
#include "client/presentation/baked/imodel_recovery.h"
#include "client/presentation/baked/play_interfaces.h"
#include "engine/scene/transform.h"

namespace client {
class BakeRoleController;
}

namespace client::Vorn::Anim {

class LFadeOutCollect;

// The end of a model whose soldier has gone: it fades out and goes back to the unused
// ones of its role. Until then this command keeps it.
class LFadeOutNode : public LActionNode {
 public:
  void Made() override;
  void Take(int roleID, const Ref<BakeRoleController>& role, const Ref<engine::Transform>& target,
            const Ref<IPlayToSetToTransparent>& action, float start, float end, float time);
  void Excute() override;
  void CallBack() override;  // the model has faded out, or has to go at once
  void Release() override;
  bool CouldAsyncRelsase() const override;
  void UpdateReleseState(bool state) override;

  Ref<LFadeOutCollect> collectUnit;
  Ref<BakeRoleController> roleController;
  BOOST_DESCRIBE_CLASS(LFadeOutNode, (LActionNode), (collectUnit, roleController), (), ())

 protected:
  virtual void Fade(const Delegate<void()>& callback) = 0;

  Ref<IPlayToSetToTransparent> action_;
  float start_ = 1, end_ = 0;  // the alpha at both ends of the fade
  float time_ = 0;             // the seconds that the fade takes

 private:
  int role_ = 0;
  int modelUID_ = 0;
  Weak<engine::Transform> target_;
  bool isOver_ = true;
};

// Through this object a model can be taken back before its fade has ended.
class LFadeOutCollect : public Object, public IModelRecovery {
 public:
  explicit LFadeOutCollect(const Ref<LFadeOutNode>& node);
  void AutoRecovery() override;
  int GetModelUID() const override;
  BOOST_DESCRIBE_CLASS(LFadeOutCollect, (Object, IModelRecovery), (), (), ())

 private:
  Weak<LFadeOutNode> node_;  // the command to which this object belongs
};

// Lets the model die before it fades out.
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
