/*
 * Keeps a list of components for each pass and calls them by their order, then by their id.
 * Joining only appends; run() sorts the newcomers in before it calls anybody, and tidy() removes
 * the stopped ones between frames, so that no list shrinks while it is walked. A component is
 * started before a pass first calls it.
 */
#include "engine/frame/passes.h"

#include <algorithm>

namespace engine {
namespace {

using List = std::vector<Ref<Component>>;

struct PassList {
  List items;
  size_t sorted = 0;  // so many components at the front are in order
};

// The names, the callbacks in run() and the bits of passes_ and listed_ share the numbering of
// Pass, so they have to change together.
constexpr int passCount = 5;
constexpr const char* places[passCount] = {"fixedUpdate", "update", "animate", "lateUpdate",
                                           "follow"};

PassList lists[passCount];
List starting;
bool someLeft = false;

bool countsLives = false;
std::unordered_map<int, int> lives;  // how often each component began to run, by its id

}  // namespace

void Passes::add(Component& component) {
  if (countsLives) ++lives[component.id()];
  if (!component.started_) starting.emplace_back(&component);
  // A component that stops and runs again before tidy() is still listed and must not be called
  // twice. With passes 0b110 and listed 0b010, only 0b100 is missing, so it joins list 2 alone.
  uint8_t missing = component.passes_ & ~component.listed_;
  for (int pass = 0; missing && pass < passCount; ++pass) {
    if (missing & 1 << pass) lists[pass].items.emplace_back(&component);
  }
  component.listed_ |= missing;
}

// Reads components that are already destroyed too, since they stay listed until tidy(). The id
// settles ties, so that the order is the same each time.
bool Passes::before(const Ref<Component>& a, const Ref<Component>& b) {
  const Component& left = *a.evenIfGone();
  const Component& right = *b.evenIfGone();
  return left.order_ != right.order_ ? left.order_ < right.order_ : left.id() < right.id();
}

void Passes::startNew() {
  // Components that arrive during a start() go into the emptied list and wait for the next call.
  List fresh = std::exchange(starting, {});
  std::sort(fresh.begin(), fresh.end(), before);
  for (const Ref<Component>& waiting : fresh) {
    Component& component = *waiting.evenIfGone();
    // One may be listed twice, or stopped by the start() of another. If it runs again later, add()
    // lists it anew.
    if (!component.running_ || component.started_) continue;
    component.started_ = true;
    component.call("start", &Component::start);
  }
}

void Passes::run(Pass pass) {
  static constexpr void (Component::*callbacks[passCount])() = {
      &Component::fixedUpdate, &Component::update, &Component::animate, &Component::lateUpdate,
      &Component::follow};
  startNew();
  int number = static_cast<int>(pass);
  PassList& list = lists[number];
  // With 100 components in order and 3 new ones, only the 3 are sorted and then merged in.
  if (size_t count = list.items.size(); list.sorted < count) {
    auto begin = list.items.begin();
    auto middle = begin + list.sorted;
    std::sort(middle, list.items.end(), before);
    std::inplace_merge(begin, middle, list.items.end(), before);
    list.sorted = count;
  }
  // Goes by index and a count taken beforehand, since a callback may add components and so move
  // the vector's memory. The newcomers lie beyond the count.
  for (size_t i = 0, count = list.items.size(); i < count; ++i) {
    Component& component = *list.items[i].evenIfGone();
    if (component.running_ && component.started_) component.call(places[number], callbacks[number]);
  }
}

void Passes::someoneLeft() { someLeft = true; }

void Passes::countLives() { countsLives = true; }

int Passes::livesOf(const Component& component) {
  auto found = lives.find(component.id());
  return found == lives.end() ? 0 : found->second;
}

void Passes::tidy() {
  if (!std::exchange(someLeft, false)) return;
  auto left = [](const Ref<Component>& item) { return !item.evenIfGone()->running_; };
  std::erase_if(starting, left);
  for (int pass = 0; pass < passCount; ++pass) {
    PassList& list = lists[pass];
    size_t kept = 0, sorted = 0;
    for (size_t i = 0; i < list.items.size(); ++i) {
      Component& component = *list.items[i].evenIfGone();
      if (!component.running_) {
        // Without this, add() would take the component for listed when it runs again, and it would
        // never be called in this pass.
        component.listed_ &= ~(1 << pass);
        continue;
      }
      // If three of A, B, C, D are in order and B stopped, A, C, D remain and two are in order; D
      // is still to be merged.
      if (i < list.sorted) ++sorted;
      if (kept != i) list.items[kept] = std::move(list.items[i]);
      ++kept;
    }
    list.items.resize(kept);
    list.sorted = sorted;
  }
}

}  // namespace engine
