#pragma once
#include "client/core/object.h"
#include "client/ui/panels/safe_area.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::ShootingGame {

// Keeps an element of the head-up display over its target.
class UpdateItemPos : public engine::Component {
 public:
  UpdateItemPos();
  void InitTrackPos(const Ref<engine::Transform>& UIRoot, const Ref<engine::Camera>& UICamera,
                    int HubType, const Ref<engine::Transform>& trans, int id, engine::Vec3 offset,
                    engine::Vec2 uiOffset);
  void SetOffset(engine::Vec3 offset, engine::Vec2 uiOffset);
  void SetScaleFactory(float x, float y);
  void SetHUDVisible(bool visible);  // it follows while it is

  Weak<SafeArea> safeArenaRect;
  Weak<engine::Transform> viewTrans;
  int targetId = 0;
  engine::Vec3 trackWorldPos, offsetPos;
  int hubType = 0;  // 7, 8, 11: a character by its chaId; else something of the level by its id
  bool bUpdate = false;
  float scale_factory_x = 0, scale_factory_y = 0;  // units of the screen's design to a pixel
  float fixOffsetY = 10, fixOffsetX = 80;          // towards the middle, at the edges
  Weak<engine::Transform> uiRoot;
  Weak<engine::Camera> uiCamera;
  float widthHalf = 0;
  engine::Vec3 lastPos;
  engine::Vec2 uiOffset;
  BOOST_DESCRIBE_CLASS(UpdateItemPos, (engine::Component),
                       (safeArenaRect, viewTrans, targetId, trackWorldPos, offsetPos, hubType,
                        bUpdate, scale_factory_x, scale_factory_y, fixOffsetY, fixOffsetX, uiRoot,
                        uiCamera, widthHalf, lastPos, uiOffset),
                       (), ())

 protected:
  void follow() override;
};

}  // namespace client::Vorn::ShootingGame
