#pragma once
#include <optional>

#include "client/ui/widgets/lists/cell_passes.h"
#include "client/ui/widgets/lists/ureuse_cell.h"
#include "client/ui/widgets/lists/uscroll_rect.h"

namespace client {
class TweenLayoutChildIn;
}

namespace client::Vorn::UI {

// Called when the tracked item comes into a cell or leaves it, with the item that the cell shows
// now.
using OnTrackChildChange = Delegate<void(Ref<engine::Transform> target, bool visible, int index)>;

// A list of one column or row over a UScrollRect, whose cells go round. The list places its cells
// itself, glides to an item, and closes the gap of an item that was removed. All items have one
// size, unless the rules replace `GetCellSize`.
class UScrollViewReuse : public engine::Component {
 public:
  UScrollViewReuse();

  void InitWithData(int count, const CallLua_trans_obj& createCall,
                    const Ref<engine::SceneObject>& cellObj);
  void RefreshData(int count, bool isReset);
  void fillData(int count);
  void OnCreateCell(const Ref<UReuseCell>& cell);
  void ClearChild();

  // Items count from 0, but from 1 where the rules navigate and track.
  void removeIndex(int index);
  void SetEscapeScaleSpeed(int speed);
  void extractCellToLast(int index);
  void navigationToIndex(int index, const Delegate<void()>& finishCb, bool bImmediateFinish);
  void TrackChildWithData(int cellId, const OnTrackChildChange& cb);

  Ref<engine::Transform> GetCellTransByIndex(int index) const;
  // The last item whose cell is in view, from 1; 0 for the first.
  int GetScrollReuseVisMaxIndex() const;
  std::vector<int> CellData() const;

  bool bBanCanvas = false;  // a setting that only the rules use
  ScrollDirection scrollDirection = ScrollDirection::Vertical;
  bool scrollReverse = false;  // the list begins at the bottom or on the right
  Weak<engine::SceneObject> cellObject;
  bool overLayCreate = true;  // later cells cover earlier ones
  float defaultCellSize = 200;
  float spacing = 20;
  engine::Padding contentPadding;
  float activePadding = 0;  // cells stay so far beyond the view
  BOOST_DESCRIBE_CLASS(UScrollViewReuse, (engine::Component),
                       (bBanCanvas, scrollDirection, scrollReverse, cellObject, overLayCreate,
                        defaultCellSize, spacing, contentPadding, activePadding),
                       (), ())

 protected:
  void wake() override;
  void onDisable() override;
  void update() override;
  void lateUpdate() override;

  virtual float GetCellSize(int index) const;

 private:
  // Lengths along the list, counted from its beginning.
  bool IsUpright() const;
  engine::Axis ListAxis() const;
  int Count() const;
  float ViewSize() const;
  float ContentSize() const;
  float HeadOf(int index) const;
  int ItemAt(float place) const;
  float CellsHeadEdge() const;
  float CellsTailEdge() const;
  float ActiveHeadEdge() const;
  float ActiveTailEdge() const;
  // The content's place when so much of it has passed the view.
  engine::Vec2 PlaceOf(float passed) const;
  engine::Span EdgesOf(const UReuseCell& cell) const;
  void PlaceCell(UReuseCell& cell, float headEdge) const;

  void TakeDirection();
  void ReloadData(bool isReset);
  void MeasureItems();
  void UpdateContentSize();
  void UpdateAllCells();
  void FillCells();
  void ForgetDestroyed();
  bool CreateCell(int index);
  void UpdateCell(const Ref<UReuseCell>& cell, int index);
  void TellTracker(const Ref<UReuseCell>& cell, bool visible, int index);
  void TellWhereTracked();
  void OnScroll(const engine::Vec2& position);
  void FollowView();
  void ReuseCells(float way);
  void Jump(int items);
  void MoveLastToHead();
  void MoveHeadToLast();
  void ScaleRemoved(float scale);
  void FinishRemoval();
  void EndRemoval();
  engine::Routine LerpToChild(int childIndex, float offset, bool bImmediateFinish);
  void Arrive();
  void EndGlide();
  void TellArrival();
  void OnUserDrag();
  void ShowCells(float alpha);

  bool bInit_ = false;
  Weak<UScrollRect> scrollRect_;
  // The direction for which the content is set up.
  ScrollDirection takenDirection_ = ScrollDirection::Vertical;
  bool takenReverse_ = false;
  // The places where items begin, and where one behind the last would.
  std::vector<float> heads_{0};
  float headEdge_ = 0, tailEdge_ = 0;    // both ends of the view at the last scroll
  float filledView_ = 0;                 // the view's size, which the content has at least
  std::vector<Weak<UReuseCell>> cells_;  // the cells in order; the first one shows the lowest item
  std::vector<int> cellData_;            // the numbers of the items: 1, 2, …
  CallLua_trans_obj createCellLuaCall_;
  Weak<TweenLayoutChildIn> fadeLayoutTween_;
  CellPasses passes_;
  std::optional<bool> waitingReload_;  // whether the reload that waits for a pass is a reset

  int deleteIndex_ = -1;  // the item that is being removed; -1 for none
  float curEscapeScale_ = 0;
  int escapeScaleSpeed_ = 5;  // removals in a second

  int trackChildData_ = -1;
  OnTrackChildChange targetChildObserve_;

  bool bAutoNaviChild_ = false;
  bool cellsHidden_ = false;
  engine::Routine moveing_;
  std::vector<Delegate<void()>> arrivals_;  // callbacks for the end of the running glide
};

}  // namespace client::Vorn::UI
