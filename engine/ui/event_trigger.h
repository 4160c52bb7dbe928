/*
 * Turns each pointer callback of one object into a kind and looks it up in a single list of
 * entries. The handler overrides only name their kind; tellAll then goes through the list in order
 * and calls the entries that match. The same list decides whether the object takes drags and the
 * wheel, so these answers change as entries are added or removed.
 */
#pragma once
#include <vector>

#include "engine/ui/pointer.h"

namespace engine {

// What can happen to an object of the user interface. Stored triggers use these numbers.
enum class PointerEventKind {
  Enter,
  Exit,
  Down,
  Up,
  Click,
  Drag,
  // Kinds without a number count on from the one before: Deselect is 10, BeginDrag 13, EndDrag 14
  // and Submit 15. A name put in between would shift them and change what stored triggers mean.
  Scroll = 7,
  Select = 9,
  Deselect,
  PossibleDrag = 12,
  BeginDrag,
  EndDrag,
  Submit
};
BOOST_DESCRIBE_ENUM(PointerEventKind, Enter, Exit, Down, Up, Click, Drag, Scroll, Select, Deselect,
                    PossibleDrag, BeginDrag, EndDrag, Submit)

// Hands every event of its object to the listeners of that kind. Drags and turns of the wheel that
// nobody listens to pass it.
class EventTrigger : public Component,
                     public HoverHandler,
                     public PressHandler,
                     public ClickHandler,
                     public DragHandler,
                     public ScrollHandler,
                     public SelectHandler,
                     public SubmitHandler {
 public:
  struct Entry {
    PointerEventKind kind = PointerEventKind::Click;
    Callback<void(PointerEvent& event)> callback;
  };
  // Nothing looks for duplicates: a callback that is added twice for a kind is called twice.
  void add(PointerEventKind kind, Callback<void(PointerEvent& event)> callback) {
    entries.push_back({kind, std::move(callback)});
  }

  void onPointerEnter(PointerEvent& event) override { tellAll(PointerEventKind::Enter, event); }
  void onPointerExit(PointerEvent& event) override { tellAll(PointerEventKind::Exit, event); }
  void onPointerDown(PointerEvent& event) override { tellAll(PointerEventKind::Down, event); }
  void onPointerUp(PointerEvent& event) override { tellAll(PointerEventKind::Up, event); }
  void onPointerClick(PointerEvent& event) override { tellAll(PointerEventKind::Click, event); }
  void onInitializePotentialDrag(PointerEvent& event) override {
    tellAll(PointerEventKind::PossibleDrag, event);
  }
  void onBeginDrag(PointerEvent& event) override { tellAll(PointerEventKind::BeginDrag, event); }
  void onDrag(PointerEvent& event) override { tellAll(PointerEventKind::Drag, event); }
  void onEndDrag(PointerEvent& event) override { tellAll(PointerEventKind::EndDrag, event); }
  void onScroll(PointerEvent& event) override { tellAll(PointerEventKind::Scroll, event); }
  void onSelect(PointerEvent& event) override { tellAll(PointerEventKind::Select, event); }
  void onDeselect(PointerEvent& event) override { tellAll(PointerEventKind::Deselect, event); }
  void onSubmit(PointerEvent& event) override { tellAll(PointerEventKind::Submit, event); }
  // One entry of any of the four drag kinds is enough, even if it only listens for EndDrag.
  bool takesDrags() const override;
  bool takesScrolls() const override { return hasAny({PointerEventKind::Scroll}); }

  std::vector<Entry> entries;
  BOOST_DESCRIBE_CLASS(EventTrigger, (Component), (), (), ())

 private:
  // Calls a copy of each callback, since a listener that adds an entry may move the storage of the
  // vector.
  void tellAll(PointerEventKind kind, PointerEvent& event);
  bool hasAny(std::initializer_list<PointerEventKind> kinds) const;
};

}  // namespace engine
