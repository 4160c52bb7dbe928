#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/ui/panels/hud/update_hud_screen_pos_group.h"

namespace engine {
class Transform;
}

namespace client {

// Keeps what follows the things in the world on the screen.
class HudManager : public ModuleManager<HudManager> {
 public:
  void Destroy() override;

  // A fresh group. It lives from its registration on.
  Ref<UpdateHUDScreenPosGroup> GetHUDFollow();
  void RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& group);
  void UnRegisterHUDFollow(int64_t index);
  void SetScaleFactory(const Ref<engine::Transform>& UIRoot, float x, float y);

  float scale_factory_x = 0, scale_factory_y = 0;  // units of the user interface in a pixel
  BOOST_DESCRIBE_CLASS(HudManager, (ModuleManager<HudManager>), (scale_factory_x, scale_factory_y),
                       (), ())

 private:
  const Ref<ObjectPoolManager<UpdateHUDScreenPosGroup>> followPool_ =
      New<ObjectPoolManager<UpdateHUDScreenPosGroup>>(20);
  OrderedMap<int64_t, Ref<UpdateHUDScreenPosGroup>> aliveFollow_;  // by index
  int64_t findIndex_ = 0;                                          // of the next one
};

}  // namespace client
