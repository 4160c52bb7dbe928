#pragma once
#include "client/ui/widgets/lists/uscroll_rect.h"

namespace client::Vorn::UI {

// Glides a scroll area until an item stands in its middle.
class UScrollViewNevigation : public engine::Component {
 public:
  void Nevigate(const Ref<engine::Transform>& item);

  // An object that isn't set is looked for on the own object and below.
  Weak<UScrollRect> scrollRect;
  Weak<engine::Transform> viewport, content;
  BOOST_DESCRIBE_CLASS(UScrollViewNevigation, (engine::Component), (scrollRect, viewport, content),
                       (), ())

 protected:
  void start() override;
};

}  // namespace client::Vorn::UI
