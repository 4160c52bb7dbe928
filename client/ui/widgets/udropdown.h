#pragma once
#include "client/core/object.h"
#include "engine/ui/dropdown.h"

namespace client::Vorn::UI {

class UDropdown : public engine::Dropdown {
 public:
  BOOST_DESCRIBE_CLASS(UDropdown, (engine::Dropdown), (), (), ())
};

}  // namespace client::Vorn::UI
