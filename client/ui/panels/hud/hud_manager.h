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

// Moves plates and other elements on the screen that follow things in the world, and knows how
// large they are there. It also knows the head icons of armies that fight, which step aside for
// each other.
class HudManager : public ModuleManager<HudManager> {
 public:
  // How the size of elements changes between two heights of the camera. At these heights themselves
  // the size stays as it is.
  struct ScaleStruct {
    int camera_low = 0, camera_high = 0;
    float scale_init = 1, scale_end = 1;

    std::string slip() const {
      return camera_high == 0 || camera_low < camera_high
                 ? ""
                 : "its camera_high isn't above its camera_low";
    }
  };

  void Start() override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;

  // Groups of elements that follow one thing. A fresh group lives from its registration on.
  Ref<UpdateHUDScreenPosGroup> GetHUDFollow();
  void RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& group);
  void UnRegisterHUDFollow(int64_t index);
  // The view by which groups are placed; nothing without a camera. It is worked out once for all
  // groups of a frame.
  std::optional<HudView> CurView() const;

  // Sets the scale of the user interface, whose root may have a safe area. Until the rules call
  // this, the scale is that of the panels.
  void SetScaleFactory(const Ref<engine::Transform>& UIRoot, float x, float y);
  engine::Vec2 GetLastSafeArenaRect() const;  // the lower left corner of the safe area, in pixels
  void OnCameraLodChange(const Ref<IMessage>& message);
  void GetScale(float height);  // takes over the size for this height of the camera
  float GetHUDScale() const;

  // Head icons, by the ids of their components. An icon gets its level in its first fight: icons
  // with a higher level step aside for it.
  void ResignAnim(const Ref<RoleHeadAnim>& anim, int& level);
  void UnResignAnim(int hash);
  // Whether an icon has to keep away from this place, since another one holds it.
  bool CheckMove(const Ref<RoleHeadAnim>& anim, engine::Vec3 pos) const;

  float scale_factory_x = 0, scale_factory_y = 0;  // units of the user interface in a pixel
  BOOST_DESCRIBE_CLASS(HudManager, (ModuleManager<HudManager>), (scale_factory_x, scale_factory_y),
                       (), ())

 private:
  const Ref<ObjectPoolManager<UpdateHUDScreenPosGroup>> followPool_ =
      New<ObjectPoolManager<UpdateHUDScreenPosGroup>>(20);
  // Registered groups, by their index.
  OrderedMap<int64_t, Ref<UpdateHUDScreenPosGroup>> aliveFollow_;
  // The index of the next group, counted on through all worlds.
  static inline int64_t findIndex_ = 0;
  std::optional<HudView> view_;  // the view for all groups, set only while they move

  std::vector<ScaleStruct> scaleArrer_;
  float hudScale_ = 1;
  float lastCameraHeight_ = 0;
  Weak<SafeArea> safeArenaRect_;
  bool isScaleTold_ = false;
  engine::Vec2 lastSafeRect_;

  OrderedMap<int, Weak<RoleHeadAnim>> aliveFightObj_;
  // The level given last: it counts on, since icons outlive the world.
  static inline int headID_ = 0;
};
BOOST_DESCRIBE_STRUCT(HudManager::ScaleStruct, (), (camera_low, camera_high, scale_init, scale_end))

}  // namespace client
