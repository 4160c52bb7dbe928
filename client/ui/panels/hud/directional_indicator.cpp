#include "client/ui/panels/hud/directional_indicator.h"

#include <algorithm>
#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/hud/indicator_area.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/widgets/utext.h"
#include "client/world/scene/world_camera_helper.h"
#include "engine/base/record.h"

namespace client {

using engine::Camera;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

Vec3 ScreenCenter() {
  Vec2 center = GameSettings::ScreenSize() / 2;
  return {center.x, center.y, 0};
}

// The point at which a ray from the middle of a rectangle meets its border, counted from the
// middle.
Vec3 BorderPoint(const Vec3& halfSize, float angle) {
  Vec2 way{std::cos(angle), std::sin(angle)};
  float length = std::min(halfSize.x / std::abs(way.x), halfSize.y / std::abs(way.y));
  return {way.x * length, way.y * length, 0};
}

// A point of the screen as a place in the panels' room, clear of cut-outs.
Vec3 PlaceInPanels(const Vec3& point) {
  Vec2 shown{point.x, point.y};
  Ref<SafeArea> area = SafeArea::Instance;
  if (area && area->LastSafeArea.width > 0) {
    const engine::Rect& room = area->LastSafeArea;
    shown.x = std::clamp(shown.x, room.x, room.right());
    shown.y = std::clamp(shown.y, room.y, room.top());
  }
  Vec2 place = scaled(shown - SafeArea::Corner(), SafeArea::Scale());
  return {place.x, place.y, 0};
}

bool IsOnUserInterface(const Ref<Transform>& area) {
  constexpr int uiLayer = 5;
  Ref<engine::Canvas> canvas = engine::Canvas::above(area->object());
  return canvas && canvas->object()->layer() == uiLayer;
}

}  // namespace

DirectionalIndicator::DirectionalIndicator() {
  LUA_CONSTRUCTOR(DirectionalIndicator);
  join(engine::Pass::Follow);
}

void DirectionalIndicator::wake() {
  LUA_METHOD(wake);
  EventManager::Instance()->AddListener(EEventType::CameraPreviewChange,
                                        {this, &DirectionalIndicator::UpdateViewMap});
  SafeArea::Changed().add({this, &DirectionalIndicator::RefreshUpdate});
  RefreshUpdate();  // the pointer may have begun before its panel was ever seen
}

// Turns the pointer with the map, since the world tells of a moving camera only now and then. What the
// camera sees for a preview, or in another mode, isn't where the player is.
void DirectionalIndicator::follow() {
  LUA_METHOD(follow);
  Ref<Transform> pointer = pointerRectTransform;
  Ref<WorldCameraHelper> world = CameraManager::Instance()->GetWorldCamHelper();
  Ref<Camera> camera = world && !world->IsPreviewing() ? world->GameCamera() : none;
  if (!camera || !pointer || !pointer->object()->activeInHierarchy()) return;
  const engine::Mat4 view = camera->transform()->localToWorld();
  if (view == seenFrom_) return;
  seenFrom_ = view;
  MoveIndicator(camera);
}

void DirectionalIndicator::onDestroy() {
  LUA_METHOD(onDestroy);
  ClearAllRayCast();
}

void DirectionalIndicator::TrackTargetPosition(Vec2 serverPos) {
  LUA_METHOD(TrackTargetPosition, serverPos);
  targetServerPos_ = serverPos;
  wasInView_ = true;
  targetPosition_ = GameUtility::ConvertServerToTerrianPos(serverPos);
  Ref<Transform> pointer = pointerRectTransform;
  if (pointer && pointer->object()->activeInHierarchy())
    RefreshUpdate();  // the pointer still shows the last place
}

void DirectionalIndicator::StartTrack() {
  LUA_METHOD(StartTrack);
  wasInView_ = true;
  if (Ref<Transform> pointer = pointerRectTransform) pointer->object()->setActive(true);
  RefreshUpdate();
}

void DirectionalIndicator::RefreshUpdate() {
  LUA_METHOD(RefreshUpdate);
  MoveIndicator(CameraManager::Instance()->GetCurCamera());
}

void DirectionalIndicator::Stop() {
  LUA_METHOD(Stop);
  if (Ref<Transform> pointer = pointerRectTransform) pointer->object()->setActive(false);
}

void DirectionalIndicator::UpdateViewMap(const Ref<IMessage>& message) {
  LUA_METHOD(UpdateViewMap, message);
  RefreshUpdate();
}

// Areas that the pointer keeps clear of

void DirectionalIndicator::SetRayCastPanel(const std::string& panelName,
                                           const Ref<Transform>& child) {
  LUA_METHOD(SetRayCastPanel, panelName, child);
  auto& areas = imageRectDic_[panelName];
  areas.clear();
  for (const auto& area : child->object()->allInChildren<IndicatorArea>(true)) {
    if (area->enabled()) areas.push_back(area->transform());
  }
}

void DirectionalIndicator::ClearRayCstPanel(const std::string& panelName) {
  LUA_METHOD(ClearRayCstPanel, panelName);
  imageRectDic_.erase(panelName);
}

void DirectionalIndicator::ClearAllRayCast() {
  LUA_METHOD(ClearAllRayCast);
  imageRectDic_.clear();
}

void DirectionalIndicator::UpdatePanelRayLength(int length) {
  LUA_METHOD(UpdatePanelRayLength, length);
  rayDirectLength_ = length;
}

