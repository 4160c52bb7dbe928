#pragma once
#include "client/core/object.h"
#include "engine/ui/dropdown.h"

namespace client::Vorn::UI {

// A dropdown whose items may be the game's own buttons and toggles, too.
class UDropdown : public engine::Dropdown {
 public:
  BOOST_DESCRIBE_CLASS(UDropdown, (engine::Dropdown), (), (), ())

 protected:
  void prepare(const Ref<engine::SceneObject>& place, bool chosen,
               const Delegate<void()>& pick) override;
};

}  // namespace client::Vorn::UI
