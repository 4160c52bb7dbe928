#pragma once
#include <string>

#include "client/scene/actor.h"
#include "client/scene/worn.h"
#include "engine/scene/transform.h"

namespace client {

namespace TelmToolkit {
class TelmGFXPlayer;
}

// An effect that goes with an army. It loads its model once, and keeps it hidden while
// it waits in ArmEffectManager's pool. Each kind of effect has a class of its own below
// this one; what a kind needs to know comes as a list of values.
class ArmEffectBase : public Actor {
 public:
  enum class ArmEffectStage {
    None,
    ShowTween,    // the effect appears
    ShowIng,      // the effect is there
    CloseTween,   // the effect disappears
    WaitReceive,  // the effect has ended, and the manager takes it back
    CloseIng      // the effect is in its pool
  };
  BOOST_DESCRIBE_NESTED_ENUM(ArmEffectStage, None, ShowTween, ShowIng, CloseTween, WaitReceive,
                             CloseIng)

  virtual void SetEffectData(int64_t uid, const std::string& path, float scale, const Args& parms);
  virtual void ReShowEffectData();             // the effect is asked for again while it lives
  virtual void TakeValues(const Args& parms);  // takes the values of a new request
  void Tick(float deltaTime) override;
  virtual void CloseEffect();
  virtual void CloseEffectImmediately();
  bool IsWaitReceive() const;
  bool IsModelComing() const;
  virtual void Receive();  // the effect goes back into its pool
  void Destroy() override;

  // What happens to the effect's model.
  void LoadRes();
  virtual void ResLoadBack();    // the model has just been made
  virtual void ShowArmEffect();  // the effect appears, from its beginning
  void SetEffectShow(bool isShow);
  void SetPos();  // puts the effect where its army stands
  engine::Vec3 GetArmPos() const;
  std::string GetPath() const;

  int64_t armId = 0;
  float effectScale = 1;  // the scale that was asked for; no kind of effect uses it
  ArmEffectStage currStage = ArmEffectStage::None;
  BOOST_DESCRIBE_CLASS(ArmEffectBase, (Actor), (armId, effectScale, currStage), (), ())

 protected:
  bool IsShown() const;  // whether the effect shows, and isn't about to go

  Weak<engine::Transform> effectObject_;  // the model, once it has come

 private:
  void OnModel();

  std::string effectPath_;
  Worn model_;
  Weak<TelmToolkit::TelmGFXPlayer> gfxPlayer_;
};

}  // namespace client
