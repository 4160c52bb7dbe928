/*
 * Answers file names from the constants of the class, and the zip password from the settings at
 * each call.
 */
#include "client/core/res_define.h"

#include "client/core/settings.h"

namespace client {

std::string ResDefine::ZipPwd() { return Settings::Text("zipPassword"); }

std::string ResDefine::GetAssetBundleVariant(ResQuality quality) {
  LUA_STATIC(ResDefine, GetAssetBundleVariant, quality);
  return AssetBundleDefaultVariantWithPoint;
}

std::string ResDefine::GetEngineManifestFileName() {
  LUA_STATIC(ResDefine, GetEngineManifestFileName);
  return EngineManifestFileName;
}

std::string ResDefine::GetPatchManifestFileName(ResQuality quality, int plan) {
  LUA_STATIC(ResDefine, GetPatchManifestFileName, quality, plan);
  // Only `plan` decides: 0 gives "PatchManifest.bytes", other values, negative ones too,
  // "PatchManifest.txt".
  return plan != 0 ? PatchManifestFilePlanName : PatchManifestFileName;
}

}  // namespace client
