#include "client/ui/widgets/udropdown.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

REGISTER_TYPE(UDropdown);
LUA_EXPOSE(UDropdown);

}  // namespace client::Vorn::UI
