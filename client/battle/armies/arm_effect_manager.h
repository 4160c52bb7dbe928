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

// The effects that go with armies, such as their dust: one of each path for an army. Each path belongs to one
// type, whose class (in effects/) tells which values it takes.
class ArmEffectManager : public ModuleManager<ArmEffectManager> {
 public:
  void Start() override;
  void LateUpdate(float deltaTime) override;  // when armies and camera have found their places
  void Destroy() override;
  void Dispose() override;  // without effect

  // Only an army that shows gets effects. One that it has already begins anew, if it was about to go.
  void ShowArmEffect(int64_t uid, ArmEffectType effectType, const std::string& path, float scale,
                     const Args& parms);
  void Reveive(int64_t uid, const std::string& path, bool isIm);  // it ends, or ends faster
  void ReveiveImmediately(int64_t uid, const std::string& path);  // gone with the next frame
  bool IsModelComing(int64_t uid, const std::string& path);       // that it is to show
  void ReveiveAll(int64_t uid);  // in this way, but for those that stay where they are
  // The mark over a fight, by the kind of soldier.
  void ShowArmFightEffect(int type, int64_t armId, ArmEffectType effectType, float scale);
  void HideArmFightEffect(int type, int64_t armId);

  Ref<engine::SceneObject> ArmRoot();  // above all effects
  Ref<engine::Transform> GetRoot();

  std::string armMovePath = "Models/Prefabs/gfx_common_dust";  // the dust of armies from now on
  BOOST_DESCRIBE_CLASS(ArmEffectManager, (ModuleManager<ArmEffectManager>), (armMovePath), (), ())

 private:
  struct Shown {
    Ref<ArmEffectBase> effect;
    ArmEffectType type = ArmEffectType::Common;
    bool isLeaving = false;  // its pool gets it with the next frame
  };
  using Effects = OrderedMap<std::string, Shown>;  // by path

  Ref<ArmEffectBase> MakeEffect(ArmEffectType type, const std::string& path);
  Shown* Find(int64_t uid, const std::string& path);
  void TakeBack(int64_t uid, const std::string& path);

  Weak<engine::SceneObject> armRoot_;
  OrderedMap<int64_t, Effects> armEffect_;  // by army
  const Ref<ActorPoolKeyManager<std::string>> armEffectPool_ =
      New<ActorPoolKeyManager<std::string>>(50);
  std::map<int, std::string> armTypeFightEffect_;
};

}  // namespace client
