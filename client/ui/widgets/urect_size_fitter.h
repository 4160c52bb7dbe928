#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/scene/transform.h"

namespace client::Vorn::UI {

// Makes its own rectangle as large as another one, with a margin.
class URectSizeFitter : public engine::Component {
 public:
  DEFINE_NESTED_ENUM(FitterType, All, Horizontal, Vertical)

  URectSizeFitter();
  void FitterSize();  // sets the size at once, after the layout of the other rectangle

  FitterType mFitterType = FitterType::Horizontal;
  Weak<engine::Transform> FitterRect;  // the rectangle whose size is followed
  float HorizontalOffset = 0, VerticalOffset = 0;
  BOOST_DESCRIBE_CLASS(URectSizeFitter, (engine::Component),
                       (mFitterType, FitterRect, HorizontalOffset, VerticalOffset), (), ())

 protected:
  void lateUpdate() override;
  virtual Ref<engine::Transform> Followed() const;

 private:
  void Follow(engine::Vec2 size);

  engine::Vec2 lastSize_;
};

}  // namespace client::Vorn::UI
