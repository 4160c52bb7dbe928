#pragma once
#include <map>
#include <string>

#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"
#include "engine/scene/transform.h"

namespace client {

class ArmEffectBase;

BOOST_DEFINE_ENUM_CLASS(ArmEffectType, Common, MoveEffect, EnmyEffect, LineEffect, ArmLodObj,
                        ArmPreObj, NotFollowPos)

// The effects that go with armies, such as their dust. An army has one effect of each path. Each
// path belongs to one type of effect, whose class (in effects/) tells which values it takes.
class ArmEffectManager : public ModuleManager<ArmEffectManager> {
 public:
  void Start() override;
  void LateUpdate(float deltaTime) override;  // effects find their places after armies and camera
  void Destroy() override;
  void Dispose() override;  // does nothing: `Destroy` ends the effects

  // Gives an army an effect, if the army shows. One that it has already begins anew, if
  // it was about to go.
  void ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path, float scale,
                     const Args& parms);
  // Ends an effect, or ends it faster.
  void Reveive(int64_t uid, const std::string& path, bool isIm);
  // Takes an effect away with the next frame.
  void ReveiveImmediately(int64_t uid, const std::string& path);
  // Whether the effect's model is still being loaded.
  bool IsModelComing(int64_t uid, const std::string& path);
  // Ends all effects of an army with the next frame, but for those that stay where they were put.
  void ReveiveAll(int64_t uid);
  // Shows the mark over an army's fight, whose look depends on the kind of soldier.
  void ShowArmFightEffect(int type, int64_t armId, ArmEffectType effectType, float scale);
  void HideArmFightEffect(int type, int64_t armId);

  Ref<engine::SceneObject> ArmRoot();  // the parent of all effects
  Ref<engine::Transform> GetRoot();

  // The dust of armies that are made from now on.
  std::string armMovePath = "Models/Prefabs/gfx_common_dust";
  BOOST_DESCRIBE_CLASS(ArmEffectManager, (ModuleManager<ArmEffectManager>), (armMovePath), (), ())

 private:
  struct Shown {
    Ref<ArmEffectBase> effect;
    ArmEffectType type = ArmEffectType::Common;
    bool isLeaving = false;  // the effect goes back into its pool with the next frame
  };
  using Effects = OrderedMap<std::string, Shown>;  // an army's effects, by path

  Ref<ArmEffectBase> MakeEffect(ArmEffectType type, const std::string& path);
  Shown* Find(int64_t uid, const std::string& path);
  void TakeBack(int64_t uid, const std::string& path);

  Weak<engine::SceneObject> armRoot_;
  OrderedMap<int64_t, Effects> armEffect_;  // the effects of all armies, by army
  const Ref<ActorPoolKeyManager<std::string>> armEffectPool_ =
      New<ActorPoolKeyManager<std::string>>(50);
  std::map<int, std::string> armTypeFightEffect_;
};

}  // namespace client
