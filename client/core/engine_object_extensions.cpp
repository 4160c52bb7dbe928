/*
 * Hides UI by pushing it far back in z instead of switching it off, and shows it by bringing it
 * back to 0. `SetUIActive` chooses this way for rects and the active flag for other objects. After
 * a change of depth, the canvas elements below are told how many levels above them the hidden
 * object lies, so that several hidden parents are kept apart. Since such marks can go stale,
 * showing an object also checks and renews them. `InitUICustomSet` makes the engine's own checks
 * for layout and canvas hits follow the same rule.
 */
#include "client/core/engine_object_extensions.h"

#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/motion/tween.h"
#include "engine/scene/fast_cast.h"

namespace client {

using UI::StaticBindComponent::UIPrefabManifest;

namespace {

// Written when an object is hidden. It lies far beyond the limits below, which only serve for
// comparing.
constexpr float hiddenZ = 30000;
// An object that lies this far back in its parent counts as hidden.
constexpr float hiddenLocalZ = 2000;
// Compared with the world position, which includes the shift of the parents; the other limits
// apply to local positions.
constexpr float hiddenWorldZ = 1;
// Used for the marks of elements. It is lower than `hiddenLocalZ`: a parent at 500 marks its
// elements, though by its depth it doesn't count as hidden itself.
constexpr float hidingParentZ = 200;

void SetLocalZ(const Ref<engine::Transform>& transform, float z) {
  engine::Vec3 position = transform->localPosition();
  transform->setLocalPosition({position.x, position.y, z});
}

// Tells all elements below an object that the one `depth` levels above them was hidden or shows
// again. When it shows again, groups lay out what has changed meanwhile.
void TellElements(const engine::SceneObject& object, int depth, bool visible) {
  for (const auto& component : object.components()) {
    if (engine::CanvasElement* element = component->canvasElement()) {
      visible ? element->ResetElement(depth) : element->EraseElement(depth);
    } else if (visible && object.activeInHierarchy() &&
               engine::fastCast<engine::LayoutGroup>(*component)) {
      engine::markForLayout(component->transform());
    }
  }
  for (const auto& child : object.children()) TellElements(*child, depth + 1, visible);
}

// Depth first, an object's own components before its children. Null when there is no element
// outside the hidden children.
engine::CanvasElement* FirstElement(const engine::SceneObject& object) {
  for (const auto& component : object.components()) {
    if (engine::CanvasElement* element = component->canvasElement()) return element;
  }
  for (const auto& child : object.children()) {
    // This child is hidden by itself: nothing below it is looked at.
    if (child->transform()->localPosition().z > hidingParentZ) continue;
    if (engine::CanvasElement* element = FirstElement(*child)) return element;
  }
  return nullptr;
}

// Whether a parent, or something above it, was pushed back to hide it.
bool IsPushedBack(Ref<engine::Transform> parent) {
  // Stops at the first rect that lies too far back, or runs out of parents. What is left in
  // `parent` is therefore the answer.
  while (parent && !(parent->isRect() && parent->localPosition().z > hiddenLocalZ)) {
    parent = parent->parent();
  }
  return static_cast<bool>(parent);
}

void UpdateMarks(const engine::SceneObject& object) {
  for (const auto& component : object.allInChildren<engine::Component>(true)) {
    if (component->canvasElement()) EngineObjectExtensions::UpdateRendererCullMask(component);
  }
}

// Renews marks of hidden parents that no longer hold: they stay behind when a part was moved back
// while it was hidden, or comes from a hidden parent.
void DropOldMarks(const Ref<engine::Transform>& rt) {
  // One element stands for the whole part, which saves the walk over all of them when it is valid.
  // Children hidden by themselves can't serve as the sample, since their elements are rightly
  // marked.
  engine::CanvasElement* first = FirstElement(*rt->object());
  if (!first || first->ElementValid(false)) return;
  UpdateMarks(*rt->object());
  engine::markForLayout(rt);
}

}  // namespace

void EngineObjectExtensions::InitUICustomSet() {
  LUA_STATIC(EngineObjectExtensions, InitUICustomSet);
  engine::tweenCapacity = {800, 50};
  // The engine calls these two from now on. `IsUIAcitive` has two overloads, and the type of the
  // hook picks the one that fits.
  engine::CheckUiLayoutActive = &IsElementLayout;
  engine::CheckCanvasGaycastActive = &IsUIAcitive;
}

void EngineObjectExtensions::SetUIActive(const Ref<Transform>& transform, bool visible) {
  LUA_EXTENSION(EngineObjectExtensions, SetUIActive, transform, visible);
  // A null transform is passed over here; the overload for objects needs a real one.
  if (transform) SetUIActive(transform->object(), visible);
}

void EngineObjectExtensions::SetUIActive(const Ref<SceneObject>& object, bool visible) {
  LUA_EXTENSION_N(2, EngineObjectExtensions, SetUIActive, object, visible);
  if (object->transform()->isRect()) {
    SetActiveByZ(object->transform(), visible);
  } else {
    SetActiveByDefault(object, visible);
  }
}

// Showing puts the local z to 0 whatever it was before, so a depth of its own is lost. Hiding
// leaves the active flag alone, while showing also switches on an object that was off.
void EngineObjectExtensions::SetActiveByZ(const Ref<Transform>& rt, bool visible) {
  LUA_EXTENSION(EngineObjectExtensions, SetActiveByZ, rt, visible);
  float z = visible ? 0 : hiddenZ;
  bool changes = rt->localPosition().z != z;
  if (changes) SetLocalZ(rt, z);
  if (visible && !rt->object()->active()) {
    rt->object()->setActive(true);
    changes = true;
  }
  // The walk over all elements is spared when nothing changed, as when an object is hidden twice:
  // the second time its z is 30000 already.
  if (changes) SetRectTransformZPostProcess(rt, visible);
  // Runs even without a change, because the marks can be out of date while the object itself is in
  // its place.
  if (visible) DropOldMarks(rt);
}

void EngineObjectExtensions::SetUIActiveByDefault(const Ref<Transform>& transform, bool visible) {
  LUA_EXTENSION(EngineObjectExtensions, SetUIActiveByDefault, transform, visible);
  if (transform) SetActiveByDefault(transform->object(), visible);
}

void EngineObjectExtensions::SetUIActiveByDefault(const Ref<SceneObject>& object, bool visible) {
  LUA_EXTENSION_N(2, EngineObjectExtensions, SetUIActiveByDefault, object, visible);
  SetActiveByDefault(object, visible);
}

void EngineObjectExtensions::SetActiveByDefault(const Ref<SceneObject>& object, bool visible) {
  LUA_EXTENSION(EngineObjectExtensions, SetActiveByDefault, object, visible);
  float z = object->transform()->localPosition().z;
  // An object may have been hidden by depth before. Without this step it would be active and still
  // out of sight: 30000 goes to 0, while a small depth such as 150 stays.
  if (visible && std::abs(z) > hiddenLocalZ) SetLocalZ(object->transform(), 0);
  object->setActive(visible);
  if (visible && object->transform()->isRect()) DropOldMarks(object->transform());
}

void EngineObjectExtensions::MoveUI(const Ref<Transform>& rt, engine::Vec3 position, bool isLocal) {
  LUA_EXTENSION(EngineObjectExtensions, MoveUI, rt, position, isLocal);
  float z = rt->localPosition().z;
  isLocal ? rt->setLocalPosition(position) : rt->setPosition(position);
  // The new position brings its own z, which could pull a hidden element into view. Moved to (10,
  // 20, 0) in local terms, an element at 30000 ends at (10, 20, 30000); one that isn't hidden
  // takes the z it is given.
  if (rt->isRect() && z > hiddenLocalZ) SetLocalZ(rt, z);
}

bool EngineObjectExtensions::IsUIAcitive(const Ref<Transform>& transform) {
  LUA_EXTENSION(EngineObjectExtensions, IsUIAcitive, transform);
  // Both checks are needed: a child at local z 0 below a parent that was pushed back passes the
  // local one, and only its world position shows the parent's shift.
  return IsUILocalAcitive(transform->object()) && transform->position().z < hiddenWorldZ;
}

bool EngineObjectExtensions::IsUIAcitive(const Ref<SceneObject>& object) {
  LUA_EXTENSION_N(2, EngineObjectExtensions, IsUIAcitive, object);
  return IsUIAcitive(object->transform());
}

bool EngineObjectExtensions::IsUILocalAcitive(const Ref<SceneObject>& object) {
  LUA_EXTENSION(EngineObjectExtensions, IsUILocalAcitive, object);
  // Parents that are switched off count here, but parents that are pushed back don't.
  return object->activeInHierarchy() && object->transform()->localPosition().z < hiddenLocalZ;
}

// Only an object that is hidden by itself gives up its place in its group. Below a hidden parent
// all keep their places, so that a list can be filled and moved before its tab shows.
bool EngineObjectExtensions::IsElementLayout(const Ref<Transform>& rt) {
  LUA_EXTENSION(EngineObjectExtensions, IsElementLayout, rt);
  // Asks for the object's own flag, not for `activeInHierarchy`, so a parent that is switched off
  // doesn't cost it its place either.
  return rt->object()->active() && rt->localPosition().z < hiddenLocalZ;
}

// Expects that the depth or the active flag has been changed already, as `SetActiveByZ` does.
void EngineObjectExtensions::SetRectTransformZPostProcess(const Ref<Transform>& rt, bool visible) {
  LUA_EXTENSION(EngineObjectExtensions, SetRectTransformZPostProcess, rt, visible);
  // Comes before the return for canvases, so that a canvas is marked for layout, too.
  engine::markForLayout(rt);
  if (rt->object()->get<engine::Canvas>())
    return;  // a canvas is hidden and shown by its own place alone
  // Depth 0 stands for the object itself, 1 for its children. `UpdateRendererCullMask` counts the
  // same way from below, and the two must agree, or showing a parent would address another level
  // than hiding it did.
  TellElements(*rt->object(), 0, visible);
}

void EngineObjectExtensions::ForceGraphicShow(const Ref<Transform>& rt) {
  LUA_EXTENSION(EngineObjectExtensions, ForceGraphicShow, rt);
  // Doesn't look at the parents, unlike `UpdateRendererCullMask`, which starts with the same reset
  // but then marks the hidden levels again.
  engine::forEachCanvasElement(rt, [](auto& element, int) { element.ResetElement(-1); });
}

void EngineObjectExtensions::UpdateRendererCullMask(const Ref<engine::Component>& element) {
  LUA_EXTENSION(EngineObjectExtensions, UpdateRendererCullMask, element);
  engine::CanvasElement* marks = element->canvasElement();
  if (!marks) return;
  marks->ResetElement(-1);
  int depth = 0;
  // Starts at the element's own object with depth 0. If only its grandparent is pushed back, it
  // gets the one call `EraseElement(2)`.
  for (Ref<Transform> above = element->transform(); above; above = above->parent(), ++depth) {
    // Leaves before the depth of the canvas is tested, in keeping with
    // `SetRectTransformZPostProcess`, which doesn't tell the elements of a canvas that moves.
    if (above->object()->get<engine::Canvas>()) return;
    if (above->localPosition().z > hidingParentZ) marks->EraseElement(depth);
  }
}

void EngineObjectExtensions::ChangeParent(const Ref<Transform>& rt, const Ref<Transform>& parent) {
  LUA_EXTENSION(EngineObjectExtensions, ChangeParent, rt, parent);
  const float z = rt->localPosition().z;
  // Has to be worked out before `setParent`, while `rt->parent()` is still the old parent.
  const bool keepsDepth = rt->isRect() || IsPushedBack(rt->parent()) || IsPushedBack(parent);
  rt->setParent(parent);
  // A hidden parent lies far back: what leaves it comes forward, and what joins it goes back, too.
  // Parts of panels stay hidden or seen, also if a panel has shrunk or still grows.
  if (keepsDepth && std::abs(rt->localPosition().z - z) > hiddenLocalZ) SetLocalZ(rt, z);
  // Comes last, since the marks depend on the new parents and on the final depth.
  UpdateMarks(*rt->object());
}

// The root itself gives 0, its child 1. The root must be the transform or lie above it, because
// the loop ends nowhere else.
int EngineObjectExtensions::CalReleativeDepthWithRoot(const Ref<Transform>& transform,
                                                      const Ref<Transform>& root) {
  LUA_EXTENSION(EngineObjectExtensions, CalReleativeDepthWithRoot, transform, root);
  int depth = 0;
  for (Ref<Transform> at = transform; at != root; at = at->parent()) ++depth;
  return depth;
}

// Leaves out the object that carries the manifest: for Icon in Top in such a panel, with "/"
// between, the route is "Top/Icon". Without a manifest above, the names go up to the topmost
// parent.
std::string EngineObjectExtensions::GetArtPathRoute(const Ref<Transform>& transform,
                                                    const std::string& splitter) {
  LUA_EXTENSION(EngineObjectExtensions, GetArtPathRoute, transform, splitter);
  std::string route = transform->name();
  for (Ref<Transform> above = transform->parent();
       above && !above->object()->get<UIPrefabManifest>(); above = above->parent()) {
    route = above->name() + splitter + route;
  }
  return route;
}

void EngineObjectExtensions::GetTransformWorldPos(const Ref<Transform>& transform, Out<float> x,
                                                  Out<float> y, Out<float> z) {
  LUA_EXTENSION(EngineObjectExtensions, GetTransformWorldPos, transform, x, y, z);
  const engine::Vec3 position = transform->position();
  x = position.x;
  y = position.y;
  z = position.z;
}

void EngineObjectExtensions::GetTransformLocalPos(const Ref<Transform>& transform, Out<float> x,
                                                  Out<float> y, Out<float> z) {
  LUA_EXTENSION(EngineObjectExtensions, GetTransformLocalPos, transform, x, y, z);
  const engine::Vec3 position = transform->localPosition();
  x = position.x;
  y = position.y;
  z = position.z;
}

void EngineObjectExtensions::AnchorPosX(const Ref<Transform>& rt, float x) {
  LUA_EXTENSION(EngineObjectExtensions, AnchorPosX, rt, x);
  rt->setAnchoredPosition({x, rt->anchoredPosition().y});
}

void EngineObjectExtensions::AnchorPosY(const Ref<Transform>& rt, float y) {
  LUA_EXTENSION(EngineObjectExtensions, AnchorPosY, rt, y);
  rt->setAnchoredPosition({rt->anchoredPosition().x, y});
}

// Moves the pivot while the rect stays where it is seen, by shifting the position along. From
// pivot x 0.5 to 0, with width 100, scale 2 and no rotation, the position goes 0.5 * 100 * 2 = 100
// to the left.
void EngineObjectExtensions::SetPivot(const Ref<Transform>& rt, engine::Vec2 pivot) {
  LUA_EXTENSION(EngineObjectExtensions, SetPivot, rt, pivot);
  if (!rt) return;
  engine::Vec2 moved = rt->pivot() - pivot, size = rt->rect().size();
  // Read before the pivot changes, so that the shift is counted from the old position even if
  // `setPivot` moves the object.
  engine::Vec3 position = rt->localPosition(), scale = rt->localScale();
  rt->setPivot(pivot);
  rt->setLocalPosition(position - rt->localRotation() * engine::Vec3{moved.x * size.x * scale.x,
                                                                     moved.y * size.y * scale.y,
                                                                     0});
}

bool EngineObjectExtensions::Color32Equal(engine::Color32 color, engine::Color32 otherColor) {
  LUA_EXTENSION(EngineObjectExtensions, Color32Equal, color, otherColor);
  return color == otherColor;
}

}  // namespace client
