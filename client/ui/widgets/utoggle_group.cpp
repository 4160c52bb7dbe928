/*
 * Runs a row of toggles as one choice. The toggles stand in a list of weak references sorted by
 * their place in the tree, and Registered() hands out a copy of it without those that are gone.
 * One that goes on comes in through NotifyToggleOn, which in a single-choice group switches the
 * others off, then moves the marker and ends in Report(). autoFillGroup deals out the numbers;
 * wake() calls it, or FillBeforeItWakes() does so earlier. A listener may choose again amid all
 * this, so loops compare choices_ and give way to the newer choice.
 */
#include "client/ui/widgets/utoggle_group.h"

#include "client/core/engine_object_extensions.h"
#include "client/core/text/ustring.h"
#include "client/ui/widgets/utoggle.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"

namespace client::Vorn::UI {

using engine::Transform;

namespace {

// Where a toggle stands in the tree: the numbers of its object, and of those above it, among their
// siblings, from the top.
std::vector<int> PlaceInTree(const UToggle& toggle) {
  std::vector<int> numbers;
  for (Ref<Transform> at = toggle.transform(); at; at = at->parent()) {
    // Inserting in front turns the walk upwards into a list from the top, so two lists differ
    // first where their branches part: {0, 1, 5} sorts before {0, 2, 0}, and a parent's {0, 1}
    // before both.
    numbers.insert(numbers.begin(), at->siblingIndex());
  }
  return numbers;
}

// Whether a toggle is hidden only by what hides its whole row.
bool IsActiveIn(const UToggle& toggle, const engine::SceneObject& row) {
  // The walk ends below the row, so neither the row's own flag nor those above it count.
  for (Ref<Transform> at = toggle.transform(); at && at->object().get() != &row;
       at = at->parent()) {
    if (!at->object()->active()) return false;
  }
  return true;
}

// Whether a toggle shows whenever its row does. One that lies far behind the row is hidden, too.
bool ShowsIn(const UToggle& toggle, const engine::SceneObject& row) {
  // Only a larger z hides: with the row at z 5, a toggle at 5.5 shows, one at 6 doesn't, and one
  // at 2 does.
  constexpr float behind = 1;
  return IsActiveIn(toggle, row) &&
         toggle.transform()->position().z - row.transform()->position().z < behind;
}

void SwitchAll(const UToggleGroup::Toggles& toggles, bool on) {
  for (const Ref<UToggle>& toggle : toggles) {
    if (toggle) toggle->isOn(on);
  }
}

}  // namespace

UToggleGroup::UToggleGroup() {
  LUA_CONSTRUCTOR(UToggleGroup);
  join(engine::Pass::LateUpdate);
}

UToggleGroup::Toggles UToggleGroup::Registered() const {
  LUA_METHOD(Registered);
  Toggles all(toggles_.begin(), toggles_.end());
  std::erase(all, none);
  if (!all.empty() || gone() || object()->activeInHierarchy()) return all;
  // The rules may also choose on a hidden screen, among the toggles that will show with it.
  for (const Ref<UToggle>& toggle : object()->allInChildren<UToggle>(true)) {
    bool shows = toggle->enabled() && IsActiveIn(*toggle, *object());
    if (shows && toggle->group().get() == this) all.push_back(toggle);
  }
  return all;
}

void UToggleGroup::RegisterToggle(const Ref<UToggle>& toggle) {
  LUA_METHOD(RegisterToggle, toggle);
  if (!toggle || Has(toggle)) return;
  // Toggles that are gone must leave first, since the search below locks and dereferences each
  // entry.
  std::erase(toggles_, none);
  // Finds the first toggle that stands later in the tree, which keeps the list sorted: {0, 1} goes
  // between {0, 0} and {0, 2}. With none later, it goes to the end.
  auto next = std::ranges::find_if(toggles_, [place = PlaceInTree(*toggle)](const auto& other) {
    return PlaceInTree(*other.lock()) > place;
  });
  toggles_.insert(next, toggle);
}

void UToggleGroup::UnregisterToggle(const Ref<UToggle>& toggle) {
  LUA_METHOD(UnregisterToggle, toggle);
  // The number in indexIdMap_ stays, so a toggle that registers again is reported under it as
  // before.
  std::erase_if(toggles_, [&](auto& other) { return !other || other == toggle; });
}

// Functions that the group's toggles call

bool UToggleGroup::Has(const Ref<UToggle>& toggle) const {
  LUA_METHOD(Has, toggle);
  return toggle && std::ranges::count(Registered(), toggle) > 0;
}

Ref<UToggle> UToggleGroup::ChosenAway() const { LUA_GET(ChosenAway, chosenAway_); }
void UToggleGroup::ChosenAway(const Ref<UToggle>& value) {
  LUA_SET(ChosenAway, value);
  chosenAway_ = value;
}

void UToggleGroup::Check(const Ref<UToggle>& toggle) const {
  LUA_METHOD(Check, toggle);
  if (Has(toggle)) return;
  throw engine::Error(UString::Format("Toggle {0} is not part of ToggleGroup {1}",
                                      {toggle ? toggle->name() : "", name()}));
}

void UToggleGroup::NotifyToggleOn(const Ref<UToggle>& toggle) {
  LUA_METHOD(NotifyToggleOn, toggle);
  Check(toggle);
  chosenAway_ = none;
  if (!allowMultipleSelection) {
    // If this is choice 5 and a listener of a toggle that goes off switches on another one, the
    // nested call counts to 6. The loop then sees 6 instead of 5 and leaves the marker and the
    // report to the newer choice.
    const int choice = ++choices_;
    for (const Ref<UToggle>& other : Registered()) {
      if (other && other != toggle) other->isOn(false);
      if (choices_ != choice) return;  // a listener has chosen again
    }
  }
  // The listeners told in the loop may have destroyed the group or the toggle.
  if (gone() || !toggle) return;
  MoveGraphicToTraget(toggle->transform(), true);
  Report();
}

void UToggleGroup::NotifyToggleOff(const Ref<UToggle>& toggle) {
  LUA_METHOD(NotifyToggleOff, toggle);
  Check(toggle);
  // The marker hides only where the row may be empty; elsewhere it stays at its last place.
  // Toggles without a number don't keep it visible.
  if (moveGraphic && m_AllowSwitchOff) moveGraphic->object()->setActive(!Numbers().empty());
  Report();
}

std::vector<int> UToggleGroup::Numbers() const {
  LUA_METHOD(Numbers);
  std::vector<int> numbers;
  for (const Ref<UToggle>& toggle : ActiveToggles()) {
    auto number = indexIdMap_.find(toggle->id());
    if (number != indexIdMap_.end()) numbers.push_back(number->second);
  }
  return numbers;
}

void UToggleGroup::Report() {
  LUA_METHOD(Report);
  std::vector<int> numbers = Numbers();
  // A single choice that can't be switched off is never told as empty. Listeners get an empty list
  // only if several may be on or switching off is allowed, as during SetAllTogglesOff.
  if (numbers.empty() && !allowMultipleSelection && !m_AllowSwitchOff) return;
  if (tells_ && numbers == told_) return;  // a listener may make the choice that it hears of again
  engine::Meanwhile telling(tells_, true);
  // Stored before the call, so that a nested Report() compares with what is being told: {2} within
  // {2} ends there, {3} is told.
  told_ = numbers;
  engine::guarded("OnToggleChange", [&] { OnToggleChange(numbers); });
}

void UToggleGroup::MoveGraphicToTraget(const Ref<Transform>& transform, bool tweenMove) {
  LUA_METHOD(MoveGraphicToTraget, transform, tweenMove);
  engine::kill(playMoveTween_);
  Ref<Transform> marker = moveGraphic;
  if (!marker) return;
  marker->object()->setActive(true);
  engine::Vec2 to = transform->anchoredPosition();
  // Remembers where the toggle is, not the marker, so lateUpdate doesn't take a marker that is
  // still on its way for one that is out of place.
  marked_ = transform;
  markedPlace_ = to;
  float place = verticalMove ? to.y : to.x;
  using Extensions = EngineObjectExtensions;
  auto move = verticalMove ? &Extensions::AnchorPosY : &Extensions::AnchorPosX;
  if (!tweenMove) return move(marker, place);
  auto get = [up = verticalMove, marker = Weak<Transform>(marker)] {
    engine::Vec2 at = marker->anchoredPosition();
    return up ? at.y : at.x;
  };
  auto set = [move, marker = Weak<Transform>(marker)](float at) { move(marker, at); };
  playMoveTween_ =
      engine::tweenTo<float>(get, set, place, tweenTime)->ease(easeType)->owner(marker);
}

// Moves the marker when its toggle isn't on any more, or has moved. Toggles are also switched
// silently, and a layout may place them after one was chosen, or anew when others come and go.
void UToggleGroup::lateUpdate() {
  LUA_METHOD(lateUpdate);
  Ref<Transform> target = marked_, marker = moveGraphic;
  if (!marker || !marker->object()->active()) return;
  // The rules may have put the marker at something that is no toggle.
  Ref<UToggle> marked = target ? target->object()->get<UToggle>() : none;
  // With no toggle on, the old target stays, and the marker still follows it if it moves.
  if (!target || (marked && !marked->isOn())) {
    if (Ref<UToggle> chosen = FirstActiveToggle()) target = chosen->transform();
  }
  if (!target) return;
  engine::Vec2 now = target->anchoredPosition();
  bool stands =
      target == marked_ && (verticalMove ? now.y == markedPlace_.y : now.x == markedPlace_.x);
  // A marker at rest jumps after its toggle, while one still moving gets a new tween to the new
  // place.
  if (!stands) MoveGraphicToTraget(target, playMoveTween_ && playMoveTween_->isActive());
}

// Toggles that are on, and switching them

bool UToggleGroup::AnyTogglesOn() const {
  LUA_METHOD(AnyTogglesOn);
  return static_cast<bool>(FirstActiveToggle());
}

UToggleGroup::Toggles UToggleGroup::ActiveToggles() const {
  LUA_METHOD(ActiveToggles);
  Toggles on = Registered();
  std::erase_if(on, [](const Ref<UToggle>& toggle) { return !toggle->isOn(); });
  return on;
}

Ref<UToggle> UToggleGroup::FirstActiveToggle() const {
  LUA_METHOD(FirstActiveToggle);
  Toggles on = ActiveToggles();
  return on.empty() ? none : on.front();
}

void UToggleGroup::SelectIndex(int index, bool silentSet, bool tweenMove, bool rePlay) {
  LUA_METHOD(SelectIndex, index, silentSet, tweenMove, rePlay);
  Toggles all = FillBeforeItWakes();
  const int choice = ++choices_;
  for (int i = 0; i < std::ssize(all); ++i) {
    // In a single-choice group of four, switching on place 2 raises choices_ in NotifyToggleOn, so
    // place 3 is left alone here. With several allowed the count stays, and the loop goes on to
    // switch off the rest.
    if (choices_ != choice) return;  // the toggle that is on has switched off the others
    const Ref<UToggle>& toggle = all[i];
    if (!toggle) continue;  // the toggle has gone since another one was told
    bool chosen = i == index;
    if (silentSet) {
      toggle->silentSet(chosen, rePlay);
    } else {
      // Who hears that the choice is made again may choose otherwise.
      chosen && toggle->isOn() ? NotifyToggleOn(toggle) : toggle->isOn(chosen);
    }
    // Needed after a silent switch, and otherwise replaces the tween that NotifyToggleOn started,
    // so that the caller's tweenMove decides.
    if (chosen && toggle && toggle->isOn()) MoveGraphicToTraget(toggle->transform(), tweenMove);
  }
}

void UToggleGroup::ResetGroup() {
  LUA_METHOD(ResetGroup);
  Toggles all = FillBeforeItWakes();
  // Ends a loop of an earlier choice if a listener resets the group from within it.
  ++choices_;
  for (size_t i = 0; i < all.size(); ++i) all[i]->silentSet(i == 0, false);
  if (!all.empty()) MoveGraphicToTraget(all[0]->transform(), false);
}

void UToggleGroup::SetAllTogglesOff() {
  LUA_METHOD(SetAllTogglesOff);
  // While this holds, Report() lets the empty list through and NotifyToggleOff may hide the
  // marker.
  engine::Meanwhile allowing(m_AllowSwitchOff, true);
  SwitchAll(FillBeforeItWakes(), false);
}

void UToggleGroup::ActiveAll() {
  LUA_METHOD(ActiveAll);
  if (allowMultipleSelection) SwitchAll(FillBeforeItWakes(), true);
}

void UToggleGroup::disActiveAll() {
  LUA_METHOD(disActiveAll);
  if (allowMultipleSelection) SwitchAll(FillBeforeItWakes(), false);
}

void UToggleGroup::SetToggleCanClick(bool canClick) {
  LUA_METHOD(SetToggleCanClick, canClick);
  for (const Ref<UToggle>& toggle : FillBeforeItWakes()) toggle->setInteractable(canClick);
}

bool UToggleGroup::allowSwitchOff() const { LUA_GET(allowSwitchOff, m_AllowSwitchOff); }
void UToggleGroup::allowSwitchOff(bool value) {
  LUA_SET(allowSwitchOff, value);
  m_AllowSwitchOff = value;
}

// Toggles that belong to the group

void UToggleGroup::autoFillGroup() {
  LUA_METHOD(autoFillGroup);
  isFilled_ = true;
  // This also drops numbers from SetChildToggle, which therefore has to come after the fill.
  indexIdMap_.clear();
  Ref<UToggleGroup> self(this);
  int number = 0;
  for (const Ref<UToggle>& toggle : object()->allInChildren<UToggle>(true)) {
    if (!IsActiveIn(*toggle, *object())) continue;
    // Direct children join whatever their group was. Deeper toggles must name this group already,
    // so those of a nested row keep theirs.
    if (toggle->transform()->parent() != transform() && toggle->group() != self) continue;
    toggle->group(self);
    // Hidden toggles leave no gap: of three with the middle one inactive, the others get 1 and 2.
    indexIdMap_[toggle->id()] = ++number;
  }
  if (number == 0) {
    engine::Log::warning(name() +
                         " No Toggles found in Children. Is your scene set up correctly ?");
  }
}

UToggleGroup::Toggles UToggleGroup::FillBeforeItWakes() {
  LUA_METHOD(FillBeforeItWakes);
  if (!isFilled_) autoFillGroup();
  return Registered();
}

void UToggleGroup::rebindGroup() {
  LUA_METHOD(rebindGroup);
  Toggles all = Registered();
  for (size_t i = all.size(); i-- > 0;) {
    // autoFillGroup only skips hidden toggles, so they have to be let go here.
    bool shown = ShowsIn(*all[i], *object());
    if (!shown && all[i]->group() == Ref<UToggleGroup>(this)) all[i]->group(none);
  }
  autoFillGroup();
}

void UToggleGroup::SetChildToggle(const Ref<UToggle>& child, int index) {
  LUA_METHOD(SetChildToggle, child, index);
  if (child) indexIdMap_[child->id()] = index;
}

void UToggleGroup::RemoveToggleByIndex(int index) {
  LUA_METHOD(RemoveToggleByIndex, index);
  Toggles all = object()->allInChildren<UToggle>(true);
  // The index counts the active toggles below the row, of whatever group, and not the registered
  // ones.
  std::erase_if(all, [&](const auto& toggle) { return !IsActiveIn(*toggle, *object()); });
  if (index < 0 || index >= std::ssize(all)) return;
  const Ref<UToggle>& toggle = all[index];
  // The other numbers don't move up: without the second of 1, 2 and 3, there remain 1 and 3.
  indexIdMap_.erase(toggle->id());
  if (ShowsIn(*toggle, *object()) && toggle->group() == Ref<UToggleGroup>(this)) {
    toggle->group(none);
  }
}

void UToggleGroup::wake() {
  LUA_METHOD(wake);
  autoFillGroup();
}

void UToggleGroup::onDestroy() {
  LUA_METHOD(onDestroy);
  // Toggles that switch during the teardown then reach no listener.
  OnToggleChange = none;
  engine::kill(playMoveTween_);
}

REGISTER_TYPE(UToggleGroup);

}  // namespace client::Vorn::UI
