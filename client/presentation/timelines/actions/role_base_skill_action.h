#pragma once
#include <vector>

#include "client/assets/held_asset.h"
#include "client/presentation/timelines/skill_action_data.h"
#include "engine/motion/animation.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(skillRunState, None, Runing, Finish)

// Base of what carries out one timed action of a timeline. An action loads what it needs before
// the timeline starts, starts at its time, and is stopped once: at its own end or the timeline's.
// When the model goes over to another timeline it is stopped again, whatever it did before.
class RoleBaseSkillAction : public Object {
 public:
  RoleBaseSkillAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                      float duration);
  RoleBaseSkillAction(const Ref<engine::ClipPlayer>& animation, const Ref<engine::Component>& owner,
                      const Ref<skillActionData>& data, float duration);
  ~RoleBaseSkillAction() override;

  virtual void PreLoadRes();
  void AssetLoadFinish(const Ref<engine::Entity>& asset);
  virtual void OnResPrepare(const Ref<engine::Entity>& asset);
  virtual void DestoryRes();  // drops the resources; the next play loads again
  bool CheckResFail() const;

  void PlayAction(bool bLoop);  // gets ready; the action still waits for its time
  void RunSkillAction(float escapleTime);
  bool IsOver(float escapleTime) const;  // whether the action runs, but has to end now
  virtual void EnterAction();
  virtual void PlayActionImmediate(bool bCross);
  virtual void TickSkillAction(float escapleTime);
  virtual void StopPlayAction();
  virtual void ExitAction();
  virtual void SetRunSpeed(float speed);

  Weak<engine::Component> InstanceObj;  // a component on the model's root
  Weak<engine::ClipPlayer> animation;   // the clip player, only for actions that play clips
  const Ref<skillActionData> actionData;
  const float skillActionDuration;  // seconds of the whole timeline
  // Whether the action's resource has loaded, or has failed to.
  bool bResOk = false, bResFail = false;
  skillRunState runState = skillRunState::None;
  float runSpeed = 1;
  BOOST_DESCRIBE_CLASS(RoleBaseSkillAction, (Object),
                       (InstanceObj, animation, actionData, skillActionDuration, bResOk, bResFail,
                        runState, runSpeed),
                       (), ())

 protected:
  // What a load calls back. An answer that comes after DestoryRes is dropped.
  auto WhenLoaded() {
    return [this, loads = loads_](const Ref<engine::Entity>& asset) {
      if (loads == loads_) AssetLoadFinish(asset);
    };
  }
  // The asset as the type that the action can use. An asset of another type is
  // reported, and the answer none.
  template <class T>
  Ref<T> Usable(const Ref<engine::Entity>& asset) const {
    Ref<T> usable = refCast<T>(asset);
    if (!usable) TellOtherKind(*asset, typeid(T));
    return usable;
  }

  // Take a clip player, voice or node, and leave it. It belongs to the action that has
  // taken it last.
  void Take(const Ref<engine::Component>& stage);
  // Gives the stage back; false when another action has it.
  bool Leave(const Ref<engine::Component>& stage);

  Ref<engine::Transform> Node() const;  // the node that the action names
  // The renderer of the action's node, or all that show on the model.
  template <class T>
  std::vector<Ref<T>> Renderers() const;

 private:
  HeldAsset asset_;
  int loads_ = 0;
  bool crosses_ = false;
};

template <class T>
std::vector<Ref<T>> RoleBaseSkillAction::Renderers() const {
  if (!actionData->bindBone) return InstanceObj->object()->allInChildren<T>();
  Ref<engine::Transform> node = Node();
  Ref<T> renderer = node ? node->object()->get<T>() : none;
  return renderer ? std::vector{renderer} : std::vector<Ref<T>>();
}

}  // namespace client
