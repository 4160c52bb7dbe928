#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::Vorn::UI {

class UButton;

// Tells the rules of every click on a button, by the name of the button's object.
class UButtonClick : public engine::Component {
 public:
  void OnCallBack();

  Weak<UButton> mButton;
  BOOST_DESCRIBE_CLASS(UButtonClick, (engine::Component), (mButton), (), ())

 protected:
  void start() override;
};

}  // namespace client::Vorn::UI
