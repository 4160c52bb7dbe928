#include "client/ui/widgets/lists/uscrollbar.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

REGISTER_TYPE(UScrollbar);
LUA_EXPOSE(UScrollbar);

}  // namespace client::Vorn::UI
