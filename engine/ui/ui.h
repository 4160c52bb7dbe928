#pragma once
#include <functional>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

// Visits all canvas elements from here down, active or not, with their depth below this place.
void forEachCanvasElement(const Ref<Transform>& place,
                          const std::function<void(CanvasElement& element, int depth)>& visit);

// The graphics of a canvas that pointers can hit, the front one last: none while the canvas is
// hidden. Canvases inside it belong to it, unless they are sorted on their own.
std::vector<Ref<Graphic>> pointerTargets(const Ref<Canvas>& canvas);

// Whether an object of the user interface is hidden, though it may be active: its canvas doesn't
// show, or nothing from here down does, though there is something.
bool isHidden(const SceneObject& object);

// Whether a camera, or the screen itself, shows as far as this point of the world. What was pushed
// far back to hide it lies beyond.
bool isWithinDepth(const Vec3& point, const Ref<Camera>& camera);

// Whether a rectangle lies under a point of the screen, seen through a camera or on the
// screen itself.
bool containsScreenPoint(const Ref<Transform>& rectangle, const Vec2& point,
                         const Ref<Camera>& camera = none);
// Convert a point of the screen to the place on a rectangle's plane, in the world or in the
// rectangle's own space. Nothing when the plane lies behind the viewer.
std::optional<Vec3> screenToWorld(const Ref<Transform>& rectangle, const Vec2& point,
                                  const Ref<Camera>& camera = none);
std::optional<Vec2> screenToLocal(const Ref<Transform>& rectangle, const Vec2& point,
                                  const Ref<Camera>& camera = none);

}  // namespace engine