// The farthest point at which a line crosses an area of a panel, or zero when it crosses none.
Vec3 DirectionalIndicator::CalculateRectTransformLinePos(Vec3 start, Vec3 end) const {
  LUA_METHOD(CalculateRectTransformLinePos, start, end);
  Vec3 farthest = start;
  for (const auto& [panel, areas] : imageRectDic_) {
    for (Ref<Transform> area : areas) {
      if (!area || !EngineObjectExtensions::IsUIAcitive(area) || !IsOnUserInterface(area)) continue;
      engine::Rect rect = GameUtility::CalculateRelativeRect(transform(), area);
      Vec2 center = rect.center();
      Vec3 crossing = GameUtility::GetRectLinePos(
          {{center.x, center.y, 0}, {rect.width / 2, rect.height / 2, 0}}, start, end);
      if (crossing == Vec3() ||
          GameUtility::SqrDistance(crossing, start) <= GameUtility::SqrDistance(farthest, start)) {
        continue;
      }
      farthest = crossing;
      if (area->name().starts_with("_never_overdraw")) break;
    }
  }
  return farthest == start ? Vec3() : farthest;
}

// Placing the pointer

// Moves a place behind the camera to just before it, and keeps its distance to the side.
Vec3 DirectionalIndicator::calculateWorldPosition(const Ref<Camera>& camera, Vec3 position) const {
  LUA_METHOD(calculateWorldPosition, camera, position);
  Vec3 from = camera->transform()->position(), forward = camera->transform()->forward();
  float ahead = dot(forward, position - from);
  return ahead > 0 ? position : position - forward * (ahead * 1.01f);
}

void DirectionalIndicator::MoveIndicator(const Ref<Camera>& camera) {
  LUA_METHOD(MoveIndicator, camera);
  Ref<Transform> pointer = pointerRectTransform;
  if (!camera || !pointer) return;
  const Vec3 center = ScreenCenter();
  const Vec3 seen = camera->worldToScreen(calculateWorldPosition(camera, targetPosition_));
  Vec3 way = (seen.z < 0 ? -seen : seen) - center;
  const bool isInView = seen.z > 0 && std::abs(way.x) < center.x && std::abs(way.y) < center.y;
  // The pointer goes as soon as its place has come into view: a fast camera passes the moment in
  // which the place is at the border.
  if (!std::exchange(wasInView_, isInView) && isInView && distanceLabel) return Stop();
  const float angle = std::atan2(way.y, way.x);
  const Vec3 fromCenter = BorderPoint(center, angle);
  const Vec3 border = fromCenter + center;
  const Vec3 inward = normalized(border - Vec3{seen.x, seen.y, 0});

  Vec3 place = PlaceInPanels(border);
  Vec2 pivot = PivotAt(place, inward);
  Vec3 clear =
      CalculateRectTransformLinePos(place, place + inward * static_cast<float>(rayDirectLength_));
  if (clear != Vec3()) {
    place = clear;
    pivot = Vec2{1 - inward.x, 1 - inward.y} / 2;
  }
  // A place straight beside the middle doesn't count as above: it has to be higher by a pixel.
  const bool isAbove = fromCenter.y >= 1;
  if (!ShowDistance(camera, place, isAbove)) return Stop();
  pointer->setPivot(pivot);
  EngineObjectExtensions::MoveUI(pointer, place, true);
  if (Ref<Transform> arrow = arrowRectTransform) {
    arrow->setLocalEulerAngles({0, 0, angle * engine::radiansToDegrees + 90});
  }
  if (Ref<Transform> icon = iconTransform) icon->setRotation(engine::Quat::identity);
}

// The pivot that lets the pointer lie inward of its place, and a little further out at the edges of
// the screen.
Vec2 DirectionalIndicator::PivotAt(Vec3 border, Vec3 inward) const {
  LUA_METHOD(PivotAt, border, inward);
  auto outward = [](float at, float center) {
    if (at > 0.001f && at < center * 2) return 0.0f;
    return at < center ? -0.25f : 0.25f;
  };
  const Vec3 center = ScreenCenter();
  return Vec2{1 - inward.x, 1 - inward.y} / 2 +
         Vec2{outward(border.x, center.x), outward(border.y, center.y)};
}

// Shows the distance from the ground under the pointer to the place. False when the place is near.
bool DirectionalIndicator::ShowDistance(const Ref<Camera>& camera, Vec3 at, bool isAbove) {
  LUA_METHOD(ShowDistance, camera, at, isAbove);
  constexpr float near = 2, shownForOne = 0.6f, labelOffset = 80;
  Ref<Vorn::UI::UText> label = distanceLabel;
  if (!label) return true;
  const Vec2 scale = SafeArea::Scale();
  const Vec2 pixels = Vec2{engine::divide(at.x, scale.x), engine::divide(at.y, scale.y)};
  Vec3 ground = GameUtility::ConvertScreenToTerrianPos(camera, pixels + SafeArea::Corner());
  float away = distance(targetServerPos_, GameUtility::ConverWorldToServerPos(ground));
  if (away < near) return false;
  label->setText(std::to_string(engine::toInt(std::ceil((away - near) * shownForOne))));
  Ref<Transform> place = showDistanceRect;
  if (place) place->setAnchoredPosition({0, isAbove ? -labelOffset : labelOffset});
  return true;
}

REGISTER_TYPE(DirectionalIndicator);

}  // namespace client
