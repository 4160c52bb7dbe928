#pragma once
#include "client/assets/held_asset.h"
#include "client/core/pools/life_of.h"
#include "client/presentation/baked/anim_type.h"
#include "client/scene/only_ractor.h"
#include "engine/assets/template.h"

namespace engine {
class Template;
}

namespace client {

class BakeRoleController;

// Shows a role, whose number is the actor's id. Animations that are asked for before
// the model has come are played once it is there.
class RoleActor : public OnlyRActor {
 public:
  using LoadedCallback = Delegate<void(Ref<engine::Transform> role)>;

  RoleActor();
  void Made() override;
  virtual void _Init();  // makes the object that carries the model

  // The role's model. One path is loaded once; a role that lives again takes on its model again.
  virtual void LoadRes(bool force);
  bool __LoadRes(const Ref<engine::Template>& source);
  // Sets who hears of the next model. If there is one already, the callback runs at once, too.
  void SetResLoadedHandler(const LoadedCallback& callBack);
  virtual void __OnAfterInstance();
  // Takes on a model, and answers what plays its clips, or none.
  virtual Ref<BakeRoleController> SetBody(const Ref<engine::Transform>& role, bool resetParent,
                                          bool resetRenderQueue);
  virtual void ClearRef();  // forgets the model, which stays as it is

  // Clips that the role plays.
  virtual void PlayAnim(AnimType type);
  virtual void LoadEndPlayAnim();
  bool CheckNeedCachePlay(AnimType type);
  AnimType GetCurrRoleAnim() const;
  virtual void PlayIdle();
  virtual void PlayIdleB();
  virtual void PlayIdleC();
  virtual void PlayAlert();
  virtual void PlayWalk();
  virtual void PlaySlowWalk();
  virtual void PlayAttack();
  virtual void PlayDeath(const Delegate<void()>& callback);
  virtual void PlayAttackFollow();
  virtual void PlayWalkEnd();
  virtual void PlayWalkStart();
  virtual void PlayAttackUp();
  virtual void PlayFollowAttackUp();
  virtual void PlayDownAttack();
  virtual void PlayTraining();
  virtual void PlayHit();
  virtual void PlayTrainingA();
  virtual void ToSetToTransparent(float start, float end, float time,
                                  const Delegate<void()>& callback);
  void ResetAlpha();

  // The army to which the role belongs, and where it stands: at its place in the
  // formation, relative to the army's root.
  void SetUid(int64_t uid);
  void UpdatePositionHeight(float h);
  // Takes x and z of the offset. Its height is that of UpdatePositionHeight.
  void SetOffectPos(engine::Vec3 offset);
  void SetRootPos(engine::Vec3 pos);
  void UpdatePosition(const Ref<engine::Transform>& trans, engine::Vec3 pos);
  void SetParent(const Ref<engine::Transform>& parent);
  void InitDir(engine::Vec3 dir);
  virtual void UpdateMoveDir(engine::Vec3 dir);  // turns with the army on the march
  virtual void UpdateDir(engine::Vec3 dir);      // takes a direction of its own
  engine::Vec3 GetDir() const;
  void SetLocalScale(engine::Vec3 scale) override;
  void SetTargetLayour(int layer);

  void Disable() override;
  void Tick(float deltaTime) override;
  void Destroy() override;
  void DeleteSoldier();  // gives the role back to its pool, if it is a soldier

  BOOST_DESCRIBE_CLASS(RoleActor, (OnlyRActor), (posOffect, _currLayer), (), (onRoleLoaded_))

 private:
  void PlayNow(AnimType type);
  void Wear(const Ref<engine::Transform>& role);

  HeldAsset model_;
  std::string lastRoleSkin_;
  LoadedCallback onRoleLoaded_;
  float height_ = 0;

 protected:
  void LetGoOfController();
  bool IsModelComing() const {
    LUA_METHOD(IsModelComing);
    return model_ && !haveRoleObj_;
  }

  bool haveRoleObj_ = false;  // whether a model is there, with or without a controller
  Weak<engine::Transform> roleTran_;
  int64_t parentUid_ = -1;  // the uid of the army
  AnimType lastPlayType_ = AnimType::None;

  // In each frame these fields of thousands of soldiers are read, up to their fights,
  // so they stand together.
 public:
  int _currLayer;
  engine::Vec3 posOffect;

 protected:
  engine::Vec3 armCurDir_ = engine::Vec3::forward;
  Ref<BakeRoleController> roleController_;
};

LUA_DESCRIBED(RoleActor);

}  // namespace client
