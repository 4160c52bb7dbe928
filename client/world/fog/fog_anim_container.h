#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/pools/actor_pool_manager.h"
#include "client/world/fog/fog_anim_actor.h"

namespace client {

// Plays one animation on each of many tiles. The actors are used again and again, and go when they
// have been idle for a while.
class FogAnimContainer : public Object {
 public:
  static constexpr float CHECK_DISMISS_DELAY = 10;  // seconds until idle actors go

  explicit FogAnimContainer(const std::string& name);

  // Plays the animation on a tile. One that plays there already goes on.
  void Show(engine::Vec2i worldLogicIndex);
  void Hide(engine::Vec2i worldLogicIndex);
  void Hide(int worldLogicListIndex);  // takes the tile's number, counted row by row
  void HideAll();
  bool IsShowing(engine::Vec2i worldLogicIndex) const;
  void Tick(float deltaTime);
  void CheckDeadLineActors();
  void CloseAllUnused();
  void Destroy();

  static inline engine::Vec3 PositionOffset;  // offset of all animations
  std::string PrefabPath;
  float Height = 0;
  float Delay = -1;  // seconds that each animation plays; -1: until it is hidden
  engine::Vec3 Scale = engine::Vec3::one;
  Delegate<void()> OnAnimDone;  // called when an animation has ended
  BOOST_DESCRIBE_CLASS(FogAnimContainer, (Object),
                       (CHECK_DISMISS_DELAY, PositionOffset, PrefabPath, Height, Delay, Scale,
                        OnAnimDone),
                       (), ())

 private:
  static int KeyOf(engine::Vec2i tile);
  void Close(const Ref<FogAnimActor>& actor);

  const Ref<ActorPoolManager> pool_ = New<ActorPoolManager>(50);
  // Animations that play, by the tile's number.
  OrderedMap<int, Ref<FogAnimActor>> acitveFogAnimDic_;
  float lastCheckDismissTime_ = 0;
};

}  // namespace client
