#pragma once
#include "client/core/object.h"
#include "client/ui/panels/safe_area.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::ShootingGame {

// Keeps an element of the head-up display over a character or another object of the level.
class UpdateItemPos : public engine::Component {
 public:
  UpdateItemPos();
  void InitTrackPos(const Ref<engine::Transform>& UIRoot, const Ref<engine::Camera>& UICamera,
                    int HubType, const Ref<engine::Transform>& trans, int id, engine::Vec3 offset,
                    engine::Vec2 uiOffset);
  void SetOffset(engine::Vec3 offset, engine::Vec2 uiOffset);
  void SetScaleFactory(float x, float y);
  void SetHUDVisible(bool visible);  // an element follows its target only while it is visible

  Weak<SafeArea> safeArenaRect;
  Weak<engine::Transform> viewTrans;
  int targetId = 0;
  engine::Vec3 trackWorldPos, offsetPos;
  // Kind of `targetId`: 7, 8 and 11 mean a chaId, others the id of an object of the level.
  int hubType = 0;
  bool bUpdate = false;
  float scale_factory_x = 0, scale_factory_y = 0;  // units of the screen's design to a pixel
  float fixOffsetY = 10, fixOffsetX = 80;  // how far elements move inwards at the screen's edges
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
