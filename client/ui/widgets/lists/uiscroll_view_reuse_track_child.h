#pragma once
#include "client/ui/widgets/lists/uscroll_view_reuse.h"

namespace client::Vorn::UI {

// Keeps a copy of one item of a list at its upper or lower edge while the item itself is out of view.
class UIScrollViewReuseTrackChild : public engine::Component {
 public:
  UIScrollViewReuseTrackChild();

  void InitTrackData(int trackData);  // from 1; below that, none

  Weak<engine::Transform> rootTrans;  // in whose space is compared
  Weak<engine::Transform> showArena;  // where the item counts as shown
  Weak<UScrollViewReuse> scrollView;
  Weak<engine::Transform> selfTrans;          // the copy
  Weak<engine::Transform> topPos, bottomPos;  // give its height there; may be none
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

  std::optional<float> transYOffset_;  // where the copy stood at first
  int curTrackData_ = -1;
  bool inViewPort_ = false;       // it has a cell
  bool staticTransHide_ = false;  // the copy is hidden, since the item shows
  Weak<engine::Transform> targetTransform_;
};

}  // namespace client::Vorn::UI
