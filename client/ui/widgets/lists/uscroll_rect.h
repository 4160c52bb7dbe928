#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/ui/scroll_area.h"

namespace client::Vorn::UI {

// The scroll area of screens. It tells of drags, can be banned from them, and glides to a place.
class UScrollRect : public engine::ScrollArea {
 public:
  // Go to the ends of the content: the first method to the top or the right, the other one to the
  // bottom or the left.
  void ResetPosition();
  void ResetMinValuePosition();
  // Glides until a child stands at the content's anchor, moved by the offset. Another move or a
  // drag ends the glide without the callback.
  void BringViewToTargetTrans(const Ref<engine::Transform>& target, engine::Vec2 offset,
                              bool bImmediateFinish, const Delegate<void()>& finishCb);
  // Glides to the bottom, also when an immediate end is asked for. The callback isn't called.
  void BringViewToEnd(bool bImmediateFinish, const Delegate<void()>& finishCb);

  void setPosition(const engine::Vec2& position) override;

  // Begins a way of the content to a place. There is one way at a time: whoever sends the content
  // elsewhere, or takes it with a finger, ends the one before. The callback puts the content there
  // at once, should nobody see it go.
  int BeginWay(const Delegate<void()>& arrive);
  void EndWay(int way);
  bool IsOn(int way) const;
  void Arrive();
  void PutContent(engine::Vec2 place);
  // Where the content would rest, also while drags are banned.
  engine::Vec2 RestNear(engine::Vec2 place);

  void SetMovementType(int type);
  // The axes on which the area scrolls: 1 sideways, 2 upright, 3 both.
  void SetHorizontalOrVer(int type);
  void BanScrollDrag(bool ban);
  void CheckBanScrollDrag();  // bans drags while the new player's tutorial runs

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
  engine::Routine move_;       // the glide to a child
  Delegate<void()> finishCb_;  // called at the end of the glide to a child
  bool banScrollDrag_ = false, banNewGuideDrag_ = false;
  bool lastHorizontal_ = false,
       lastVertical_ = false;  // the directions before a ban; both kinds of ban share them
};

}  // namespace client::Vorn::UI
