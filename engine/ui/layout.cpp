/*
 * Lays out marked rectangles and rebuilds the canvas elements that have registered, once for each
 * run. Marks gather in a list until run() turns them into roots, the topmost groups that the
 * marked places belong to. From each root sizes are calculated from the children up and then
 * handed out from the parent down, first for widths and then for heights. Registered elements are
 * rebuilt in stages before and after this, and drawing follows layout. What is marked while layout
 * runs waits for a later run.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <ranges>

#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/frame/loop.h"
#include "engine/scene/fast_cast.h"
#include "engine/scene/rectangles.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/fades.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

// Calls a component for its layout. A failure is logged, and costs only this one call.
template <class Call>
void guardedOn(Component& component, Call call) {
  try {
    call();
  } catch (const std::exception& failure) {
    Log::exception("layout of " + component.name(), failure);
  }
}

// The component in this role, or none while it is switched off.
template <class Role>
Role* roleOf(Component& component) {
  return component.enabled() ? fastCast<Role>(component) : nullptr;
}

// Visits the components of an object that play a role in layout. This includes objects that are
// off, so that whoever fills a hidden screen finds the sizes that will show. The components may add
// and remove others.
template <class Role, class Visitor>
bool eachOf(const SceneObject& object, Visitor visitor) {
  bool found = false;
  const auto& components = object.components();
  // Goes by index and reads the size again each time, since a visitor that adds components could
  // invalidate an iterator. The first component is left out, here and in hasAny().
  for (size_t i = 1; i < components.size(); ++i) {
    Component* component = components[i].evenIfGone();
    Role* role = roleOf<Role>(*component);
    if (!role) continue;
    found = true;
    visitor(*component, *role);
  }
  return found;
}
template <class Role>
bool hasAny(const SceneObject& object) {
  auto plays = [](const Ref<Component>& component) {
    return roleOf<Role>(*component.evenIfGone()) != nullptr;
  };
  return std::ranges::any_of(object.components() | std::views::drop(1), plays);
}

// The marked places, with repetitions, and the length of the list at which these are cleared out.
struct Marks {
  std::vector<Ref<Transform>> places;
  size_t enough = 1000;
};

Marks& marks() {
  static auto& marks = Loop::untilEnd<Marks>();
  return marks;
}

constexpr auto byId = [](const Ref<Transform>& a, const Ref<Transform>& b) {
  return a.evenIfGone()->id() < b.evenIfGone()->id();
};

// Destroyed places go first, as the comparison further down reads through the pointers. Sorting
// then puts equal places next to each other, which unique() needs. It also makes the order depend
// on ids instead of on when the marks came.
void keepEachOnce(std::vector<Ref<Transform>>& places) {
  std::erase_if(places, [](const Ref<Transform>& place) { return !place; });
  if (!std::ranges::is_sorted(places, byId)) std::ranges::sort(places, byId);
  auto same = std::ranges::unique(places, {}, [](auto& place) { return place.get(); });
  places.erase(same.begin(), same.end());
}

// Runs the object's layout controllers of this kind. False when it has none.
template <class Controller>
bool control(const SceneObject& object, Axis axis) {
  return eachOf<Controller>(object, [axis](Component& component, Controller& controller) {
    guardedOn(component, [&] {
      axis == Axis::Horizontal ? controller.layOutHorizontally() : controller.layOutVertically();
    });
  });
}

void calculate(const SceneObject& object, Axis axis) {
  // An object that neither asks for a size nor arranges children ends the descent, so nothing
  // below it counts for the groups above.
  if (!hasAny<LayoutElement>(object) && !hasAny<GroupController>(object)) return;
  const auto& children = object.children();
  for (size_t i = 0; i < children.size(); ++i) {
    Ref<SceneObject> child = children[i];
    if (!child || !child->active()) continue;
    calculate(*child, axis);
    control<SelfController>(*child, axis);  // the child sets its size before the group measures it
  }
  // Comes after the children, because a group adds up what they ask for.
  eachOf<LayoutElement>(object, [&](Component& component, LayoutElement& element) {
    guardedOn(component, [&] {
      axis == Axis::Horizontal ? element.calculateWidths() : element.calculateHeights();
    });
  });
}

void layOut(const SceneObject& object, Axis axis) {
  // The object's own size has to be settled before its group shares it out, and the group has to
  // place the children before they lay out their own. Where an object has no controller, the
  // descent ends.
  bool own = control<SelfController>(object, axis);
  bool group = control<GroupController>(object, axis);
  if (!own && !group) return;
  const auto& children = object.children();
  for (size_t i = 0; i < children.size(); ++i) {
    Ref<SceneObject> child = children[i];
    if (child && child->active()) layOut(*child, axis);
  }
}

void layOutFrom(const SceneObject& root) {
  // Widths are finished for the whole tree before heights begin, so that a height can follow from
  // a width, as with text that wraps.
  for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    calculate(root, axis);
    layOut(root, axis);
  }
}

struct Root {
  Ref<SceneObject> object;
  int depth;
};

// Where the layout of a marked place begins: at the topmost of the groups that stand directly above
// each other there. None when nobody lays out the place.
SceneObject* rootOf(SceneObject& marked) {
  SceneObject* root = &marked;
  // With a label in a row in a column, both of them groups, a mark on the label leads to the
  // column. The first parent without a group ends the climb, even if there are groups further up.
  while (Ref<SceneObject> above = root->parent()) {
    if (!hasAny<GroupController>(*above)) break;
    root = &*above;
  }
  // A place below no group is its own root if it has a controller itself.
  return root != &marked || hasAny<LayoutController>(marked) ? root : nullptr;
}

std::vector<Root> layoutRoots() {
  std::vector<Root> roots;
  for (const Ref<Transform>& place : takeLayoutMarks()) {
    Ref<SceneObject> object = place->object();
    if (!object || !object->activeInHierarchy()) continue;
    SceneObject* root = rootOf(*object);
    // Neighbours in the list often share a root, and this saves counting its depth again.
    // Repetitions that are further apart go after the sorting.
    if (!root || (!roots.empty() && roots.back().object.get() == root)) continue;
    int depth = 0;
    for (Ref<SceneObject> up = root->parent(); up; up = up->parent()) ++depth;
    roots.push_back({Ref<SceneObject>(root), depth});
  }
  auto before = [](const Root& a, const Root& b) {
    // Outer roots come first, because their layout can resize the inner ones. Equal depths are
    // ordered by id, which puts the entries of one object side by side for unique().
    return a.depth != b.depth ? a.depth < b.depth : a.object->id() < b.object->id();
  };
  if (!std::ranges::is_sorted(roots, before)) std::ranges::sort(roots, before);
  auto same = std::ranges::unique(roots, {}, [](const Root& root) { return root.object.get(); });
  roots.erase(same.begin(), same.end());
  return roots;
}

// The size for which the elements of the highest priority ask.
float wanted(const Ref<Transform>& place, float (LayoutElement::*size)() const) {
  float most = 0;
  int priority = std::numeric_limits<int>::min();
  if (!place) return 0;
  eachOf<LayoutElement>(*place->object(), [&](Component&, LayoutElement& element) {
    // Elements of priority 0 that ask for 50 and 80 give 80. One of priority 1 that asks for 30
    // replaces both, in whatever order they stand. A negative size or one that is not a number is
    // no answer: it leaves the priority as it was, so lower ones still count.
    if (element.layoutPriority() < priority) return;
    float asked = (element.*size)();
    if (!(asked >= 0)) return;
    most = element.layoutPriority() > priority ? asked : std::max(most, asked);
    priority = element.layoutPriority();
  });
  return most;
}

}  // namespace

// Marks for layout

void markForLayout(Transform& place) {
  auto& [places, enough] = marks();
  // Catches the common case of one place marked several times in a row, without a search.
  if (!places.empty() && places.back().evenIfGone() == &place) return;
  places.emplace_back(&place);
  if (places.size() < enough) return;
  keepEachOnce(places);
  // If 300 places remain, the next clearing comes at 1600. The distance grows with the list, so
  // many different places don't cause a clearing at each mark.
  enough = 2 * places.size() + 1000;
}

void markForLayout(const Ref<Transform>& place) {
  if (place) markForLayout(*place);
}

std::vector<Ref<Transform>> takeLayoutMarks() {
  // The list is emptied before anything is laid out, so marks that the layout sets are kept for
  // later.
  std::vector<Ref<Transform>> places = std::exchange(marks().places, {});
  keepEachOnce(places);
  return places;
}

void detail::childrenChanged(Transform& parent) {
  if (parent.isRect()) markForLayout(parent);
}

void detail::rectangleResized(Transform& place) {
  Ref<SceneObject> object = place.object();
  if (!object || !object->activeInHierarchy()) return;
  eachOf<ResizeHandler>(*object, [](Component& component, ResizeHandler& handler) {
    if (component.running()) guardedOn(component, [&] { handler.onResize(); });
  });
  const auto& children = object->children();
  if (children.empty()) return;
  bool isEnd = CanvasUpdates::layoutRuns() && !hasAny<LayoutController>(*object);
  for (size_t i = 0; i < children.size(); ++i) {
    Ref<SceneObject> child = children[i];
    if (!child || !child->transform()->isRect()) continue;
    Vec2 spread = child->transform()->anchorMax() - child->transform()->anchorMin();
    // A child whose anchors meet in one point doesn't change its size with its parent, so neither
    // it nor what lies below it has to hear of this.
    if (spread.x == 0 && spread.y == 0) continue;
    rectangleResized(*child->transform());
    // The layout that has resized this place goes no further down, so the child is laid out in
    // the next frame.
    if (isEnd) markForLayout(*child->transform());
  }
}

void detail::pivotMoved(Transform& place) {
  Ref<SceneObject> object = place.object();
  if (!object) return;
  eachOf<Graphic>(*object, [](Component&, Graphic& graphic) { graphic.markVertices(); });
}

// The layout step of a frame

struct CanvasUpdates::State {
  std::vector<Ref<Component>> layout, drawing;
  bool layoutRuns = false, drawingRuns = false;
};

CanvasUpdates::State& CanvasUpdates::state() {
  static auto& state = Loop::untilEnd<State>();
  return state;
}

bool CanvasUpdates::layoutRuns() { return state().layoutRuns; }
bool CanvasUpdates::drawingRuns() { return state().drawingRuns; }

void CanvasUpdates::registerForLayout(Component& element) {
  // The flag keeps an element from entering the list twice. The component has to be a canvas
  // element, as the pointer is used unchecked.
  if (std::exchange(element.canvasElement()->awaitsLayout_, true)) return;
  state().layout.emplace_back(&element);
}

void CanvasUpdates::registerForDrawing(Component& element) {
  if (std::exchange(element.canvasElement()->awaitsDrawing_, true)) return;
  state().drawing.emplace_back(&element);
}

template <class Visitor>
void CanvasUpdates::visit(const std::vector<Ref<Component>>& elements, Visitor visitor) {
  for (const Ref<Component>& element : elements) {
    // Asked just before each call, since an earlier element may have destroyed this one or
    // switched it off.
    if (!element || !element->running()) continue;
    guardedOn(*element, [&] { visitor(*element->canvasElement()); });
  }
}

void CanvasUpdates::run() {
  State& now = state();
  // A rebuild or a layout that asks for another run gets none, as the lists are being worked on.
  if (now.layoutRuns || now.drawingRuns) return;
  if (!now.layout.empty() || !marks().places.empty()) {
    Meanwhile running(now.layoutRuns, true);
    std::vector<Ref<Component>> elements = std::exchange(now.layout, {});
    std::erase_if(elements, [](const Ref<Component>& element) {
      if (!element) return true;
      // Cleared before the rebuilding starts, so that an element can register again during it. It
      // then enters the new list and waits for a later run.
      element->canvasElement()->awaitsLayout_ = false;
      return !element->canvasElement()->ElementValid(false);
    });
    // The roots are fixed before the first stage, so marks set by the stages don't extend this
    // layout.
    std::vector<Root> roots = layoutRoots();
    auto stage = [&](CanvasStage stage) {
      visit(elements, [stage](CanvasElement& element) { element.rebuild(stage); });
    };
    stage(CanvasStage::BeforeLayout);
    stage(CanvasStage::Layout);
    for (const Root& root : roots) {
      // The layout of an earlier root may have destroyed this one.
      if (root.object) layOutFrom(*root.object);
    }
    stage(CanvasStage::AfterLayout);
  }
  if (now.drawing.empty()) return;
  Meanwhile running(now.drawingRuns, true);
  // Taken after the layout, so elements that registered for drawing during it are drawn in the
  // same run.
  std::vector<Ref<Component>> elements = std::exchange(now.drawing, {});
  for (const Ref<Component>& element : elements) {
    if (element) element->canvasElement()->awaitsDrawing_ = false;
  }
  // All elements pass the first stage before one of them enters the second.
  for (CanvasStage stage : {CanvasStage::BeforeDrawing, CanvasStage::Drawing}) {
    visit(elements, [stage](CanvasElement& element) { element.rebuild(stage); });
  }
}

void CanvasUpdates::step() {
  // Fades move on first, so that what they register is handled by the run that follows.
  Fades::step();
  run();
}

void updateAllCanvases() { CanvasUpdates::run(); }

void rebuildNow(const Ref<Transform>& place) {
  if (!place) return;
  Ref<SceneObject> object = place->object();
  // Starts at this very place and not at the root above it, so groups further up are left as they
  // are.
  layOutFrom(*object);
  // Marks that this layout has served are dropped, so that the frame need not do it again. So are
  // those of places that nobody lays out.
  auto isDone = [&](const Ref<Transform>& marked) {
    SceneObject* root = marked ? rootOf(*marked->object()) : nullptr;
    return !root || root == object.get();
  };
  std::vector<Ref<Transform>>& places = marks().places;
  while (!places.empty() && isDone(places.back())) places.pop_back();
}

// Sizes that rectangles ask for

float minSize(const Ref<Transform>& place, Axis axis) {
  return wanted(place,
                axis == Axis::Horizontal ? &LayoutElement::minWidth : &LayoutElement::minHeight);
}

float preferredSize(const Ref<Transform>& place, Axis axis) {
  // The preferred size is at least the minimum: with a minimum of 50 and a wish for 30 it is 50.
  return std::max(minSize(place, axis),
                  wanted(place, axis == Axis::Horizontal ? &LayoutElement::preferredWidth
                                                         : &LayoutElement::preferredHeight));
}

float flexibleSize(const Ref<Transform>& place, Axis axis) {
  return wanted(place, axis == Axis::Horizontal ? &LayoutElement::flexibleWidth
                                                : &LayoutElement::flexibleHeight);
}

}  // namespace engine
