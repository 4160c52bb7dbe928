#pragma once
#include <string>
#include <vector>

#include "client/core/collections/ordered_map.h"
#include "client/core/event_manager.h"
#include "engine/graphics/camera.h"

namespace client {

namespace Vorn::UI {
class UText;
}

// Points from the border of the screen to a place of the map, and tells how far away that is. The
// pointer keeps clear of areas that panels register, and goes away when the place is near.
class DirectionalIndicator : public engine::Component {
 public:
  DirectionalIndicator();

  void TrackTargetPosition(engine::Vec2 serverPos);
  void StartTrack();
  void RefreshUpdate();
  void Stop();

  // Registers the areas of a panel (IndicatorArea) that the pointer keeps clear of.
  void SetRayCastPanel(const std::string& panelName, const Ref<engine::Transform>& child);
  void ClearRayCstPanel(const std::string& panelName);
  void ClearAllRayCast();
  // How far inward the pointer may go to keep clear of panels, in units of the user interface.
  void UpdatePanelRayLength(int length);

  void UpdateViewMap(const Ref<IMessage>& message);  // called when the world's camera has moved
  void MoveIndicator(const Ref<engine::Camera>& camera);

  Weak<engine::Transform> pointerRectTransform;
  Weak<engine::Transform> arrowRectTransform;  // the arrow, which is turned to the place
  Weak<engine::Transform> iconTransform;       // the icon, which is kept upright
  Weak<engine::Transform> showDistanceRect;
  Weak<Vorn::UI::UText> distanceLabel;
  BOOST_DESCRIBE_CLASS(DirectionalIndicator, (engine::Component),
                       (pointerRectTransform, arrowRectTransform, iconTransform, showDistanceRect,
                        distanceLabel),
                       (), ())

 protected:
  void wake() override;
  void follow() override;
  void onDestroy() override;

 private:
  engine::Vec3 calculateWorldPosition(const Ref<engine::Camera>& camera,
                                      engine::Vec3 position) const;
  engine::Vec3 CalculateRectTransformLinePos(engine::Vec3 start, engine::Vec3 end) const;
  engine::Vec2 PivotAt(engine::Vec3 border, engine::Vec3 inward) const;
  bool ShowDistance(const Ref<engine::Camera>& camera, engine::Vec3 at, bool isAbove);

  engine::Vec2 targetServerPos_;
  engine::Vec3 targetPosition_;  // the target's place in the world
  OrderedMap<std::string, std::vector<Weak<engine::Transform>>> imageRectDic_;
  int rayDirectLength_ = 800;
  engine::Mat4 seenFrom_;  // place of the camera in the last frame
  bool wasInView_ = true;  // whether the target was in view when the pointer was last placed
};

}  // namespace client
