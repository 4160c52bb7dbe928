#include "engine/ui/dropdown.h"

#include <cmath>

#include "engine/base/record.h"
#include "engine/scene/scene.h"
#include "engine/ui/places.h"

namespace engine {

REGISTER_TYPE(Dropdown);

namespace {

constexpr int frontmost = 30000;

// Keeps drags and the wheel from what is behind the open list. A finger that slips on an item
// still picks it.
class Curtain final : public Component, public DragHandler, public ScrollHandler {
 public:
  void onInitializePotentialDrag(PointerEvent& event) override { event.dragDistance = HUGE_VALF; }
  void onScroll(PointerEvent&) override {}
  BOOST_DESCRIBE_CLASS(Curtain, (Component), (), (), ())
};

// Lays an open list over the whole screen. Else, later parts of the screen would cover it, and what
// is behind it would move with a finger.
void bringToFront(const Ref<SceneObject>& object, int order) {
  auto canvas = object->getOrAdd<Canvas>();
  canvas->ownSorting = true;
  canvas->sortingOrder = order;
  if (!object->get<DragHandler>()) object->add<Curtain>();
}

// When nothing lays out the items of a list, puts them below each other, and makes what scrolls
// them as high as they are.
void layOut(const Ref<SceneObject>& items, const Ref<SceneObject>& list) {
  if (items->get<LayoutGroup>()) return;
  auto column = items->add<VerticalGroup>();
  column->setAlign(Align::Top);
  column->setExpands(false, false);
  if (items != list)
    items->add<ContentFitter>()->setFit(ContentFitter::Fit::Free, ContentFitter::Fit::Preferred);
}

bool isBeyond(const Transform& place, const Transform& screen) {
  constexpr float rounding = 0.01f;
  Rect inner = boundsIn(screen, place), outer = screen.rect();
  return inner.y < outer.y - rounding || inner.top() > outer.top() + rounding;
}

// Moves an open list from below its control to above it, or back.
void turnOver(Transform& list) {
  Vec2 low = list.anchorMin(), high = list.anchorMax(), pivot = list.pivot();
  Vec2 at = list.anchoredPosition();
  list.setAnchorMin({low.x, 1 - high.y});
  list.setAnchorMax({high.x, 1 - low.y});
  list.setPivot({pivot.x, 1 - pivot.y});
  list.setAnchoredPosition({at.x, -at.y});
}

// Makes an open list no higher than its items, and lets it open upwards where it has no room below.
void fit(const Ref<Transform>& list, const Ref<Transform>& items) {
  rebuildNow(items);
  float spare = list->rect().height - items->rect().height;
  if (spare > 0) list->setSizeDelta(list->sizeDelta() - Vec2{0, spare});
  Ref<Canvas> canvas = Canvas::above(list->object());
  Ref<Transform> screen = canvas ? canvas->root()->transform() : none;
  if (!screen || !isBeyond(*list, *screen)) return;
  turnOver(*list);
  if (isBeyond(*list, *screen)) turnOver(*list);
}

}  // namespace

void Dropdown::setOptions(std::vector<Option> options) {
  close();
  options_ = std::move(options);
  set(value_, false);
  show();
}

void Dropdown::set(int value, bool tell) {
  value = std::clamp(value, 0, std::max(0, static_cast<int>(options_.size()) - 1));
  if (value == value_) return;
  value_ = value;
  show();
  if (tell) changes_.tell(onChanged, value);
}

void Dropdown::onEnable() {
  Selectable::onEnable();
  if (list) list->setActive(false);
}

void Dropdown::onDisable() {
  Selectable::onDisable();
  close();
}

void Dropdown::update() {
  if (isOpen() && isHidden(*object())) close();
}

void Dropdown::changeState(State state, bool atOnce) {
  Selectable::changeState(state, atOnce);
  if (state == State::Disabled) close();
}

void Dropdown::show() {
  Option option;
  if (value_ >= 0 && static_cast<size_t>(value_) < options_.size()) option = options_[value_];
  if (caption) caption->setText(option.text);
  if (captionImage) {
    captionImage->setSprite(option.sprite);
    captionImage->setEnabled(static_cast<bool>(option.sprite));  // else it would be a plain area
  }
}

void Dropdown::onPointerClick(PointerEvent& event) {
  if (event.button == 0) isOpen() ? close() : open();
}

void Dropdown::open() {
  Ref<SceneObject> pattern = list, itemPattern = item;
  if (isOpen() || !pattern || !itemPattern || !running() || !answers()) return;
  Ref<SceneObject> opened = copy(pattern, pattern->parent());
  opened_ = opened;
  // The way to the item in the copy is the same as in the pattern.
  std::vector<int> way;
  for (Ref<SceneObject> at = itemPattern; at && at != pattern; at = at->parent()) {
    way.push_back(at->transform()->siblingIndex());
  }
  Ref<SceneObject> first = opened;
  while (!way.empty()) {
    first = first->children().at(way.back());
    way.pop_back();
  }
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) fill(copy(first, first->parent()), i);
  first->setActive(false);
  layOut(first->parent(), opened);
  bringToFront(opened, frontmost);
  opened->setActive(true);
  fit(opened->transform(), first->parent()->transform());

  Ref<SceneObject> around = createObject("Around", pattern->parent());
  around_ = around;
  around->add<Graphic>()->setColor(Color::clear);
  around->add<Button>()->onClick.add({this, &Dropdown::close});
  around->add<LayoutSizes>()->setIgnoresLayout(true);
  around->transform()->setSizeDelta({1e5f, 1e5f});  // covers more than any screen
  bringToFront(around, frontmost - 1);
}

void Dropdown::fill(const Ref<SceneObject>& place, int number) {
  const Option& option = options_[number];
  place->setName("Item " + std::to_string(number) + ": " + option.text);
  place->setActive(true);
  if (Ref<TextView> text = place->inChildren<TextView>(true)) text->setText(option.text);
  prepare(place, number == value_, {this, [this, number] { choose(number); }});
}

void Dropdown::prepare(const Ref<SceneObject>& place, bool chosen, const Callback<void()>& pick) {
  if (Ref<Toggle> toggle = place->get<Toggle>()) {
    toggle->set(chosen, false);
    toggle->onChanged.add([pick](bool) { pick(); });
  } else if (Ref<Button> button = place->get<Button>()) {
    button->onClick.add(pick);
  }
}

void Dropdown::choose(int number) {
  close();
  setValue(number);
}

void Dropdown::close() {
  destroy(opened_.lock());
  destroy(around_.lock());
  opened_ = around_ = {};
}

}  // namespace engine
