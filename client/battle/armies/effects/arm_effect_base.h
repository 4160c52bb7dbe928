#pragma once
#include <string>

#include "client/scene/actor.h"
#include "client/scene/worn.h"
#include "engine/scene/transform.h"

namespace client {

namespace TelmToolkit {
class TelmGFXPlayer;
}

// An effect that goes with an army. It loads its model once, and keeps it hidden while it waits in
// ArmEffectManager's pool. Each kind has a class of its own below this one; what a kind needs to know comes as
// a list of values.
class ArmEffectBase : public Actor {
 public:
  enum class ArmEffectStage {
    None,
    ShowTween,    // it appears
    ShowIng,      // it is there
    CloseTween,   // it disappears
    WaitReceive,  // it has ended: the manager takes it back
    CloseIng      // it is in its pool
  };
  BOOST_DESCRIBE_NESTED_ENUM(ArmEffectStage, None, ShowTween, ShowIng, CloseTween, WaitReceive,
                             CloseIng)

  virtual void SetEffectData(int64_t uid, const std::string& path, float scale, const Args& parms);
  virtual void ReShowEffectData();             // asked for again while it lives
  virtual void TakeValues(const Args& parms);  // of each request, if its kind heeds them
  void Tick(float deltaTime) override;
  virtual void CloseEffect();
  virtual void CloseEffectImmediately();
  bool IsWaitReceive() const;
  bool IsModelComing() const;
  virtual void Receive();  // back into the pool
  void Destroy() override;

  // What happens to its model
  void LoadRes();
  virtual void ResLoadBack();    // it has just been made
  virtual void ShowArmEffect();  // it appears, from its beginning
  void SetEffectShow(bool isShow);
  void SetPos();  // where the army stands
  engine::Vec3 GetArmPos() const;
  std::string GetPath() const;

  int64_t armId = 0;
  float effectScale = 1;  // as asked for; no kind uses it
  ArmEffectStage currStage = ArmEffectStage::None;
  BOOST_DESCRIBE_CLASS(ArmEffectBase, (Actor), (armId, effectScale, currStage), (), ())

 protected:
  bool IsShown() const;  // and not about to go

  Weak<engine::Transform> effectObject_;  // the model, once it has come

 private:
  void OnModel();

  std::string effectPath_;
  Worn model_;
  Weak<TelmToolkit::TelmGFXPlayer> gfxPlayer_;
};

}  // namespace client
