#pragma once
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"

namespace client::Vorn::UI {

// The recycling list that screens use, upright or sideways.
class ULoopScrollView : public ULoopScrollRectBase {
 public:
  ULoopScrollView();

  int offectCount = 0;  // how far ahead of the view rows are added
  BOOST_DESCRIBE_CLASS(ULoopScrollView, (ULoopScrollRectBase), (offectCount), (), ())

 protected:
  float GetSize(const Ref<engine::Transform>& item) const override;
  float GetDimension(engine::Vec2 vector) const override;
  engine::Vec2 GetVector(float value) const override;
  bool UpdateItems(engine::Rect viewBounds, engine::Rect contentBounds) override;

 private:
  float GetHSize(const Ref<engine::Transform>& item) const;
  float GetVSize(const Ref<engine::Transform>& item) const;
  bool UpdateItemsX(engine::Rect viewBounds, engine::Rect contentBounds);
  bool UpdateItemsY(engine::Rect viewBounds, engine::Rect contentBounds);
  bool UpdateRows(const engine::Span& view, engine::Span rows);
  bool Jump(const engine::Span& view, engine::Span& rows);
};

}  // namespace client::Vorn::UI
