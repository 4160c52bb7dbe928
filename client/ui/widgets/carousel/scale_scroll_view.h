#pragma once
#include "client/ui/widgets/carousel/fancy_scroll_view.h"
#include "client/ui/widgets/carousel/scroller.h"

namespace client::Vorn::UI {

// The carousel that the rules fill.
class ScaleScrollView : public FancyScrollView {
 public:
  void InitWithData(int count, const CallLua_trans_obj& createCall,
                    const Ref<engine::SceneObject>& cellObj);
  void SetPos(float pos);  // glides to an item, counted from 0

  Weak<Scroller> scroller;
  Weak<engine::SceneObject> cellPrefab;
  BOOST_DESCRIBE_CLASS(ScaleScrollView, (FancyScrollView), (scroller, cellPrefab), (), ())

 protected:
  Ref<engine::SceneObject> CellPrefab() const override;
  void Initialize() override;
};

}  // namespace client::Vorn::UI
