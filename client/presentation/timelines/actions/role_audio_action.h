#pragma once
#include "client/presentation/timelines/actions/role_base_skill_action.h"
#include "engine/frame/routine.h"

namespace engine {
class AudioSource;
}

namespace client {

class AssetAudio;
class Task;

// Lets the model speak, on its object's own source. The rules hear when a voice begins,
// and when it is over. The action holds the clip while the timeline is loaded, and once
// more from its start to its stop.
class RoleAudioAction : public RoleBaseSkillAction {
 public:
  RoleAudioAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                  float duration);

  void PreLoadRes() override;
  void DestoryRes() override;
  void PlayActionImmediate(bool bCross) override;
  void StopPlayAction() override;
  BOOST_DESCRIBE_CLASS(RoleAudioAction, (RoleBaseSkillAction), (), (), ())

 private:
  engine::Routine WatchEnd();
  void TellRules(bool speaks);

  Weak<engine::AudioSource> playAuidoSource_;
  Ref<AssetAudio> loaded_, played_;  // each counts as one user of the clip
  Ref<Task> watch_;
  bool speaks_ = false;  // whether the rules think that the model speaks
};

}  // namespace client
