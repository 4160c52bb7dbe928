#pragma once
#include "client/core/object.h"
#include "engine/ui/text.h"

namespace client::Vorn::UI {

// Makes its rectangle as large as that of a text, with a margin: a speech bubble.
class UTextSizeFitter : public engine::Component {
 public:
  UTextSizeFitter();
  void FitterSize();  // at once, after the layout of the text

  Weak<engine::TextView> FitterText;
  float HorizontalOffset = 10, VerticalOffset = 10;
  BOOST_DESCRIBE_CLASS(UTextSizeFitter, (engine::Component),
                       (FitterText, HorizontalOffset, VerticalOffset), (), ())

 protected:
  void update() override;

 private:
  void Follow(engine::Vec2 size);

  engine::Vec2 lastSize_;
};

}  // namespace client::Vorn::UI
