#pragma once
#include <vector>

#include "client/ui/widgets/lists/cell_passes.h"
#include "client/ui/widgets/lists/uloop_cell.h"
#include "engine/base/describe.h"
#include "engine/frame/routine.h"
#include "engine/ui/scrolling.h"

namespace client {
class TweenLayoutChildIn;
}

namespace client::Vorn::UI {

class USetContentPos;

// A list of any length that has cells only for what is in view and a little more. They go round: what
// leaves at one end shows the next item at the other. The rules give the number of items and a function
// that binds each new cell to a table (list_cell.h).
//
// Rows lie along one axis; a grid has several cells in each. The items that have a cell are
// `itemTypeStart` to `itemTypeEnd` - 1, whose cells are the first children of the content, in order.
// Everything that takes or gives back cells is a pass. When the rules ask for a change from inside a
// cell's call, the pass ends early and the change comes right after it.
class ULoopScrollRectBase : public engine::Component,
                            public engine::CanvasElement,
                            public engine::ResizeHandler,
                            public engine::DragHandler,
                            public engine::ScrollHandler {
 public:
  DEFINE_NESTED_ENUM(MovementType, Unrestricted, Elastic, Clamped)
  DEFINE_NESTED_ENUM(LoopScrollRectDirection, Vertical, Horizontal)
  DEFINE_NESTED_ENUM(ScrollbarVisibility, Permanent, AutoHide, AutoHideAndExpandViewport)

  // Filling. Below 0 the list has no end. Without a template the present one stays.
  void InitWithData(int count, const CallLua_trans_obj& createCall,
                    const Ref<engine::SceneObject>& cellObj);
  // Another number of items: from the first one on, or where the list stands.
  void RefreshData(int count, bool isReset);
  void RefreshCells();
  // Tells the cells in use their items again.
  void RushCount();
  void ClearCells();
  void ClearChild();  // with the footer
  // Begins with an item, from 0. `fillViewRect`: with an earlier one when those after it leave room.
  // `isRush`: the content stays where it is. `bEnd`: once it is laid out, its end shows.
  void RefillCells(int offset, bool fillViewRect, bool isRush, bool bEnd);
  // The view ends with the item that has so many behind it.
  void RefillCellsFromEnd(int offset, bool alignStart);

  Ref<engine::Transform> GetCellTransByIndex(int index) const;  // from 0
  // The last item whose cell shows, from 1; 0 for the first.
  int GetScrollReuseVisMaxIndex() const;

  // Scrolling. The speed is in units a second; 0 jumps.
  void SrollToCell(int index, float speed);
  virtual void StopMovement();
  // 0 at the beginning of the list, 1 at its end, by rows.
  engine::Vec2 normalizedPosition() const;
  void normalizedPosition(engine::Vec2 value);
  float horizontalNormalizedPosition() const;
  void horizontalNormalizedPosition(float value);
  float verticalNormalizedPosition() const;
  void verticalNormalizedPosition(float value);
  DelegateList<void()> OnScrollBeginDrag, OnScrollEndDrag;
  DelegateList<void(engine::Vec2 position)> onValueChanged;

  bool scrolls(engine::Axis axis) const override;
  void onLanding(engine::PointerEvent& event) override;
  void onInitializePotentialDrag(engine::PointerEvent& event) override;
  void onBeginDrag(engine::PointerEvent& event) override;
  void onDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;
  void onScroll(engine::PointerEvent& event) override;

  LoopScrollRectDirection direction() const;
  int contentConstraintCount() const;  // cells in a row

  Weak<engine::SceneObject> cellItem;  // the template, which has a ULoopCell
  Weak<engine::Transform> downGroup;   // the footer, which shows behind the last item
  bool LoopHorizontal = true;          // rows follow each other to the right, else down
  float threshold = 0;                 // so far beyond the view cells stay; grows with the rows
  bool reverseDirection = false;       // begins at the other end
  float rubberScale = 1;               // how far the content can be pulled beyond its ends
  Weak<engine::Transform> content;     // holds the cells
  Weak<engine::Transform> viewport;    // none: its own rectangle
  bool horizontal = true, vertical = false;
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;  // seconds that the way back takes
  bool inertia = true;
  float decelerationRate = 0.135f;  // the share of the speed that is left after a second
  float scrollSensitivity = 1;      // units for a step of the wheel
  engine::Vec2 velocity;            // units a second
  Weak<engine::Scrollbar> horizontalScrollbar, verticalScrollbar;
  ScrollbarVisibility horizontalScrollbarVisibility = ScrollbarVisibility::Permanent;
  ScrollbarVisibility verticalScrollbarVisibility = ScrollbarVisibility::Permanent;
  float horizontalScrollbarSpacing = 0, verticalScrollbarSpacing = 0;
  BOOST_DESCRIBE_CLASS(ULoopScrollRectBase, (engine::Component),
                       (OnScrollBeginDrag, OnScrollEndDrag, onValueChanged, cellItem, downGroup,
                        LoopHorizontal, threshold, reverseDirection, rubberScale, content, viewport,
                        horizontal, vertical, movementType, elasticity, inertia, decelerationRate,
                        scrollSensitivity, velocity, horizontalScrollbar, verticalScrollbar,
                        horizontalScrollbarVisibility, verticalScrollbarVisibility,
                        horizontalScrollbarSpacing, verticalScrollbarSpacing),
                       (), (fitsGrid_, initOffect_))

  CanvasElement* canvasElement() override { return this; }
  void EraseElement(int depth) override;
  void ResetElement(int depth) override;
  bool ElementValid(bool bRender) const override;
  void rebuild(engine::CanvasStage stage) override;
  void onResize() override;

 protected:
  void wake() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;
  void lateUpdate() override;

  // Along the list's axis: the room that a cell takes, with the gap behind it; a way as a length,
  // positive towards the end; and how the content goes to move the view on by a length.
  virtual float GetSize(const Ref<engine::Transform>& item) const = 0;
  virtual float GetDimension(engine::Vec2 vector) const = 0;
  virtual engine::Vec2 GetVector(float value) const = 0;
  // Gives the view the rows that it lacks and takes those that it has left. Both boxes lie in the view's
  // space. Whether anything changed.
  virtual bool UpdateItems(engine::Rect viewBounds, engine::Rect contentBounds);

  // One row more or less; the footer counts as the last one. They answer its size, 0 for none.
  float NewItemAtStart();
  float NewItemAtEnd();
  float DeleteItemAtStart();
  float DeleteItemAtEnd();
  // Marks used cells, which the same pass takes first. The others are put away at its end.
  void ReturnToTempPool(bool fromStart, int count);
  void ClearTempPool();
  void PutContent(engine::Vec2 position);  // a finger that drags it takes it on from there
  void MoveContent(engine::Vec2 way);      // unnoticed by fingers and speed

  // Every movement of the content by fingers, speed and bars ends here.
  virtual void SetContentAnchoredPosition(engine::Vec2 position);
  void UpdateBounds(bool updateItems);
  bool IsMoving() const;  // under a finger or by its speed

  // All items have a cell, and the footer is still to come. It does as soon as the last one is all in view:
  // else a list that stops there would never reach it.
  bool AwaitsDownGroup() const;

  engine::Axis ListAxis() const;
  float contentSpacing() const;
  int LiveCount() const;  // items that have a cell
  // Rows: before these items, theirs, and those of the whole list.
  int StartLine() const;
  int CurrentLines() const;
  int TotalLines() const;
  float RowLength(float rows) const;  // of one, with its gap, when those that are there are so long

  int totalCount_ = 0;
  int itemTypeStart_ = 0, itemTypeEnd_ = 0;
  Weak<engine::GridGroup> gridLayout_;  // of the content

 private:
  // Cells
  Ref<ULoopCell> GetFromTempPool(int itemIdx, bool isCount);
  Ref<ULoopCell> TakeMarked();
  Ref<ULoopCell> GetUnusedCell();
  void ReveiveCell(const Ref<ULoopCell>& cell);
  float SizeOf(const Weak<ULoopCell>& cell) const;
  int LinesOf(int items) const;
  void Grow(bool atStart, float size);
  void ShowDownGroup(bool shows);
  float DownGroupSize() const;
  void LayOutContent();

  // Filling
  void CaculateCount();
  bool IsFitted() const;
  int RowStart(int item) const;
  void FillFrom(int offset, bool fillViewRect, bool isRush, bool bEnd);
  void Refill(int offset, bool fillViewRect, bool isRush, bool bEnd);
  void RefillFromEnd(int offset, bool alignStart);
  float FillRows(int item, bool toEnd, float need);
  void ShowFilled(engine::Vec2 position);

  // Scrolling
  engine::Routine ScrollToCellCoroutine(int index, float speed);
  void JumpToCell(int index);
  void EndGlide();
  void Arrive();
  bool StepToCell(int index, float step);  // false when it has arrived
  bool IsRowMissing() const;
  engine::Rect GetBounds4Item(int index) const;
  Ref<engine::Transform> View() const;
  void MeasureBounds() const;
  engine::Vec2 CalculateOffset(engine::Vec2 delta) const;
  static float RubberDelta(float overStretching, float viewSize);
  void Glide(engine::Vec2 offset, float seconds);
  void UpdatePrevData();
  void EnsureLayoutHasRebuilt();

  // Lengths, in the view's space
  float ViewLength() const;
  engine::Span UsedRows() const;                    // from the first cell to the last one
  engine::Span WholeList(engine::Axis axis) const;  // where all items would be
  float NormalizedPosition(engine::Axis axis) const;
  void SetNormalizedPosition(float value, engine::Axis axis);
  void GoToPosition(float value, engine::Axis axis);

  // Bars
  struct Bar {
    Ref<engine::Scrollbar> bar;
    ScrollbarVisibility visibility;
    float spacing;
  };
  Bar BarOn(engine::Axis axis) const;
  void ListenToBars(bool listens);
  void UpdateScrollbars(engine::Vec2 offset);
  void UpdateScrollbarVisibility();
  void MakeRoom();

  CallLua_trans_obj createCellLuaCall_;
  int lastCount_ = 0;
  std::vector<Weak<ULoopCell>> usingCells_;  // in the order of their items
  std::vector<Weak<ULoopCell>> unUseCells_;  // hidden, below the list itself
  // So many at both ends of those in use are marked.
  int deletedItemTypeStart_ = 0, deletedItemTypeEnd_ = 0;
  bool isShowDownGroup_ = false;
  Weak<TweenLayoutChildIn> fadeLayoutTween_;
  Weak<USetContentPos> setContentCom_;
  mutable std::optional<float> contentSpacing_;
  mutable int contentConstraintCount_ = 0;  // 0: not asked for yet
  bool fitsGrid_ = false;                   // it may have any number of columns
  int initOffect_ = 0;                      // the grid's own padding across the list
  bool isAwake_ = false;
  bool isCleared_ = true;  // stays empty until it is filled, also its footer

  CellPasses passes_;
  std::optional<int> goesTo_;  // the item to which it glides
  engine::Routine glide_;
  bool dragging_ = false;
  engine::Vec2 pointerStart_, contentStart_;
  mutable engine::Rect viewBounds_, contentBounds_;  // in the view's space
  mutable engine::Rect rows_;                        // the content as large as it is
  engine::Vec2 prevPosition_;
  engine::Rect prevViewBounds_, prevContentBounds_;
  int prevTypeStart_ = 0, prevTotalCount_ = 0;
  engine::HeardBar heardHorizontal_, heardVertical_;
  bool horizontalExpands_ = false, verticalExpands_ = false;  // the view, when the bar hides
  std::optional<engine::Vec2> madeRoom_;                      // for bars
  bool hasRebuiltLayout_ = false, commitReBuild_ = true;
};

// Cells in a row, to divide by: rules that count them otherwise may answer none.
inline int InRow(const ULoopScrollRectBase& list) {
  return std::max(1, list.contentConstraintCount());
}

}  // namespace client::Vorn::UI
