/*
 * Walks object trees for canvas elements and pointer targets, and turns screen points into places
 * on rectangles. The walks go depth first, an object before its children, so targets come out in
 * drawing order. Hit tests build on each other: containsScreenPoint asks screenToLocal, which asks
 * screenToWorld, and an empty result from the ray passes up as a miss. Without a camera, screen
 * and world share x and y.
 */
#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

void visitElements(const SceneObject& object, int depth,
                   const std::function<void(CanvasElement&, int)>& visit) {
  for (const Ref<Component>& component : object.components()) {
    if (CanvasElement* element = component->canvasElement()) visit(*element, depth);
  }
  for (const Ref<SceneObject>& child : object.children()) visitElements(*child, depth + 1, visit);
}

// While no check is installed, pointers reach every canvas.
bool takesPointers(const Ref<Canvas>& canvas) {
  return !CheckCanvasGaycastActive || CheckCanvasGaycastActive(canvas->transform());
}

void collectTargets(const SceneObject& object, std::vector<Ref<Graphic>>& found) {
  // An inactive object ends the walk for its whole branch.
  if (!object.activeInHierarchy()) return;
  for (const Ref<Graphic>& graphic : object.all<Graphic>()) {
    if (graphic->pointerTarget && graphic->enabled() && !graphic->culled()) {
      found.push_back(graphic);
    }
  }
  for (const Ref<SceneObject>& child : object.children()) {
    Ref<Canvas> canvas = child->get<Canvas>();
    // A nested canvas that fails this test is left out with everything below it, even graphics
    // that are pointer targets themselves.
    bool isPart = !canvas || (canvas->running() && !canvas->ownSorting && takesPointers(canvas));
    if (isPart) collectTargets(*child, found);
  }
}

// Whether any canvas element from here down shows. `any` tells whether there is one at all.
bool findElements(const SceneObject& object, bool& any) {
  for (const Ref<Component>& component : object.components()) {
    CanvasElement* element = component->canvasElement();
    any |= element != nullptr;
    if (element && element->ElementValid(false)) return true;
  }
  return std::ranges::any_of(
      object.children(), [&](const Ref<SceneObject>& child) { return findElements(*child, any); });
}

}  // namespace

bool isHidden(const SceneObject& object) {
  Ref<Canvas> canvas = Canvas::above(Ref(const_cast<SceneObject*>(&object)));
  if (canvas && !takesPointers(canvas)) return true;
  bool any = false;
  // The order matters: findElements fills `any` before it is read. A branch without canvas
  // elements leaves it false and so doesn't count as hidden.
  return !findElements(object, any) && any;
}

bool isWithinDepth(const Vec3& point, const Ref<Camera>& camera) {
  constexpr float screenDepth = 2000;  // how far objects on the screen itself may lie from it
  if (!camera) return std::abs(point.z) <= screenDepth;
  float depth = camera->worldToScreen(point).z;
  return depth >= camera->nearPlane && depth <= camera->farPlane;
}

std::optional<Vec3> screenToWorld(const Ref<Transform>& rectangle, const Vec2& point,
                                  const Ref<Camera>& camera) {
  if (!camera) return Vec3{point.x, point.y, rectangle->position().z};
  Ray ray = camera->screenRay(point);
  auto away = hit(ray, Plane::through(rectangle->position(), rectangle->forward()));
  if (!away) return std::nullopt;
  return ray.at(*away);
}

std::optional<Vec2> screenToLocal(const Ref<Transform>& rectangle, const Vec2& point,
                                  const Ref<Camera>& camera) {
  std::optional<Vec3> world = screenToWorld(rectangle, point, camera);
  if (!world) return std::nullopt;
  Vec3 local = rectangle->toLocal(*world);
  return Vec2{local.x, local.y};
}

bool containsScreenPoint(const Ref<Transform>& rectangle, const Vec2& point,
                         const Ref<Camera>& camera) {
  // A rectangle that is scaled to nothing, or seen from its edge, has no place on the screen.
  Vec3 scale = rectangle->lossyScale();
  // Without a camera the view runs along z, so a forward vector with almost no z means that only
  // the edge is seen.
  bool isFlat = !camera && std::abs(rectangle->forward().z) < 1e-4f;
  // This must come before the conversion to local space, since a scale of 0 can't be inverted.
  if (scale.x == 0 || scale.y == 0 || isFlat) return false;
  std::optional<Vec2> local = screenToLocal(rectangle, point, camera);
  if (!local) return false;
  Rect rect = rectangle->rect();
  // All four edges count as inside: with x from 0 to 100, both 0 and 100 hit.
  return local->x >= rect.x && local->x <= rect.right() && local->y >= rect.y &&
         local->y <= rect.top();
}

void forEachCanvasElement(const Ref<Transform>& place,
                          const std::function<void(CanvasElement& element, int depth)>& visit) {
  visitElements(*place->object(), 0, visit);
}

std::vector<Ref<Graphic>> pointerTargets(const Ref<Canvas>& canvas) {
  std::vector<Ref<Graphic>> found;
  // Unlike a nested canvas, the starting one may have its own sorting.
  if (takesPointers(canvas)) collectTargets(*canvas->object(), found);
  return found;
}

}  // namespace engine
