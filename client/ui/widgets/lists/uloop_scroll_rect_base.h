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

// A list of any length that has cells only for what is in view and a little more. The cells go
// round: one that leaves at one end shows the next item at the other. The rules give the number of
// items and a function that binds each new cell to a table (list_cell.h).
//
// Rows lie along one axis; a grid has several cells in each. The items that have a cell are
// `itemTypeStart` to `itemTypeEnd` - 1, whose cells are the first children of the content, in
// order. Everything that takes or gives back cells is a pass. When the rules ask for a change from
// inside a cell's call, the pass ends early and the change comes right after it.
class ULoopScrollRectBase : public engine::Component,
                            public engine::CanvasElement,
                            public engine::ResizeHandler,
                            public engine::DragHandler,
                            public engine::ScrollHandler {
 public:
  DEFINE_NESTED_ENUM(MovementType, Unrestricted, Elastic, Clamped)
  DEFINE_NESTED_ENUM(LoopScrollRectDirection, Vertical, Horizontal)
  DEFINE_NESTED_ENUM(ScrollbarVisibility, Permanent, AutoHide, AutoHideAndExpandViewport)

  // Fills the list. With a count below 0 it has no end. Without a template the present one stays.
  void InitWithData(int count, const CallLua_trans_obj& createCall,
                    const Ref<engine::SceneObject>& cellObj);
  // Changes the number of items. The list then begins with the first item, or stays where it
  // stands.
  void RefreshData(int count, bool isReset);
  void RefreshCells();
  // Tells the used cells their items again.
  void RushCount();
  void ClearCells();
  void ClearChild();  // puts all cells away and hides the footer
  // Fills the list from an item on, counted from 0. With `fillViewRect` it begins with an earlier
  // one when those after it leave room. With `isRush` the content stays where it is. With `bEnd`
  // the end of the content shows once it is laid out.
  void RefillCells(int offset, bool fillViewRect, bool isRush, bool bEnd);
  // Fills the list so that the view ends with the item that has `offset` items behind it.
  void RefillCellsFromEnd(int offset, bool alignStart);

  // The cell of an item, which is counted from 0.
  Ref<engine::Transform> GetCellTransByIndex(int index) const;
  // The last item whose cell is in view, from 1; 0 for the first.
  int GetScrollReuseVisMaxIndex() const;

  // Scrolls to an item. The speed is in units a second; 0 jumps there.
  void SrollToCell(int index, float speed);
  virtual void StopMovement();
  // The place in the list by rows: 0 at its beginning, 1 at its end.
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
  int contentConstraintCount() const;  // how many cells a row has

  Weak<engine::SceneObject> cellItem;  // the template of the cells, which has a ULoopCell
  Weak<engine::Transform> downGroup;   // the footer, which shows behind the last item
  bool LoopHorizontal = true;          // rows follow each other to the right, else down
  float threshold = 0;                 // cells stay so far beyond the view; grows with the rows
  bool reverseDirection = false;       // the list begins at its other end
  float rubberScale = 1;               // how far the content can be pulled beyond its ends
  Weak<engine::Transform> content;     // the object that holds the cells
  Weak<engine::Transform> viewport;    // the visible part; none for the list's own rectangle
  bool horizontal = true, vertical = false;
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;  // seconds that the way back from beyond an end takes
  bool inertia = true;
  float decelerationRate = 0.135f;  // the share of the speed that is left after a second
  float scrollSensitivity = 1;      // units that a step of the wheel scrolls
  engine::Vec2 velocity;            // speed in units a second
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

  // Lengths along the list's axis: the room that a cell takes, with the gap behind it; a way as a
  // length, positive towards the end; and how the content moves when the view moves on by a length.
  virtual float GetSize(const Ref<engine::Transform>& item) const = 0;
  virtual float GetDimension(engine::Vec2 vector) const = 0;
  virtual engine::Vec2 GetVector(float value) const = 0;
  // Adds rows that the view lacks and takes those that it has left. Both rectangles lie in the
  // view's space. Answers whether anything changed.
  virtual bool UpdateItems(engine::Rect viewBounds, engine::Rect contentBounds);

  // Add or take one row; the footer counts as the last one. They answer the row's size, 0 for none.
  float NewItemAtStart();
  float NewItemAtEnd();
  float DeleteItemAtStart();
  float DeleteItemAtEnd();
  // Marks used cells, which the same pass takes first for other items. Those that are left are put
  // away at its end.
  void ReturnToTempPool(bool fromStart, int count);
  void ClearTempPool();
  // Moves the content; a finger that drags it goes on from there.
  void PutContent(engine::Vec2 position);
  void MoveContent(engine::Vec2 way);  // moves the content unnoticed by fingers and speed

  // Moves the content. Every movement by fingers, speed and bars ends here.
  virtual void SetContentAnchoredPosition(engine::Vec2 position);
  void UpdateBounds(bool updateItems);
  bool IsMoving() const;  // whether a finger or its own speed moves the list

  // Whether the footer is still to come, although all items have a cell. It comes as soon as the
  // last item is all in view: else a list that stops there would never reach it.
  bool AwaitsDownGroup() const;

  engine::Axis ListAxis() const;
  float contentSpacing() const;
  int LiveCount() const;  // the number of items that have a cell
  // Numbers of rows: those before the items with cells, those of these items, and those of the
  // whole list.
  int StartLine() const;
  int CurrentLines() const;
  int TotalLines() const;
  // The average length of a row with its gap, from the length of the present rows.
  float RowLength(float rows) const;

  int totalCount_ = 0;
  int itemTypeStart_ = 0, itemTypeEnd_ = 0;
  Weak<engine::GridGroup> gridLayout_;  // the grid of the content, if it has one

 private:
  // Cells of the list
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

  // Filling the list
  void CaculateCount();
  bool IsFitted() const;
  int RowStart(int item) const;
  void FillFrom(int offset, bool fillViewRect, bool isRush, bool bEnd);
  void Refill(int offset, bool fillViewRect, bool isRush, bool bEnd);
  void RefillFromEnd(int offset, bool alignStart);
  float FillRows(int item, bool toEnd, float need);
  void ShowFilled(engine::Vec2 position);

  // Scrolling the list
  engine::Routine ScrollToCellCoroutine(int index, float speed);
  void JumpToCell(int index);
  void EndGlide();
  void Arrive();
  // Goes a step towards an item; false when the list has arrived.
  bool StepToCell(int index, float step);
  bool IsLive(int index) const;  // whether the item has a cell
  float WayToCell(int index) const;
  bool IsRowMissing() const;
  engine::Rect GetBounds4Item(int index) const;
  Ref<engine::Transform> View() const;
  void MeasureBounds() const;
  engine::Vec2 CalculateOffset(engine::Vec2 delta) const;
  static float RubberDelta(float overStretching, float viewSize);
  void Glide(engine::Vec2 offset, float seconds);
  void UpdatePrevData();
  void EnsureLayoutHasRebuilt();

  // Lengths in the view's space
  float ViewLength() const;
  engine::Span UsedRows() const;  // the stretch from the first cell to the last one
  // The stretch where all items of the list would lie.
  engine::Span WholeList(engine::Axis axis) const;
  float NormalizedPosition(engine::Axis axis) const;
  void SetNormalizedPosition(float value, engine::Axis axis);
  void GoToPosition(float value, engine::Axis axis);

  // Scroll bars of the list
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
  std::vector<Weak<ULoopCell>> usingCells_;  // the used cells, in the order of their items
  std::vector<Weak<ULoopCell>> unUseCells_;  // spare cells, hidden below the list itself
  // How many used cells are marked at the beginning and at the end.
  int deletedItemTypeStart_ = 0, deletedItemTypeEnd_ = 0;
  bool isShowDownGroup_ = false;
  Weak<TweenLayoutChildIn> fadeLayoutTween_;
  Weak<USetContentPos> setContentCom_;
  mutable std::optional<float> contentSpacing_;
  // Number of cells in a row; 0 until somebody asks for it.
  mutable int contentConstraintCount_ = 0;
  bool fitsGrid_ = false;  // the grid may have any number of columns
  int initOffect_ = 0;     // the grid's own padding across the list
  bool isAwake_ = false;
  bool isCleared_ = true;  // the list stays empty until it is filled, also its footer

  CellPasses passes_;
  std::optional<int> goesTo_;  // the item to which the list glides
  int orders_ = 0;             // how often the list was sent somewhere, or filled anew
  engine::Routine glide_;
  bool dragging_ = false;
  engine::Vec2 pointerStart_, contentStart_;
  mutable engine::Rect viewBounds_, contentBounds_;  // view and content, in the view's space
  mutable engine::Rect rows_;                        // the content without widening it to the view
  engine::Vec2 prevPosition_;
  engine::Rect prevViewBounds_, prevContentBounds_;
  int prevTypeStart_ = 0, prevTotalCount_ = 0;
  engine::HeardBar heardHorizontal_, heardVertical_;
  bool horizontalExpands_ = false, verticalExpands_ = false;  // the view grows when this bar hides
  std::optional<engine::Vec2> madeRoom_;  // the room that the view leaves for bars
  bool hasRebuiltLayout_ = false, commitReBuild_ = true;
};

// The number of cells in a row, to divide by. It is 1 at least, though rules that replace
// `contentConstraintCount` may answer 0.
inline int InRow(const ULoopScrollRectBase& list) {
  return std::max(1, list.contentConstraintCount());
}

}  // namespace client::Vorn::UI
