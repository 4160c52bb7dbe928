#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

BOOST_DEFINE_ENUM_CLASS(FollowType, STATIC, FOLLOWSELF, FOLLOWTARGET)

// An effect that follows the shooter, and shows its hit effect on the target at once.
// Or a hit effect itself, which stands where something was hit.
class PEffectShow : public PEffect {
 public:
  explicit PEffectShow(const Ref<EffectDataPtr>& dataptr, BulletType type = BulletType::showEffect);

  void ResetData(const Ref<BulletItem>& item, float speed, float curTime) override;
  // Begins a hit effect. With `isLaster` it stays until somebody ends it.
  void ResetSimpleData(const Ref<AttachObj>& hit, engine::Vec3 position, bool isLaster);
  void Tick(float deltaTime) override;
  void SetResultData(const AffectRetData& ret) override;
  void SetPosition(engine::Vec3 position) override;

  FollowType followType = FollowType::STATIC;
  Ref<AttachObj> attachObj;  // the hit effect that shows, if it is one
  BOOST_DESCRIBE_CLASS(PEffectShow, (PEffect), (followType, attachObj), (), ())

 protected:
  void OnShowing() override;
  Ref<EffectActor> MakeActor() override;
  void ShowHitEffect() override;
  engine::Vec3 GetHitPos() const;
  virtual bool FacesTarget() const;
  bool IsCanRetrieve() const override;
  void OnRetrieve() override;
};

}  // namespace client::Parallal
