#pragma once
#include "client/ui/widgets/urect_size_fitter.h"
#include "engine/ui/text.h"

namespace client::Vorn::UI {

// Makes its own rectangle as large as a text, with a margin: a speech bubble.
class UTextSizeFitter : public URectSizeFitter {
 public:
  UTextSizeFitter();

  Weak<engine::TextView> FitterText;  // the text whose size is followed, in place of a rectangle
  BOOST_DESCRIBE_CLASS(UTextSizeFitter, (URectSizeFitter), (FitterText), (), ())

 protected:
  Ref<engine::Transform> Followed() const override;
};

}  // namespace client::Vorn::UI
