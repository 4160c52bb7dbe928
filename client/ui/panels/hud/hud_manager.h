#pragma once
#include <optional>

#include "client/core/collections/ordered_map.h"
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/ui/panels/hud/hud_view.h"
#include "client/ui/panels/hud/update_hud_screen_pos_group.h"

namespace engine {
class Transform;
}

namespace client {

class RoleHeadAnim;
class SafeArea;

// Keeps what follows the things in the world on the screen, and knows how large it is there. It also
// knows the head icons of those who fight, which step aside for each other.
class HudManager : public ModuleManager<HudManager> {
 public:
  // How the size changes between two heights of the camera. At these themselves it stays as it is.
  struct ScaleStruct {
    int camera_low = 0, camera_high = 0;
    float scale_init = 1, scale_end = 1;
  };

  void Start() override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;

  // Groups. A fresh one lives from its registration on.
  Ref<UpdateHUDScreenPosGroup> GetHUDFollow();
  void RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& group);
  void UnRegisterHUDFollow(int64_t index);
  // What groups are placed by: nothing without a camera. It is worked out once for all of a frame.
  std::optional<HudView> CurView() const;

  // Of the user interface, whose root may have a safe area. Without a word from the rules it is that of the
  // panels.
  void SetScaleFactory(const Ref<engine::Transform>& UIRoot, float x, float y);
  engine::Vec2 GetLastSafeArenaRect() const;  // its lower left corner, in pixels
  void OnCameraLodChange(const Ref<IMessage>& message);
  void GetScale(float height);  // takes over the one for this height
  float GetHUDScale() const;

  // Head icons, by the ids of their components. The first fight gives an icon its
  // level: those with a higher one step aside.
  void ResignAnim(const Ref<RoleHeadAnim>& anim, int& level);
  void UnResignAnim(int hash);
  // Whether another icon holds this place in the world against it.
  bool CheckMove(const Ref<RoleHeadAnim>& anim, engine::Vec3 pos) const;

  float scale_factory_x = 0, scale_factory_y = 0;  // units of the user interface in a pixel
  BOOST_DESCRIBE_CLASS(HudManager, (ModuleManager<HudManager>), (scale_factory_x, scale_factory_y),
                       (), ())

 private:
  const Ref<ObjectPoolManager<UpdateHUDScreenPosGroup>> followPool_ =
      New<ObjectPoolManager<UpdateHUDScreenPosGroup>>(20);
  OrderedMap<int64_t, Ref<UpdateHUDScreenPosGroup>> aliveFollow_;  // by index
  static inline int64_t findIndex_ = 0;                            // of the next one, in all worlds
  std::optional<HudView> view_;                                    // while the groups move

  std::vector<ScaleStruct> scaleArrer_;
  float hudScale_ = 1;
  float lastCameraHeight_ = 0;
  Weak<SafeArea> safeArenaRect_;
  bool isScaleTold_ = false;
  engine::Vec2 lastSafeRect_;

  OrderedMap<int, Weak<RoleHeadAnim>> aliveFightObj_;
  static inline int headID_ = 0;  // the level given last, to icons that outlive the world
};
BOOST_DESCRIBE_STRUCT(HudManager::ScaleStruct, (), (camera_low, camera_high, scale_init, scale_end))

}  // namespace client
