/*
 * Loads the text settings at once, installs them for the engine and holds their asset until
 * Destroy.
 */
#include "client/ui/widgets/text_setting_loader.h"

#include "client/assets/held_asset.h"
#include "engine/frame/loop.h"
#include "engine/ui/text.h"

namespace client {
namespace {

HeldAsset& Settings() {
  static auto& settings = engine::Loop::untilEnd<HeldAsset>();
  return settings;
}

}  // namespace

void TextSettingLoader::LoadAsset() {
  LUA_STATIC(TextSettingLoader, LoadAsset);
  engine::TextSettings::install(
      Settings().LoadNow<engine::TextSettings>("UIV2/Font/TextSetting/Text Settings"));
}

void TextSettingLoader::Destroy() {
  LUA_STATIC(TextSettingLoader, Destroy);
  // Uninstalled before the release, so that the engine doesn't keep settings whose asset is no
  // longer held.
  engine::TextSettings::install(none);
  Settings().Release();
}

}  // namespace client
