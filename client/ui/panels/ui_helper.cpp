/*
 * Answers questions about the object tree and the screen, as static functions without state of
 * their own that scripts can call, too. The searches build on each other: FindComponent joins
 * FindChild and GetComponent, and the search through the parents repeats GetComponent on each
 * level. Most of them take a null object and answer none, so their results can be passed on
 * unchecked. The functions that convert places, in contrast, need valid arguments.
 */
#include "client/ui/panels/ui_helper.h"

#include <deque>

#include "client/core/lua_event_manager.h"
#include "client/presentation/springs/dynamic_bone_job.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/ui/panels/tweens/tween_layout_child_in.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "client/ui/widgets/lists/uscroll_rect.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/places.h"

namespace client {

using engine::Component;
using engine::Transform;

namespace {

bool IsCalled(const Transform& place, std::string_view name) {
  constexpr std::string_view mark = "(Clone)";
  std::string plain = place.name();
  // Removes each mark, as a copy of a copy carries two: "Item(Clone)(Clone)" becomes "Item". A
  // sought name that contains the mark itself can't match.
  for (size_t at; (at = plain.find(mark)) != std::string::npos;) plain.erase(at, mark.size());
  return plain == name;
}

// The nearest list of this kind that has this object as its content.
template <class List>
Ref<engine::SceneObject> ListOf(const Ref<Transform>& content) {
  for (Ref<Transform> above = content->parent(); above; above = above->parent()) {
    auto list = above->object()->get<List>();
    // Comparing the content keeps an outer list from being taken for the one that holds these
    // cells. A list of the right kind with another content is passed over, and the walk goes on
    // upwards.
    if (list && list->content == content) return above->object();
  }
  return none;
}

}  // namespace

// Finding objects and components in the tree

Ref<Transform> UIHelper::GetFirstChild(const Ref<Transform>& root, bool activeObject) {
  LUA_STATIC(UIHelper, GetFirstChild, root, activeObject);
  // A null root ends the loop before its first step, so the answer is none.
  for (int i = 0; root && i < root->childCount(); ++i) {
    Ref<Transform> child = root->child(i);
    if (!activeObject || child->object()->active()) return child;
  }
  return none;
}

Ref<Transform> UIHelper::GetLastChild(const Ref<Transform>& root, bool activeObject) {
  LUA_STATIC(UIHelper, GetLastChild, root, activeObject);
  // Counts down inside the condition: three children are visited as 2, 1, 0. A null root starts at
  // 0 and visits nothing.
  for (int i = root ? root->childCount() : 0; i-- > 0;) {
    Ref<Transform> child = root->child(i);
    if (!activeObject || child->object()->active()) return child;
  }
  return none;
}

Ref<Transform> UIHelper::FindChild(const std::string& childName, const Ref<Transform>& root) {
  LUA_STATIC(UIHelper, FindChild, childName, root);
  // A null root is answered as it is, which is none.
  if (!root || IsCalled(*root, childName)) return root;
  // A queue makes the search go by levels, so a match near the root wins over a deeper one, even
  // if the deeper one stands in an earlier branch.
  std::deque<Ref<Transform>> waiting{root};
  // The front is removed after its children are done, since the loop body still reads it.
  for (; !waiting.empty(); waiting.pop_front()) {
    for (int i = 0; i < waiting.front()->childCount(); ++i) {
      Ref<Transform> child = waiting.front()->child(i);
      if (IsCalled(*child, childName)) return child;
      // Children without children of their own were just compared and have nothing more to search,
      // so they stay out of the queue.
      if (child->childCount() > 0) waiting.push_back(child);
    }
  }
  return none;
}

Ref<Component> UIHelper::FindComponent(const std::string& childName, const Ref<Transform>& root,
                                       const ClassRef& comType) {
  LUA_STATIC(UIHelper, FindComponent, childName, root, comType);
  // A name that isn't found gives none, which GetComponent passes on.
  return GetComponent(FindChild(childName, root), comType);
}

Ref<Component> UIHelper::GetComponent(const Ref<Transform>& root, const ClassRef& comType) {
  LUA_STATIC(UIHelper, GetComponent, root, comType);
  if (!root) return none;
  for (const Ref<Component>& component : root->object()->components()) {
    // The first fitting component in the object's order wins.
    if (component && comType.Fits(*component)) return component;
  }
  return none;
}

Ref<Component> UIHelper::FindComponentInParent(const Ref<Transform>& go, const ClassRef& type) {
  LUA_STATIC(UIHelper, FindComponentInParent, go, type);
  // Starts with the object itself, so its own component comes before those of its parents.
  for (Ref<Transform> place = go; place; place = place->parent()) {
    if (Ref<Component> found = GetComponent(place, type)) return found;
  }
  return none;
}

Ref<Component> UIHelper::FindComponentInParents(const Ref<Transform>& go, const ClassRef& type) {
  LUA_STATIC(UIHelper, FindComponentInParents, go, type);
  return FindComponentInParent(go, type);
}

Ref<TweenLayoutChildIn> UIHelper::GetTweenChildInParent(const Ref<Transform>& child) {
  LUA_STATIC(UIHelper, GetTweenChildInParent, child);
  // The cell must be a direct child of the list's content; from anything deeper inside a cell no
  // list is found.
  Ref<Transform> content = child ? child->parent() : none;
  if (!content) return none;
  Ref<SceneObject> list = ListOf<Vorn::UI::UScrollRect>(content);
  if (!list) list = ListOf<Vorn::UI::ULoopScrollRectBase>(content);
  return list ? list->get<TweenLayoutChildIn>() : none;
}

bool UIHelper::IsObjectIsNull(const Ref<Object>& obj) {
  LUA_STATIC(UIHelper, IsObjectIsNull, obj);
  return !obj;
}

void UIHelper::SetLayer(int layer, const Ref<SceneObject>& root) {
  LUA_STATIC(UIHelper, SetLayer, layer, root);
  if (!root) return;
  root->setLayer(layer);
  // Goes down the whole tree by recursion, and the null test above ends it for an empty root.
  for (const Ref<SceneObject>& child : root->children()) SetLayer(layer, child);
}

void UIHelper::ChangeLayer(int layer, int toLayer, const Ref<SceneObject>& root) {
  LUA_STATIC(UIHelper, ChangeLayer, layer, toLayer, root);
  if (!root) return;
  if (root->layer() == layer) root->setLayer(toLayer);
  // Goes on below objects of other layers, too, so a matching object is found even under one that
  // stays as it is.
  for (const Ref<SceneObject>& child : root->children()) ChangeLayer(layer, toLayer, child);
}

void UIHelper::ActiveDynamicBones(const Ref<Transform>& transform, bool active) {
  LUA_STATIC(UIHelper, ActiveDynamicBones, transform, active);
  if (!transform) return;
  for (const auto& bones : transform->object()->all<DynamicBoneJob>()) bones->setEnabled(active);
}

void UIHelper::PauseGameInEditor() { LUA_STATIC(UIHelper, PauseGameInEditor); }

// The screen and its cameras

void UIHelper::ChangeCameraRenderType(const Ref<engine::Camera>& camera, bool overLay) {
  LUA_STATIC(UIHelper, ChangeCameraRenderType, camera, overLay);
  using engine::CameraSettings;
  // Without a pipeline asset nothing changes, and the fallback at the end is skipped as well.
  if (!camera || !engine::PipelineAsset::current()) return;
  Ref<CameraManager> cameras = CameraManager::Instance();
  if (Ref<CameraSettings> settings = camera->object()->get<CameraSettings>()) {
    // An overlay needs a base camera to draw on. If NonBaseCamera reports that there is none, the
    // camera becomes a base itself, even when overLay is set.
    bool isOnTop = overLay && !cameras->NonBaseCamera();
    settings->kind = isOnTop ? CameraSettings::Kind::Overlay : CameraSettings::Kind::Base;
    settings->skipFinalPass = !isOnTop;
    if (isOnTop) Vorn::Quality::DynamicResolution::Instance()->ApplyGlobalResolutionScale();
  }
  // Comes after the change of kind, so that the manager judges the cameras by their new state. It
  // runs also for a camera without CameraSettings.
  cameras->FallbackBaseCamera();
}

void UIHelper::SetMultiTouchEnabled(bool enabled) {
  LUA_STATIC(UIHelper, SetMultiTouchEnabled, enabled);
  UInput::Instance()->multiTouchEnabled(enabled);
  // Sent after the input has changed, so a listener that asks for the state gets the new one.
  TellRules(LuaEventKey::SetMultiTouchEvent);
}

std::string UIHelper::GetTapPanelName() {
  LUA_STATIC(UIHelper, GetTapPanelName);
  return UInput::Instance()->TapPanelName();
}

bool UIHelper::ContainsRect(const Ref<Transform>& rootTrans, const Ref<Transform>& targetTrans,
                            const Ref<Transform>& otherTrans) {
  LUA_STATIC(UIHelper, ContainsRect, rootTrans, targetTrans, otherTrans);
  // Moves the rectangle's corner into the root's space but keeps its width and height. The result
  // therefore holds for rectangles that are neither scaled nor turned against the root.
  auto inRoot = [&](const Ref<Transform>& place) {
    engine::Rect rect = place->rect();
    engine::Vec3 corner = pointIn(*rootTrans, *place, {rect.x, rect.y, 0});
    return engine::Rect{corner.x, corner.y, rect.width, rect.height};
  };
  engine::Rect target = inRoot(targetTrans), other = inRoot(otherTrans);
  // They must meet on both axes, and shared edges count: with a target from 0 to 10 and another
  // from 10 to 20 on x, 10 <= 10 holds. Neither has to lie inside the other.
  return other.top() >= target.y && other.y <= target.top() && other.right() >= target.x &&
         other.x <= target.right();
}

float UIHelper::WorldToScreenPoint(const Ref<engine::Camera>& cam, engine::Vec3 pos, Out<float> y) {
  LUA_STATIC(UIHelper, WorldToScreenPoint, cam, pos, y);
  engine::Vec3 point = cam->worldToScreen(pos);
  *y = point.y;
  return point.x;
}

float UIHelper::ScreenPointToLocalPointInRectangle(const Ref<Transform>& trs,
                                                   engine::Vec2 screenPoint,
                                                   const Ref<engine::Camera>& cam, Out<float> y) {
  LUA_STATIC(UIHelper, ScreenPointToLocalPointInRectangle, trs, screenPoint, cam, y);
  // A point that can't be converted gives 0 for both x and y, which a caller can't tell from a
  // real hit at the origin.
  engine::Vec2 point = engine::screenToLocal(trs, screenPoint, cam).value_or(engine::Vec2());
  *y = point.y;
  return point.x;
}

}  // namespace client
