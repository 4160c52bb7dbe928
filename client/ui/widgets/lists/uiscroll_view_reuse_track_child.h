#pragma once
#include "client/ui/widgets/lists/uscroll_view_reuse.h"

namespace client::Vorn::UI {

// Keeps a copy of one item at the upper or lower edge of its list while the item itself is out of
// view.
class UIScrollViewReuseTrackChild : public engine::Component {
 public:
  UIScrollViewReuseTrackChild();

  void InitTrackData(int trackData);  // chooses the item, from 1; none below that

  Weak<engine::Transform> rootTrans;  // places are compared in the space of this object
  Weak<engine::Transform> showArena;  // the area in which the item counts as shown
  Weak<UScrollViewReuse> scrollView;
  Weak<engine::Transform> selfTrans;          // the copy of the item
  Weak<engine::Transform> topPos, bottomPos;  // the copy's heights at both edges; may be none
  BOOST_DESCRIBE_CLASS(UIScrollViewReuseTrackChild, (engine::Component),
                       (rootTrans, showArena, scrollView, selfTrans, topPos, bottomPos), (),
                       (transYOffset_))

 protected:
  void wake() override;
  void lateUpdate() override;

 private:
  engine::Rect InRoot(const Ref<engine::Transform>& place) const;
  void OnChange(Ref<engine::Transform> target, bool visible, int index);
  void Pin(bool atBottom);

  std::optional<float> transYOffset_;  // the height at which the copy stood at first
  int curTrackData_ = -1;
  bool inViewPort_ = false;       // whether the item has a cell
  bool staticTransHide_ = false;  // the copy is hidden, since the item itself shows
  Weak<engine::Transform> targetTransform_;
};

}  // namespace client::Vorn::UI
