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

// Points from the border of the screen to a place of the map, and tells how far it is. It keeps clear of
// what panels register, and goes away when the place is near.
class DirectionalIndicator : public engine::Component {
 public:
  DirectionalIndicator();

  void TrackTargetPosition(engine::Vec2 serverPos);
  void StartTrack();
  void RefreshUpdate();
  void Stop();

  // The areas that it keeps clear of (IndicatorArea), by panel.
  void SetRayCastPanel(const std::string& panelName, const Ref<engine::Transform>& child);
  void ClearRayCstPanel(const std::string& panelName);
  void ClearAllRayCast();
  // How far inward it may go for that, in units of the user interface.
  void UpdatePanelRayLength(int length);

  void UpdateViewMap(const Ref<IMessage>& message);  // the world's camera has moved
  void MoveIndicator(const Ref<engine::Camera>& camera);

  Weak<engine::Transform> pointerRectTransform;
  Weak<engine::Transform> arrowRectTransform;  // turned to the place
  Weak<engine::Transform> iconTransform;       // kept upright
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
  engine::Vec3 targetPosition_;  // the same in the world
  OrderedMap<std::string, std::vector<Weak<engine::Transform>>> imageRectDic_;
  int rayDirectLength_ = 800;
  engine::Mat4 seenFrom_;  // where the camera was in the last frame
  bool wasInView_ = true;  // the place, when the pointer was put last; counts from there on
};

}  // namespace client
