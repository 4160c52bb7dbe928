#include "client/ui/widgets/text_setting_loader.h"

namespace client {

void TextSettingLoader::Destroy() { LUA_STATIC(TextSettingLoader, Destroy); }

}  // namespace client
