#pragma once
#include <functional>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace engine {

// The elements from here down, active or not, with their depth below this place.
void forEachCanvasElement(const Ref<Transform>& place,
                          const std::function<void(CanvasElement& element, int depth)>& visit);

// The graphics of a canvas that pointers can hit, the front one last: none while the canvas is hidden.
// Canvases inside it belong to it, unless they are sorted on their own.
std::vector<Ref<Graphic>> pointerTargets(const Ref<Canvas>& canvas);

// Nothing from here down shows, though there is something, or its canvas doesn't. The object may be active.
bool isHidden(const SceneObject& object);

// Between the screen and a rectangle, seen through a camera or on the screen itself.
bool containsScreenPoint(const Ref<Transform>& rectangle, const Vec2& point,
                         const Ref<Camera>& camera = none);
// Nothing when the rectangle's plane lies behind the viewer.
std::optional<Vec3> screenToWorld(const Ref<Transform>& rectangle, const Vec2& point,
                                  const Ref<Camera>& camera = none);
std::optional<Vec2> screenToLocal(const Ref<Transform>& rectangle, const Vec2& point,
                                  const Ref<Camera>& camera = none);

}  // namespace engine
