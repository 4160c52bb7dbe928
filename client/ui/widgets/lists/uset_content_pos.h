#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client::Vorn::UI {

// Stands on the content of an upright list and shows its bottom once, as soon as the content is
// higher than the view.
class USetContentPos : public engine::Component {
 public:
  USetContentPos();

  void Register(const Ref<engine::Transform>& trans);  // sets the list's view; none stops this
  BOOST_DESCRIBE_CLASS(USetContentPos, (engine::Component), (), (), ())

 protected:
  void lateUpdate() override;

 private:
  Weak<engine::Transform> view_;  // the list's view; none when there is nothing to do
};

}  // namespace client::Vorn::UI
