#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/frame/routine.h"
#include "engine/ui/ui.h"

namespace client {

// A row of pages that moves on by one page for a swipe or a call. The outermost page goes round to
// the other end.
class UScrollviewSlide : public engine::Component, public engine::DragHandler {
 public:
  DEFINE_NESTED_ENUM(MoveDirection, None, Left, Right)

  UScrollviewSlide();

  // Works out the ends of the row; to be called when the pages are there.
  void SetRootBounds(int childNum);
  void SetLoop(bool loop);
  void SetCanMove(bool bCan);

  void ExteralMoveNextLeft();   // goes to the next page
  void ExteralMoveNextRight();  // goes to the previous page
  // Goes to a page at once. Pages count from 1.
  void JumpToIndex(int index);
  void ResetToFirst();
  // Gives up a running step where it is, and counts the pages from here.
  void ExternalReset();
  bool scrolls(engine::Axis axis) const override;
  void onEndDrag(engine::PointerEvent& event) override;

  float ItemSide = 1440;                  // the width of a page
  float MoveSpeed = 3;                    // steps to another page in a second
  float DragValue = 5;                    // the least speed of a swipe
  Delegate<void(int page)> OnPageChange;  // called with the page that shows, from 1
  bool Loop = false;                      // the row goes on past both ends
  Weak<engine::Transform> RootTrans;      // the object that holds the pages
  bool BCanDragMove = true;
  bool BNoMoveTween = false;  // the row moves to another page at once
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
  void TellPage(int page);
  void ImmediateComplete();
  template <class Change>
  void AfterStep(Change change);
  void StepBack();
  void PutPage(int page, float x);

  engine::Vec2 leftPos_, rightPos_;  // places beyond both ends of the row
  float spaceingX_ = 0;
  Weak<engine::LayoutGroup> layoutGroup_;
  bool canMove_ = true;

  // The running step to another page
  MoveDirection direction_ = MoveDirection::None;
  std::vector<Weak<engine::Transform>> childCache_;  // the pages that show, in their order
  std::vector<engine::Vec2> posList_;                // places of the pages when the step began
  float moveProcess_ = 0;  // the share of the step that is done; above 1 it is over
  bool move_ = false;
  bool atOnce_ = false;      // this step to another page happens at once
  bool tells_ = false;       // the callback for a page is running
  bool tellsLater_ = false;  // the end of a step is told when more has been done
  engine::Routine moveCor_;
  int curIndex_ = 0, maxIndex_ = 0;
};

}  // namespace client
