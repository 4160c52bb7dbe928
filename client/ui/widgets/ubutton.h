#pragma once
#include "client/core/object.h"
#include "engine/ui/ui.h"

namespace client::Vorn::UI {

// A button of the game.
class UButton : public engine::Graphic {
 public:
  void AddListener(const Delegate<void()>& action);
  // What a click of the player does.
  void Click();

  int listenEventCount = 0;
  BOOST_DESCRIBE_CLASS(UButton, (engine::Graphic), (listenEventCount), (), ())

 private:
  DelegateList<void()> onClick_;
};

}  // namespace client::Vorn::UI
