#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/ui/scroll_area.h"

namespace client::Vorn::UI {

// The scroll area of screens: tells of drags, can be banned from them, and glides to a place.
class UScrollRect : public engine::ScrollArea {
 public:
  // To the top or the right end; the other one to the bottom or the left end.
  void ResetPosition();
  void ResetMinValuePosition();
  // Brings a child to the content's anchor, moved by the offset. Another move or a drag ends it without
  // a word.
  void BringViewToTargetTrans(const Ref<engine::Transform>& target, engine::Vec2 offset,
                              bool bImmediateFinish, const Delegate<void()>& finishCb);
  // Step by step, whatever it is given.
  void BringViewToEnd(bool bImmediateFinish, const Delegate<void()>& finishCb);

  void setPosition(const engine::Vec2& position) override;

  // The content is on one way at a time: whoever sends it elsewhere, or takes it with a finger, ends the one
  // before. The callback puts it there at once, should nobody see it go.
  int BeginWay(const Delegate<void()>& arrive);
  void EndWay(int way);
  bool IsOn(int way) const;
  void Arrive();
  void PutContent(engine::Vec2 place);
  engine::Vec2 RestNear(engine::Vec2 place);  // also while drags are banned

  void SetMovementType(int type);
  void SetHorizontalOrVer(int type);  // 1 sideways, 2 upright, 3 both, else none
  void BanScrollDrag(bool ban);
  void CheckBanScrollDrag();  // while the new player's tutorial runs

  void CallBeginDrag();
  void CallEndDrag();
  void onBeginDrag(engine::PointerEvent& event) override;
  void onEndDrag(engine::PointerEvent& event) override;

  DelegateList<void()> OnScrollBeginDrag, OnScrollEndDrag;
  Delegate<void()> OnScrollRectChange;
  BOOST_DESCRIBE_CLASS(UScrollRect, (engine::ScrollArea),
                       (OnScrollBeginDrag, OnScrollEndDrag, OnScrollRectChange), (),
                       (banScrollDrag_, banNewGuideDrag_, lastHorizontal_, lastVertical_))

 protected:
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;
  void lateUpdate() override;

 private:
  void ResetTo(float end);
  engine::Routine LerpToChild(Ref<engine::Transform> target, engine::Vec2 offset,
                              bool bImmediateFinish, Delegate<void()> finishCb);
  engine::Routine LerpToEnd(float start, float end);
  void TellChange(const engine::Vec2& position);
  bool IsBanned() const;
  void SetBanned(bool ban);
  bool GoesSideways() const;

  int way_ = 0;
  Delegate<void()> arrive_;
  engine::Routine move_;       // to a child
  Delegate<void()> finishCb_;  // who waits for it
  bool banScrollDrag_ = false, banNewGuideDrag_ = false;
  bool lastHorizontal_ = false,
       lastVertical_ = false;  // as they were before a ban; both share them
};

}  // namespace client::Vorn::UI
