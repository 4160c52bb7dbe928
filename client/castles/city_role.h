#pragma once
#include "client/castles/walking_role.h"
#include "client/core/event_manager.h"

namespace client {

class RenderEntity;

// Somebody who walks about in a city, with a baked model. Cells are those of the building grid. He
// is hidden until he is shown for the first time, and while he is hidden he stands still.
class CityRole : public WalkingRole {
 public:
  void SetActive(bool visible);
  void SetWorkerActive();
  void SetRenderQueue(bool upQueue);  // whether the person is drawn over the buildings

  // Walks over points of the city; the offset, in cells, moves the way's end.
  void excuteMoveAction(const std::vector<engine::Vec3>& paths, const Delegate<void()>& finishCb,
                        engine::Vec3 offset);
  void StopMove();
  void ResumeMove();              // goes on; at the end of a way, walks its last segment again
  void excuteFinishMoveAction();  // puts the person at the way's end at once; nobody is told
  // Adds the rest of a master's way to that of his servant. False when the master stands.
  bool AppendMasterPathToServant(std::vector<engine::Vec3>& servantPaths) const;
  engine::Vec2 GetTargetPos() const;
  int ToBuildIndex(engine::Vec3 buildPosition) const;

  // Clips of a person. With a baked model the callback comes a quarter of a second before the end.
  void PlayIdle() override;
  virtual void PlayIdleA(const Delegate<void()>& finishCb);
  void PlayWalk() override;
  void PlaySlowWalk() override;
  void PlayAttack() override;
  virtual void PlayRunEnd(const Delegate<void()>& finishCb);
  virtual void PlayRunStart(const Delegate<void()>& finishCb);
  void PlayDeath(const Delegate<void()>& finishCb) override;
  using RoleActor::PlayTraining;
  using RoleActor::PlayTrainingA;
  void PlayTraining(const Delegate<void()>& finishCb);
  void PlayTrainingA(const Delegate<void()>& finishCb);

  void Enable() override;
  void Disable() override;
  void Tick(float deltaTime) override;
  void __OnAfterInstance() override;
  void LoadEndPlayAnim() override;
  void SetBakeShadow();  // casts baked shadows at the highest quality only
  void OnQualityChange(const Ref<IMessage>& iMsg);

  Weak<engine::Transform> CityRootTrans;
  int confId = 0;
  int curIndex = 0;  // the cell on which the person stands, or to which he walks
  bool curVisible = false;
  int speed = 0;  // straight cells that the person walks in a second
  engine::Vec3 modelScale = engine::Vec3::one;
  float modelOffsetY = 0;
  engine::Vec2 indexOffset;  // the person's first place, from the middle of his cell, in cells
  float modelAngleY = 0;
  float diagonalSpeed = 1;
  std::vector<Ref<RenderEntity>> roleRenders;
  BOOST_DESCRIBE_CLASS(CityRole, (WalkingRole),
                       (CityRootTrans, confId, curIndex, curVisible, speed, modelScale,
                        modelOffsetY, indexOffset, modelAngleY, diagonalSpeed, roleRenders),
                       (), ())

 protected:
  float Stride(float deltaTime) const override;
  void HeadFor(engine::Vec3 from, engine::Vec3 to) override;

 private:
  bool isOverBuildings_ = false;
};

}  // namespace client
