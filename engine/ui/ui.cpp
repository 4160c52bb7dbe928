#include "engine/ui/ui.h"

#include <map>

#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/scene/running.h"

namespace engine {
namespace {

struct LayoutMarks {
  std::map<int, Weak<Transform>> places;  // by id
  size_t enough = 100;
};

LayoutMarks& marked() {
  static auto& marks = Loop::untilEnd<LayoutMarks>();
  return marks;
}

void visitElements(const SceneObject& object, int depth,
                   const std::function<void(CanvasElement&, int)>& visit) {
  if (!object.activeInHierarchy()) return;
  for (const Ref<Component>& component : object.components()) {
    if (CanvasElement* element = component->canvasElement()) visit(*element, depth);
  }
  for (const Ref<SceneObject>& child : object.children()) visitElements(*child, depth + 1, visit);
}

void collectTargets(const SceneObject& object, std::vector<Ref<Graphic>>& found) {
  if (!object.activeInHierarchy()) return;
  for (const Ref<Graphic>& graphic : object.all<Graphic>()) {
    if (graphic->pointerTarget && graphic->enabled() && !graphic->culled()) {
      found.push_back(graphic);
    }
  }
  for (const Ref<SceneObject>& child : object.children()) {
    if (!child->get<Canvas>()) collectTargets(*child, found);
  }
}

// The canvas above it that decides how it is sorted, or itself; the steps up break a tie.
std::pair<int, int> sortingOf(const Ref<Canvas>& canvas) {
  Ref<Canvas> sorter = canvas;
  int steps = 0;
  while (!sorter->ownSorting && sorter->object()->parent()) {
    Ref<Canvas> above = sorter->object()->parent()->inParents<Canvas>();
    if (!above) break;
    sorter = above;
    ++steps;
  }
  return {sorter->sortingOrder, steps};
}

}  // namespace

void Canvas::onEnable() { Running<Canvas>::join(*this); }
void Canvas::onDisable() { Running<Canvas>::leave(*this); }

std::vector<Ref<Canvas>> canvasesFrontFirst() {
  std::vector<Ref<Canvas>> canvases = Running<Canvas>::all();
  std::ranges::reverse(canvases);  // of equal ones the later one is in front
  std::ranges::stable_sort(canvases, std::greater(), sortingOf);
  return canvases;
}

bool containsScreenPoint(const Ref<Transform>& rectangle, const Vec2& point,
                         const Ref<Camera>& camera) {
  Vec3 world{point.x, point.y, rectangle->position().z};
  if (camera) {
    Ray ray = camera->screenRay(point);
    auto away = hit(ray, Plane::through(rectangle->position(), rectangle->forward()));
    if (!away) return false;
    world = ray.at(*away);
  }
  Vec3 local = rectangle->toLocal(world);
  Rect rect = rectangle->rect();
  return local.x >= rect.x && local.x <= rect.x + rect.width && local.y >= rect.y &&
         local.y <= rect.y + rect.height;
}

// Deeper than 31 the marks begin again at the first bit.
void Graphic::EraseElement(int depth) { hiddenAt_ |= 1u << (depth & 31); }

void Graphic::ResetElement(int depth) {
  hiddenAt_ = depth < 0 ? 0 : hiddenAt_ & ~(1u << (depth & 31));
}

bool Graphic::ElementValid(bool render) const { return render || !culled(); }

std::vector<Ref<Transform>> LayoutGroup::laidOut() const {
  std::vector<Ref<Transform>> children;
  for (const Ref<SceneObject>& child : object()->children()) {
    Ref<Transform> place = child->transform();
    if (!child->activeInHierarchy()) continue;
    if (!CheckUiLayoutActive || CheckUiLayoutActive(place)) children.push_back(place);
  }
  return children;
}

void forEachCanvasElement(const Ref<Transform>& place,
                          const std::function<void(CanvasElement& element, int depth)>& visit) {
  visitElements(*place->object(), 0, visit);
}

std::vector<Ref<Graphic>> pointerTargets(const Ref<Canvas>& canvas) {
  std::vector<Ref<Graphic>> found;
  if (!CheckCanvasGaycastActive || CheckCanvasGaycastActive(canvas->transform())) {
    collectTargets(*canvas->object(), found);
  }
  return found;
}

void markForLayout(const Ref<Transform>& place) {
  auto& [places, enough] = marked();
  places.try_emplace(place->id(), place);
  if (places.size() < enough) return;
  // Nobody may ever take them: those that are gone make room whenever the marks have doubled.
  std::erase_if(places, [](const auto& mark) { return !mark.second; });
  enough = 2 * places.size() + 100;
}

std::vector<Ref<Transform>> takeLayoutMarks() {
  std::vector<Ref<Transform>> places;
  for (const auto& [id, place] : std::exchange(marked(), {}).places) {
    if (place) places.push_back(place);
  }
  return places;
}

REGISTER_TYPE(Canvas);
REGISTER_TYPE(Graphic);
REGISTER_TYPE(LayoutGroup);

}  // namespace engine
