#pragma once
#include "client/castles/city_role.h"

namespace client {

class MotionActorSkillActonMgr;

// Somebody in a city whose model has bones, and performs what its artists have authored. The
// model's path is given with him, so his role's number plays no part.
class SkinMeshCityRole : public CityRole {
 public:
  void LoadRes(bool force) override;
  void __LoadRes(const Ref<engine::Template>& source);

  void PlayIdle() override;
  void PlayWalk() override;
  void PlayAttack() override;
  void PlayRunEnd(const Delegate<void()>& finishCb) override;
  void PlayRunStart(const Delegate<void()>& finishCb) override;
  // Index of the skill, from 1 to 3.
  void PlaySkillIndex(int index, const Delegate<void()>& finishCb);
  // Plays one of MotionSkillType but idle.
  void PlayAnimIndex(int index, const Delegate<void()>& finishCb,
                     const Delegate<void()>& preparePlayCb, bool finishPlayIdle);

  void Disable() override;
  void Destroy() override;

  std::string skinMeshPrefab;
  BOOST_DESCRIBE_CLASS(SkinMeshCityRole, (CityRole), (skinMeshPrefab), (), ())

 private:
  using Told = Delegate<void()>;

  Told Await(const Told& finishCb);

  HeldAsset skin_;
  std::string loadedSkin_;
  Weak<MotionActorSkillActonMgr> skillActonMgr_;
};

}  // namespace client
