#pragma once
#include "client/assets/held_asset.h"
#include "client/battle/armies/skill_tables.h"
#include "client/scene/actor.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"
#include "engine/scene/transform.h"

namespace client {

class RSkill;

namespace TelmToolkit {
class TelmGFXPlayer;
}

// One thing that a skill shows: it waits, shows and ends. In its pool it keeps its model.
class SkillShowItem : public Actor {
 public:
  DEFINE_NESTED_ENUM(ShowStage, Init, Dealy, Showing, End)

  void Start() override;
  void ResetData(int64_t uid, const Ref<SkillDataItem>& item, int areaType,
                 const std::vector<float>& area);
  void Tick(float deltaTime) override;
  void Disable() override;
  void Destroy() override;

  void RushStage();
  void ToInitStage();
  void ToDealyStage();
  void ToShowStage();
  void ToEndStage();
  bool IsEndStage() const;

  void LoadRes();
  void SetParent(const Ref<engine::Transform>& parent);
  void SetTargetShow(bool show);
  void RushShowIng();  // begins to show, as a skill's parts of this kind do
  // Moves what is shown. Without `force` only what follows a unit moves.
  void UpdateShowingPos(bool force);
  void ShowAttackArea();
  // The path of the model, by which this object is pooled.
  std::string GetAseetName() const;

  int64_t useUid = 0;
  Weak<RSkill> skill;  // the skill that shows this
  Ref<SkillDataItem> dataItem;
  float currTime = -1, startTime = -1, endTime = -1;  // seconds since the skill began
  int areaType = 0;                                   // the kind of ground, as in LSkill
  std::vector<float> areaShowData;
  Weak<engine::Transform> showTrans;    // the parent of the model
  Weak<engine::Transform> effectTrans;  // the model itself
  Weak<TelmToolkit::TelmGFXPlayer> gfxPlayer;
  BOOST_DESCRIBE_CLASS(SkillShowItem, (Actor),
                       (useUid, skill, dataItem, currTime, startTime, endTime, areaType,
                        areaShowData, showTrans, effectTrans, gfxPlayer),
                       (), ())

 private:
  bool OnLoaded(const Ref<engine::Template>& model);
  void ToStage(ShowStage stage);
  void ResetPlace();

  HeldAsset model_;
  engine::Quat ownRotation_;  // the model's rotation as artists made it
};

}  // namespace client
