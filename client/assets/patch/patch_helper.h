#pragma once
#include <string>

#include "client/core/res_define.h"

namespace client::Vorn::Res::Patch {

// Where the patch system keeps its files in the sandbox folder.
class PatchHelper {
 public:
  // Where the downloaded file of an address lies. Throws for an address that leaves the folder.
  static std::string MakeSandboxCacheFilePath(const std::string& fileName);
  // Where the record of downloaded files lies, for the present quality level or a given one.
  static std::string GetSandboxCacheFilePath();
  static std::string GetSandboxCacheFilePath(ResDefine::ResQuality quality);
  static bool CheckSandboxCacheFileExist();
  static bool CheckSandboxCacheFileExist(ResDefine::ResQuality quality);
  static std::string GetSandboxPatchManifestPath();
  static bool CheckSandboxPatchManifestFileExist();
  static void ClearSandbox();

  static constexpr const char* StrCacheFileNameH = "CacheH.bytes";
  static constexpr const char* StrCacheFileNameL = "CacheL.bytes";
  // Folder in which the files of an update wait until all have come. It lies below the download
  // folder.
  static constexpr const char* unpackedFolder = "downloadCache/unpacked";
  BOOST_DESCRIBE_CLASS(PatchHelper, (), (StrCacheFileNameH, StrCacheFileNameL), (), ())
};

}  // namespace client::Vorn::Res::Patch
