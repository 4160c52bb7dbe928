#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/frame/routine.h"
#include "engine/ui/ui.h"

namespace client {

// A row of pages that moves on by one page for a swipe or a call. The outermost page goes round to the
// other end.
class UScrollviewSlide : public engine::Component, public engine::DragHandler {
 public:
  DEFINE_NESTED_ENUM(MoveDirection, None, Left, Right)

  UScrollviewSlide();

  void SetRootBounds(int childNum);  // once the pages are there
  void SetLoop(bool loop);
  void SetCanMove(bool bCan);

  void ExteralMoveNextLeft();   // to the next page
  void ExteralMoveNextRight();  // to the previous one
  // At once. Pages count from 1.
  void JumpToIndex(int index);
  void ResetToFirst();
  // Gives up a running step, where it is, and counts from here.
  void ExternalReset();
  bool scrolls(engine::Axis axis) const override;
  void onEndDrag(engine::PointerEvent& event) override;

  float ItemSide = 1440;                  // the width of a page
  float MoveSpeed = 3;                    // steps a second
  float DragValue = 5;                    // a swipe is faster than this
  Delegate<void(int page)> OnPageChange;  // from 1
  bool Loop = false;                      // goes on past both ends
  Weak<engine::Transform> RootTrans;      // holds the pages
  bool BCanDragMove = true;
  bool BNoMoveTween = false;  // steps happen at once
  BOOST_DESCRIBE_CLASS(UScrollviewSlide, (engine::Component),
                       (ItemSide, MoveSpeed, DragValue, OnPageChange, Loop, RootTrans, BCanDragMove,
                        BNoMoveTween),
                       (), (leftPos_, rightPos_, spaceingX_, curIndex_))

 protected:
  void onEnable() override;

 private:
  bool GetCanMove() const;
  void CacheChildPos();
  void StartStep(MoveDirection direction);
  void FetchPageToLeft();
  engine::Routine MoveToLeft();
  engine::Routine MoveToRight();
  bool Advance();
  void InternalMove();
  void InternalMoveLeft();
  void InternalMoveRight();
  void MovePages(float way);
  void FinishStep();
  void TellPage();
  void ImmediateComplete();
  void StepBack();
  void PutPage(int page, float x);

  engine::Vec2 leftPos_, rightPos_;  // beyond both ends of the row
  float spaceingX_ = 0;
  Weak<engine::LayoutGroup> layoutGroup_;
  bool canMove_ = true;

  // The step
  MoveDirection direction_ = MoveDirection::None;
  std::vector<Weak<engine::Transform>> childCache_;  // the pages that show, in their order
  std::vector<engine::Vec2> posList_;                // where they were when it began
  float moveProcess_ = 0;                            // 0 to 1; above, it is done
  bool move_ = false;
  bool atOnce_ = false;  // without a tween
  bool tells_ = false;   // which page it shows
  engine::Routine moveCor_;
  int curIndex_ = 0, maxIndex_ = 0;
};

}  // namespace client
