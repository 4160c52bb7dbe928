#pragma once
#include <array>
#include <string>

#include "client/core/object.h"

namespace client {

// Constants of the resource and patch system.
class ResDefine {
 public:
  enum ResQuality : int { None = -1, Default_HD = 0, Low = 1, Low2 = 2, Max = 3 };
  BOOST_DESCRIBE_NESTED_ENUM(ResQuality, None, Default_HD, Low, Low2, Max)

  // How a bundle is opened: from its file at a byte offset, or from bytes that the read service
  // gives.
  enum EDecryptMethod : int { GetDecryptOffset = 0, GetDecryptBinary = 1 };
  BOOST_DESCRIBE_NESTED_ENUM(EDecryptMethod, GetDecryptOffset, GetDecryptBinary)

  // How thoroughly a downloaded file is checked.
  enum ECheckLevel : int { CheckSize = 0, CheckMD5 = 1 };
  BOOST_DESCRIBE_NESTED_ENUM(ECheckLevel, CheckSize, CheckMD5)

  static constexpr const char* DefaultAssetWorkSpace = "Assets/Works/Resources";
  static constexpr const char* AssetBundleDefaultVariantWithPoint = ".ua";
  static constexpr const char* AssetBundleLowVariantWithPoint = ".l1";
  static constexpr const char* AssetBundleLow2VariantWithPoint = ".l2";
  static constexpr const char* EngineManifestFileName = "BundleManifest";
  static constexpr const char* PatchManifestFileName = "PatchManifest.bytes";
  static constexpr const char* PatchManifestFilePlanName = "PatchManifest.txt";
  static constexpr const char* PatchManifestL1FileName = "PatchManifest_L1.bytes";
  static constexpr const char* PatchManifestL2FileName = "PatchManifest_L2.bytes";
  static constexpr const char* ShaderManifestPath = "shader/shader";
  static constexpr const char* webResGameVersionFileName = "GameVersion.txt";
  static constexpr const char* PipelineAssetPath = "pipeline/standard";
  // Bundles that a hot update never unloads, since its own screens show them.
  static constexpr std::array<const char*, 8> unloadResLists = {
      "login",         "uiloading", "loading_bg",   "a_uiloading",
      "loading_music", "btn_click", "toggle_click", "uicustomer_service"};
  static constexpr int AssetOffsetCrypt = 27;  // bytes of the header in front of every bundle file
  static constexpr const char* LoadLogicLuaAb = "logiclua";
  static constexpr const char* LuaByteFolder = "LuaByte";

  // Password of the zipped patch manifest on the network: the setting "zipPassword".
  static std::string ZipPwd();
  // Answers the default variant, whatever the quality.
  static std::string GetAssetBundleVariant(ResQuality quality);
  static std::string GetEngineManifestFileName();
  static std::string GetPatchManifestFileName(ResQuality quality, int plan);
  BOOST_DESCRIBE_CLASS(ResDefine, (),
                       (DefaultAssetWorkSpace, AssetBundleDefaultVariantWithPoint,
                        AssetBundleLowVariantWithPoint, AssetBundleLow2VariantWithPoint,
                        EngineManifestFileName, PatchManifestFileName, PatchManifestFilePlanName,
                        PatchManifestL1FileName, PatchManifestL2FileName, ShaderManifestPath,
                        webResGameVersionFileName, PipelineAssetPath, unloadResLists,
                        AssetOffsetCrypt, LoadLogicLuaAb, LuaByteFolder),
                       (), ())
};

}  // namespace client
