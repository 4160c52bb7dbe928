#include "client/ui/widgets/text_setting_loader.h"

#include "client/assets/res_manager.h"
#include "engine/ui/text.h"

namespace client {

void TextSettingLoader::LoadAsset() {
  LUA_STATIC(TextSettingLoader, LoadAsset);
  if (reference_) reference_->Release();
  Ref<Vorn::Res::AssetOperationHandle> handle;
  reference_ =
      ResManager::Instance()->LoadSync("UIV2/Font/TextSetting/Text Settings", handle, false, false);
  engine::TextSettings::install(handle ? refCast<engine::TextSettings>(handle->AssetObject())
                                       : none);
}

void TextSettingLoader::Destroy() {
  LUA_STATIC(TextSettingLoader, Destroy);
  engine::TextSettings::install(none);
  if (auto reference = std::exchange(reference_, none)) reference->Release();
}

}  // namespace client
