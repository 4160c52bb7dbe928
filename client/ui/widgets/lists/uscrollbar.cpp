#include "client/core/object.h"
#include "engine/base/record.h"
#include "engine/ui/slider.h"

namespace client::Vorn::UI {

// The scroll bar of the game's lists.
class UScrollbar : public engine::Scrollbar {
 public:
  BOOST_DESCRIBE_CLASS(UScrollbar, (engine::Scrollbar), (), (), ())
};

REGISTER_TYPE(UScrollbar);
LUA_EXPOSE(UScrollbar);

}  // namespace client::Vorn::UI
