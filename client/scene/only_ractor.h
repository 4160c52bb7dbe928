#pragma once
#include "client/scene/actor.h"
#include "client/scene/trans_agent.h"

namespace client {

// Shows one model and has no logic half. Subclasses load the model and hand it over;
// place, rotation and scale that are set before that wait in the proxy.
class OnlyRActor : public Actor {
 public:
  OnlyRActor();

  // Place far away where disabled models stand.
  static constexpr engine::Vec3 inVisiblePos{10000, 10000, 10000};

  virtual Ref<engine::Transform> target() const;
  virtual void target(const Ref<engine::Transform>& model);
  virtual bool IsResReady() const;
  // Sets who hears of the model. Runs at once when the model is there.
  void SetResLoadedHandler(const Delegate<void()>& callBack);
  virtual void OnResLoaded();

  void Start() override;
  void Enable() override;
  void Disable() override;
  void Update() override;
  void SyncTRS();
  void Destroy() override;

  virtual void SetTargetRoot(const Ref<engine::Transform>& parent);
  virtual Ref<engine::Transform> GetTargetRoot() const;
  // Sets the model's place. Without a model a local position is ignored.
  virtual void SetPosition(engine::Vec3 pos, bool isLocal);
  engine::Vec3 GetPosition() const;
  virtual void SetRotation(engine::Quat rot);
  engine::Quat GetRotation() const;
  virtual void SetLocalRotation(engine::Quat rot);
  engine::Quat GetLocalRotation() const;
  virtual void SetLocalScale(engine::Vec3 scale);
  virtual engine::Vec3 GetLocalScale() const;
  virtual engine::Vec3 GetForward() const;

  virtual void SetTargetName(const std::string& name);
  void SetTransformName(const std::string& name);
  virtual std::string GetTargetName() const;
  virtual void SetVisible(bool isVisible);
  virtual void SetLayer(int layer);  // the layer of the extra transforms only
  virtual void SetChild(const Ref<engine::Transform>& child);

  bool holdTarget = false;  // the model belongs to somebody else and outlives this actor
  const Ref<TransAgent> transAgent = New<TransAgent>();
  BOOST_DESCRIBE_CLASS(OnlyRActor, (Actor), (inVisiblePos, transAgent, holdTarget), (),
                       (onResLoaded_))

 protected:
  Ref<engine::Transform> target_;  // the model, which each frame reads together with the proxy
  bool isVisible_ = false;
  std::string transformName_;
  std::vector<Weak<engine::Transform>> children_;  // extra transforms of the model

 private:
  Weak<engine::Transform> parent_;
  Delegate<void()> onResLoaded_;
};

LUA_DESCRIBED(OnlyRActor);

}  // namespace client
