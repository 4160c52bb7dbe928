#include "client/ui/widgets/uslider.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

REGISTER_TYPE(USlider);
LUA_EXPOSE(USlider);

}  // namespace client::Vorn::UI
